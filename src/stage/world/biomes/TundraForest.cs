using SkiaSharp;
using static Velmora.Stage.Trees;

namespace Velmora.Stage;

/// <summary>Two kinds of firs under snow, ice crystals that glow by themselves, a valley between white slopes.</summary>
sealed class TundraForest : BiomeLook
{
    public override eBiomeId Id => eBiomeId.TUNDRA_FOREST;
    public override TrackColors TrackColors => TrackColors.Tundra;
    public override Climate Climate => new(V(-0.45f, 0.7f, -0.25f), 0xE4DCFA, 0x5A5AB0, 0.0066f, IsSnowy: true);
    public override DriftParticles Drift => new("Glitter", 16, 0.09f, 0xFFFFFF, 0xC8F4FF, 0.9f);
    public override RoadColors Road => new(0xA4B2E0, 0xDCE6FF, 0x6878BC, 0xC0CCF0, 0xD4E0FC, HasGrass: false);
    public override Action<SKCanvas, BiomeLook> Bank => BankTexture.Snowy;
    public override bool HasAurora => true;
    public override bool HasNeedles => true;
    public override string GroundTexture => "Snow";
    public override int LowColor => 0xA0B0E6;
    public override int HighColor => 0xDCE4FC;
    public override (int, int, float) Blooms => (0xA8C4F4, 0xC8B8F0, 0.8f);
    public override int CliffColor => 0x8C98C8;
    public override float DappleStrength => 0.16f;
    public override float SlopeHeight => 18;
    public override float LodDistance => 50;
    public override (int, int) DustColors => (0xFFFFFF, 0xD8E8FF);
    public override Ridge[] Horizon =>
        [new(13, 9, 0.3f, Ridge.Kind.Firs, 0x8C9CDC, 0.5f), new(7, 4, 1.6f, Ridge.Kind.Firs, 0x8CA0D8, 0.42f),
            new(4, 4, 2.4f, Ridge.Kind.Firs, 0x6A84B8, 0.35f)];
    public override (Func<MeshBuilder>, float) Wonder => (Buildings.IceGate, 6);
    public override (Func<MeshBuilder>, float)[] Monuments =>
        [(Buildings.IceGate, 3), (() => Rocks.Crystal(5, 0x4A8AF0, 0xC8FFF8), 12), (() => Rocks.Crystal(9, 0x8A6AF0, 0xF0D8FF), 14)];

    public override IEnumerable<SceneryProp> Props =>
    [
        WithLod("Fir", isLod => Fir(1, 0x2F6A7A, 0xF2F6FF, isLod: isLod)) with { Size = 1.5f, ShadowRadius = 5, Spacing = 5 },
        WithLod("BlueFir", isLod => Fir(4, 0x3A5A8A, 0xE6ECFF, isLod: isLod)) with { Size = 1.85f, ShadowRadius = 5.5f, Spacing = 5.5f },
        new("FarFir", () => Fir(1, 0x2F6A7A, 0xF2F6FF, true)) { Size = 1.5f, ShadowRadius = 3.5f, Spacing = 5, MaxSlope = 2, LodCellSize = 0.9f },
        new("FarBlueFir", () => Fir(4, 0x3A5A8A, 0xE6ECFF, true)) { Size = 1.8f, ShadowRadius = 3.5f, Spacing = 5, MaxSlope = 2, LodCellSize = 0.9f },
        new("Crystal", () => Rocks.Crystal(1, 0x4A8AF0, 0xC8FFF8)) { Size = 1.35f },
        new("VioletCrystal", () => Rocks.Crystal(6, 0x7A6AF0, 0xF0DCFF)) { Size = 1.15f },
        new("GreatCrystal", () => Rocks.Crystal(3, 0x3F7AE8, 0xD8FFFA)) { Size = 3.4f, ShadowRadius = 3 },
        new("GreatVioletCrystal", () => Rocks.Crystal(12, 0x7A5AE8, 0xF8E4FF)) { Size = 2.7f, ShadowRadius = 3 },
        new("Rock", () => Rocks.Rock(5, 0x7A86B8, 0xF6F8FF)) { Size = 1.0f, LodCellSize = 0.8f },
        new("LongRock", () => Rocks.Rock(8, 0x8490C0, 0xF6F8FF, 0.3f)) { Size = 1.2f, LodCellSize = 0.8f },
        new("Grass", () => Plants.Grass(3, 0x8AA0D0, 0xF0F6FF, 0.5f, 16, 0.045f, 1.0f))
        { Placement = SceneryProp.PlacementKind.InRows, Material = SceneryMaterial.Grass },
    ];

    public override void BuildScenery(SceneryBuilder builder)
    {
        builder.AddForest("Firs", 10.4f, 27, 8, 0.78f, 180, "Fir", "BlueFir", "Fir");
        builder.AddForest("FarFirs", 24, 90, 13, 0.65f, 200, "FarFir", "FarBlueFir");
        builder.AddLayer("Stones", 7.8f, 22, 5, 0.42f, 90, "Rock", "Crystal", "LongRock", "VioletCrystal");
        builder.AddLayer("Grass", 7.4f, 15, 4, 0.18f, 60, "Grass");
        builder.IsSpecial = true;
        builder.AddForest("CrystalAlley", 9.2f, 19, 8, 0.7f, 190, "GreatCrystal", "GreatVioletCrystal", "Crystal");
    }
}
