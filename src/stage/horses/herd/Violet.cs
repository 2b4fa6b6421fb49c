namespace Velmora.Stage;

static partial class Herd
{
    // Clever, asks why: a long swept fringe, violets in the mane.
    static Breed Violet => new("VIOLET", "Violet", 0xB9A2EE, 0xF4EEFF, 0x5B3FB5, 0x7FC4FF, 0x6A5AA0, 0x5A43C8, 0xC9B0FF)
    {
        ManeName = "Loft007", TailName = "Violet Tail", ForelockName = "Violet_Hair",
        Power = "WINGS", Home = () => new VioletsHome(),
        Face = new()
        {
            MuzzleLength = 1.08f, MuzzleWidth = 0.78f, MuzzleHeight = 0.88f, Nose = -0.15f, Cheek = 0.95f,
            Skull = 1.04f, EyeSize = 1.12f, EyeSlant = 0.10f, LidDroop = 0.16f, Stern = -0.22f, Cheer = 0.35f,
            Brow = 0.8f, EarLength = 1.34f, EarWidth = 0.82f, EarSplay = -0.05f, MouthCurve = 1.1f, Nostril = 0.8f, Chin = 0.9f, Lashes = 2,
        },
        Stature = new()
        {
            LegLength = 1.06f, NeckLength = 1.04f, NeckArch = 0.12f, HeadTuck = 0.02f, BodyLength = 0.94f,
            Size = 0.98f, Chest = 0.92f, Belly = 0.88f, Croup = 0.92f, LegGirth = 0.88f, Throat = 0.90f,
        },
        TailCarriage = 0.25f, HairLength = 1.35f, LockWidth = 1.2f, LockCount = 9, Wave = 0.11f, Feather = 0.35f,
        Extra = h =>
        {
            for (int i = 0; i < 4; i++)
                h.AddHairLock(h.Forelock,
                    [
                        h.HeadPoint(-0.03f, 0.27f, 0.02f), h.HeadPoint(-0.06f - i * 0.01f, 0.34f, 0.12f), h.HeadPoint(-0.15f - i * 0.012f, 0.25f, 0.22f),
                        h.HeadPoint(-0.225f, 0.09f - i * 0.02f, 0.19f + i * 0.02f), h.HeadPoint(-0.215f, -0.02f - i * 0.025f, 0.14f + i * 0.02f),
                    ],
                    new(Bone.Forelock, 2, Bone.Head) { Width = 0.060f, Brightness = 1 - 0.07f * (i & 1), TipThickness = 0.45f, WideAxis = V(0, 0.5f, 1) });
            for (int i = 0; i < 5; i++)
                h.Flower(i < 2 ? Bone.Neck : Bone.Neck1, CatmullRom(BaseSkeleton.NeckCrest, 0.18f + i * 0.17f) + V(0.5f, -0.12f - 0.04f * (i & 1), 0.05f),
                    V(-1, 0, 0), 0.058f, 5,
                    Hex(0x6A3FD0), Hex(0xD9C8FF), Gold, 0.4f, 0.5f, 0.085f);
        },
    };
}

sealed record VioletsHome() : Home(
    WoodColor: V(0.94f, 0.88f, 1.12f), Emblem: (5, 0x5B3FB5, 0xC9B0FF, 0.55f), Sparks: ("Flower", 0x8A68E0, 0xE0D0FF),
    Garden: new(0x6A6AA8, 0xA090D0, 0x4A44A8, 0xA488E0, 0xFFC8D8, StableGarden.LeafyTrees((0xC8A8F4, 0x6A4AB8), (0xA8B8F4, 0x5A5AB8)),
        StableGarden.Flowers(0x7A4AD8), StableGarden.Clouds),
    Rug: new(0x9A78E0, angle => 0.84f + 0.16f * MathF.Abs(MathF.Sin(angle * 5.5f)), Rugs.Cloud),
    Friend: new("Moth", 0xC8B0E8, 0xF8F0FF, new(-0.3f, 2, Swing: 7, Oscillations: 6, Hops: 2, HopHeight: 52, Squash: 0.08f), HasFeelers: true,
        Extra: Friends.WingsWithEyes),
    Lantern: Lanterns.Question, Flowerpot: Flowerpots.Violets, Painting: (Paintings.CloudOrSheep, "Menu_VinePayoff"), Chest: new(Chests.Question),
    MusicBox: new(MusicBoxes.Note, CustomEmblem: MusicBoxes.Cogs), Chime: new(Chimes.Pairs(Chimes.BellOrFeather)));
