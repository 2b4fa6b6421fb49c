namespace Velmora.Stage;

/// <summary>How near a horse is looked at. Cell is the clay's grid.</summary>
public sealed record Detail(string Name, float Cell, int EyeSides, int Segments, int Sides, float Locks)
{
    public static readonly Detail Ride = new("Ride", 0.073f, 12, 6, 4, 1.1f),
        Menu = new("Menu", 0.053f, 18, 7, 4, 1.35f), Stable = new("Stable", 0.046f, 22, 8, 5, 1.5f);

    public bool IsNear => this != Ride;
}

/// <summary>One horse, sculpted: about forty melting lumps for the body, crisp small forms for ears, hooves, eyes and hair.
/// Everything is made on the common body and bent to the horse's own stature at the end.</summary>
sealed partial class HorseModel
{
    public readonly Breed Breed;
    public readonly Detail Detail;
    public readonly Clay Body = new() { Gloss = 0.14f };

    /// <summary>Skin with face and ornaments, and the hair in three pieces. There once Make has run.</summary>
    public Shape Skin { get; private set; } = new();
    public readonly Shape Mane = new() { Gloss = 0.35f }, Tail = new() { Gloss = 0.35f }, Tuft = new() { Gloss = 0.35f };

    /// <summary>Small crisp things on the skin are added here.</summary>
    public readonly Shape Face = new();

    readonly Vector3 snout;
    bool isMade;

    public HorseModel(Breed breed, Detail detail)
    {
        Breed = breed;
        Detail = detail;
        snout = V(0, -0.078f - breed.Face.Drop, 0.20f + 0.235f * breed.Face.Long);
        SculptTrunk();
        SculptHead();
        SculptLegs();
        PaintCoat();
        for (int i = 0; i < 2; i++) Eyes[i] = PlaceEye(i * 2 - 1);
        lip = PlaceLip();
    }

    /// <summary>Lays the surfaces; until then only the forms stand, which is enough to hang a skeleton into them.</summary>
    public HorseModel Make()
    {
        if (isMade) return this;
        isMade = true;
        Body.Fine = static (axis, x) => axis switch
        {
            1 => x < 0.95f ? 1.1f : x > 1.68f ? 0.72f : 1.05f,
            2 => x > 0.84f ? 0.74f : 1,
            _ => MathF.Abs(x) < 0.2f ? 0.92f : 1,
        };
        Skin = Body.Build(Detail.Cell, 1.15f, 0.055f);
        Mane.Glow = Tail.Glow = Tuft.Glow = Breed.Shine;
        MakeEyes();
        MakeMuzzle();
        MakeEars();
        MakeHooves();
        MakeMane();
        MakeForelock();
        MakeTail();
        MakeMark();
        Breed.Extra?.Invoke(this);
        Skin.Join(Face);
        foreach (var part in new[] { Skin, Mane, Tail, Tuft }) Fit(part);
        // dirt must stick to the hair while it swings
        foreach (var hair in new[] { Mane, Tail, Tuft }) hair.Each((ref Corner c) => c.Uv = new(c.Place.X * 0.9f + c.Place.Z * 0.8f, c.Place.Y * 0.6f));
        return this;
    }

    public int TriangleCount => Skin.TriangleCount + Mane.TriangleCount + Tail.TriangleCount + Tuft.TriangleCount;

    /// <summary>A place on the head, in the head's own size.</summary>
    public Vector3 OnHead(float x, float y, float z) => CommonBody.Head + V(x, y, z) * Breed.Head;

    /// <summary>Bends a finished shape to the horse's stature, with its normals.</summary>
    public Shape Fit(Shape shape)
    {
        const float step = 0.004f;
        var stature = Breed.Stature;
        return shape.Each((ref Corner c) =>
        {
            var u = Vector3.Normalize(Vector3.Cross(c.Normal, MathF.Abs(c.Normal.Y) < 0.8f ? Vector3.UnitY : Vector3.UnitX));
            var place = stature.Fit(c.Place);
            Vector3 du = stature.Fit(c.Place + u * step) - place, dv = stature.Fit(c.Place + Vector3.Cross(c.Normal, u) * step) - place;
            c.Normal = Vector3.Normalize(Vector3.Cross(du, dv));
            c.Place = place;
        });
    }

