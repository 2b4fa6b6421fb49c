using Engine;
using Vorel.Addressables;
using Vorel.AssetDelivery;
using Vorel.AssetDelivery.Views;
using Vorel.Core;

namespace Velmora.Tests.Framework.Content;

/// Asset packs that are shipped with the game, or missing.
public sealed class AssetPackTests : StageModule, IDisposable
{
    readonly Headless game;

    public AssetPackTests() => game = Headless.Start(options => (options.Stage, options.Scene) = ([this], "Preload"));
    public void Dispose() => game.Dispose();

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Initialization"));
        registry.AddScene("Menu", () => new Node("Start"));
        registry.AddAsset("Initialization/PreloadSettings", () =>
        {
            var settings = DataAsset.Make<PreloadSettings>();
            settings._initialScene = "Menu";
            return settings;
        });
        registry.AddScene("Preload", () =>
        {
            var root = new Node("Preload");
            root.Add<PreloadView>().m_AssetDeliveryService = new Node("Packs").Add<AssetDeliveryService>();
        });
        registry.AddAsset("Configs/PlayAssetPackConfig", () => new TextAsset("""
            {"assetBundles":[{"name":"late","deliveryMode":"OnDemand"},{"name":"AddressableAssets","deliveryMode":"FastFollow"},5],
             "assetPacks":[{"name":"first","deliveryMode":"1"},{"name":"late","deliveryMode":"InstallTime"},{"name":"odd","deliveryMode":"Sometimes"}]}
            """));
        registry.AddAsset("Configs/PlayAddressableAssets", () => new TextAsset("""["Characters"]"""));
        registry.AddAsset("AssetPacks/AddressableAssets/characters_assets_all_3f2a/Hat", () => new TextAsset("from the pack"));
        registry.AddAsset("Data/Files/characters_assets_all_3f2a/Hat", () => new TextAsset("from the file"));
        registry.AddAsset("Data/Files/music_assets_all/Song", () => new TextAsset("la"));
    }

    static ProvideRequest Request(string folder, string name) => new(new($"Data/Files/{folder}{name}", name), typeof(AssetBundle));

    [Fact]
    public void Preloading_fetches_packs_in_order_and_then_starts_the_game()
    {
        List<string> lines = [];
        Log.Written += (_, text) => lines.Add(text);
        game.Until(() => Node.FindByName("Start") != null);
        Assert.Equal(["Retrieving Pack - first", "Retrieving Pack - AddressableAssets"],
            lines.Where(it => it.StartsWith("Retrieving", StringComparison.Ordinal)));
        Assert.Equal(3, game.Errors.Count);                                               // a duplicate, an unknown mode and a missing pack
        game.Frame(2);
        Assert.Null(Node.FindByName("Preload"));

        // a group that is delivered in packs is never loaded from its own path
        var request = Request("", "characters_assets_all_3f2a");
        var provider = new VorelSyncAssetBundleProvider();
        provider.Provide(request);
        Assert.True(request.Success);
        Assert.Equal("from the pack", ((TextAsset)((IAssetBundleResource)request.Result!).GetAssetBundle()!.LoadAsset("Hat", typeof(TextAsset))!).Text);
        provider.Release(request.Location, request.Result);
    }

    [Fact]
    public void Without_the_service_files_come_from_their_paths_and_a_load_waits_for_a_pending_unload()
    {
        CoreServices.Set<IAssetDeliveryService>(null!);
        var provider = new VorelAsyncAssetBundleProvider();
        var first = Request("", "music_assets_all");
        provider.Provide(first);
        Assert.False(first.IsDone);
        game.Frame();
        Assert.True(first.Success);
        provider.Release(first.Location, first.Result);
        var second = Request("", "music_assets_all");
        provider.Provide(second);
        game.Frame();
        Assert.False(second.IsDone);
        game.Frame();
        Assert.True(second.Success);

        var missing = Request("", "nothing");
        new VorelSyncAssetBundleProvider().Provide(missing);
        Assert.True(missing is { IsDone: true, Success: false, Error: null });
        _ = game.Errors;
    }

    [Theory]
    [InlineData("data/AddressableAssetPack/characters_assets_all_3f2a.bundle",
        "characters_assets_all_3f2a.bundle", "characters", "AddressableAssetPack", "characters_assets_all_3f2a.bundle")]
    [InlineData("x/y.bundle", "y.bundle", "", "x/y.bundle", "")]
    public void Locations_are_derived_from_names(string id, string key, string group, string pack, string bundlePath)
    {
        var location = new AssetDeliveryLocation(id, key);
        Assert.Equal((group, pack, bundlePath), (location.AddressableGroupName, location.AssetPackFolderName, location.BundleLocationInAssetPack));
        _ = game.Errors;
    }
}
