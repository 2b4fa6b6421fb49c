namespace Velmora.Stage;

static partial class Herd
{
    // Gruff outside, most loyal of all: a crest of spikes, brambles round two legs.
    static Breed Thorn => new("THORN", "Thorn", 0x56606A, 0xA9B6A4, 0x2C3A34, 0x7FD06A, 0x23282C, 0x8FE04A, 0xA6FF6A)
    {
        ManeName = "ThronHair", TailName = "ThornTail", ForelockName = "Thorn_Hair",
        Power = "SHIELD", Home = () => new ThornsHome(),
        Face = new()
        {
            MuzzleWidth = 1.20f, MuzzleHeight = 1.20f, Nose = 0.8f, Cheek = 1.12f, Skull = 1.02f,
            EyeSize = 0.80f, EyeHeight = 0.86f, EyeSlant = 0.14f, LidDroop = 0.48f, Stern = 0.85f, Brow = 1.9f,
            EarLength = 0.80f, EarWidth = 0.92f, EarSplay = 0.50f, EarTipCurl = -0.5f, MouthCurve = -0.25f, Nostril = 1.25f, Chin = 1.55f,
        },
        Stature = new() { LegLength = 0.90f, NeckLength = 0.92f, NeckArch = -0.30f, HeadTuck = -0.02f, Size = 1.02f, Chest = 1.22f,
            LegGirth = 1.14f, Throat = 1.32f },
        Spikiness = 1, HairLength = 0.78f, LockWidth = 0.85f, LockCount = 11, Feather = 0.2f, Wave = 0, Sock = 0.3f,
        CoatPattern = DarkLegs(0x23282C, 0.7f),
        Extra = h =>
        {
            foreach (int bone in new[] { Bone.ForeL + 1, Bone.HindR + 1 })
            {
                (h.SmallParts.Skin, h.SmallParts.Gloss) = (bone, 0.1f);
                var center = (BaseSkeleton.RestPose[bone].position + BaseSkeleton.RestPose[bone + 1].position) / 2;
                var vine = new Vector3[15];
                for (int i = 0; i < vine.Length; i++) vine[i] = center + V(MathF.Sin(i * 0.95f) * 0.100f, 0.15f - i * 0.021f, MathF.Cos(i * 0.95f) * 0.100f);
                h.SmallParts.Loft(vine, _ => 0.014f, _ => Hex(0x4F7A3A), 22, 4);
                for (int i = 1; i < 14; i += 2)
                {
                    var outward = Vector3.Normalize(vine[i] - V(center.X, vine[i].Y, center.Z));
                    h.SmallParts.Loft([vine[i], vine[i] + outward * 0.03f, vine[i] + outward * 0.055f + V(0, 0.012f, 0)], t => 0.012f * (1 - t),
                        _ => Hex(0xE8D7A0), 2, 3);
                }
            }
        },
    };
}

sealed record ThornsHome() : Home(
    WoodColor: V(0.86f, 0.94f, 0.84f), Emblem: (5, 0x5FA84A, 0xB8F07A, 0.24f), Sparks: ("Flower", 0x7AC85A, 0xD0FFA0),
    Garden: new(0x4A7444, 0x86A85A, 0x7AA8B8, 0xBCD8CC, 0xE4ECC8, StableGarden.LeafyTrees((0x7AA04A, 0x2E5A40), (0x9AB85A, 0x3A6A44)),
        StableGarden.Flowers(0xFFFFFF), StableGarden.Brambles),
    Rug: new(0x3F7A3F, _ => 0.70f, Rugs.GreenLeaves, "Menu_LeavesOut"),
    Friend: new("Hedgehog", 0xD8B08A, 0xFFF0DC, new(-0.2f, 0.9f, Hops: 1, HopHeight: 34, Rolls: true), EarLength: 0.1f, Extra: Friends.Spines),
    Lantern: Lanterns.Watchful, Flowerpot: Flowerpots.Blackberries, Painting: (Paintings.Hedge, "Decor_Hedgehog"),
    Chest: new(Chests.FriendsFlowers, 0x5F7A5A, HasLock: true), MusicBox: new(MusicBoxes.Heart),
    Chime: new(Chimes.Pairs((it, at, _) => Chimes.Bell(it, at, 0xD8E08A, 0x8AA040))));
