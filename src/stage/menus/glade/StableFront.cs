namespace Velmora.Stage;

/// <summary>Front of a guardian's stable: a hollow trunk, a round door with the horse's flower, a treetop in its colors. Faces the viewer.</summary>
static class StableFront
{
    // Range of camera positions, in the stable's own units. The closer ones are zoomed in on a stable, so they see others less from the side.
    static readonly Vector3[] cameraPositions =
        [.. from x in (float[])[-1, 1] from y in (float[])[1.5f, 4.5f] from at in (Vector2[])[new(17, -17.6f), new(9, -12)] select V(x * at.X, y, at.Y)];

    public static MeshBuilder Make(Breed horse, int seed) => House(horse, seed).Merge(Crown(horse, seed));

    /// <summary>Trunk and door: everything without painted leaves.</summary>
    public static MeshBuilder House(Breed horse, int seed)
    {
        var clumps = CrownModel(seed);
        return Trunk().CullWhere(p => p.Y < -0.15f || IsBehindDoor(p) || clumps.Distance(p) < -0.15f).Merge(Door(horse)).CullBackfaces(cameraPositions);
    }

    static bool IsBehindDoor(Vector3 p) => p.Z is > -0.68f and < -0.3f && V(p.X / 1.05f, (p.Y - 1.25f) / 1.35f, 0).LengthSquared() < 1;

    static MeshBuilder Trunk()
    {
        var c = new SdfModel { Blend = 0.35f, Gloss = 0, Color = Hex(0xB0835E) };
        c.Capsule(V(0, -0.4f, 0.9f), V(0, 4.4f, 1.1f), 1.95f, 1.30f);
        c.Capsule(V(1.1f, 3.3f, 1), V(2.5f, 4.9f, 0.8f), 0.5f, 0.3f);
        c.Capsule(V(-1.1f, 3.1f, 1), V(-2.4f, 4.7f, 0.8f), 0.5f, 0.3f);
        foreach (float angle in (float[])[-1.5f, -0.95f, 0.95f, 1.5f])
        {
            var (sin, cos) = MathF.SinCos(angle);
            c.Capsule(V(sin * 1.5f, 0.9f, 0.9f - cos * 1.4f), V(sin * 2.9f, -0.25f, 0.9f - cos * 2.4f), 0.5f, 0.2f);
        }
        c.Subtracts = true;
        c.Blend = 0.12f;
        c.Box(V(0, 1.0f, -1.75f), V(1.75f, 2.6f, 1.1f), 0.5f);
        c.Subtracts = false;
        c.Displacement = p => p.Z < -0.5f && MathF.Abs(p.X) < 1.5f ? 0 : 0.05f * BarkPattern(p);
        c.Paint((p, old) => Mix(old * 0.72f, old * 1.12f, 0.5f - 0.5f * BarkPattern(p)));
        c.Paint((p, old) => Mix(old, Hex(0x8FC05A), 0.75f * SmoothStep(0.5f, 0.1f, p.Y + 0.3f * Noise(p.X * 2, p.Z * 2))));   // moss at its foot
        return c.Build(0.22f, 0.9f, 0.25f);
    }

    static float BarkPattern(Vector3 p) => MathF.Sin(MathF.Atan2(p.X, p.Z - 1) * 15 + p.Y * 0.5f);

    /// <summary>Warm light of the room, visible when the door is open.</summary>
    public static MeshBuilder Doorway()
    {
        var it = new MeshBuilder { Gloss = 0, Glow = 0.7f };
        return it.Dome(V(0, 1.25f, -0.86f), V(1.26f, 0, 0), V(0, 1.56f, 0), 0.01f,
            [(0, Hex(0xFFF6D0), Hex(0xFFF0B8)), (0.7f, Hex(0xFFD98A), Hex(0xF0B060)), (1, Hex(0xB87838), Hex(0x8A5228))], 34);
    }

