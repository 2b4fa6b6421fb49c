namespace Engine;

/// <summary>A node's transform. Matrices are computed on demand and cached until the node or one above it moves.</summary>
public sealed partial class Node
{
    Vector3 localPosition, localScale = Vector3.One, localAngles;
    Quaternion localRotation = Quaternion.Identity, worldRotation = Quaternion.Identity;
    Matrix4x4 toWorld = Matrix4x4.Identity, toLocal;
    bool isDirty = true, hasAngles = true, hasToLocal;

    internal int TransformVersion { get; private set; }  // increases when it or a node above moves; only once until the matrix is read

    // Below a node with a stale matrix, all are stale, so the recursion ends early.
    void InvalidateTransform()
    {
        if (isDirty) return;
        MustExist();
        isDirty = true;
        TransformVersion++;
        foreach (var child in ChildList) child.InvalidateTransform();
    }

    void UpdateTransform()
    {
        if (!isDirty) return;
        var local = Matrix4x4.CreateFromQuaternion(localRotation);
        local = new(
            local.M11 * localScale.X, local.M12 * localScale.X, local.M13 * localScale.X, 0,
            local.M21 * localScale.Y, local.M22 * localScale.Y, local.M23 * localScale.Y, 0,
            local.M31 * localScale.Z, local.M32 * localScale.Z, local.M33 * localScale.Z, 0,
            localPosition.X, localPosition.Y, localPosition.Z, 1);
        if (Parent is { } above)
        {
            above.UpdateTransform();
            toWorld = local * above.toWorld;
            worldRotation = above.worldRotation * localRotation;
        }
        else
        {
            toWorld = local;
            worldRotation = localRotation;
        }
        isDirty = hasToLocal = false;
    }

    public Matrix4x4 ToWorldMatrix { get { UpdateTransform(); return toWorld; } }
    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, ToWorldMatrix);

    public Vector3 ToLocal(Vector3 point)
    {
        UpdateTransform();
        if (!hasToLocal)
        {
            if (!Matrix4x4.Invert(toWorld, out toLocal)) return Flattened(point);
            hasToLocal = true;
        }
        return Vector3.Transform(point, toLocal);
    }

    // Some axis is scaled to 0, so the matrix has no inverse: the coordinate along it is 0.
    Vector3 Flattened(Vector3 point)
    {
        var offset = Vector3.Transform(point - toWorld.Translation, Quaternion.Conjugate(worldRotation));
        var scale = WorldScale;
        return new(SafeDivide(offset.X, scale.X), SafeDivide(offset.Y, scale.Y), SafeDivide(offset.Z, scale.Z));
    }

    static float SafeDivide(float whole, float by) => MathF.Abs(by) < 1e-12f ? 0 : whole / by;

    /// <summary>Sets several parts at once, for animated nodes.</summary>
    internal void SetLocalTransform(in BoneTransform transform, TransformChannels channels)
    {
        if ((channels & TransformChannels.Position) != 0) localPosition = transform.Position;
        if ((channels & TransformChannels.Scale) != 0) localScale = transform.Scale;
        if ((channels & TransformChannels.Rotation) != 0) (localRotation, hasAngles) = (transform.Rotation, false);
        InvalidateTransform();
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set { localPosition = value; InvalidateTransform(); }
    }

    public Vector3 Position
    {
        get { UpdateTransform(); return toWorld.Translation; }
        set => LocalPosition = Parent is { } above ? above.ToLocal(value) : value;
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value.LengthSquared() < 1e-12f ? Quaternion.Identity : Quaternion.Normalize(value);
            hasAngles = false;
            InvalidateTransform();
        }
    }

    public Quaternion Rotation
    {
        get { UpdateTransform(); return worldRotation; }
        set => LocalRotation = Parent is { } above ? Quaternion.Conjugate(above.Rotation) * value : value;
    }

    /// <summary>Degrees, 0 to 360. Returns the angles that were set, until the rotation is set in another way.</summary>
    public Vector3 LocalAngles
    {
        get
        {
            if (hasAngles) return localAngles;
            hasAngles = true;
            return localAngles = Maths.ToEuler(localRotation);
        }
        set
        {
            localAngles = Maths.WrapAngle(value);
            localRotation = Maths.FromEuler(value.X, value.Y, value.Z);
            hasAngles = true;
            InvalidateTransform();
        }
    }

    public Vector3 Angles
    {
        get => HasUnrotatedParents ? LocalAngles : Maths.ToEuler(Rotation);
        set
        {
            if (HasUnrotatedParents) LocalAngles = value;
            else Rotation = Maths.FromEuler(value.X, value.Y, value.Z);
        }
    }

    bool HasUnrotatedParents => Parent is not { } above || above.Rotation.IsIdentity;

    public Vector3 LocalScale
    {
        get => localScale;
        set { localScale = value; InvalidateTransform(); }
    }

    public Vector3 WorldScale => Parent is null ? localScale : ScaleOf(ToWorldMatrix, Rotation);

    static Vector3 ScaleOf(Matrix4x4 matrix, Quaternion rotation)
    {
        var unrotated = matrix * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        return new(unrotated.M11, unrotated.M22, unrotated.M33);
    }

    // Restores the world transform after a change of parent.
    void KeepWorldTransform((Vector3 position, Quaternion rotation, Matrix4x4 matrix) worldTransform)
    {
        InvalidateTransform();
        Position = worldTransform.position;
        Rotation = worldTransform.rotation;
        var scale = ScaleOf(worldTransform.matrix, worldTransform.rotation);
        if (Parent is null)
        {
            LocalScale = scale;
            return;
        }
        LocalScale = Vector3.One;
        var unscaled = WorldScale;
        LocalScale = new(SafeDivide(scale.X, unscaled.X), SafeDivide(scale.Y, unscaled.Y), SafeDivide(scale.Z, unscaled.Z));
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Maths.LookTo(value);
    }

    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = Maths.RotationBetween(Vector3.UnitY, value);
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>Rotates about the node's own axes.</summary>
    public void Rotate(Vector3 angles) => LocalRotation *= Maths.FromEuler(angles.X, angles.Y, angles.Z);

    public void RotateAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Quaternion.CreateFromAxisAngle(axis.Normalized(), degrees * MathF.PI / 180);
        var rotation = Rotation;
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = turn * rotation;
    }

    public void LookAt(Vector3 point, Vector3? up = null) => Rotation = Maths.LookTo(point - Position, up);
}
