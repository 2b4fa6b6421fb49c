namespace Velmora.Stage;

static partial class Herd
{
    // The youngest, shy and curious: a foal's big head, a sprig of mint.
    static Breed Mint => new("MINT", "Mint", 0xA9E4CB, 0xF4FFF8, 0xF4FFFA, 0x5CC9B0, 0x6FA796, 0x2E8FA0, 0x9CFFE0)
    {
        Power = "FREEZE", Home = () => new MintsHome(),
        Face = new()
        {
            MuzzleLength = 0.62f, MuzzleWidth = 0.92f, MuzzleHeight = 0.92f, Nose = -0.3f, Cheek = 1.04f,
            Skull = 1.10f, EyeSize = 1.07f, EyeHeight = 1.02f, LidDroop = 0.08f, Stern = -0.40f, Cheer = 0.4f,
            Brow = 0.55f, EarLength = 1.22f, EarWidth = 1.16f, EarSplay = 0.80f, MouthCurve = 0.7f, Nostril = 0.7f, Chin = 0.85f,
        },
        Stature = new()
        {
            LegLength = 1.10f, NeckLength = 0.84f, NeckArch = 0.08f, HeadTuck = -0.06f, BodyLength = 0.82f,
            Size = 0.84f, Chest = 0.88f, Belly = 0.86f, Croup = 0.86f, LegGirth = 0.92f, Throat = 0.86f,
        },
        HeadSize = 1.36f, TailCarriage = 0.6f, HairLength = 0.72f, LockWidth = 1.15f, Spikiness = 0.12f, LockCount = 9, Wave = 0.03f, Feather = 0.7f,
        Extra = h =>
        {
            for (int i = 0; i < 5; i++)
                h.Leaf(Bone.Forelock, h.HeadPoint(0.02f, 0.34f, 0.08f), V(MathF.Sin(i * 1.26f) * 0.8f, 1.0f, MathF.Cos(i * 1.26f) * 0.8f - 0.2f), 0.17f, 0.042f,
                    Hex(0x2FA36B), Hex(0x9DE8A8));
        },
    };
}

sealed record MintsHome() : Home(
    WoodColor: V(1.06f, 1.16f, 1.34f), Emblem: (6, 0xBFF0FF, 0xFFFFFF, 0.16f), Sparks: ("Snowflake", 0xBFE8FF, 0xFFFFFF),
    Garden: new(0x88A8DE, 0xB4CAF0, 0x4FA4E4, 0xA8D8F4, 0xE8F6FF, i => Trees.Fir(i, 0x4A8A94, 0xF4FAFF), StableGarden.Flowers(0xC8F4FF),
        StableGarden.Snowman),
    Rug: new(0xF2F8FF, angle => 0.95f + 0.05f * MathF.Abs(MathF.Sin(angle * 18)), Rugs.Snow),
    Friend: new("Penguin", 0x4A5A8A, 0xFFFFFF, new(-1, 1.4f, Swing: 13, Oscillations: 3.5f), HasBeak: true, Extra: Friends.WoollyHat), Lantern: Lanterns.Ice,
    Flowerpot: Flowerpots.Snowdrops, Painting: (Paintings.SnowHorse, "Power_Freeze_Shot_1"), Chest: new(Chests.Scarf, 0x6AC8D8),
    MusicBox: new(null, MusicBoxes.SnowGlobe, 0.32f, CustomEmblem: _ => { }), Chime: new(Chimes.Pairs(Chimes.Icicle)));
