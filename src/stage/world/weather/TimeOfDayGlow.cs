namespace Velmora.Stage;

/// <summary>A light in the air at certain times of day in clear weather, which fades in and out slowly.</summary>
sealed class TimeOfDayGlow : Component
{
    const float Seconds = 6;

    /// <summary>Alpha of the light for each eTimeOfDay.</summary>
    [Stored] public float[] m_Strength = [];
    [Stored] public Color m_Color = new(1, 1, 1);

    float seen;

    /// <summary>Creates a material of its own, so that nothing else fades with it.</summary>
    public static Node AddTo(string name, Node parent, Vector3 color, params float[] strength)
    {
        var it = new Node(name, parent);
        var look = it.Add<MeshRenderer>();
        look.Mesh = Resources.LoadRequired<Mesh>("Shapes/Ride/" + name);
        look.SharedMaterial = new Material(Shader.Find("Velmora/" + name)!) { Name = name };
        look.SharedMaterial.Tint = new(1, 1, 1, 0);
        look.Enabled = false;
        var glow = it.Add<TimeOfDayGlow>();
        glow.m_Strength = strength;
        glow.m_Color = ToColor(color);
        return it;
    }

    protected override void OnFrame()
    {
        float goal = Daylight.IsClear ? m_Strength[(int)Daylight.Hour] : 0;
        if (seen == goal) return;
        seen = Maths.Towards(seen, goal, Time.Delta / Seconds);
        var look = Node.Get<MeshRenderer>()!;
        look.Enabled = seen > 0;
        look.Material.Tint = m_Color with { A = seen };
    }
}
