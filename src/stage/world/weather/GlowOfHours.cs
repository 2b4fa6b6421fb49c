namespace Velmora.Stage;

/// <summary>A light in the air that belongs to some hours of clear days: it comes and goes slowly.</summary>
sealed class GlowOfHours : Component
{
    const float Seconds = 6;

    /// <summary>For each hour of the day.</summary>
    [Stored] public float[] m_Strength = [];
    [Stored] public Color m_Color = new(1, 1, 1);

    float seen;

    /// <summary>Its material is new: nobody else's may fade with it.</summary>
    public static Node Hang(string name, Node parent, Vector3 ink, params float[] strength)
    {
        var it = new Node(name, parent);
        var look = it.Add<MeshRenderer>();
        look.Mesh = Resources.Need<Mesh>("Shapes/Ride/" + name);
        look.SharedMaterial = new Material(Shader.Find("Velmora/" + name)!) { Name = name };
        look.SharedMaterial.Tint = new(1, 1, 1, 0);
        look.Enabled = false;
        var glow = it.Add<GlowOfHours>();
        glow.m_Strength = strength;
        glow.m_Color = Ink(ink);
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