    void SculptTrunk()
    {
        var (b, c) = (Breed, Body);
        var s = b.Stature;
        float chest = b.Bulk * s.Chest, belly = b.Bulk * s.Belly, croup = b.Bulk * s.Croup, throat = b.Bulk * s.Throat;
        c.Ink = b.Coat;
        c.Blend = 0.13f;
        c.Bone = Bone.Chest;
        c.Egg(V(0, 1.17f, 0.36f), V(0.265f, 0.30f, 0.29f) * chest);
        c.Bone = Bone.Belly;
        c.Egg(V(0, 1.19f - 0.03f * belly, -0.02f), V(0.275f * belly, 0.285f * belly, 0.42f));
        c.Bone = Bone.Pelvis;
        c.Egg(V(0, 1.22f, -0.40f), V(0.275f * croup, 0.295f * croup, 0.31f));
        c.Bone = Bone.Neck;
        c.Limb(V(0, 1.27f, 0.39f), V(0, 1.62f, 0.62f), 0.235f * chest, 0.160f * throat);
        c.Bone = Bone.Neck1;
        c.Limb(V(0, 1.62f, 0.625f), V(0, 1.92f, 0.775f), 0.158f * throat, 0.130f * MathF.Sqrt(throat));

        // roots of mane and tail, in the hair's colour, so that no skin shows between the locks
        c.Ink = b.Hair;
        c.Blend = 0.05f;
        for (int i = 0; i < 4; i++)
        {
            c.Bone = i < 2 ? Bone.Neck : Bone.Neck1;
            c.Limb(Bend(CommonBody.Crest, i / 4f) - V(0, 0.03f, 0), Bend(CommonBody.Crest, (i + 1) / 4f) - V(0, 0.03f, 0), 0.050f, 0.052f);
        }
        c.Bone = Bone.Pelvis;
        c.Limb(V(0, 1.35f, -0.60f), V(0, 1.425f + 0.10f * b.Carry, -0.84f), 0.085f, 0.082f);
        c.Ink = b.Coat;
    }

    void SculptHead()
    {
        var (b, c, f) = (Breed, Body, Breed.Face);
        float size = b.Head;
        c.Bone = Bone.Head;
        c.Blend = 0.09f;
        c.Egg(OnHead(0, 0.10f, 0.09f), V(0.185f * f.Skull, 0.195f * f.Skull, 0.205f) * size);
        c.Limb(OnHead(0, 0.045f, 0.19f), OnHead(0, snout.Y + 0.004f, snout.Z - 0.035f), 0.128f * size, 0.088f * size * (f.Wide + 1) / 2);
        for (int s = -1; s <= 1; s += 2) c.Egg(OnHead(0.07f * s, -0.03f, 0.11f), V(0.115f, 0.135f, 0.14f) * f.Cheek * size);
        if (f.Nose > 0) c.Egg(OnHead(0, (snout.Y + 0.16f) / 2 + 0.035f * f.Nose, (snout.Z + 0.21f) / 2), V(0.075f, 0.07f, 0.13f) * size);
        c.Blend = 0.05f;
        c.Egg(OnHead(0, snout.Y, snout.Z), V(0.104f * f.Wide, 0.084f * f.Deep, 0.082f) * size);
        for (int s = -1; s <= 1; s += 2)
            c.Egg(OnHead(0.052f * f.Wide * s, snout.Y + 0.030f * f.Deep, snout.Z + 0.028f), V(0.044f, 0.040f, 0.042f) * f.Nostril * size);
        if (f.Nose < 0)
        {
            c.Cut = true;
            c.Blend = 0.10f;
            c.Egg(OnHead(0, (snout.Y + 0.30f) / 2 + 0.115f, (snout.Z + 0.22f) / 2 + 0.045f), V(0.12f, 0.075f, 0.09f) * (0.8f - f.Nose * 0.5f) * size);
            c.Cut = false;
        }
        c.Blend = 0.05f;
        for (int s = -1; s <= 1; s += 2)
            c.Egg(OnHead(0.135f * s, 0.180f, 0.17f), V(0.055f, 0.042f, 0.075f) * size * (1 + 0.25f * MathF.Max(0, f.Stern)));      // brows
    }

