namespace Vorel.Hardware.Services;

public enum DeviceType { Unknown, Handheld, Console, Desktop }

/// The machine and its devices by kind.
public interface IHardwareService
{
    string DeviceModel { get; }
    string DeviceName { get; }
    DeviceType DeviceType { get; }
    int SystemMemorySize { get; set; }                                                    // megabytes

    /// None when there is no such device.
    T? GetDevice<T>(int index = 0) where T : class;
    List<T>? GetDevices<T>() where T : class;
}
