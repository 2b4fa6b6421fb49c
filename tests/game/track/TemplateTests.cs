using System.Numerics;
using Engine;

namespace Velmora.Tests.Game.Track;

/// Every obstacle that segments may name can be placed in every biome, and has the size that CourseSolver assumes.
public sealed class TemplateTests : IDisposable
{
    readonly TrackFixture fixture = new();

    public void Dispose() => fixture.Dispose();

    [Fact]
    public void Every_obstacle_of_the_table_stands_in_every_biome_that_allows_it()
    {
        List<string> problems = [];
        foreach (string id in ObstacleManager.LoadIdsImmediate(""))
            foreach (eBiomeId biome in eBiomeId.ALL)
            {
                ObstacleData data = ObstacleManager.Instance.GetObstacle(id)!;
                if (!data.IsInBiome(biome)) continue;
                FrameUpdateVariables.CurrentBiomeId = biome;
                var generator = TrackFixture.CreateGenerator<ObstacleGenerator>();
                var item = generator.FetchPathItem(Vorel.Extensions.EnumExtensions.EnumToAssetName(id)) as Obstacle;
                Assert.True(item != null, $"{id} has no template");
                Assert.Equal(id, item.Data.ObstacleId);
                bool isLethal = data.LaneActions.Any(row => row.Any(cell => cell.Action is ObstacleData.eAction.AVOID or ObstacleData.eAction.JUMP));
                Assert.True(isLethal == item is LethalObstacle, $"{id} is a {item.GetType().Name}");
                if (item is not LethalObstacle lethal || item is RespawnObstacle) continue;
                Assert.True(lethal.GetMeshFilters()?.Count > 0, $"{id} has no look in {biome.Value}");
                problems.AddRange(FindFaults(lethal, data).Select(problem => $"{id} in {biome.Value} {problem}"));
            }
        Assert.True(problems.Count == 0, string.Join("\n", problems));
    }

    [Fact]
    public void Some_logs_stand_turned_around()
    {
        var generator = TrackFixture.CreateGenerator<ObstacleGenerator>();
        var logs = Enumerable.Range(0, 20).Select(_ => (LethalObstacle)generator.FetchPathItem("Log")!);
        Assert.Equal(2, logs.Select(log => log.GetMeshFilters()![0].Node.Forward.Z > 0).Distinct().Count());
    }

    static IEnumerable<string> FindFaults(LethalObstacle item, ObstacleData data)
    {
        var renderers = item.GetMeshFilters()!;
        int triangles = renderers.Sum(part => part.Mesh!.Indices.Length / 3);
        if (triangles > (data.NbActions > 1 ? 1300 : 1000)) yield return $"has {triangles} triangles";
        Bounds meshBounds = renderers[0].Mesh!.Bounds;
        float maxWidth = (data.NbLanes - 1) * PathMeshGenerator.LANE_TO_LANE_DISTANCE + 2.35f;
        if (meshBounds.Size.X > maxWidth) yield return $"is {meshBounds.Size.X:0.00} wide";
        bool isLow = data.LaneActions[0][0].Action == ObstacleData.eAction.JUMP;
        if (isLow != meshBounds.Max.Y < 0.95f || isLow != meshBounds.Max.Y < 1.9f) yield return $"looks {meshBounds.Max.Y:0.00} high";
        Bounds colliderBounds = item.Node.Find<BoxCollider>(true)!.Bounds;
        if (colliderBounds.Size.X >= maxWidth || colliderBounds.Size.Z > (isLow ? 0.9f : 1.2f) + (data.NbRows - 1) * 3) yield return $"has a collider of {colliderBounds.Size}";
    }

    [Theory]
    [InlineData("Ember"), InlineData("EmberLarge"), InlineData("PETAL_INDIVIDUAL"),
        InlineData("PETAL_GROUP"), InlineData("PETAL_SUPER"), InlineData("Heart"), InlineData("PowerupItem")]
    public void Item_colliders_have_the_size_that_the_solver_assumes(string key)
    {
        var item = TrackFixture.CreateGenerator<PathItemGenerator>().FetchPathItem(key)!;
        item.Reposition(new(0, 0, 30), default);
        Bounds colliderBounds = item.Node.Find<BoxCollider>(true)!.Bounds;
        Assert.InRange(colliderBounds.Center.Y, 0.45f, 0.65f);
        Assert.InRange(colliderBounds.Size.X / 2, 0.6f, 0.75f);
    }

    [Fact]
    public void A_reused_or_copied_petal_stays_with_its_collider()
    {
        var petals = TrackFixture.CreateGenerator<PathItemGenerator>();
        var source = (Petal)petals.FetchPathItem("PETAL_INDIVIDUAL")!;
        source.Node.Find<PetalLeaf>()!.Node.LocalPosition += 2 * Vector3.UnitY;
        var petal = (Petal)petals.FetchPathItem("PETAL_INDIVIDUAL")!;
        petal.Initialize(petal.Petal_Type);
        for (int i = 0; i < 300; i++) petal.Reposition(new(0, 0, 30), default, default);
        Assert.InRange(Vector3.Distance(petal.Node.Find<PetalLeaf>()!.Node.Position, petal.Node.Find<BoxCollider>()!.Bounds.Center), 0, 1);
    }

    [Theory]
    [InlineData("Butterflies"), InlineData("Tumbleweed")]
    public void A_copy_of_something_that_moves_looks_like_it(string key)
    {
        var generator = TrackFixture.CreateGenerator<PathItemGenerator>();
        PathItem source = generator.FetchPathItem(key)!;
        fixture.Game.Seconds(0.2f);
        PathItem copy = generator.FetchPathItem(key)!;
        fixture.Game.Seconds(0.1f);
        static IEnumerable<(Vector3, Vector3)> Parts(PathItem item) => item.Node.FindAll<MeshRenderer>().Select(it => (it.Node.LocalPosition, it.Node.LocalScale));
        Assert.Equal(Parts(source), Parts(copy));
    }
}
