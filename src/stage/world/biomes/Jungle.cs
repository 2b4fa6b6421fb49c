using static Velmora.Stage.Trees;

namespace Velmora.Stage;

/// <summary>Giants on walls of roots, palms, big leaves, stone heads that watch, vines from above.</summary>
sealed class Jungle : BiomeLook
{
    public override eBiomeId Id => eBiomeId.JUNGLE;
    public override TrackColors TrackColors => TrackColors.Jungle;
    public override Climate Climate => new(V(0.35f, 0.85f, -0.1f), 0xB4E8C8, 0x2F7A8A, 0.0084f);
    public override DriftParticles Drift => new("Fireflies", 11, 0.16f, 0xE8FF9A, 0xFFF08A, 0.95f);
    public override RoadColors Road => new(0xB48F66, 0xD8BC8A, 0x7A6248, 0x9AAE9A, 0xFFD24A);
    public override string GroundTexture => "Litter";
    public override int LowColor => 0x3F8F56;
    public override int HighColor => 0x7FC05A;
    public override (int, int, float) Blooms => (0xFF7C9C, 0xFFD84A, 0.9f);
    public override int CliffColor => 0x6A7A56;
    public override float DappleStrength => 0.25f;
    public override float SlopeHeight => 6;
    public override int ShaftColor => 0xE8FFC8;
    public override (int, int) DustColors => (0xD8BC8A, 0xFFE4B8);
    public override Ridge[] Horizon =>
        [new(13, 6, 0.8f, Ridge.Kind.Crowns, 0x86CCB0, 0.55f), new(9, 6, 1.1f, Ridge.Kind.Crowns, 0x70BC98, 0.45f),
            new(5, 5, 1.5f, Ridge.Kind.Crowns, 0x58A47C, 0.35f)];
    public override (Func<MeshBuilder>, float) Wonder => (Buildings.Temple, 6);
    public override (Func<MeshBuilder>, float)[] Monuments => [(Buildings.Temple, 3.6f), (Rocks.Head, 10), (Rocks.Head, 13)];

    public override IEnumerable<SceneryProp> Props =>
    [
        WithLod("Palm", isLod => Palm(1, 0x2F8A4A, 0xA8DC5A, isLod: isLod)) with { Size = 1.25f, ShadowRadius = 3.5f },
        new("FarPalm", () => CullHidden(Palm(1, 0x2F8A4A, 0xA8DC5A, true))) { Size = 1.5f, ShadowRadius = 3.5f, MaxSlope = 2, LodCellSize = 0.9f },
        WithLod("Giant", isLod => CullHidden(Giant(3, 0x8C6648, 0x5F9A4A, isLod: isLod))) with { Material = SceneryMaterial.Leafy, Size = 1.0f, ShadowRadius = 6 },
        new("FarGiant", () => CullHidden(Giant(3, 0x8C6648, 0x5F9A4A, true)))
        { Material = SceneryMaterial.Leafy, Size = 1.15f, ShadowRadius = 6, MaxSlope = 2, LodCellSize = 0.9f },
        WithLod("Tree", isLod => Leafy(12, 0x8AD05A, 0x1F6A5A, Crown.Flat, trunkColor: 0x80604A, isLod: isLod)) with
        { Material = SceneryMaterial.Leafy, Size = 1.9f, ShadowRadius = 7 },
        new("FarTree", () => CullHidden(Leafy(12, 0x8AD05A, 0x1F6A5A, Crown.Flat, true, 0x80604A))) { Material = SceneryMaterial.Leafy, Size = 2.2f,
            ShadowRadius = 7, MaxSlope = 2, LodCellSize = 0.9f },
        WithLod("BigLeaves", isLod => Plants.Fern(3, 0x0F5A3F, 0x4FAE4A, 1.5f, 7, 0.26f, isLod: isLod)) with { Size = 1.2f },
        WithLod("RoundLeaves", isLod => Plants.Fern(4, 0x1F7A5A, 0x8CCB4A, 1, 5, 0.42f, isLod: isLod)) with { Size = 1.2f },
        WithLod("RedFlowers", isLod => Plants.Flowers(3, 0xFF5A7A, 0xFFE27A, 5, 0.8f, 0.26f, 0.16f, isLod, isDaisy: true)) with { Size = 1.2f },
        WithLod("VioletFlowers", isLod => Plants.Flowers(4, 0x9A6AFF, 0xFFF0A0, 5, 0.7f, 0.26f, 0.16f, isLod: isLod)) with { Size = 1.2f },
        new("Head", Rocks.Head) { Size = 2.4f, ShadowRadius = 4 },
        new("Rock", () => Rocks.Rock(7, 0x6F8278, 0x6FB04E)) { LodCellSize = 0.8f },
        new("Grass", () => Plants.Grass(6, 0x2F7A42, 0x6FB84A, 0.7f, 24, 0.045f, 1.1f))
        { Placement = SceneryProp.PlacementKind.InRows, Material = SceneryMaterial.Grass, Size = 1.2f },
        WithLod("Butterflies", isLod => Plants.Butterflies(3, 0x8CE4FF, 0x3F6AF0, isLod)) with
        { Placement = SceneryProp.PlacementKind.Hanging, HangHeight = new(1.4f, 3.2f), Size = 1.5f },
        new("Draped", () => Draped()) { Lod = () => Leafy(12, 0x8AD05A, 0x1F6A5A, Crown.Flat, true, 0x80604A), Material = SceneryMaterial.Leafy,
            Size = 2.9f, ShadowRadius = 9 },
    ];