    public static MeshBuilder Door(Breed horse)
    {
        var it = new MeshBuilder { Gloss = 0.1f };
        Vector3 wood = Hex(0xD09A62), paint = Mix(horse.CoatColor, wood, 0.30f), gold = Hex(0xFFC83C);
        it.Dome(V(0, 1.25f, -0.70f), V(1.30f, 0, 0), V(0, 1.62f, 0), 0.12f,
            [(0.82f, paint * 1.1f, paint * 0.82f), (0.86f, wood * 0.45f, wood * 0.45f), (1, wood * 1.15f, wood * 0.85f)], 34);
        for (int i = -2; i <= 2; i++) it.Box(V(i * 0.38f, 1.25f, -0.81f), V(0.012f, 1.22f - 0.11f * i * i, 0.012f), paint * 0.5f);
        it.Blossom(V(0, 1.78f, -0.86f), V(0, 0.1f, -1), 0.44f, 6, horse.HairColor, Mix(horse.HairTipColor, Vector3.One, 0.25f), Hex(0xFFD35A), 0.25f, 0.40f);
        return it.Lathe(V(0.72f, 1.05f, -0.86f), [(0, -0.07f, gold), (0.07f, 0, gold), (0, 0.07f, Hex(0xFFE08A))], 8);
    }

    /// <summary>A door that opens also needs a back.</summary>
    public static MeshBuilder OpenDoor(Breed horse) =>
        Door(horse).Dome(V(0, 1.25f, -0.68f), V(-1.30f, 0, 0), V(0, 1.62f, 0), 0.01f, [(0.84f, Hex(0xE0AE74), Hex(0xB98450)), (1, Hex(0x9A6238), Hex(0x7E4C2A))], 34);

    static SdfModel CrownModel(int seed)
    {
        var c = new SdfModel { Blend = 0.30f, Gloss = 0, Sway = 0.10f };
        for (int i = 0; i < 19; i++)
        {
            float t = i / 18f, r = 2.5f * MathF.Sqrt(1 - t * 0.85f);
            var (sin, cos) = MathF.SinCos(i * 0.661f);
            c.Sphere(V(sin * r * 1.05f, 5.0f + t * 2.6f + Hash(i + seed) * 0.4f, 1.0f + cos * r * 0.8f), 0.82f + 0.30f * Hash(i + seed + 5));
        }
        c.Ellipsoid(V(0, 5.9f, 1), V(2.1f, 1.5f, 1.7f));
        return c;
    }

    // Clumps with light tops and dark undersides, painted leaves and scattered blossoms.
    public static MeshBuilder Crown(Breed horse, int seed)
    {
        Vector3 high = Mix(Mix(horse.CoatColor, horse.HairTipColor, 0.55f), Vector3.One, 0.28f),
            low = Mix(Mix(horse.CoatColor, horse.HairColor, 0.5f), Hex(0xB08AD0), 0.35f);
        var crown = CrownModel(seed).Build(0.40f, 1, 0.3f);
        ShadeCrown(crown, low, high, 4.2f, 7.6f);
        crown.Leafy(0.5f).Fluff(520, 0.26f, 1.06f, seed, 0, 0.5f);
        return ScatterBlossoms(crown, 40, 0.24f,
            i => i % 3 == 0 ? (Hex(0xFFF4E0), Vector3.One) : (Mix(horse.HairColor, horse.HairTipColor, 0.5f), Mix(horse.HairTipColor, Vector3.One, 0.4f)))
            .CullBackfaces(cameraPositions);
    }

    public static void ShadeCrown(MeshBuilder crown, Vector3 bottomColor, Vector3 topColor, float foot, float top) => crown.ForEach((ref Vertex it) =>
    {
        float t = 0.5f * SmoothStep(-0.75f, 0.85f, it.Normal.Y) + 0.5f * SmoothStep(foot, top, it.Position.Y);
        it.Color = Mix(bottomColor, topColor, t * (0.55f + 0.45f * it.Occlusion));
        it.Occlusion = 0.35f + 0.65f * it.Occlusion;
        it.Normal = Vector3.Normalize(it.Normal + V(0, 0.25f, 0));
    });

