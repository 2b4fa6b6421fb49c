namespace Velmora.Stage;

static partial class Herd
{
    // Brave and hot-headed: a mane of flames.
    static Breed Crimson => new("CRIMSON", "Crimson", 0xC8372F, 0xF6B98A, 0xFF7A2A, 0xFFD24A, 0x5A2A2A, 0xF2A93B, 0xFFC23D)
    {
        ForelockName = "Crimson_HairFront",
        Power = "FIRE", Home = () => new CrimsonsHome(),
        ArmourCrest = new(0.45f, -0.33f),
        Face = new()
        {
            MuzzleLength = 1.06f, MuzzleWidth = 1.08f, MuzzleHeight = 1.12f, Nose = 0.5f, Cheek = 1.04f, EyeSize = 0.92f, EyeSlant = 0.20f, LidDroop = 0.34f,
            Stern = 0.55f, Brow = 1.5f,
            EarLength = 0.95f, EarWidth = 0.95f, EarSplay = -0.12f, MouthCurve = 1.1f, Nostril = 1.35f, Chin = 1.1f,
        },
        Stature = new() { LegLength = 1.04f, NeckArch = 0.10f, HeadTuck = 0.22f, Size = 1.03f, Chest = 1.14f, Belly = 0.96f, Croup = 1.08f,
            LegGirth = 1.06f, Throat = 1.20f },
        Spikiness = 0.80f, HairGlow = 0.34f, TailCarriage = 0.7f, HairLength = 1.30f, LockWidth = 1.05f, LockCount = 9, Feather = 0.55f, Wave = 0.06f,
        CoatPattern = DarkLegs(0x7A1F2E, 0.62f),
    };
}

sealed record CrimsonsHome() : Home(
    WoodColor: V(1.10f, 0.86f, 0.78f), Emblem: (7, 0xFFD24A, 0xFF6A2A, 0.30f), Sparks: ("Flame", 0xFF6A2A, 0xFFD04A), IsLikeCoat: true,
    Garden: new(0xB8783A, 0xF0B060, 0x6A4AA0, 0xF07A70, 0xFFD08A, StableGarden.LeafyTrees((0xFF9A4A, 0xC83A3A), (0xFFC85A, 0xE0603A)),
        StableGarden.Flowers(0xFF5A3A), StableGarden.Sunset),
    Rug: new(0xD8382F, angle => 0.88f + 0.12f * MathF.Abs(MathF.Sin(angle * 8)), Rugs.Warmth),
    Friend: new("Fox", 0xF08A42, 0xFFF0DC, new(-1, 0.8f, Hops: 1, HopHeight: 66, Squash: 0.14f), EarLength: 1, TailColor: 0xF08A42, Extra: Friends.Cape),
    Lantern: Lanterns.Spark, Flowerpot: Flowerpots.FireFlowers, Painting: (Paintings.Sunset, "Menu_VinePayoff"), Chest: new(Chests.Medals),
    MusicBox: new(it => Chimes.Star(it, V(0, 0.26f, -0.05f), 0.17f), MusicBoxes.Drum, 0.36f, CustomEmblem: _ => { }),
    Chime: new((it, x, low, _) => Chimes.Tube(it, x, low, isWood: false), CustomEmblem: Chimes.Sun));
