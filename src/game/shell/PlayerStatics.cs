namespace Velmora;

/// <summary>Static state about the player, such as hints already given. Starting over resets it, as for a new player.</summary>
public static class PlayerStatics
{
    static readonly List<Action> all = [];

    public static void OnReset(Action forget)
    {
        lock (all) all.Add(forget);
        Statics.OnReset(forget);
    }

    internal static void Reset()
    {
        lock (all)
            foreach (var forget in all) forget();
    }
}
