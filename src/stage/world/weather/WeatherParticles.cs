namespace Velmora.Stage;

/// <summary>Particles that fall or drift. Rate: how many per second; StretchLength: draws them as streaks along their path.
/// Velocity and BoxSize are in the axes of the particle system: across the road, along it (below 0 is toward the rider), and down.</summary>
sealed record WeatherParticles(string Name, float Rate, float Size, float Speed, float Lifetime, int Color, float Alpha, float StretchLength = 0,
    Vector3 Velocity = default, Vector3 BoxSize = default, bool IsLeaf = false)
{
    public static WeatherParticles[] Of(string weather) => weather switch
    {
        "LIGHT_RAIN" => [Rain(380, 0.52f)],
        "RAIN" => [Rain(760, 0.62f)],
        "STORM" => [Rain(900, 0.62f)],
        "DRY_STORM" => [new("Leaves", 60, 0.26f, 3, 4, 0xE08A4A, 0.95f, 0, V(-7, -7, 2.5f), V(34, 30, 12), IsLeaf: true)],
        "SAND_STORM" => [new("Grains", 420, 0.055f, 0.6f, 1.2f, 0xFFE4B0, 0.7f, 9, V(-19, 0, -5), V(34, 24, 9))],
        "SNOW" => [new("Flakes", 300, 0.13f, 3, 2.6f, 0xFFFFFF, 0.95f, 0, V(-0.8f, -2, 2), V(26, 26, 7)),
        new("LargeFlakes", 60, 0.24f, 3, 2.6f, 0xFFFFFF, 0.8f, 0, V(-1, -2, 2), V(24, 20, 7))],
        "MIST" => [new("Wisps", 3, 7, 0.3f, 7, 0xFFFFFF, 0.24f, 0, V(-0.6f, -6, 0), V(44, 60, 3))],
        "FINE" => [new("Pollen", 7, 0.09f, 0.3f, 5, 0xFFF6D0, 0.7f, 0, V(-0.5f, -3, 0.3f), V(26, 30, 5))],
        _ => [],
    };

    static WeatherParticles Rain(float rate, float alpha) => new("Rain", rate, 0.037f, 24, 0.60f, 0xE4ECFF, alpha, 34, default, V(24, 20, 2));

    /// <summary>The box is in front of the rider; the z axis of the particle system points down.</summary>
    public Particles Make(Node root)
    {
        var particles = new Node(Name, root) { LocalPosition = new(0, 8, 11), LocalAngles = new(90, 0, 0) }.Add<Particles>();
        particles.EmissionRate = Rate;
        particles.StartSize = new ParticleValue { Mode = ParticleValueMode.TwoConstants, Min = Size * 0.7f, Max = Size * 1.3f, Factor = 1 };
        particles.StartSpeed = Speed;
        particles.Lifetime = Lifetime;
        particles.EmissionShape = Particles.Shape.Box;
        particles.BoxSize = BoxSize;
        particles.Velocity = Velocity;
        particles.MaxParticles = (int)(Rate * Lifetime * 1.3f) + 8;
        particles.IsStretched = StretchLength > 0;
        particles.StretchLength = StretchLength;
        particles.IsPrewarmed = true;
        particles.PlaysAtStart = false;                                                    // the weather starts it
        particles.SharedMaterial = new Material(Shader.Find("particles")!) { Name = Name };
        particles.SharedMaterial.Set("_NearFade", MathF.Max(2, Size * 2));
        if (IsLeaf)
        {
            particles.SharedMaterial.Set("_Leaf", 1);
            (particles.StartAngle, particles.Spin) = (ParticleValue.Between(0, 360), ParticleValue.Between(-240, 240));
        }
        particles.Tint(Color, Color, Alpha);
        particles.Fade(0.15f, 0.8f);
        return particles;
    }
}
