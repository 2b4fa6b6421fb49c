using System.Numerics;
using Engine;
using static Velmora.FrameUpdateVariables;

namespace Velmora.Tests.Game;

/// The ride's position on the path.
public sealed class FrameTests : IDisposable
{
    readonly Headless game = EmptyStage.Start();
    public void Dispose() => game.Dispose();

    // 10 units flat, then a slope 3 up and 4 ahead, then flat again
    static readonly Vector3[] Slope = [new(0, 0, 0), new(0, 0, 10), new(0, 3, 14), new(0, 3, 30)];
    const float Length = 31;

    void Begin(float speed, params Vector3[] path)
    {
        Initialize();
        UpdatePathPoints(path.Length > 0 ? path : Slope, Length);
        ConsolidatePathModifiers();
        InitializeSpeeds(speed, speed);
        game.Frame();
    }

    [Fact]
    public void A_frame_may_cross_several_points()
    {
        Begin(speed: 60 * 16);
        SetFrameMovement();
        Assert.Equal(new(0, 3, 15), CenteredPosition, Near);
        Assert.Equal(16, CurrentPathRatio * Length, 3);
        Assert.Equal(new(0, 0, 15), TransversalMovement, Near);

        SetFrameMovement();
        Assert.Equal((15f, 1f), (CenteredPosition.Z, CurrentPathRatio));                // stops at the end of the path
    }

    [Fact]
    public void In_the_air_slopes_do_not_count_as_distance()
    {
        Begin(speed: 60 * 12);
        IgnoreHeightOnDisplacement = true;
        SetFrameMovement();
        Assert.Equal(new(0, 1.5f, 12), CenteredPosition, Near);
        IgnoreHeightOnDisplacement = false;
    }

    [Fact]
    public void The_distance_covered_matches_the_speed()
    {
        Begin(speed: 30);
        for (int i = 0; i < 50; i++) SetFrameMovement();
        Assert.Equal(25, CurrentPathRatio * Length, 2);
        Assert.Equal(25, FindDistanceToPoint(CenteredPosition), 2);
    }

    [Fact]
    public void Listeners_are_notified_only_of_movement()
    {
        int callCount = 0;
        OnMovementUpdated += _ => callCount++;
        Begin(speed: 0);
        SetFrameMovement();
        UpdateMovementListeners();
        SpeedUp(10);                                                                     // already at top speed
        Assert.Equal((0, 0f), (callCount, Speed));

        UpdateMaxSpeed(8);
        SetSpeed(1.5f);
        SetFrameMovement();
        UpdateMovementListeners();
        Assert.Equal((1, 8f, true), (callCount, Speed, IsMaxSpeed));
    }

    [Theory]
    [InlineData(-5, 0)]
    [InlineData(0, 0)]
    [InlineData(10, 0)]
    [InlineData(10.1f, 1)]
    [InlineData(14, 1)]
    [InlineData(30, 3)]
    [InlineData(99, 3)]
    public void The_point_before_a_depth(float depth, int index)
    {
        Begin(0);
        Assert.Equal(index, FindClosestPathPointIndex(depth));
    }

    [Theory]
    [InlineData(12, 12)]
    [InlineData(-2, 3)]
    [InlineData(-99, 0)]
    [InlineData(99, 30)]
    public void A_point_ahead_or_behind_on_the_path(float distance, float depth)
    {
        Begin(speed: 60 * 5);
        SetFrameMovement();
        if (distance == 12) distance = 5 + 2.5f;                                         // to the end of the flat part and half the slope
        Assert.Equal(depth, GetPointOnPath(distance, 0.1f).Z, 3);
    }

    [Fact]
    public void Distances_from_the_center()
    {
        Begin(speed: 60 * 5);
        SetFrameMovement();
        Assert.Equal([3, 7.5f, 26], new[] { 8f, 12, 99 }.Select(depth => MathF.Round(FindDistanceFromCentre(new(0, 0, depth)), 3)));
        Assert.Equal(new(0, 1.5f, 12), FindPathPointAtDepth(12), Near);
    }

