using Vorel.Patterns.Singleton;
using Vorel.Saving;

namespace Vorel.Permissions;

public enum PermissionMediaType { Camera, Mic, Contacts, Location, Phone, Sensors, Sms, Storage, Photo }

public enum PermissionStatusType { Unrestricted = -1, Unknown, Granted, Denied, Restricted }

/// <summary>Access to devices. Desktops grant it to every program, so each request is answered in the next frame.</summary>
public class Permissions : SingletonComponent<Permissions>
{
    const string StatusKey = "_VOREL_PERMISSION_STATUS";

    readonly List<Action> _permissionCallback = [];

    /// <summary>Areas of the permission dialog and its OK button on systems that show one.</summary>
    public static Bounds NativePopupBounds => new(new(0.55f, 0.2f, 0), new(269.99f, 126.3f, 1));
    public static Bounds NativeOkButtonBounds => new(new(68.2f, -40.4f, 0), new(135.4f, 44.6f, 1));

    public static PermissionStatusType GetDeviceStatus(PermissionMediaType mediaType) => PermissionStatusType.Granted;
    public static bool AreRequiredPermissionsGranted() => true;

    /// <summary>Calls the given method on the named node once the answer is known.</summary>
    public static void RequestPermission(PermissionMediaType mediaType, string objectName, string methodName) =>
        MainThread.Post(() => MainThread.Send(objectName, methodName));

    public void RequestPermission(PermissionMediaType mediaType, Action callback)
    {
        if (!_permissionCallback.Contains(callback)) _permissionCallback.Add(callback);
        RequestPermission(mediaType, Node.Name, nameof(TriggerPermissionCallback));
    }

    public void TriggerPermissionCallback()
    {
        foreach (var callback in _permissionCallback.ToArray()) callback();
    }

    /// <summary>The status that the game itself has saved.</summary>
    public static PermissionStatusType GetVorelStatus(PermissionMediaType mediaType) =>
        (PermissionStatusType)SaveManager.Instance.Load(mediaType + StatusKey, (int)PermissionStatusType.Unknown);

    public static void SetVorelStatus(PermissionMediaType mediaType, PermissionStatusType status) =>
        SaveManager.Instance.Save(mediaType + StatusKey, (int)status);
}
