namespace Engine;

// compared by identity
public sealed class Font : EngineObject
{
    public Texture Glyphs { get; } = null!;
}
