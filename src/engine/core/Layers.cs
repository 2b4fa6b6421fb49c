namespace Engine;

public static class Layers
{
    public static int Touchable { get; }
    public static int Named(string name) => default!;
    public static string NameOf(int layer) => default!;
    public static int Mask(params string[] names) => default!;
}
