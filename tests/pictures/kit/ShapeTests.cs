using System.Numerics;
using Velmora.Stage;
using static Velmora.Stage.Craft;

namespace Velmora.Tests.Pictures;

public class ShapeTests
{
    static readonly Vector3 Red = Hex(0xE04030);

    public static TheoryData<string, Shape> Forms => new()
    {
        { "clay", new Clay().Ball(default, 0.5f).Box(V(0.4f, 0, 0), V(0.3f, 0.2f, 0.2f))
            .Limb(default, V(0, 1, 0), 0.3f, 0.1f).Can(default, V(0, -1, 0), 0.2f, 0.1f).Build(0.08f) },
        { "loft", new Shape().Loft([default, V(0.1f, 0.5f, 0), V(0.4f, 1, 0.2f)], t => 0.1f * (1.1f - t), _ => Red) },
        { "leaf", new Shape().Leaf([default, V(0, 0.5f, 0.1f), V(0, 1, 0.3f)], V(1, 0, 0), t => 0.2f, _ => Red) },
        { "lathe", new Shape().Lathe(default, [(0.3f, 0, Red), (0.4f, 0.5f, Red), (0.1f, 0.9f, Red)]) },
        { "dome", new Shape().Dome(default, V(1, 0, 0), V(0, 1, 0), 0.3f, [(0.5f, Red, Red), (1, Red, Red)]) },
        { "blossom", new Shape().Blossom(default, V(0.2f, 0.4f, -1), 1, 5, Red, Red, Red) },
        { "posy", new Shape().Posy(default, V(0.2f, 0.4f, -1), 1, 5, 4, Red, Red, Red, Red) },
        { "slab", new Shape().Slab(default, V(1, 0.1f, 0.3f), Red, Turn(0.3f, 1)) },
        { "boards", new Shape().Boards(3, 2, Red, (u, v) => V(u, v, 0)) },
        { "mirrored", new Shape().Join(new Shape().Slab(default, V(1, 1, 1), Red), Matrix4x4.CreateScale(-1, 1, 1)) },
    };

    [Theory, MemberData(nameof(Forms), DisableDiscoveryEnumeration = true)]
    public void Every_triangle_looks_where_its_normals_point(string form, Shape shape)
    {
        int wrong = 0;
        for (int i = 0; i < shape.Triangles.Count; i += 3)
        {
            Corner a = shape.Corners[shape.Triangles[i]], b = shape.Corners[shape.Triangles[i + 1]], c = shape.Corners[shape.Triangles[i + 2]];
            var face = Vector3.Cross(b.Place - a.Place, c.Place - a.Place);
            if (Vector3.Dot(face, a.Normal + b.Normal + c.Normal) < -1e-6f) wrong++;
        }
        Assert.True(shape.TriangleCount > 0);
        Assert.True(wrong == 0, $"{form}: {wrong} of {shape.TriangleCount}");
    }

    [Fact]
    public void What_no_eye_meets_is_left_out()
    {
        var ball = new Clay().Ball(default, 0.5f).Build(0.08f);
        int whole = ball.TriangleCount, corners = ball.Corners.Count;
        ball.SeenFrom(V(-1, 0, -9), V(1, 0, -9));
        Assert.InRange(ball.TriangleCount, whole * 0.4f, whole * 0.6f);
        Assert.InRange(ball.Corners.Count, corners * 0.4f, corners * 0.65f);
        Assert.All(ball.Corners, it => Assert.True(it.Place.Z < 0.1f));
        ball.Without(p => p.Y < 0);
        Assert.Contains(ball.Corners, it => it.Place.Y > 0.4f);
        Assert.DoesNotContain(ball.Corners, it => it.Place.Y < -0.2f);
    }

    // A window two wide and two high at z = 0, seen from z = -4; behind it a board, then another that is as wide as x says.
    [Theory]
    [InlineData(0, 0.9f, 0, 2)]                      // hidden behind the first
    [InlineData(0, 1.4f, 0, 4)]                      // reaches out beside it
    [InlineData(2.5f, 0.6f, 0, 2)]                   // behind the wall
    [InlineData(0, 0.9f, 1, 4)]                      // shows when the wind moves it
    public void Behind_a_window_only_what_shows_is_left(float x, float half, float sway, int left)
    {
        var land = new Shape();
        Board(0, 0.8f, 1);
        land.Sway = sway;
        Board(x, half, 2);
        Assert.Equal(left, land.ThroughWindow(V(-1, -1, 0), V(1, 1, 0), V(0, 0, -4)).TriangleCount);

        void Board(float middle, float wide, float z)
        {
            int at = land.Corners.Count;
            foreach (var (side, up) in ((int, int)[])[(-1, -1), (1, -1), (1, 1), (-1, 1)])
                land.Add(V(middle + side * wide, up * 0.8f * (z == 1 ? 1 : 0.9f), z), -Vector3.UnitZ, Red);
            land.Quad(at, at + 1, at + 2, at + 3);
        }
    }

    [Fact]
    public void Triangles_that_one_would_miss_stay()
    {
        var blue = Hex(0x3040E0);
        var clay = new Clay().Limb(V(0, -0.5f, 0), V(0, 0.5f, 0), 0.3f, 0.2f).Paint((p, _) => p.Y < 0 ? Red : blue);
        var limb = clay.Build(0.05f, 0);
        int whole = limb.TriangleCount;
        limb.Spare(0.005f);
        Assert.InRange(limb.TriangleCount, whole * 0.1f, whole * 0.6f);
        for (int i = 0; i < limb.Triangles.Count; i += 3)
        {
            Corner a = limb.Corners[limb.Triangles[i]], b = limb.Corners[limb.Triangles[i + 1]], c = limb.Corners[limb.Triangles[i + 2]];
            var middle = (a.Place + b.Place + c.Place) / 3;
            Assert.InRange(clay.Distance(middle), -0.015f, 0.015f);
            if (MathF.Abs(middle.Y) > 0.07f) Assert.True(Vector3.Distance((a.Ink + b.Ink + c.Ink) / 3, middle.Y < 0 ? Red : blue) < 0.1f);
        }

        // a flat ring, one colour round another, keeps its hole and its border
        var ring = new Shape().Dome(default, V(1, 0, 0), V(0, 0, 1), 0, [(0.4f, Red, Red), (0.7f, Red, Red), (1, blue, blue)], 60)
            .Without(p => p.Length() < 0.5f);
        whole = ring.TriangleCount;
        ring.Spare(0.01f);
        Assert.InRange(ring.TriangleCount, 10, whole * 0.5f);
        float Reach(Func<Corner, bool> isMine, bool isNear)
        {
            var edges = new List<float>();
            for (int i = 0; i < ring.Triangles.Count; i++)
            {
                Corner a = ring.Corners[ring.Triangles[i]], b = ring.Corners[ring.Triangles[i % 3 == 2 ? i - 2 : i + 1]];
                if (isMine(a) && isMine(b)) edges.Add(((a.Place + b.Place) / 2).Length());
            }
            return isNear ? edges.Min() : edges.Max();
        }
        Assert.InRange(Reach(it => it.Ink == Red, isNear: true), 0.37f, 0.41f);
        Assert.InRange(Reach(it => it.Ink == blue, isNear: true), 0.67f, 0.71f);
        Assert.InRange(Reach(it => it.Ink == blue, isNear: false), 0.97f, 1.01f);
    }
}
