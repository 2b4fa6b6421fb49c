namespace Velmora.Stage;

/// <summary>For a land behind a window: what the wall or nearer things hide from everybody who looks out is not made.</summary>
public sealed partial class Shape
{
    const float Pane = 0.004f;                                      // the window is looked through in squares of this size
    const float Wind = 0.12f;                                       // that leaves move to each side, and show what is behind

    /// <summary>The window's corners have one distance.</summary>
    public Shape ThroughWindow(Vector3 low, Vector3 high, params Vector3[] eyes)
    {
        bool[] isSeen = new bool[Triangles.Count / 3];
        int wide = (int)((high.X - low.X) / Pane), tall = (int)((high.Y - low.Y) / Pane);
        float[] nearest = new float[wide * tall];                       // 1 / distance
        foreach (var eye in eyes)
            for (int wind = -1; wind <= 1; wind++)
            {
                Array.Clear(nearest);
                for (int t = 0; t < isSeen.Length; t++) Look(t, eye, wind, false);
                for (int t = 0; t < isSeen.Length; t++)
                    if (!isSeen[t]) isSeen[t] = Look(t, eye, wind, true);
            }
        int at = 0;
        return Keep((_, _, _) => isSeen[at++]);

        // First all are laid into the window, then each is asked whether it shows anywhere. There it may reach a little beyond its edges.
        bool Look(int t, Vector3 eye, int wind, bool isAsked)
        {
            Vector3 a = At(0), b = At(1), c = At(2);
            float area = Side(a, b, c.X, c.Y), most = isAsked ? 1 : 0;
            if (MathF.Abs(area) < 1e-6f) return false;
            if (area < 0) (b, c, area) = (c, b, -area);
            float ab = most * Vector2.Distance(new(a.X, a.Y), new(b.X, b.Y)), bc = most * Vector2.Distance(new(b.X, b.Y), new(c.X, c.Y)),
                ca = most * Vector2.Distance(new(c.X, c.Y), new(a.X, a.Y));
            int left = Math.Max(0, (int)(Min(a.X, b.X, c.X) - most)), right = Math.Min(wide - 1, (int)(-Min(-a.X, -b.X, -c.X) + most));
            int bottom = Math.Max(0, (int)(Min(a.Y, b.Y, c.Y) - most)), top = Math.Min(tall - 1, (int)(-Min(-a.Y, -b.Y, -c.Y) + most));
            for (int y = bottom; y <= top; y++)
                for (int x = left; x <= right; x++)
                {
                    float u = Side(b, c, x, y), v = Side(c, a, x, y), w = Side(a, b, x, y);
                    if (u < -bc || v < -ca || w < -ab) continue;
                    float near = Math.Clamp((a.Z * u + b.Z * v + c.Z * w) / area, Min(a.Z, b.Z, c.Z), -Min(-a.Z, -b.Z, -c.Z));
                    ref float first = ref nearest[y * wide + x];
                    if (!isAsked) first = MathF.Max(first, near);
                    else if (near >= first * 0.996f) return true;
                }
            return false;

            Vector3 At(int k)
            {
                var it = Corners[Triangles[t * 3 + k]];
                var ray = it.Place + V(wind * Wind * it.Sway, 0, 0) - eye;
                var place = eye + ray * ((low.Z - eye.Z) / ray.Z) - low;
                return V(place.X / Pane, place.Y / Pane, 1 / ray.Z);
            }
        }

        static float Side(Vector3 a, Vector3 b, float x, float y) => (b.X - a.X) * (y - a.Y) - (b.Y - a.Y) * (x - a.X);
        static float Min(float a, float b, float c) => MathF.Min(a, MathF.Min(b, c));
    }
}
