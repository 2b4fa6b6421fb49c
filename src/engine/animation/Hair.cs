namespace Engine;

/// <summary>Lets the vertices of a skinned mesh swing around their skinned positions. Needs a SkinRenderer on the same node.</summary>
public sealed class Hair : Component
{
    static readonly LiveList<Hair> all = new();

    public (float maxDistance, float maxDepth)[] Coefficients = [];                       // per vertex: how far it may move from the skin, and how far into it
    public float StretchingStiffness = 1, BendingStiffness, Damping, VelocityScale = 0.5f, AccelerationScale = 1, Friction = 0.5f, CollisionMass;
    public bool HasGravity = true;
    public Vector3 Wind, RandomWind;                                                      // accelerations
    public CapsuleCollider[] Capsules = [];
    public (SphereCollider first, SphereCollider? second)[] Spheres = [];

    SkinRenderer? skin;
    HairSimulation? simulation;
    Vector3[] points = [], normals = [];                                                  // in the root bone's space
    bool needsReset = true;

    /// <summary>Frame in which a camera or a script last saw it. It sleeps a while later; when seen again, it continues from where it hung.</summary>
    internal int LastSeenFrame;
    const int MaxIdleFrames = 60;
    bool IsSleeping => SimulatedMesh is not null && Time.Frame - LastSeenFrame > MaxIdleFrames;

    SkinRenderer? Skin => skin ??= Node.Get<SkinRenderer>();
    internal Node Root => Skin?.RootBone.IfExists() ?? Node;

    public int Count => Skin?.Mesh.IfExists()?.Positions.Length ?? 0;

    /// <summary>Current positions, in the root bone's space.</summary>
    public ReadOnlySpan<Vector3> Points
    {
        get
        {
            LastSeenFrame = Time.Frame;
            if (points.Length != Count) Simulate();
            return points;
        }
    }

    /// <summary>Clears all motion. For use after a teleport.</summary>
    public void ResetMotion() => needsReset = true;

    /// <summary>Drawn in place of the skinned mesh while the hair is simulated.</summary>
    internal Mesh? SimulatedMesh { get; private set; }

    internal override void Activate()
    {
        all.Add(this);
        needsReset = true;
        LastSeenFrame = Time.Frame;
        if (Skin is not { } renderer) return;
        renderer.Hair = this;
        if (renderer.Mesh.IfExists() is { } mesh) HairTopology.Preload(mesh);
    }

    internal override void Deactivate()
    {
        all.Remove(this);
        if (skin is { } renderer && ReferenceEquals(renderer.Hair, this)) renderer.Hair = null;
    }

    /// <summary>Runs in the Effects step.</summary>
    internal static void StepAll()
    {
        foreach (var it in all.Items)
            if (it is { IsDestroyQueuedInTree: false, IsSleeping: false, Count: > 0 })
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
        Simulate();
        var mesh = Skin!.Mesh!;
        if (SimulatedMesh is null || SimulatedMesh.Positions.Length != points.Length || !ReferenceEquals(source, mesh))
        {
            source = mesh;
            SimulatedMesh = EngineObject.Copy(mesh);
            SimulatedMesh.Skin = null;
            SimulatedMesh.InverseBindPoses = null;
            SimulatedMesh.IsDynamic = true;
        }
        (SimulatedMesh.Positions, SimulatedMesh.Normals) = (points, normals);
        SimulatedMesh.MarkDirty(MeshAttributes.Positions | MeshAttributes.Normals);
    }

    Mesh? source;

    void Simulate()
    {
        if (Skin is not { } renderer || renderer.Mesh.IfExists() is not { } mesh) return;
        if (simulation is null || !ReferenceEquals(simulation.Mesh, mesh) || simulation.Count != mesh.Positions.Length) simulation = new(mesh);
        if (points.Length != simulation.Count) (points, normals) = (new Vector3[simulation.Count], new Vector3[simulation.Count]);
        simulation.ApplySkinning(renderer);
        if (needsReset || !IsActivated) simulation.Reset();
        else simulation.Simulate(this, Time.Delta);
        needsReset = false;
        simulation.WriteTo(Root, points, normals);
    }
}
