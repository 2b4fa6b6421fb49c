namespace Velmora.Stage;

static partial class Herd
{
    // Brave and hot-headed: a mane of flames.
    static Breed Crimson => new("CRIMSON", "Crimson", 0xC8372F, 0xF6B98A, 0xFF7A2A, 0xFFD24A, 0x5A2A2A, 0xF2A93B, 0xFFC23D)
    {
        TuftName = "Crimson_HairFront",
        Power = "FIRE", Home = () => new CrimsonsHome(),
        Crest = new(0.45f, -0.33f),
        Face = new()
        {
            Long = 1.06f, Wide = 1.08f, Deep = 1.12f, Nose = 0.5f, Cheek = 1.04f, Eye = 0.92f, Slant = 0.20f, Lid = 0.34f, Stern = 0.55f, Brow = 1.5f,
            Ear = 0.95f, EarWide = 0.95f, EarOut = -0.12f, Lip = 1.1f, Nostril = 1.35f, Chin = 1.1f,
        },
        Stature = new() { Legs = 1.04f, Arch = 0.10f, Nod = 0.22f, Size = 1.03f, Chest = 1.14f, Belly = 0.96f, Croup = 1.08f, Limb = 1.06f, Throat = 1.20f },
        Rise = 0.80f, Shine = 0.34f, Carry = 0.7f, Length = 1.30f, Width = 1.05f, Locks = 9, Feather = 0.55f, Wave = 0.06f,
        Coating = Dip(0x7A1F2E, 0.62f),
    };
}

sealed record CrimsonsHome() : Home(
    Wood: V(1.10f, 0.86f, 0.78f), Emblem: (7, 0xFFD24A, 0xFF6A2A, 0.30f), Sparks: ("Flame", 0xFF6A2A, 0xFFD04A), IsLikeCoat: true,
    Garden: new(0xB8783A, 0xF0B060, 0x6A4AA0, 0xF07A70, 0xFFD08A, StableGarden.Leafy((0xFF9A4A, 0xC83A3A), (0xFFC85A, 0xE0603A)),
        StableGarden.Flowers(0xFF5A3A), StableGarden.Sunset),
    Rug: new(0xD8382F, angle => 0.88f + 0.12f * MathF.Abs(MathF.Sin(angle * 8)), Rugs.Warmth),
    Friend: new("Fox", 0xF08A42, 0xFFF0DC, new(-1, 0.8f, Hops: 1, High: 66, Give: 0.14f), Ears: 1, Tail: 0xF08A42, Extra: Friends.Cape),
    Lantern: Lanterns.Spark, Flowerpot: Flowerpots.FireFlowers, Painting: (Paintings.Sunset, "Menu_VinePayoff"), Chest: new(Chests.Medals),
    MusicBox: new(it => Chimes.Star(it, V(0, 0.26f, -0.05f), 0.17f), MusicBoxes.Drum, 0.36f, Sign: _ => { }),
    Chime: new((it, x, low, _) => Chimes.Tube(it, x, low, isWood: false), Sign: Chimes.Sun));
