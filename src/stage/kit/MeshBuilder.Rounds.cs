namespace Velmora.Stage;

/// <summary>Round shapes: lathes and domes.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>A profile rotated around the y axis: hooves, pots, lanterns, mushroom caps. Points (radius, y, color) from bottom to top.</summary>
    public MeshBuilder Lathe(Vector3 at, (float radius, float y, Vector3 color)[] profile, int sides = 12, float wobble = 0, float squash = 1)
    {
        int first = Vertices.Count;
        for (int i = 0; i < profile.Length; i++)
        {
            var below = profile[Math.Max(0, i - 1)];
            var above = profile[Math.Min(profile.Length - 1, i + 1)];
            var slope = Vector2.Normalize(new(above.radius - below.radius, above.y - below.y + 1e-5f));
            for (int k = 0; k < sides; k++)
            {
                float angle = k * MathF.Tau / sides, r = profile[i].radius * (1 + wobble * MathF.Sin(angle * 5));
                var (sin, cos) = MathF.SinCos(angle);
                AddVertex(at + V(cos * r, profile[i].y, sin * r * squash), Vector3.Normalize(V(cos * slope.Y, -slope.X, sin * slope.Y)), profile[i].color);
            }
        }
        for (int i = 0; i + 1 < profile.Length; i++)
            for (int k = 0; k < sides; k++)
            {
                int a = first + i * sides, b = a + sides, next = (k + 1) % sides;
                AddQuad(a + k, b + k, b + next, a + next);
            }
        return this;
    }

    /// <summary>A lathe with a smooth curve through the points of the profile: globes, bells, nuts.</summary>
    public MeshBuilder SmoothLathe(Vector3 at, (float radius, float y, Vector3 color)[] profile, int sides = 20, int rows = 16)
    {
        Vector3[] points = [.. profile.Select(it => V(it.radius, it.y, 0))], colors = [.. profile.Select(it => it.color)];
        var smooth = new (float, float, Vector3)[rows + 1];
        for (int i = 0; i <= rows; i++)
        {
            var p = CatmullRom(points, i / (float)rows);
            smooth[i] = (MathF.Max(0, p.X), p.Y, CatmullRom(colors, i / (float)rows));
        }
        return Lathe(at, smooth, sides);
    }

    /// <summary>A bulging disc of colored rings with hard edges: eyes, coins, doors, centers of blossoms. It faces along up x right.</summary>
    public MeshBuilder Dome(Vector3 at, Vector3 right, Vector3 up, float bulge, (float radius, Vector3 topColor, Vector3 bottomColor)[] rings, int sides = 20)
    {
        Vector3 normal = Vector3.Normalize(Vector3.Cross(up, right)), r1 = Vector3.Normalize(right), u1 = Vector3.Normalize(up);
        float inner = 0;
        foreach (var (outer, topColor, bottomColor) in rings)
        {
            int first = Vertices.Count;
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                Ring(inner);
                Ring(outer);
                void Ring(float r) => AddVertex(at + (right * cos + up * sin) * r + normal * bulge * MathF.Sqrt(MathF.Max(0, 1 - r * r)),
                    Vector3.Normalize(normal * MathF.Sqrt(MathF.Max(0.05f, 1 - r * r)) + (r1 * cos + u1 * sin) * r),
                    Mix(bottomColor, topColor, 0.5f + 0.5f * sin * r / outer));
            }
            for (int k = 0; k < sides; k++)
            {
                int a = first + k * 2, b = first + (k + 1) % sides * 2;
                if (inner > 0) AddQuad(a, b, b + 1, a + 1);
                else AddTriangle(a, b + 1, a + 1);   // the innermost ring has no inner edge
            }
            inner = outer;
        }
        return this;
    }
}
