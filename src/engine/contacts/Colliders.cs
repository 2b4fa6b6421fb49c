namespace Engine;

/// <summary>A shape that fingers, rays and bodies meet.</summary>
public abstract class Collider : Component
{
    internal static readonly LiveList<Collider> Solids = new();
    internal static readonly LiveList<FlatCollider> Flats = new();

    internal readonly List<(Collider item, long since)> Touching = [];                    // of colliders with a body; off and on again is a new contact
    internal long TouchesSince;
    internal Vector3 Before;                                                              // where it was in the last frame
    internal bool WasThere, IsForHair;

    public bool IsTrigger { get; set; }                                                   // changes nothing: contacts never push

    /// <summary>From the current pose, always; empty while inactive.</summary>
    public virtual Bounds Bounds
    {
        get
        {
            if (!IsLive) return default;
            Look();
            return bounds;
        }
    }

    Solid solid;
    Bounds bounds;
    (Vector3, Vector3) seenShape;
    int seenMoves = -1;

    /// <summary>Made anew only when the node or the shape changed.</summary>
    internal ref readonly Solid Solid
    {
        get
        {
            Look();
            return ref solid;
        }
    }

    void Look()
    {
        var place = Node.ToWorldMatrix;
        var shape = Shape;
        if (Node.Moves == seenMoves && shape == seenShape) return;
        (seenMoves, seenShape) = (Node.Moves, shape);
        solid = Build(place);
        bounds = new(solid.Center, solid.Reach * 2);
    }

    internal abstract (Vector3, Vector3) Shape { get; }                                   // all that the solid is made from
    internal abstract Solid Build(in Matrix4x4 place);
    internal virtual float Distance(Ray ray) => Solid.Distance(ray);

    internal Body? Body
    {
        get
        {
            for (var it = Node; it is not null; it = it.Parent)
                if (it.Body is { } body) return body;
            return null;
        }
    }

    internal bool Touches(Collider other)
    {
        foreach (var (item, _) in Touching)
            if (ReferenceEquals(item, other)) return true;
        return false;
    }

    internal override void WentLive()
    {
        WasThere = false;
        Solids.Add(this);
    }

    internal override void WentStill() => Solids.Remove(this);
}

public sealed class BoxCollider : Collider
{
    public Vector3 Center, Size = Vector3.One;
    internal override (Vector3, Vector3) Shape => (Center, Size);
    internal override Solid Build(in Matrix4x4 place) => new(place, Center, Size / 2);
}

public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f;

    internal override (Vector3, Vector3) Shape => (Center, new(Radius));

    internal override Solid Build(in Matrix4x4 place)
    {
        var solid = new Solid(place, Center, new(Radius));
        solid.Round = MathF.Max(solid.Half.X, MathF.Max(solid.Half.Y, solid.Half.Z));
        solid.Half = default;
        return solid;
    }
}

public sealed class CapsuleCollider : Collider
{
    public Vector3 Center;
    public float Radius = 0.5f, Height = 1;                                               // with both caps
    public int Axis = 1;                                                                  // 0 x, 1 y, 2 z

    internal override (Vector3, Vector3) Shape => (Center, new(Radius, Height, Axis));

    internal override Solid Build(in Matrix4x4 place)
    {
        var half = new Vector3(Radius);
        half[Axis] = Height / 2;
        var solid = new Solid(place, Center, half);
        float length = solid.Half[Axis];
        solid.Half[Axis] = 0;
        solid.Round = MathF.Max(solid.Half.X, MathF.Max(solid.Half.Y, solid.Half.Z));
        solid.Half = default;
        solid.Half[Axis] = MathF.Max(length - solid.Round, 0);
        return solid;
    }
}

/// <summary>Rays meet its triangles, contacts its bounds.</summary>
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh;

    internal override (Vector3, Vector3) Shape => Mesh.IfExists()?.Bounds is { } box ? (box.Center, box.Size) : default;
    internal override Solid Build(in Matrix4x4 place) => new(place, Shape.Item1, Shape.Item2 / 2);

    internal override float Distance(Ray ray)
    {
        if (Mesh.IfExists() is not { } mesh) return -1;
        float nearest = float.MaxValue;
        var (place, points, triangles) = (Node.ToWorldMatrix, mesh.Points, mesh.Triangles);
        for (int i = 0; i + 2 < triangles.Length; i += 3)
        {
            var a = Vector3.Transform(points[triangles[i]], place);
            var ab = Vector3.Transform(points[triangles[i + 1]], place) - a;
            var ac = Vector3.Transform(points[triangles[i + 2]], place) - a;
            var cross = Vector3.Cross(ray.Direction, ac);
            float size = Vector3.Dot(ab, cross);
            if (size is > -1e-12f and < 1e-12f) continue;
            var way = ray.From - a;
            float u = Vector3.Dot(way, cross) / size;
            var up = Vector3.Cross(way, ab);
            float v = Vector3.Dot(ray.Direction, up) / size;
            float distance = Vector3.Dot(ac, up) / size;
            if (u >= 0 && v >= 0 && u + v <= 1 && distance >= 0) nearest = MathF.Min(nearest, distance);
        }
        return nearest < float.MaxValue ? nearest : -1;
    }
}

/// <summary>A box or polygon in the interface's plane: fingers find it by x and y alone.</summary>
public sealed class FlatCollider : Collider
{
    public Vector2 Offset, Size = Vector2.One;
    public Vector2[]? Outline;                                                            // in place of the box

    (Vector2 low, Vector2 high) Extent
    {
        get
        {
            if (Outline is not { Length: > 0 } outline) return (Offset - Size / 2, Offset + Size / 2);
            Vector2 low = outline[0], high = outline[0];
            foreach (var point in outline) (low, high) = (Vector2.Min(low, point), Vector2.Max(high, point));
            return (low + Offset, high + Offset);
        }
    }

    internal override (Vector3, Vector3) Shape
    {
        get
        {
            var (low, high) = Extent;
            return (new((low + high) / 2, 0), new(high - low, 0));
        }
    }

    internal override Solid Build(in Matrix4x4 place) => new(place, Shape.Item1, Shape.Item2 / 2);

    internal bool Has(Vector2 point)
    {
        var local = Node.ToLocal(new(point, Node.Position.Z));
        Vector2 at = new(local.X, local.Y);
        var (low, high) = Extent;
        if (at.X < low.X || at.Y < low.Y || at.X > high.X || at.Y > high.Y) return false;
        if (Outline is not { Length: > 0 } outline) return true;
        at -= Offset;
        bool isInside = false;
        for (int i = 0, j = outline.Length - 1; i < outline.Length; j = i++)
            if (outline[i].Y > at.Y != outline[j].Y > at.Y
                && at.X < (outline[j].X - outline[i].X) * (at.Y - outline[i].Y) / (outline[j].Y - outline[i].Y) + outline[i].X) isInside = !isInside;
        return isInside;
    }

    internal override void WentLive() => Flats.Add(this);
    internal override void WentStill() => Flats.Remove(this);
}
