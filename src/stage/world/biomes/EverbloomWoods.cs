using static Velmora.Stage.Trees;

namespace Velmora.Stage;

/// <summary>Pink, green and turquoise trees in the morning, toadstools, a house in one of them.</summary>
sealed class EverbloomWoods : BiomeLook
{
    public override eBiomeId Id => eBiomeId.EVERBLOOM_WOODS;
    public override TrackColors TrackColors => TrackColors.Woods;
    public override Climate Climate => new(V(0.55f, 0.75f, -0.15f), 0xE9EEF6, 0x7A74B8, 0.0064f);
    public override DriftParticles Drift => new("Petals", 12, 0.2f, 0xFFB0D0, 0xFFE4F0, 0.95f);
    public override RoadColors Road => new(0xD2AF82, 0xE8D0A2, 0xA07856, 0xCFC4B6, 0xFF9FC2);
    public override string GroundTexture => "Grass";
    public override int LowColor => 0x6FAE4E;
    public override int HighColor => 0xA9D264;
    public override (int, int, float) Blooms => (0xFFF6B8, 0xFF8CC4, 1);
    public override int CliffColor => 0x8FA65A;
    public override float DappleStrength => 0.20f;
    public override int ShaftColor => 0xFFF0C8;
    public override (int, int) DustColors => (0xE8D0A2, 0xFFC8DC);
    public override Ridge[] Horizon =>
        [new(11, 6, 1.0f, Ridge.Kind.Crowns, 0x9CB4E0, 0.55f), new(7.5f, 5, 1.3f, Ridge.Kind.Crowns, 0xC49AD0, 0.45f),
            new(4, 4.5f, 1.7f, Ridge.Kind.Crowns, 0x7CB88C, 0.35f)];
    public override (Func<MeshBuilder>, float) Wonder => (() => AncientTree(71, 0xFFC0DC, 0xFF66B0), 11);
    public override (Func<MeshBuilder>, float)[] Monuments =>
        [(Buildings.ToadstoolHouse, 4.4f), (Buildings.ToadstoolHouse, 6.4f), (() => AncientTree(73, 0xFFB4D4, 0xF272B2), 6)];

    public override IEnumerable<SceneryProp> Props =>
    [
        WithLod("Pink", isLod => Leafy(1, 0xFFB8D2, 0xF47AB4, isLod: isLod)) with { Material = SceneryMaterial.Leafy, Size = 1.6f, ShadowRadius = 7 },
        WithLod("Green", isLod => Leafy(2, 0xB4DC66, 0x4FA060, isLod: isLod)) with { Material = SceneryMaterial.Leafy, Size = 1.5f, ShadowRadius = 6.5f },
        WithLod("Blue", isLod => Leafy(5, 0x9FE6CC, 0x3F9AA0, Crown.Tall, isLod: isLod)) with
        { Material = SceneryMaterial.Leafy, Size = 1.55f, ShadowRadius = 5.5f },
        new("FarPink", () => Leafy(1, 0xFFB8D2, 0xF47AB4, isLod: true)) { Material = SceneryMaterial.Leafy, Size = 1.5f, ShadowRadius = 5, LodCellSize = 0.9f },
        new("FarGreen", () => Leafy(2, 0xB4DC66, 0x4FA060, isLod: true)) { Material = SceneryMaterial.Leafy, Size = 1.6f, ShadowRadius = 5, LodCellSize = 0.9f },
        new("FarBlue", () => Leafy(5, 0x9FE6CC, 0x3F9AA0, Crown.Tall, isLod: true))
        { Material = SceneryMaterial.Leafy, Size = 1.7f, ShadowRadius = 4, LodCellSize = 0.9f },
        WithLod("Toadstool", isLod => Plants.Mushroom(0xF0586A, 0xFFF3E0, isLod: isLod)) with { Size = 1.7f },
        WithLod("Toadstools", isLod => Plants.Mushroom(0xF0586A, 0xFFF3E0, isLod: isLod)
            .Merge(Plants.Mushroom(0xF2703A, 0xFFF3E0, sides: 8, isLod: isLod),
                Matrix4x4.CreateScale(0.6f) * Matrix4x4.CreateTranslation(0.6f, 0, -0.2f))) with { Size = 1.3f },
        WithLod("Fern", isLod => Plants.Fern(1, 0x2F7040, 0x78B850, isLod: isLod)) with { Size = 1.5f },
        new("Rock", () => Rocks.Mossy(0xC8C0C4, 0x9CCB62)) { Size = 0.9f, LodCellSize = 0.8f },
        new("House", Buildings.ToadstoolHouse) { Size = 1.15f, ShadowRadius = 5 },
        WithLod("PinkFlowers", isLod => Plants.Flowers(1, 0xFF8FC0, 0xFFE27A, 7, 0.6f, 0.27f, 0.20f, isLod, isDaisy: true)),
        WithLod("WhiteFlowers", isLod => Plants.Flowers(2, 0xFFFFFF, 0xFFC84A, 7, 0.5f, 0.25f, 0.20f, isLod: isLod)),
        new("Grass", () => Plants.Grass(1, 0x5F9A42, 0x98C858, 0.55f, 24, 0.045f, 1.1f))
        { Placement = SceneryProp.PlacementKind.InRows, Material = SceneryMaterial.Grass, Size = 1.2f },
        WithLod("Arch", isLod => Leafy(9, 0xFFD0E4, 0xE080B4, Crown.Flat, isLod: isLod)) with { Material = SceneryMaterial.Leafy, Size = 1.5f, ShadowRadius = 5 },
    ];

    public override void BuildScenery(SceneryBuilder builder)
    {
        builder.PlantingDistance = 235;                 // the woods are short: an alley planted farther ahead would begin behind their end
        builder.AddForest("Trees", 9.2f, 22, 9, 0.60f, 190, "Pink", "Green", "Pink", "Green", "Pink", "Blue");
        builder.AddLandmarks("Houses", 10, 17, 170, "House");
        builder.AddForest("FarTrees", 24, 96, 17, 0.6f, 210, "FarPink", "FarGreen", "FarGreen", "FarBlue");
        builder.AddLayer("Small", 7.6f, 20, 4, 0.38f, 88, "Toadstool", "Fern", "Rock", "Toadstools", "Fern", "PinkFlowers", "WhiteFlowers");
        builder.AddRoadEdge("Flowers", 70, (["PinkFlowers", "WhiteFlowers", "PinkFlowers", "Fern"], -2.4f, false, 0.75f));
        builder.AddLayer("Grass", 7.4f, 16, 4, 0.30f, 56, "Grass");
        builder.IsSpecial = true;
        builder.AddForest("Alley", 9.5f, 16, 8, 0.95f, 190, "Arch");
    }
}
