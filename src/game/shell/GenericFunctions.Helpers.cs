using System.Collections;
using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Curves;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;

namespace Velmora;

/// <summary>Delayed callbacks, arcs, colors, and device queries.</summary>
public static partial class GenericFunctions
{
    public static IEnumerator DelayedCallback(float delay, Action? callback)
    {
        yield return Wait.Seconds(delay);
        callback?.Invoke();
    }

    public static IEnumerator YieldCallback(Action? callback)
    {
        yield return null;
        callback?.Invoke();
    }

    /// <summary>Builds an arc between two points that bends halfway toward the apex: the middle one of three points, or apexHeight above the first.</summary>
    public static void GenerateFourPointBezier(BezierPath bezier, IReadOnlyList<Vector3> nodes, float apexHeight, Space space)
    {
        if (nodes.Count is < 2 or > 3) return;
        Vector3 origin = space == Space.World ? bezier.Node.Position : default, start = nodes[0], end = nodes[^1];
        var apex = nodes.Count == 3 ? nodes[1] : new((start.X + end.X) / 2, start.Y + apexHeight, (start.Z + end.Z) / 2);
        bezier.Points[0] = start - origin;
        bezier.Points[1] = start + (apex - start) * 2 / 3 - origin;
        bezier.Points[2] = end + (apex - end) * 2 / 3 - origin;
        bezier.Points[3] = end - origin;
        bezier.Points.RemoveRange(4, bezier.Points.Count - 4);
        bezier.OnPathUpdated();
    }

    /// <summary>Encodes the position of a ramp within a multi-ramp texture in the red channel.</summary>
    public static Color GetMultiColorRampColor(int index, int colorRampCount) =>
        new(1 - Math.Clamp(index / (float)colorRampCount + 0.5f / colorRampCount, 0, 1), 1, 1);

    /// <summary>Returns the offset that brings an object's center back into a box.</summary>
    public static Vector3 ClampObjectPosition(Node clampedObject, Collider? boundingBox)
    {
        if (boundingBox == null) return default;
        var colliders = clampedObject.FindAll<Collider>();
        var collider = Array.Find(colliders, it => it is not FlatCollider) ?? colliders.FirstOrDefault();
        if (collider is null) return default;
        Vector3 center = collider.Bounds.Center, low = boundingBox.Bounds.Min, high = boundingBox.Bounds.Max;
        return new(Math.Clamp(center.X, low.X, high.X) - center.X, Math.Clamp(center.Y, low.Y, high.Y) - center.Y, 0);
    }

    /// <summary>Returns false if the drive cannot be read.</summary>
    public static bool IsDeviceFull() =>
        CoreServices.Get<IHardwareService>()?.GetDevice<IStorage>(0) is { TotalSize: > 0 } storage
            && storage.AvailableFreeSpace <= GameConstants.MIN_DEVICE_SPACE_REQUIRED;

    /// <summary>Whether a rewarded ad is behind a parental gate.</summary>
    public static bool UsingShapeGateForIncentivizedAds()
    {
        bool isGated = ConfigurationManager.Instance.GetBoolValue(GameConstants.USING_SHAPE_GATE_FOR_INCENTIVIZED_AD_KEY, true);
        var exempt = GetConfigurationArrayList(GameConstants.LIST_OF_COUNTRIES_WITH_NO_INCENTIVIZED_GATE, null);
        string? country = DataServerClient.ClientCountryCode;
        return isGated && (exempt is null || string.IsNullOrEmpty(country) || !exempt.Cast<object?>().Any(it => it?.ToString() == country));
    }

    public static void ShowMessageBox(string? message, string? confirmText, string? cancelText, string? title, Action? confirmAction, Action? closeAction) =>
        PopupExtensions.ShowMessageBox(message, confirmText, cancelText, title, confirmAction, closeAction);

    public static void CustomUnPauseAction()
    {
        if (Vorel.Settings.Configurations.UserPreferences.VoiceoversEnabled) AudioManager.Instance.ResumeVOSFX();
    }
}
