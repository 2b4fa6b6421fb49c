namespace Engine;

/// <summary>A shape that touches, rays and bodies can hit.</summary>
public abstract class Collider : Component
{
    internal static readonly LiveList<Collider> Solids = new();
    internal static readonly LiveList<FlatCollider> Flats = new();

    internal readonly List<(Collider item, long since)> Touching = [];  // only with a body; since: the item's LiveSince, as re-enabling starts a new contact
    internal long TouchesSince;
    internal Vector3 LastPosition;
    internal bool HasLastPosition, IsForHair;

    public bool IsTrigger { get; set; }                                                   // no effect: contacts never push

    /// <summary>Always from the current pose; empty while inactive.</summary>
    public virtual Bounds Bounds
    {
        get
        {
            if (!IsLive) return default;
            Refresh();
            return bounds;
        }
    }

    RoundedBox worldShape;
    Bounds bounds;
    (Vector3, Vector3) lastParameters;
    int lastTransformVersion = -1;

    /// <summary>Rebuilt only when the node or the shape has changed.</summary>
    internal ref readonly RoundedBox WorldShape
    {
        get
        {
            Refresh();
            return ref worldShape;
        }
    }

    void Refresh()
    {
        var matrix = Node.ToWorldMatrix;
        var shape = ShapeParameters;
        if (Node.TransformVersion == lastTransformVersion && shape == lastParameters) return;
        (lastTransformVersion, lastParameters) = (Node.TransformVersion, shape);
        worldShape = Build(matrix);
        bounds = new(worldShape.Center, worldShape.WorldHalfSize * 2);
    }

    internal abstract (Vector3, Vector3) ShapeParameters { get; }                         // everything that Build depends on, to detect changes
    internal abstract RoundedBox Build(in Matrix4x4 matrix);
    internal virtual float RayCast(Ray ray) => WorldShape.RayCast(ray);

    internal KinematicBody? Body
    {
        get
        {
            for (var it = Node; it is not null; it = it.Parent)
                if (it.Body is { } body) return body;
            return null;
        }
    }

    internal bool IsTouching(Collider other)
    {
        foreach (var (item, _) in Touching)
            if (ReferenceEquals(item, other)) return true;
        return false;
    }

    internal override void Activate()
    {
        HasLastPosition = false;
        Solids.Add(this);
    }

    internal override void Deactivate() => Solids.Remove(this);
}

public sealed class BoxCollider : Collider
{
    public Vector3 Center, Size = Vector3.One;
    internal override (Vector3, Vector3) ShapeParameters => (Center, Size);
    internal override RoundedBox Build(in Matrix4x4 matrix) => new(matrix, Center, Size / 2);
}

public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    internal override (Vector3, Vector3) ShapeParameters => (Center, new(Radius));

    internal override RoundedBox Build(in Matrix4x4 matrix)
    {
        var solid = new RoundedBox(matrix, Center, new(Radius));
        solid.Radius = MathF.Max(solid.HalfSize.X, MathF.Max(solid.HalfSize.Y, solid.HalfSize.Z));
        solid.HalfSize = default;
        return solid;
    }
}

public sealed class CapsuleCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f, Height = 1;                                               // including both caps
    public int Axis = 1;                                                                  // 0 x, 1 y, 2 z

    internal override (Vector3, Vector3) ShapeParameters => (Center, new(Radius, Height, Axis));

    internal override RoundedBox Build(in Matrix4x4 matrix)
    {
        var half = new Vector3(Radius);
        half[Axis] = Height / 2;
        var solid = new RoundedBox(matrix, Center, half);
        float length = solid.HalfSize[Axis];
        solid.HalfSize[Axis] = 0;
        solid.Radius = MathF.Max(solid.HalfSize.X, MathF.Max(solid.HalfSize.Y, solid.HalfSize.Z));
        solid.HalfSize = default;
        solid.HalfSize[Axis] = MathF.Max(length - solid.Radius, 0);
        return solid;
    }
}

/// <summary>Rays hit its triangles, contacts its bounds.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh;

    internal override (Vector3, Vector3) ShapeParameters => Mesh.IfExists()?.Bounds is { } box ? (box.Center, box.Size) : default;
    internal override RoundedBox Build(in Matrix4x4 matrix) => new(matrix, ShapeParameters.Item1, ShapeParameters.Item2 / 2);

    internal override float RayCast(Ray ray)
    {
        if (Mesh.IfExists() is not { } mesh) return -1;
        float nearest = float.MaxValue;
        var (matrix, points, triangles) = (Node.ToWorldMatrix, mesh.Positions, mesh.Indices);
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            var a = Vector3.Transform(points[triangles[i]], matrix);
            var ab = Vector3.Transform(points[triangles[i + 1]], matrix) - a;
            var ac = Vector3.Transform(points[triangles[i + 2]], matrix) - a;
            var cross = Vector3.Cross(ray.Direction, ac);
            float determinant = Vector3.Dot(ab, cross);
            if (determinant is > -1e-12f and < 1e-12f) continue;
            var offset = ray.Origin - a;
            float u = Vector3.Dot(offset, cross) / determinant;
            var offsetCross = Vector3.Cross(offset, ab);
            float v = Vector3.Dot(ray.Direction, offsetCross) / determinant;
            float distance = Vector3.Dot(ac, offsetCross) / determinant;
            if (u >= 0 && v >= 0 && u + v <= 1 && distance >= 0) nearest = MathF.Min(nearest, distance);
        }
        return nearest < float.MaxValue ? nearest : -1;
    }
}

/// <summary>A box or polygon in the canvas plane: hit tests use x and y only.</summary>
public sealed class FlatCollider : Collider
{
    public Vector2 Offset, Size = Vector2.One;
    public Vector2[]? Polygon;                                                            // replaces the box

    (Vector2 low, Vector2 high) LocalBounds
    {
        get
        {
            if (Polygon is not { Length: > 0 } outline) return (Offset - Size / 2, Offset + Size / 2);
            Vector2 low = outline[0], high = outline[0];
            foreach (var point in outline) (low, high) = (Vector2.Min(low, point), Vector2.Max(high, point));
            return (low + Offset, high + Offset);
        }
    }

    internal override (Vector3, Vector3) ShapeParameters
    {
        get
        {
            var (low, high) = LocalBounds;
            return (new((low + high) / 2, 0), new(high - low, 0));
        }
    }

    internal override RoundedBox Build(in Matrix4x4 matrix) => new(matrix, ShapeParameters.Item1, ShapeParameters.Item2 / 2);

    internal bool Contains(Vector2 point)
    {
        var local = Node.ToLocal(new(point, Node.Position.Z));
        Vector2 position = new(local.X, local.Y);
        var (low, high) = LocalBounds;
        if (position.X < low.X || position.Y < low.Y || position.X > high.X || position.Y > high.Y) return false;
        if (Polygon is not { Length: > 0 } outline) return true;
        position -= Offset;
        bool isInside = false;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
            if (outline[i].Y > position.Y != outline[j].Y > position.Y
                && position.X < (outline[j].X - outline[i].X) * (position.Y - outline[i].Y) / (outline[j].Y - outline[i].Y) + outline[i].X) isInside = !isInside;
        return isInside;
    }

    internal override void Activate() => Flats.Add(this);
    internal override void Deactivate() => Flats.Remove(this);
}
