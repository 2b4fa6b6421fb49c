using System.Numerics;
using Engine;
using Vorel.Curves;

namespace Velmora.Tests.Game.World;

public class PathTests
{
    static ExtendedBezierPath Path(params float[] depths)
    {
        var path = new Node("Curve").Add<ExtendedBezierPath>();
        path.GenerateInitialPath(new(0, 0, 0), new(0, 0, 5), new(0, 0, 10), Space.World);
        foreach (float z in depths) path.Extend(new(z % 7 - 3, 0, z), false);
        path.PreCalculatePoints();
        return path;
    }

    [Fact]
    public void It_grows_ahead_and_drops_old_points()
    {
        using var game = Headless.Start();
        var path = Path();
        Assert.Equal(16, path.PathPoints.Count);                       // 15 samples of 10 units, and the end
        path.Extend(new(0, 0, 10.3f), false);                          // too close
        Assert.Equal(4, path.Points.Count);
        path.Extend(new(5, 0, 40), false);
        Assert.Equal(7, path.Points.Count);
        path.RemoveOldestPoint();
        path.RemoveOldestPoint();
        Assert.Equal(4, path.Points.Count);
        path.PreCalculatePoints();
        Assert.Equal(-1 / path.Length, path.GetRatioAtDepth(path.PathPoints[0].Z - 1), 4);
    }

    [Fact]
    public void Its_length_matches_its_points()
    {
        using var game = Headless.Start();
        var path = Path(60, 110, 180);
        float line = 0;
        for (int i = 1; i < path.PathPoints.Count; i++) line += Vector3.Distance(path.PathPoints[i - 1], path.PathPoints[i]);
        Assert.InRange(path.Length - line, -0.02f, 0.2f);              // a missing chord would add 0.5 per segment
        Assert.Equal(1 + 2 / path.Length, path.GetRatioAtDepth(182), 4);
        Assert.Equal(path.GetPointOnPath(0.8f, Space.World).Z, path.OptimizedGetPointOnPath(0.8f, Space.World).Z, 0.25f);
    }

    [Theory]
    [InlineData(3, 0.75f, 3)]
    [InlineData(4, 1, 4)]
    public void Placing_items_along_it_returns_where_to_continue(int expected, float ratio, int count)
    {
        using var game = Headless.Start();
        var path = Path(60, 110);
        var positions = new List<Vector3>();
        Assert.Equal(ratio, path.IncrementToPathRatio(0.25f, expected, positions.Add, 0, 1), 4);
        Assert.Equal(count, positions.Count);
    }

    [Fact]
    public void A_long_ride_never_jumps_and_rows_keep_their_distance()
    {
        using var fixture = new TerrainFixture(hills: 8);
        var before = FrameUpdateVariables.CenteredPosition;
        float distance = 0, sideways = 0;
        for (int frame = 0; frame < 60 * 100; frame++)
        {
            fixture.Ride();
            var now = FrameUpdateVariables.CenteredPosition;
            if (frame > 0) Assert.InRange(Vector3.Distance(before, now), 0.52f, 0.55f);      // 32 units per second
            distance += Vector3.Distance(before, now);
            sideways = MathF.Max(sideways, MathF.Abs(now.X));
            before = now;
        }
        Assert.InRange(distance, 3190, 3210);
        Assert.True(sideways > 12, "the road never bends");
        Assert.True(fixture.Rows.Count > 1050);
        for (int i = 1; i < fixture.Rows.Count; i++) Assert.InRange(Vector3.Distance(fixture.Rows[i - 1], fixture.Rows[i]), 1.4f, 3.1f);
        Assert.True(fixture.Rows.Zip(fixture.Rows.Skip(1)).Count(pair => Vector3.Distance(pair.First, pair.Second) < 2.9f) < fixture.Rows.Count / 20);
    }

    [Fact]
    public void Data_that_allows_no_way_forward_cannot_hang_the_ride()
    {
        using var fixture = new TerrainFixture();
        fixture.Path.Initialize(fixture.Terrain, new PathDeviation(0, -3, -9));
        fixture.Path.PostInitialize();
        Assert.True(FrameUpdateVariables.PathPoints[^1].Z > 200);
    }
}
