namespace Velmora.Stage;

static partial class Herd
{
    // Gentle, never hurries: long silky hair and a lily at the ear.
    static Breed Lily => new("LILY", "Lily", 0xF1E6DE, 0xFFFFFF, 0xFFC9DA, 0xF07FA8, 0xC9A08E, 0x58B46E, 0xFF8FB8)
    {
        BodyName = "Lilly", ManeName = "Lilly_Hair", TailName = "Lilly_Tail",
        Power = "MAGNET", Home = () => new LilysHome(),
        Face = new()
        {
            MuzzleLength = 1.16f, MuzzleWidth = 0.84f, MuzzleHeight = 0.90f, MuzzleDrop = 0.02f, Cheek = 0.92f, Skull = 0.97f, EyeSize = 1.02f,
            EyeSlant = -0.20f, LidDroop = 0.42f, Stern = -0.25f,
            Cheer = 0.15f, Brow = 0.45f, EarLength = 1.12f, EarWidth = 0.82f, EarSplay = 0.55f, MouthCurve = 0.9f, Nostril = 0.8f, Chin = 0.9f, Lashes = 4,
        },
        Stature = new() { LegLength = 1.04f, NeckLength = 1.10f, NeckArch = -0.10f, HeadTuck = 0.16f,
            BodyLength = 1.04f, Chest = 0.92f, Belly = 0.90f, Croup = 0.95f, LegGirth = 0.90f, Throat = 0.88f },
        HairLength = 1.45f, LockWidth = 1.1f, LockCount = 9, Feather = 0.35f,
        CoatPattern = Dapple(0xFFB8CC, 0.6f),
        Extra = h =>
        {
            (h.SmallParts.Skin, h.SmallParts.Gloss) = (Bone.Head, 0.15f);
            h.Blossom(h.SmallParts, h.HeadPoint(0.165f, 0.255f, 0.07f), V(0.75f, 0.45f, 0.75f), 0.17f, 6, Hex(0xFF7FAE), Hex(0xFFF4F8), Gold, 0.45f, 0.27f);
            h.Leaf(Bone.Head, h.HeadPoint(0.16f, 0.24f, 0.05f), V(0.5f, -0.3f, -0.7f), 0.20f, 0.04f, Leaf, LeafTip);
            h.Leaf(Bone.Head, h.HeadPoint(0.16f, 0.24f, 0.05f), V(0.7f, 0.7f, -0.3f), 0.16f, 0.035f, Leaf, LeafTip);
        },
    };
}

sealed record LilysHome() : Home(
    WoodColor: Vector3.One, Emblem: (6, 0xFFB0CC, 0xFFFFFF, 0.27f), Sparks: ("Bubble", 0xC8F0FF, 0xFFFFFF),
    Garden: new(0x62A446, 0x93C45C, 0x5FB4E6, 0x9CD4EC, 0xDDF2D8, StableGarden.LeafyTrees((0xFFC4DA, 0xF084BC), (0xB4DC66, 0x4FA060)),
        StableGarden.Flowers(0xF27FB4), StableGarden.Pond),
    Rug: new(0x62B870, angle => 1 - 0.8f * MathF.Exp(-MathF.Pow((angle - 1.1f) / 0.10f, 2)), Rugs.Pond),
    Friend: new("Frog", 0x7CC65A, 0xE8F6B0, new(-1, 1.1f, Hops: 2, HopHeight: 74, Squash: 0.20f)), Lantern: Lanterns.WaterLily, Flowerpot: Flowerpots.Lilies,
    Painting: (Paintings.Pond, "Hit_Splash"), Chest: new(Chests.Pebbles), MusicBox: new(MusicBoxes.Moon),
    Chime: new(Chimes.Pairs(Chimes.Drop), "Decor_WaterChime"));
