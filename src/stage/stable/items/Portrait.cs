using System.Runtime.InteropServices;
using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Draws a mesh as a small picture, lit like the stable, for shelves, buttons and other flat elements.
/// The mesh faces -z; one unit is size wide.</summary>
static class Portrait
{
    const int PixelsPerUnit = 4;
    static readonly Vector3 sunDirection = Vector3.Normalize(V(-0.55f, 0.80f, -0.75f)), halfVector = Vector3.Normalize(sunDirection - Vector3.UnitZ);
    static readonly Vector3 sunLight = V(1.16f, 1.06f, 0.94f), ambientLight = V(0.60f, 0.50f, 0.70f);

    public static void Draw(SKCanvas canvas, MeshBuilder mesh, float x, float y, float size, float angle = 0, Matrix4x4? view = null)
    {
        var (min, max) = Bounds(mesh, view ?? Matrix4x4.Identity);
        Draw(canvas, x, y, size, angle, true, min, max, view ?? Matrix4x4.Identity, (mesh, null));
    }

    public static (Vector2 min, Vector2 max) Bounds(MeshBuilder mesh, Matrix4x4 view)
    {
        Vector2 min = new(1e5f), max = new(-1e5f);
        foreach (var vertex in mesh.Vertices)
        {
            var p = Vector3.Transform(vertex.Position, view);
            min = Vector2.Min(min, new(p.X, p.Y));
            max = Vector2.Max(max, new(p.X, p.Y));
        }
        return (min, max);
    }

