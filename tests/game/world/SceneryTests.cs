using System.Numerics;
using Engine;
using Vorel.ResourceLoader;

namespace Velmora.Tests.Game.World;

public class SceneryTests
{
    static readonly Prop.sTransform[] singleTransform = [new() { Rotation = Quaternion.Identity, Scale = Vector3.One }];

    static Mesh Triangle() => new() { Positions = [Vector3.Zero, Vector3.UnitX, Vector3.UnitY], Indices = [0, 1, 2] };

    static BatchingAnchor Anchor(float limit = 0, float fade = 0)
    {
        var anchor = new Node("Anchor").Add<BatchingAnchor>();
        anchor.SetBatchingLimits(32, 400);
        anchor.Initialize(TerrainFixture.CreateMaterial(), new Node("Bed"), new(limit, fade, "lit"));
        return anchor;
    }

    [Fact]
    public void Scenery_is_batched_in_groups_of_32_that_are_reused()
    {
        using var game = Headless.Start();
        FrameUpdateVariables.Initialize();
        var anchor = Anchor();
        var mesh = Triangle();
        for (int i = 0; i < 33; i++) anchor.AddToBatch(mesh, new(0, 0, i), singleTransform);
        anchor.OnAddComplete();
        Assert.Equal([96, 3], anchor.InUse.Select(unit => unit.CombinationMesh.Submeshes![0].count));
        var first = anchor.InUse[0];
        var limit = new Node("Limit") { Position = new(0, 0, 31.5f) };
        Assert.True(anchor.CheckBatchLimits(limit));
        Assert.False(first.Node.Active);
        Assert.Same(first, anchor.FetchUnit());
        Assert.Equal(0, first.TotalMeshCount);
    }

    [Fact]
    public void Distant_scenery_is_hidden_and_fades_in_as_the_rider_approaches()
    {
        using var fixture = new TerrainFixture();
        var anchor = Anchor(limit: 100, fade: 40);
        anchor.AddToBatch(Triangle(), new(0, 0, 200), singleTransform);
        anchor.OnAddComplete();
        var unit = anchor.InUse[0];
        var limit = new Node("Limit");
        Assert.False(unit.Node.Active);
        float last = -1;
        for (int i = 0; i < 250; i++)
        {
            fixture.Ride();
            anchor.CheckBatchLimits(limit);
            anchor.UpdateBatch();
            Assert.Equal(FrameUpdateVariables.CenteredPosition.Z > 60, unit.Node.Active);
            if (!unit.IsFading) continue;
            float alpha = unit.Node.Get<MeshRenderer>()!.SharedMaterial!.GetColor("_Color").A;
            Assert.True(alpha >= last);
            last = alpha;
        }
        Assert.False(unit.IsFading);
    }

    [Fact]
    public void Along_a_ride_every_position_is_planted_once_and_the_road_never()
    {
        using var fixture = new TerrainFixture(hills: 4, stage: new Trees());
        var road = new List<Vector3>(fixture.Rows);
        fixture.Path.OnItemGenerationPointReached += road.Add;
        var positions = Plant(fixture, "Tree");
        Assert.InRange(positions.Count, 200, 5000);
        Assert.Equal(positions.Count, positions.Select(position => ((int)MathF.Floor(position.X / 4), (int)MathF.Floor(position.Z / 4))).Distinct().Count(),
            positions.Count / 10f);
        Assert.All(positions,
            position => Assert.True(MathF.Abs(road.MinBy(row => MathF.Abs(row.Z - position.Z)).X - position.X) > MinDistanceFromPath - 3,
                $"A tree on the road at {position}"));
        for (float z = positions.Min(position => position.Z); z < positions.Max(position => position.Z) - 40; z += 40)
            Assert.Contains(positions, position => position.Z >= z && position.Z < z + 40);
    }

    [Fact]
    public void Firs_do_not_grow_through_each_other()
    {
        using var fixture = new TerrainFixture(hills: 4, stage: new Trees());
        var firs = Plant(fixture, "Fir");
        Assert.InRange(firs.Count, 100, 5000);
        for (int i = 0; i < firs.Count; i++)
            for (int k = 0; k < i; k++)
                Assert.True(new Vector2(firs[i].X - firs[k].X, firs[i].Z - firs[k].Z).Length() > 4.9f, $"{firs[i]} {firs[k]}");
    }

