namespace Engine;

/// <summary>Names of the 32 layers. A new name takes the next free number when first asked for.</summary>
public static class Layers
{
    static readonly string?[] names = new string?[32];

    static Layers()
    {
        Name();
        Statics.OnReset(Name);
    }

    static void Name()
    {
        Array.Clear(names);
        names[0] = "Default";
        names[5] = "UI";
        names[8] = "GUI";
    }

    /// <summary>For a name that needs a certain number.</summary>
    public static void Name(int layer, string name) => names[layer] = name;

    public static int Touchable => ~(1 << Named("Untouchable"));

    public static int Named(string name)
    {
        int index = Array.IndexOf(names, name);
        if (index >= 0) return index;
        index = Array.IndexOf(names, null);
        if (index < 0)
        {
            Log.Error($"No layer is left for \"{name}\"");
            return 0;
        }
        names[index] = name;
        return index;
    }

    public static string NameOf(int layer) => layer is >= 0 and < 32 ? names[layer] ?? "" : "";

    public static int Mask(params string[] names)
    {
        int mask = 0;
        foreach (string name in names) mask |= 1 << Named(name);
        return mask;
    }
}
