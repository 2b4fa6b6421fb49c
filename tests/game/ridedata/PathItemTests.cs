using System.Numerics;
using Engine;
using Vorel.Pausing;

namespace Velmora.Tests.Game;

/// Items on the lanes: from the pool to the road and back.
public sealed class PathItemTests : IDisposable
{
    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddScene("Initialization", () => { });
            registry.AddTemplate(PathItemGenerator.DEFAULT_LOADING_PATH + "Log", () =>
            {
                Node log = new("Log"), body = new("Body", log);
                body.LocalPosition = new(0, 1, 0);
                body.Add<MeshRenderer>().SharedMaterial = new(Shader.Find("unlit")!);
                log.Add<BoxCollider>();
                PathItem item = log.Add<PathItem>();
                item.m_Item = body;
                item.m_LeaningAngleModifier = 1;
                item.m_PathItemCollision = log.Add<PathItemCollision>();
                item.m_PathItemCollision.m_PathItem = item;
                return log;
            });
        }
    }

    readonly Headless game = Headless.Start(options => options.Stage = [new Stage()]);
    readonly PathItemGenerator logs;

    public PathItemTests()
    {
        logs = new Node("Logs").Add<PathItemGenerator>();
        logs.m_ItemAnchor = new("Anchor") { Position = new(0, 2, 0) };
        game.Frame();
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void A_pooled_item_is_reset_before_reuse()
    {
        PathItem log = logs.FetchPathItem("Log")!;
        Assert.Equal(("Log", "PathItem", true, true), (log.Name, log.Node.Tag, log.IsColliderEnabled, log.Node.Active));
        log.OnHit(false);
        Assert.False(log.IsColliderEnabled);
        logs.ReleasePathItem(log);
        Assert.False(log.Node.Active);
        Assert.Same(log, logs.FetchPathItem("Log"));
        Assert.True(log.IsColliderEnabled);
        Assert.Null(logs.FetchPathItem("Nothing"));
    }

    [Fact]
    public void A_second_preload_adds_no_items()
    {
        logs.PrePool("Log", 3);
        logs.PrePool("Log", 3);
        Assert.Equal(3, logs.ItemAnchor.Children.Length);
        Assert.All(logs.ItemAnchor.Children, log => Assert.False(log.Active));
        logs.FetchPathItem("Log");
        logs.DestroyAllItems();
        game.Frame();
        Assert.Empty(logs.ItemAnchor.Children);
    }

    [Fact]
    public void Items_behind_the_rider_return_to_the_pool()
    {
        PathItem.RepoolingLimit = new("Limit") { Position = new(0, 0, 10) };
        PathItem[] row = [logs.FetchPathItem("Log")!, logs.FetchPathItem("Log")!, logs.FetchPathItem("Log")!];
        for (int i = 0; i < 3; i++) row[i].Reposition(new(0, 0, 9 + i), Vector3.UnitZ);
        PauseManager.Instance.Pause();
        game.Frame();
        Assert.True(row[0].Node.Active);
        PauseManager.Instance.Resume();
        game.Frame();
        Assert.Equal([false, true, true], row.Select(log => log.Node.Active));
    }

    [Fact]
    public void An_item_turns_with_the_road_and_keeps_its_lane()
    {
        PathItem log = logs.FetchPathItem("Log")!;
        log.Reposition(new(0, 1, 5), new(0, 1, 1), new(PathItemGenerator.GetLaneOffset(2), 0, 0));
        Assert.Equal((3f, 315f, 2.6f), (log.Node.Position.Y, MathF.Round(log.Node.LocalAngles.X), log.LaneOffset));
        log.Reposition(new(0, 1, 5), new(0, 1, -1));
        Assert.Equal((0f, 0f), (log.Node.LocalAngles.X, log.LaneOffset));
    }

    [Fact]
    public void A_hit_item_fades_out_without_affecting_its_neighbors()
    {
        PathItem hit = logs.FetchPathItem("Log")!, other = logs.FetchPathItem("Log")!;
        MeshRenderer renderer = hit.Node.Find<MeshRenderer>()!;
        Material? shared = renderer.SharedMaterial;
        hit.OnHit(false);
        game.Seconds(0.05f);
        Assert.NotSame(shared, renderer.SharedMaterial);
        Assert.InRange(renderer.SharedMaterial!.GetColor("_Color").A, 0.2f, 0.8f);
        Assert.Equal(1, other.Node.Find<MeshRenderer>()!.SharedMaterial!.GetColor("_Color").A);

        PathItem copy = logs.FetchPathItem("Log")!;                          // copied from one that is fading
        Assert.Same(shared, copy.Node.Find<MeshRenderer>()!.SharedMaterial);
        game.Seconds(0.2f);
        Assert.Equal((shared, false), (renderer.SharedMaterial, renderer.Enabled));
        logs.ReleasePathItem(hit);
        logs.FetchPathItem("Log")!.Reposition(Vector3.Zero, Vector3.UnitZ);
        Assert.True(renderer.Enabled);
    }

    [Fact]
    public void A_duplicate_key_moves_to_a_free_one()
    {
        PathItemGenerator.DictionaryOfTypeToPaths paths = [];
        paths.Fill((SegmentLaneCell.eType.PETAL_GROUP, ["A"]), (SegmentLaneCell.eType.PETAL_GROUP, ["B"]));
        Assert.Equal(["B"], paths[SegmentLaneCell.eType.EMPTY]);
    }
}
