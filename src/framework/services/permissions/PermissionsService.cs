using Vorel.Core;
using Vorel.Initialization;

namespace Vorel.Permissions;

public class Permission
{
    readonly string _id;
    public Permission(string id) => _id = id ?? throw new ArgumentNullException(nameof(id));
    public string ID => _id;
}

public interface IPermissionsService
{
    Permission Camera { get; }
    Permission Microphone { get; }

    /// <summary>Raised when a request has been answered; call IsAllowed for the result.</summary>
    event Action<Permission>? Updated;
    bool IsAllowed(Permission permission);
    void Request(Permission permission);
}

public class PermissionsService : IPermissionsService
{
    public Permission Camera { get; } = new("Permission.Camera");
    public Permission Microphone { get; } = new("Permission.Microphone");
    public event Action<Permission>? Updated;

    PermissionMediaType? MediaOf(Permission permission)
    {
        ArgumentNullException.ThrowIfNull(permission);
        return permission.ID == Camera.ID ? PermissionMediaType.Camera : permission.ID == Microphone.ID ? PermissionMediaType.Mic : null;
    }

    public bool IsAllowed(Permission permission) =>
        MediaOf(permission) is { } media && Permissions.GetDeviceStatus(media) == PermissionStatusType.Granted;

    public void Request(Permission permission)
    {
        if (MediaOf(permission) is not { } media || Permissions.GetDeviceStatus(media) == PermissionStatusType.Granted) return;
        Permissions.Instance.RequestPermission(media, media == PermissionMediaType.Camera ? OnCamera : OnMicrophone);
    }

    void OnCamera() => Updated?.Invoke(Camera);
    void OnMicrophone() => Updated?.Invoke(Microphone);
}

public class PermissionsInitializer : ModuleInitializer
{
    public override void InitializeModule()
    {
        CoreServices.Set<IPermissionsService>(new PermissionsService());
        OnSuccess();
    }

    public override bool IsModuleInitialized() => CoreServices.Get<IPermissionsService>() != null;
}
