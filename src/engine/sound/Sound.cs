namespace Engine;

public sealed class Sound : EngineObject
{
    public bool Decode(byte[] file) => default!;
    public float Length { get; }
    public int Samples { get; }
    public int Rate { get; }
    public int Channels { get; }
}
