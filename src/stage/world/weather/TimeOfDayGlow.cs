namespace Velmora.Stage;

/// <summary>A light in the air at certain times of day in clear weather, which fades in and out slowly.</summary>
sealed class TimeOfDayGlow : Component
{
    const float FadeTime = 6;

    /// <summary>Alpha of the light for each eTimeOfDay.</summary>
    [Stored] public float[] Strength = [];
    [Stored] public Color Color = new(1, 1, 1);

    float alpha;

    /// <summary>Creates a material of its own, so that nothing else fades with it.</summary>
    public static Node AddTo(string name, Node parent, Vector3 color, params float[] strength)
    {
        var node = new Node(name, parent);
        var renderer = node.Add<MeshRenderer>();
        renderer.Mesh = Resources.LoadRequired<Mesh>("Shapes/Ride/" + name);
        renderer.SharedMaterial = new Material(Shader.Find("Velmora/" + name)!) { Name = name };
        renderer.SharedMaterial.Tint = new(1, 1, 1, 0);
        renderer.Enabled = false;
        var glow = node.Add<TimeOfDayGlow>();
        glow.Strength = strength;
        glow.Color = ToColor(color);
        return node;
    }

    protected override void OnFrame()
    {
        float target = Daylight.IsClear ? Strength[(int)Daylight.TimeOfDay] : 0;
        if (alpha == target) return;
        alpha = Maths.Towards(alpha, target, Time.Delta / FadeTime);
        var renderer = Node.Get<MeshRenderer>()!;
        renderer.Enabled = alpha > 0;
        renderer.Material.Tint = Color with { A = alpha };
    }
}
