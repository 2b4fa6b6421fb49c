namespace Engine;

public static class Speaker
{
    public static double Clock { get; }
    public static int Rate { get; }
    public static float Volume { get; set; }
}
