using Engine;
using Velmora;
using Velmora.Tests.Game.World;
using Vorel.Configurations;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game;

/// The shipped road, biome after biome.
public sealed class WholeRideTests : IDisposable
{
    readonly Land land = new();
    readonly SegmentSequencerContext sequencer;
    readonly BiomeSequencerState own;
    readonly List<string> laid = [];
    int ends;

    public WholeRideTests()
    {
        DataServerClient.IsOffline = true;
        ConfigurationManager.Instance.Initialize();
        ObstacleManager.Instance.Initialize();
        SegmentManager.Instance.Initialize();
        SegmentSequencerManager.Instance.Initialize();
        BiomeManager.Instance.Initialize();
        GameEvents.Register(CustomGameEvent.OnEndOfBiomeInitiated, this);

        Node road = new("Sequencer") { Active = false };
        own = road.Add<BiomeSequencerState>();
        own.m_SegmentSequencerStateId = eSegmentSequencerStateId.BIOME_STATE;
        own.m_ObstacleGenerator = Generator<ObstacleGenerator>(road);
        own.m_NonLethalObstacleGenerator = Generator<NonLethalObstacleGenerator>(road);
        own.m_HeartGenerator = Generator<HeartGenerator>(road);
        own.m_PetalGenerator = Generator<PetalGenerator>(road);
        own.m_EmberGenerator = Generator<EmberGenerator>(road);
        own.m_PowerupItemGenerator = Generator<PowerupItemGenerator>(road);
        BufferSequencerState buffer = road.Add<BufferSequencerState>();
        buffer.m_SegmentSequencerStateId = eSegmentSequencerStateId.BUFFER_STATE;
        PortalSequencerState portal = road.Add<PortalSequencerState>();
        portal.m_SegmentSequencerStateId = eSegmentSequencerStateId.PORTAL_STATE;
        portal.m_PortalGenerator = Generator<PortalGenerator>(road);
        sequencer = road.Add<SegmentSequencerContext>();
        sequencer.States = [buffer, own, portal];
        road.Active = true;
        land.Path.m_SimulatedPath = new Node("Proposed").Add<ExtendedBezierPath>();
    }

    public void Dispose() => land.Dispose();

    static T Generator<T>(Node road) where T : PathItemGenerator, new()
    {
        T generator = new Node(typeof(T).Name, road).Add<T>();
        generator.m_ItemAnchor = generator.Node;
        return generator;
    }

    void OnEndOfBiomeInitiated(object sender, object[] args) => ends++;

    [Fact]
    public void Every_biome_of_a_ride_is_full_and_comes_to_its_end()
    {
        RideDefinition ride = RideDefinition.CreateRide(eCharacterId.LILY, new(), null, true, true, true, false);
        PlayerContext player = new Node("Player").Add<PlayerContext>();
        WeatherController weather = new Node("Weather").Add<WeatherController>();
        BiomeSegmentManager segments = new(weather);
        for (int met = 0; met < ride.BiomeEncounterOrder.Count; met++)
        {
            eBiomeId id = ride.BiomeEncounterOrder[met];
            Biome biome = new Node(id).Add<Biome>();
            biome.m_BiomeId = id;
            segments.Initialize(biome, SegmentSequencerManager.Instance.GetSegmentFrequencies(ride.CharacterId, met), null);
            sequencer.Initialize(ride, land.Path, player, segments, id, 600);
            laid.Clear();
            for (int i = 0; i < 60 * 40 && ends <= met; i++)
            {
                land.Ride();
                if (sequencer.LastSequencedSegment is { } last && last.SegmentId != laid.LastOrDefault()) laid.Add(last.SegmentId);
            }
            Assert.Equal(met + 1, ends);
            Assert.True(laid.Count(name => SegmentManager.Instance.GetSegment(name) is not null) >= 3, $"{id}: {string.Join(", ", laid)}");
        }
    }
}
