using Vorel.Audio;

namespace Velmora.Stage;

/// <summary>Round bursts of petals, each with its sound.</summary>
sealed class Firework : Component
{
    [Stored] public List<Sound> Bangs = [];
    Particles? petals;
    float elapsed;
    int nextBurst;
    static int nextSound;                                           // shared, so that consecutive bursts sound different

    /// <summary>unit: scales a burst, whose petals fly 2 to 6 units far. times: seconds at which a burst starts.</summary>
    public static Particles Make(Node node, Vector3 color, float unit, params float[] times)
    {
        var it = node.Add<Particles>();
        it.PlaysAtStart = false;
        it.Loops = false;
        it.Duration = times[^1] + 2;
        it.EmissionRate = 0;
        it.MaxParticles = 260;
        foreach (float time in times) it.Bursts.Add((time, 76, 90));
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = 0.1f * unit;
        it.StartSpeed = ParticleValue.Between(1.8f * unit, 3.1f * unit);
        it.Gravity = 0.07f * unit;
        it.Lifetime = ParticleValue.Between(1.3f, 2);
        it.StartSize = ParticleValue.Between(0.34f * unit, 0.62f * unit);
        it.StartAngle = ParticleValue.Between(0, 360);
        it.Spin = ParticleValue.Between(-120, 120);
        it.Tint(color, Mix(color, Vector3.One, 0.5f));
        it.Fade(0.7f);
        it.SizeOverLifetime = new((0, 0.4f), (0.15f, 1), (1, 0.7f));
        it.SharedMaterial = PetalTexture.Material("Firework");
        node.Add<Firework>().Bangs = Sounds.All("Treetop_Firework");
        return it;
    }

    // Plays each sound when its burst starts: a delayed effect would replace the one that is still waiting.
    protected override void OnFrame()
    {
        if ((petals ??= Node.Get<Particles>()) is not { IsPlaying: true } it)
        {
            (elapsed, nextBurst) = (0, 0);
            return;
        }
        for (; nextBurst < it.Bursts.Count && it.Bursts[nextBurst].Item1 <= elapsed; nextBurst++)
            AudioManager.Instance.PlaySFX(Bangs.ElementAtOrDefault(nextSound++ % 3));
        elapsed += Engine.Time.Delta;
    }
}
