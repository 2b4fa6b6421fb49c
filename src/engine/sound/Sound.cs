namespace Engine;

public sealed class Sound : EngineObject
{
    internal static Sound Made(float seconds, Func<double, (float left, float right)> sample) => new();
    public bool Decode(byte[] file) => default!;
    public float Length { get; }
    public int Samples { get; }
    public int Rate { get; }
    public int Channels { get; }
}
