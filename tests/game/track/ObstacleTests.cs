using System.Numerics;
using Engine;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game.Track;

/// What obstacles do when they are placed, jumped over, broken and passed.
public sealed class ObstacleTests : IDisposable
{
    static readonly float[] flat = [0, 0, 0];

    readonly TrackFixture fixture = new();
    readonly ObstacleGenerator generator = TrackFixture.CreateGenerator<ObstacleGenerator>();
    readonly EventLog events = new();

    sealed class EventLog
    {
        public readonly List<(string name, object[] args)> Events = [];
        public void OnObstacleJumped(object sender, object[] args) => Events.Add(("jumped", [.. args]));
        public void GenerateHiddenEmber(object sender, object[] args) => Events.Add(("ember", [.. args]));
        public void OnDynamicObstacleTriggered(object sender, object[] args) => Events.Add(("triggered", [.. args]));
        public int Count(string name) => Events.Count(it => it.name == name);
    }

    public ObstacleTests()
    {
        foreach (var gameEvent in new[] { CustomGameEvent.OnObstacleJumped, CustomGameEvent.GenerateHiddenEmber, CustomGameEvent.OnDynamicObstacleTriggered })
            GameEvents.Register(gameEvent, events);
    }

    public void Dispose() => fixture.Dispose();

    void Row(float z, params (string id, float lane)[] anchors) =>
        generator.SpawnObstacle(new(0, 0, z), new(0, 0, 3), [.. anchors.Select(it => new ObstacleAnchorCache(it.id, it.lane, 0))], flat);

    List<PathItem> InUse(string key) => generator.ItemsInUse[key];

    [Fact]
    public void Obstacles_two_rows_deep_are_centered_between_them()
    {
        Row(30, ("BIG_TREE", 0), ("ROCK", 2));
        Assert.Equal(31.5f, InUse("BigTree")[0].Node.Position.Z, 4);
        Assert.Equal(30, InUse("Rock")[0].Node.Position.Z, 4);
        Assert.Equal((-2.6f, 2.6f), (InUse("BigTree")[0].LaneOffset, InUse("Rock")[0].LaneOffset));
        Assert.Equal(1, events.Count("ember"));                                // one is hidden behind the rock
    }

    [Fact]
    public void Obstacles_side_by_side_are_no_twins()
    {
        Row(30, ("ROCK", 0), ("ROCK", 2));
        Assert.NotEqual(InUse("Rock")[0].ItemTransform.LocalRotation, InUse("Rock")[1].ItemTransform.LocalRotation);
    }

    [Fact]
    public void A_horse_that_falls_into_a_long_gap_respawns_beyond_its_end()
    {
        Row(30, ("CHASM", 0), ("CHASM", 2));
        Row(33, ("CHASM", 0));
        Row(36, ("CHASM", 0));
        Row(39);
        Row(42, ("CHASM", 0));
        var depths = InUse("Chasm").Cast<RespawnObstacle>().Select(it => (it.LaneOffset, it.RespawnDepth - it.Node.Position.Z)).ToArray();
        Assert.Equal([(-2.6f, 11.5f), (2.6f, 5.5f), (-2.6f, 8.5f), (-2.6f, 5.5f), (-2.6f, 5.5f)], depths);
        InUse("Chasm")[0].OnHit(false);
        Assert.True(InUse("Chasm")[0].IsColliderEnabled);                      // still a gap
    }

    [Theory]
    [InlineData(false, 1), InlineData(true, 0)]
    public void Only_a_clean_jump_counts(bool alsoHit, int counted)
    {
        Row(30, ("LOG", 1));
        var log = InUse("Log")[0];
        log.OnJumped(eCharacterId.MINT);
        if (alsoHit) log.OnHit(false);
        generator.ReleasePathItem(log);
        generator.ReleasePathItem(generator.FetchPathItem("Log")!);            // its next use starts afresh
        Assert.Equal(counted, events.Count("jumped"));
        if (counted > 0) Assert.Equal(["LOG", eBiomeId.EVERBLOOM_WOODS, eCharacterId.MINT], events.Events[^1].args);
    }

    [Fact]
    public void At_the_end_of_a_ride_jumps_are_counted_and_the_last_petal_stays_hidden()
    {
        Row(30, ("LOG", 1));
        PathItem log = InUse("Log")[0], petal = generator.FetchPathItem("PETAL_INDIVIDUAL")!;
        log.OnJumped(eCharacterId.MINT);
        petal.OnHit(false);
        generator.ForceActiveItemDespawnEvents();
        fixture.Game.Frame(2);
        Assert.All(petal.Node.FindAll<MeshRenderer>(), part => Assert.False(part.Enabled));
        generator.ReleasePathItem(log);
        Assert.Equal(1, events.Count("jumped"));                               // not once more
    }

    [Theory]
    [InlineData("BUBBLES", "Bubbles"), InlineData("LEAF_PILE", "LeafPile"), InlineData("LOG", "Log")]
    public void The_effect_of_an_obstacle_plays_in_its_lane(string id, string key)
    {
        Row(30, (id, 0));
        Assert.Equal(-2.6f, ((Obstacle)InUse(key)[0]).m_OnCollisionSystem!.Node.Position.X, 4);
    }

