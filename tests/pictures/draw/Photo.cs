using Engine;

namespace Velmora.Tests.Pictures;

/// A world with a picture but without a display, and questions about what is seen.
sealed class Photo : IDisposable
{
    public readonly Headless Game;
    public readonly Camera Eye;

    public Photo(params StageModule[] more) : this(1 / 60.0, more) { }

    /// 0: in real time.
    public Photo(double step, params StageModule[] more)
    {
        Game = Headless.Start(it => (it.Screen, it.Width, it.Height, it.FixedStep, it.Stage) = (Screen.Offscreen, 320, 200, step, [.. it.Stage, .. more]));
        Eye = new Node("Eye").Add<Camera>();
        Eye.IsFlat = true;
        Eye.Size = 100;
        Eye.Backdrop = Backdrop.Color;
        Eye.Background = new(0, 0, 0);
        Eye.Node.Position = new(0, 0, -100);
    }

    public Color32[] Take()
    {
        Game.Frame();
        var copy = new RenderTexture(320, 200);
        RenderTexture.Draw(null, copy);
        return copy.Pixels;
    }

    /// In units of the flat camera: the middle is 0, 0.
    public static Color32 At(Color32[] picture, int x, int y) => picture[(y + 100) * 320 + x + 160];

    public static MeshRenderer Quad(string shader, Color color, float x = 0, float z = 0, float size = 60)
    {
        var it = new Node("Quad").Add<MeshRenderer>();
        it.Mesh = Mesh.Quad;
        it.SharedMaterial = new(Shader.Find(shader)!);
        it.SharedMaterial.Set("_Color", color);
        (it.Node.Position, it.Node.LocalScale) = (new(x, 0, z), new(size, size, 1));
        return it;
    }

    public void Dispose() => Game.Dispose();
}
