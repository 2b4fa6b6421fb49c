namespace Engine;

// its Pixels are read back when asked for
public sealed class RenderTexture : Texture
{
    public RenderTexture(int width, int height) : base(width, height) { }                 // cameras bring their own depth buffer
    public static RenderTexture Borrow(int width, int height) => default!;
    public void Return() { }
    public static void Draw(Texture? from, RenderTexture? to, Material? through = null) { }  // null = the window
    public static void Clear(RenderTexture? target, Color color) { }
}
