using static Velmora.Stage.MeshDetails;

namespace Velmora.Stage;

/// <summary>Obstacles to jump over: as wide as their lanes, and about 0.7 high, apart from what grows on them.</summary>
static class LowObstacles
{
    /// <summary>A fallen trunk, turned a little so that the rider sees the rings of one end.</summary>
    public static MeshBuilder Log(TrackColors colors)
    {
        Vector3 wood = Hex(colors.Wood), cut = Hex(colors.Cut), left = V(-0.98f, 0.33f, 0.20f), right = V(0.98f, 0.31f, -0.22f),
            along = Vector3.Normalize(right - left);
        bool isDry = colors == TrackColors.Fields || colors == TrackColors.Desert;
        var mesh = new MeshBuilder { Gloss = 0.05f };
        float RadiusAt(float t) => 0.295f + 0.035f * MathF.Pow(MathF.Abs(t * 2 - 1), 3);
        mesh.Loft([left, (left + right) / 2 + V(0, 0.02f, 0), right], RadiusAt, _ => wood, 7, 16, rootOcclusion: 1);
        mesh.ForEach((ref Vertex vertex) =>
        {
            // furrows along the bark, and a dark base
            float angle = MathF.Atan2(vertex.Normal.Y, Vector3.Dot(vertex.Normal, Vector3.Cross(along, Vector3.UnitY)));
            vertex.Color *= (0.93f + 0.13f * MathF.Cos(angle * 8)) * Mix(0.62f, 1.12f, SmoothStep(0, 0.6f, vertex.Position.Y));
        });
        mesh.CoverTop(colors.Cover, isDry ? 0.86f : 0.42f, isDry ? 1.25f : 0.74f);
        foreach (int end in (int[])[-1, 1])
        {
            var outward = along * end;
            var side = Vector3.Normalize(Vector3.Cross(outward, Vector3.UnitY));
            float r = RadiusAt(1) * 1.02f;
            mesh.Dome(end < 0 ? left : right, side * r, Vector3.Cross(side, outward) * r, 0.035f,
                [(0.26f, cut * 0.80f, cut * 0.84f), (0.54f, cut, cut * 0.96f),
                    (0.60f, cut * 0.82f, cut * 0.82f), (0.84f, cut * 1.02f, cut * 0.98f), (1, wood * 1.05f, wood * 0.8f)], 12);
        }
        // the stump of a branch, and what covers it in this biome
        Vector3 root = PointOnTrunk(0.36f, 0.9f), tip = PointOnTrunk(0.42f, 0.9f, 0.47f), direction = Vector3.Normalize(tip - root),
            across = Vector3.Normalize(Vector3.Cross(direction, Vector3.UnitY));
        mesh.Stick(root, tip, 0.085f, colors.Wood, 0.85f, 8, hasEnds: false)
            .Dome(tip, across * 0.074f, Vector3.Cross(across, direction) * 0.074f, 0.01f, [(0.6f, cut, cut), (1, cut * 0.85f, wood)], 8);
        if (colors == TrackColors.Woods) foreach (var (x, size) in ((float, float)[])[(-0.66f, 0.30f), (-0.36f, 0.20f), (0.78f, 0.24f)])
            mesh.Merge(Plants.Mushroom(0xF0586A, 0xFFF6E6, 0.2f, 8), MatrixAt(x, PointOnTrunk(x, 1.35f).Y - 0.03f, PointOnTrunk(x, 1.35f).Z, size));
        if (colors == TrackColors.Fields) foreach (float x in (float[])[-0.72f, -0.42f, -0.10f, 0.74f])
            mesh.Blossom(PointOnTrunk(x, 0.75f, 0.34f), 0.14f, x is < -0.3f or > 0.5f ? colors.Petal : 0xFFF2FA, colors.BlossomCenter);
        if (colors == TrackColors.Desert) mesh.Blossom(PointOnTrunk(-0.52f, 0.85f, 0.34f), 0.16f, colors.Petal, colors.BlossomCenter, 6)
            .Blossom(PointOnTrunk(-0.76f, 0.5f, 0.34f), 0.11f, colors.Petal, colors.BlossomCenter, 6);
        if (colors == TrackColors.Tundra)
            mesh.Merge(Rocks.Crystal(3, 0x5A8AF0, 0xD8FFFF), MatrixAt(-0.66f, PointOnTrunk(-0.66f, 1.2f).Y - 0.05f, PointOnTrunk(-0.66f, 1.2f).Z, 0.16f));
        if (colors == TrackColors.Jungle)
            mesh.Merge(Plants.Fern(4, colors.DarkLeaf, colors.LightLeaf, 0.32f, 6), MatrixAt(-0.6f, 0.6f, 0.08f))
                .Blossom(PointOnTrunk(-0.05f, 0.8f, 0.34f), 0.14f, colors.Petal, colors.BlossomCenter);

        Vector3 PointOnTrunk(float x, float angle, float distance = 0.30f) =>
            Vector3.Lerp(left, right, (x - left.X) / (right.X - left.X)) + V(0, MathF.Sin(angle), -MathF.Cos(angle)) * distance;
        return mesh;
    }

