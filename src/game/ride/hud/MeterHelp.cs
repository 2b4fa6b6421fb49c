using Vorel.Cameras;

namespace Velmora;

/// <summary>What the ride's meters share: the gifts of the armour, and the way of a spark from the road to the screen.</summary>
public static class MeterHelp
{
    const string RideCamera = "PerspectiveCamera";

    /// <summary>By how much so many pieces of armour multiply what is collected. A list that is too short ends with its last entry,
    /// and what cannot be read counts as 1: else a horse could never collect anything.</summary>
    public static float Multiplier(RideDefinition ride, eArmourId.eEnhancement enhancement, string configurationKey)
    {
        if (ride.IsFTUX) return 1;
        int pieces = ride.CharacterData.Enhancements.Count(it => it == enhancement);
        List<string> multipliers = [.. ConfigurationLists.Texts(configurationKey)];
        if (pieces == 0 || multipliers.Count == 0) return 1;
        return DataText.TryFloat(multipliers[Math.Min(pieces, multipliers.Count) - 1], out float multiplier) && multiplier > 0 ? multiplier : 1;
    }

    /// <summary>Where a place of the ride is seen in the interface; false while one of the cameras is missing.</summary>
    public static bool TryFindOnScreen(Vector3 world, out Vector3 place)
    {
        place = default;
        if (CameraManager.Current?[RideCamera] is not { } ride || CameraManager.Instance.GUICamera is not { } screen)
            return false;
        place = screen.FromScreen(ride.ToScreen(world));
        return true;
    }

    public static void PutUnder(Particles? effect, Node? anchor)
    {
        if (effect != null && anchor != null) effect.Node.SetParent(anchor, false);
    }
}

/// <summary>Totals on their way to a meter: each spark that arrives brings the oldest one.</summary>
sealed class SparkQueue(string mismatchError)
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
