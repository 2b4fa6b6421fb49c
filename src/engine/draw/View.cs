namespace Engine;

/// <summary>A camera's position, axes and projection, as rendering needs them.</summary>
sealed class View
{
    internal Matrix4x4 ViewProjection;
    internal Vector3 Eye, Right, Up, Forward;
    internal bool IsOrthographic;
    internal float HalfWidth, HalfHeight;            // half the visible size at a distance of one unit
    internal int Width, Height;                      // in pixels
    readonly Vector4[] frustumPlanes = new Vector4[6];

    internal void SetCamera(Vector3 eye, Quaternion rotation, bool isOrthographic, float halfHeight, float aspect, float near, float far)
    {
        Eye = eye;
        Right = Vector3.Transform(Vector3.UnitX, rotation);
        Up = Vector3.Transform(Vector3.UnitY, rotation);
        Forward = Vector3.Transform(Vector3.UnitZ, rotation);
        IsOrthographic = isOrthographic;
        HalfHeight = halfHeight;
        HalfWidth = halfHeight * aspect;
        var viewMatrix = new Matrix4x4(
            Right.X, Up.X, Forward.X, 0,
            Right.Y, Up.Y, Forward.Y, 0,
            Right.Z, Up.Z, Forward.Z, 0,
            -Vector3.Dot(eye, Right), -Vector3.Dot(eye, Up), -Vector3.Dot(eye, Forward), 1);
        float depth = MathF.Max(far - near, 1e-4f);
        var projection = isOrthographic
            ? new Matrix4x4(1 / HalfWidth, 0, 0, 0, 0, 1 / HalfHeight, 0, 0, 0, 0, 2 / depth, 0, 0, 0, -(far + near) / depth, 1)
            : new Matrix4x4(1 / HalfWidth, 0, 0, 0, 0, 1 / HalfHeight, 0, 0, 0, 0, (far + near) / depth, 1, 0, 0, -2 * far * near / depth, 0);
        ViewProjection = viewMatrix * projection;
        var m = ViewProjection;
        var w = new Vector4(m.M14, m.M24, m.M34, m.M44);
        for (int i = 0; i < 3; i++)
        {
            var axis = new Vector4(m[0, i], m[1, i], m[2, i], m[3, i]);
            frustumPlanes[i * 2] = w + axis;
            frustumPlanes[i * 2 + 1] = w - axis;
        }
    }

    /// <summary>Culls everything outside a vertical strip, given from -1 to 1. The projection stays the same.</summary>
    internal void NarrowFrustum(float left, float right)
    {
        var m = ViewProjection;
        Vector4 x = new(m.M11, m.M21, m.M31, m.M41), w = new(m.M14, m.M24, m.M34, m.M44);
        (frustumPlanes[0], frustumPlanes[1]) = (x - w * left, w * right - x);
    }

    internal bool IsVisible(Bounds box)
    {
        Vector3 c = box.Center, e = box.Size / 2;
        foreach (var p in frustumPlanes)
        {
            var n = new Vector3(p.X, p.Y, p.Z);
            if (Vector3.Dot(n, c) + Vector3.Dot(Vector3.Abs(n), e) + p.W < 0) return false;
        }
        return true;
    }

    /// <summary>The world units that one pixel covers at the nearest point of the box.</summary>
    internal float UnitsPerPixel(Bounds box) => Height == 0 ? 0
        : 2 * HalfHeight / Height * (IsOrthographic ? 1 : MathF.Max(0, DepthOf(box.Center) - Vector3.Dot(Vector3.Abs(Forward), box.Size) / 2));

    internal float DepthOf(Vector3 p) => Vector3.Dot(p - Eye, Forward);
}
