using System.Numerics;
using Engine;
using Velmora.Tests.Game.World;
using Vorel.Configurations;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game;

/// Segments that are laid along the growing path.
public sealed class SequencerTests : IDisposable
{
    /// Lays the given segments over and over, and records the position of each row.
    sealed class RowRecorder : SequencerState
    {
        public Segment[] Segments = [];
        public readonly List<(string id, int row, Vector3 position)> Rows = [];
        int next;

        public override Segment? GetNextSegment(Segment? previousSegment, string forcedTag) => Segments[next++ % Segments.Length];
        public override void HandleSequencedSegmentRow(Segment currentSegment) =>
            m_SegmentSequencerContext.IncrementGenerationPointRatio(currentSegment.GetWorldElevationOffset(m_CurrentSegmentIndexForSequencing));

        public override bool GenerateAtPosition(Segment? currentSegment, Vector3 worldPosition)
        {
            Rows.Add((currentSegment!.SegmentId, m_CurrentSegmentIndexForGeneration, worldPosition));
            FrameUpdateVariables.AddPathModifiers(worldPosition, null, null, currentSegment.GetWorldElevationOffset(m_CurrentSegmentIndexForGeneration));
            return base.GenerateAtPosition(currentSegment, worldPosition);
        }

        public override bool IsStateDone()
        {
            if (!m_SegmentSequencerContext.EndOfBiomeReached) return false;
            m_SegmentSequencerContext.ResetDistanceCovered();
            ForceNextState();
            return true;
        }

        public override string GetNextStateId() => eSegmentSequencerStateId.PORTAL_STATE;
    }

    readonly TerrainFixture fixture = new();
    readonly RowRecorder biome, portal;
    readonly SegmentSequencerContext sequencer;

    public SequencerTests()
    {
        DataServerClient.IsOffline = true;
        ConfigurationManager.Instance.Initialize();
        TestSegments.UseObstacles();
        Node road = new("Sequencer") { Active = false };
        biome = Add<RowRecorder>(road, eSegmentSequencerStateId.BIOME_STATE);
        portal = Add<RowRecorder>(road, eSegmentSequencerStateId.PORTAL_STATE);
        BufferSequencerState buffer = Add<BufferSequencerState>(road, eSegmentSequencerStateId.BUFFER_STATE);
        buffer.m_BufferLength = 10;
        sequencer = road.Add<SegmentSequencerContext>();
        sequencer.States = [buffer, biome, portal];
        road.Active = true;
        fixture.Path.m_SimulatedPath = new Node("Proposed").Add<ExtendedBezierPath>();
    }

    public void Dispose() => fixture.Dispose();

    static T Add<T>(Node road, string id) where T : SequencerState, new()
    {
        T state = road.Add<T>();
        state.m_SegmentSequencerStateId = id;
        return state;
    }

    void Begin(float distance, params Segment[] segments)
    {
        biome.Segments = segments;
        portal.Segments = [SegmentManager.Instance.GeneratePortalSegment(2, 2, null)];
        Biome world = new Node("Biome").Add<Biome>();
        world.m_BiomeId = eBiomeId.DESERT;
        BiomeSegmentManager manager = new(new Node("Weather").Add<WeatherController>());
        manager.Initialize(world, new(), null);
        RideDefinition ride = RideDefinition.CreateRide(eCharacterId.LILY, new(), null, true, true, true, false);
        sequencer.Initialize(ride, fixture.Path, new Node("Player").Add<PlayerContext>(), manager, eBiomeId.DESERT, distance);
    }

    [Fact]
    public void Every_row_of_every_segment_is_laid_in_order()
    {
        Begin(1e9f, TestSegments.Named("A", ".20"), TestSegments.Named("B", ".7"), TestSegments.Named("EMPTY"));
        for (int i = 0; i < 60 * 30; i++) fixture.Ride();
        Assert.True(biome.Rows.Count > 250);
        for (int i = 0; i < biome.Rows.Count; i++)
        {
            int rowInLoop = i % 27;
            Assert.Equal(rowInLoop < 20 ? ("A", rowInLoop) : ("B", rowInLoop - 20), (biome.Rows[i].id, biome.Rows[i].row));
            if (i > 0) Assert.InRange(Vector3.Distance(biome.Rows[i - 1].position, biome.Rows[i].position), 1.4f, 3.1f);
        }
    }

    [Theory]
    [InlineData("-1", 10, -10)]
    [InlineData("+0.5", 8, 4)]
    [InlineData("-3", 1, -3)]
    [InlineData("-6", 1, -6)]
    [InlineData("-9", 1, -9)]
    public void The_path_takes_the_heights_of_its_segments(string step, int rows, float change)
    {
        Begin(1e9f, TestSegments.Segment(".15 " + string.Join(' ', Enumerable.Repeat(step, rows)) + " .15"));
        for (int i = 0; i < 60 * 60; i++) fixture.Ride();
        int length = 30 + rows;
        for (int i = 0; i + length < biome.Rows.Count; i += length)
            Assert.Equal(1, (biome.Rows[i + length - 3].position.Y - biome.Rows[i + 5].position.Y) / change, 0.25f);
        Assert.True(biome.Rows.Count > 2 * length);
        Assert.InRange(biome.Rows[^1].position.Y - FrameUpdateVariables.AccumulatedWorldElevation, -3, 3);  // small differences do not add up
    }

    [Fact]
    public void A_biome_ends_with_its_portal()
    {
        List<float> ends = [];
        Listener listener = new(ends.Add);
        GameEvents.Register(CustomGameEvent.OnEndOfBiomeInitiated, listener);
        Begin(150, TestSegments.Named("A", ".20"));
        for (int i = 0; i < 60 * 10; i++) fixture.Ride();
        Assert.InRange(biome.Rows.Count, 40, 60);
        Assert.Equal(portal.Rows[0].position.Z, ends[0], 5f);
        Assert.Equal("Portal_3", portal.Rows[0].id);
    }

    [Fact]
    public void A_path_that_is_longer_than_planned_still_gets_rows()
    {
        Begin(1e9f, TestSegments.Named("A", ".20"));
        while (biome.Rows.Count == 0) fixture.Ride();
        for (int i = 0; i < 400; i++) sequencer.GenerateAtPosition(new(0, 0, i * 3));
        Assert.Empty(fixture.Game.Errors);
        Assert.True(biome.Rows.Count > 390);
        Assert.All(biome.Rows.Index(), it => Assert.Equal(it.Index % 20, it.Item.row));
    }

    sealed class Listener(Action<float> onEnd)
    {
        public void OnEndOfBiomeInitiated(object sender, object[] args) => onEnd((float)args[0]);
    }

    [Theory]
    [InlineData("-3 -3 -3 -3")]
    [InlineData("-100 +100")]
    [InlineData("")]
    public void Segments_that_lead_nowhere_do_not_stop_the_ride(string lane)
    {
        Begin(1e9f, TestSegments.Segment(lane));
        float before = FrameUpdateVariables.CenteredPosition.Z;
        for (int i = 0; i < 60 * 10; i++) fixture.Ride();
        Assert.True(FrameUpdateVariables.CenteredPosition.Z > before + 200);
        _ = fixture.Game.Errors;
    }

    [Theory]
    [InlineData(0, 0, 10)]
    [InlineData(0.5f, 2, 36)]
    [InlineData(1, 3, 115)]
    [InlineData(-0.3f, 1, 14)]
    public void The_first_buffer_is_long_enough_for_everything_that_is_presented(float happiness, int enhancements, int rows) =>
        Assert.Equal(rows, BufferSequencerState.LengthFor(happiness, enhancements));
}
