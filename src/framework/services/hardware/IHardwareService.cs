namespace Vorel.Hardware.Services;

/// The machine's devices by kind.
public interface IHardwareService
{
    T? GetDevice<T>(int index) where T : class;
    List<T>? GetDevices<T>() where T : class;
}