    [Fact]
    public void Scenery_that_appears_during_a_ride_begins_at_the_furthest_row_that_is_planted()
    {
        using var fixture = new TerrainFixture(hills: 4, stage: new Trees());
        float start = 0;
        var positions = Plant(fixture, "Tree", (trees, frame) =>
        {
            if (frame == 0) (trees.m_FurthestGenerationPoint, trees.m_VisibilityRatio, trees.m_FadeInSpeed) = (100, 0, 100);
            if (frame != 300) return;
            start = FrameUpdateVariables.CenteredPosition.Z;
            trees.IsAppearing = true;
        });
        Assert.InRange(positions.Min(position => position.Z) - start, 75, 125);
    }

    [Fact]
    public void Scenery_that_is_planted_at_a_fixed_distance_goes_on_for_the_whole_ride()
    {
        using var fixture = new TerrainFixture(hills: 4, stage: new Trees());
        var positions = Plant(fixture, "Tree", (trees, frame) =>
        {
            if (frame != 0) return;
            trees.m_FurthestGenerationPoint = 235;
            trees.m_OptimizedPropDistances.Fill((TieredOptimizationHelper.eDeviceClass.HIGH_END, 20));
        });
        Assert.InRange(positions.Max(position => position.Z) - FrameUpdateVariables.CenteredPosition.Z, 190, 240);
    }

    const float MinDistanceFromPath = 14;

    // Returns where trees of this kind stand after a ride.
    static List<Vector3> Plant(TerrainFixture fixture, string kind, Action<PropSceneryManager, int>? onFrame = null)
    {
        var node = new Node("Trees", fixture.Sculptor.Node) { Active = false };
        var trees = node.Add<PropSceneryManager>();
        trees.m_MaterialsManager = node.Add<SceneryMaterialsManager>();
        trees.m_DefaultLoader = node.Add<Loader>();
        trees.m_DefaultLoader.AssetPathList.Add(new(kind, kind));
        trees.m_PropAssetParameters.m_MinOffset = new(MinDistanceFromPath, true, true);
        node.Active = true;
        onFrame?.Invoke(trees, 0);
        trees.Initialize(fixture.Terrain, fixture.Sculptor);
        for (int i = 1; i <= 900; i++)
        {
            onFrame?.Invoke(trees, i);
            fixture.Ride();
            trees.ConsolidateScenery();
            trees.UpdateBatches();
        }
        return [.. node.FindAll<PropBatchController>(true)
            .SelectMany(unit => unit.InUse.SelectMany(prop => prop.MeshTransforms.Select(matrix => unit.Node.Position + matrix.Translation)))];
    }

    sealed class Trees : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Empty", () => { });
            foreach (var (kind, spacing) in ((string, float)[])[("Tree", 0), ("Fir", 5)])
                registry.AddTemplate(kind, () =>
                {
                    var tree = new Node(kind);
                    var prop = tree.Add<PropAssetManager>();
                    (prop.m_ShadowRadius, prop.m_Spacing) = (spacing, spacing);
                    var renderer = tree.Add<MeshRenderer>();
                    (renderer.Mesh, renderer.SharedMaterial) = (Triangle(), TerrainFixture.CreateMaterial());
                    return tree;
                });
        }
    }

    [Theory]
    [InlineData(0, 4)]
    [InlineData(1, 3)]
    [InlineData(-2, 4)]
    public void A_fence_connects_its_posts_even_uphill(float rise, float ahead)
    {
        var edge = new Vector3(1, rise, ahead);
        foreach (int side in (int[])[1, -1])
        {
            var piece = new PropAssetParameters();
            PathEdgeSceneryManager.FollowEdge(ref piece, edge, side, 4);
            var shape = new Prop.sTransform { Rotation = piece.Rotation.rotation, Scale = piece.Scale.scale, Slope = piece.m_Slope }.Shape;
            var end = Vector3.Transform(4 * Vector3.UnitX, shape);
            Assert.InRange((end - edge).Length(), 0, 0.15f);      // slightly past the next post
            Assert.Equal(0, Vector3.Cross(end, edge).Length(), 2);
            Assert.InRange(Vector3.Transform(Vector3.UnitY, shape).Y, 0.97f, 1);      // nearly upright
        }
    }
}
