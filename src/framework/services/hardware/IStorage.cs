namespace Vorel.Hardware.Devices;

public interface IStorage
{
    long AvailableFreeSpace { get; }
    long TotalSize { get; }
}
