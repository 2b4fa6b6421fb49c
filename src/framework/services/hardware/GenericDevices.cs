namespace Vorel.Hardware.Devices;

public interface ISpeaker
{
    float Volume { get; }
    float VolumeRatio { get; }                                                            // relative to the device's volume
    string AudioSource { get; }                                                           // name of the output
}

public class GenericSpeaker : ISpeaker
{
    public float Volume => AudioOutput.Volume;
    public float VolumeRatio => 1;                                                        // the system does not reveal its volume
    public string AudioSource => "Speaker";
}

public class GenericStorage(DriveInfo driveInfo) : IStorage
{
    readonly DriveInfo drive = driveInfo ?? throw new ArgumentNullException(nameof(driveInfo));

    public long AvailableFreeSpace => Read(static it => it.AvailableFreeSpace);
    public long TotalSize => Read(static it => it.TotalSize);

    // The drive may be removed at any time.
    long Read(Func<DriveInfo, long> value)
    {
        try { return value(drive); }
        catch (Exception error) when (FileErrors.Is(error)) { return 0; }
    }
}

public enum PhotoGalleryImageQuality { OneK, TwoK, ThreeK, FourK }

public interface IPhotoLibrary
{
    event Action<Texture>? OnImageSelected { add { } remove { } }
    void OpenDeviceLibrary();
    void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality);
    Texture GetLastSelectedPhotoFromLibrary();
}

/// <summary>Does nothing: a children's game does not look through a family's photos.</summary>
public class GenericPhotoLibrary : IPhotoLibrary
{
    public void OpenDeviceLibrary() { }
    public void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality) { }
    public Texture GetLastSelectedPhotoFromLibrary() => new(1, 1);
}
