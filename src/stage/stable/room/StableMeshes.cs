namespace Velmora.Stage;

/// <summary>The stable inside a hollow tree: boards, a round door to the meadow, lanterns, straw.
/// The horse stands at the origin, with the door ahead.</summary>
static class StableMeshes
{
    const float Radius = 4.5f, Height = 5.4f, WallAngle = 3.7f;
    const float RopeLength = 1;                                     // from a lamp to its hook
    static readonly Vector3 LampHook = V(2.8f, 2.15f + RopeLength, 1.25f);
    const int PlankCount = 34;

    /// <summary>Where the camera enters and where it stays. It only looks ahead, so meshes need no back here.</summary>
    public static readonly Vector3[] CameraPositions = [V(0, 2, -9), V(0, 1.8f, -7)];

    /// <summary>The part of the door's plane through which the land outside can be seen.</summary>
    public const float DoorZ = 3.86f, DoorHalfWidth = 2.4f, DoorHeight = 3.65f;

    static readonly Vector3 lightWood = Hex(0xD8A268);

    // Position, color and reach of each lamp. The last one is the daylight from the door.
    static readonly (Vector3 position, Vector3 color, float reach)[] lamps =
    [
        (V(-2.75f, 2.42f, 1.3f), Hex(0xFFC060) * 0.9f, 3.2f), (V(2.9f, 2.42f, 1.2f), Hex(0xFFC060) * 0.9f, 3.2f), (V(0, 1.6f, 3.6f), Hex(0xFFF0B8) * 0.9f, 4.2f)
    ];

    // Pools of warm light, baked into the vertex colors.
    static MeshBuilder BakeLamps(this MeshBuilder mesh) => mesh.ForEach((ref Vertex vertex) =>
    {
        var light = Vector3.One;
        foreach (var (at, color, reach) in lamps)
        {
            float closeness = 1 - (vertex.Position - at).Length() / reach;
            if (closeness > 0) light += color * closeness * closeness
                * (0.45f + 0.55f * MathF.Max(0, Vector3.Dot(vertex.Normal, Vector3.Normalize(at - vertex.Position))));
        }
        vertex.Color *= light;
    });

    static bool IsDoor(int plank, float up)
    {
        float side = MathF.Abs(plank + 0.5f - PlankCount / 2f) / 4.4f;
        return side < 1 && up * Height < 2.2f + 1.25f * MathF.Sqrt(1 - side * side);
    }

    public static MeshBuilder Walls()
    {
        var it = new MeshBuilder { Gloss = 0.05f };
        foreach (var (color, back, gap) in ((int, float, float)[])[(0xB07A50, 0, 0.06f), (0x5A3626, 0.04f, -0.02f)])
            it.Boards(PlankCount, 18, Hex(color), (across, up) =>
            {
                var (sin, cos) = MathF.SinCos((across - 0.5f) * WallAngle);
                float r = Radius + back - up * up;
                return V(sin * r * 1.12f, up * Height, cos * r);
            }, IsDoor, gap);
        var arch = Arch(0);
        it.Loft(arch, _ => 0.17f, t => Hex(0x8A5A3A) * (1 + 0.12f * MathF.Sin(t * 70)), 30, 8);
        for (int side = -1; side <= 1; side += 2) AddSide(it, side);
        return it.BakeLamps();
    }

