namespace Engine;

/// <summary>Where a camera looks from, as numbers that the drawing needs.</summary>
sealed class View
{
    internal Matrix4x4 ToClip;
    internal Vector3 Eye, Right, Up, Ahead;
    internal bool IsFlat;
    internal float Wide, High;                       // half the picture, one unit ahead
    internal int Width, Height;                      // in pixels
    readonly Vector4[] planes = new Vector4[6];

    internal void Look(Vector3 eye, Quaternion turn, bool flat, float half, float aspect, float near, float far)
    {
        Eye = eye;
        Right = Vector3.Transform(Vector3.UnitX, turn);
        Up = Vector3.Transform(Vector3.UnitY, turn);
        Ahead = Vector3.Transform(Vector3.UnitZ, turn);
        IsFlat = flat;
        High = half;
        Wide = half * aspect;
        var look = new Matrix4x4(
            Right.X, Up.X, Ahead.X, 0,
            Right.Y, Up.Y, Ahead.Y, 0,
            Right.Z, Up.Z, Ahead.Z, 0,
            -Vector3.Dot(eye, Right), -Vector3.Dot(eye, Up), -Vector3.Dot(eye, Ahead), 1);
        float depth = MathF.Max(far - near, 1e-4f);
        var lens = flat
            ? new Matrix4x4(1 / Wide, 0, 0, 0, 0, 1 / High, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(far + near) / depth, 1)
            : new Matrix4x4(1 / Wide, 0, 0, 0, 0, 1 / High, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0);
        ToClip = look * lens;
        var m = ToClip;
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        for (int i = 0; i < 3; i++)
        {
            var axis = new Vector4(m[0, i], m[1, i], m[2, i], m[3, i]);
            planes[i * 2] = w + axis;
            planes[i * 2 + 1] = w - axis;
        }
    }

    /// <summary>Sees only what lies between two places, from -1 to 1. All stays where it is in the picture.</summary>
    internal void Narrow(float left, float right)
    {
        var m = ToClip;
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41), w = new(m.M14, m.M24, m.M34, m.M44);
        (planes[0], planes[1]) = (x - w * left, w * right - x);
    }

    internal bool Sees(Bounds box)
    {
        Vector3 c = box.Center, e = box.Size / 2;
        foreach (var p in planes)
        {
            var n = new Vector3(p.X, p.Y, p.Z);
            if (Vector3.Dot(n, c) + Vector3.Dot(Vector3.Abs(n), e) + p.W < 0) return false;
        }
        return true;
    }

    /// <summary>The length that a pixel covers where the box is nearest.</summary>
    internal float PixelAt(Bounds box) => Height == 0 ? 0
        : 2 * High / Height * (IsFlat ? 1 : MathF.Max(0, DepthOf(box.Center) - Vector3.Dot(Vector3.Abs(Ahead), box.Size) / 2));

    internal float DepthOf(Vector3 p) => Vector3.Dot(p - Eye, Ahead);
}