    [Fact]
    public void A_hit_obstacle_is_removed_and_reset_for_reuse()
    {
        Row(4, ("ROCK", 0), ("LOG", 2), ("HEDGE", 1));
        LethalObstacle Only(string key) => (LethalObstacle)InUse(key)[0];
        LethalObstacle rock = Only("Rock"), log = Only("Log"), hedge = Only("Hedge");
        Material asleep = rock.GetMeshFilters()![0].SharedMaterial!;
        foreach (var it in new[] { rock, log, hedge }) it.OnHit(false);
        fixture.Game.Seconds(0.3f);
        Assert.True(rock.m_OnCollisionSystem!.Enabled && rock.m_OnCollisionSystem.Count > 0);
        Assert.True(hedge.GetMeshFilters()![0].Bounds.Max.Y < 0.35f, "the hedge did not duck");
        fixture.Game.Seconds(1);
        Assert.True(rock.LaneOffset < -4.5f && log.LaneOffset > 4.5f && hedge.LaneOffset == 0);
        Assert.All(rock.GetMeshFilters()!, body => Assert.True(body.Enabled && body.SharedMaterial!.GetColor("_Color").A == 1));
        Assert.Equal((1, 0), (rock.GetMeshFilters()![0].SharedMaterial!.GetFloat("_Awake"), asleep.GetFloat("_Awake")));

        foreach (var it in new[] { rock, log, hedge }) generator.ReleasePathItem(it);
        Row(30, ("ROCK", 1), ("LOG", 0));
        Assert.Equal((0, -2.6f), (Only("Rock").LaneOffset, Only("Log").LaneOffset));
        foreach (var it in new[] { rock, log, hedge })
        {
            Node skin = it.GetMeshFilters()![0].Node.Parent!;
            Assert.Equal((Vector3.Zero, Quaternion.Identity, Vector3.One), (skin.LocalPosition, skin.LocalRotation, skin.LocalScale));
        }
        Assert.Same(asleep, rock.GetMeshFilters()![0].SharedMaterial);
    }

    [Fact]
    public void A_star_destroyed_in_the_air_leaves_no_collider()
    {
        Row(30, ("STAR_ROCK", 1), ("STORM_TREE", 0));
        var star = (AsteroidObstacle)InUse("StarRock")[0];
        var tree = (LightningObstacle)InUse("StormTree")[0];
        Assert.False(star.IsColliderEnabled);
        star.DestroyObstacle(false);
        tree.DestroyObstacle(false);
        for (int i = 0; i < 240; i++)
        {
            TrackFixture.Advance(0.3f);
            fixture.Game.Frame();
        }
        Assert.False(star.IsColliderEnabled);
        Assert.Equal(0, events.Count("triggered"));
    }

    [Fact]
    public void A_star_lands_before_the_rider_and_lightning_clears_the_way()
    {
        Row(90, ("STAR_ROCK", 1), ("STORM_TREE", 0));
        for (int i = 0; i < 330; i++)
        {
            TrackFixture.Advance(1 / 3f);
            fixture.Game.Frame();
        }
        Assert.True(InUse("StarRock")[0].IsColliderEnabled);
        Assert.False(InUse("StormTree")[0].IsColliderEnabled);
        Assert.Equal(2, events.Count("triggered"));
    }

    [Fact]
    public void A_row_of_bushes_is_one_mesh_with_a_collider_per_bush()
    {
        var bushes = TrackFixture.CreateGenerator<NonLethalObstacleGenerator>();
        bushes.m_DespawnDistance = 5;
        bushes.Initialize(eBiomeId.JUNGLE);
        int Shown() => bushes.ItemAnchor.Children.Count(it => it.Name == "MergedMesh" && it.Active);
        foreach (var (z, mergeType) in new[] { (30, NonLethalObstacleAnchorCache.eNonLethalMergeType.BOTTOM),
            (33, NonLethalObstacleAnchorCache.eNonLethalMergeType.MIDDLE), (36, NonLethalObstacleAnchorCache.eNonLethalMergeType.TOP) })
        {
            Assert.Equal(0, Shown());
            bushes.SpawnObstacle(new(0, 0, z), new(0, 0, 3), [new("NON_LETHAL", 0, 0) { NonLethalMergeType = mergeType }], flat);
        }
        Assert.Equal(1, Shown());
        Assert.Equal([30, 33, 36], bushes.ItemsInUse["NonLethal"].Where(it => it.IsColliderEnabled).Select(it => it.Node.Position.Z));

        FrameUpdateVariables.CenteredPosition = new(0, 0, 60);
        fixture.Game.Frame(2);
        Assert.Equal(0, Shown());
        bushes.SpawnObstacle(new(0, 0, 90), new(0, 0, 3), [new("NON_LETHAL", 1, 0)], flat);
        Assert.Equal(1, Shown());
        FrameUpdateVariables.CenteredPosition = new(0, 0, 120);
        fixture.Game.Frame(2);
        Assert.Equal(0, Shown());                                              // the second time like the first

        bushes.DestroyAllItems();
        bushes.Initialize(eBiomeId.JUNGLE);                                    // loads as many as were in use
        bushes.SpawnObstacle(new(0, 0, 30), new(0, 0, 3), [new("NON_LETHAL", 1, 0)], flat);
        Assert.All(bushes.ItemsInUse["NonLethal"], it => Assert.NotNull(((Obstacle)it).m_OnCollisionSystem));
        Assert.All(bushes.ItemAnchor.FindAll<NonLethalObstacle>(true), it => Assert.Single(it.Node.FindAll<NonLethalObstacleAsset>(true)));
    }
}
