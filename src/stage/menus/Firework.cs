using Vorel.Audio;

namespace Velmora.Stage;

/// <summary>Round bursts of petals. Each is heard when it is seen.</summary>
sealed class Firework : Component
{
    [Stored] public List<Sound> m_Bangs = [];
    Particles? petals;
    float age;
    int next;
    static int turn;                                                // whichever bursts next sounds unlike the one before

    /// <summary>As wide as three units, with a burst at each of these seconds.</summary>
    public static Particles Make(Node node, Vector3 ink, float unit, params float[] times)
    {
        var it = node.Add<Particles>();
        it.PlaysAtStart = false;
        it.Loops = false;
        it.Duration = times[^1] + 2;
        it.OverTime = 0;
        it.Most = 260;
        foreach (float time in times) it.Bursts.Add((time, 76, 90));
        it.From = Particles.Shape.Sphere;
        it.Radius = 0.1f * unit;
        it.StartSpeed = Amount.Between(1.8f * unit, 3.1f * unit);
        it.Gravity = 0.07f * unit;
        it.Lifetime = Amount.Between(1.3f, 2);
        it.StartSize = Amount.Between(0.34f * unit, 0.62f * unit);
        it.StartAngle = Amount.Between(0, 360);
        it.Spin = Amount.Between(-120, 120);
        it.Tint(ink, Mix(ink, Vector3.One, 0.5f));
        it.Fade(0.7f);
        it.SizeOverLife = new((0, 0.4f), (0.15f, 1), (1, 0.7f));
        it.SharedMaterial = PetalPicture.Material("Firework");
        node.Add<Firework>().m_Bangs = Sounds.All("Treetop_Firework");
        return it;
    }

    // A delayed effect takes the place of the one that waits, so each is played when its time has come.
    protected override void OnFrame()
    {
        if ((petals ??= Node.Get<Particles>()) is not { IsPlaying: true } it)
        {
            (age, next) = (0, 0);
            return;
        }
        for (; next < it.Bursts.Count && it.Bursts[next].Item1 <= age; next++)
            AudioManager.Instance.PlaySFX(m_Bangs.ElementAtOrDefault(turn++ % 3));
        age += Engine.Time.Delta;
    }
}