    static Vector3[] Arch(float ahead)
    {
        var it = new Vector3[13];
        for (int i = 0; i < it.Length; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 12);
            it[i] = V(-cos * 2.28f, i % 12 == 0 ? 0 : 2.15f + sin * 1.35f, DoorZ) + V(0, 0.55f, -1) * ahead;
        }
        return it;
    }

    // A root that carries the roof, a stall's rail, the lamp's arm.
    static void AddSide(MeshBuilder mesh, int side)
    {
        mesh.Merge(StableFront.LanternArm(), Matrix4x4.CreateTranslation(LampHook.X * side, LampHook.Y, LampHook.Z));
        mesh.Loft([V(4.3f * side, -0.3f, 0.4f), V(3.75f * side, 1.4f, 0.9f),
            V(3.35f * side, 3.0f, 1.2f), V(1.6f * side, 4.7f, 1.3f), V(-0.2f * side, 5.1f, 1.3f)],
            t => 0.42f - 0.2f * t + 0.3f * MathF.Exp(-t * 12), t => Mix(Hex(0x7A5038), Hex(0xB07E54), t) * (1 + 0.07f * MathF.Sin(t * 50)), 16, 9);
        mesh.Box(V(2.15f * side, 0.62f, 2.4f), V(0.09f, 0.62f, 0.09f), lightWood * 0.9f);
        for (int i = 0; i < 2; i++) mesh.Box(V(3.3f * side, 1.0f - i * 0.45f, 2.4f), V(1.15f, 0.075f, 0.05f), lightWood * (1 - i * 0.05f));
        mesh.Lathe(V(2.15f * side, 1.22f, 2.4f), [(0.13f, 0, lightWood), (0.14f, 0.08f, lightWood * 1.1f), (0, 0.19f, lightWood * 1.1f)], 10);
    }

    public static MeshBuilder Floor()
    {
        var it = new MeshBuilder { Gloss = 0.05f };
        it.Box(V(0, -0.06f, 0), V(7, 0.04f, 5.1f), Hex(0x6A4530));
        it.Boards(22, 12, Hex(0xC9935F), (across, up) => V((across - 0.5f) * 12, 0, -5 + up * 10.2f), gap: 0.045f);
        for (int i = 0; i < 60; i++)
        {
            Vector3 at = V((Hash(i) - 0.5f) * 7, 0.01f, -2 + 4.5f * Hash(i + 100));
            for (int k = 0; k < 3; k++)
            {
                var (sin, cos) = MathF.SinCos(i * 2.1f + k * 1.3f);
                it.Leaf([at, at + V(cos * 0.1f, 0.02f, sin * 0.1f), at + V(cos * 0.2f, 0.012f, sin * 0.2f)],
                    V(-sin, 0, cos), _ => 0.009f, t => Mix(Hex(0xD8A84A), Hex(0xFFE08A), t), 2, 0, isDoubleSided: false);
            }
        }
        return it.BendNormalsUp(1).BakeLamps();
    }

    /// <summary>Buckets of fruit, hay, and lamps, which move when touched. Each moves around its own origin; for a lamp, that is its hook.</summary>
    public static readonly (string name, Vector3 at, Func<MeshBuilder> make)[] Props =
    [
        ("Hay0", V(-3.0f, 0, 1.5f), () => Hay(1).Scaled(1.15f)), ("Hay1", V(3.3f, 0, 1.7f), () => Hay(4).Scaled(0.9f, 2)),
        ("Bucket0", V(2.05f, 0, -0.2f), () => Bucket(0xA8683C, 0xE8403A).Scaled(1.15f)),
        ("Bucket1", V(2.85f, 0, 0.25f), () => Bucket(0x5A9AC0, 0xFF9A3A).Scaled(0.95f)),
        ("Lamp0", LampHook with { X = -LampHook.X }, Lamp), ("Lamp1", LampHook, Lamp),
    ];

    static MeshBuilder Lamp() => new MeshBuilder().Merge(StableFront.Lantern(), Matrix4x4.CreateScale(1.05f) * Matrix4x4.CreateTranslation(0, -RopeLength, 0));

    static MeshBuilder Scaled(this MeshBuilder mesh, float size, float angle = 0) =>
        new MeshBuilder().Merge(mesh, Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(angle));

    /// <summary>Bakes in the light of its place, but keeps the mesh around its own origin.</summary>
    public static MeshBuilder BakeLightAt(MeshBuilder mesh, Vector3 at) =>
        new MeshBuilder().Merge(new MeshBuilder().Merge(mesh, Matrix4x4.CreateTranslation(at)).BakeLamps()
            .CullBackfaces([.. CameraPositions, .. swingingCameraPositions]), Matrix4x4.CreateTranslation(-at));

    // Relative to an object that swings or hops, the camera moves.
    static readonly Vector3[] swingingCameraPositions = [V(-3, 2, -8), V(3, 2, -8), V(0, 4, -8), V(0, 0, -8)];

    static MeshBuilder Hay(int seed)
    {
        var model = new SdfModel { Blend = 0.3f, Gloss = 0, Color = Hex(0xDBA23E) };
        model.Ellipsoid(V(0, 0.1f, 0), V(1.1f, 0.62f, 0.8f)).Ellipsoid(V(0.5f, 0.1f, -0.25f), V(0.75f, 0.42f, 0.6f))
            .Ellipsoid(V(-0.55f, 0.05f, -0.2f), V(0.7f, 0.40f, 0.55f));
        return model.Build(0.17f, 0.9f, 0.15f).Fluff(620, 0.30f, 1.16f, seed, 0.1f, 0.06f);
    }

    static MeshBuilder Bucket(int color, int fruitColor)
    {
        Vector3 wood = Hex(color), band = Hex(0xB8A890);
        var it = new MeshBuilder { Gloss = 0.2f };
        it.Lathe(default,
        [
            (0.27f, 0, wood * 0.7f), (0.30f, 0.12f, wood), (0.305f, 0.14f, band), (0.315f, 0.20f, band), (0.32f, 0.22f, wood), (0.36f, 0.46f, wood * 1.1f),
            (0.33f, 0.46f, wood * 0.8f), (0.30f, 0.30f, wood * 0.5f), (0, 0.30f, wood * 0.5f)
        ], 14);
        it.Gloss = 0.5f;
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            var at = i == 7 ? V(0, 0.47f, 0) : V(sin * 0.19f, 0.36f, cos * 0.19f);
            var skin = Hex(fruitColor) * (0.85f + 0.25f * Hash(i));
            it.Lathe(at,
            [
                (0.105f, 0.025f, skin * 0.85f), (0.130f, 0.10f, skin), (0.107f, 0.175f, skin * 1.1f), (0.060f, 0.212f, skin * 1.12f),
                (0, 0.18f, skin * 0.7f)
            ], 14);
            it.Leaf([at + V(0, 0.19f, 0), at + V(0.05f, 0.25f, 0), at + V(0.11f, 0.23f, 0)],
                V(0, 0, 1), t => 0.03f * MathF.Sin(MathF.PI * (0.1f + t * 0.85f)), _ => Hex(0x7AC04A), 2);
        }
        return it;
    }

    static readonly Vector3[][] vinePaths =
        [Arch(0.18f), [V(-3.5f, 3.1f, 1.1f), V(-1.8f, 2.75f, 1.5f), V(0, 3.95f, 1.5f), V(1.8f, 2.75f, 1.5f), V(3.5f, 3.1f, 1.1f)]];

    // Sways in the draft of the open door; blossoms move with their vine.
    static MeshBuilder WithSway(this MeshBuilder it) => it.ForEach((ref Vertex vertex) => vertex.Sway = 0.2f);

    public static MeshBuilder Vines()
    {
        var it = new MeshBuilder();
        foreach (var path in vinePaths)
        {
            it.Loft(path, _ => 0.036f, _ => Hex(0x5A8A3A), 22, 5);
            for (int i = 0; i < 42; i++)
            {
                var p = CatmullRom(path, (i + 0.5f) / 42);
                var direction = Vector3.Normalize(V(Hash(i) - 0.5f, Hash(i + 5) * 0.8f - 0.55f, -0.45f - Hash(i + 9) * 0.4f));
                float length = 0.24f * (0.8f + 0.5f * Hash(i + 3));
                it.Leaf([p, p + direction * length * 0.5f, p + direction * length - V(0, 0.05f, 0)],
                    Vector3.Cross(direction, V(0.2f, 1, 0)), t => length * 0.30f * MathF.Sin(MathF.PI * (0.08f + t * 0.88f)),
                    t => Mix(Hex(0x4F9A3F), Hex(0xA4D860), t), 2, 0.2f);
            }
        }
        return it.BakeLamps().WithSway().CullBackfaces(CameraPositions);
    }

    /// <summary>The flowers of the horse that lives here, along one vine.</summary>
    public static MeshBuilder Blossoms(Breed horse, int vine)
    {
        var it = new MeshBuilder();
        for (int i = 0; i < 15; i++)
            it.AddEmblem(horse, CatmullRom(vinePaths[vine], (i + 0.5f) / 15) + V(0, 0, -0.08f), 0.16f * (0.8f + 0.4f * Hash(i + 2)), V(Hash(i) - 0.5f, 0.3f, -1));
        return it.WithSway().CullBackfaces(CameraPositions);
    }

    /// <summary>isOwn: the fields in the horse's color; otherwise the rug below them.</summary>
    public static MeshBuilder Rug(bool isOwn)
    {
        Vector3 cream = Hex(0xFFF0DC), teal = Hex(0x4FB8B0);
        var it = new MeshBuilder { Gloss = 0 };
        if (isOwn)
        {
            it.Dome(V(0, 0.020f, 0.3f), V(2.1f, 0, 0) * 0.30f, V(0, 0, 1.5f) * 0.30f, 0.001f, [(1, new(0.95f), new(0.95f))], 40);
            const int sides = 60;
            for (int i = 0; i <= sides; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.Tau / sides);
                foreach (float r in (float[])[0.70f, 0.90f]) it.AddVertex(V(cos * 2.1f * r, 0.020f, 0.3f + sin * 1.5f * r), Vector3.UnitY, new(0.95f));
            }
            int first = it.Vertices.Count - 2 * (sides + 1);
            for (int i = 0; i < sides; i++) it.AddQuad(first + 2 * i, first + 2 * i + 1, first + 2 * i + 3, first + 2 * i + 2);
        }
        else it.Dome(V(0, 0.012f, 0.3f), V(2.1f, 0, 0), V(0, 0, 1.5f), 0.001f, [(0.36f, cream, cream), (0.64f, teal, teal), (1, cream, cream)], 40);
        return it.BendNormalsUp(1);
    }
}
