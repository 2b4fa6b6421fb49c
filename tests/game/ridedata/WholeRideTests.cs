using Engine;
using Velmora.Tests.Game.World;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game;

/// The shipped road, biome by biome.
public sealed class WholeRideTests : IDisposable
{
    readonly TerrainFixture fixture = new();
    readonly SegmentSequencerContext sequencer;
    readonly PlayerContext player = new Node("Player").Add<PlayerContext>();
    readonly BiomeSegmentManager segments = new(new Node("Weather").Add<WeatherController>());
    readonly List<string> laidSegmentIds = [];
    Headless game => fixture.Game;
    int endedBiomeCount;

    public WholeRideTests()
    {
        ShippedData.Load();
        GameEvents.Register(CustomGameEvent.OnEndOfBiomeInitiated, this);

        player.m_HealthUI = new Node("Hearts") { Active = false }.Add<HealthUIController>();
        Node road = new("Sequencer") { Active = false };
        BiomeSequencerState biomeState = AddItemState<BiomeSequencerState>(road, eSegmentSequencerStateId.BIOME_STATE);
        LoopingSequencerState loop = AddItemState<LoopingSequencerState>(road, eSegmentSequencerStateId.LOOPING_STATE);
        IntroFTUXSequencerState intro = AddItemState<IntroFTUXSequencerState>(road, eSegmentSequencerStateId.INTRO_FTUX_STATE);
        BufferSequencerState buffer = road.Add<BufferSequencerState>();
        buffer.m_SegmentSequencerStateId = eSegmentSequencerStateId.BUFFER_STATE;
        PortalSequencerState portal = road.Add<PortalSequencerState>();
        portal.m_SegmentSequencerStateId = eSegmentSequencerStateId.PORTAL_STATE;
        portal.m_PortalGenerator = AddGenerator<PortalGenerator>(road);
        sequencer = road.Add<SegmentSequencerContext>();
        sequencer.States = [intro, buffer, biomeState, loop, portal];
        road.Active = true;
        fixture.Path.m_SimulatedPath = new Node("Proposed").Add<ExtendedBezierPath>();
    }

    public void Dispose() => fixture.Dispose();

    static T AddItemState<T>(Node road, string id) where T : PathItemGeneratorSequencerState, new()
    {
        T state = road.Add<T>();
        state.m_SegmentSequencerStateId = id;
        state.m_ObstacleGenerator = AddGenerator<ObstacleGenerator>(road);
        state.m_NonLethalObstacleGenerator = AddGenerator<NonLethalObstacleGenerator>(road);
        state.m_HeartGenerator = AddGenerator<HeartGenerator>(road);
        state.m_PetalGenerator = AddGenerator<PetalGenerator>(road);
        state.m_EmberGenerator = AddGenerator<EmberGenerator>(road);
        state.m_PowerupItemGenerator = AddGenerator<PowerupItemGenerator>(road);
        return state;
    }

    static T AddGenerator<T>(Node road) where T : PathItemGenerator, new()
    {
        T generator = new Node(typeof(T).Name, road).Add<T>();
        generator.m_ItemAnchor = generator.Node;
        return generator;
    }

    void OnEndOfBiomeInitiated(object sender, object[] args) => endedBiomeCount++;

    /// Rides through a biome and records its segments.
    void Ride(RideDefinition ride, eBiomeId id, int encounterIndex, Func<bool> isOver)
    {
        Biome biome = new Node(id).Add<Biome>();
        biome.m_BiomeId = id;
        segments.Initialize(biome, SegmentSequencerManager.Instance.GetSegmentFrequencies(ride.CharacterId, encounterIndex), null);
        sequencer.Initialize(ride, fixture.Path, player, segments, id, 600);
        laidSegmentIds.Clear();
        for (int i = 0; i < 60 * 40 && !isOver(); i++)
        {
            fixture.Ride();
            if (sequencer.LastSequencedSegment is { } last && last.SegmentId != laidSegmentIds.LastOrDefault()) laidSegmentIds.Add(last.SegmentId);
        }
    }

    static RideDefinition CreateRide(bool isFirst)
    {
        CustomSaveManager.Instance.HasCompletedNewFtux = !isFirst;
        return RideDefinition.CreateRide(eCharacterId.LILY, new(), null, true, true, true, true);
    }

    [Fact]
    public void Every_biome_of_a_ride_is_full_and_comes_to_its_end()
    {
        RideDefinition ride = CreateRide(isFirst: false);
        for (int encounterIndex = 0; encounterIndex < ride.BiomeEncounterOrder.Count; encounterIndex++)
        {
            Ride(ride, ride.BiomeEncounterOrder[encounterIndex], encounterIndex, () => endedBiomeCount > encounterIndex);
            Assert.Equal(encounterIndex + 1, endedBiomeCount);
            Assert.True(laidSegmentIds.Count(name => SegmentManager.Instance.GetSegment(name) is not null) >= 3, string.Join(", ", laidSegmentIds));
            Assert.True(sequencer.HasSpawnedSideSegment, "never seen from the side");
        }
    }

    [Fact]
    public void Looping_segments_repeat_endlessly()
    {
        RideDefinition ride = CreateRide(isFirst: false);
        ride.LoopingSegments = [TestSegments.Named("A", ".60"), TestSegments.Named("B", ".60"), TestSegments.Named("C", ".60")];
        Ride(ride, eBiomeId.DESERT, 0, () => laidSegmentIds.Count > 7);
        Assert.Equal(["B", "C", "A", "B", "C", "A"], laidSegmentIds.Where(name => name.Length == 1).Take(6));
        Assert.Equal(0, endedBiomeCount);
    }

    [Fact]
    public void Without_lessons_the_first_ride_goes_straight_to_its_biome()
    {
        Ride(CreateRide(isFirst: true), eBiomeId.EVERBLOOM_WOODS, 0, () => laidSegmentIds.Count > 2);
        Assert.Contains("START", SegmentManager.Instance.GetSegment(laidSegmentIds[0])!.Tags);
        Assert.NotEmpty(game.Errors);                              // the tutorial state has no segments to place
    }
}