    void SculptLegs()
    {
        var (b, c) = (Breed, Body);
        float chest = b.Bulk * b.Stature.Chest, croup = b.Bulk * b.Stature.Croup, limb = b.Bulk * b.Stature.Limb;
        for (int i = 0; i < 2; i++)
        {
            int s = i * 2 - 1, fore = Bone.ForeL + i * 3, hind = Bone.HindL + i * 3;
            c.Bone = Bone.Chest;
            c.Blend = 0.10f;
            c.Egg(V(0.165f * s, 1.10f, 0.38f), V(0.13f, 0.21f, 0.17f) * chest);
            c.Bone = fore;
            c.Limb(V(0.17f * s, 1.02f, 0.39f), V(0.17f * s, 0.58f, 0.42f), 0.135f * limb, 0.088f * limb);
            c.Bone = fore + 1;
            c.Blend = 0.05f;
            c.Limb(V(0.17f * s, 0.56f, 0.425f), V(0.17f * s, 0.23f, 0.40f), 0.086f * limb, 0.066f * limb);
            c.Bone = fore + 2;
            c.Limb(V(0.17f * s, 0.21f, 0.40f), V(0.17f * s, 0.11f, 0.43f), 0.076f * limb, 0.085f * limb);

            c.Bone = hind;
            c.Blend = 0.11f;
            c.Egg(V(0.16f * s, 1.12f, -0.42f), V(0.15f, 0.25f, 0.23f) * croup);
            c.Blend = 0.08f;
            c.Limb(V(0.17f * s, 0.98f, -0.38f), V(0.17f * s, 0.62f, -0.56f), 0.165f * (limb + croup) / 2, 0.085f * limb);
            c.Bone = hind + 1;
            c.Blend = 0.05f;
            c.Limb(V(0.17f * s, 0.60f, -0.575f), V(0.17f * s, 0.23f, -0.50f), 0.082f * limb, 0.064f * limb);
            c.Bone = hind + 2;
            c.Limb(V(0.17f * s, 0.21f, -0.50f), V(0.17f * s, 0.11f, -0.47f), 0.076f * limb, 0.085f * limb);
        }
    }

    // Pale muzzle, belly and socks, a blush on the cheeks, a blaze; then what the horse brings itself.
    void PaintCoat()
    {
        var (b, c, f) = (Breed, Body, Breed.Face);
        PaintMuzzle(c);
        // the roof of the mouth
        c.Patch(OnHead(0, snout.Y - 0.075f * f.Deep, snout.Z - 0.05f), V(0.045f * f.Wide, 0.030f, 0.055f) * b.Head, Hex(0x8E3450), 0.3f);
        c.Patch(V(0, 0.93f, 0.05f), V(0.20f, 0.16f, 0.55f), Mix(b.Coat, b.Pale, 0.6f), 0.5f);
        c.Paint((p, old) => p.Y is > 0.11f and < 0.9f
            ? Mix(old, b.Pale, 1 - Smooth(b.Sock - 0.05f, b.Sock + 0.05f, p.Y + 0.03f * MathF.Sin(p.X * 60 + p.Z * 45)))
            : old);
        c.Paint((p, old) => p.Y > 1.3f ? old * (1 + 0.06f * Smooth(1.3f, 1.6f, p.Y)) : old);
        var blush = Mix(b.Coat, Hex(0xFF7A8A), 0.16f + 0.34f * (b.Coat.X + b.Coat.Y + b.Coat.Z) / 3);
        c.Patch(OnHead(0.115f * f.Cheek, -0.02f, 0.215f), V(0.055f, 0.042f, 0.06f) * b.Head, blush, 0.7f, mirror: true);
        if (b.Blaze) c.Patch(OnHead(0, 0.06f, 0.32f), V(0.042f, 0.30f, 0.20f) * b.Head, b.Pale, 0.22f);
        c.Ink = b.Coat;
        b.Coating?.Invoke(c);
    }

    void PaintMuzzle(Clay clay) =>
        clay.Patch(OnHead(0, snout.Y - 0.03f, snout.Z), V(0.15f * Breed.Face.Wide, 0.115f * Breed.Face.Deep, 0.14f) * Breed.Head, Breed.Pale, 0.45f);
}
