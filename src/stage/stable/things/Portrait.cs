using System.Runtime.InteropServices;
using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Paints a shape as a small picture, lit like the stable: for shelves, buttons and all flat things. The shape faces -z; one unit is size
/// wide.</summary>
static class Portrait
{
    const int Fine = 4;                                             // pixels for one unit of the screen
    static readonly Vector3 sun = Vector3.Normalize(V(-0.55f, 0.80f, -0.75f)), half = Vector3.Normalize(sun - Vector3.UnitZ);
    static readonly Vector3 key = V(1.16f, 1.06f, 0.94f), shade = V(0.60f, 0.50f, 0.70f);

    public static void Draw(SKCanvas canvas, Shape shape, float x, float y, float size, float turn = 0, bool hasShadow = true, Matrix4x4? view = null)
    {
        var (low, high) = Bounds(shape, view ?? Matrix4x4.Identity);
        Draw(canvas, x, y, size, turn, hasShadow, low, high, view ?? Matrix4x4.Identity, (shape, null));
    }

    public static (Vector2 low, Vector2 high) Bounds(Shape shape, Matrix4x4 view)
    {
        Vector2 low = new(1e5f), high = new(-1e5f);
        foreach (var corner in shape.Corners)
        {
            var p = Vector3.Transform(corner.Place, view);
            low = Vector2.Min(low, new(p.X, p.Y));
            high = Vector2.Max(high, new(p.X, p.Y));
        }
        return (low, high);
    }

    /// <summary>Several shapes in one window. enamel: a picture for those that carry their colours as places on it.</summary>
    public static void Draw(SKCanvas canvas, float x, float y, float size,
        float turn, bool hasShadow, Vector2 low, Vector2 high, Matrix4x4 view, params (Shape shape, SKBitmap? enamel)[] shapes)
    {
        float scale = size * Fine;
        int width = (int)((high.X - low.X) * scale) + 5, height = (int)((high.Y - low.Y) * scale) + 5;
        var sheet = new Sheet(width, height);
        foreach (var (shape, enamel) in shapes)
        {
            var places = new Vector3[shape.Corners.Count];
            for (int i = 0; i < places.Length; i++)
            {
                var p = Vector3.Transform(shape.Corners[i].Place, view);
                places[i] = V((p.X - low.X) * scale + 2, (high.Y - p.Y) * scale + 2, p.Z * scale);
            }
            for (int i = 0; i < shape.Triangles.Count; i += 3)
                sheet.Fill(shape, places, shape.Triangles[i], shape.Triangles[i + 1], shape.Triangles[i + 2], view, enamel);
        }

        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        Marshal.Copy(sheet.Bytes, 0, bitmap.GetPixels(), sheet.Bytes.Length);
        using var picture = SKImage.FromBitmap(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        if (hasShadow) paint.ImageFilter = SKImageFilter.CreateDropShadow(0, size * 0.035f, size * 0.03f, size * 0.03f, Brush.Ink(0x3A1A48, 0.35f));
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(turn);
        canvas.DrawImage(picture, new SKRect(low.X * size, -high.Y * size, low.X * size + width / (float)Fine, -high.Y * size + height / (float)Fine),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        canvas.Restore();
    }

    static Vector3 Light(in Corner c, Vector3 n, Vector3 ink)
    {
        if (n.Z > 0.15f) n = -n;                                    // leaves are seen from both sides
        float lit = Smooth(-0.45f, 0.85f, Vector3.Dot(n, sun));
        var color = ink * Mix(shade, key, lit) * (0.45f + 0.55f * c.Open);
        color += new Vector3(0.75f * c.Gloss * MathF.Pow(MathF.Max(0, Vector3.Dot(n, half)), 28) + 0.12f * c.Gloss * MathF.Max(0, n.Y));
        color += V(1, 0.85f, 0.6f) * 0.16f * MathF.Pow(1 - MathF.Min(1, MathF.Abs(n.Z)), 3);
        return Mix(color, ink * 1.12f, c.Glow);
    }

    sealed class Sheet(int width, int height)
    {
        public readonly byte[] Bytes = new byte[width * height * 4];
        readonly float[] depth = Far(width * height);

        static float[] Far(int count)
        {
            float[] it = new float[count];
            Array.Fill(it, 1e5f);
            return it;
        }

        public void Fill(Shape shape, Vector3[] places, int i, int j, int k, in Matrix4x4 eye, SKBitmap? enamel)
        {
            Vector3 a = places[i], b = places[j], c = places[k];
            float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
            if (MathF.Abs(area) < 1e-5f) return;
            int left = Math.Max(0, (int)MathF.Min(a.X, MathF.Min(b.X, c.X))), right = Math.Min(width - 1, (int)MathF.Max(a.X, MathF.Max(b.X, c.X)) + 1);
            int top = Math.Max(0, (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y))), bottom = Math.Min(height - 1, (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) + 1);
            Corner ca = shape.Corners[i], cb = shape.Corners[j], cc = shape.Corners[k];
            float back = Vector3.TransformNormal(ca.Normal + cb.Normal + cc.Normal, eye).Z > 0 ? 0.5f : 0;      // a leaf's two faces lie in one place: the front one shows
            for (int y = top; y <= bottom; y++)
                for (int x = left; x <= right; x++)
                {
                    float u = ((b.X - x) * (c.Y - y) - (b.Y - y) * (c.X - x)) / area, v = ((c.X - x) * (a.Y - y) - (c.Y - y) * (a.X - x)) / area, w = 1 - u - v;
                    if (u < 0 || v < 0 || w < 0) continue;
                    float z = a.Z * u + b.Z * v + c.Z * w + back;
                    if (z >= depth[y * width + x]) continue;
                    depth[y * width + x] = z;
                    var corner = ca with { Open = ca.Open * u + cb.Open * v + cc.Open * w };
                    var ink = ca.Ink * u + cb.Ink * v + cc.Ink * w;
                    if (enamel != null) ink *= On(enamel, ca.Uv * u + cb.Uv * v + cc.Uv * w);
                    var color = Ink32(Light(corner, Vector3.Normalize(Vector3.TransformNormal(ca.Normal * u + cb.Normal * v + cc.Normal * w, eye)), ink));
                    int at = (y * width + x) * 4;
                    (Bytes[at], Bytes[at + 1], Bytes[at + 2], Bytes[at + 3]) = (color.R, color.G, color.B, 255);
                }
        }

        static Vector3 On(SKBitmap enamel, Vector2 uv)
        {
            var ink = enamel.GetPixel(Math.Clamp((int)(Frac(uv.X) * enamel.Width), 0, enamel.Width - 1),
                Math.Clamp((int)((1 - uv.Y) * enamel.Height), 0, enamel.Height - 1));
            return V(ink.Red, ink.Green, ink.Blue) / 255;
        }
    }
}
