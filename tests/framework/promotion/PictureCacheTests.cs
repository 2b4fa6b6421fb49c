using Engine;
using Vorel.Core;
using Vorel.Downloads.Requests;
using Vorel.Hardware.Services;
using Vorel.VorelNetwork;

namespace Velmora.Tests.Framework.Promotion;

/// Pictures are asked for where the settings say, kept as files, and thrown away when nobody wants them.
public sealed class PictureCacheTests : StageModule, IDisposable
{
    int drawn = 3;                                                                        // how wide the game's own picture is

    public override void Register(Catalogue catalogue) => catalogue.Asset(HouseNetwork.PicturePath + "pony", () => new Texture(drawn, 2));

    sealed class Server : IDisposable
    {
        readonly LocalServer web;
        public readonly List<string> Asked = [];
        public byte[] Picture = [], Vast = [];
        public string Address => web.Address;

        public Server() => web = new(context =>
        {
            string path = context.Request.Url!.AbsolutePath;
            lock (Asked) Asked.Add(path);
            if (path.Contains("missing")) context.Response.StatusCode = 404;
            else if (path.Contains("login")) context.Response.OutputStream.Write("<html>Who are you?</html>"u8);
            else context.Response.OutputStream.Write(path.Contains("vast") ? Vast : Picture);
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

    Headless Start(long free = 1 << 30)
    {
        var game = Headless.Start(options => (options.SaveFolder, options.Stage) = (folder, [this]));
        CoreServices.Set<IHardwareService>(new Disk(free));
        server.Picture = new Texture(3, 2).EncodePng();
        server.Vast = new Texture(30_000, 1).EncodePng();                                 // as high, it would fill the memory of any machine
        return game;
    }

    string KeptAt(string name) => Path.Join(folder, "pictures", name);

    [Fact]
    public void A_picture_is_fetched_once_and_kept()
    {
        string address = server.Address + "prod/kite.png?size=2";
        for (int run = 0; run < 2; run++)
        {
            using var game = Start();
            var pictures = new ContentProvider();
            bool isThere = false;
            pictures.Download(address, () => isThere = true);
            game.Until(() => isThere);
            Assert.Equal((3, 2), (pictures.GetTextureForRemoteUri(address)!.Width, pictures.GetTextureForRemoteUri(address)!.Height));
            Assert.True(pictures.IsAssetAvailable(address));
            Assert.Equal(["/prod/kite.png"], server.Asked);
        }
        Assert.True(File.Exists(KeptAt("prod/kite.png")));
    }

    [Fact]
    public void A_picture_that_comes_with_the_game_is_always_the_newest()
    {
        foreach (int width in (int[])[3, 5])
        {
            drawn = width;
            using var game = Start(free: 0);                                              // it needs no room
            var pictures = new ContentProvider();
            const string address = "https://house.invalid/prod/pony.png";
            pictures.Download(address);
            game.Until(() => pictures.IsAssetAvailable(address));
            var own = pictures.GetTextureForUri(address)!;
            Assert.Equal(width, own.Width);
            EngineObject.Destroy(own);                                                    // its owner may: the game's stays
            Assert.Equal(width, pictures.GetTextureForUri(address)!.Width);
        }
        Assert.Empty(server.Asked);
    }

    [Fact]
    public void What_is_no_picture_is_not_kept_and_does_not_hold_up_the_next()
    {
        using var game = Start();
        var pictures = new ContentProvider();
        List<string> told = [];
        pictures.DownloadFailed += request => told.Add($"{request.ResponseCode}");
        foreach (string name in (string[])["missing.png", "login.png", "vast.png", "there.png"]) pictures.Download(server.Address + "prod/" + name, () => told.Add(name));
        pictures.Download("no address", () => told.Add("none"));
        game.Until(() => told.Count == 8);
        Assert.Equal(["200", "200", "404", "login.png", "missing.png", "none", "there.png", "vast.png"], told.Order());
        Assert.Equal(1, pictures.TextureCount);
        Assert.Equal(["there.png"], Directory.EnumerateFiles(KeptAt("prod")).Select(Path.GetFileName).Where(it => it![0] != '.'));
    }

    [Theory]
    [InlineData("https://house.invalid/prod/kite.png")]
    [InlineData("{0}")]
    [InlineData("{0}..%2fkite.png")]
    [InlineData("{0}..%2ffiles%2fSaveManager%2fkite.png")]
    [InlineData("{0}prod/..%2f..%2f..%2fkite.png")]
    [InlineData("file:///etc/hostname")]
    public void Nobody_is_asked_and_nothing_written_where_it_may_not_be(string address)
    {
        using var game = Start();
        var pictures = new ContentProvider();
        bool isOver = false;
        pictures.Download(string.Format(address, server.Address), () => isOver = true);
        game.Until(() => isOver);
        Assert.Empty(server.Asked);
        Assert.Empty(Directory.EnumerateFiles(folder, "*kite*", SearchOption.AllDirectories));
        Assert.Equal(0, pictures.TextureCount);
    }

    [Fact]
    public void Pictures_that_nobody_wants_any_more_go_and_other_files_stay()
    {
        string all = server.Address + "prod/{0}";
        foreach (string[] wanted in (string[][])[["old.png", "both.png"], ["both.png", "new.png"]])
        {
            using var game = Start();
            File.WriteAllText(Path.Join(Directory.CreateDirectory(KeptAt("prod")).FullName, "mine.txt"), "stays");
            var pictures = new ContentProvider();
            pictures.RequiresCachedAssetCleanup();
            int count = 0;
            foreach (string name in wanted) pictures.Download(string.Format(all, name), () => count++, new(all));
            game.Until(() => count == wanted.Length);
            game.Frame(2);
        }
        Assert.Equal(["both.png", "mine.txt", "new.png"], Directory.EnumerateFiles(KeptAt("prod")).Select(Path.GetFileName).Where(it => it![0] != '.').Order());
    }

    [Fact]
    public void What_a_power_cut_has_spoilt_comes_again()
    {
        string all = server.Address + "prod/{0}", address = server.Address + "prod/kite.png";
        Directory.CreateDirectory(KeptAt("prod"));
        File.WriteAllBytes(KeptAt("prod/kite.png"), new byte[100]);
        File.WriteAllBytes(KeptAt("prod/.pictures"), new byte[100]);
        using var game = Start();
        var pictures = new ContentProvider();
        pictures.RequiresCachedAssetCleanup();
        bool isOver = false;
        pictures.Download(address, () => isOver = true, new(all));
        game.Until(() => isOver);
        game.Frame(2);
        Assert.Equal(3, pictures.GetTextureForRemoteUri(address)!.Width);
    }

    [Fact]
    public void Nothing_is_written_on_a_full_disk()
    {
        using var game = Start(free: ContentProvider.MIN_REQUIRED_SPACE);
        var pictures = new ContentProvider();
        bool isOver = false;
        pictures.DownloadCompleted += _ => isOver = true;
        pictures.Download(server.Address + "prod/kite.png");
        game.Until(() => isOver);
        Assert.False(File.Exists(KeptAt("prod/kite.png")));
    }
}
