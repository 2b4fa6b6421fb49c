namespace Velmora.Stage;

/// <summary>Finishing touches for everything on the road: moss, snow or sand on top, blossoms, faces, leaves.</summary>
static class MeshDetails
{
    /// <summary>Covers everything that faces up, with a ragged edge.</summary>
    public static MeshBuilder CoverTop(this MeshBuilder mesh, int color, float from = 0.42f, float to = 0.72f)
    {
        var cover = Hex(color);
        return mesh.ForEach((ref Vertex vertex) =>
            vertex.Color = Mix(vertex.Color, cover * (0.92f + 0.12f * Noise(vertex.Position.X * 5, vertex.Position.Z * 5)),
                SmoothStep(from, to, vertex.Normal.Y + 0.35f * (Noise(vertex.Position.X * 3.1f, vertex.Position.Y * 3, vertex.Position.Z * 3.1f) - 0.5f))));
    }

    /// <summary>Shades leaves that form a single mass, from a dark base to a light top.</summary>
    public static MeshBuilder ShadeFoliage(this MeshBuilder mesh, int baseColor, int topColor, float baseY, float topY)
    {
        Vector3 deep = Hex(baseColor), high = Hex(topColor);
        return mesh.ForEach((ref Vertex vertex) =>
        {
            float t = 0.5f * SmoothStep(-0.7f, 0.85f, vertex.Normal.Y) + 0.5f * SmoothStep(baseY, topY, vertex.Position.Y);
            vertex.Color = Mix(deep, high, t * (0.5f + 0.5f * vertex.Occlusion))
                * (0.94f + 0.12f * Noise(vertex.Position.X * 3, vertex.Position.Y * 3, vertex.Position.Z * 3));
            vertex.Occlusion = 0.4f + 0.6f * vertex.Occlusion;
        });
    }

    /// <summary>An open blossom that faces the rider, tilted slightly upward.</summary>
    public static MeshBuilder Blossom(this MeshBuilder mesh, Vector3 at, float size, int petalColor, int centerColor, int petals = 5, float glow = 0.25f,
        Vector3? facing = null)
    {
        Vector3 color = Hex(petalColor), forward = facing ?? V(0, 0.55f, -1);
        bool isLarge = size > 0.28f;
        float previousGlow = mesh.Glow;
        mesh.Glow = glow;
        mesh.FlatBlossom(at, forward, size, petals, isLarge ? 6 : 4, color * 0.78f, color, Mix(color, Vector3.One, 0.35f), Hex(centerColor),
            isLarge ? 9 : 6, turn: size * 40);
        mesh.Glow = previousGlow;
        return mesh;
    }

    /// <summary>Two friendly eyes that face the rider; sleeping ones are two soft lines.</summary>
    public static MeshBuilder Eyes(this MeshBuilder mesh, Vector3 at, float offsetX, float size, bool isAsleep = false)
    {
        Vector3 white = Hex(0xFFFBF0), dark = Hex(0x3A2048);
        foreach (int side in (int[])[-1, 1])
        {
            var eye = at + V(side * offsetX, 0, 0);
            if (isAsleep)
            {
                AwakeEye(mesh, eye, side, MathF.Min(size * 1.7f, offsetX * 0.96f));
                mesh.Loft([eye + V(-size, 0.1f * size, 0), eye + V(0, -0.55f * size, -0.05f), eye + V(size, 0.1f * size, 0)],
                    _ => size * 0.17f, _ => dark, 4, 4, rootOcclusion: 1);
                continue;
            }
            mesh.Dome(eye, V(size, 0, 0), V(0, size * 1.15f, 0), size * 0.5f, [(1, white, white)], 10);
            mesh.Dome(eye + V(-side * size * 0.14f, -size * 0.04f, -size * 0.36f),
                V(size * 0.60f, 0, 0), V(0, size * 0.74f, 0), size * 0.2f, [(1, dark, dark)], 9);
            mesh.Glow = 1;
            mesh.Dome(eye + V(-side * size * 0.14f - size * 0.18f, size * 0.26f, -size * 0.60f),
                V(size * 0.17f, 0, 0), V(0, size * 0.17f, 0), 0.01f, [(1, Vector3.One, Vector3.One)], 6);
            mesh.Glow = 0;
        }
        return mesh;
    }

    // The open eye, which shows once the obstacle has woken up.
    static void AwakeEye(MeshBuilder mesh, Vector3 eye, int side, float size)
    {
        Vector3 white = Hex(0xFFFEF8), dark = Hex(0x2E1840);
        float previousSway = mesh.Sway;
        mesh.Sway = -0.4f;
        mesh.Dome(eye + V(0, 0, -0.04f), V(size, 0, 0), V(0, size * 1.15f, 0), size * 0.5f, [(1, white, white)], 8);
        mesh.Dome(eye + V(-side * size * 0.1f, 0, -0.04f - size * 0.42f), V(size * 0.42f, 0, 0), V(0, size * 0.5f, 0), size * 0.16f, [(1, dark, dark)], 6);
        mesh.Sway = previousSway;
    }

    public static MeshBuilder Smile(this MeshBuilder mesh, Vector3 at, float width, int color = 0x3A2048) =>
        mesh.Loft([at + V(-width, 0.3f * width, 0), at + V(-width * 0.5f, -0.25f * width, -0.03f), at + V(width * 0.5f, -0.25f * width, -0.03f),
            at + V(width, 0.3f * width, 0)], t => width * (0.06f + 0.16f * MathF.Sin(t * MathF.PI)), _ => Hex(color), 6, 4, rootOcclusion: 1);

    /// <summary>A branch or plank: bowed upward, and thinner and lighter toward its end.</summary>
    public static MeshBuilder Stick(this MeshBuilder mesh, Vector3 from, Vector3 to,
        float r, int color, float endRatio = 0.75f, int sides = 7, float bow = 0.02f, bool hasEnds = true)
    {
        var wood = Hex(color);
        var center = (from + to) / 2 + V(0, bow * (to - from).Length(), 0);
        mesh.Loft([from, center, to], t => r * Mix(1, endRatio, t), t => wood * (0.86f + 0.22f * t), 4, sides, rootOcclusion: 0.85f);
        if (!hasEnds) return mesh;
        Cap(from, from - to, r, wood * 1.25f);
        return Cap(to, to - from, r * endRatio, wood * 1.4f);

        MeshBuilder Cap(Vector3 at, Vector3 direction, float size, Vector3 cut)
        {
            var forward = Vector3.Normalize(direction);
            var side = Vector3.Normalize(MathF.Abs(forward.Y) > 0.8f ? Vector3.Cross(forward, Vector3.UnitX) : Vector3.Cross(Vector3.UnitY, forward));
            return mesh.Dome(at, side * size, Vector3.Cross(forward, side) * size, size * 0.18f, [(0.55f, cut, cut), (1, cut * 0.82f, cut * 0.82f)], sides);
        }
    }

    public static Matrix4x4 MatrixAt(float x, float y, float z, float size = 1, float turn = 0) =>
        Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(turn) * Matrix4x4.CreateTranslation(x, y, z);
}
