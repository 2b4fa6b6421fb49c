namespace Velmora.Stage;

static partial class Herd
{
    // A dreamer who knows the sky: a night coat with stars, one star on the forelock.
    static Breed StarFlower => new("STAR_FLOWER", "StarFlower", 0x3E4FA8, 0xBFD0FF, 0xFFF3B8, 0xFFFFFF, 0x2A3070, 0xFFD45A, 0xFFF0A0)
    {
        ManeName = "StarFlower_mane",
        Power = "STARFALL", Home = () => new StarFlowersHome(),
        Face = new()
        {
            MuzzleLength = 1.10f, MuzzleWidth = 0.94f, MuzzleHeight = 0.94f, MuzzleDrop = -0.012f, Cheek = 0.96f,
            EyeSize = 1.10f, EyeHeight = 1.06f, EyeSlant = -0.06f, LidDroop = 0.36f, Stern = -0.38f, Cheer = 0.1f,
            Brow = 0.7f, EarLength = 1.18f, EarWidth = 0.86f, EarSplay = 0.10f, MouthCurve = 0.8f, Nostril = 0.9f,
        },
        Stature = new() { LegLength = 1.08f, NeckLength = 1.06f, NeckArch = 0.16f, HeadTuck = -0.16f, Chest = 0.98f, Belly = 0.90f, Croup = 0.96f,
            LegGirth = 0.92f, Throat = 0.95f },
        HairGlow = 0.22f, TailCarriage = 0.4f, HairLength = 1.25f, LockWidth = 1.05f, LockCount = 9, Wave = 0.08f, Feather = 0.45f,
        Extra = h =>
        {
            Stars(h);
            (h.SmallParts.Skin, h.SmallParts.Gloss, h.SmallParts.Glow) = (Bone.Head, 0.1f, 0.8f);
            for (int i = 0; i < 5; i++)
            {
                float turn = i * MathF.Tau / 5;
                var (at, direction) = (h.HeadPoint(0, 0.365f, 0.185f), V(MathF.Sin(turn), MathF.Cos(turn) * 0.9f, -MathF.Cos(turn) * 0.45f));
                h.SmallParts.Leaf([at, at + direction * 0.07f, at + direction * 0.13f], Vector3.Cross(V(0, 0.45f, 0.9f), direction), t => 0.045f * (1 - t),
                    t => Mix(Hex(0xFFFDE0), Hex(0xFFD45A), t), 2, -0.2f);
            }
            h.SmallParts.Glow = 0;
        },
    };

    // Small shining discs on the flanks.
    static void Stars(HorseModel h)
    {
        var color = Hex(0xFFF6C8);
        h.SmallParts.SkinAt = p => h.Body.Sample(p).skin;
        h.SmallParts.Glow = 0.9f;
        for (int i = 0; i < 46; i++)
        {
            int s = (i & 1) * 2 - 1;
            var from = V(s * 0.6f, 0.78f + 0.72f * Hash(i), -0.70f + 1.25f * Hash(i + 99));
            var (at, n) = h.Body.RayCast(from, V(-s, 0, 0));
            if (MathF.Abs(at.X) < 0.08f || (at - from).Length() > 0.58f) continue;
            float r = 0.012f + 0.022f * Hash(i + 7) * Hash(i + 8);
            var up = Vector3.Normalize(Vector3.Cross(n, V(1, 0.1f, 0)));
            h.SmallParts.Dome(at + n * 0.003f, Vector3.Cross(n, up) * r, up * r, 0.002f, [(1, color, color)], 5);
        }
        h.SmallParts.SkinAt = null;
        h.SmallParts.Glow = 0;
    }
}

sealed record StarFlowersHome() : Home(
    WoodColor: V(0.80f, 0.84f, 1.14f), Emblem: (5, 0xFFE27A, 0xFFFFFF, 0.34f), Sparks: ("Star", 0xFFE06A, 0xFFFFFF), IsLikeCoat: true,
    Garden: new(0x24386A, 0x3E5E8A, 0x101848, 0x2A3880, 0x6A78C8, StableGarden.LeafyTrees((0x6A8AD8, 0x2E3A88), (0x8A7AD0, 0x3A3080)),
        StableGarden.Flowers(0xFFF0A0), StableGarden.Night),
    Rug: new(0x2A3A8A, _ => 0.96f, Rugs.Sky),
    Friend: new("Firefly", 0x6A5AA0, 0xFFF08A, new(-0.3f, 1.6f, Swing: 5, Oscillations: 3, Hops: 1, HopHeight: 46, Shines: true),
        HasFeelers: true, Extra: Friends.Lamp),
    Lantern: Lanterns.Moon, Flowerpot: Flowerpots.MoonFlowers, Painting: (Paintings.NightSky, "Power_Starfall_Shot_1"), Chest: new(Chests.SleepingStar),
    MusicBox: new(MusicBoxes.Stars), Chime: new(Chimes.Pairs((it, at, _) => Chimes.Star(it, at, 0.105f))));
