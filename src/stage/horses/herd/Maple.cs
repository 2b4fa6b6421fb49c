namespace Velmora.Stage;

static partial class Herd
{
    // Merry, always hungry: fat ringlets, red leaves, the shortest legs.
    static Breed Maple => new("MAPLE", "Maple", 0xB9642F, 0xFBE2BE, 0xF6B24A, 0xFFE9A8, 0x5B3A2A, 0x9A5A2A, 0xFF9A3D)
    {
        Power = "PETAL_BURST", Home = () => new MaplesHome(),
        Face = new()
        {
            MuzzleLength = 0.80f, MuzzleWidth = 1.26f, MuzzleHeight = 1.10f, Cheek = 1.18f, Skull = 1.04f,
            EyeSize = 0.94f, EyeHeight = 0.92f, EyeSlant = 0.05f, LidDroop = 0.12f, Cheer = 0.85f, Brow = 0.8f,
            EarLength = 0.74f, EarWidth = 1.15f, EarSplay = 0.45f, MouthCurve = 2.0f, Nostril = 1.05f, Chin = 1.15f, Stern = -0.15f,
        },
        Stature = new() { LegLength = 0.80f, NeckLength = 0.88f, NeckArch = 0.02f, Size = 0.97f, Chest = 1.10f, Belly = 1.24f, Croup = 1.14f,
            LegGirth = 1.06f, Throat = 1.12f },
        HairLength = 0.85f, LockWidth = 1.25f, LockCount = 8, Curl = 1.0f, HasBlaze = true, Feather = 0.6f,
        CoatPattern = Dapple(0xFFE0B8, 0.85f, 17),
        Extra = h =>
        {
            foreach (var (x, y, z, turn) in new[] { (0.13f, 0.27f, -0.06f, 0.3f), (0.17f, 0.20f, -0.10f, -0.6f), (0.10f, 0.31f, 0.02f, 1.2f) })
                for (int i = -2; i <= 2; i++)
                    h.Leaf(Bone.Head, h.HeadPoint(x, y, z), V(0.8f, 0.5f * MathF.Cos(i * 0.7f + turn) + 0.2f, 0.9f * MathF.Sin(i * 0.7f + turn) - 0.2f),
                        0.12f - 0.02f * Math.Abs(i), 0.02f, Hex(0xE0472E), Hex(0xFF8A3A));
        },
    };
}

sealed record MaplesHome() : Home(
    WoodColor: Vector3.One, Emblem: (5, 0xFFB04A, 0xE8602A, 0.40f), Sparks: ("Confetti", 0xE8582A, 0xFFC84A), IsRustic: true,
    Garden: new(0xA89A3E, 0xD8C45A, 0x6AB8E0, 0xBFE0E8, 0xFFF0C8, StableGarden.LeafyTrees((0xFFB03A, 0xD8582A), (0xF0783A, 0xB83A2E)),
        StableGarden.Flowers(0xFF9A2E), StableGarden.Leaves),
    Rug: new(0xC8642A, angle => 0.80f + 0.03f * MathF.Sin(angle * 9), Rugs.AutumnLeaves, "Menu_LeavesOut"),
    Friend: new("Squirrel", 0xC07A4A, 0xFFE6C8, new(-1, 1, Hops: 4, HopHeight: 22, Squash: 0.10f), EarLength: 0.7f, TailColor: 0xB0683A, Extra: Friends.Mouthful),
    Lantern: Lanterns.Pumpkin, Flowerpot: Flowerpots.LittleMaple, Painting: (Paintings.Pie, "Stable_EatSoft"), Chest: new(Chests.Picnic),
    MusicBox: new(MusicBoxes.Joker), Chime: new(Chimes.Pairs(Chimes.Acorn), "Decor_WoodChime"));
