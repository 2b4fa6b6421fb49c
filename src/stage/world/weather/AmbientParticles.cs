using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Small particles in the wind. Rate: how many per second.</summary>
readonly record struct DriftParticles(string Name, float Rate, float Size, int FirstColor, int SecondColor, float Alpha);

/// <summary>What drifts through the air of each biome in fine or misty weather.</summary>
static class AmbientParticles
{
    public static AmbienceController Make(Node node)
    {
        var controller = node.Add<AmbienceController>();
        controller.m_AllowableWeathers = ["FINE", "MIST"];
        controller.m_AllowableTimesOfDay = [.. Enum.GetValues<eTimeOfDay>()];
        controller.m_BiomeParticles.Fill([.. BiomeLook.All.Select(look => (look.Id.Value, Of(node, look.Drift)))]);
        return controller;
    }

    static List<ParticleSystemController> Of(Node node, DriftParticles drift)
    {
        var (name, rate, size, firstColor, secondColor, alpha) = drift;
        var particles = new Node(name, node) { LocalPosition = new(0, 3.4f, 15) }.Add<Particles>();
        particles.EmissionRate = rate;
        particles.Lifetime = 5;
        particles.StartSpeed = 0.3f;
        particles.StartSize = new ParticleValue { Mode = ParticleValueMode.TwoConstants, Min = size * 0.6f, Max = size * 1.4f, Factor = 1 };
        particles.EmissionShape = Particles.Shape.Box;
        particles.BoxSize = V(26, 7, 26);
        particles.Velocity = V(-1.1f, -0.5f, -3);
        particles.MaxParticles = 80;
        particles.PlaysAtStart = false;
        particles.IsPrewarmed = true;
        particles.SharedMaterial = new Material(Shader.Find("particles")!) { Name = name };
        particles.Tint(firstColor, secondColor, alpha);
        particles.Fade(0.2f, 0.8f);
        return [new() { m_ParticleSystem = particles }];
    }
}
