using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;

namespace Velmora.Tests.Framework;

/// A machine that only knows its free disk space.
sealed class FakeDisk(long free = 1 << 30) : IHardwareService, IStorage
{
    public long AvailableFreeSpace => free;
    public long TotalSize => free;
    public string DeviceModel => "";
    public string DeviceName => "";
    public Vorel.Hardware.Services.DeviceType DeviceType => Vorel.Hardware.Services.DeviceType.Desktop;
    public int SystemMemorySize { get; set; }
    public T? GetDevice<T>(int index) where T : class => this as T;
    public List<T>? GetDevices<T>() where T : class => null;
}
