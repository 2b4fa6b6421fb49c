using Engine;
using Vorel.Sprites;

namespace Velmora.Tests.Game.Track;

/// Items to collect, and the meters that count them.
public sealed class MeterTests : IDisposable
{
    static readonly float[] flat = [0, 0, 0];
    readonly TrackFixture fixture = new();

    public void Dispose() => fixture.Dispose();

    static List<ItemCellCache> Cells(int count) => [.. Enumerable.Range(0, count).Select(lane => new ItemCellCache(null!, lane, 0))];

    [Fact]
    public void One_heart_at_a_time_and_none_on_endless_rides()
    {
        var hearts = TrackFixture.CreateGenerator<HeartGenerator>();
        var rider = TrackFixture.CreateRider();
        hearts.Initialize(rider);
        int Placed() => hearts.ItemsInUse.TryGetValue("Heart", out var inUse) ? inUse.Count : 0;
        rider.m_HealthUI.m_PlayerHealth = 4;
        for (int i = 0; i < 50; i++) hearts.SpawnLife(default, default, Cells(3), true, flat);
        Assert.Equal(0, Placed());                                             // endless rides end when the hearts are used up
        for (int i = 0; i < 50; i++) hearts.SpawnLife(default, default, Cells(3), false, flat);
        Assert.Equal(1, Placed());
    }

    [Fact]
    public void Petals_replace_every_cell_of_an_obstacle()
    {
        var obstacles = TrackFixture.CreateGenerator<ObstacleGenerator>();
        obstacles.SpawnObstacle(new(0, 0, 30), new(0, 0, 3), [new("BOULDER", 0.5f, 0)], flat);
        var petals = TrackFixture.CreateGenerator<PetalGenerator>();
        petals.m_PetalTypeToPath.Add(SegmentLaneCell.eType.PETAL_INDIVIDUAL, ["PETAL_INDIVIDUAL"]);
        petals.SpawnReplacePetal((LethalObstacle)obstacles.ItemsInUse["Boulder"][0], SegmentLaneCell.eType.PETAL_GROUP);
        var placed = petals.ItemsInUse["PETAL_INDIVIDUAL"].Cast<Petal>().ToArray();
        Assert.Equal([-2.6f, 0], placed.Select(it => MathF.Round(it.LaneOffset, 3)));
        Assert.All(placed, it => Assert.Equal(SegmentLaneCell.eType.PETAL_GROUP, it.Petal_Type));
    }

    [Fact]
    public void The_petal_meter_fills_up_and_stays_full_without_a_goal()
    {
        var meter = new Node("Meter").Add<PetalMeter>();
        var ring = meter.Node.Add<MeshRenderer>();
        ring.SharedMaterial = new(Shader.Find("Velmora/Gauge")!);
        meter.m_CircleFill = ring;
        meter.m_PetalText = new Node("Count", meter.Node).Add<WorldText>();
        meter.Initialize(0, 200, 1);
        meter.UpdateMeter(50, 200);
        Assert.Equal((0.25f, "50"), (ring.Material.GetFloat("_Cutoff"), meter.m_PetalText.Text));
        meter.UpdateMeter(12345, 0);
        Assert.Equal((1, "12.35k"), (ring.Material.GetFloat("_Cutoff"), meter.m_PetalText.Text));
    }

    [Fact]
    public void A_flower_that_opens_while_the_meter_is_dimmed_stays_dim()
    {
        var meter = new Node("Meter").Add<PetalMeter>();
        var ring = meter.Node.Add<MeshRenderer>();
        ring.SharedMaterial = new(Shader.Find("Velmora/Gauge")!);
        meter.m_CircleFill = ring;
        VorelSprite bud = new Node("Bud", meter.Node).Add<VorelSprite>(), flower = new Node("Flower", meter.Node).Add<VorelSprite>();
        meter.m_FlowerRatios = [new() { Sprite = bud }, new() { Ratio = 0.2f, PreviousSprite = bud, Sprite = flower }];
        meter.Initialize(0, 100, 1);
        meter.UpdateMeter(50, 100);
        fixture.Game.Seconds(0.5f);
        ring.Material.Tint = ring.Material.Tint with { A = 0.25f };
        fixture.Game.Seconds(1);
        Assert.Equal(0.25f, flower.Color.A, 0.01f);
    }

    [Theory]
    [InlineData(999, "999"), InlineData(1000, "1.0k"), InlineData(1234, "1.2k")]
    public void The_ember_counter_abbreviates_thousands(int embers, string shown)
    {
        var panel = new Node("Panel").Add<InGameEmberUIPanel>();
        panel.m_CounterTextPro = new Node("Count", panel.Node).Add<WorldText>();
        panel.Initialize(0, false, false, false, 1);
        panel.UpdateEmberTotal(embers, 0.25f, false, 1);
        Assert.Equal("0", panel.m_CounterTextPro.Text);
        fixture.Game.Seconds(0.4f);
        Assert.Equal(shown, panel.m_CounterTextPro.Text);
    }

    [Fact]
    public void The_counter_may_glow_while_it_counts()
    {
        var panel = new Node("Panel").Add<InGameEmberUIPanel>();
        var glow = new Node("Glow", panel.Node).Add<MeshRenderer>();
        glow.SharedMaterial = new(Shader.Find("sprite")!);
        (panel.m_GlowCamera, panel.m_GlowRenderer) = (new Node("Eye").Add<Camera>(), glow);
        panel.Initialize(0, false, false, false, 1);
        float Strength() => glow.Material.GetColor("_Color").A;
        Assert.Equal(0, Strength());
        panel.UpdateEmberTotal(50, 1, false, 1);
        fixture.Game.Seconds(0.5f);
        Assert.InRange(Strength(), 0.3f, 0.7f);
        fixture.Game.Seconds(2.5f);
        Assert.Equal(0, Strength());

        var audio = Vorel.Audio.AudioManager.Instance;
        panel.m_EmberTallySFXLoop = new("Tally", new float[4800], 48000, 1);
        panel.UpdateEmberTotal(50, 1, true, 1);
        fixture.Game.Seconds(0.5f);
        Assert.False(audio.IsLoopingSFXPlaying("Ember_Tally_Sfx"));
    }

    [Fact]
    public void Extra_hearts_are_lost_first_and_hearts_never_fall_below_zero()
    {
        var hearts = new Node("Hearts").Add<HealthUIController>();
        hearts.m_ExtraHealth = 1;
        hearts.OnHeartCollected(null!);
        hearts.LoseHeart();
        Assert.Equal((3, 0), (hearts.CurrentHealth, hearts.ExtraHealth));
        hearts.IsUpdatingHealth = false;
        hearts.LoseHeart();
        Assert.Equal(3, hearts.CurrentHealth);
        hearts.IsUpdatingHealth = true;
        for (int i = 0; i < 5; i++) hearts.LoseHeart();
        Assert.Equal(0, hearts.CurrentHealth);
        hearts.OnHeartCollected(null!);
        Assert.Equal(1, hearts.CurrentHealth);
    }
}
