using Engine;
using Vorel.Addressables;
using Vorel.AssetDelivery;
using Vorel.AssetDelivery.Views;
using Vorel.Core;

namespace Velmora.Tests.Framework.Content;

/// Packs of content that come with the game, or do not.
public sealed class AssetPackTests : StageModule, IDisposable
{
    readonly Headless game;

    public AssetPackTests() => game = Headless.Start(options => (options.Stage, options.Scene) = ([this], "Preload"));
    public void Dispose() => game.Dispose();

    public override void Register(Catalogue catalogue)
    {
        catalogue.Scene("Initialization", () => new Node("Initialization"));
        catalogue.Scene("Menu", () => new Node("Start"));
        catalogue.Asset("Initialization/PreloadSettings", () =>
        {
            var settings = DataAsset.Make<PreloadSettings>();
            settings._initialScene = "Menu";
            return settings;
        });
        catalogue.Scene("Preload", () =>
        {
            var root = new Node("Preload");
            root.Add<PreloadView>().m_AssetDeliveryService = new Node("Packs").Add<AssetDeliveryService>();
        });
        catalogue.Asset("Configs/PlayAssetPackConfig", () => new TextAsset("""
            {"assetBundles":[{"name":"late","deliveryMode":"OnDemand"},{"name":"AddressableAssets","deliveryMode":"FastFollow"},5],
             "assetPacks":[{"name":"first","deliveryMode":"1"},{"name":"late","deliveryMode":"InstallTime"},{"name":"odd","deliveryMode":"Sometimes"}]}
            """));
        catalogue.Asset("Configs/PlayAddressableAssets", () => new TextAsset("""["Characters"]"""));
        catalogue.Asset("AssetPacks/AddressableAssets/characters_assets_all_3f2a/Hat", () => new TextAsset("from the pack"));
        catalogue.Asset("Data/Files/characters_assets_all_3f2a/Hat", () => new TextAsset("from the file"));
        catalogue.Asset("Data/Files/music_assets_all/Song", () => new TextAsset("la"));
    }

    static ProvideRequest Ask(string folder, string name) => new(new($"Data/Files/{folder}{name}", name), typeof(AssetBundle));

    [Fact]
    public void The_preloading_fetches_packs_in_order_and_leads_on()
    {
        List<string> lines = [];
        Log.Written += (_, text) => lines.Add(text);
        game.Until(() => Node.Named("Start") != null);
        Assert.Equal(["Retrieving Pack - first", "Retrieving Pack - AddressableAssets"],
            lines.Where(it => it.StartsWith("Retrieving", StringComparison.Ordinal)));
        Assert.Equal(3, game.Errors.Count);                                               // listed twice, unknown mode, a pack that is not there
        game.Frame(2);
        Assert.Null(Node.Named("Preload"));

        // a group that is delivered in packs never comes from its own path
        var request = Ask("", "characters_assets_all_3f2a");
        var provider = new VorelSyncAssetBundleProvider();
        provider.Provide(request);
        Assert.True(request.Success);
        Assert.Equal("from the pack", ((TextAsset)((IAssetBundleResource)request.Result!).GetAssetBundle()!.LoadAsset("Hat", typeof(TextAsset))!).Text);
        provider.Release(request.Location, request.Result);
    }

    [Fact]
    public void Without_the_service_files_come_from_their_paths_and_a_load_waits_for_the_unload_before_it()
    {
        CoreServices.Set<IAssetDeliveryService>(null!);
        var provider = new VorelAsyncAssetBundleProvider();
        var first = Ask("", "music_assets_all");
        provider.Provide(first);
        Assert.False(first.IsDone);
        game.Frame();
        Assert.True(first.Success);
        provider.Release(first.Location, first.Result);
        var second = Ask("", "music_assets_all");
        provider.Provide(second);
        game.Frame();
        Assert.False(second.IsDone);
        game.Frame();
        Assert.True(second.Success);

        var missing = Ask("", "nothing");
        new VorelSyncAssetBundleProvider().Provide(missing);
        Assert.True(missing is { IsDone: true, Success: false, Error: null });
        _ = game.Errors;
    }

    [Theory]
    [InlineData("data/AddressableAssetPack/characters_assets_all_3f2a.bundle",
        "characters_assets_all_3f2a.bundle", "characters", "AddressableAssetPack", "characters_assets_all_3f2a.bundle")]
    [InlineData("x/y.bundle", "y.bundle", "", "x/y.bundle", "")]
    public void Places_are_told_from_names(string id, string key, string group, string pack, string inside)
    {
        var location = new AssetDeliveryLocation(id, key);
        Assert.Equal((group, pack, inside), (location.AddressableGroupName, location.AssetPackFolderName, location.BundleLocationInAssetPack));
        _ = game.Errors;
    }
}
