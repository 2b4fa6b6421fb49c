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
        foreach (var prop in look.Props)
        {
            int triangles = prop.Make().TriangleCount;
            output.WriteLine($"{prop.Name} {triangles}");
            if (prop.Lod?.Invoke() is { } lod) Assert.InRange(lod.TriangleCount, 1, 170);
            Assert.InRange(triangles, 1, prop.Name.StartsWith("Far", StringComparison.Ordinal) ? 170 : prop.Lod != null ? 900 : 560);
        }
    }

    /// One number encodes a vertex's material. If it is not finite, the vertex is not drawn, and fences lose their rails.
    [Theory, MemberData(nameof(Biomes))]
    public void Every_scenery_vertex_encodes_its_material(string biome)
    {
        foreach (var prop in BiomeLook.Of(biome)!.Props)
            foreach (var mesh in (MeshBuilder?[])[prop.Make(), prop.Lod?.Invoke()])
                Assert.All(mesh?.ToSceneryMesh(withoutLods: true).GetUv(0) ?? [], uv => Assert.True(float.IsFinite(uv.X) && float.IsFinite(uv.Y), prop.Name));
    }

    /// Triangles are oriented by their vertices' normals. Where a treetop is undercut, this can flip them, and the sky shows through the tree.
    [Theory, MemberData(nameof(Biomes))]
    public void Trees_have_no_gaps(string biome)
    {
        foreach (var prop in BiomeLook.Of(biome)!.Props.Where(it => it.Material == SceneryMaterial.Leafy))
            foreach (var mesh in (MeshBuilder?[])[prop.Make(), prop.LodCellSize > 0 ? null : prop.Lod?.Invoke()])
            {
                mesh?.FixWinding();
                var directedEdges = new HashSet<(int, int)>();  // neighboring triangles traverse their shared edge in opposite directions
                for (int i = 0; i < mesh?.Indices.Count; i++)
                    Assert.True(directedEdges.Add((mesh.Indices[i], mesh.Indices[i - i % 3 + (i + 1) % 3])), prop.Name);
            }
    }

    [Fact]
    public void A_shrink_wrapped_mesh_has_no_holes()
    {
        var mesh = new SdfModel().Sphere(default, 1).Sphere(new(0.8f, 0.2f, 0), 0.7f).ShrinkWrap(default, 12, 7);
        var edges = new Dictionary<(int, int), int>();
        for (int i = 0; i < mesh.Indices.Count; i++)
        {
            int a = mesh.Indices[i], b = mesh.Indices[i - i % 3 + (i + 1) % 3];
            var edge = (Math.Min(a, b), Math.Max(a, b));
            edges[edge] = edges.GetValueOrDefault(edge) + 1;
        }
        Assert.All(edges, edge => Assert.Equal(2, edge.Value));
    }
}
