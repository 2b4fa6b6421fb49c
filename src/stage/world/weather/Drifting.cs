using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>What the wind carries in each biome on a fine day, and the lights of its nights.</summary>
static class Drifting
{
    public static AmbienceController Make(Node node)
    {
        var it = node.Add<AmbienceController>();
        it.m_AllowableWeathers = ["FINE", "MIST"];
        it.m_AllowableTimesOfDay = [.. Enum.GetValues<eTimeOfDay>()];
        it.m_BiomeParticles.Fill(
            ("EVERBLOOM_WOODS", Of(node, "Petals", 12, 0.13f, 0xFFB0D0, 0xFFE4F0, 0.95f)),
            ("FLOWER_FIELDS", Of(node, "Seeds", 9, 0.09f, 0xFFFFFF, 0xFFF0B0, 0.9f)),
            ("TUNDRA_FOREST", Of(node, "Glitter", 16, 0.05f, 0xFFFFFF, 0xC8F4FF, 0.9f)), ("DESERT", Of(node, "Dust", 8, 0.07f, 0xFFE0B0, 0xFFC080, 0.6f)),
            ("JUNGLE", Of(node, "Fireflies", 11, 0.09f, 0xE8FF9A, 0xFFF08A, 0.95f)));
        return it;
    }

    static List<ParticleSystemController> Of(Node node, string name, float rate, float size, int one, int other, float alpha)
    {
        var it = new Node(name, node) { LocalPosition = new(0, 3.4f, 15) }.Add<Particles>();
        it.OverTime = rate;
        it.Lifetime = 5;
        it.StartSpeed = 0.3f;
        it.StartSize = new Amount { Mode = Spread.TwoConstants, Min = size * 0.6f, Max = size * 1.4f, Factor = 1 };
        it.From = Particles.Shape.Box;
        it.BoxSize = V(26, 7, 26);
        it.Velocity = V(-1.1f, -0.5f, -3);
        it.Most = 80;
        it.PlaysAtStart = false;
        it.StartsWarm = true;
        it.SharedMaterial = new Material(Shader.Find("particles")!) { Name = name };
        (it.ColorLow, it.ColorHigh) = (new((0, Ink(Hex(one), alpha))), new((0, Ink(Hex(other), alpha))));
        it.ColorOverLife = new((0, new(1, 1, 1, 0)), (0.2f, new(1, 1, 1)), (0.8f, new(1, 1, 1)), (1, new(1, 1, 1, 0)));
        return [new() { m_ParticleSystem = it }];
    }
}
