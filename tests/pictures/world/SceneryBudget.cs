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
}
