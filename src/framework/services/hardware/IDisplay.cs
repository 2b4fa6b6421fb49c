namespace Vorel.Hardware.Devices;

public interface IDisplay
{
    (int width, int height) Resolution { get; }
    float DensityDpi { get; }
    float PhysicalSize { get; }                                      // inches from corner to corner
}
