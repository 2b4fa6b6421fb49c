using Vorel.Patterns.GameEvents;

namespace Velmora.Stage;

/// <summary>All petals are found: the flower leaves its ring and opens, large, in the middle of the picture.</summary>
sealed class WonFlower : Component
{
    const float WayTime = 0.6f, RingTime = 0.45f, Smallest = 0.22f, Height = 205, Size = 0.86f;

    [Stored] public Node m_Ring = null!, m_Flower = null!, m_Rays = null!;
    [Stored] public Node[] m_Petals = [];                                // outer ones first
    [Stored] public Sound? m_Fanfare;

    float age = -1;
    Vector3 start;

    protected override void OnCreated()
    {
        GameEvents.Register(CustomGameEvent.OnBreakAwayInitiated, this);
        m_Flower.Active = false;
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnBreakAwayInitiated, this);

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
        (age, start, m_Flower.Active) = (0, m_Ring.Position, true);
        Place();                                                         // this frame is drawn without another step
        if (m_Fanfare != null) Vorel.Audio.AudioManager.Current?.PlayUISFX(m_Fanfare);
    }

    // In real time: the ride's runs slowly now.
    protected override void OnFrame()
    {
        if (age < 0) return;
        age += Time.RealDelta;
        Place();
    }

    void Place()
    {
        float way = Smooth(0, WayTime, age);
        m_Flower.Position = Vector3.Lerp(start, m_Flower.Parent!.ToWorld(V(0, Height, 0)), way) with { Z = m_Flower.Position.Z };
        m_Flower.LocalScale = new(Mix(Smallest, Size, way));
        for (int i = 0; i < m_Petals.Length; i++)
        {
            float open = Sprung((age - WayTime * 0.7f - i * 0.09f) / RingTime);
            m_Petals[i].LocalScale = new(Mix(0.45f, 1, open));
            m_Petals[i].LocalAngles = V(0, 0, 40 * (1 - open) * (i % 2 * 2 - 1) + 3 * MathF.Sin(age * 2 + i));
        }
        m_Rays.LocalScale = new(1.7f * Sprung((age - WayTime) / RingTime));
        m_Rays.LocalAngles = V(0, 0, age * 25);
    }

    // Goes a little too far and comes back.
    static float Sprung(float t) => t <= 0 ? 0 : t >= 1 ? 1 : 1 - MathF.Cos(t * 4.4f) * MathF.Exp(-3.5f * t) * (1 - t);

    public static void Make(Node signs, PetalMeter meter)
    {
        var it = new Node("WonFlower", signs).Add<WonFlower>();
        it.m_Ring = meter.Node;
        it.m_Flower = new Node("Flower", it.Node) { LocalPosition = V(0, 0, -60) };
        it.m_Rays = Ui.Picture(it.m_Flower, "Rays", "Rays", 0, 0, 55, RideAtlas.Path).Node;            // behind a page that opens meanwhile
        var rings = Enumerable.Range(0, RideAtlas.WonRings).Select(i => Ui.Picture(it.m_Flower, "Ring" + i, "Won" + i, 0, 0, -i * 0.2f, RideAtlas.Path)).ToList();
        it.m_Petals = [.. rings.Select(ring => ring.Node)];
        HorsesFlower.Dye(it.Node, rings.SkipLast(1).Select((ring, i) => (ring, 0.06f + 0.25f * i)));
        TouchAnswer.Make(it.m_Flower, V(0, 0, -3), 260, it.m_Flower, "Stable_ItemIn");
        it.m_Fanfare = Sounds.Of("Ride_Flower");
    }
}
