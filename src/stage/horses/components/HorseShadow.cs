namespace Velmora.Stage;

/// <summary>Projects the horse's shadow onto the ground below it: a few capsules along the bones, seen from the sun.</summary>
sealed class HorseShadow : Component
{
    const float RoadHeight = 0.1f;      // runner.Height of a horse on the road
    const float RoadRowLength = 4;      // between two rows of the road's mesh
    const float Darkness = 0.36f, PenumbraRatio = 1.5f, MinSunHeight = 0.2f;

    // Each capsule runs from one joint to another, and further by `extension` times that distance. Four fit into one shader property.
    static readonly (int from, int to, float extension, float radius)[] capsules =
    [
        (Bone.Pelvis, Bone.Chest, 0.15f, 0.33f), (Bone.Chest, Bone.Head, 0, 0.22f), (Bone.Head, Bone.Jaw, 0.8f, 0.22f), (Bone.Tail, Bone.Tail + 3, 0.2f, 0.12f),
        (Bone.ForeL, Bone.ForeL + 1, 0, 0.12f), (Bone.ForeR, Bone.ForeR + 1, 0, 0.12f), (Bone.HindL, Bone.HindL + 1, 0, 0.15f), (Bone.HindR, Bone.HindR + 1, 0, 0.15f),
        (Bone.ForeL + 1, Bone.ForeL + 2, 0.4f, 0.09f), (Bone.ForeR + 1, Bone.ForeR + 2, 0.4f, 0.09f),
        (Bone.HindL + 1, Bone.HindL + 2, 0.4f, 0.09f), (Bone.HindR + 1, Bone.HindR + 2, 0.4f, 0.09f),
    ];
    static readonly Property[] capsuleProperties = ["_Trunk", "_Thighs", "_Shins"];
    static readonly Property inverseSquaredRadii = "_InverseSquaredRadii", lightAxisX = "_LightAxisX", lightAxisY = "_LightAxisY", strength = "_Strength",
        groundHeights = "_Ground", groundRows = "_GroundRows";

    /// <summary>A node on the ground. Null: the runner's ground, or the horse's own position.</summary>
    [Stored] public Node? Ground;

    [Stored] public Node[] Joints = [];
    [Stored] public float Size = 1;

    Node? horse;
    IRunner? runner;
    HorseOpacity? opacity;

    /// <summary>Like Mesh.Quad, but of small squares, so that it can bend.</summary>
    public static Mesh MakeMesh()
    {
        const int squares = 10;
        var mesh = new Mesh { Name = "HorseShadow", Positions = new Vector3[(squares + 1) * (squares + 1)], Indices = new int[squares * squares * 6] };
        for (int i = 0; i < mesh.Positions.Length; i++)
            mesh.Positions[i] = V(i % (squares + 1), i / (squares + 1), 0) / squares - V(0.5f, 0.5f, 0);
        for (int i = 0; i < squares * squares; i++)
        {
            int corner = i + i / squares, above = corner + squares + 1;
            ((ReadOnlySpan<int>)[corner, above, above + 1, corner, above + 1, corner + 1]).CopyTo(mesh.Indices.AsSpan(i * 6));
        }
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;
    }

    public void SetRig(HorseRig rig, float size) => (Joints, Size) = (rig.Joints, size);

    protected override void OnCreated()
    {
        horse = Node.FindUp<CharacterBehaviour>()?.Node;
        runner = Node.FindUp<IRunner>();
        opacity = horse?.Get<HorseOpacity>();
    }

    protected override void OnLateFrame()
    {
        var ground = Ground ?? horse ?? Node;
        Vector3 position = ground.Position, up = ground.Up;
        if (Node.Get<Renderer>() is not { SharedMaterial: not null } renderer) return;
        if (Ground == null && runner != null)
        {
            position.Y = runner.InclineAnchor.Position.Y - MathF.Max(0, runner.Height - RoadHeight);
            up = runner.InclineAnchor.Up;
            BendWithRoad(renderer.Material, position);
        }
        position += up * 0.03f;
        Project(renderer.Material, position, up, Vector3.Normalize(SceneEnvironment.SunDirection));
        renderer.Material.Set(strength, Darkness * (opacity?.SmoothedAlpha ?? 1));  // fades with the horse, but does not flicker
    }

    // At the foot of a slope the road rises through the plane of the shadow, and would hide a part of it.
    void BendWithRoad(Material material, Vector3 position)
    {
        float start = (MathF.Floor(position.Z / RoadRowLength) - 1) * RoadRowLength;
        float aboveRoad = position.Y - FrameUpdateVariables.FindPathPointAtDepth(position.Z).Y;
        Vector4 heights = default;
        for (int i = 0; i < 4; i++) heights[i] = FrameUpdateVariables.FindPathPointAtDepth(start + i * RoadRowLength).Y + aboveRoad;
        material.Set(groundHeights, heights);
        material.Set(groundRows, new Vector4(start, RoadRowLength, 0, 0));
    }

    void Project(Material material, Vector3 position, Vector3 up, Vector3 sun)
    {
        // Axes across the light: in this plane each limb is as wide as its shadow.
        Vector3 x = Vector3.Normalize(Vector3.Cross(up, sun)), y = Vector3.Cross(sun, x);
        Vector2 min = new(float.MaxValue), max = new(float.MinValue);
        Matrix4x4 inverseSquares = default, endpoints = default;
        for (int i = 0; i < capsules.Length; i++)
        {
            var (from, to, extension, radius) = capsules[i];
            radius *= Size;
            Vector3 start = Joints[from].Position - position, end = Joints[to].Position - position;
            end += (end - start) * extension;
            end -= up * MathF.Min(0, Vector3.Dot(end, up));             // on a slope the tail may hang below the ground
            Vector2 a = new(Vector3.Dot(start, x), Vector3.Dot(start, y)), b = new(Vector3.Dot(end, x), Vector3.Dot(end, y));
            min = Vector2.Min(min, Vector2.Min(a, b) - new Vector2(radius * PenumbraRatio));
            max = Vector2.Max(max, Vector2.Max(a, b) + new Vector2(radius * PenumbraRatio));
            inverseSquares[i / 4, i % 4] = 1 / (radius * radius);
            (endpoints[i % 4, 0], endpoints[i % 4, 1], endpoints[i % 4, 2], endpoints[i % 4, 3]) = (a.X, a.Y, b.X, b.Y);
            if (i % 4 == 3) material.Set(capsuleProperties[i / 4], endpoints);
        }
        material.Set(inverseSquaredRadii, inverseSquares);
        material.Set(lightAxisX, new Vector4(x, -Vector3.Dot(x, position)));
        material.Set(lightAxisY, new Vector4(y, -Vector3.Dot(y, position)));

        // Sizes the quad to the shadow; a low sun stretches it.
        Vector3 away = Vector3.Cross(up, x);
        float sunHeight = MathF.Max(MinSunHeight, Vector3.Dot(up, sun));
        Vector2 center = (min + max) / 2, size = max - min;
        Node.Position = position + x * center.X + away * (center.Y / sunHeight);
        Node.Rotation = Maths.LookTo(-up, away);
        Node.LocalScale = V(size.X, size.Y / sunHeight, 1);
    }
}
