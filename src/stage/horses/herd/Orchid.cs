namespace Velmora.Stage;

static partial class Herd
{
    // A proud dancer with a soft heart: long legs, a plume on the poll.
    static Breed Orchid => new("ORCHID", "Orchid", 0xD77CC4, 0xFFE6F6, 0x8A3BB0, 0xFF9BE0, 0x7A4A7A, 0x7A4FD0, 0xFFB0F0)
    {
        Power = "EMBER_BURST", Home = () => new OrchidsHome(),
        ArmourCrest = new(0.47f, -0.30f),
        Face = new()
        {
            MuzzleLength = 0.94f, MuzzleWidth = 0.74f, MuzzleHeight = 0.80f, Nose = -0.7f, Cheek = 0.94f,
            EyeSize = 1.04f, EyeHeight = 0.94f, EyeSlant = 0.20f, LidDroop = 0.44f, Stern = -0.34f, Cheer = 0.3f,
            Brow = 0.6f, EarLength = 0.84f, EarWidth = 0.80f, EarTipCurl = 0.9f, MouthCurve = 1.2f, Nostril = 0.85f, Chin = 0.8f, Lashes = 4,
        },
        Stature = new()
        {
            LegLength = 1.12f, NeckLength = 1.10f, NeckArch = 0.18f, HeadTuck = 0.34f, Size = 0.98f,
            BodyLength = 0.96f, Chest = 0.94f, Belly = 0.82f, Croup = 0.98f, LegGirth = 0.84f, Throat = 0.84f,
        },
        TailCarriage = 1.1f, HairLength = 1.2f, LockWidth = 0.95f, LockCount = 10, Wave = 0.02f, Feather = 0.25f,
        CoatPattern = DarkLegs(0x8A3BB0, 0.55f),
        Extra = h =>
        {
            for (int i = 0; i < 7; i++)
            {
                float x = MathF.Sin(i * 0.9f) * 0.045f, z = MathF.Cos(i * 0.9f) * 0.03f;
                h.AddHairLock(h.Mane,
                    [
                        h.HeadPoint(x * 0.3f, 0.23f, -0.03f), h.HeadPoint(x, 0.40f, -0.03f + z),
                        h.HeadPoint(x * 2.2f, 0.51f + z, -0.15f + z), h.HeadPoint(x * 2.6f, 0.40f + z, -0.31f + z),
                        h.HeadPoint(x * 2.2f, 0.17f, -0.37f + z), h.HeadPoint(x * 1.2f, 0.02f, -0.33f),
                    ],
                    new(Bone.Forelock, 2, Bone.Head) { Width = 0.088f, Brightness = 1 - 0.06f * (i % 3),
                        TipThickness = 0.7f, WideAxis = Vector3.UnitX, Segments = 9, RootWidth = 0.35f });
            }
            (h.SmallParts.Skin, h.SmallParts.Gloss) = (Bone.Head, 0.15f);
            h.Blossom(h.SmallParts, h.HeadPoint(0.075f, 0.33f, 0.05f), V(0.5f, 0.5f, 1), 0.12f, 5, Hex(0xC23AA8), Hex(0xFFE9FA), Gold, 0.4f, 0.45f);
        },
    };
}

sealed record OrchidsHome() : Home(
    WoodColor: V(1.02f, 0.98f, 0.90f), Emblem: (5, 0xC83AA8, 0xFFC8F4, 0.62f), Sparks: ("Flower", 0xE05AC0, 0xFFD0F4),
    Garden: new(0x3F8F4A, 0x84C45A, 0x3FAEC0, 0x96E0D0, 0xE4F6C8, i => Trees.Palm(i, 0x2E8A50, 0xA4DC5A), StableGarden.Flowers(0xE84AB8),
        StableGarden.Jungle),
    Rug: new(0xD84AB8, _ => 0.96f, Rugs.Dance),
    Friend: new("Parrot", 0x4AC08A, 0xFFE27A, new(-1, 1.1f, Swing: 9, Hops: 3, HopHeight: 18, Squash: 0.12f), HasBeak: true,
        TailColor: 0x5A9AF0, Extra: Friends.Crest),
    Lantern: Lanterns.Butterfly, Flowerpot: Flowerpots.Orchids, Painting: (Paintings.Waterfall, "Hit_Splash"), Chest: new(Chests.Ribbons),
    MusicBox: new(MusicBoxes.Ballerina), Chime: new(Chimes.Pairs(Chimes.Shell), "Decor_WoodChime"));