    /// <summary>Rails across two lanes; every biome ties them in its own way.</summary>
    public static MeshBuilder Fence(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.06f };
        int wood = colors == TrackColors.Fields ? 0xFFF6EA : colors == TrackColors.Jungle ? 0x4E7230 : colors.Wood;
        foreach (float x in (float[])[-2.2f, -0.75f, 0.75f, 2.2f])
        {
            mesh.Stick(V(x, -0.1f, 0.03f), V(x + 0.03f, 0.66f, 0), 0.105f, wood, 0.85f, 8, 0);
            if (colors == TrackColors.Tundra)
                mesh.Lathe(V(x + 0.03f, 0.62f, 0), [(0.14f, 0, Hex(colors.Cover) * 0.9f), (0.15f, 0.05f, Hex(colors.Cover)), (0, 0.13f, Hex(colors.Cover))], 8);
            else if (colors == TrackColors.Fields)
                mesh.Lathe(V(x + 0.03f, 0.62f, 0), [(0.13f, 0, Hex(0xF4C2D2)), (0.13f, 0.03f, Hex(0xFFE0EA)), (0, 0.12f, Hex(0xFFF4F8))], 8);
        }
        for (int k = 0; k < 3; k++)
        {
            float a = -2.32f + k * 1.5f, b = a + 1.62f, tilt = 0.03f * (k % 2 * 2 - 1);
            mesh.Stick(V(a, 0.50f - tilt, -0.09f), V(b, 0.50f + tilt, -0.09f), 0.068f, wood, 0.9f, 5, hasEnds: false)
                .Stick(V(a, 0.24f + tilt, -0.09f), V(b, 0.24f - tilt, -0.09f), 0.062f, wood, 0.9f, 5, hasEnds: false);
        }
        if (colors == TrackColors.Woods || colors == TrackColors.Fields || colors == TrackColors.Jungle)
        {
            Vine(mesh, colors);
            for (int i = 0; i < 9; i++)
                mesh.Blossom(V(-2.05f + i * 0.51f, 0.40f + 0.10f * MathF.Sin(i * 2.1f), -0.20f),
                    0.10f + 0.05f * Hash(i), i % 3 == 1 ? 0xFFF6E6 : colors.Petal, colors.BlossomCenter);
        }
        if (colors == TrackColors.Desert)
            for (int i = 0; i < 8; i++)
            {
                var color = Hex(new[] { 0xFF5FA4, 0xFFC83C, 0x4CC0B4, 0xFF8A4A }[i % 4]);
                float x = -2.0f + i * 0.56f;
                mesh.Leaf([V(x, 0.48f, -0.17f), V(x, 0.34f, -0.19f), V(x + 0.02f, 0.16f, -0.17f)],
                    Vector3.UnitX, t => 0.14f * (1 - t * 0.96f), t => color * (1.05f - 0.25f * t), 2, 0.05f, 0, 0.4f);
            }
        if (colors == TrackColors.Tundra)
            for (int i = 0; i < 11; i++)
            {
                float x = -2.1f + i * 0.42f, length = 0.12f + 0.14f * Hash(i);
                mesh.Glow = 0.3f;
                mesh.Loft([V(x, 0.45f, -0.13f), V(x, 0.45f - length * 0.6f, -0.13f), V(x, 0.45f - length, -0.13f)],
                    t => 0.032f * (1.05f - t), t => Mix(Hex(0xFFFFFF), Hex(0x9AD8FF), t), 2, 4);
                mesh.Glow = 0;
            }
        return mesh;
    }

    static void Vine(MeshBuilder mesh, TrackColors colors)
    {
        var path = new Vector3[9];
        for (int i = 0; i < 9; i++) path[i] = V(-2.2f + i * 0.55f, 0.38f + 0.14f * MathF.Sin(i * 1.7f), -0.16f);
        mesh.Loft(path, _ => 0.028f, _ => Hex(colors.DarkLeaf), 12, 3);
        for (int i = 0; i < 9; i++)
        {
            var at = CatmullRom(path, i / 8f);
            float up = i % 2 == 0 ? 1 : -0.7f;
            mesh.Leaf([at, at + V(0.05f, 0.08f * up, -0.05f), at + V(0.09f, 0.15f * up, -0.04f)],
                Vector3.UnitX, t => 0.055f * MathF.Sin(0.4f + t * 2.6f), t => Mix(Hex(colors.DarkLeaf), Hex(colors.LightLeaf), t), 2, 0.2f);
        }
    }

    /// <summary>A soft wall across the whole road.</summary>
    public static MeshBuilder Hedge(TrackColors colors)
    {
        const float half = 3.62f;
        var model = new SdfModel { Blend = 0.14f, Gloss = 0.04f, Color = Hex(colors.LightLeaf),
            Displacement = p => 0.02f * MathF.Sin(p.X * 11) * MathF.Sin(p.Y * 13) };
        for (int i = 0; i < 11; i++)
        {
            float x = Mix(-half + 0.36f, half - 0.36f, i / 10f);
            model.Ellipsoid(V(x, 0.24f, 0.02f * (i % 2)), V(0.44f, 0.34f + 0.05f * Hash(i), 0.36f));
            if (i % 2 == 1) model.Ellipsoid(V(x + 0.1f, 0.42f, 0), V(0.30f, 0.22f, 0.27f));
        }
        var mesh = model.Build(0.25f, 1, 0.15f).ShadeFoliage(colors.DarkLeaf, colors.LightLeaf, 0, 0.62f);
        if (colors == TrackColors.Tundra) mesh.CoverTop(colors.Cover, 0.35f, 0.7f);  // dark below its snow: a white one looked like the harmless piles
        mesh.Fluff(75, 0.12f, 1.10f, 3, 0, 0.45f);
        for (int i = 0; i < 15; i++)
        {
            float x = -3.3f + i * 0.47f, up = 0.26f * Hash(i * 3);
            mesh.Blossom(V(x, 0.26f + up, -0.06f - 0.36f * MathF.Sqrt(1 - up * up * 6)),
                0.10f + 0.06f * Hash(i), i % 4 == 2 ? 0xFFF8EE : colors.Petal, colors.BlossomCenter, colors == TrackColors.Desert ? 6 : 5);
        }
        return mesh;
    }

    /// <summary>A group of flat toadstools.</summary>
    public static MeshBuilder Mushrooms(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.25f };
        foreach (var (x, z, size, cap) in ((float, float, float, int)[])[(-0.72f, 0.05f, 0.56f, 0xF0586A), (0.02f, 0.02f, 0.64f, 0xE94A62),
            (0.74f, -0.02f, 0.54f, 0xF0586A), (-0.36f, -0.26f, 0.34f, 0xFF8A6A), (0.42f, -0.28f, 0.38f, 0xFF7A8A)])
            mesh.Merge(Cap(cap), MatrixAt(x, 0, z, size));
        return mesh.Merge(Plants.Fern(5, colors.DarkLeaf, colors.LightLeaf, 0.28f, 6), MatrixAt(0.78f, 0, 0.22f));

        static MeshBuilder Cap(int color)
        {
            Vector3 capColor = Hex(color), white = Hex(0xFFF6E6);
            var it = new MeshBuilder { Gloss = 0.3f };
            it.Lathe(default, [(0.30f, -0.05f, white * 0.8f), (0.22f, 0.25f, white), (0.24f, 0.52f, white * 0.9f)], 7);
            it.Lathe(V(0, 0.45f, 0), [(0.22f, 0.02f, white * 0.72f), (0.62f, 0.0f, white * 0.82f),
                (0.72f, 0.08f, capColor * 0.8f), (0.64f, 0.30f, capColor), (0.40f, 0.47f, capColor * 1.06f), (0, 0.55f, capColor * 1.1f)], 11);
            foreach (var (a, h, r) in ((float, float, float)[])[(4.7f, 0.22f, 0.18f), (3.9f, 0.32f, 0.15f), (5.6f, 0.31f, 0.16f), (4.8f, 0.47f, 0.12f)])
            {
                float reach = 0.72f * MathF.Sqrt(MathF.Max(0, 1 - h * h / 0.31f));
                var (sin, cos) = MathF.SinCos(a);
                var facing = Vector3.Normalize(V(cos, 0.35f + h * 2.2f, sin));
                var side = Vector3.Normalize(Vector3.Cross(Vector3.UnitY, facing));
                it.Dome(V(cos * reach, 0.45f + h, sin * reach) + facing * 0.01f, -side * r, Vector3.Cross(facing, side) * r, 0.03f, [(1, white, white)], 7);
            }
            return it;
        }
    }

    /// <summary>Rolled straw with ribbons, from the fields.</summary>
    public static MeshBuilder HayBale(TrackColors colors)
    {
        Vector3 straw = Hex(0xF4C85A), deep = Hex(0xB87A34), ribbon = Hex(0xF0586A);
        var mesh = new MeshBuilder { Gloss = 0.05f };
        var rows = new (float x, float r)[] { (-1.0f, 0.31f), (-0.92f, 0.345f), (-0.56f, 0.35f), (-0.5f, 0.34f), (-0.36f, 0.34f),
            (-0.30f, 0.35f), (0.30f, 0.35f), (0.36f, 0.34f), (0.5f, 0.34f), (0.56f, 0.35f), (0.92f, 0.345f), (1.0f, 0.31f) };
        const int sides = 16;
        int first = mesh.Vertices.Count;
        for (int i = 0; i < rows.Length; i++)
            for (int k = 0; k < sides; k++)
            {
                var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides);
                bool isRibbon = i is 3 or 4 or 7 or 8;
                mesh.AddVertex(V(rows[i].x, 0.34f + cos * rows[i].r, sin * rows[i].r), V(i == 0 ? -0.5f : i == rows.Length - 1 ? 0.5f : 0, cos, sin),
                    isRibbon ? ribbon * (0.85f + 0.2f * cos) : Mix(deep, straw, 0.35f + 0.5f * Hash(k * 7 + i * 3) + 0.2f * cos));
            }
        for (int i = 0; i + 1 < rows.Length; i++)
            for (int k = 0; k < sides; k++)
            {
                int a = first + i * sides, b = a + sides, next = (k + 1) % sides;
                mesh.AddQuad(a + k, b + k, b + next, a + next);
            }
        foreach (int side in (int[])[-1, 1])
            mesh.Dome(V(side * 1.0f, 0.34f, 0), V(0, 0, side * 0.31f), V(0, 0.31f, 0),
                0.05f, [(0.25f, deep, deep), (0.5f, straw, straw), (0.75f, deep * 1.2f, deep * 1.2f), (1, straw, straw * 0.9f)], 12);
        mesh.Fluff(90, 0.11f, 1.1f, 5, 0.2f, 0.12f);
        return mesh.Blossom(V(-0.43f, 0.50f, -0.30f), 0.15f, 0xFFF4FA, colors.BlossomCenter).Blossom(V(0.43f, 0.50f, -0.30f), 0.15f, 0xFFF4FA, colors.BlossomCenter);
    }

    /// <summary>Blue ice with a little light caught in it.</summary>
    public static MeshBuilder IceBlock(TrackColors colors)
    {
        var model = new SdfModel { Blend = 0.05f, Gloss = 0.9f, Color = Hex(0x8CC8FF) };
        model.Box(V(-0.62f, 0.26f, 0), V(0.40f, 0.30f, 0.34f), 0.07f, Euler(0, 0.1f, 0.05f))
            .Box(V(0.10f, 0.31f, 0.03f), V(0.42f, 0.34f, 0.33f), 0.07f, Euler(0.03f, -0.08f, -0.04f))
            .Box(V(0.74f, 0.22f, 0), V(0.30f, 0.26f, 0.30f), 0.07f, Euler(0, 0.2f, 0.08f));
        var mesh = model.Build(0.145f, 1.2f, 0.12f).ForEach((ref Vertex vertex) =>
        {
            // as dark as old ice, to stand out on the snow
            vertex.Color = Mix(Hex(0x1C46B4), Hex(0x68B4F2),
                SmoothStep(0, 0.65f, vertex.Position.Y) * 0.7f + 0.3f * Noise(vertex.Position.X * 4, vertex.Position.Y * 4, vertex.Position.Z * 4));
            vertex.Glow = 0.18f;
        }).CoverTop(colors.Cover, 0.62f, 0.85f);
        mesh.Merge(Rocks.Crystal(2, 0x5A9AF8, 0xE8FFFF), MatrixAt(-0.98f, 0, -0.1f, 0.16f));
        mesh.Glow = 1;
        return mesh.Dome(V(0.10f, 0.32f, -0.315f), V(0.11f, 0, 0), V(0, 0.13f, 0),
            0.04f, [(0.5f, Vector3.One, Hex(0xF0FFFF)), (1, Hex(0xB8F6FF), Hex(0x8AD8FF))], 8);
    }

    /// <summary>Painted jars that someone left on the road.</summary>
    public static MeshBuilder ClayJars(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.25f };
        foreach (var (x, z, size, color, band) in ((float, float, float, int, int)[])
            [(-0.74f, 0.02f, 0.60f, 0xD8643C, 0x3FB8B0), (-0.02f, 0.0f, 0.66f, 0xF09A4A, 0xF0508A), (0.72f, 0.03f, 0.58f, 0xC8503A, 0xFFD25A),
                (0.36f, -0.26f, 0.36f, 0xF4B25E, 0x7A5AC8), (-0.38f, -0.26f, 0.34f, 0xE87A48, 0xFFF0D0)])
        {
            Vector3 clay = Hex(color), line = Hex(band);
            mesh.Lathe(V(x, 0, z),
                [.. (((float r, float y, Vector3 c)[])[(0.30f, -0.02f, clay * 0.7f), (0.46f, 0.18f, clay * 0.85f),
                    (0.56f, 0.42f, clay), (0.56f, 0.46f, line), (0.55f, 0.58f, line), (0.54f, 0.62f, clay * 1.05f),
                (0.36f, 0.84f, clay * 1.1f), (0.30f, 0.92f, clay), (0.40f, 1.0f, clay * 1.15f), (0.30f, 1.0f, clay * 0.4f),
                (0.1f, 0.9f, clay * 0.25f)]).Select(it => (it.r * size, it.y * size, it.c))], size > 0.5f ? 11 : 8);
        }
        return mesh.Blossom(V(-0.02f, 0.36f, -0.40f), 0.10f, colors.Petal, colors.BlossomCenter, 6);
    }

    /// <summary>A root that bends over the road and back into the earth.</summary>
    public static MeshBuilder RootArch(TrackColors colors)
    {
        var mesh = new MeshBuilder { Gloss = 0.05f };
        Vector3 wood = Hex(colors.Wood);
        void Root(float a, float b, float height, float r, float z) =>
            mesh.Loft([V(a, -0.22f, z), V(Mix(a, b, 0.2f), height * 0.85f, z * 0.4f),
                V(Mix(a, b, 0.55f), height, -z * 0.3f), V(Mix(a, b, 0.85f), height * 0.6f, z), V(b, -0.25f, z)],
            t => r * (1 - 0.35f * MathF.Sin(t * MathF.PI) * Hash((int)(a * 10))) * (1 + 0.08f * MathF.Sin(t * 40)),
            t => wood * (0.85f + 0.25f * MathF.Sin(t * 9)), 10, 8);
        Root(-1.0f, 0.72f, 0.48f, 0.17f, 0.12f);
        Root(-0.52f, 1.0f, 0.40f, 0.14f, -0.14f);
        Root(-0.95f, 0.05f, 0.24f, 0.09f, -0.28f);
        mesh.CoverTop(colors.LightLeaf, 0.55f, 0.85f);
        foreach (float x in (float[])[-0.66f, -0.2f, 0.5f, 0.7f])
            mesh.Merge(Plants.Fern((int)(x * 10) + 20, colors.DarkLeaf, colors.LightLeaf, 0.26f, 5), MatrixAt(x, x is -0.2f or 0.5f ? 0.46f : 0.1f, -0.05f));
        foreach (var (x, y, size) in ((float, float, float)[])[(-0.50f, 0.50f, 0.19f), (0.14f, 0.56f, 0.21f), (0.72f, 0.36f, 0.16f)])
            mesh.Blossom(V(x, y, -0.22f), size, 0xFFF4FA, colors.BlossomCenter);         // white, because dark roots are hard to see at night
        return mesh;
    }
}
