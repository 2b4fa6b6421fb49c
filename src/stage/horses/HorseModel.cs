namespace Velmora.Stage;

/// <summary>Level of detail, by viewing distance. CellSize: of the grid that meshes the body. Segments, Sides: of a lock of hair.</summary>
public sealed record Detail(string Name, float CellSize, int EyeSides, int Segments, int Sides, float LockDensity)
{
    public static readonly Detail Ride = new("Ride", 0.073f, 12, 6, 4, 1.1f),
        Menu = new("Menu", 0.053f, 18, 7, 4, 1.35f), Stable = new("Stable", 0.046f, 22, 8, 5, 1.5f);

    public bool IsNear => this != Ride;
}

/// <summary>Procedural model of one horse: about forty blended SDF primitives for the body, small crisp meshes for ears, hooves, eyes and hair.
/// Everything is built on the common body and deformed to the horse's stature at the end.</summary>
sealed partial class HorseModel
{
    public readonly Breed Breed;
    public readonly Detail Detail;
    public readonly SdfModel Body = new() { Gloss = 0.14f };

    /// <summary>The body with face and ornaments, and the hair in three pieces. Empty until Make has run.</summary>
    public MeshBuilder BodyMesh { get; private set; } = new();
    public readonly MeshBuilder Mane = new() { Gloss = 0.35f }, Tail = new() { Gloss = 0.35f }, Forelock = new() { Gloss = 0.35f };

    /// <summary>Eyes, ears, hooves, ornaments: what is too fine for the grid of the body. Make merges them into BodyMesh.</summary>
    public readonly MeshBuilder SmallParts = new();

    readonly Vector3 snout;
    bool isMade;

    public HorseModel(Breed breed, Detail detail)
    {
        Breed = breed;
        Detail = detail;
        snout = V(0, -0.078f - breed.Face.MuzzleDrop, 0.20f + 0.235f * breed.Face.MuzzleLength);
        SculptTrunk();
        SculptHead();
        SculptLegs();
        PaintCoat();
        for (int i = 0; i < 2; i++) Eyes[i] = PlaceEye(i * 2 - 1);
        mouthLine = PlaceMouthLine();
    }

    /// <summary>Builds the meshes. Before that only the volumes exist, which is enough to fit a skeleton.</summary>
    public HorseModel Make()
    {
        if (isMade) return this;
        isMade = true;
        Body.CellScale = static (axis, x) => axis switch
        {
            1 => x < 0.95f ? 1.1f : x > 1.68f ? 0.72f : 1.05f,
            2 => x > 0.84f ? 0.74f : 1,
            _ => MathF.Abs(x) < 0.2f ? 0.92f : 1,
        };
        BodyMesh = Body.Build(Detail.CellSize, 1.15f, 0.055f);
        Mane.Glow = Tail.Glow = Forelock.Glow = Breed.HairGlow;
        MakeEyes();
        MakeMuzzle();
        MakeEars();
        MakeHooves();
        MakeMane();
        MakeForelock();
        MakeTail();
        MakeMark();
        Breed.Extra?.Invoke(this);
        BodyMesh.Merge(SmallParts);
        foreach (var part in new[] { BodyMesh, Mane, Tail, Forelock }) Deform(part);
        // fixed texture coordinates, so that dirt sticks to the hair while it swings
        foreach (var hair in new[] { Mane, Tail, Forelock })
            hair.ForEach((ref Vertex vertex) => vertex.Uv = new(vertex.Position.X * 0.9f + vertex.Position.Z * 0.8f, vertex.Position.Y * 0.6f));
        return this;
    }

    public int TriangleCount => BodyMesh.TriangleCount + Mane.TriangleCount + Tail.TriangleCount + Forelock.TriangleCount;

    /// <summary>A point on the head, relative to its position and scaled by its size.</summary>
    public Vector3 HeadPoint(float x, float y, float z) => BaseSkeleton.HeadPosition + V(x, y, z) * Breed.HeadSize;

    /// <summary>Deforms a finished mesh and its normals to the horse's stature.</summary>
    public MeshBuilder Deform(MeshBuilder mesh)
    {
        const float step = 0.004f;
        var stature = Breed.Stature;
        return mesh.ForEach((ref Vertex vertex) =>
        {
            var u = Vector3.Normalize(Vector3.Cross(vertex.Normal, MathF.Abs(vertex.Normal.Y) < 0.8f ? Vector3.UnitY : Vector3.UnitX));
            var position = stature.Deform(vertex.Position);
            Vector3 du = stature.Deform(vertex.Position + u * step) - position,
                dv = stature.Deform(vertex.Position + Vector3.Cross(vertex.Normal, u) * step) - position;
            vertex.Normal = Vector3.Normalize(Vector3.Cross(du, dv));
            vertex.Position = position;
        });
    }

