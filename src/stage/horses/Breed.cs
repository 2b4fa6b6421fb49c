namespace Velmora.Stage;

/// <summary>The head's own proportions; 1 = a plain pony.</summary>
public sealed record Features
{
    /// <summary>The muzzle's length, width, height, and how far it hangs.</summary>
    public float Long = 1, Wide = 1, Deep = 1, Drop;

    /// <summary>The bridge of the nose: bulging (+) or hollow (-). Fullness of cheeks and skull.</summary>
    public float Nose, Cheek = 1, Skull = 1;

    /// <summary>The eyes' size, height against width, and outer corner up (+) or down (-).</summary>
    public float Eye = 1, Tall = 1, Slant;

    /// <summary>Expression lies in these three. Lid: how far the upper lid hangs. Stern: its inner end low (+) or high (-, worried). Cheer: a smile
    /// pushes the lower lid up.</summary>
    public float Lid = 0.25f, Stern, Cheer = 0.2f;

    /// <summary>The eyebrows' strength, the number of lashes.</summary>
    public float Brow = 0.5f;
    public int Lashes = 1;

    /// <summary>Ears: length, width, turned to the side, tips curled in (+) or out (-).</summary>
    public float Ear = 1, EarWide = 1, EarOut, EarTip;

    /// <summary>The mouth's corners up (+) or down (-), nostrils, chin.</summary>
    public float Lip = 1, Nostril = 1, Chin = 1;
}

/// <summary>The body's own proportions and bearing.</summary>
public sealed record Stature
{
    /// <summary>Lengths, and the size of it all.</summary>
    public float Legs = 1, Neck = 1, Long = 1, Size = 1;

    /// <summary>Neck carried upright (+) or low (-), nose tucked in (+) or lifted (-).</summary>
    public float Arch, Nod;

    /// <summary>Girths.</summary>
    public float Chest = 1, Belly = 1, Croup = 1, Limb = 1, Throat = 1;

    /// <summary>All horses are modelled on one body; this bends a place of that body to this stature. Bones, hair, armour and wings go the same way.</summary>
    public Vector3 Fit(Vector3 p)
    {
        Vector3 root = V(0, 1.30f, 0.40f), neck = CommonBody.Head - root;
        float t = Vector3.Dot(p - root, neck) / neck.LengthSquared();
        if (t > 0)
        {
            float along = MathF.Min(1, t / 0.86f), nod = Smooth(0.52f, 0.90f, t);
            var grown = neck * (Neck - 1);
            p = root + Vector3.Transform(p - root + grown * along, Lift(Arch * along));
            if (nod > 0)
            {
                var head = root + Vector3.Transform(neck + grown, Lift(Arch));
                p = head + Vector3.Transform(p - head, Lift(-(Nod + Arch) * nod));
            }
        }
        return V(p.X, p.Y + (Legs - 1) * Math.Clamp(p.Y - 0.2f, 0, 0.8f), p.Z + (Long - 1) * Math.Clamp(p.Z, -0.42f, 0.36f)) * Size;
    }

    static Quaternion Lift(float angle) => Quaternion.CreateFromAxisAngle(Vector3.UnitX, -angle);
}

/// <summary>What makes one horse differ from the next: colours, a few numbers, one thing that shapes its outline.</summary>
sealed record Breed(string Id, string Asset, int CoatInk, int PaleInk, int HairInk, int TipInk, int HoofInk, int IrisInk, int MarkInk)
{
    /// <summary>Hair is given at the root and at the tip; the mark is the one on the brow.</summary>
    public Vector3 Coat => Hex(CoatInk);
    public Vector3 Pale => Hex(PaleInk);
    public Vector3 Hair => Hex(HairInk);
    public Vector3 Tip => Hex(TipInk);
    public Vector3 Hoof => Hex(HoofInk);
    public Vector3 Iris => Hex(IrisInk);
    public Vector3 Mark => Hex(MarkInk);

    /// <summary>Its flowers, at their outside: the mark, a little deeper. The coat would make some of them brown.</summary>
    public Vector3 Blossom => V(MathF.Pow(Mark.X, 1.25f), MathF.Pow(Mark.Y, 1.25f), MathF.Pow(Mark.Z, 1.25f));

    /// <summary>Names of the mesh objects. They are looked for by the dirt, by brushing and by the hair's settings, so their odd spellings stay.</summary>
    public string Body { get; init; } = Asset;
    public string ManeName { get; init; } = Asset + "_Hair";
    public string TailName { get; init; } = Asset + "_Tail";

    /// <summary>A forelock of its own, or part of the mane.</summary>
    public string? TuftName { get; init; }

    /// <summary>Its `Home`: only the class, so that a new rug repaints no horse.</summary>
    public required Func<Home> Home { get; init; }

    /// <summary>What it can do in a ride.</summary>
    public string Power { get; init; } = "SHIELD";

    public float Bulk = 1, Head = 1.12f;

    /// <summary>Hair: length, width of a lock, standing up like flames, ringlets, waves, share on the left side, shining by itself, locks.</summary>
    public float Length = 1, Width = 1, Rise, Curl, Wave = 0.05f, Part = 0.5f, Shine;
    public int Locks = 10;

    /// <summary>How high the tail is carried, long hair at the feet, height of the socks.</summary>
    public float Carry, Feather = 0.5f, Sock = 0.5f;
    public bool Blaze;

    /// <summary>Where its armour's sign stands on the head, up and ahead: free of hair, to be seen from behind.</summary>
    public Vector2 Crest = new(0.41f, -0.07f);

    public Features Face = new();
    public Stature Stature = new();

    /// <summary>Spots, dipped legs.</summary>
    public Action<Clay>? Coating;

    /// <summary>The one thing that shapes the outline: flowers, antlers, a crest.</summary>
    public Action<HorseModel>? Extra;
}
