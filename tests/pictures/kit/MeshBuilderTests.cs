using System.Numerics;
using Velmora.Stage;
using static Velmora.Stage.ProceduralMath;

namespace Velmora.Tests.Pictures;

public class MeshBuilderTests
{
    static readonly Vector3 Red = Hex(0xE04030);

    public static TheoryData<string, MeshBuilder> Models => new()
    {
        { "clay", new SdfModel().Sphere(default, 0.5f).Box(V(0.4f, 0, 0), V(0.3f, 0.2f, 0.2f))
            .Capsule(default, V(0, 1, 0), 0.3f, 0.1f).Cylinder(default, V(0, -1, 0), 0.2f, 0.1f).Build(0.08f) },
        { "loft", new MeshBuilder().Loft([default, V(0.1f, 0.5f, 0), V(0.4f, 1, 0.2f)], t => 0.1f * (1.1f - t), _ => Red) },
        { "leaf", new MeshBuilder().Leaf([default, V(0, 0.5f, 0.1f), V(0, 1, 0.3f)], V(1, 0, 0), t => 0.2f, _ => Red) },
        { "lathe", new MeshBuilder().Lathe(default, [(0.3f, 0, Red), (0.4f, 0.5f, Red), (0.1f, 0.9f, Red)]) },
        { "dome", new MeshBuilder().Dome(default, V(1, 0, 0), V(0, 1, 0), 0.3f, [(0.5f, Red, Red), (1, Red, Red)]) },
        { "blossom", new MeshBuilder().Blossom(default, V(0.2f, 0.4f, -1), 1, 5, Red, Red, Red) },
        { "posy", new MeshBuilder().FlatBlossom(default, V(0.2f, 0.4f, -1), 1, 5, 4, Red, Red, Red, Red) },
        { "slab", new MeshBuilder().Box(default, V(1, 0.1f, 0.3f), Red, Euler(0.3f, 1)) },
        { "boards", new MeshBuilder().Boards(3, 2, Red, (u, v) => V(u, v, 0)) },
        { "mirrored", new MeshBuilder().Merge(new MeshBuilder().Box(default, V(1, 1, 1), Red), Matrix4x4.CreateScale(-1, 1, 1)) },
    };

    [Theory, MemberData(nameof(Models), DisableDiscoveryEnumeration = true)]
    public void Every_triangle_faces_the_way_its_normals_point(string name, MeshBuilder mesh)
    {
        int wrong = 0;
        for (int i = 0; i < mesh.Indices.Count; i += 3)
        {
            Vertex a = mesh.Vertices[mesh.Indices[i]], b = mesh.Vertices[mesh.Indices[i + 1]], c = mesh.Vertices[mesh.Indices[i + 2]];
            var normal = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
            if (Vector3.Dot(normal, a.Normal + b.Normal + c.Normal) < -1e-6f) wrong++;
        }
        Assert.True(mesh.TriangleCount > 0);
        Assert.True(wrong == 0, $"{name}: {wrong} of {mesh.TriangleCount}");
    }

    [Fact]
    public void Faces_that_no_camera_sees_are_culled()
    {
        var ball = new SdfModel().Sphere(default, 0.5f).Build(0.08f);
        int whole = ball.TriangleCount, corners = ball.Vertices.Count;
        ball.CullBackfaces(V(-1, 0, -9), V(1, 0, -9));
        Assert.InRange(ball.TriangleCount, whole * 0.4f, whole * 0.6f);
        Assert.InRange(ball.Vertices.Count, corners * 0.4f, corners * 0.65f);
        Assert.All(ball.Vertices, it => Assert.True(it.Position.Z < 0.1f));
        ball.CullWhere(p => p.Y < 0);
        Assert.Contains(ball.Vertices, it => it.Position.Y > 0.4f);
        Assert.DoesNotContain(ball.Vertices, it => it.Position.Y < -0.2f);
    }

