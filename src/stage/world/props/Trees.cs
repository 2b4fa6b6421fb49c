namespace Velmora.Stage;

/// <summary>Trees, with their pivot at the ground. isLod: a simplified version for the distance.</summary>
static class Trees
{
    public static readonly Vector3 Bark = Hex(0x7A5A4E), BarkTop = Hex(0xB08A6A);

    public enum Crown { Round, Tall, Flat }

    /// <summary>A bent trunk with roots, and a crown of blended balls, light above and dark below.
    /// isPlain: for places where no leaf texture can be used.</summary>
    public static MeshBuilder Leafy(int seed, int topColor, int lowColor, Crown crown = Crown.Round, bool isLod = false,
        int trunkColor = 0x9C6E54, bool isPlain = false)
    {
        float R(int i) => Hash(seed * 131 + i) - 0.5f;
        Vector3 high = Hex(topColor), deep = Hex(lowColor), wood = Hex(trunkColor);
        float h = 4.3f + R(1) * 1.2f;
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3[] stem = [V(0, -0.4f, 0), V(R(2) * 0.5f, h * 0.35f, R(3) * 0.4f),
            V(R(2) * 0.9f + R(4) * 0.4f, h * 0.75f, R(3) * 0.8f), V(R(4) * 1.2f, h + 0.6f, R(5))];
        mesh.Loft(stem, u => 0.44f * (1 - u * 0.55f) + 0.30f * MathF.Exp(-u * 9), u => Mix(wood * 0.8f, wood * 1.25f, u), isLod ? 2 : 4, isLod ? 4 : 6);
        if (!isLod)
            for (int i = 0; i < 3; i++)
            {
                var (sin, cos) = MathF.SinCos(i * 2.1f + R(6) * 2);
                var away = V(sin, 0, cos);
                Vector3 Beside(float up, float aside) => Vector3.Lerp(stem[0], stem[1], up) + away * aside;
                mesh.Loft([Beside(0.7f, 0.33f), Beside(0.35f, 0.5f), away * 1.15f - V(0, 0.15f, 0)],
                    u => 0.18f * (1.1f - MathF.Abs(2 * u - 1)), _ => wood * 0.72f, 2, 4);      // thin at the trunk, or it would look like a plank
            }
        var center = stem[3] + V(0, 0.4f, 0);
        if (isLod && crown == Crown.Flat)      // too thin for a coarse SDF mesh
            return mesh.Merge(new MeshBuilder { Gloss = 0 }.Lathe(center,
                [(0.3f, -0.5f, deep * 0.7f), (2.4f, -0.65f, deep * 0.85f), (3.2f, -0.15f, Mix(deep, high, 0.2f)),
                    (3.0f, 0.6f, Mix(deep, high, 0.65f)), (1.8f, 1.3f, high), (0, 1.6f, high)], 9, 0.08f).Leafy(0.32f));
        var model = new SdfModel { Blend = crown == Crown.Tall ? 0.30f : 0.52f, Gloss = 0, Sway = 0.15f, Color = high,
            Displacement = p => 0.09f * MathF.Sin(p.X * 2.7f + seed) * MathF.Sin(p.Y * 3.1f) * MathF.Sin(p.Z * 2.9f) };
        AddCrown(model, crown, center, R);
        float foot = center.Y - 1.3f, tip = center.Y + (crown == Crown.Tall ? 3.3f : 1.9f);
        var leafMesh = isLod && crown == Crown.Round  // rounder than a coarse SDF mesh, and cheaper
            ? new MeshBuilder { Gloss = 0 }.Lathe(center + V(0, 0.1f, 0), [(0.9f, -1.15f, high), (2.35f, -0.75f, high), (2.75f, 0.15f, high),
                (2.15f, 1.35f, high), (1.0f, 2.25f, high), (0, 2.45f, high)], 9, 0.05f).BendNormalsUp(0.1f)
            : isLod && crown == Crown.Tall      // from afar, its balls look like skirts
            ? new MeshBuilder { Gloss = 0 }.Lathe(center, [(1.3f, -1.5f, high), (2.05f, -0.9f, high), (1.5f, 0.25f, high),
                (1.54f, 0.47f, high), (1.05f, 1.4f, high), (1.09f, 1.62f, high), (0.8f, 2.7f, high), (0, 3.6f, high)], 7).BendNormalsUp(0.15f)
            : crown == Crown.Round && !isPlain ? model.ShrinkWrap(center + V(0, 0.45f, 0), 24, 12, 1, 0.40f)
            : crown == Crown.Flat ? model.ShrinkWrap(center + V(0, 0.2f, 0), 21, 10, 1, 0.40f)
            : model.Build(isPlain ? 0.42f : 0.58f, 1, 0.40f);
        if (crown == Crown.Tall && !isLod)      // a coarse SDF mesh ends in a stump, so its top is stretched to a point
            leafMesh.ForEach((ref Vertex vertex) =>
            {
                float up = SmoothStep(center.Y + 2.2f, center.Y + 3.7f, vertex.Position.Y);
                var stalk = center + V(R(3) * 0.4f, vertex.Position.Y - center.Y + up * 0.8f, R(7) * 0.4f);
                vertex.Position = Vector3.Lerp(vertex.Position with { Y = stalk.Y }, stalk, up * 0.95f);
            });
        var leaves = ShadeClumps(leafMesh, deep, high, foot, tip, crown == Crown.Flat ? 0.32f : 0.60f);
        if (!isPlain)      // the rider sees their shaded side, where blossoms would look like ash
            leaves.BendNormalsUp(0.40f).ForEach((ref Vertex vertex) => vertex.Occlusion = 0.60f + 0.40f * vertex.Occlusion);
        if (!isLod && !isPlain) leaves.Fluff(60, 0.36f, 1.08f, seed, 0, 0.50f, minNormalY: -0.15f);
        return mesh.Merge(leaves);
    }

