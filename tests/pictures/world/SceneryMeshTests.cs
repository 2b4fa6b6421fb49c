using Velmora.Stage;
using Xunit.Abstractions;

namespace Velmora.Tests.Pictures;

/// A ride shows hundreds of props at once, and simpler versions of them in the distance.
public class SceneryMeshTests(ITestOutputHelper output)
{
    public static TheoryData<string> Biomes => [.. eBiomeId.ALL.Select(biome => biome.Value)];

    [Theory, MemberData(nameof(Biomes))]
    public void Scenery_keeps_to_its_triangle_budget(string biome)
    {
        var look = BiomeLook.Of(biome)!;
        foreach (var thing in look.Props)
        {
            int triangles = thing.Make().TriangleCount;
            output.WriteLine($"{thing.Name} {triangles}");
            if (thing.Lod?.Invoke() is { } simple) Assert.InRange(simple.TriangleCount, 1, 170);
            Assert.InRange(triangles, 1, thing.Name.StartsWith("Far", StringComparison.Ordinal) ? 170 : thing.Lod != null ? 900 : 560);
        }
    }

    /// One number encodes a vertex's material. If it is not finite, the vertex is not drawn, and fences lose their rails.
    [Theory, MemberData(nameof(Biomes))]
    public void Every_scenery_vertex_encodes_its_material(string biome)
    {
        foreach (var thing in BiomeLook.Of(biome)!.Props)
            foreach (var mesh in (MeshBuilder?[])[thing.Make(), thing.Lod?.Invoke()])
                Assert.All(mesh?.ToSceneryMesh(isWhole: true).GetUv(0) ?? [], made => Assert.True(float.IsFinite(made.X) && float.IsFinite(made.Y), thing.Name));
    }

    /// Triangles are oriented by their vertices' normals. Where a treetop is undercut, this can flip them, and the sky shows through the tree.
    [Theory, MemberData(nameof(Biomes))]
    public void Trees_have_no_gaps(string biome)
    {
        foreach (var thing in BiomeLook.Of(biome)!.Props.Where(it => it.Material == SceneryMaterial.Leafy))
            foreach (var mesh in (MeshBuilder?[])[thing.Make(), thing.LodCellSize > 0 ? null : thing.Lod?.Invoke()])
            {
                mesh?.FixWinding();
                var ways = new HashSet<(int, int)>();           // neighboring triangles traverse their shared edge in opposite directions
                for (int i = 0; i < mesh?.Indices.Count; i++)
                    Assert.True(ways.Add((mesh.Indices[i], mesh.Indices[i - i % 3 + (i + 1) % 3])), thing.Name);
            }
    }

    [Fact]
    public void A_shrink_wrapped_mesh_has_no_holes()
    {
        var net = new SdfModel().Sphere(default, 1).Sphere(new(0.8f, 0.2f, 0), 0.7f).ShrinkWrap(default, 12, 7);
        var edges = new Dictionary<(int, int), int>();
        for (int i = 0; i < net.Indices.Count; i++)
        {
            int a = net.Indices[i], b = net.Indices[i - i % 3 + (i + 1) % 3];
            var edge = (Math.Min(a, b), Math.Max(a, b));
            edges[edge] = edges.GetValueOrDefault(edge) + 1;
        }
        Assert.All(edges, edge => Assert.Equal(2, edge.Value));
    }
}
