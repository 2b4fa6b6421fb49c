using System.Numerics;
using Engine;

namespace Velmora.App;

/// Photographs every template alone, fitted into the picture.
static class Gallery
{
    const int Alone = 30;                            // the layer of what is photographed

    public static IEnumerator<bool> Run(string folder, string? only)
    {
        Directory.CreateDirectory(folder);
        Scenes.Active = Scenes.Make("Gallery");
        var eye = new Node("Eye").Add<Camera>();
        eye.Backdrop = Backdrop.Color;
        eye.Background = new(0.93f, 0.89f, 0.82f);
        eye.FieldOfView = 30;
        eye.Depth = 1000;
        eye.Mask = 1 << Alone;
        Host.Samples = 4;
        Surroundings.Sun = new(-0.1f, 0.8f, 0.6f);
        foreach (string path in Catalogue.Current.Paths.Order(StringComparer.Ordinal).ToArray())
        {
            if (only != null && !path.Contains(only, StringComparison.OrdinalIgnoreCase)) continue;
            if (Resources.Load<Node>(path) is not { } template) continue;
            var copy = EngineObject.Copy(template);
            copy.SetLayer(Alone, below: true);
            for (int i = 0; i < 30; i++) yield return true;
            if (copy.Exists && Measure(copy) is { } box)
            {
                float reach = box.Size.Length() / 2;
                eye.Node.Rotation = Maths.Turned(12, 150, 0);
                eye.Node.Position = box.Center - eye.Node.Forward * (reach / MathF.Sin(eye.FieldOfView * MathF.PI / 360) * 0.85f);
                eye.Near = reach * 0.05f;
                eye.Far = reach * 20;
                Drawing.Shoot(Path.Combine(folder, path.Replace('/', '_') + ".png"));
            }
            yield return true;
            EngineObject.Destroy(copy);
            yield return true;
        }
        Host.Quit();
    }

    static Bounds? Measure(Node it)
    {
        Bounds? all = null;
        foreach (var renderer in it.All<Renderer>())
        {
            var box = renderer.Bounds;
            if (box.Size.LengthSquared() == 0) continue;
            if (all is { } known) { known.Include(box); all = known; }
            else all = box;
        }
        return all;
    }
}
