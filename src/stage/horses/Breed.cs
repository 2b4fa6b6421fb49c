namespace Velmora.Stage;

/// <summary>Proportions of the head; 1 = a plain pony.</summary>
public sealed record Features
{
    public float MuzzleLength = 1, MuzzleWidth = 1, MuzzleHeight = 1, MuzzleDrop;

    /// <summary>Nose: bridge bulging (+) or hollow (-). Cheek, Skull: fullness.</summary>
    public float Nose, Cheek = 1, Skull = 1;

    /// <summary>EyeHeight: relative to the width. EyeSlant: outer corner up (+) or down (-).</summary>
    public float EyeSize = 1, EyeHeight = 1, EyeSlant;

    /// <summary>These three set the expression. LidDroop: how far the upper lid hangs. Stern: its inner end low (+) or high (-, worried). Cheer: how
    /// far a smile pushes the lower lid up.</summary>
    public float LidDroop = 0.25f, Stern, Cheer = 0.2f;

    /// <summary>Thickness of the eyebrows; 0 = none.</summary>
    public float Brow = 0.5f;
    public int Lashes = 1;

    /// <summary>EarSplay: turned to the side. EarTipCurl: tips curled in (+) or out (-).</summary>
    public float EarLength = 1, EarWidth = 1, EarSplay, EarTipCurl;

    /// <summary>MouthCurve: corners up (+) or down (-).</summary>
    public float MouthCurve = 1, Nostril = 1, Chin = 1;
}

/// <summary>Proportions and posture of the body.</summary>
public sealed record Stature
{
    /// <summary>Size scales the whole horse.</summary>
    public float LegLength = 1, NeckLength = 1, BodyLength = 1, Size = 1;

    /// <summary>NeckArch: carried upright (+) or low (-). HeadTuck: nose tucked in (+) or lifted (-).</summary>
    public float NeckArch, HeadTuck;

    /// <summary>Girths.</summary>
    public float Chest = 1, Belly = 1, Croup = 1, LegGirth = 1, Throat = 1;

    /// <summary>Maps a point of the common body to this stature. Bones, hair, armor and wings are mapped the same way.</summary>
    public Vector3 Deform(Vector3 p)
    {
        Vector3 root = V(0, 1.30f, 0.40f), neck = BaseSkeleton.HeadPosition - root;
        float t = Vector3.Dot(p - root, neck) / neck.LengthSquared();
        if (t > 0)
        {
            float neckWeight = MathF.Min(1, t / 0.86f), headWeight = SmoothStep(0.52f, 0.90f, t);
            var extension = neck * (NeckLength - 1);
            p = root + Vector3.Transform(p - root + extension * neckWeight, PitchUp(NeckArch * neckWeight));
            if (headWeight > 0)
            {
                var head = root + Vector3.Transform(neck + extension, PitchUp(NeckArch));
                p = head + Vector3.Transform(p - head, PitchUp(-(HeadTuck + NeckArch) * headWeight));
            }
        }
        return V(p.X, p.Y + (LegLength - 1) * Math.Clamp(p.Y - 0.2f, 0, 0.8f), p.Z + (BodyLength - 1) * Math.Clamp(p.Z, -0.42f, 0.36f)) * Size;
    }

    static Quaternion PitchUp(float angle) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, -angle);
}

/// <summary>What sets one horse apart: colors, a few numbers, and one feature that shapes its silhouette.</summary>
sealed record Breed(string Id, string Asset, int CoatRgb, int PaleRgb, int HairRgb, int HairTipRgb, int HoofRgb, int IrisRgb, int MarkRgb)
{
    /// <summary>Hair has a color at the root and one at the tip; MarkColor is that of the mark on the brow.</summary>
    public Vector3 CoatColor => Hex(CoatRgb);
    public Vector3 PaleColor => Hex(PaleRgb);
    public Vector3 HairColor => Hex(HairRgb);
    public Vector3 HairTipColor => Hex(HairTipRgb);
    public Vector3 HoofColor => Hex(HoofRgb);
    public Vector3 IrisColor => Hex(IrisRgb);
    public Vector3 MarkColor => Hex(MarkRgb);

    /// <summary>Outer color of the horse's flowers: that of the mark, slightly deeper. The coat's color would make some of them brown.</summary>
    public Vector3 BlossomColor => V(MathF.Pow(MarkColor.X, 1.25f), MathF.Pow(MarkColor.Y, 1.25f), MathF.Pow(MarkColor.Z, 1.25f));

    /// <summary>Names of the mesh nodes. Dirt, brushing and the hair settings look them up, so their odd spellings must stay.</summary>
    public string BodyName { get; init; } = Asset;
    public string ManeName { get; init; } = Asset + "_Hair";
    public string TailName { get; init; } = Asset + "_Tail";

    /// <summary>Null: the forelock is part of the mane.</summary>
    public string? ForelockName { get; init; }

    /// <summary>Creates its `Home`. A delegate, so that a new rug does not invalidate the horse's cached assets.</summary>
    public required Func<Home> Home { get; init; }

    /// <summary>Its power-up in a ride.</summary>
    public string Power { get; init; } = "SHIELD";

    public float Bulk = 1, HeadSize = 1.12f;

    /// <summary>Spikiness: stands up like flames. Curl: ringlets. ManeParting: share on the right side.</summary>
    public float HairLength = 1, LockWidth = 1, Spikiness, Curl, Wave = 0.05f, ManeParting = 0.5f, HairGlow;
    public int LockCount = 10;

    /// <summary>Feather: long hair at the feet. Sock: height of the pale socks.</summary>
    public float TailCarriage, Feather = 0.5f, Sock = 0.5f;
    public bool HasBlaze;

    /// <summary>Position of the armor's crest on the head (up, forward): clear of the hair, so that it shows from behind.</summary>
    public Vector2 ArmourCrest = new(0.41f, -0.07f);

    public Features Face = new();
    public Stature Stature = new();

    /// <summary>Paints spots or dark legs.</summary>
    public Action<SdfModel>? CoatPattern;

    /// <summary>Adds the feature that shapes the silhouette: flowers, antlers, a crest.</summary>
    public Action<HorseModel>? Extra;
}
