namespace Velmora.Stage;

/// <summary>The fairy: a skirt of petals, a golden bob, four wings, and a curling tail that ends in a glowing bud.
/// She faces the viewer; her middle lies at the origin.</summary>
static class FairyBody
{
    /// <summary>Bones, named by the side of the screen.</summary>
    public const int Waist = 0, Head = 1, ArmLeft = 2, HandLeft = 3, ArmRight = 4, HandRight = 5, WingLeft = 6, WingRight = 7, Lids = 8, Mouth = 9, Tail = 10, Count = 15;

    public static readonly string[] BoneNames =
        ["Waist", "Head", "ArmLeft", "HandLeft", "ArmRight", "HandRight", "WingLeft", "WingRight", "Lids", "Mouth", "Tail1", "Tail2", "Tail3", "Tail4", "Tail5"];

    static readonly Vector3[] spine = [At(0, 0.43f, 0), At(-0.01f, 0.26f, -0.06f),
        At(0.03f, 0.10f, -0.08f), At(0.13f, 0.00f, -0.02f), At(0.24f, 0.01f, 0.06f), At(0.30f, 0.06f, 0.10f)];

    public static readonly (int parent, Vector3 position)[] RestPose =
    [
        (-1, At(0, 0.43f, 0)), (Waist, At(0, 0.57f, 0)), (Waist, At(-0.05f, 0.535f, 0)), (ArmLeft, At(-0.135f, 0.47f, 0.03f)), (Waist, At(0.05f, 0.535f, 0)),
        (ArmRight, At(0.135f, 0.47f, 0.03f)), (Waist, At(-0.02f, 0.50f, -0.06f)), (Waist, At(0.02f, 0.50f, -0.06f)),
        (Head, At(0, 0.792f, 0.125f)), (Head, At(0, 0.664f, 0.125f)),
        (Waist, spine[0]), (Tail, spine[1]), (Tail + 1, spine[2]), (Tail + 2, spine[3]), (Tail + 3, spine[4]),
    ];

    public static Vector3 TailTip => spine[^1];

    static readonly Vector3 skin = Hex(0xFFDCC0), green = Hex(0x7CC65A), pink = Hex(0xFF8FBE), hair = Hex(0xFFB04A), tip = Hex(0xFFE08A), dark = Hex(0x2A1530);

    // y counts from the curl of the tail, near toward the viewer.
    static Vector3 At(float x, float y, float near) => V(x, y - 0.45f, -near);

    static SkinWeights TailSkinAt(float t)
    {
        float f = Math.Clamp(t, 0, 0.999f) * 5;
        int i = (int)f;
        return i == 4 ? SkinWeights.On(Tail + 4) : SkinWeights.Between(Tail + i, Tail + i + 1, f - i);
    }

    public static MeshBuilder Make()
    {
        var it = BodyModel().Build(0.025f, 0.7f, 0.02f);
        it.Gloss = 0.2f;
        AddTail(it);
        it.Skin = SkinWeights.On(Waist);
        for (int i = 0; i < 11; i++)
        {
            var (sin, cos) = MathF.SinCos(i * MathF.Tau / 11);
            Vector3 waist = At(0, 0.435f, 0), away = V(sin, 0, cos);
            it.Leaf([waist + away * 0.05f, waist + away * 0.125f - V(0, 0.065f, 0), waist + away * 0.165f - V(0, 0.165f, 0)], V(cos, 0, -sin),
                t => 0.060f * MathF.Sin(MathF.PI * (0.22f + t * 0.72f)), t => Mix(Hex(0xE8609A), i % 2 == 0 ? pink : Hex(0xFFC0DA), t), 4, -0.2f);
        }
        foreach (int side in (int[])[-1, 1]) AddWings(it, side);
        it.Skin = SkinWeights.On(Head);
        foreach (int side in (int[])[-1, 1]) AddEye(it, side);
        it.Loft([At(-0.032f, 0.670f, 0.141f), At(0, 0.655f, 0.150f), At(0.032f, 0.670f, 0.141f)], _ => 0.0046f, _ => Hex(0xC04A5A), 6, 4, rootOcclusion: 1);
        AddMouth(it);
        AddHair(it);
        it.Blossom(At(0.08f, 0.895f, 0.035f), V(0.35f, 1, -0.6f), 0.095f, 6, Hex(0xE8609A), Hex(0xFFE4F0), Hex(0xFFD35A), 0.5f, 0.42f);
        it.Skin = SkinWeights.On(Tail + 4);
        it.Glow = 0.85f;
        it.Blossom(TailTip, V(0.4f, 0.6f, -0.6f), 0.06f, 5, Hex(0xFFE07A), Hex(0xFFFFE0), Vector3.One, 1.2f, 0.42f);
        it.Glow = 0;
        return it;
    }

