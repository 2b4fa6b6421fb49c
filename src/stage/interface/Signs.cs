namespace Velmora.Stage;

/// <summary>What makes numbers and pictures stand out from whatever lies behind them.</summary>
static class Signs
{
    /// <summary>Readable on every ground.</summary>
    public static WorldText Rimmed(Node label, int ink = 0x5A2A5A, float width = 0.10f)
    {
        var text = label.GetOrAdd<WorldText>();
        var look = text.SharedMaterial = new(Shader.Find("text")!) { Name = "Rimmed" };                  // an own copy would go with the template
        look.Set("_OutlineWidth", width);
        look.Set("_OutlineColor", Ink(Hex(ink)));
        return text;
    }

    /// <summary>What a present paid, larger and paler.</summary>
    public static TrophyCollectionCounter Plus(Node parent, Vector3 place, float seconds, float grown)
    {
        var it = new Node("Plus", parent) { LocalPosition = place }.Add<TrophyCollectionCounter>();
        it.m_Text = Ui.Label(it.Node, "Amount", "+50", 0, 0, 200, 70, 44, 0xFFE27A).Node.Get<WorldText>()!;
        Rimmed(it.m_Text.Node);
        (it.m_Duration, it.m_TargetScale) = (seconds, new(grown));
        return it;
    }

    /// <summary>Lies flat before a sign and is gone at once.</summary>
    public static Particles Flash(Node parent, int low, int high, int count, float size, float speed)
    {
        var it = RideRider.Puff(new Node("Burst", parent) { LocalPosition = V(0, 0, -12) }, "Burst", size, 0.7f);
        it.From = Particles.Shape.Sphere;
        it.Radius = 16;
        it.StartSpeed = Amount.Between(speed * 0.4f, speed);
        it.Gravity = 18;
        it.Loops = false;
        it.Duration = 0.1f;
        it.Bursts = [(0, count, count + count / 3)];
        it.Tint(low, high);
        it.Fade(0.5f);
        it.SizeOverLife = new((0, 1), (1, 0.3f));
        return it;
    }
}
