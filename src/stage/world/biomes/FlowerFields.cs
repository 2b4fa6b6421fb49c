using static Velmora.Stage.Trees;

namespace Velmora.Stage;

/// <summary>Bands of flowers up to the sky, white fences, single trees, a mill.</summary>
sealed class FlowerFields : BiomeLook
{
    public override eBiomeId Id => eBiomeId.FLOWER_FIELDS;
    public override TrackColors TrackColors => TrackColors.Fields;
    public override Climate Climate => new(V(-0.5f, 0.8f, -0.2f), 0xD6ECF6, 0x7C86C8, 0.0056f);
    public override DriftParticles Drift => new("Seeds", 9, 0.15f, 0xFFFFFF, 0xFFF0B0, 0.9f);
    public override RoadColors Road => new(0xD8B07A, 0xEBD09C, 0xAA7E50, 0xE2D8C6, 0xFFE27A);
    public override string GroundTexture => "Grass";
    public override int LowColor => 0x7DBB4A;
    public override int HighColor => 0xC6DC62;
    public override (int, int, float) Blooms => (0xFFF2C8, 0xFF7FA8, 1);
    public override int CliffColor => 0xA8B85A;
    public override float FlowerFieldStrength => 0.72f;
    public override float LodDistance => 31;
    public override (int, int) DustColors => (0xEED0A8, 0xFFE6D4);
    public override Ridge[] Horizon =>
        [new(10, 0, 0.5f, Ridge.Kind.Hills, 0x8CC0DC, 0.5f), new(6.5f, 0, 0.8f, Ridge.Kind.Hills, 0x98CC90, 0.42f),
            new(3.4f, 2, 1.1f, Ridge.Kind.Crowns, 0x80BC60, 0.3f)];
    public override (Func<MeshBuilder>, float) Wonder => (Buildings.Mill, 6);
    public override (Func<MeshBuilder>, float)[] Monuments =>
        [(Buildings.Mill, 3.2f), (Buildings.Mill, 4.4f), (() => AncientTree(77, 0xFF9CCC, 0xB83C94), 5.2f)];

    public override IEnumerable<SceneryProp> Props =>
    [
        WithLod("Green", isLod => Leafy(7, 0xC4E066, 0x4F9A52, isLod: isLod)) with { Material = SceneryMaterial.Leafy, Size = 1.6f, ShadowRadius = 5 },
        WithLod("Pink", isLod => Leafy(9, 0xFFB2CA, 0xF4709E, isLod: isLod)) with { Material = SceneryMaterial.Leafy, Size = 1.7f, ShadowRadius = 5 },
        new("Far", () => Leafy(7, 0xC4E066, 0x4F9A52, isLod: true)) { Material = SceneryMaterial.Leafy, Size = 1.5f, ShadowRadius = 5, LodCellSize = 0.9f },
        new("Fence", () => Buildings.Fence(0xF2E6D2)) { Placement = SceneryProp.PlacementKind.AlongTheEdge },
        new("FirstLeft", () => Buildings.FencePost(0xF2E6D2, -1.2f)) { Placement = SceneryProp.PlacementKind.AlongTheEdge },
        new("FirstRight", () => Buildings.FencePost(0xF2E6D2, 1.2f)) { Placement = SceneryProp.PlacementKind.AlongTheEdge },
        new("Tuft", () => Plants.Grass(4, 0x8AB84A, 0xC8DC70, 0.13f, 7, 0.03f)) { Material = SceneryMaterial.Grass },
        WithLod("Sunflower", isLod => Plants.Sunflower(3, isLod: isLod)) with { Size = 1.2f, ShadowRadius = 1.5f },
        WithLod("TallSunflower", isLod => Plants.Sunflower(8, isLod: isLod)) with { Size = 1.5f, ShadowRadius = 1.5f },
        new("FF_Grass", () => Plants.Grass(2, 0x6FA83F, 0xB4D05A, 0.5f, 20, 0.05f, 1.3f)) { Material = SceneryMaterial.Grass, Size = 1.2f },
        WithLod("FF_Flower01", isLod => Plants.Flowers(1, 0xFFD43A, 0xB5652A, 7, 0.6f, 0.33f, 0.26f, isLod: isLod)),
        WithLod("FF_Flower02", isLod => Plants.Flowers(2, 0xFF4F6A, 0xFFE27A, 7, 0.6f, 0.33f, 0.26f, isLod, isDaisy: true)),
        WithLod("FF_Flower03", isLod => Plants.Flowers(3, 0xB06AF0, 0xFFF0A0, 7, 0.6f, 0.33f, 0.26f, isLod: isLod)),
        WithLod("FF_Flower04", isLod => Plants.Flowers(4, 0xFFFFFF, 0xFFC84A, 7, 0.6f, 0.30f, 0.26f, isLod: isLod)),
        .. Enumerable.Range(1, 3).SelectMany(i => (SceneryProp[])
        [
            new($"FF_PatchRed0{i}", () => Plants.Carpet(i * 13, i == 2 ? 0xB06AF0 : 0xF0506E, 0xFFE27A, 9, 4.4f)),
            new($"FF_PatchYellow0{i}", () => Plants.Carpet(i * 17, i == 3 ? 0xFFFFFF : 0xFFCB3A, 0xE88A3A, 9, 4.4f)),
        ]),
    ];

    public override void BuildScenery(SceneryBuilder builder)
    {
        builder.AddFlowerFields("Fields", 7.4f, 30, 16, 84, ["Green", "Pink", "Green"],
            ["FF_Grass", "FF_Flower01", "FF_Flower02", "FF_Flower03", "FF_Flower04",
                "FF_PatchRed01", "FF_PatchRed02", "FF_PatchRed03", "FF_PatchYellow01", "FF_PatchYellow02", "FF_PatchYellow03"],
            Patch(4, 3), Patch(6, 2), Patch(3, 4), Patch(5, 4));
        builder.AddForest("FarTrees", 60, 98, 24, 0.5f, 200, "Far");
        builder.SetFirstProps(builder.AddRoadEdge("Fence", 110, (["Fence"], -1.2f, true, 1),
            (["FF_Flower02", "FF_Flower03", "FF_Flower01", "FF_Flower02"], -2.1f, false, 0.7f)), "FirstLeft", "FirstRight");
        builder.AddRoadPlants("Tufts", 44, "Tuft");
        builder.IsSpecial = true;
        builder.AddForest("Sunflowers", 8.4f, 17, 4, 0.9f, 170, "Sunflower", "TallSunflower");
    }

    // A patch with a few random gaps.
    static Coord2[] Patch(int width, int depth) =>
        [.. from y in Enumerable.Range(0, depth) from x in Enumerable.Range(0, width) where Hash(x * 7 + y * 13 + width) > 0.12f select new Coord2(x, y)];
}
