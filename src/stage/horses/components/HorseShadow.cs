namespace Velmora.Stage;

/// <summary>Projects the horse's shadow onto the ground below it: a few capsules along the bones, seen from the sun.</summary>
sealed class HorseShadow : Component
{
    const float RoadHeight = 0.1f;      // runner.Height of a horse on the road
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
    static readonly Property inverseSquaredRadii = "_InverseSquaredRadii", lightAxisX = "_LightAxisX", lightAxisY = "_LightAxisY", strength = "_Strength";

    /// <summary>A node on the ground. Null: the runner's ground, or the horse's own position.</summary>
    [Stored] public Node? m_Ground;

    [Stored] public Node[] m_Joints = [];
    [Stored] public float m_Size = 1;

    Node? horse;
    IRunner? runner;
    HorseOpacity? opacity;

    public void SetRig(HorseRig rig, float size) => (m_Joints, m_Size) = (rig.Joints, size);

    protected override void OnCreated()
    {
        horse = Node.FindUp<CharacterBehaviour>()?.Node;
        runner = Node.FindUp<IRunner>();
        opacity = horse?.Get<HorseOpacity>();
    }

    protected override void OnLateFrame()
    {
        var ground = m_Ground ?? horse ?? Node;
        Vector3 position = ground.Position, up = ground.Up;
        if (m_Ground == null && runner != null)
        {
            position.Y = runner.InclineAnchor.Position.Y - MathF.Max(0, runner.Height - RoadHeight);
            up = runner.InclineAnchor.Up;
        }
        if (Node.Get<Renderer>() is not { SharedMaterial: not null } renderer) return;
        position += up * 0.03f;
        Project(renderer.Material, position, up, Vector3.Normalize(SceneEnvironment.SunDirection));
        renderer.Material.Set(strength, Darkness * (opacity?.SmoothedAlpha ?? 1));  // fades with the horse, but does not flicker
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
            radius *= m_Size;
            Vector3 start = m_Joints[from].Position - position, end = m_Joints[to].Position - position;
            end += (end - start) * extension;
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