    // Culls what is never seen from the road. Trees on the other side of it are mirrored.
    static MeshBuilder CullHidden(MeshBuilder tree) => tree.CullBackfaces(V(12, 1, -4), V(60, 1, -4), V(12, 9, -4), V(60, 9, -4), V(12, 1, 20), V(60, 9, 20),
        V(-30, 1, -110), V(-30, 9, -110), V(60, 1, -110), V(60, 9, -110));

    // A crown wide enough to reach over the road, with vines along its rim.
    static MeshBuilder Draped()
    {
        var mesh = Leafy(12, 0x8AD05A, 0x1F6A5A, Crown.Flat, trunkColor: 0x80604A);
        float crownBottom = float.MaxValue, crownRadius = 0;
        foreach (var vertex in mesh.Vertices)
            if (vertex.Leaf > 0) (crownBottom, crownRadius) = (MathF.Min(crownBottom, vertex.Position.Y), MathF.Max(crownRadius, MathF.Abs(vertex.Position.X)));
        mesh.Sway = 0.4f;
        for (int i = 0; i < 6; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 6 + Hash(i));
            Vector3 at = V(sin, 0, cos) * crownRadius * (0.45f + 0.35f * Hash(i + 3)) + V(0, crownBottom + 0.35f, 0), down = V(0.15f, -1.1f - 1.3f * Hash(i + 5), 0);
            mesh.Loft([at, at + down * 0.5f + V(0.1f, 0, 0), at + down], t => 0.035f * (1.2f - t), t => Mix(Hex(0x2F6A3A), Hex(0x8CCB4A), t), 2, 3);
            for (int k = 1; k < 4; k++)
            {
                var leaf = at + down * (k / 4f);
                mesh.Leaf([leaf, leaf + V(0.16f, -0.04f, -0.04f), leaf + V(0.3f, -0.18f, -0.04f)],
                    V(0, 0.3f, 1), t => 0.08f * MathF.Sin(MathF.PI * (0.1f + 0.85f * t)), t => Mix(Hex(0x2F8A4A), Hex(0x9CDC5A), t), 2);
            }
        }
        return mesh;
    }

    public override void BuildScenery(SceneryBuilder builder)
    {
        builder.AddForest("Trees", 9.4f, 24, 9, 0.55f, 150, "Giant", "Palm", "Giant", "Tree", "Palm");
        builder.AddForest("FarTrees", 24, 90, 14, 0.7f, 172, "FarPalm", "FarGiant", "FarTree");
        builder.AddLayer("Leaves", 7.6f, 20, 4, 0.45f, 84, "BigLeaves", "RoundLeaves", "RedFlowers", "BigLeaves", "Rock", "VioletFlowers");
        builder.AddRoadEdge("Leaves at the edge", 74, (["RoundLeaves", "RedFlowers", "BigLeaves", "BigLeaves", "VioletFlowers"], -2.4f, false, 0.85f),
            (["BigLeaves", "RoundLeaves"], -4.6f, false, 0.7f));
        builder.AddLayer("Grass", 7.4f, 15, 4, 0.2f, 50, "Grass");
        builder.AddLayer("Butterflies", 7.6f, 15, 9, 0.35f, 60, "Butterflies");
        builder.AddLandmarks("Heads", 9, 15, 130, "Head");
        builder.IsSpecial = true;
        builder.AddForest("Vines", 9.5f, 15, 9, 0.95f, 150, "Draped");
    }
}
