namespace Velmora.Stage;

/// <summary>For scenery behind a window: drops what the wall or nearer objects hide from everyone who looks out.</summary>
public sealed partial class MeshBuilder
{
    const float PixelSize = 0.004f;                                 // the window is rasterized in pixels of this size
    const float SwayDistance = 0.12f;                               // distance that leaves move to each side, showing what is behind

    /// <summary>min and max are opposite corners of the window, at the same z.</summary>
    public MeshBuilder CullOccluded(Vector3 min, Vector3 max, params Vector3[] eyes)
    {
        bool[] isVisible = new bool[Indices.Count / 3];
        int width = (int)((max.X - min.X) / PixelSize), height = (int)((max.Y - min.Y) / PixelSize);
        float[] nearest = new float[width * height];                    // 1 / distance
        foreach (var eye in eyes)
            for (int wind = -1; wind <= 1; wind++)
            {
                Array.Clear(nearest);
                for (int t = 0; t < isVisible.Length; t++) DrawOrTest(t, eye, wind, false);
                for (int t = 0; t < isVisible.Length; t++)
                    if (!isVisible[t]) isVisible[t] = DrawOrTest(t, eye, wind, true);
            }
        int at = 0;
        return KeepTriangles((_, _, _) => isVisible[at++]);

        // First draws all triangles into the depth buffer, then asks for each whether it is visible anywhere, up to one pixel beyond its edges.
        bool DrawOrTest(int t, Vector3 eye, int wind, bool isTest)
        {
            Vector3 a = At(0), b = At(1), c = At(2);
            float area = EdgeFunction(a, b, c.X, c.Y), margin = isTest ? 1 : 0;
            if (MathF.Abs(area) < 1e-6f) return false;
            if (area < 0) (b, c, area) = (c, b, -area);
            float ab = margin * Vector2.Distance(new(a.X, a.Y), new(b.X, b.Y)), bc = margin * Vector2.Distance(new(b.X, b.Y), new(c.X, c.Y)),
                ca = margin * Vector2.Distance(new(c.X, c.Y), new(a.X, a.Y));
            int left = Math.Max(0, (int)(Min(a.X, b.X, c.X) - margin)), right = Math.Min(width - 1, (int)(-Min(-a.X, -b.X, -c.X) + margin));
            int bottom = Math.Max(0, (int)(Min(a.Y, b.Y, c.Y) - margin)), top = Math.Min(height - 1, (int)(-Min(-a.Y, -b.Y, -c.Y) + margin));
            for (int y = bottom; y <= top; y++)
                for (int x = left; x <= right; x++)
                {
                    float u = EdgeFunction(b, c, x, y), v = EdgeFunction(c, a, x, y), w = EdgeFunction(a, b, x, y);
                    if (u < -bc || v < -ca || w < -ab) continue;
                    float near = Math.Clamp((a.Z * u + b.Z * v + c.Z * w) / area, Min(a.Z, b.Z, c.Z), -Min(-a.Z, -b.Z, -c.Z));
                    ref float buffered = ref nearest[y * width + x];
                    if (!isTest) buffered = MathF.Max(buffered, near);
                    else if (near >= buffered * 0.996f) return true;
                }
            return false;

            Vector3 At(int k)
            {
                var it = Vertices[Indices[t * 3 + k]];
                var ray = it.Position + V(wind * SwayDistance * it.Sway, 0, 0) - eye;
                var position = eye + ray * ((min.Z - eye.Z) / ray.Z) - min;
                return V(position.X / PixelSize, position.Y / PixelSize, 1 / ray.Z);
            }
        }

        static float EdgeFunction(Vector3 a, Vector3 b, float x, float y) => (b.X - a.X) * (y - a.Y) - (b.Y - a.Y) * (x - a.X);
        static float Min(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
    }
}
