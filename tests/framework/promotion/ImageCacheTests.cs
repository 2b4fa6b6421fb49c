using Engine;
using Vorel.Core;
using Vorel.Downloads.Requests;
using Vorel.Hardware.Services;
using Vorel.VorelNetwork;

namespace Velmora.Tests.Framework.Promotion;

/// Images are requested from the configured address, cached as files, and deleted when they are no longer needed.
public sealed class ImageCacheTests : StageModule, IDisposable
{
    int builtInWidth = 3;                                                                 // width of the image that ships with the game

    public override void Register(AssetRegistry registry) => registry.AddAsset(HouseNetwork.TexturePath + "pony", () => new Texture(builtInWidth, 2));

    sealed class Server : IDisposable
    {
        readonly LocalServer web;
        public readonly List<string> Requests = [];
        public byte[] Image = [], HugeImage = [];
        public string Address => web.Address;

        public Server() => web = new(context =>
        {
            string path = context.Request.Url!.AbsolutePath;
            lock (Requests) Requests.Add(path);
            if (path.Contains("missing")) context.Response.StatusCode = 404;
            else if (path.Contains("login")) context.Response.OutputStream.Write("<html>Who are you?</html>"u8);
            else context.Response.OutputStream.Write(path.Contains("vast") ? HugeImage : Image);
        });

        public void Dispose() => web.Dispose();
    }

    readonly Server server = new();
    readonly string folder = Directory.CreateTempSubdirectory("pictures").FullName;

    public void Dispose()
    {
        server.Dispose();
        Directory.Delete(folder, true);
    }

    Headless Start(long freeSpace = 1 << 30)
    {
        var game = Headless.Start(options => (options.SaveFolder, options.Stage) = (folder, [this]));
        CoreServices.Set<IHardwareService>(new FakeDisk(freeSpace));
        server.Image = new Texture(3, 2).EncodePng();
        server.HugeImage = new Texture(30_000, 1).EncodePng();                            // wider than a texture may be
        return game;
    }

    string CachePath(string name) => Path.Join(folder, "pictures", name);

    [Fact]
    public void An_image_is_downloaded_once_and_cached()
    {
        string address = server.Address + "prod/kite.png?size=2";
        for (int run = 0; run < 2; run++)
        {
            using var game = Start();
            var contentProvider = new ContentProvider();
            bool isCompleted = false;
            contentProvider.Download(address, () => isCompleted = true);
            game.Until(() => isCompleted);
            Assert.Equal((3, 2), (contentProvider.GetTextureForRemoteUri(address)!.Width, contentProvider.GetTextureForRemoteUri(address)!.Height));
            Assert.True(contentProvider.IsAssetAvailable(address));
            Assert.Equal(["/prod/kite.png"], server.Requests);
        }
        Assert.True(File.Exists(CachePath("prod/kite.png")));
    }

    [Fact]
    public void A_built_in_image_is_always_up_to_date()
    {
        foreach (int width in (int[])[3, 5])
        {
            builtInWidth = width;
            using var game = Start(freeSpace: 0);                                         // built-in images need no disk space
            var contentProvider = new ContentProvider();
            const string address = "https://house.invalid/prod/pony.png";
            contentProvider.Download(address);
            game.Until(() => contentProvider.IsAssetAvailable(address));
            var texture = contentProvider.GetTextureForUri(address)!;
            Assert.Equal(width, texture.Width);
            EngineObject.Destroy(texture);                                                // the caller's copy; the built-in image stays
            Assert.Equal(width, contentProvider.GetTextureForUri(address)!.Width);
        }
        Assert.Empty(server.Requests);
    }

    [Fact]
    public void Invalid_images_are_not_cached_and_do_not_block_the_next_ones()
    {
        using var game = Start();
        var contentProvider = new ContentProvider();
        List<string> outcomes = [];
        contentProvider.DownloadFailed += request => outcomes.Add($"{request.ResponseCode}");
        foreach (string name in (string[])["missing.png", "login.png", "vast.png", "there.png"])
            contentProvider.Download(server.Address + "prod/" + name, () => outcomes.Add(name));
        contentProvider.Download("no address", () => outcomes.Add("none"));
        game.Until(() => outcomes.Count == 8);
        Assert.Equal(["200", "200", "404", "login.png", "missing.png", "none", "there.png", "vast.png"], outcomes.Order());
        Assert.Equal(1, contentProvider.TextureCount);
        Assert.Equal(["there.png"], Directory.EnumerateFiles(CachePath("prod")).Select(Path.GetFileName).Where(it => it![0] != '.'));
    }

