namespace Velmora.Stage;

/// <summary>Outlined texts, amounts that grow and fade, bursts of particles.</summary>
static class UiEffects
{
    /// <summary>Readable on any background.</summary>
    public static WorldText OutlinedText(Node label, int color = 0x5A2A5A, float width = 0.10f)
    {
        var text = label.GetOrAdd<WorldText>();
        var material = text.SharedMaterial = new(Shader.Find("text")!) { Name = "Rimmed" };              // a private copy would die with the template
        material.Set("_OutlineWidth", width);
        material.Set("_OutlineColor", ToColor(Hex(color)));
        return text;
    }

    /// <summary>The amount that a present paid; it grows and fades.</summary>
    public static TrophyCollectionCounter FloatingAmount(Node parent, Vector3 position, float seconds, float targetScale)
    {
        var it = new Node("Plus", parent) { LocalPosition = position }.Add<TrophyCollectionCounter>();
        it.m_Text = Ui.Label(it.Node, "Amount", "+50", 0, 0, 200, 70, 44, 0xFFE27A).Node.Get<WorldText>()!;
        OutlinedText(it.m_Text.Node);
        (it.m_Duration, it.m_TargetScale) = (seconds, new(targetScale));
        return it;
    }

    /// <summary>A short burst, flat in front of a sprite.</summary>
    public static Particles Burst(Node parent, int minColor, int maxColor, int count, float size, float speed)
    {
        var it = RideRider.PuffParticles(new Node("Burst", parent) { LocalPosition = V(0, 0, -12) }, "Burst", size, 0.7f);
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = 16;
        it.StartSpeed = ParticleValue.Between(speed * 0.4f, speed);
        it.Gravity = 18;
        it.Loops = false;
        it.Duration = 0.1f;
        it.Bursts = [(0, count, count + count / 3)];
        it.Tint(minColor, maxColor);
        it.Fade(0.5f);
        it.SizeOverLifetime = new((0, 1), (1, 0.3f));
        return it;
    }
}