    // A window, two wide and two high, at z = 0, seen from z = -4. Behind it are a board and then another one, centered at x.
    [Theory]
    [InlineData(0, 0.9f, 0, 2)]                      // hidden behind the first board
    [InlineData(0, 1.4f, 0, 4)]                      // extends beyond it
    [InlineData(2.5f, 0.6f, 0, 2)]                   // behind the wall
    [InlineData(0, 0.9f, 1, 4)]                      // visible when the wind moves it
    public void Occlusion_culling_keeps_only_what_can_be_seen(float x, float halfWidth, float sway, int expectedTriangles)
    {
        var mesh = new MeshBuilder();
        Board(0, 0.8f, 1);
        mesh.Sway = sway;
        Board(x, halfWidth, 2);
        Assert.Equal(expectedTriangles, mesh.CullOccluded(V(-1, -1, 0), V(1, 1, 0), V(0, 0, -4)).TriangleCount);

        void Board(float center, float width, float z)
        {
            int at = mesh.Vertices.Count;
            foreach (var (side, up) in ((int, int)[])[(-1, -1), (1, -1), (1, 1), (-1, 1)])
                mesh.AddVertex(V(center + side * width, up * 0.8f * (z == 1 ? 1 : 0.9f), z), -Vector3.UnitZ, Red);
            mesh.AddQuad(at, at + 1, at + 2, at + 3);
        }
    }

    [Fact]
    public void Simplifying_keeps_the_shape_and_the_colors()
    {
        var blue = Hex(0x3040E0);
        var model = new SdfModel().Capsule(V(0, -0.5f, 0), V(0, 0.5f, 0), 0.3f, 0.2f).Paint((p, _) => p.Y < 0 ? Red : blue);
        var limb = model.Build(0.05f, 0);
        int whole = limb.TriangleCount;
        limb.Simplify(0.005f);
        Assert.InRange(limb.TriangleCount, whole * 0.1f, whole * 0.6f);
        for (int i = 0; i < limb.Indices.Count; i += 3)
        {
            Vertex a = limb.Vertices[limb.Indices[i]], b = limb.Vertices[limb.Indices[i + 1]], c = limb.Vertices[limb.Indices[i + 2]];
            var center = (a.Position + b.Position + c.Position) / 3;
            Assert.InRange(model.Distance(center), -0.015f, 0.015f);
            if (MathF.Abs(center.Y) > 0.07f) Assert.True(Vector3.Distance((a.Color + b.Color + c.Color) / 3, center.Y < 0 ? Red : blue) < 0.1f);
        }

        // a flat ring of two concentric colors keeps its hole and its border
        var ring = new MeshBuilder().Dome(default, V(1, 0, 0), V(0, 0, 1), 0, [(0.4f, Red, Red), (0.7f, Red, Red), (1, blue, blue)], 60)
            .CullWhere(p => p.Length() < 0.5f);
        whole = ring.TriangleCount;
        ring.Simplify(0.01f);
        Assert.InRange(ring.TriangleCount, 10, whole * 0.5f);
        float BorderRadius(Func<Vertex, bool> isMine, bool isInner)
        {
            var edges = new List<float>();
            for (int i = 0; i < ring.Indices.Count; i++)
            {
                Vertex a = ring.Vertices[ring.Indices[i]], b = ring.Vertices[ring.Indices[i % 3 == 2 ? i - 2 : i + 1]];
                if (isMine(a) && isMine(b)) edges.Add(((a.Position + b.Position) / 2).Length());
            }
            return isInner ? edges.Min() : edges.Max();
        }
        Assert.InRange(BorderRadius(it => it.Color == Red, isInner: true), 0.37f, 0.41f);
        Assert.InRange(BorderRadius(it => it.Color == blue, isInner: true), 0.67f, 0.71f);
        Assert.InRange(BorderRadius(it => it.Color == blue, isInner: false), 0.97f, 1.01f);
    }
}
