namespace Velmora.Stage;

static partial class Herd
{
    // Romantic, tells stories: a curled mane and a crown of roses.
    static Breed Rose => new("ROSE", "Rose", 0xF6A6B2, 0xFFF0EE, 0xD93A66, 0xFF8FA6, 0x9A5A62, 0xB23A6A, 0xFF6F92)
    {
        ManeName = "Rose_mane",
        Power = "TRANSFORM", Home = () => new RosesHome(),
        Face = new()
        {
            MuzzleLength = 0.84f, MuzzleWidth = 0.92f, MuzzleHeight = 0.96f, Nose = -0.5f, Cheek = 1.16f,
            EyeSize = 1.12f, EyeSlant = 0.04f, LidDroop = 0.22f, Stern = -0.20f, Cheer = 0.55f, Brow = 0.5f,
            EarLength = 0.80f, EarWidth = 0.95f, EarSplay = 0.22f, EarTipCurl = 0.5f, MouthCurve = 1.7f, Nostril = 0.85f, Lashes = 3,
        },
        Stature = new() { LegLength = 0.94f, NeckLength = 0.98f, NeckArch = 0.06f, HeadTuck = 0.10f,
            BodyLength = 0.95f, Size = 0.97f, Belly = 1.06f, Croup = 1.12f, LegGirth = 0.94f, Throat = 0.95f },
        HairLength = 1.1f, LockWidth = 1.15f, LockCount = 8, Curl = 0.75f, Wave = 0.07f, Feather = 0.3f,
        CoatPattern = Dapple(0xFFE4E6, 0.7f),
        Extra = h =>
        {
            for (int i = 0; i < 5; i++)
            {
                float turn = (i - 2) * 0.62f;
                var at = h.HeadPoint(MathF.Sin(turn) * 0.155f, 0.285f - 0.02f * Math.Abs(i - 2), 0.08f + 0.03f * MathF.Cos(turn));
                var n = Vector3.Normalize(V(MathF.Sin(turn) * 0.8f, 1, 0.5f));
                var color = i % 2 == 0 ? Hex(0xE8325E) : Hex(0xFFC4CE);
                (h.SmallParts.Skin, h.SmallParts.Gloss) = (Bone.Head, 0.15f);
                h.Blossom(h.SmallParts, at, n, 0.075f, 5, color * 0.8f, color, color, 0.25f, 0.55f);
                h.Blossom(h.SmallParts, at + n * 0.016f, n, 0.046f, 4, color * 0.7f, Mix(color, Vector3.One, 0.2f), color * 0.75f, 1.2f, 0.6f, 0.5f);
                h.Leaf(Bone.Head, at, V(MathF.Cos(turn) * (i - 2.2f), 0.1f, -0.5f), 0.10f, 0.026f, Leaf, LeafTip);
            }
        },
    };
}

sealed record RosesHome() : Home(
    WoodColor: V(1.06f, 0.94f, 0.98f), Emblem: (8, 0xD93A66, 0xFF9AB0, 0.60f), Sparks: ("Heart", 0xFF5A7A, 0xFFB0C4),
    Garden: new(0x74B054, 0xA8D070, 0x8AB8F0, 0xF4C8E0, 0xFFECE4, StableGarden.LeafyTrees((0xFFB0C4, 0xE0607A), (0xFFD0DC, 0xE88AA8)),
        StableGarden.Flowers(0xE8406A), StableGarden.RoseArch),
    Rug: new(0xFF9AB4, angle => 0.88f + 0.12f * MathF.Abs(MathF.Sin(angle * 4)), Rugs.Rose),
    Friend: new("Ladybird", 0x5A3A50, 0xFFE0D0, new(-0.5f, 1.8f, Swing: 10, Oscillations: 4, Hops: 1, HopHeight: 80)),
    Lantern: it => Lanterns.ForReading(it).AddEmblem(Herd.Get("ROSE"), V(0, 0.13f, -0.29f), 0.085f), Flowerpot: Flowerpots.Roses,
    Painting: (Paintings.Friends, "Horse_Nicker"), Chest: new(Chests.Letters),
    MusicBox: new(it => it.Merge(MusicBoxes.TinyHorse(Herd.Get("ROSE")), Matrix4x4.CreateScale(0.40f) * Matrix4x4.CreateTranslation(0, -0.03f, -0.07f))),
    Chime: new(Chimes.Pairs(Chimes.Rose)));
