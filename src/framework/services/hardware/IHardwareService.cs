namespace Vorel.Hardware.Services;

public enum DeviceType { Unknown, Handheld, Console, Desktop }

/// <summary>The machine and its devices, by type.</summary>
public interface IHardwareService
{
    string DeviceModel { get; }
    string DeviceName { get; }
    DeviceType DeviceType { get; }
    int SystemMemorySize { get; set; }                                                    // megabytes

    /// <summary>Null if there is no such device.</summary>
    T? GetDevice<T>(int index = 0) where T : class;
    List<T>? GetDevices<T>() where T : class;
}
