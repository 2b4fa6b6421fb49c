namespace Engine;

public class Texture : EngineObject
{
    public Texture(int width, int height, bool mipmaps = false) { }
    public int Width { get; }
    public int Height { get; }
    public bool Repeats { get; set; }
    public bool IsSmooth { get; set; }
    public Color32[] Pixels { get; } = [];
    public void Changed() { }                                                             // row 0 is the BOTTOM row, v = 0
    public bool Decode(byte[] file) => default!;
    public byte[] EncodePng() => default!;                                                // decoding takes the picture's size
    public Color At(float u, float v) => default!;                                        // bilinear, honours Repeats
}
