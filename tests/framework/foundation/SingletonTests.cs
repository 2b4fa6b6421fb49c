using Engine;
using Vorel.Attributes;
using Vorel.Core;
using Vorel.Patterns.Singleton;
using Vorel.Utilities;

namespace Velmora.Tests.Framework.Foundation;

public sealed class SingletonTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    public sealed class Keeper : SingletonComponent<Keeper>;

    sealed class Plain : Singleton<Plain>
    {
        public int InitializeCount;
        protected override void Initialize()
        {
            Assert.Same(this, Instance);
            InitializeCount++;
        }
    }

    [ResourcePath("/Nowhere/Asset")]
    public sealed class Absent : ScriptableSingleton<Absent>;

    [Fact]
    public void A_manager_is_created_on_first_use_and_again_after_it_was_destroyed()
    {
        Assert.True(Keeper.IsInstanceNull);
        var first = Keeper.Instance;
        Assert.Same(first, Keeper.Instance);
        Assert.Equal("Keeper", first.Node.Name);

        EngineObject.Destroy(first.Node);
        game.Frame();

        Assert.True(Keeper.IsInstanceNull);
        Assert.NotSame(first, Keeper.Instance);
    }

    [Fact]
    public void A_manager_is_added_to_an_existing_node_of_its_name()
    {
        var node = new Node("Keeper");
        Assert.Same(node, Keeper.Instance.Node);
    }

    [Fact]
    public void The_latest_component_becomes_the_instance()
    {
        var first = Keeper.Instance;
        var second = new Node("Other").Add<Keeper>();
        Assert.Same(second, Keeper.Instance);

        EngineObject.DestroyNow(first);
        Assert.Same(second, Keeper.Instance);
        EngineObject.DestroyNow(second);
        Assert.True(Keeper.IsInstanceNull);
    }

    [Fact]
    public void A_plain_singleton_initializes_once_until_cleared()
    {
        var first = Plain.Instance;
        Assert.Equal(1, Plain.Instance.InitializeCount);
        first.Clear();
        Assert.True(Plain.IsInstanceNull);
        Assert.NotSame(first, Plain.Instance);
    }

    [Fact]
    public void A_missing_asset_is_null()
    {
        Assert.Null(Absent.Instance);
        Assert.Equal("Nowhere/Asset", new ResourcePathAttribute("/Nowhere/Asset").Path);
        Assert.Null(new ResourcePathAttribute("").Path);
        Assert.Equal(["Invalid path (empty/null)."], game.Errors);
    }

    [Fact]
    public void Services_are_found_by_the_interface_that_they_implement()
    {
        using var service = new MemoryStream();
        CoreServices.Set<IDisposable>(service);
        CoreServices.Set<IDisposable>("does not fit");
        Assert.True(CoreServices.TryGet<IDisposable>(out var found));
        Assert.Same(service, found);

        CoreServices.Remove<IDisposable>(disposing: true);
        Assert.False(service.CanRead);
        Assert.Null(CoreServices.Get<IDisposable>());
    }

    [Fact]
    public void Each_asset_has_one_live_copy()
    {
        var asset = new Node("Asset");
        var cache = new InstanceCache<Node>();
        var copy = cache.GetInstance(asset);
        Assert.Same(copy, cache.GetInstance(asset));
        Assert.Same(asset, cache.GetAsset(copy));
        Assert.Null(cache.GetAsset(asset));
        cache.Dispose();
        Assert.Throws<ObjectDisposedException>(cache.Dispose);
    }
}
