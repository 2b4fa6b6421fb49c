using Vorel.Flow;
using Vorel.Patterns.GameEvents;

namespace Velmora.Stage;

/// <summary>Shown when all petals are found: the flower leaves its ring and opens, large, in the middle of the screen.</summary>
sealed class VictoryFlower : Component
{
    const float FlightTime = 0.6f, BloomTime = 0.45f, MinScale = 0.22f, Height = 205, Size = 0.86f;

    [Stored] public Node Ring = null!, Flower = null!, Rays = null!;
    [Stored] public Node[] Petals = [];                                  // outer ones first
    [Stored] public Sound? Fanfare;

    float elapsed = -1;
    Vector3 start;

    protected override void OnCreated()
    {
        GameEvents.Register(CustomGameEvent.OnBreakAwayInitiated, this);
        Flower.Active = false;
    }

    protected override void OnDestroyed() => GameEvents.Unregister(CustomGameEvent.OnBreakAwayInitiated, this);

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
        (elapsed, start, Flower.Active) = (0, Ring.Position, true);
        UpdatePose();                                                    // this frame is drawn without another update
        if (Fanfare != null) Vorel.Audio.AudioManager.Current?.PlayUISFX(Fanfare);
    }

    // Uses real time, because the ride runs in slow motion now.
    protected override void OnFrame()
    {
        if (elapsed < 0) return;
        elapsed += Time.RealDelta;
        Flower.Active = FlowManager.Current?.CurrentView is null or GameSceneView or DoubleEmbersPopupView;         // else it would cover a question for adults
        UpdatePose();
    }

    void UpdatePose()
    {
        float progress = SmoothStep(0, FlightTime, elapsed);
        Flower.Position = Vector3.Lerp(start, Flower.Parent!.ToWorld(V(0, Height, 0)), progress) with { Z = Flower.Position.Z };
        Flower.LocalScale = new(Mix(MinScale, Size, progress));
        for (int i = 0; i < Petals.Length; i++)
        {
            float open = EaseOutElastic((elapsed - FlightTime * 0.7f - i * 0.09f) / BloomTime);
            Petals[i].LocalScale = new(Mix(0.45f, 1, open));
            Petals[i].LocalAngles = V(0, 0, 40 * (1 - open) * (i % 2 * 2 - 1) + 3 * MathF.Sin(elapsed * 2 + i));
        }
        Rays.LocalScale = new(1.7f * EaseOutElastic((elapsed - FlightTime) / BloomTime));
        Rays.LocalAngles = V(0, 0, elapsed * 25);
    }

    // Overshoots slightly and settles.
    static float EaseOutElastic(float t) => t <= 0 ? 0 : t >= 1 ? 1 : 1 - MathF.Cos(t * 4.4f) * MathF.Exp(-3.5f * t) * (1 - t);

    public static void Make(Node ui, PetalMeter meter)
    {
        var it = new Node("WonFlower", ui).Add<VictoryFlower>();
        it.Ring = meter.Node;
        it.Flower = new Node("Flower", it.Node) { LocalPosition = V(0, 0, -60) };
        it.Rays = Ui.Sprite(it.Flower, "Rays", "Rays", 0, 0, 55, RideAtlas.Path).Node;                 // behind any popup that opens meanwhile
        var rings = Enumerable.Range(0, RideAtlas.VictoryFlowerLayers)
            .Select(i => Ui.Sprite(it.Flower, "Ring" + i, "Won" + i, 0, 0, -i * 0.2f, RideAtlas.Path)).ToList();
        it.Petals = [.. rings.Select(ring => ring.Node)];
        HorseFlowerTint.AddTo(it.Node, rings.SkipLast(1).Select((ring, i) => (ring, 0.06f + 0.25f * i)));
        TouchFeedback.Make(it.Flower, V(0, 0, -3), 260, it.Flower, "Stable_ItemIn");
        it.Fanfare = Sounds.Effect("Ride_Flower");
    }
}
