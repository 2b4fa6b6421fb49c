using System.Numerics;
using Engine;
using Vorel.ResourceLoader;

namespace Velmora.Tests.Game.World;

public class SceneryTests
{
    static readonly Prop.sTransform[] one = [new() { Rotation = Quaternion.Identity, Scale = Vector3.One }];

    static Mesh Triangle() => new() { Points = [Vector3.Zero, Vector3.UnitX, Vector3.UnitY], Triangles = [0, 1, 2] };

    static BatchingAnchor Anchor(float limit = 0, float fade = 0)
    {
        var it = new Node("Anchor").Add<BatchingAnchor>();
        it.SetBatchingLimits(32, 400);
        it.Initialize(Land.Plain(), new Node("Bed"), new(limit, fade, "lit"));
        return it;
    }

    [Fact]
    public void Thirty_two_things_are_one_mesh_and_those_left_behind_serve_again()
    {
        using var game = Headless.Start();
        FrameUpdateVariables.Initialize();
        var anchor = Anchor();
        var mesh = Triangle();
        for (int i = 0; i < 33; i++) anchor.AddToBatch(mesh, new(0, 0, i), one);
        anchor.OnAddComplete();
        Assert.Equal([96, 3], anchor.InUse.Select(unit => unit.CombinationMesh.Parts![0].count));
        var first = anchor.InUse[0];
        var limit = new Node("Limit") { Position = new(0, 0, 31.5f) };
        Assert.True(anchor.CheckBatchLimits(limit));
        Assert.False(first.Node.Active);
        Assert.Same(first, anchor.FetchUnit());
        Assert.Equal(0, first.TotalMeshCount);
    }

    [Fact]
    public void Things_beyond_sight_wait_hidden_and_fade_in_as_the_rider_comes()
    {
        using var land = new Land();
        var anchor = Anchor(limit: 100, fade: 40);
        anchor.AddToBatch(Triangle(), new(0, 0, 200), one);
        anchor.OnAddComplete();
        var unit = anchor.InUse[0];
        var limit = new Node("Limit");
        Assert.False(unit.Node.Active);
        float last = -1;
        for (int i = 0; i < 250; i++)
        {
            land.Ride();
            anchor.CheckBatchLimits(limit);
            anchor.UpdateBatch();
            Assert.Equal(FrameUpdateVariables.CenteredPosition.Z > 60, unit.Node.Active);
            if (!unit.IsFading) continue;
            float alpha = unit.Node.Get<MeshRenderer>()!.SharedMaterial!.Color("_Color").A;
            Assert.True(alpha >= last);
            last = alpha;
        }
        Assert.False(unit.IsFading);
    }

    [Fact]
    public void Along_a_ride_every_place_is_planted_once_and_never_the_road()
    {
        using var land = new Land(hills: 4, stage: new Trees());
        var road = new List<Vector3>(land.Rows);
        land.Path.OnItemGenerationPointReached += road.Add;
        var places = Plant(land, "Tree");
        Assert.InRange(places.Count, 200, 5000);
        Assert.Equal(places.Count, places.Select(place => ((int)MathF.Floor(place.X / 4), (int)MathF.Floor(place.Z / 4))).Distinct().Count(),
            places.Count / 10f);
        Assert.All(places,
            place => Assert.True(MathF.Abs(road.MinBy(row => MathF.Abs(row.Z - place.Z)).X - place.X) > Nearest - 3, $"A tree on the road at {place}"));
        for (float z = places.Min(place => place.Z); z < places.Max(place => place.Z) - 40; z += 40)
            Assert.Contains(places, place => place.Z >= z && place.Z < z + 40);
    }

    [Fact]
    public void Firs_do_not_grow_through_each_other()
    {
        using var land = new Land(hills: 4, stage: new Trees());
        var firs = Plant(land, "Fir");
        Assert.InRange(firs.Count, 100, 5000);
        for (int i = 0; i < firs.Count; i++)
            for (int k = 0; k < i; k++)
                Assert.True(new Vector2(firs[i].X - firs[k].X, firs[i].Z - firs[k].Z).Length() > 4.9f, $"{firs[i]} {firs[k]}");
    }

    const float Nearest = 14;

    // Where such trees stand after a ride.
    static List<Vector3> Plant(Land land, string kind)
    {
        var bed = new Node("Trees", land.Sculptor.Node) { Active = false };
        var trees = bed.Add<PropSceneryManager>();
        trees.m_MaterialsManager = bed.Add<SceneryMaterialsManager>();
        trees.m_DefaultLoader = bed.Add<Loader>();
        trees.m_DefaultLoader.AssetPathList.Add(new(kind, kind));
        trees.m_PropAssetParameters.m_MinOffset = new(Nearest, true, true);
        bed.Active = true;
        trees.Initialize(land.Terrain, land.Sculptor);
        for (int i = 0; i < 900; i++)
        {
            land.Ride();
            trees.ConsolidateScenery();
            trees.UpdateBatches();
        }
        return [.. bed.All<PropBatchController>(true)
            .SelectMany(unit => unit.InUse.SelectMany(prop => prop.MeshTransforms.Select(place => unit.Node.Position + place.Translation)))];
    }

    sealed class Trees : StageModule
    {
        public override void Register(Catalogue c)
        {
            c.Scene("Empty", () => { });
            foreach (var (kind, apart) in ((string, float)[])[("Tree", 0), ("Fir", 5)])
                c.Template(kind, () =>
                {
                    var tree = new Node(kind);
                    var place = tree.Add<PropAssetManager>();
                    (place.m_ShadeRadius, place.m_Apart) = (apart, apart);
                    var form = tree.Add<MeshRenderer>();
                    (form.Mesh, form.SharedMaterial) = (Triangle(), Land.Plain());
                    return tree;
                });
        }
    }

    [Theory]
    [InlineData(0, 4)]
    [InlineData(1, 3)]
    [InlineData(-2, 4)]
    public void A_fence_leads_from_post_to_post_also_uphill(float rise, float ahead)
    {
        var edge = new Vector3(1, rise, ahead);
        foreach (int side in (int[])[1, -1])
        {
            var piece = new PropAssetParameters();
            PathEdgeSceneryManager.Follow(ref piece, edge, side, 4);
            var shape = new Prop.sTransform { Rotation = piece.Rotation.rotation, Scale = piece.Scale.scale, Rise = piece.m_Rise }.Shape;
            var end = Vector3.Transform(4 * Vector3.UnitX, shape);
            Assert.InRange((end - edge).Length(), 0, 0.15f);      // a little over the next post
            Assert.Equal(0, Vector3.Cross(end, edge).Length(), 2);
            Assert.InRange(Vector3.Transform(Vector3.UnitY, shape).Y, 0.97f, 1);      // nearly upright
        }
    }
}