    void SculptTrunk()
    {
        var (b, body) = (Breed, Body);
        var stature = b.Stature;
        float chest = b.Bulk * stature.Chest, belly = b.Bulk * stature.Belly, croup = b.Bulk * stature.Croup, throat = b.Bulk * stature.Throat;
        body.Color = b.CoatColor;
        body.Blend = 0.13f;
        body.Bone = Bone.Chest;
        body.Ellipsoid(V(0, 1.17f, 0.36f), V(0.265f, 0.30f, 0.29f) * chest);
        body.Bone = Bone.Belly;
        body.Ellipsoid(V(0, 1.19f - 0.03f * belly, -0.02f), V(0.275f * belly, 0.285f * belly, 0.42f));
        body.Bone = Bone.Pelvis;
        body.Ellipsoid(V(0, 1.22f, -0.40f), V(0.275f * croup, 0.295f * croup, 0.31f));
        body.Bone = Bone.Neck;
        body.Capsule(V(0, 1.27f, 0.39f), V(0, 1.62f, 0.62f), 0.235f * chest, 0.160f * throat);
        body.Bone = Bone.Neck1;
        body.Capsule(V(0, 1.62f, 0.625f), V(0, 1.92f, 0.775f), 0.158f * throat, 0.130f * MathF.Sqrt(throat));

        // roots of mane and tail in the hair's color, so that no skin shows between the locks
        body.Color = b.HairColor;
        body.Blend = 0.05f;
        for (int i = 0; i < 4; i++)
        {
            body.Bone = i < 2 ? Bone.Neck : Bone.Neck1;
            body.Capsule(CatmullRom(BaseSkeleton.NeckCrest, i / 4f) - V(0, 0.03f, 0),
                CatmullRom(BaseSkeleton.NeckCrest, (i + 1) / 4f) - V(0, 0.03f, 0), 0.050f, 0.052f);
        }
        body.Bone = Bone.Pelvis;
        body.Capsule(V(0, 1.35f, -0.60f), V(0, 1.425f + 0.10f * b.TailCarriage, -0.84f), 0.085f, 0.082f);
        body.Color = b.CoatColor;
    }

    void SculptHead()
    {
        var (b, body, f) = (Breed, Body, Breed.Face);
        float size = b.HeadSize;
        body.Bone = Bone.Head;
        body.Blend = 0.09f;
        body.Ellipsoid(HeadPoint(0, 0.10f, 0.09f), V(0.185f * f.Skull, 0.195f * f.Skull, 0.205f) * size);
        body.Capsule(HeadPoint(0, 0.045f, 0.19f), HeadPoint(0, snout.Y + 0.004f, snout.Z - 0.035f), 0.128f * size, 0.088f * size * (f.MuzzleWidth + 1) / 2);
        for (int s = -1; s <= 1; s += 2) body.Ellipsoid(HeadPoint(0.07f * s, -0.03f, 0.11f), V(0.115f, 0.135f, 0.14f) * f.Cheek * size);
        if (f.Nose > 0) body.Ellipsoid(HeadPoint(0, (snout.Y + 0.16f) / 2 + 0.035f * f.Nose, (snout.Z + 0.21f) / 2), V(0.075f, 0.07f, 0.13f) * size);
        body.Blend = 0.05f;
        body.Ellipsoid(HeadPoint(0, snout.Y, snout.Z), V(0.104f * f.MuzzleWidth, 0.084f * f.MuzzleHeight, 0.082f) * size);
        for (int s = -1; s <= 1; s += 2)
            body.Ellipsoid(HeadPoint(0.052f * f.MuzzleWidth * s, snout.Y + 0.030f * f.MuzzleHeight, snout.Z + 0.028f), V(0.044f, 0.040f, 0.042f) * f.Nostril * size);
        if (f.Nose < 0)
        {
            body.Subtracts = true;
            body.Blend = 0.10f;
            body.Ellipsoid(HeadPoint(0, (snout.Y + 0.30f) / 2 + 0.115f, (snout.Z + 0.22f) / 2 + 0.045f), V(0.12f, 0.075f, 0.09f) * (0.8f - f.Nose * 0.5f) * size);
            body.Subtracts = false;
        }
        body.Blend = 0.05f;
        for (int s = -1; s <= 1; s += 2)
            body.Ellipsoid(HeadPoint(0.135f * s, 0.180f, 0.17f), V(0.055f, 0.042f, 0.075f) * size * (1 + 0.25f * MathF.Max(0, f.Stern)));  // brows
    }

