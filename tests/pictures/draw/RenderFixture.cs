using Engine;

namespace Velmora.Tests.Pictures;

/// A world that is rendered without a display, and helpers to examine the image.
sealed class RenderFixture : IDisposable
{
    public readonly Headless Game;
    public readonly Camera Camera;

    public RenderFixture(params StageModule[] extraModules) : this(1 / 60.0, extraModules) { }

    /// A step of 0 runs in real time.
    public RenderFixture(double step, params StageModule[] extraModules)
    {
        Game = Headless.Start(it => (it.WindowMode, it.Width, it.Height, it.FixedStep, it.Stage) =
            (WindowMode.Offscreen, 320, 200, step, [.. it.Stage, .. extraModules]));
        Camera = new Node("Eye").Add<Camera>();
        Camera.IsOrthographic = true;
        Camera.Size = 100;
        Camera.ClearMode = ClearMode.Color;
        Camera.ClearColor = new(0, 0, 0);
        Camera.Node.Position = new(0, 0, -100);
    }

    public Color32[] Capture()
    {
        Game.Frame();
        var copy = new RenderTexture(320, 200);
        RenderTexture.Blit(null, copy);
        return copy.Pixels;
    }

    /// In units of the orthographic camera, from the center.
    public static Color32 Pixel(Color32[] pixels, int x, int y) => pixels[(y + 100) * 320 + x + 160];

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