    [Theory]
    [InlineData("https://house.invalid/prod/kite.png")]
    [InlineData("{0}")]
    [InlineData("{0}..%2fkite.png")]
    [InlineData("{0}..%2ffiles%2fSaveManager%2fkite.png")]
    [InlineData("{0}prod/..%2f..%2f..%2fkite.png")]
    [InlineData("file:///etc/hostname")]
    public void Nothing_is_requested_or_written_outside_the_allowed_addresses(string address)
    {
        using var game = Start();
        var contentProvider = new ContentProvider();
        bool isOver = false;
        contentProvider.Download(string.Format(address, server.Address), () => isOver = true);
        game.Until(() => isOver);
        Assert.Empty(server.Requests);
        Assert.Empty(Directory.EnumerateFiles(folder, "*kite*", SearchOption.AllDirectories));
        Assert.Equal(0, contentProvider.TextureCount);
    }

    [Fact]
    public void Unused_images_are_deleted_and_other_files_stay()
    {
        string addressPattern = server.Address + "prod/{0}";
        foreach (string[] neededNames in (string[][])[["old.png", "both.png"], ["both.png", "new.png"]])
        {
            using var game = Start();
            File.WriteAllText(Path.Join(Directory.CreateDirectory(CachePath("prod")).FullName, "mine.txt"), "stays");
            var contentProvider = new ContentProvider();
            contentProvider.RequiresCachedAssetCleanup();
            int count = 0;
            foreach (string name in neededNames) contentProvider.Download(string.Format(addressPattern, name), () => count++, new(addressPattern));
            game.Until(() => count == neededNames.Length);
            game.Seconds(5);
            contentProvider.RequiresCachedAssetCleanup();                                  // another user, which starts later
            contentProvider.Download(string.Format(addressPattern, "late.png"), null, new(addressPattern));
            game.Seconds(30);
        }
        Assert.Single(server.Requests, "/prod/late.png");
        Assert.Equal(["both.png", "late.png", "mine.txt", "new.png"],
            Directory.EnumerateFiles(CachePath("prod")).Select(Path.GetFileName).Where(it => it![0] != '.').Order());
    }

    [Theory, InlineData(false), InlineData(true)]
    public void Images_damaged_by_a_power_cut_are_downloaded_again(bool lacksOnlyItsEnd)
    {
        string addressPattern = server.Address + "prod/{0}", address = server.Address + "prod/kite.png";
        using var game = Start();
        Directory.CreateDirectory(CachePath("prod"));
        File.WriteAllBytes(CachePath("prod/kite.png"), [.. lacksOnlyItsEnd ? new Texture(5, 2).EncodePng()[..^12] : [], .. new byte[100]]);
        File.WriteAllBytes(CachePath("prod/.pictures"), new byte[100]);
        var contentProvider = new ContentProvider();
        contentProvider.RequiresCachedAssetCleanup();
        bool isOver = false;
        contentProvider.Download(address, () => isOver = true, new(addressPattern));
        game.Until(() => isOver);
        game.Frame(2);
        Assert.Equal(3, contentProvider.GetTextureForRemoteUri(address)!.Width);
    }

    [Fact]
    public void Nothing_is_written_on_a_full_disk()
    {
        using var game = Start(freeSpace: ContentProvider.MIN_REQUIRED_SPACE);
        var contentProvider = new ContentProvider();
        bool isOver = false;
        contentProvider.DownloadCompleted += _ => isOver = true;
        contentProvider.Download(server.Address + "prod/kite.png");
        game.Until(() => isOver);
        Assert.False(File.Exists(CachePath("prod/kite.png")));
    }
}
