using Vorel.Cameras;

namespace Velmora;

/// <summary>Shared by the ride's meters: the armor multipliers, and the conversion from the road to the screen.</summary>
public static class MeterHelper
{
    const string RideCameraName = "PerspectiveCamera";

    /// <summary>Returns the factor by which the horse's armor multiplies what is collected. If the list is too short, its last entry is used;
    /// unreadable entries count as 1, or the horse could never collect anything.</summary>
    public static float GetMultiplier(RideDefinition ride, eArmourId.eEnhancement enhancement, string configurationKey)
    {
        if (ride.IsFTUX) return 1;
        int pieces = ride.CharacterData.Enhancements.Count(it => it == enhancement);
        List<string> multipliers = [.. ConfigurationLists.ReadStrings(configurationKey)];
        if (pieces == 0 || multipliers.Count == 0) return 1;
        return DataParser.TryParseFloat(multipliers[Math.Min(pieces, multipliers.Count) - 1], out float multiplier) && multiplier > 0 ? multiplier : 1;
    }

    /// <summary>Converts a position in the ride to the GUI. Returns false while one of the cameras is missing.</summary>
    public static bool TryWorldToGui(Vector3 world, out Vector3 position)
    {
        position = default;
        if (CameraManager.Current?[RideCameraName] is not { } rideCamera || CameraManager.Instance.GUICamera is not { } guiCamera)
            return false;
        position = guiCamera.ScreenToWorld(rideCamera.WorldToScreen(world));
        return true;
    }

    public static void AttachTo(Particles? effect, Node? anchor)
    {
        if (effect != null && anchor != null) effect.Node.SetParent(anchor, false);
    }
}

/// <summary>Totals on their way to a meter. Each spark that arrives delivers the oldest one.</summary>
sealed class PendingTotals(string mismatchError)
{
    readonly Queue<int> totals = new();
    int last;

    public void Add(int total)
    {
        totals.Enqueue(total);
        last = total;
    }

    public void Reset(int total)
    {
        totals.Clear();
        last = total;
    }

    public int Next()
    {
        if (totals.Count == 0) return last;
        int next = totals.Dequeue();
        if (totals.Count > 0 || next == last) return next;
        Log.Error(mismatchError);
        return last;
    }
}
