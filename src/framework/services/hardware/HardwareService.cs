using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Initialization;
using Vorel.Permissions;

namespace Vorel.Hardware.Services
{
    /// Display, speaker, drives and photo library. Sensors of a hand-held device are not there.
    public class HardwareService : IHardwareService
    {
        readonly Dictionary<Type, object?> _devices = [];
        int _systemMemorySize = Math.Max(0, Host.Memory);

        public HardwareService(IPermissionsService permissions)
        {
            ArgumentNullException.ThrowIfNull(permissions);
            _devices[typeof(IDisplay)] = DetectDisplays();
            _devices[typeof(ISpeaker)] = DetectSpeakers();
            _devices[typeof(IStorage)] = DetectStorage();
            _devices[typeof(IPhotoLibrary)] = DetectPhotoLibrary();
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

        protected virtual List<IDisplay> DetectDisplays() => [new GenericDisplay()];
        protected virtual List<ISpeaker> DetectSpeakers() => [new GenericSpeaker()];
        protected virtual List<IPhotoLibrary> DetectPhotoLibrary() => [new GenericPhotoLibrary()];

        /// The drive with the saved games comes first: it is the one that everybody asks for.
        protected virtual List<IStorage> DetectStorage()
        {
            var own = new DriveInfo(Host.DataFolder);
            return [new GenericStorage(own), .. DriveInfo.GetDrives().Where(it => it.Name != own.Name).Select(it => new GenericStorage(it))];
        }
    }
}

namespace Vorel.Hardware.Initialization
{
    using Vorel.Hardware.Services;

    public class HardwareInitializer : ModuleInitializer
    {
        public override void InitializeModule()
        {
            CoreServices.Set<IHardwareService>(CreateService(CoreServices.Get<IPermissionsService>()!));
            OnSuccess();
        }

        public override bool IsModuleInitialized() => CoreServices.Get<IHardwareService>() != null;
        public static IHardwareService CreateService(IPermissionsService permissions) => new HardwareService(permissions);
    }
}