    [Fact]
    public void Lane_heights_move_points_up_but_not_sideways()
    {
        Initialize();
        AddPathModifiers(new(0, 0, -1), [0, 1, 2], null, 0);
        AddPathModifiers(new(0, 0, 31), [0, 1, 2], null, 0);
        BuildPath(Slope);
        Assert.Equal([0.5f, 2, 0], new[] { 0.5f, 2, 3 }.Select(lane => MathF.Round(GetPointOnLaneAheadOfPosition(new(0, 0, 1), 4, lane, true).Y, 3)));
    }

    static void BuildPath(Vector3[] path)
    {
        UpdatePathPoints(path, Length);
        ConsolidatePathModifiers();
    }

    [Theory]
    [InlineData(0, 2, new[] { 0, 0, 1, 2, 2f })]                                          // a ramp
    [InlineData(0, 4, new[] { 0, 0, 4, 4, 4f })]                                          // rises at the earlier row
    [InlineData(4, 0, new[] { 4, 4, 4, 4, 0f })]                                          // falls at the later row
    public void World_elevation_changes_between_two_rows(float first, float second, float[] elevations)
    {
        Initialize();
        AddPathModifiers(new(0, 0, 3), null, null, first);
        AddPathModifiers(new(0, 0, 9), null, null, second - first);
        BuildPath([.. new[] { 0f, 3, 6, 9, 12 }.Select(z => new Vector3(0, 0, z))]);
        Assert.Equal(elevations, WorldElevations);
    }

    [Theory]
    [InlineData(0, 3, new[] { 0, 0, 0, 0, 0f })]                                          // rises at the later row, the last one
    [InlineData(3, 0, new[] { 0, 0, 0, 0, 0f })]                                          // falls at the earlier row
    [InlineData(0, 2, new[] { 0, 0, 1, 2, 0f })]
    public void A_lane_steps_at_one_of_two_rows(float first, float second, float[] heights)
    {
        Initialize();
        AddPathModifiers(new(0, 0, 3), [0, first], null, 0);
        AddPathModifiers(new(0, 0, 9), [0, second], null, 0);
        BuildPath([.. new[] { 0f, 3, 6, 9, 12 }.Select(z => new Vector3(0, 0, z))]);
        Assert.Equal(heights, TotalLaneHeights.Select(lanes => lanes[1]));
        Assert.All(WorldModifiers.DEFAULT_LANE_HEIGHTS, height => Assert.Equal(0, height));
    }

    [Fact]
    public void Consolidating_again_changes_nothing()
    {
        Initialize();
        for (int row = 0; row < 10; row++) AddPathModifiers(new(0, 0, row * 3), [0, row % 3, 2], [1, 0, 0], row % 2);
        BuildPath([.. Enumerable.Range(0, 30).Select(z => new Vector3(0, 0, z))]);
        float[][] before = [.. TotalLaneHeights.Select(lanes => lanes.ToArray())];
        ConsolidatePathModifiers();
        Assert.Equal(before, TotalLaneHeights);
    }

    [Fact]
    public void The_road_has_a_little_cliff_between_lanes_of_different_height()
    {
        Assert.Equal([-6.5f, -3.9f, -1.3f, -1.3f, -1.3f, 1.3f, 1.3f, 1.3f, 3.9f, 6.5f], PathMeshGenerator.SetPathLaneOffsets([0, 0, 0]).Select(o => o.X));
        Vector3[] step = PathMeshGenerator.SetPathLaneOffsets([0, 2, 2]);
        Assert.Equal([0, 0, 0, 2, 2, 2, 2, 2, 2], step.Where((_, column) => column != 3).Select(o => o.Y));
        Assert.InRange(step[3].Y, 0.5f, 1.5f);
    }

    [Fact]
    public void Moving_along_the_path_allocates_nothing()
    {
        Begin(speed: 1);
        SetFrameMovement();
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 1000; i++)
        {
            FrameClear();
            SetFrameMovement();
            GetPointOnLaneAheadOfCenter(3, 1.5f, true);
            GetPointOnPath(-1, 0.1f);
            UpdateMovementListeners();
        }
        Assert.Equal(0, GC.GetAllocatedBytesForCurrentThread() - before);
    }

    static bool Near(Vector3 a, Vector3 b) => Vector3.Distance(a, b) < 1e-3f;
}