    static void AddCrown(SdfModel model, Crown crown, Vector3 center, Func<int, float> R)
    {
        switch (crown)
        {
            case Crown.Round:
                model.Ellipsoid(center + V(0, 0.5f, 0), V(1.7f, 1.35f, 1.7f));
                for (int i = 0; i < 5; i++)
                {
                    float angle = i * 1.257f + R(7) * 3, reach = 1.74f + R(i + 8) * 0.3f;
                    model.Ellipsoid(center + V(MathF.Sin(angle) * reach, -0.1f + i % 2 * 0.55f + R(i + 20) * 0.4f, MathF.Cos(angle) * reach),
                        new Vector3(1.10f + R(i + 30) * 0.3f) * V(1, 0.92f, 1));
                }
                for (int i = 0; i < 3; i++) model.Sphere(center + V(MathF.Sin(i * 2.1f) * 0.95f, 1.65f + R(40 + i) * 0.5f, MathF.Cos(i * 2.1f) * 0.95f), 0.95f);
                break;
            case Crown.Tall:
                for (int i = 0; i < 4; i++) model.Ellipsoid(center + V(R(i) * 0.4f, -0.6f + i * 1.15f, R(i + 4) * 0.4f),
                    V(1.9f - i * 0.42f, 0.95f, 1.9f - i * 0.42f));
                break;
            default:
                model.Ellipsoid(center + V(0, 0.45f, 0), V(2.3f, 1.15f, 2.3f));
                for (int i = 0; i < 6; i++)
                {
                    float angle = i * 1.05f + R(9);
                    model.Ellipsoid(center + V(MathF.Sin(angle) * 1.9f, 0.1f + R(i) * 0.4f, MathF.Cos(angle) * 1.9f), V(1.4f, 0.75f, 1.4f));
                }
                break;
        }
    }

