using System.Numerics;
using Engine;
using Vorel.Curves;
using Vorel.Mathematics;
using Line = Vorel.Mathematics.Line;

namespace Velmora.Tests.Framework.Foundation;

public sealed class CurveTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly BezierPath path = new Node("Path") { Position = new(10, 0, 0) }.Add<BezierPath>();
    public void Dispose() => game.Dispose();

    static void AssertNear(Vector3 expected, Vector3 actual, float tolerance = 1e-4f) =>
        Assert.True(Vector3.Distance(expected, actual) < tolerance, $"{expected} is not {actual}");

    [Fact]
    public void Curves_are_sampled_in_three_ways()
    {
        path.PreCalculatePoints();
        Assert.Equal(51, path.PathPoints.Count);
        path.Extend();
        path.PreCalculatePoints();
        Assert.Equal(100, path.PathPoints.Count);
        path.Reduce();
        path.Reduce();
        Assert.Equal(4, path.Points.Count);

        path.CurveDefinition = CurveDefinition.Distance;
        path.PointDistance = 100;
        path.PreCalculatePoints();
        Assert.Equal(2, path.PathPoints.Count);

        path.CurveDefinition = CurveDefinition.Segment;
        path.PreCalculatePoints();
        Assert.Equal(path.Length / 50, path.PointDistance);
        var steps = path.PathPoints.Zip(path.PathPoints.Skip(1), Vector3.Distance).SkipLast(1);
        Assert.All(steps, it => Assert.Equal(path.PointDistance, it, 1e-3f));
    }

    [Fact]
    public void Points_are_found_by_ratio_and_ratios_by_point()
    {
        path.PreCalculatePoints();
        AssertNear(new(10, 0, 0), path.GetPointOnPath(0));
        AssertNear(new(1, 0, 0), path.GetPointOnPath(2, Space.Self));
        AssertNear(new(10.5f, 0.75f, 0), path.GetPointOnPath(0.5f), 0.02f);
        Assert.Equal(0.5f, path.GetNearestPoint(new(10.5f, 5, 0)), 0.02f);
        Assert.Equal(path.Length, path.GetPointDistance(1), 0.05f);
    }

    [Fact]
    public void A_new_anchor_does_not_bend_the_curve()
    {
        path.Add(new(0.3f, 0.6f, 0));
        Assert.Equal(7, path.Points.Count);
        path.PreCalculatePoints();
        foreach (var point in path.PathPoints)
        {
            float nearest = Enumerable.Range(0, 2001)
                .Min(i => Vector3.Distance(point, Bezier.Cubic(i / 2000f, Vector3.Zero, new(0.25f, 1, 0), new(0.75f, 1, 0), new(1, 0, 0))));
            Assert.True(nearest < 1e-3f);
        }
    }

    [Fact]
    public void An_arch_rises_between_two_nodes()
    {
        path.GenerateFourPointBezier([default, new(4, 0, 0)], 3);
        AssertNear(new(4 / 3f, 2, 0), path.Points[1]);
        AssertNear(new(8 / 3f, 2, 0), path.Points[2]);
        path.GenerateFourPointBezier([new(10, 0, 0), new(12, 3, 0), new(14, 0, 0)], 0, Space.World);
        AssertNear(new(4 / 3f, 2, 0), path.Points[1]);
        path.GenerateFourPointBezier([default]);
        Assert.Single(game.Errors);
    }

    [Fact]
    public void Outlines_are_triangulated()
    {
        Vector2[] square = [new(0, 0), new(1, 0), new(1, 1), new(0, 1)];
        Assert.Equal(6, Polygon.Triangulate(square)!.Length);
        Assert.Equal(6, Polygon.Triangulate([.. square.Reverse()])!.Length);
        Assert.Null(Polygon.Triangulate([square[0], square[2], square[1], square[3]]));
        Assert.Equal((1f, -1f), (Polygon.ComputeArea(square), Polygon.ComputeArea([.. square.Reverse()])));

        var polygon = path.Node.Add<Polygon>();
        polygon.Vertices = [.. square.Select(it => new Vector3(it * 2, 0))];
        polygon.VerticesCount = 4;
        polygon.Refresh();
        Assert.True(polygon.IsInside(new(11, 1, 5)));
        Assert.False(polygon.IsInside(new(1, 1, 0)));
        for (int i = 0; i < 50; i++) Assert.True(polygon.IsInside(new Vector3(polygon.GetRandomPoint(), 0)));
    }

    [Fact]
    public void Lines_intersect()
    {
        var vertical = new Line(new(1, 0), new(1, 5));
        Assert.Equal((float.PositiveInfinity, float.NaN), (vertical.GetY(1), vertical.GetY(2)));
        Assert.Equal(new Vector2(1, 2), Line.GetIntersection(vertical, new Line(default, new(1, 2))));
        Assert.True(float.IsNaN(Line.GetIntersection(vertical, vertical).X));
        Assert.Equal(new Vector2(1, 1), Line.GetNormalIntersectOnLine(default, new(2, 2), new(2, 0)));
    }

    [Theory]
    [InlineData("1+2*3", 7)]
    [InlineData("(1+2)*3", 9)]
    [InlineData("2^3^2", 64)]
    [InlineData("10/4", 2.5f)]
    [InlineData("3 - -2", 5)]
    [InlineData("2*-3", -6)]
    [InlineData("1,5*2", 3)]
    [InlineData("(1+2)-3", 0)]
    [InlineData("5/0", -1)]
    public void Expressions(string text, float expected)
    {
        Assert.Equal(expected, MathEvaluator.EvaluateEquation(text));
        Assert.Equal(expected == -1 ? 1 : 0, game.Errors.Count);
    }
}
