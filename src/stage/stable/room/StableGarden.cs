namespace Velmora.Stage;

/// <summary>The ground from dark to light, the sky from top to horizon, trees and flowers, and a landmark that no other garden has.</summary>
sealed record GardenLook(int DarkGround, int LightGround, int SkyTop, int SkyMiddle, int SkyHorizon, Func<int, MeshBuilder> Tree, Func<MeshBuilder> Flower,
    Action<MeshBuilder> AddLandmark);

/// <summary>The view through the stable's door: the land that its horse loves best.</summary>
static class StableGarden
{
    const int TrunkColor = 0xA87A58;

    // These trees are in view for a long time, so leaves stick out all around their crowns.
    public static Func<int, MeshBuilder> LeafyTrees((int topColor, int lowColor) one, (int topColor, int lowColor) other) => seed =>
    {
        var (topColor, lowColor) = seed % 2 == 1 ? one : other;
        var tree = Trees.Leafy(2 - seed % 2, topColor, lowColor, trunkColor: TrunkColor, isPlain: true);
        var crown = new MeshBuilder().Merge(tree).KeepTriangles((a, _, _) => a.Leaf > 0).Fluff(460, 0.30f, 1.10f, seed, 0, 0.44f, minNormalY: -0.3f).UnwrapLeaves();
        return tree.KeepTriangles((a, _, _) => a.Leaf == 0).Merge(crown);
    };

    public static Func<MeshBuilder> Flowers(int color) => () =>
        Plants.Flowers(1, color, 0xFFD35A, 6, 0.44f, 0.18f, 0.08f).Merge(Plants.Grass(3, 0x4E8A3A, 0x9CCB5A, 0.4f, 9, 0.07f));

    static float GroundHeight(float z) => z < 4.6f ? -0.6f : 0.05f * (z - 4.6f) - 0.05f;

    public static MeshBuilder Make(Breed horse)
    {
        var garden = Home.Of(horse).Garden;
        var it = new MeshBuilder { Gloss = 0 };
        const int steps = 24;
        for (int j = 0; j <= steps; j++)
            for (int i = 0; i <= steps; i++)
            {
                float x = (i * 2f / steps - 1) * 26, z = 4.4f + 36f * j * j / steps / steps;
                it.AddVertex(V(x, GroundHeight(MathF.Max(z, 4.6f)), z), Vector3.UnitY,
                    Mix(Hex(garden.DarkGround), Hex(garden.LightGround), Noise(x * 0.4f, z * 0.4f)));
            }
        for (int j = 0; j < steps; j++)
            for (int i = 0; i < steps; i++)
            {
                int a = j * (steps + 1) + i;
                it.AddQuad(a, a + 1, a + steps + 2, a + steps + 1);
            }
        Vector3 nearColor = Mix(Hex(garden.LightGround), Hex(garden.SkyHorizon), 0.35f), farColor = Mix(Hex(garden.DarkGround), Hex(garden.SkyHorizon), 0.65f);
        for (int i = 0; i < 7; i++)                                                         // a soft edge for the land
            it.Dome(V(-15 + i * 5, 1.5f, 39.5f - 0.05f * i), V(4.2f + Hash(i), 0, 0), V(0, 0.9f + 1.1f * Hash(i + 5), 0), 0.01f, [(1, farColor, nearColor)], 16);
        MeshBuilder[] trees = [garden.Tree(1), garden.Tree(2)];
        foreach (var (x, z, size, kind) in ((float, float, float, int)[])
            [(-3.6f, 15, 0.62f, 0), (5.0f, 19, 0.8f, 0), (-9, 24, 1, 0), (2.9f, 14, 0.5f, 1), (-6.5f, 20, 0.85f, 1), (0.4f, 27, 0.9f, 1), (9, 26, 1, 1)])
            Put(it, trees[kind], x, z, size, x);
        var flowers = garden.Flower();
        for (int i = 0; i < 46; i++)                                                        // facing the door
            Put(it, flowers, (Hash(i) - 0.5f) * 9, 5 + 8 * Hash(i + 50), 0.7f + 0.4f * Hash(i + 9), 1.2f * (Hash(i + 70) - 0.5f));
        garden.AddLandmark(it);
        Vector3[] eyes = StableMeshes.CameraPositions;
        return it.CullBackfaces(eyes).CullOccluded(V(-StableMeshes.DoorHalfWidth, -0.2f, StableMeshes.DoorZ),
            V(StableMeshes.DoorHalfWidth, StableMeshes.DoorHeight, StableMeshes.DoorZ),
            [.. eyes, (eyes[0] + eyes[1]) / 2]);
    }