    /// <summary>A giant tree among the distant hills: a wide crown on a bent trunk, and clumps of blossoms below it on boughs of their own.</summary>
    public static MeshBuilder AncientTree(int seed, int topColor, int lowColor)
    {
        Vector3 high = Hex(topColor), deep = Hex(lowColor), wood = Hex(0x8A5A5C);
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3[] stem = [V(0, -0.4f, 0), V(0.3f, 1.4f, 0), V(-0.1f, 3.1f, 0.1f), V(0.1f, 4.9f, 0)];
        mesh.Loft(stem, u => 0.58f * (1 - u * 0.5f) + 0.40f * MathF.Exp(-u * 9), u => wood * (0.75f + 0.35f * u), 6, 7);
        AddClump(V(0.1f, 6.0f, 0), 2.6f, 24, 11, 7, 80);
        for (int i = 0; i < 3; i++)
        {
            float angle = 1.35f + i * 2.1f + 0.5f * Hash(seed + i), reach = 2.4f + 0.4f * Hash(seed + i + 5);
            Vector3 from = CatmullRom(stem, 0.52f + 0.08f * i), at = V(MathF.Sin(angle) * reach, 4.1f + 0.5f * i, -MathF.Cos(angle) * reach);
            mesh.Loft([from, Vector3.Lerp(from, at, 0.55f) - V(0, 0.15f, 0), at], u => 0.24f * (1.2f - u), _ => wood * 0.95f, 3, 4);
            AddClump(at, 1.2f, 12, 6, 4, 16);
        }
        return mesh;

        void AddClump(Vector3 at, float size, int sides, int rows, int balls, int tips)
        {
            var model = new SdfModel { Blend = 0.35f * size, Gloss = 0, Color = high };
            model.Ellipsoid(at, V(1, 0.60f, 1) * size);
            for (int i = 0; i < balls; i++)
            {
                float angle = (i + 0.4f * Hash(seed + i)) * MathF.Tau / balls, reach = 0.74f * size;
                model.Ellipsoid(at + V(MathF.Sin(angle) * reach, (i % 2 * 0.34f - 0.16f) * size, MathF.Cos(angle) * reach), V(0.50f, 0.42f, 0.50f) * size);
            }
            model.Ellipsoid(at + V(0.14f, 0.40f, -0.1f) * size, V(0.62f, 0.42f, 0.62f) * size);
            var heap = ShadeClumps(model.ShrinkWrap(at, sides, rows, 1, 0.40f), deep, high * 1.04f, at.Y - 0.5f * size, at.Y + 0.7f * size, 0.5f);
            mesh.Merge(heap.ForEach((ref Vertex vertex) => vertex.Color *= 0.7f + 0.3f * vertex.Occlusion).BendNormalsUp(0.4f)
                .Fluff(tips, 0.36f, 1.05f, seed, 0, 0.5f, minNormalY: -0.15f).UnwrapLeaves());
        }
    }

    // Gives every clump its own light top and dark base, and the leaf texture.
    static MeshBuilder ShadeClumps(MeshBuilder crown, Vector3 deep, Vector3 high, float foot, float tip, float leaf) => crown.ForEach((ref Vertex vertex) =>
    {
        float t = 0.52f * SmoothStep(-0.75f, 0.85f, vertex.Normal.Y) + 0.48f * SmoothStep(foot, tip, vertex.Position.Y);
        vertex.Color = Mix(deep * 0.86f, high, t * (0.30f + 0.70f * vertex.Occlusion))
            * (0.95f + 0.10f * Noise(vertex.Position.X * 1.6f, vertex.Position.Y * 1.6f, vertex.Position.Z * 1.6f))
            + V(0.05f, 0.03f, -0.02f) * SmoothStep(0.55f, 0.95f, t);
        vertex.Occlusion = 0.35f + 0.65f * vertex.Occlusion;
        vertex.Normal = Vector3.Normalize(vertex.Normal + V(0, 0.25f, 0));
    }).Leafy(leaf);