    /// <summary>Scatters blossoms over the side of a treetop that faces the viewer.</summary>
    public static MeshBuilder ScatterBlossoms(MeshBuilder it, int count, float size, Func<int, (Vector3 petal, Vector3 edge)> getColors)
    {
        int vertexCount = it.Vertices.Count;
        it.Sway = 0.1f;
        for (int i = 0, k = 0; i < count && k < count * 9; k++)
        {
            var vertex = it.Vertices[(int)(Hash(k * 5 + count) * vertexCount)];
            if (vertex.Normal.Z > -0.25f || vertex.Normal.Y < -0.35f) continue;
            var (color, edge) = getColors(i++);
            it.Blossom(vertex.Position + vertex.Normal * 0.05f, vertex.Normal, size * (0.8f + 0.5f * Hash(k)), 5, color, edge, Hex(0xFFD35A), 0.5f,
                0.44f, isLowPoly: true);
        }
        return it;
    }

    /// <summary>For an object in front of a stable of this size: keeps only what the cameras can see.</summary>
    public static MeshBuilder CullForMenu(this MeshBuilder mesh, float size) => mesh.CullBackfaces([.. cameraPositions.Select(it => it * size)]);

    /// <summary>A vine with leaves and blossoms along any curve.</summary>
    public static MeshBuilder Garland(Vector3[] path, Vector3 petal, int count = 16, float size = 1)
    {
        var it = new MeshBuilder { Gloss = 0 };
        it.Loft(path, _ => 0.035f * size, _ => Hex(0x5A8A3A), 22, 5);
        for (int i = 0; i < count * 2; i++)
        {
            var p = CatmullRom(path, (i + 0.5f) / (count * 2));
            var d = Vector3.Normalize(V(Hash(i) - 0.5f, Hash(i + 5) * 0.8f - 0.55f, -0.45f - Hash(i + 9) * 0.4f));
            float length = 0.24f * size * (0.8f + 0.5f * Hash(i + 3));
            it.Leaf([p, p + d * length * 0.5f, p + d * length + V(0, -0.05f, 0)], Vector3.Cross(d, V(0.2f, 1, 0)),
                t => length * 0.30f * MathF.Sin(MathF.PI * (0.08f + t * 0.88f)),
                t => Mix(Hex(0x4F9A3F), Hex(0xA4D860), t), 2, 0.2f);
            if (i % 3 == 0)
                it.Blossom(p + V(0, 0, -0.07f * size), V(Hash(i) - 0.5f, 0.3f, -1), 0.13f * size * (0.8f + 0.4f * Hash(i + 2)), 5, petal * 0.85f,
                    Mix(petal, Vector3.One, 0.35f), Hex(0xFFD35A), 0.5f, 0.46f, isLowPoly: true);
        }
        return it.ForEach((ref Vertex vertex) => vertex.Sway = 0.2f);
    }

    /// <summary>Arm for a lantern, which reaches back to a wall or trunk. Pivot at the hook.</summary>
    public static MeshBuilder LanternArm() =>
        new MeshBuilder { Gloss = 0.2f }.Loft([V(0, -0.07f, -0.16f), V(0, 0.08f, 0.05f), V(0, 0.05f, 0.8f), V(0, -0.12f, 1.7f)],
        u => 0.03f + 0.03f * u, u => Hex(0x7A4A2E) * (1.1f - 0.2f * u), 6, 5);

    public static MeshBuilder Lantern()
    {
        var wood = Hex(0x7A4A2E);
        var it = new MeshBuilder { Gloss = 0.2f };
        it.Loft([V(0, 0.99f, 0), V(0, 0.5f, 0)], _ => 0.018f, _ => wood, 1, 4);
        it.Lathe(default, [(0.06f, -0.02f, wood), (0.20f, 0, wood), (0.20f, 0.05f, wood * 1.2f)], 8);
        it.Lathe(V(0, 0.36f, 0), [(0.23f, 0, wood * 1.2f), (0.20f, 0.06f, wood), (0.08f, 0.17f, wood), (0, 0.2f, wood)], 8);
        it.Glow = 0.9f;
        it.Lathe(V(0, 0.05f, 0), [(0.14f, 0, Hex(0xFFA83A)), (0.17f, 0.14f, Hex(0xFFE08A)), (0.14f, 0.31f, Hex(0xFFB84A))], 8);
        return it.ForEach((ref Vertex vertex) => vertex.Sway = 0.55f * (0.99f - vertex.Position.Y));  // swings around its hook
    }
}