    static SdfModel BodyModel()
    {
        var c = new SdfModel { Blend = 0.03f, Gloss = 0.12f, Color = skin, Bone = Head };
        c.Ellipsoid(At(0, 0.735f, 0), V(0.162f, 0.160f, 0.150f));
        foreach (int side in (int[])[-1, 1]) c.Ellipsoid(At(0.06f * side, 0.690f, 0.055f), V(0.082f, 0.070f, 0.080f));
        c.Blend = 0.012f;
        c.Sphere(At(0, 0.705f, 0.148f), 0.014f);
        c.Blend = 0.03f;
        c.Capsule(At(0, 0.60f, -0.01f), At(0, 0.54f, -0.01f), 0.030f, 0.034f);
        foreach (int side in (int[])[-1, 1])
        {
            c.Bone = Head;
            c.Ellipsoid(At(0.158f * side, 0.735f, -0.01f), V(0.03f, 0.045f, 0.02f));
            c.Bone = side < 0 ? ArmLeft : ArmRight;
            c.Capsule(At(0.050f * side, 0.535f, 0), At(0.135f * side, 0.47f, 0.03f), 0.026f, 0.021f);
            c.Bone = side < 0 ? HandLeft : HandRight;
            c.Capsule(At(0.135f * side, 0.47f, 0.03f), At(0.180f * side, 0.395f, 0.08f), 0.021f, 0.017f);
            c.Sphere(At(0.188f * side, 0.380f, 0.088f), 0.027f);
            c.Capsule(At(0.190f * side, 0.372f, 0.092f), At(0.204f * side, 0.345f, 0.104f), 0.011f, 0.008f);    // a finger to point with
        }
        c.Color = green;
        c.Blend = 0.02f;
        c.Bone = Waist;
        c.Capsule(At(0, 0.52f, -0.005f), At(0, 0.40f, -0.005f), 0.056f, 0.070f);
        return c.Patch(At(0.085f, 0.685f, 0.12f), V(0.034f, 0.024f, 0.05f), Hex(0xFF9AA0), 0.6f, mirror: true);
    }

    static void AddTail(MeshBuilder it)
    {
        it.Loft(spine, t => 0.062f * MathF.Pow(1 - t, 0.8f) + 0.010f, t => Mix(green, Hex(0xFFE28A), t), 18, 9, rootOcclusion: 0.8f, weightsAt: TailSkinAt);
        for (int i = 0; i < 9; i++)
        {
            float t = 0.30f + i * 0.072f;
            it.Skin = TailSkinAt(t);
            Vector3 p = CatmullRom(spine, t), d = Vector3.Normalize(V(i % 2 == 0 ? 0.9f : -0.7f, 0.35f, -0.5f));
            it.Leaf([p, p + d * 0.035f + V(0, 0.01f, 0), p + d * 0.072f],
                Vector3.Cross(d, Vector3.UnitZ), u => 0.019f * MathF.Sin(MathF.PI * (0.1f + u * 0.85f)),
                u => Mix(green, Hex(0xD8F08A), u), 2, 0.2f);
        }
    }

    static void AddWings(MeshBuilder it, int side)
    {
        it.Skin = SkinWeights.On(side < 0 ? WingLeft : WingRight);
        it.Glow = 0.40f;
        foreach (var (x, y, length, width) in ((float, float, float, float)[])[(0.9f, 0.75f, 0.50f, 0.125f), (0.95f, -0.22f, 0.34f, 0.095f)])
        {
            Vector3 d = Vector3.Normalize(V(x * side, y, 0.40f)), o = At(0.02f * side, 0.50f, -0.06f);
            it.Leaf([o, o + d * length * 0.55f + V(0, 0.03f, 0), o + d * length], Vector3.Cross(d, V(0, 0.2f, -1)),
                t => width * MathF.Pow(MathF.Sin(MathF.PI * (0.03f + t * 0.90f)), 0.8f) * (0.65f + 0.6f * t),
                t => Mix(Vector3.One, Mix(Hex(0xA8E4FF), Hex(0xFFB8E8), t), 0.25f + t * 0.75f), 8, 0.05f);
        }
        it.Glow = 0;
    }