    static void Put(MeshBuilder mesh, MeshBuilder part, float x, float z, float size, float angle = 0) =>
        mesh.Merge(part, Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(angle) * Matrix4x4.CreateTranslation(x, GroundHeight(z) - 0.05f, z));

    static void Disc(MeshBuilder mesh, Vector3 at, float radiusX, float radiusY, int color, int bottomColor, int sides = 20) =>
        mesh.Dome(at, V(radiusX, 0, 0), V(0, radiusY, 0), 0.01f, [(1, Hex(color), Hex(bottomColor))], sides);

    public static void Pond(MeshBuilder it)
    {
        it.Gloss = 0.8f;
        it.Dome(V(3.4f, GroundHeight(11) + 0.06f, 11), V(2.6f, 0, 0), V(0, 0.12f, 2.6f), 0.01f,
            [(0.9f, Hex(0x9AE0F4), Hex(0x5AB4DC)), (1, Hex(0xE8F8E0), Hex(0xC8E8B0))], 28);
        it.Gloss = 0;
        for (int i = 0; i < 5; i++)
        {
            var at = V(2.3f + i * 0.55f, GroundHeight(11) + 0.10f, 10 + 1.6f * Hash(i));
            it.Dome(at, V(0.28f, 0, 0), V(0, 0.03f, 0.28f), 0.01f, [(1, Hex(0x7CC860), Hex(0x4F9A4A))], 12);
            it.Blossom(at + V(0, 0.06f, 0), V(0, 1, -0.6f), 0.2f, 7, Hex(0xFFB0CC), Vector3.One, Hex(0xFFD35A), 0.8f, 0.28f);
        }
    }

    public static void Sunset(MeshBuilder it)
    {
        it.Glow = 1;
        Disc(it, V(-4.2f, 4.2f, 39), 2.3f, 2.3f, 0xFFF2A0, 0xFFB040, 30);
        it.Glow = 0;
        Put(it, Rocks.Mesa(2), 8.5f, 38, 0.42f);
    }

    public static void Leaves(MeshBuilder it)
    {
        int[] colors = [0xE8582A, 0xFFB03A, 0xD83A2E, 0xFFD05A];
        for (int i = 0; i < 56; i++)
        {
            float z = 5 + 9 * Hash(i + 20), x = (Hash(i) - 0.5f) * 10;
            it.Blossom(V(x, GroundHeight(z) + 0.03f, z), V(0, 1, -0.5f), 0.22f, 5, Hex(colors[i % 4]), Hex(colors[(i + 1) % 4]), Hex(colors[i % 4]), 0.1f, 0.34f, i);
        }
    }

    public static void Toadstools(MeshBuilder it)
    {
        foreach (var (x, z, size) in ((float, float, float)[])[(2.6f, 7, 0.8f), (3.2f, 8, 1.2f), (-2.9f, 7.5f, 1), (2.1f, 9, 0.6f)])
            Put(it, Plants.Mushroom(0xE8503A, 0xFFF4E0), x, z, size);
        Put(it, Plants.Fern(5, 0x3F8A44, 0xA8D860, 1.4f), -2.3f, 6.5f, 1);
    }

    public static void RoseArch(MeshBuilder it)
    {
        for (int i = 0; i < 2; i++)
            Put(it, StableFront.Garland([V(-1, 0, 0), V(-0.95f, 1.5f, 0), V(0, 2.3f, 0), V(0.95f, 1.5f, 0), V(1, 0, 0)], Hex(0xE84A72), 18), 3.1f,
                11 + i * 0.4f, 1.15f);
    }