    /// <summary>Draws several meshes into one area. texture: multiplies the vertex colors of meshes that have UVs.</summary>
    public static void Draw(SKCanvas canvas, float x, float y, float size,
        float angle, bool hasShadow, Vector2 min, Vector2 max, Matrix4x4 view, params (MeshBuilder shape, SKBitmap? texture)[] meshes)
    {
        float scale = size * PixelsPerUnit;
        int width = (int)((max.X - min.X) * scale) + 5, height = (int)((max.Y - min.Y) * scale) + 5;
        var rasterizer = new Rasterizer(width, height);
        foreach (var (mesh, texture) in meshes)
        {
            var positions = new Vector3[mesh.Vertices.Count];
            for (int i = 0; i < positions.Length; i++)
            {
                var p = Vector3.Transform(mesh.Vertices[i].Position, view);
                positions[i] = V((p.X - min.X) * scale + 2, (max.Y - p.Y) * scale + 2, p.Z * scale);
            }
            for (int i = 0; i < mesh.Indices.Count; i += 3)
                rasterizer.Fill(mesh, positions, mesh.Indices[i], mesh.Indices[i + 1], mesh.Indices[i + 2], view, texture);
        }

        using var bitmap = new SKBitmap(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul));
        Marshal.Copy(rasterizer.Bytes, 0, bitmap.GetPixels(), rasterizer.Bytes.Length);
        using var image = SKImage.FromBitmap(bitmap);
        using var paint = new SKPaint { IsAntialias = true };
        if (hasShadow) paint.ImageFilter = SKImageFilter.CreateDropShadow(0, size * 0.035f, size * 0.03f, size * 0.03f, Paints.FromRgb(0x3A1A48, 0.35f));
        canvas.Save();
        canvas.Translate(x, y);
        canvas.RotateDegrees(angle);
        canvas.DrawImage(image, new SKRect(min.X * size, -max.Y * size, min.X * size + width / (float)PixelsPerUnit, -max.Y * size + height / (float)PixelsPerUnit),
            new SKSamplingOptions(SKFilterMode.Linear, SKMipmapMode.Linear), paint);
        canvas.Restore();
    }

    static Vector3 Light(in Vertex vertex, Vector3 n, Vector3 albedo)
    {
        if (n.Z > 0.15f) n = -n;                                    // leaves are seen from both sides
        float lit = SmoothStep(-0.45f, 0.85f, Vector3.Dot(n, sunDirection));
        var color = albedo * Mix(ambientLight, sunLight, lit) * (0.45f + 0.55f * vertex.Occlusion);
        color += new Vector3(0.75f * vertex.Gloss * MathF.Pow(MathF.Max(0, Vector3.Dot(n, halfVector)), 28) + 0.12f * vertex.Gloss * MathF.Max(0, n.Y));
        color += V(1, 0.85f, 0.6f) * 0.16f * MathF.Pow(1 - MathF.Min(1, MathF.Abs(n.Z)), 3);
        return Mix(color, albedo * 1.12f, vertex.Glow);
    }

    sealed class Rasterizer(int width, int height)
    {
        public readonly byte[] Bytes = new byte[width * height * 4];
        readonly float[] depth = MakeDepthBuffer(width * height);

        static float[] MakeDepthBuffer(int count)
        {
            float[] it = new float[count];
            Array.Fill(it, 1e5f);
            return it;
        }

        public void Fill(MeshBuilder mesh, Vector3[] positions, int i, int j, int k, in Matrix4x4 view, SKBitmap? texture)
        {
            Vector3 a = positions[i], b = positions[j], c = positions[k];
            float area = (b.X - a.X) * (c.Y - a.Y) - (b.Y - a.Y) * (c.X - a.X);
            if (MathF.Abs(area) < 1e-5f) return;
            int left = Math.Max(0, (int)MathF.Min(a.X, MathF.Min(b.X, c.X))), right = Math.Min(width - 1, (int)MathF.Max(a.X, MathF.Max(b.X, c.X)) + 1);
            int top = Math.Max(0, (int)MathF.Min(a.Y, MathF.Min(b.Y, c.Y))), bottom = Math.Min(height - 1, (int)MathF.Max(a.Y, MathF.Max(b.Y, c.Y)) + 1);
            Vertex vertexA = mesh.Vertices[i], vertexB = mesh.Vertices[j], vertexC = mesh.Vertices[k];
            // a leaf's front side covers its back
            float depthBias = Vector3.TransformNormal(vertexA.Normal + vertexB.Normal + vertexC.Normal, view).Z > 0 ? 0.5f : 0;
            for (int y = top; y <= bottom; y++)
                for (int x = left; x <= right; x++)
                {
                    float u = ((b.X - x) * (c.Y - y) - (b.Y - y) * (c.X - x)) / area, v = ((c.X - x) * (a.Y - y) - (c.Y - y) * (a.X - x)) / area, w = 1 - u - v;
                    if (u < 0 || v < 0 || w < 0) continue;
                    float z = a.Z * u + b.Z * v + c.Z * w + depthBias;
                    if (z >= depth[y * width + x]) continue;
                    depth[y * width + x] = z;
                    var vertex = vertexA with { Occlusion = vertexA.Occlusion * u + vertexB.Occlusion * v + vertexC.Occlusion * w };
                    var albedo = vertexA.Color * u + vertexB.Color * v + vertexC.Color * w;
                    if (texture != null) albedo *= SampleTexture(texture, vertexA.Uv * u + vertexB.Uv * v + vertexC.Uv * w);
                    var color = ToColor32(Light(vertex,
                        Vector3.Normalize(Vector3.TransformNormal(vertexA.Normal * u + vertexB.Normal * v + vertexC.Normal * w, view)), albedo));
                    int offset = (y * width + x) * 4;
                    (Bytes[offset], Bytes[offset + 1], Bytes[offset + 2], Bytes[offset + 3]) = (color.R, color.G, color.B, 255);
                }
        }

        static Vector3 SampleTexture(SKBitmap texture, Vector2 uv)
        {
            var color = texture.GetPixel(Math.Clamp((int)(Frac(uv.X) * texture.Width), 0, texture.Width - 1),
                Math.Clamp((int)((1 - uv.Y) * texture.Height), 0, texture.Height - 1));
            return V(color.Red, color.Green, color.Blue) / 255;
        }
    }
}
