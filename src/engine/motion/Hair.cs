namespace Engine;

/// <summary>Lets the points of a skinned mesh swing near the places where the skin puts them. Beside a SkinRenderer.</summary>
public sealed class Hair : Component
{
    static readonly LiveList<Hair> all = new();

    public (float reach, float collide)[] Coefficients = [];                              // one per point: how far it may go, and how far inwards
    public float Stretching = 1, Bending, Damping, VelocityScale = 0.5f, AccelerationScale = 1, Friction = 0.5f, CollisionMass;
    public bool HasGravity = true;
    public Vector3 Wind, RandomWind;                                                      // accelerations
    public CapsuleCollider[] Capsules = [];
    public (SphereCollider first, SphereCollider? second)[] Spheres = [];

    SkinRenderer? skin;
    HairPoints? body;
    Vector3[] points = [], normals = [];                                                  // in the root bone's space
    bool isStill = true;

    /// <summary>The frame in which a camera or a script last looked at it. A while later it rests; seen again, it is carried on from where it hung.</summary>
    internal int SeenAt;
    const int Patience = 60;
    bool Rests => Shape is not null && Time.Frame - SeenAt > Patience;

    SkinRenderer? Skin => skin ??= Node.Get<SkinRenderer>();
    internal Node Root => Skin?.RootBone.IfExists() ?? Node;

    public int Count => Skin?.Mesh.IfExists()?.Points.Length ?? 0;

    /// <summary>Current places, in the root bone's space.</summary>
    public ReadOnlySpan<Vector3> Points
    {
        get
        {
            SeenAt = Time.Frame;
            if (points.Length != Count) Settle();
            return points;
        }
    }

    /// <summary>Forgets all motion: after a jump in space.</summary>
    public void Still() => isStill = true;

    /// <summary>What is drawn in place of the skinned mesh while the hair swings.</summary>
    internal Mesh? Shape { get; private set; }

    internal override void WentLive()
    {
        all.Add(this);
        isStill = true;
        SeenAt = Time.Frame;
        if (Skin is not { } renderer) return;
        renderer.Hair = this;
        if (renderer.Mesh.IfExists() is { } mesh) HairShape.Begin(mesh);
    }

    internal override void WentStill()
    {
        all.Remove(this);
        if (skin is { } renderer && ReferenceEquals(renderer.Hair, this)) renderer.Hair = null;
    }

    /// <summary>The step Effects.</summary>
    internal static void StepAll()
    {
        foreach (var it in all.Items)
            if (it is { IsHushed: false, Rests: false, Count: > 0 })
                try { it.Step(); }
                catch (Exception error) { Log.Error(error); }
    }

    void Step()
    {
        foreach (var capsule in Capsules)
            capsule?.IsForHair = true;
        foreach (var (first, second) in Spheres)
        {
            first?.IsForHair = true;
            second?.IsForHair = true;
        }
        Settle();
        var mesh = Skin!.Mesh!;
        if (Shape is null || Shape.Points.Length != points.Length || !ReferenceEquals(source, mesh))
        {
            source = mesh;
            Shape = EngineObject.Copy(mesh);
            Shape.Skin = null;
            Shape.Rest = null;
            Shape.IsDynamic = true;
        }
        (Shape.Points, Shape.Normals) = (points, normals);
        Shape.Changed(MeshPart.Points | MeshPart.Normals);
    }

    Mesh? source;

    void Settle()
    {
        if (Skin is not { } renderer || renderer.Mesh.IfExists() is not { } mesh) return;
        if (body is null || !ReferenceEquals(body.Mesh, mesh) || body.Count != mesh.Points.Length) body = new(mesh);
        if (points.Length != body.Count) (points, normals) = (new Vector3[body.Count], new Vector3[body.Count]);
        body.Follow(renderer);
        if (isStill || !IsUp) body.Still();
        else body.Swing(this, Time.Delta);
        isStill = false;
        body.Give(Root, points, normals);
    }
}
