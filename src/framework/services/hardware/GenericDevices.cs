namespace Vorel.Hardware.Devices;

public interface ISpeaker
{
    float Volume { get; }
    float VolumeRatio { get; }                                                            // of the device's own loudness
    string AudioSource { get; }                                                           // what it sounds from
}

public class GenericSpeaker : ISpeaker
{
    public float Volume => Speaker.Volume;
    public float VolumeRatio => 1;                                                        // the system keeps its loudness to itself
    public string AudioSource => "Speaker";
}

public class GenericStorage(DriveInfo driveInfo) : IStorage
{
    readonly DriveInfo drive = driveInfo ?? throw new ArgumentNullException(nameof(driveInfo));

    public long AvailableFreeSpace => Read(static it => it.AvailableFreeSpace);
    public long TotalSize => Read(static it => it.TotalSize);

    // A drive can be taken out at any time.
    long Read(Func<DriveInfo, long> value)
    {
        try { return value(drive); }
        catch (Exception error) when (Refusals.Is(error)) { return 0; }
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

/// <summary>A child's game does not look through a family's pictures.</summary>
public class GenericPhotoLibrary : IPhotoLibrary
{
    public void OpenDeviceLibrary() { }
    public void SetPhotoGalleryImageMaxQuality(PhotoGalleryImageQuality quality) { }
    public Texture GetLastSelectedPhotoFromLibrary() => new(1, 1);
}
