namespace Velmora.Stage;

static partial class Herd
{
    // Old and calm, carries everyone: twig antlers, great feathered feet.
    static Breed Oakheart => new("OAKHEART", "Oakheart", 0x6E4A33, 0xD9B98C, 0x5F7F3A, 0xA9C25A, 0x3A2A22, 0xB07A2E, 0xC8F06A)
    {
        Power = "CHARGE", Home = () => new OakheartsHome(),
        Face = new()
        {
            MuzzleLength = 1.22f, MuzzleWidth = 1.30f, MuzzleHeight = 1.24f, MuzzleDrop = 0.025f, Nose = 1.0f,
            Cheek = 1.06f, EyeSize = 0.80f, EyeSlant = -0.14f, LidDroop = 0.52f, Stern = -0.10f, Cheer = 0.45f,
            Brow = 2.1f, EarLength = 0.98f, EarWidth = 1.12f, EarSplay = 0.95f, MouthCurve = 1.3f, Nostril = 1.2f, Chin = 1.3f,
        },
        Stature = new()
        {
            LegLength = 0.94f, NeckLength = 0.94f, NeckArch = -0.22f, HeadTuck = 0.10f, BodyLength = 1.08f,
            Size = 1.08f, Chest = 1.12f, Belly = 1.08f, Croup = 1.08f, LegGirth = 1.20f, Throat = 1.30f,
        },
        Bulk = 1.06f, HeadSize = 1.1f, HairLength = 1.15f, LockWidth = 1.3f, LockCount = 8, Feather = 1.35f, Sock = 0.42f,
        CoatPattern = Dapple(0xB58A5A, 0.55f, 15),
        Extra = h =>
        {
            Vector3 bark = Hex(0x8A6242), top = Hex(0xC79A62);
            for (int s = -1; s <= 1; s += 2)
            {
                (h.SmallParts.Skin, h.SmallParts.Gloss) = (Bone.Head, 0.1f);
                Vector3 a = h.HeadPoint(0.06f * s, 0.27f, 0.06f), b = h.HeadPoint(0.15f * s, 0.42f, -0.03f),
                    c = h.HeadPoint(0.23f * s, 0.55f, 0), d = h.HeadPoint(0.215f * s, 0.69f, 0.06f);
                Vector3 front = h.HeadPoint(0.30f * s, 0.53f, 0.07f), back = h.HeadPoint(0.335f * s, 0.70f, -0.05f);
                Twig([a, b, c, d], 0.030f, 7, 6);
                Twig([b, h.HeadPoint(0.25f * s, 0.455f, 0.03f), front], 0.020f, 4, 5);
                Twig([c, h.HeadPoint(0.30f * s, 0.62f, -0.04f), back], 0.017f, 4, 5);
                foreach (var tip in new[] { d, front, back, c })
                    for (int i = 0; i < 3; i++)
                        h.Leaf(Bone.Head, tip, V(s * 0.6f + MathF.Sin(i * 2.1f), 0.9f, MathF.Cos(i * 2.1f)), 0.12f, 0.035f, Leaf, LeafTip);
            }

            void Twig(Vector3[] path, float radius, int segments, int sides) =>
                h.SmallParts.Loft(path, t => radius * (1.13f - t), t => Mix(bark, top, t), segments, sides);
        },
    };
}

sealed record OakheartsHome() : Home(
    WoodColor: V(0.84f, 0.88f, 0.80f), Emblem: (4, 0x7FAE4A, 0xC8F06A, 0.46f), Sparks: ("Flower", 0x9AC85A, 0xF4FFD0), IsRustic: true,
    Garden: new(0x3F7A3A, 0x74A84A, 0x7ABEC8, 0xBFE4C8, 0xE8F4C0, StableGarden.LeafyTrees((0x9ACB52, 0x2F7A44), (0x7AB04A, 0x2A6A3A)),
        () => Plants.Fern(2, 0x3F8A44, 0xA8D860, 0.7f), StableGarden.Toadstools),
    Rug: new(0x6E9A44, angle => 0.93f + 0.05f * MathF.Sin(angle * 7) + 0.02f * MathF.Sin(angle * 17), Rugs.Moss, "Menu_LeavesOut"),
    Friend: new("Owl", 0xA8805A, 0xF6E2BE, new(-0.2f, 1.5f, Swing: 24, Oscillations: 1.5f), HasBeak: true, EarLength: 0.55f,
        Extra: mesh => Friends.Wings(mesh, 0x8A6444, 0.30f)),
    Lantern: Lanterns.Old, Flowerpot: Flowerpots.BabyOak, Painting: (Paintings.YoungForest, "Menu_VinePayoff"), Chest: new(Chests.GoldenAcorn, 0xA8703E),
    MusicBox: new(it => it.Merge(Friends.Make(new OakheartsHome().Friend), Matrix4x4.CreateScale(0.42f) * Matrix4x4.CreateTranslation(0, 0.09f, -0.1f)),
        MusicBoxes.Stump, 0.35f, CustomEmblem: it => it.AddEmblem(Herd.Get("OAKHEART"), V(0, -0.24f, -0.37f), 0.12f)),
    Chime: new((it, x, low, _) => Chimes.Tube(it, x, low, isWood: true), "Decor_WoodChime"));
