using Velmora.Stage;
using Xunit.Abstractions;

namespace Velmora.Tests.Pictures;

/// A ride shows hundreds of these things at once, the costly ones only near the rider.
public class SceneryBudget(ITestOutputHelper output)
{
    public static TheoryData<string> Biomes => [.. eBiomeId.ALL.Select(biome => biome.Value)];

    [Theory, MemberData(nameof(Biomes))]
    public void Things_beside_the_road_are_cheap(string biome)
    {
        var look = BiomeLook.Of(biome)!;
        foreach (var thing in look.Things)
        {
            int triangles = thing.Make().TriangleCount;
            output.WriteLine($"{thing.Name} {triangles}");
            if (thing.Far?.Invoke() is { } simple) Assert.InRange(simple.TriangleCount, 1, 170);
            Assert.InRange(triangles, 1, thing.Name.StartsWith("Far", StringComparison.Ordinal) ? 170 : thing.Far != null ? 900 : 560);
        }
    }

    /// One number carries what a corner is made of: if it is none, the corner is not drawn, and fences lose their rails.
    [Theory, MemberData(nameof(Biomes))]
    public void Every_corner_beside_the_road_says_what_it_is_made_of(string biome)
    {
        foreach (var thing in BiomeLook.Of(biome)!.Things)
            foreach (var shape in (Shape?[])[thing.Make(), thing.Far?.Invoke()])
                Assert.All(shape?.ToSceneryMesh(isWhole: true).Uv(0) ?? [], made => Assert.True(float.IsFinite(made.X) && float.IsFinite(made.Y), thing.Name));
    }

    /// Triangles turn to where their corners' light comes from. Where a crown is undercut this can turn them away: one sees the sky through the tree.
    [Theory, MemberData(nameof(Biomes))]
    public void Trees_have_no_slits(string biome)
    {
        foreach (var thing in BiomeLook.Of(biome)!.Things.Where(it => it.Cloth == Cloth.Leafy))
            foreach (var shape in (Shape?[])[thing.Make(), thing.Coarse > 0 ? null : thing.Far?.Invoke()])
            {
                shape?.FaceOutward();
                var ways = new HashSet<(int, int)>();           // neighbours walk the edge between them in opposite directions
                for (int i = 0; i < shape?.Triangles.Count; i++)
                    Assert.True(ways.Add((shape.Triangles[i], shape.Triangles[i - i % 3 + (i + 1) % 3])), thing.Name);
            }
    }

    [Fact]
    public void A_net_over_clay_has_no_holes()
    {
        var net = new Clay().Ball(default, 1).Ball(new(0.8f, 0.2f, 0), 0.7f).Wrap(default, 12, 7);
        var edges = new Dictionary<(int, int), int>();
        for (int i = 0; i < net.Triangles.Count; i++)
        {
            int a = net.Triangles[i], b = net.Triangles[i - i % 3 + (i + 1) % 3];
            var edge = (Math.Min(a, b), Math.Max(a, b));
            edges[edge] = edges.GetValueOrDefault(edge) + 1;
        }
        Assert.All(edges, edge => Assert.Equal(2, edge.Value));
    }
}