    void SculptLegs()
    {
        var (b, body) = (Breed, Body);
        float chest = b.Bulk * b.Stature.Chest, croup = b.Bulk * b.Stature.Croup, limb = b.Bulk * b.Stature.LegGirth;
        for (int i = 0; i < 2; i++)
        {
            int s = i * 2 - 1, fore = Bone.ForeL + i * 3, hind = Bone.HindL + i * 3;
            body.Bone = Bone.Chest;
            body.Blend = 0.10f;
            body.Ellipsoid(V(0.165f * s, 1.10f, 0.38f), V(0.13f, 0.21f, 0.17f) * chest);
            body.Bone = fore;
            body.Capsule(V(0.17f * s, 1.02f, 0.39f), V(0.17f * s, 0.58f, 0.42f), 0.135f * limb, 0.088f * limb);
            body.Bone = fore + 1;
            body.Blend = 0.05f;
            body.Capsule(V(0.17f * s, 0.56f, 0.425f), V(0.17f * s, 0.23f, 0.40f), 0.086f * limb, 0.066f * limb);
            body.Bone = fore + 2;
            body.Capsule(V(0.17f * s, 0.21f, 0.40f), V(0.17f * s, 0.11f, 0.43f), 0.076f * limb, 0.085f * limb);

            body.Bone = hind;
            body.Blend = 0.11f;
            body.Ellipsoid(V(0.16f * s, 1.12f, -0.42f), V(0.15f, 0.25f, 0.23f) * croup);
            body.Blend = 0.08f;
            body.Capsule(V(0.17f * s, 0.98f, -0.38f), V(0.17f * s, 0.62f, -0.56f), 0.165f * (limb + croup) / 2, 0.085f * limb);
            body.Bone = hind + 1;
            body.Blend = 0.05f;
            body.Capsule(V(0.17f * s, 0.60f, -0.575f), V(0.17f * s, 0.23f, -0.50f), 0.082f * limb, 0.064f * limb);
            body.Bone = hind + 2;
            body.Capsule(V(0.17f * s, 0.21f, -0.50f), V(0.17f * s, 0.11f, -0.47f), 0.076f * limb, 0.085f * limb);
        }
    }

    // Pale muzzle, belly and socks, a blush on the cheeks, a blaze; then the breed's own pattern.
    void PaintCoat()
    {
        var (b, body, f) = (Breed, Body, Breed.Face);
        PaintMuzzle(body);
        // the roof of the mouth
        body.Patch(HeadPoint(0, snout.Y - 0.075f * f.MuzzleHeight, snout.Z - 0.05f), V(0.045f * f.MuzzleWidth, 0.030f, 0.055f) * b.HeadSize, Hex(0x8E3450), 0.3f);
        body.Patch(V(0, 0.93f, 0.05f), V(0.20f, 0.16f, 0.55f), Mix(b.CoatColor, b.PaleColor, 0.6f), 0.5f);
        body.Paint((p, old) => p.Y is > 0.11f and < 0.9f
            ? Mix(old, b.PaleColor, 1 - SmoothStep(b.Sock - 0.05f, b.Sock + 0.05f, p.Y + 0.03f * MathF.Sin(p.X * 60 + p.Z * 45)))
            : old);
        body.Paint((p, old) => p.Y > 1.3f ? old * (1 + 0.06f * SmoothStep(1.3f, 1.6f, p.Y)) : old);
        var blush = Mix(b.CoatColor, Hex(0xFF7A8A), 0.16f + 0.34f * (b.CoatColor.X + b.CoatColor.Y + b.CoatColor.Z) / 3);
        body.Patch(HeadPoint(0.115f * f.Cheek, -0.02f, 0.215f), V(0.055f, 0.042f, 0.06f) * b.HeadSize, blush, 0.7f, mirror: true);
        if (b.HasBlaze) body.Patch(HeadPoint(0, 0.06f, 0.32f), V(0.042f, 0.30f, 0.20f) * b.HeadSize, b.PaleColor, 0.22f);
        body.Color = b.CoatColor;
        b.CoatPattern?.Invoke(body);
    }

    void PaintMuzzle(SdfModel model) =>
        model.Patch(HeadPoint(0, snout.Y - 0.03f, snout.Z), V(0.15f * Breed.Face.MuzzleWidth, 0.115f * Breed.Face.MuzzleHeight, 0.14f) * Breed.HeadSize,
            Breed.PaleColor, 0.45f);
}
