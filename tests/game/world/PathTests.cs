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
    public void It_grows_toward_new_places_and_forgets_old_ones()
    {
        using var game = Headless.Start();
        var path = Path();
        Assert.Equal(16, path.PathPoints.Count);                       // 15 samples of 10 units, and the end
        path.Extend(new(0, 0, 10.3f), false);                          // too near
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
    public void Its_length_is_that_of_its_line()
    {
        using var game = Headless.Start();
        var path = Path(60, 110, 180);
        float line = 0;
        for (int i = 1; i < path.PathPoints.Count; i++) line += Vector3.Distance(path.PathPoints[i - 1], path.PathPoints[i]);
        Assert.InRange(path.Length - line, -0.02f, 0.2f);              // a missing chord would be 0.5 a segment
        Assert.Equal(1 + 2 / path.Length, path.GetRatioAtDepth(182), 4);
        Assert.Equal(path.GetPointOnPath(0.8f, Space.World).Z, path.OptimizedGetPointOnPath(0.8f, Space.World).Z, 0.25f);
    }

    [Theory]
    [InlineData(3, 0.75f, 3)]
    [InlineData(4, 1, 4)]
    public void Steps_along_it_say_where_to_go_on(int expected, float answer, int placed)
    {
        using var game = Headless.Start();
        var path = Path(60, 110);
        var places = new List<Vector3>();
        Assert.Equal(answer, path.IncrementToPathRatio(0.25f, expected, places.Add, 0, 1), 4);
        Assert.Equal(placed, places.Count);
    }

    [Fact]
    public void A_long_ride_never_jumps_and_rows_keep_their_distance()
    {
        using var land = new Land(hills: 8);
        var before = FrameUpdateVariables.CenteredPosition;
        float far = 0, sideways = 0;
        for (int frame = 0; frame < 60 * 100; frame++)
        {
            land.Ride();
            var now = FrameUpdateVariables.CenteredPosition;
            if (frame > 0) Assert.InRange(Vector3.Distance(before, now), 0.52f, 0.55f);      // 32 units a second
            far += Vector3.Distance(before, now);
            sideways = MathF.Max(sideways, MathF.Abs(now.X));
            before = now;
        }
        Assert.InRange(far, 3190, 3210);
        Assert.True(sideways > 12, "the road never bends");
        Assert.True(land.Rows.Count > 1050);
        for (int i = 1; i < land.Rows.Count; i++) Assert.InRange(Vector3.Distance(land.Rows[i - 1], land.Rows[i]), 1.4f, 3.1f);
        Assert.True(land.Rows.Zip(land.Rows.Skip(1)).Count(pair => Vector3.Distance(pair.First, pair.Second) < 2.9f) < land.Rows.Count / 20);
    }

    [Fact]
    public void Data_that_allows_no_way_forward_cannot_hang_the_ride()
    {
        using var land = new Land();
        land.Path.Initialize(land.Terrain, new PathDeviation(0, -3, -9));
        land.Path.PostInitialize();
        Assert.True(FrameUpdateVariables.PathPoints[^1].Z > 200);
    }
}
