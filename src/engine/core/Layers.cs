namespace Engine;

/// <summary>Names of the 32 layers. A new name gets the next free number on first use.</summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    static Layers()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    static void Reset()
    {
        Array.Clear(names);
        names[0] = "Default";
        names[5] = "UI";
        names[8] = "GUI";
    }

    /// <summary>For a name that needs a specific number.</summary>
    public static void Name(int layer, string name) => names[layer] = name;

    public static int TouchableMask => ~(1 << IndexOf("Untouchable"));

    public static int IndexOf(string name)
    {
        int index = Array.IndexOf(names, name);
        if (index >= 0) return index;
        index = Array.IndexOf(names, null);
        if (index < 0)
        {
            Log.Error($"No free layer for \"{name}\": all {names.Length} are in use");
            return 0;
        }
        names[index] = name;
        return index;
    }

    public static string NameOf(int layer) => layer is >= 0 and < 32 ? names[layer] ?? "" : "";

    public static int Mask(params string[] names)
    {
        int mask = 0;
        foreach (string name in names) mask |= 1 << IndexOf(name);
        return mask;
    }
}
