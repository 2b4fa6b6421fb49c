using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Small particles in the wind. Rate: how many per second.</summary>
readonly record struct DriftParticles(string Name, float Rate, float Size, int One, int Other, float Alpha);

/// <summary>What drifts through the air of each biome in fine or misty weather.</summary>
static class AmbientParticles
{
    public static AmbienceController Make(Node node)
    {
        var it = node.Add<AmbienceController>();
        it.m_AllowableWeathers = ["FINE", "MIST"];
        it.m_AllowableTimesOfDay = [.. Enum.GetValues<eTimeOfDay>()];
        it.m_BiomeParticles.Fill([.. BiomeLook.All.Select(look => (look.Id.Value, Of(node, look.Drift)))]);
        return it;
    }

    static List<ParticleSystemController> Of(Node node, DriftParticles drift)
    {
        var (name, rate, size, one, other, alpha) = drift;
        var it = new Node(name, node) { LocalPosition = new(0, 3.4f, 15) }.Add<Particles>();
        it.EmissionRate = rate;
        it.Lifetime = 5;
        it.StartSpeed = 0.3f;
        it.StartSize = new ParticleValue { Mode = ParticleValueMode.TwoConstants, Min = size * 0.6f, Max = size * 1.4f, Factor = 1 };
        it.EmissionShape = Particles.Shape.Box;
        it.BoxSize = V(26, 7, 26);
        it.Velocity = V(-1.1f, -0.5f, -3);
        it.MaxParticles = 80;
        it.PlaysAtStart = false;
        it.StartsWarm = true;
        it.SharedMaterial = new Material(Shader.Find("particles")!) { Name = name };
        it.Tint(one, other, alpha);
        it.Fade(0.2f, 0.8f);
        return [new() { m_ParticleSystem = it }];
    }
}
