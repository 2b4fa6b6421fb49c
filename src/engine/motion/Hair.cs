using System.Numerics;

namespace Engine;

// beside a SkinRenderer
public sealed class Hair : Component
{
    public (float reach, float collide)[] Coefficients = [];                              // one per vertex: the hair meshes are modelled coarse
    public float Stretching, Bending, Damping, VelocityScale, AccelerationScale, Friction, CollisionMass;
    public bool HasGravity;
    public Vector3 Wind, RandomWind;
    public CapsuleCollider[] Capsules = [];
    public (SphereCollider first, SphereCollider? second)[] Spheres = [];
    public int Count { get; }
    public ReadOnlySpan<Vector3> Points => default;                                       // current places, in the root bone's space
    public void Still() { }                                                               // forgets all motion: after a jump in space
}