    /// <summary>Layers of boughs, laden with snow: every second point hangs lower and reaches farther.</summary>
    public static MeshBuilder Fir(int seed, int needleColor, int snowColor, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0, Sway = 0.05f };
        Vector3 green = Hex(needleColor), white = Hex(snowColor);
        float h = 6.4f + Hash(seed) * 2;
        const int skirts = 5;
        for (int i = 0; i < skirts; i++)
        {
            int sides = isLod ? 6 : 14 - 2 * i;      // the lower ones pass close to the camera
            float f = i / (float)skirts, y = 1.0f + f * (h - 1.3f), r = 1.95f * MathF.Pow(1 - f, 0.85f) + 0.28f,
                rise = h / skirts * 1.5f, turn = Hash(seed + i) * 6;
            var center = V((Hash(seed + i) - 0.5f) * 0.2f, y, (Hash(seed + i + 9) - 0.5f) * 0.2f);
            (float reach, float up, Vector3 ringColor, float facing)[] rings = isLod
                ? [(1.04f, -0.28f, green * 1.15f - new Vector3(0.10f), 0.3f), (0.68f, rise * 0.26f, white, 0.8f), (0, rise, white, 0.8f)]
                : [(1, -0.26f, green * 0.9f, 0.2f),      // open below: a lid between such uneven points would hang down in dark splinters
                    (0.93f, -0.06f, green * 1.25f, 0.5f), (0.74f, rise * 0.20f, white, 0.8f), (0, rise, white, 0.8f)];
            int first = mesh.Vertices.Count;
            foreach (var (reach, up, color, facing) in rings)
                for (int k = 0; k <= sides; k++)
                {
                    bool isRound = reach < 0.6f, isLow = k % 2 == 0;
                    float radius = r * reach * (isRound ? 1 : isLow ? 1.08f : 0.86f), dip = isRound ? 0 : isLow ? -0.13f : 0.10f;
                    var (sin, cos) = MathF.SinCos(k * MathF.Tau / sides + turn);
                    mesh.Uv = new(k * 7f / sides, (up - reach) * 0.9f);
                    mesh.AddVertex(center + V(sin * radius, up + dip, cos * radius), Vector3.Normalize(V(sin, facing, cos)), color);
                }
            for (int ring = 0; ring < rings.Length - 1; ring++)
                for (int k = 0; k < sides; k++)
                {
                    int a = first + ring * (sides + 1) + k, b = a + sides + 1;
                    if (ring < rings.Length - 2) mesh.AddQuad(a, b, b + 1, a + 1);
                    else mesh.AddTriangle(a, b, a + 1);
                }
        }
        mesh.ForEach((ref Vertex vertex) => vertex.Leaf = vertex.Color == white ? 0 : 1);
        mesh.Uv = default;
        return mesh.Lathe(V(0, -0.3f, 0), [(0.32f, 0, Bark * 0.7f), (0.24f, 1.7f, Bark)], isLod ? 4 : 6);
    }

    public static MeshBuilder Palm(int seed, int frondColor, int tipColor, bool isLod = false)
    {
        var mesh = new MeshBuilder { Gloss = 0 };
        float h = 6 + Hash(seed) * 2.4f, lean = Hash(seed + 1) * 1.6f - 0.8f;
        Vector3 green = Hex(frondColor), light = Hex(tipColor);
        Vector3[] stem = [V(0, -0.4f, 0), V(lean * 0.3f, h * 0.4f, 0), V(lean, h * 0.8f, 0.2f), V(lean * 1.5f, h, 0.3f)];
        mesh.Loft(stem, u => 0.34f * (1 - u * 0.5f) + 0.035f * MathF.Sin(u * 60),
            u => Mix(Bark, BarkTop, 0.3f + 0.5f * Frac(u * 9)), isLod ? 2 : 8, isLod ? 4 : 5);
        int count = isLod ? 6 : 11;
        for (int i = 0; i < count; i++)
        {
            float length = 3.1f + Hash(seed + i + 20), up = i % 2 == 0 ? 1.1f : 0.4f;
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / count + Hash(seed + i) * 0.4f);
            var away = V(sin, 0, cos);
            mesh.Leaf([stem[3], stem[3] + away * length * 0.45f + V(0, up, 0),
                stem[3] + away * length * 0.85f + V(0, up * 0.3f - 0.5f, 0), stem[3] + away * length + V(0, -1.5f, 0)],
                V(cos, 0, -sin), u => 0.62f * MathF.Sin(MathF.PI * (0.08f + u * 0.90f)), u => Mix(green, light, u), isLod ? 2 : 4, -0.45f, 0.1f, 0.5f);
        }
        return mesh;
    }

    /// <summary>A giant of the jungle: a pillar on roots like walls, with its crown somewhere above the screen.</summary>
    public static MeshBuilder Giant(int seed, int trunkColor, int mossColor, bool isLod = false)
    {
        Vector3 wood = Hex(trunkColor), green = Hex(mossColor);
        var mesh = new MeshBuilder { Gloss = 0 };
        Vector3 BarkColor(float u) => Mix(Mix(wood * 1.1f, green * 1.2f, 0.7f * SmoothStep(0.16f, 0, u)), wood * 1.25f, u);
        float RadiusAt(float u) => 1.15f * (1 - u * 0.35f) + 0.9f * MathF.Exp(-u * 14);
        mesh.Loft([V(0, -0.5f, 0), V(0.2f, 8, 0), V(0.1f, 18, 0.3f), V(0.5f, 27, 0)], RadiusAt, BarkColor, isLod ? 3 : 7, isLod ? 5 : 10, rootOcclusion: 0.85f);
        if (!isLod)
        {
            mesh.ForEach((ref Vertex vertex) =>  // bark in folds, with moss between them
            {
                float fold = MathF.Cos(MathF.Atan2(vertex.Normal.X, vertex.Normal.Z) * 5);
                float moss = SmoothStep(0.45f, 0.75f, Noise(vertex.Position.X * 0.9f, vertex.Position.Y * 0.3f, vertex.Position.Z * 0.9f + seed));
                vertex.Color = Mix(vertex.Color * (1 + 0.20f * fold), green, 0.55f * moss);
            });
            for (int k = 0; k < 2; k++)      // creepers wind around it
            {
                Vector3 PointAround(float turn, float y)
                {
                    var (sin, cos) = MathF.SinCos(turn + k * 2.6f);
                    return V(sin * (RadiusAt(y / 27) + 0.02f) + 0.15f, y, cos * (RadiusAt(y / 27) + 0.02f));
                }
                mesh.Loft([.. Enumerable.Range(0, 12).Select(i => PointAround(i * (k == 0 ? 0.75f : -0.6f), i * 1.25f - 0.2f))],
                    t => 0.18f * (1.15f - t), t => Mix(green * 0.8f, green * 1.35f, t), 16, 3, rootOcclusion: 1);
            }
        }
        var light = green * 1.25f;
        mesh.Merge(new MeshBuilder { Gloss = 0 }.Lathe(V(0.4f, 22.5f, 0),
            [(0.9f, 1.6f, green * 0.5f), (5.0f, -0.9f, green * 0.55f), (6.6f, 0.3f, green * 0.9f),
                (5.9f, 2.4f, light), (3.2f, 4.5f, light * 1.05f), (0, 5.2f, light * 1.05f)],
            8, 0.16f, 0.85f).Leafy(0.6f));                      // above the screen once the tree is near
        if (isLod) return mesh;
        for (int i = 0; i < 5; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 1.26f + Hash(seed + i));
            mesh.Loft([V(sin * 0.3f, 2.6f, cos * 0.3f), V(sin * 1.4f, 0.9f, cos * 1.4f), V(sin * 3.0f, -0.3f, cos * 3.0f)],
                u => 0.50f * (1.15f - u), u => Mix(wood, green, 0.55f * u), 3, 5);
        }
        return mesh;
    }
}