    public static void Night(MeshBuilder it)
    {
        it.Glow = 1;
        for (int i = 0; i < 46; i++)
        {
            float size = 0.10f + 0.16f * Hash(i + 7) * Hash(i + 8);
            Star(it, V((Hash(i) - 0.5f) * 24, 4 + 9 * Hash(i + 90), 39), 1.7f * size, Hex(i % 3 == 0 ? 0xFFE9A0 : 0xFFFFFF));
        }
        Crescent(it, V(-2.5f, 5.7f, 39), 1.15f);
        it.Glow = 0;
    }

    // Four points, as a child would draw it.
    static void Star(MeshBuilder it, Vector3 at, float r, Vector3 color)
    {
        int center = it.AddVertex(at, -Vector3.UnitZ, Vector3.One);
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.PI / 4);
            it.AddVertex(at + V(sin, cos, 0) * r * (i % 2 == 0 ? 1 : 0.32f), -Vector3.UnitZ, color);
        }
        for (int i = 0; i < 8; i++) it.AddTriangle(center, center + 1 + i, center + 1 + (i + 1) % 8);
    }

    // Between two arcs that meet at the tips.
    static void Crescent(MeshBuilder it, Vector3 at, float r)
    {
        const int steps = 26;
        const float outerHalfGap = 1.08f, innerHalfGap = 1.48f, gapDirection = 0.59f;  // angles: half the gap, seen from each center; its direction
        int first = it.Vertices.Count;
        Vector3 innerCenter = at + V(MathF.Cos(gapDirection), MathF.Sin(gapDirection), 0) * r * 0.555f;
        for (int i = 0; i <= steps; i++)
        {
            float t = i / (float)steps;
            var (sin, cos) = MathF.SinCos(gapDirection + outerHalfGap + t * (MathF.Tau - 2 * outerHalfGap));
            var (innerSin, innerCos) = MathF.SinCos(gapDirection + MathF.PI - innerHalfGap + t * 2 * innerHalfGap);
            it.AddVertex(at + V(cos, sin, 0) * r, -Vector3.UnitZ, Hex(0xFFE9A0));
            it.AddVertex(innerCenter + V(innerCos, innerSin, 0) * r * 0.885f, -Vector3.UnitZ, Hex(0xFFFBE0));
        }
        for (int i = 0; i < steps; i++)
        {
            int a = first + i * 2;
            it.AddQuad(a, a + 1, a + 3, a + 2);
            it.AddQuad(a, a + 2, a + 3, a + 1);
        }
    }

    public static void Brambles(MeshBuilder it)
    {
        var hedge = LowObstacles.Hedge(TrackColors.Woods);
        foreach (var (x, z) in ((float, float)[])[(3.3f, 9), (-3.6f, 10), (0, 12.5f), (5.5f, 11.5f)]) Put(it, hedge, x, z, 1);
    }

    public static void Clouds(MeshBuilder it)
    {
        it.Glow = 0.5f;
        foreach (var (x, y, size) in ((float, float, float)[])[(-3.8f, 5.8f, 1.0f), (3.6f, 4.9f, 0.8f), (-5.4f, 3.6f, 0.6f)])
            for (int i = -2; i <= 2; i++)
                Disc(it, V(x + i * size * 0.75f, y + 0.2f * (i & 1), 39 - 0.02f * i), size * (1 - 0.2f * Math.Abs(i)), size * (0.75f - 0.16f * Math.Abs(i)),
                    0xFFF0FA, 0xE8C8F0, 18);
        it.Glow = 0;
    }

    public static void Snowman(MeshBuilder it) => Put(it, TallObstacles.Snowman(TrackColors.Tundra), 2.9f, 9.5f, 0.95f, 0.3f);

    public static void Jungle(MeshBuilder it)
    {
        Put(it, Plants.Fern(1, 0x2E8A4A, 0xA8E060, 1.9f), 2.7f, 7, 1);
        Put(it, Plants.Fern(4, 0x2E7A4A, 0x8AD060, 1.6f), -2.6f, 7, 1);
        Put(it, Rocks.Head(), 4.4f, 13, 0.5f, 0.5f);
    }
}
