namespace Engine;

/// <summary>Where a node is. Matrices are made when asked for and kept until the node or one above it moves.</summary>
public sealed partial class Node
{
    Vector3 localPosition, localScale = Vector3.One, localAngles;
    Quaternion localRotation = Quaternion.Identity, worldRotation = Quaternion.Identity;
    Matrix4x4 toWorld = Matrix4x4.Identity, toLocal;
    bool isStale = true, hasAngles = true, hasToLocal;

    internal int Moves { get; private set; }                                              // grows when the node or one above it moved and was looked at since

    // A node whose matrix is stale has only stale ones below it, so the way down ends early.
    void Moved()
    {
        if (isStale) return;
        MustExist();
        isStale = true;
        Moves++;
        foreach (var child in ChildList) child.Moved();
    }

    void Refresh()
    {
        if (!isStale) return;
        var local = Matrix4x4.CreateFromQuaternion(localRotation);
        local = new(
            local.M11 * localScale.X, local.M12 * localScale.X, local.M13 * localScale.X, 0,
            local.M21 * localScale.Y, local.M22 * localScale.Y, local.M23 * localScale.Y, 0,
            local.M31 * localScale.Z, local.M32 * localScale.Z, local.M33 * localScale.Z, 0,
            localPosition.X, localPosition.Y, localPosition.Z, 1);
        if (Parent is { } above)
        {
            above.Refresh();
            toWorld = local * above.toWorld;
            worldRotation = above.worldRotation * localRotation;
        }
        else
        {
            toWorld = local;
            worldRotation = localRotation;
        }
        isStale = hasToLocal = false;
    }

    public Matrix4x4 ToWorldMatrix { get { Refresh(); return toWorld; } }
    public Vector3 ToWorld(Vector3 point) => Vector3.Transform(point, ToWorldMatrix);

    public Vector3 ToLocal(Vector3 point)
    {
        Refresh();
        if (!hasToLocal)
        {
            if (!Matrix4x4.Invert(toWorld, out toLocal)) return Flattened(point);
            hasToLocal = true;
        }
        return Vector3.Transform(point, toLocal);
    }

    // Something is scaled to nothing: that direction has no inside, all of it is 0.
    Vector3 Flattened(Vector3 point)
    {
        var away = Vector3.Transform(point - toWorld.Translation, Quaternion.Conjugate(worldRotation));
        var scale = WorldScale;
        return new(Part(away.X, scale.X), Part(away.Y, scale.Y), Part(away.Z, scale.Z));
    }

    static float Part(float whole, float by) => MathF.Abs(by) < 1e-12f ? 0 : whole / by;

    /// <summary>All at once, for animated nodes.</summary>
    internal void Put(in Placement place, Channel parts)
    {
        if ((parts & Channel.Move) != 0) localPosition = place.Position;
        if ((parts & Channel.Scale) != 0) localScale = place.Scale;
        if ((parts & Channel.Turn) != 0) (localRotation, hasAngles) = (place.Rotation, false);
        Moved();
    }

    public Vector3 LocalPosition
    {
        get => localPosition;
        set { localPosition = value; Moved(); }
    }

    public Vector3 Position
    {
        get { Refresh(); return toWorld.Translation; }
        set => LocalPosition = Parent is { } above ? above.ToLocal(value) : value;
    }

    public Quaternion LocalRotation
    {
        get => localRotation;
        set
        {
            localRotation = value.LengthSquared() < 1e-12f ? Quaternion.Identity : Quaternion.Normalize(value);
            hasAngles = false;
            Moved();
        }
    }

    public Quaternion Rotation
    {
        get { Refresh(); return worldRotation; }
        set => LocalRotation = Parent is { } above ? Quaternion.Conjugate(above.Rotation) * value : value;
    }

    /// <summary>Degrees, 0 to 360. Reads back what was written until the rotation is set in another way.</summary>
    public Vector3 LocalAngles
    {
        get
        {
            if (hasAngles) return localAngles;
            hasAngles = true;
            return localAngles = Maths.AnglesOf(localRotation);
        }
        set
        {
            localAngles = Maths.FullTurn(value);
            localRotation = Maths.Turned(value.X, value.Y, value.Z);
            hasAngles = true;
            Moved();
        }
    }

    public Vector3 Angles
    {
        get => HasStraightParents ? LocalAngles : Maths.AnglesOf(Rotation);
        set
        {
            if (HasStraightParents) LocalAngles = value;
            else Rotation = Maths.Turned(value.X, value.Y, value.Z);
        }
    }

    bool HasStraightParents => Parent is not { } above || above.Rotation.IsIdentity;

    public Vector3 LocalScale
    {
        get => localScale;
        set { localScale = value; Moved(); }
    }

    public Vector3 WorldScale => Parent is null ? localScale : ScaleOf(ToWorldMatrix, Rotation);

    static Vector3 ScaleOf(Matrix4x4 place, Quaternion rotation)
    {
        var turned = place * Matrix4x4.CreateFromQuaternion(Quaternion.Conjugate(rotation));
        return new(turned.M11, turned.M22, turned.M33);
    }

    // After a change of parent: the same place in the world.
    void Stay((Vector3 position, Quaternion rotation, Matrix4x4 matrix) place)
    {
        Moved();
        Position = place.position;
        Rotation = place.rotation;
        var scale = ScaleOf(place.matrix, place.rotation);
        if (Parent is null)
        {
            LocalScale = scale;
            return;
        }
        LocalScale = Vector3.One;
        var unscaled = WorldScale;
        LocalScale = new(Part(scale.X, unscaled.X), Part(scale.Y, unscaled.Y), Part(scale.Z, unscaled.Z));
    }

    public Vector3 Forward
    {
        get => Vector3.Transform(Vector3.UnitZ, Rotation);
        set => Rotation = Maths.Looking(value);
    }

    public Vector3 Up
    {
        get => Vector3.Transform(Vector3.UnitY, Rotation);
        set => Rotation = Maths.Between(Vector3.UnitY, value);
    }

    public Vector3 Right => Vector3.Transform(Vector3.UnitX, Rotation);

    /// <summary>About its own axes.</summary>
    public void Turn(Vector3 angles) => LocalRotation *= Maths.Turned(angles.X, angles.Y, angles.Z);

    public void TurnAround(Vector3 point, Vector3 axis, float degrees)
    {
        var turn = Quaternion.CreateFromAxisAngle(axis.Unit(), degrees * MathF.PI / 180);
        var rotation = Rotation;
        Position = point + Vector3.Transform(Position - point, turn);
        Rotation = turn * rotation;
    }

    public void LookAt(Vector3 point, Vector3? up = null) => Rotation = Maths.Looking(point - Position, up);
}
