namespace Engine;

/// <summary>Resets static state between two runs in one process.</summary>
public static class Statics
{
    static readonly List<Action> resets = [];

    public static void OnReset(Action reset) { lock (resets) resets.Add(reset); }

    internal static void Reset()
    {
        for (int i = 0; i < resets.Count; i++)
        {
            try { resets[i](); }
            catch (Exception error) { Log.Error(error); }
        }
    }
}
