using Vorel.Hardware.Devices;
using Vorel.Permissions;

namespace Vorel.Hardware.Services;

/// <summary>Detects the devices once, and cameras and microphones again when access to them is granted.</summary>
public class HardwareService : IHardwareService
{
    readonly Dictionary<Type, object?> _devices = [];
    readonly IPermissionsService _permissions;
    int _systemMemorySize = Math.Max(0, Host.Memory);

    public HardwareService(IPermissionsService permissions)
    {
        ArgumentNullException.ThrowIfNull(permissions);
        _permissions = permissions;
        _devices[typeof(IAccelerometer)] = DetectAccelerometers();
        _devices[typeof(IBattery)] = DetectBatteries();
        _devices[typeof(ICamera)] = DetectCameras(permissions);
        _devices[typeof(ICompass)] = DetectCompasses();
        _devices[typeof(IDisplay)] = DetectDisplays();
        _devices[typeof(IGyroscope)] = DetectGyroscopes();
        _devices[typeof(IMicrophone)] = DetectMicrophones(permissions);
        _devices[typeof(ISpeaker)] = DetectSpeakers();
        _devices[typeof(IStorage)] = DetectStorage();
        _devices[typeof(IPhotoLibrary)] = DetectPhotoLibrary();
        permissions.Updated += OnPermissionUpdated;
    }

    public virtual string DeviceModel => System.Runtime.InteropServices.RuntimeInformation.OSArchitecture.ToString();
    public virtual string DeviceName => Environment.MachineName;
    public virtual DeviceType DeviceType => DeviceType.Desktop;
    public virtual int SystemMemorySize { get => _systemMemorySize; set => _systemMemorySize = Math.Max(0, value); }

    public virtual T? GetDevice<T>(int index = 0) where T : class
    {
        ArgumentOutOfRangeException.ThrowIfNegative(index);
        return GetDevices<T>() is { } all && index < all.Count ? all[index] : null;
    }

    public virtual List<T>? GetDevices<T>() where T : class => _devices.GetValueOrDefault(typeof(T)) as List<T>;

    protected virtual List<IAccelerometer>? DetectAccelerometers() => null;
    protected virtual List<IBattery>? DetectBatteries() => null;
    protected virtual List<ICamera>? DetectCameras(IPermissionsService permissions) => null;
    protected virtual List<ICompass>? DetectCompasses() => null;
    protected virtual List<IDisplay>? DetectDisplays() => [new GenericDisplay()];
    protected virtual List<IGyroscope>? DetectGyroscopes() => null;
    protected virtual List<IMicrophone>? DetectMicrophones(IPermissionsService permissions) => null;
    protected virtual List<ISpeaker>? DetectSpeakers() => [new GenericSpeaker()];
    protected virtual List<IPhotoLibrary>? DetectPhotoLibrary() => [new GenericPhotoLibrary()];

    /// <summary>Lists the drive with the saved games first, because callers ask for index 0.</summary>
    protected virtual List<IStorage>? DetectStorage()
    {
        try
        {
            var dataDrive = new DriveInfo(Host.DataFolder);
            return [new GenericStorage(dataDrive), .. DriveInfo.GetDrives().Where(it => it.Name != dataDrive.Name).Select(it => new GenericStorage(it))];
        }
        catch (Exception error) when (error is ArgumentException || FileErrors.Is(error))
        {
            return null;                                                                  // network folders are not on any drive
        }
    }

    void OnPermissionUpdated(Permission permission)
    {
        ArgumentNullException.ThrowIfNull(permission);
        if (permission == _permissions.Camera) _devices[typeof(ICamera)] = DetectCameras(_permissions);
        else if (permission == _permissions.Microphone) _devices[typeof(IMicrophone)] = DetectMicrophones(_permissions);
    }
}
