using Engine;
using Vorel.Patterns.Observer;
using Vorel.ResourceLoader;

namespace Velmora.Tests.Framework.Content;

public sealed class LoaderTests : IDisposable
{
    readonly Headless game = Headless.Start(options => options.Stage = [new Stage()]);
    public void Dispose() => game.Dispose();

    sealed class Stage : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddTemplate("Props/Tree", () =>
            {
                var tree = new Node("Tree") { LocalPosition = new(1, 2, 3), LocalScale = new(2), LocalAngles = new(0, 90, 0) };
                _ = new Node("Leaf", tree) { Active = false };
                return tree;
            });
            registry.AddTemplate("Props/Bush", () => new Node("Bush"));
            registry.AddAsset("XML/ResourceAssetLoader/Wood_", () => new TextAsset("""
                <PathCollection><Paths><AssetKeyValuePair Key="Filed" AssetPath="Props/Bush.prefab"/></Paths><UniqueID/></PathCollection>
                """));
            registry.AddAsset("XML/ResourceAssetLoader/Spoilt_", () => new TextAsset("<PathCollection>"));
        }
    }

    static Loader Make(string name = "Wood", bool usesPathFile = false)
    {
        var node = new Node(name) { Active = false, Layer = 5 };
        var loader = node.Add<Loader>();
        loader.AssetPathList = [new("Tree", "Props/Bush.prefab"), new("Tree", "Props/Tree.Big.prefab"), new("Gone", "Props/Gone.prefab")];
        loader.SaveToXML = usesPathFile;
        node.Active = true;
        return loader;
    }

    [Theory]
    [InlineData(true, true, true, 0, 0, 1)]
    [InlineData(false, false, false, 1, 90, 2)]
    [InlineData(true, false, false, 0, 90, 2)]
    [InlineData(false, true, false, 1, 0, 2)]
    [InlineData(false, false, true, 1, 90, 1)]
    public void A_key_creates_its_template_below_a_parent(bool position, bool rotation, bool scale, float x, float angle, float size)
    {
        var loader = Make();
        var instance = loader.LoadAndAssignAssetAsChildren2("Tree", loader.Node, position, rotation, scale, false, true)!;
        Assert.Equal(("Tree", loader.Node, 5, 5), (instance.Name, instance.Parent, instance.Layer, instance.Children[0].Layer));
        Assert.Equal((x, size), (instance.LocalPosition.X, MathF.Round(instance.LocalScale.X, 3)));
        Assert.Equal(angle, instance.LocalAngles.Y, 0.01f);
    }

    [Fact]
    public void Missing_assets_give_null_and_objects_without_a_parent_are_destroyed()
    {
        var loader = Make();
        Assert.Null(loader.LoadAndAssignAssetAsChildren("Nobody", loader.Node, true, false, false));
        Assert.Empty(game.Errors);
        Assert.Null(loader.LoadAndAssignAssetAsChildren("Gone", loader.Node, true, false, false));
        Assert.Equal("Resource doesn't exist in this path Props/Gone", Assert.Single(game.Errors));
        var lost = loader.LoadAndAssignAssetAsChildren("Tree", null, true, false, false);
        var kept = loader.LoadAndAssignAssetAsChildren2("Tree", null, true, false, false, false, false);
        game.Frame();
        Assert.Equal((false, true), (lost is { Exists: true }, kept is { Exists: true }));
    }

    [Theory]
    [InlineData("Wood", "Filed", false)]
    [InlineData("Spoilt", "Tree", true)]
    [InlineData("Nowhere", "Tree", true)]
    public void A_list_from_a_file_is_used_if_it_can_be_read(string name, string firstKey, bool fails)
    {
        Assert.Equal(firstKey, Make(name, usesPathFile: true).GetFirstKey());
        Assert.Equal(fails ? 1 : 0, game.Errors.Count);
    }

    sealed class NotificationLog : Observer
    {
        public readonly List<Node?> Nodes = [];
        public override void OnNotify(ISubject subject, object args) => Nodes.Add(((Notification)args).Args[0] as Node);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_auto_loader_notifies_of_each_loaded_object(bool isAsync)
    {
        var loader = Make();
        var auto = loader.Node.Add<AutoLoader>();
        (auto.ResourceToLoad, auto.NbToLoad, auto.LoadAsync) = ("Tree", 3, isAsync);
        var log = new Node("Ear").Add<NotificationLog>();
        auto.RegisterObserver(log);
        game.Frame(5);
        Assert.Equal(3, loader.Node.Children.Length);
        Assert.Equal(3, log.Nodes.Count);
        Assert.Equal(loader.Node.Children[^1], log.Nodes[^1]);
    }
}
