using Vorel.Patterns.GameEvents;

namespace Velmora.Stage;

/// <summary>Shown when all petals are found: the flower leaves its ring and opens, large, in the middle of the screen.</summary>
sealed class VictoryFlower : Component
{
    const float FlightTime = 0.6f, BloomTime = 0.45f, MinScale = 0.22f, Height = 205, Size = 0.86f;

    [Stored] public Node m_Ring = null!, m_Flower = null!, m_Rays = null!;
    [Stored] public Node[] m_Petals = [];                                // outer ones first
    [Stored] public Sound? m_Fanfare;

    float elapsed = -1;
    Vector3 start;

    protected override void OnCreated()
    {
        GameEvents.Register(CustomGameEvent.OnBreakAwayInitiated, this);
        m_Flower.Active = false;
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnBreakAwayInitiated, this);

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
        (elapsed, start, m_Flower.Active) = (0, m_Ring.Position, true);
        UpdatePose();                                                    // this frame is drawn without another update
        if (m_Fanfare != null) Vorel.Audio.AudioManager.Current?.PlayUISFX(m_Fanfare);
    }

    // Uses real time, because the ride runs in slow motion now.
    protected override void OnFrame()
    {
        if (elapsed < 0) return;
        elapsed += Time.RealDelta;
        UpdatePose();
    }

    void UpdatePose()
    {
        float progress = SmoothStep(0, FlightTime, elapsed);
        m_Flower.Position = Vector3.Lerp(start, m_Flower.Parent!.ToWorld(V(0, Height, 0)), progress) with { Z = m_Flower.Position.Z };
        m_Flower.LocalScale = new(Mix(MinScale, Size, progress));
        for (int i = 0; i < m_Petals.Length; i++)
        {
            float open = EaseOutElastic((elapsed - FlightTime * 0.7f - i * 0.09f) / BloomTime);
            m_Petals[i].LocalScale = new(Mix(0.45f, 1, open));
            m_Petals[i].LocalAngles = V(0, 0, 40 * (1 - open) * (i % 2 * 2 - 1) + 3 * MathF.Sin(elapsed * 2 + i));
        }
        m_Rays.LocalScale = new(1.7f * EaseOutElastic((elapsed - FlightTime) / BloomTime));
        m_Rays.LocalAngles = V(0, 0, elapsed * 25);
    }

    // Overshoots slightly and settles.
    static float EaseOutElastic(float t) => t <= 0 ? 0 : t >= 1 ? 1 : 1 - MathF.Cos(t * 4.4f) * MathF.Exp(-3.5f * t) * (1 - t);

    public static void Make(Node ui, PetalMeter meter)
    {
        var it = new Node("WonFlower", ui).Add<VictoryFlower>();
        it.m_Ring = meter.Node;
        it.m_Flower = new Node("Flower", it.Node) { LocalPosition = V(0, 0, -60) };
        it.m_Rays = Ui.Sprite(it.m_Flower, "Rays", "Rays", 0, 0, 55, RideAtlas.Path).Node;             // behind any popup that opens meanwhile
        var rings = Enumerable.Range(0, RideAtlas.VictoryFlowerLayers)
            .Select(i => Ui.Sprite(it.m_Flower, "Ring" + i, "Won" + i, 0, 0, -i * 0.2f, RideAtlas.Path)).ToList();
        it.m_Petals = [.. rings.Select(ring => ring.Node)];
        HorseFlowerTint.AddTo(it.Node, rings.SkipLast(1).Select((ring, i) => (ring, 0.06f + 0.25f * i)));
        TouchFeedback.Make(it.m_Flower, V(0, 0, -3), 260, it.m_Flower, "Stable_ItemIn");
        it.m_Fanfare = Sounds.Effect("Ride_Flower");
    }
}
