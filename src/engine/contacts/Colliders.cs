using System.Numerics;

namespace Engine;

// from the current pose, always; empty while inactive
public abstract class Collider : Component
{
    public bool IsTrigger { get; set; }
    public Bounds Bounds { get; }
}

public sealed class BoxCollider : Collider
{
    public Vector3 Center, Size;
}

public sealed class SphereCollider : Collider
{
    public Vector3 Center;
    public float Radius;
}

public sealed class CapsuleCollider : Collider
{
    public Vector3 Center;
    public float Radius, Height;
    public int Axis;
}

// rays meet its triangles, contacts its bounds
public sealed class MeshCollider : Collider
{
    public Mesh? Mesh;
}

// the 2D box and polygon
public sealed class FlatCollider : Collider
{
    public Vector2 Offset, Size;
    public Vector2[]? Outline;
}
