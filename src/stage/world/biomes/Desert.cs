using SkiaSharp;

namespace Velmora.Stage;

/// <summary>Table mountains in colored layers, cacti in bloom, an arch of rock.</summary>
sealed class Desert : BiomeLook
{
    public override eBiomeId Id => eBiomeId.DESERT;
    public override TrackColors TrackColors => TrackColors.Desert;
    public override Climate Climate => new(V(-0.62f, 0.62f, -0.20f), 0xFFD4B0, 0x8A5AA8, 0.0058f);
    public override DriftParticles Drift => new("Dust", 8, 0.07f, 0xFFE0B0, 0xFFC080, 0.6f);
    public override RoadColors Road => new(0xF0B884, 0xFFDDA8, 0xC07A5A, 0xE8B090, 0xE07A4A, HasGrass: false);
    public override Action<SKCanvas, BiomeLook> Bank => BankTexture.Sandy;
    public override string GroundTexture => "Sand";
    public override int LowColor => 0xE89A5E;
    public override int HighColor => 0xF8C884;
    public override (int, int, float) Blooms => (0xC86A48, 0xFFE2B0, 0.9f);
    public override int CliffColor => 0xD0684A;
    public override float StrataStrength => 0.34f;
    public override float DappleStrength => 0.05f;
    public override float LodDistance => 27;
    public override (int, int) DustColors => (0xFFDDA8, 0xF0A070);
    public override Ridge[] Horizon =>
        [new(6, 0, 1.1f, Ridge.Kind.Tables, 0xE88A94, 0.5f), new(4.6f, 0, 2, Ridge.Kind.Tables, 0xE07A70, 0.42f),
            new(2.2f, 0, 1.2f, Ridge.Kind.Hills, 0xF0A07E, 0.35f)];
    public override (Func<MeshBuilder>, float) Wonder => (() => Rocks.Arch(0xD8704C, 0xFFB07A), 4.5f);
    public override (Func<MeshBuilder>, float)[] Monuments =>
        [(() => Rocks.Mesa(3), 5.2f), (() => Rocks.Arch(0xD8704C, 0xFFB07A), 3.2f), (() => Rocks.Mesa(8), 6.4f)];

    public override IEnumerable<SceneryProp> Props =>
    [
        new("Mesa", () => Rocks.Mesa(3)) { Size = 1.75f, ShadowRadius = 14, MaxSlope = 2 },
        new("BroadMesa", () => Rocks.Mesa(8)) { Size = 2.3f, ShadowRadius = 17, MaxSlope = 2 },
        WithLod("Cactus", isLod => Plants.Cactus(1, isLod: isLod)) with { Size = 1.5f, ShadowRadius = 1.8f },
        WithLod("YoungCactus", isLod => Plants.Cactus(2, isLod: isLod)) with { Size = 1.2f, ShadowRadius = 1.6f },
        new("Boulder", () => Rocks.Rock(2, 0xC8643F, 0xFFB982, 1.6f)) { Size = 1.4f, ShadowRadius = 2.5f, LodCellSize = 0.8f },
        new("Rock", () => Rocks.Rock(4, 0xD0704A, 0xFFC08A, 0.5f)) { Size = 0.9f, LodCellSize = 0.8f },
        WithLod("Agave", isLod => Plants.Fern(5, 0x4F8A7A, 0xC8E08A, 0.7f, 9, 0.11f, isLod: isLod)) with { Size = 1.5f },
        new("Straw", () => Plants.Grass(5, 0xC88A4A, 0xFFE0A0, 0.6f, 18, 0.045f, 1.0f))
        { Placement = SceneryProp.PlacementKind.InRows, Material = SceneryMaterial.Grass },
        WithLod("Flowers", isLod => Plants.Flowers(5, 0xFF6FA8, 0xFFE27A, 6, 0.4f, 0.27f, 0.2f, isLod, isDaisy: true)),
        new("Needle", () => Rocks.Needle(11)) { Size = 1.15f, ShadowRadius = 3.5f },
        new("TallNeedle", () => Rocks.Needle(4)) { Size = 1.5f, ShadowRadius = 4 },
    ];

    public override void BuildScenery(SceneryBuilder builder)
    {
        builder.AddForest("Mesas", 25, 98, 24, 0.62f, 200, "Mesa", "BroadMesa");
        builder.AddPatterns("Groups", 9, 34, 170, (["Cactus", "YoungCactus", "Boulder"], 4, 3, 5, 0.30f),
            (["Boulder", "Rock", "Agave"], 3, 3, 4, 0.25f), (["Cactus", "YoungCactus"], 3, 2, 3, 0.30f));
        builder.AddForest("Cacti", 8.8f, 22, 9, 0.38f, 150, ["Cactus", "Boulder", "YoungCactus"], 7.6f, 20, 0.06f, "Rock", "Agave", "Flowers", "Agave");
        builder.AddRoadEdge("Flowers", 64, (["Flowers", "Agave", "Flowers"], -2.4f, false, 0.45f));
        builder.AddLayer("Straw", 7.4f, 17, 4, 0.2f, 56, "Straw");
        builder.IsSpecial = true;
        builder.AddForest("Needles", 12, 22, 10, 0.9f, 200, "Needle", "TallNeedle");
    }
}
