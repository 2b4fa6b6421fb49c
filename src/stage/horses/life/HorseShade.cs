namespace Velmora.Stage;

/// <summary>The horse's shadow falls on the ground below it: a few round limbs along the bones, seen from where the sun stands.</summary>
sealed class HorseShade : Component
{
    const float RoadHeight = 0.1f;      // a rider on the road counts as this high above the track's ground
    const float Dark = 0.36f, Soft = 1.5f, Lowest = 0.2f;

    // From one joint to another and a part of the way further. Four go into one value of the shader.
    static readonly (int from, int to, float beyond, float girth)[] limbs =
    [
        (Bone.Pelvis, Bone.Chest, 0.15f, 0.33f), (Bone.Chest, Bone.Head, 0, 0.22f), (Bone.Head, Bone.Jaw, 0.8f, 0.22f), (Bone.Tail, Bone.Tail + 3, 0.2f, 0.12f),
        (Bone.ForeL, Bone.ForeL + 1, 0, 0.12f), (Bone.ForeR, Bone.ForeR + 1, 0, 0.12f), (Bone.HindL, Bone.HindL + 1, 0, 0.15f), (Bone.HindR, Bone.HindR + 1, 0, 0.15f),
        (Bone.ForeL + 1, Bone.ForeL + 2, 0.4f, 0.09f), (Bone.ForeR + 1, Bone.ForeR + 2, 0.4f, 0.09f),
        (Bone.HindL + 1, Bone.HindL + 2, 0.4f, 0.09f), (Bone.HindR + 1, Bone.HindR + 2, 0.4f, 0.09f),
    ];
    static readonly Property[] places = ["_Trunk", "_Thighs", "_Shins"];
    static readonly Property girths = "_Girths", side = "_Side", along = "_Along", dark = "_Dark";

    /// <summary>A node that lies on the ground. Without one it is where the rider says, or where the horse stands.</summary>
    [Stored] public Node? m_Ground;

    [Stored] public Node[] m_Joints = [];
    [Stored] public float m_Size = 1;

    Node? horse;
    IRunner? runner;
    HorseVeil? veil;

    public void Follow(HorseRig rig, float size) => (m_Joints, m_Size) = (rig.Posed, size);

    protected override void OnCreated()
    {
        horse = Node.FindUp<CharacterBehaviour>()?.Node;
        runner = Node.FindUp<IRunner>();
        veil = horse?.Get<HorseVeil>();
    }

    protected override void OnLateFrame()
    {
        var ground = m_Ground ?? horse ?? Node;
        Vector3 place = ground.Position, up = ground.Up;
        if (m_Ground == null && runner != null)
        {
            place.Y = runner.Slope.Position.Y - MathF.Max(0, runner.Height - RoadHeight);
            up = runner.Slope.Up;
        }
        if (Node.Get<Renderer>() is not { SharedMaterial: not null } renderer) return;
        place += up * 0.03f;
        Cast(renderer.Material, place, up, Vector3.Normalize(Surroundings.Sun));
        renderer.Material.Set(dark, Dark * (veil?.Shown ?? 1));      // it fades with the horse and does not flicker either
    }

    void Cast(Material material, Vector3 place, Vector3 up, Vector3 sun)
    {
        // Across the light, where each limb is as thick as the shadow that it throws.
        Vector3 x = Vector3.Normalize(Vector3.Cross(up, sun)), y = Vector3.Cross(sun, x);
        Vector2 low = new(float.MaxValue), high = new(float.MinValue);
        Matrix4x4 thick = default, four = default;
        for (int i = 0; i < limbs.Length; i++)
        {
            var (from, to, beyond, girth) = limbs[i];
            girth *= m_Size;
            Vector3 start = m_Joints[from].Position - place, end = m_Joints[to].Position - place;
            end += (end - start) * beyond;
            Vector2 a = new(Vector3.Dot(start, x), Vector3.Dot(start, y)), b = new(Vector3.Dot(end, x), Vector3.Dot(end, y));
            low = Vector2.Min(low, Vector2.Min(a, b) - new Vector2(girth * Soft));
            high = Vector2.Max(high, Vector2.Max(a, b) + new Vector2(girth * Soft));
            thick[i / 4, i % 4] = 1 / (girth * girth);
            (four[i % 4, 0], four[i % 4, 1], four[i % 4, 2], four[i % 4, 3]) = (a.X, a.Y, b.X, b.Y);
            if (i % 4 == 3) material.Set(places[i / 4], four);
        }
        material.Set(girths, thick);
        material.Set(side, new Vector4(x, -Vector3.Dot(x, place)));
        material.Set(along, new Vector4(y, -Vector3.Dot(y, place)));

        // As much of the ground as they reach; a low sun throws far.
        Vector3 away = Vector3.Cross(up, x);
        float steep = MathF.Max(Lowest, Vector3.Dot(up, sun));
        Vector2 middle = (low + high) / 2, size = high - low;
        Node.Position = place + x * middle.X + away * (middle.Y / steep);
        Node.Rotation = Maths.Looking(-up, away);
        Node.LocalScale = V(size.X, size.Y / steep, 1);
    }
}
