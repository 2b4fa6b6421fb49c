using static Velmora.Stage.Trees;

namespace Velmora.Stage;

/// <summary>Pink, green and turquoise trees in the morning, toadstools, a house in one of them.</summary>
sealed class EverbloomWoods : BiomeLook
{
    public override eBiomeId Id => eBiomeId.EVERBLOOM_WOODS;
    public override Dress Dress => Dress.Woods;
    public override Climate Climate => new(V(0.55f, 0.75f, -0.15f), 0xE9EEF6, 0x7A74B8, 0.0064f);
    public override Drift Drift => new("Petals", 12, 0.2f, 0xFFB0D0, 0xFFE4F0, 0.95f);
    public override RoadInks Road => new(0xD2AF82, 0xE8D0A2, 0xA07856, 0xCFC4B6, 0xFF9FC2);
    public override string Tile => "Grass";
    public override int Low => 0x6FAE4E;
    public override int High => 0xA9D264;
    public override (int, int, float) Blooms => (0xFFF6B8, 0xFF8CC4, 1);
    public override int Cliff => 0x8FA65A;
    public override float Dapple => 0.20f;
    public override int Shafts => 0xFFF0C8;
    public override (int, int) Dust => (0xE8D0A2, 0xFFC8DC);
    public override Ridge[] Horizon =>
        [new(11, 6, 1.0f, Ridge.Kind.Crowns, 0x9CB4E0, 0.55f), new(7.5f, 5, 1.3f, Ridge.Kind.Crowns, 0xC49AD0, 0.45f),
            new(4, 4.5f, 1.7f, Ridge.Kind.Crowns, 0x7CB88C, 0.35f)];
    public override (Func<Shape>, float) Wonder => (() => Old(71, 0xFFC0DC, 0xFF66B0), 11);
    public override (Func<Shape>, float)[] Monuments =>
        [(Buildings.ToadstoolHouse, 4.4f), (Buildings.ToadstoolHouse, 6.4f), (() => Old(73, 0xFFB4D4, 0xF272B2), 6)];

    public override IEnumerable<Thing> Things =>
    [
        InTwoForms("Pink", far => Leafy(1, 0xFFB8D2, 0xF47AB4, isFar: far)) with { Cloth = Cloth.Leafy, Size = 1.6f, Shade = 7 },
        InTwoForms("Green", far => Leafy(2, 0xB4DC66, 0x4FA060, isFar: far)) with { Cloth = Cloth.Leafy, Size = 1.5f, Shade = 6.5f },
        InTwoForms("Blue", far => Leafy(5, 0x9FE6CC, 0x3F9AA0, Crown.Tall, isFar: far)) with { Cloth = Cloth.Leafy, Size = 1.55f, Shade = 5.5f },
        new("FarPink", () => Leafy(1, 0xFFB8D2, 0xF47AB4, isFar: true)) { Cloth = Cloth.Leafy, Size = 1.5f, Shade = 5, Coarse = 0.9f },
        new("FarGreen", () => Leafy(2, 0xB4DC66, 0x4FA060, isFar: true)) { Cloth = Cloth.Leafy, Size = 1.6f, Shade = 5, Coarse = 0.9f },
        new("FarBlue", () => Leafy(5, 0x9FE6CC, 0x3F9AA0, Crown.Tall, isFar: true)) { Cloth = Cloth.Leafy, Size = 1.7f, Shade = 4, Coarse = 0.9f },
        InTwoForms("Toadstool", far => Plants.Mushroom(0xF0586A, 0xFFF3E0, isFar: far)) with { Size = 1.7f },
        InTwoForms("Toadstools", far => Plants.Mushroom(0xF0586A, 0xFFF3E0, isFar: far)
            .Join(Plants.Mushroom(0xF2703A, 0xFFF3E0, sides: 8, isFar: far),
                Matrix4x4.CreateScale(0.6f) * Matrix4x4.CreateTranslation(0.6f, 0, -0.2f))) with { Size = 1.3f },
        InTwoForms("Fern", far => Plants.Fern(1, 0x2F7040, 0x78B850, isFar: far)) with { Size = 1.5f },
        new("Rock", () => Rocks.Mossy(0xC8C0C4, 0x9CCB62)) { Size = 0.9f, Coarse = 0.8f },
        new("House", Buildings.ToadstoolHouse) { Size = 1.15f, Shade = 5 },
        InTwoForms("PinkFlowers", far => Plants.Flowers(1, 0xFF8FC0, 0xFFE27A, 7, 0.6f, 0.27f, 0.20f, far, isDaisy: true)),
        InTwoForms("WhiteFlowers", far => Plants.Flowers(2, 0xFFFFFF, 0xFFC84A, 7, 0.5f, 0.25f, 0.20f, isFar: far)),
        new("Grass", () => Plants.Grass(1, 0x5F9A42, 0x98C858, 0.55f, 24, 0.045f, 1.1f)) { Stands = Thing.Kind.InRows, Cloth = Cloth.Grass, Size = 1.2f },
        InTwoForms("Arch", far => Leafy(9, 0xFFD0E4, 0xE080B4, Crown.Flat, isFar: far)) with { Cloth = Cloth.Leafy, Size = 1.5f, Shade = 5 },
    ];

    public override void Grow(Garden garden)
    {
        garden.Forest("Trees", 9.2f, 22, 9, 0.60f, 190, "Pink", "Green", "Pink", "Green", "Pink", "Blue");
        garden.Landmarks("Houses", 10, 17, 170, "House");
        garden.Forest("FarTrees", 24, 96, 17, 0.6f, 210, "FarPink", "FarGreen", "FarGreen", "FarBlue");
        garden.Bed("Small", 7.6f, 20, 4, 0.38f, 88, "Toadstool", "Fern", "Rock", "Toadstools", "Fern", "PinkFlowers", "WhiteFlowers");
        garden.Edge("Flowers", 70, (["PinkFlowers", "WhiteFlowers", "PinkFlowers", "Fern"], -2.4f, false, 0.75f));
        garden.Bed("Grass", 7.4f, 16, 4, 0.30f, 56, "Grass");
        garden.IsSpecial = true;
        garden.Forest("Alley", 9.5f, 16, 8, 0.95f, 190, "Arch");
    }
}