    static void AddEye(MeshBuilder it, int side)
    {
        Vector3 n = Vector3.Normalize(V(0.42f * side, 0.02f, -1)), p = At(0.066f * side, 0.742f, 0.139f);
        Vector3 up = Vector3.Normalize(Vector3.UnitY - n * n.Y), right = Vector3.Cross(n, up), away = right * MathF.Sign(right.X * side);
        Vector3 iris = Hex(0x3FA8B8);
        it.Gloss = 0.6f;
        it.Dome(p, right * 0.036f, up * 0.049f, 0.014f, [(0.55f, dark, dark), (0.90f, iris * 0.5f, Mix(iris, Vector3.One, 0.45f)), (1, dark, dark)], 18);
        it.Glow = 1;
        it.Dome(p + n * 0.014f + up * 0.018f + V(-0.010f, 0, 0), right * 0.012f, up * 0.014f, 0.002f, [(1, Vector3.One * 0.8f, Vector3.One * 0.8f)], 8);
        (it.Glow, it.Gloss) = (0, 0.1f);
        it.Loft([p - away * 0.038f + up * 0.016f, p - away * 0.01f + up * 0.052f + n * 0.008f,
            p + away * 0.034f + up * 0.024f, p + away * 0.058f + up * 0.036f],
            t => 0.0050f * (1.2f - t * 0.7f), _ => dark, 7, 4, rootOcclusion: 1);
        it.Skin = SkinWeights.On(Lids);                                                    // lids: flat under the lashes until she closes her eyes
        it.Dome(p + n * 0.013f, right * 0.042f, up * 0.056f, 0.012f, [(0.5f, skin, skin), (1, skin, skin)], 16);
        it.Loft([p - away * 0.038f - up * 0.006f + n * 0.020f, p - away * 0.014f - up * 0.034f + n * 0.026f, p + away * 0.016f - up * 0.034f + n * 0.026f,
            p + away * 0.044f - up * 0.002f + n * 0.020f], _ => 0.0055f, _ => dark, 8, 4, rootOcclusion: 1);
        it.Skin = SkinWeights.On(Head);
        it.Loft([p - away * 0.026f + up * 0.080f, p + away * 0.004f + up * 0.089f, p + away * 0.036f + up * 0.074f],
            _ => 0.0045f, _ => hair * 0.7f, 4, 4, rootOcclusion: 1);
    }

    // Hidden behind her smile until she speaks.
    static void AddMouth(MeshBuilder it)
    {
        it.Skin = SkinWeights.On(Mouth);
        it.Dome(At(0, 0.650f, 0.151f), V(0.027f, 0, 0), V(0, 0.024f, 0), 0.004f, [(0.80f, Hex(0x5E1830), Hex(0xC04A5A)), (1, Hex(0xB03A50), Hex(0xB03A50))], 14);
        it.Skin = SkinWeights.On(Head);
    }

    static void AddHair(MeshBuilder it)
    {
        it.Gloss = 0.35f;
        Vector3 crown = At(0, 0.885f, -0.01f);
        for (int i = 0; i < 15; i++)                                                       // a bob, open in front of the face
        {
            var (sin, cos) = MathF.SinCos(1.05f + i * (MathF.Tau - 2.1f) / 14);
            var d = V(sin, 0, -cos);
            float length = 0.22f + 0.05f * Hash(i);
            it.Loft([crown, crown + d * 0.10f - V(0, 0.01f, 0), crown + d * 0.178f - V(0, 0.12f, 0),
                crown + d * 0.185f - V(0, length, 0), crown + d * 0.155f - V(0, length + 0.025f, 0)],
                t => 0.052f * MathF.Min(1, 0.5f + t * 2) * MathF.Pow(1 - t * 0.97f, 0.5f),
                t => Mix(hair, tip, t) * (1 - 0.08f * (i & 1)), 7, 6, 0.5f, V(cos, 0, sin));
        }
        for (int i = 0; i < 4; i++)
        {
            float x = -0.07f + i * 0.045f;
            it.Loft([At(0, 0.888f, 0), At(x * 0.8f, 0.885f, 0.085f), At(x * 1.5f + 0.01f, 0.835f, 0.150f), At(x * 1.9f + 0.015f, 0.790f, 0.155f)],
                t => 0.036f * (1 - t * 0.9f), t => Mix(hair, tip, t) * (1 - 0.07f * (i & 1)), 5, 6, 0.5f, V(1, 0, 0));
        }
    }
}
