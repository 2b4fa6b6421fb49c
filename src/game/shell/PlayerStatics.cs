namespace Velmora;

/// <summary>Static state about the player, such as hints already given. Starting over resets it, as for a new player.</summary>
public static class PlayerStatics
{
    static readonly List<Action> resets = [];

    public static void OnReset(Action reset)
    {
        lock (resets) resets.Add(reset);
        Statics.OnReset(reset);
    }

    internal static void Reset()
    {
        lock (resets)
            foreach (var reset in resets) reset();
    }
}
