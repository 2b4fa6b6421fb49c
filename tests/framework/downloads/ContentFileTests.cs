using System.Text;
using Engine;
using Vorel.Addressables;
using Vorel.Downloads;
using Vorel.Downloads.Dlc;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Utilities;

namespace Velmora.Tests.Framework.Downloads;

public sealed class ContentFileTests : IDisposable
{
    readonly ContentFixture fixture = new();
    public void Dispose() => fixture.Dispose();

    [Fact]
    public void The_file_extension_selects_the_type_of_request()
    {
        Assert.IsType<TextDownloadRequest>(RequestFactory.CreateRequest("Configs/Levels.json"));
        Assert.Equal("Bundles/Android/zone.pack", RequestFactory.CreateRequest<BundleDownloadRequest>("zone.pack").RelativePath);
        Assert.Contains(".PNG", Assert.Throws<NotSupportedException>(() => RequestFactory.CreateRequest("Art/Icon.PNG")).Message);
        Assert.Throws<InvalidOperationException>(() => RequestFactory.CreateRequest("README"));
    }

    [Fact]
    public void A_missing_texture_falls_back_to_another()
    {
        var request = RequestFactory.CreateRequest<TextureDownloadRequest>("Art/Gone.png");
        var fallback = new Texture(8, 8);
        request.SetFallbackTexture(fallback);
        List<object?> events = [];
        request.OnSucceeded += _ => events.Add(request.GetRequestContents());
        request.OnFailed += _ => events.Add("failed");
        request.OnCompleted += _ => events.Add("end");
        request.StartDownload();
        fixture.Game.Until(() => events.Contains("end"), 60);
        Assert.Equal([fallback, "end"], events);
    }

    [Fact]
    public void An_old_texture_survives_a_broken_connection()
    {
        ContentFixture.Write("Art/Face.png", "");
        byte[] old = new Texture(40, 60).EncodePng();
        File.WriteAllBytes(ContentFixture.PathOf("Art/Face.png"), old);
        fixture.AddFile("Art/Face.png", new string('x', 600_000));
        fixture.LoadManifest();
        fixture.CutAfter = 10;
        var request = RequestFactory.CreateRequest<TextureDownloadRequest>("Art/Face.png");
        request.SetFallbackTexture(new Texture(8, 8));
        bool isOver = false;
        request.OnCompleted += _ => isOver = true;
        request.StartDownload();
        fixture.Game.Until(() => isOver, 60);
        Assert.Equal(old, File.ReadAllBytes(ContentFixture.PathOf("Art/Face.png")));
    }

    [Fact]
    public void Incomplete_packs_are_rejected()
    {
        ContentFixture.Write("x.txt", "");
        string path = ContentFixture.PathOf("zone.pack");
        PackFile.Write(path, ("Words/Hello.txt", Encoding.UTF8.GetBytes("Hi")), ("Face.png", new Texture(4, 6).EncodePng()));
        Assert.Equal((true, AssetBundleFormat.Current), (new AssetBundleInfo(path).IsValid, new AssetBundleInfo(path).Format));
        var pack = AssetBundle.LoadFromFile(path)!;
        Assert.Equal("Hi", ((TextAsset)pack.LoadAsset("Words/Hello", typeof(TextAsset))!).Text);
        Assert.Equal(6, ((Texture)pack.LoadAsset("Face", typeof(Texture))!).Height);
        Assert.Null(pack.LoadAsset("Face", typeof(Sound)));

        byte[] large = new byte[64 << 20];                                                // a small file that unpacks to more than a pack may contain
        PackFile.Write(path, [.. Enumerable.Range(0, 9).Select(i => ($"{i}.png", large))]);
        Assert.Equal(8, PackFile.Read(path)!.Count);

        File.AppendAllText(path, "!");
        Assert.False(new AssetBundleInfo(path).IsValid);
        Assert.Null(AssetBundle.LoadFromFile(path));
        File.WriteAllText(path, "VlmPack");
        Assert.False(new AssetBundleInfo(path).IsValid);
    }

    [Fact]
    public void Local_manifests_survive_saving_and_loading()
    {
        LocalManifest manifest = new();
        manifest.Add("B.txt", new LocalManifestData { Hash = "abc", Exists = true }, false);
        manifest.Add("A.txt", new LocalManifestData { Hash = "def", Date = "today", Downloading = true }, true);
        Assert.Equal("""
            {
                "A.txt": {
                    "date": "today",
                    "downloading": "True",
                    "exists": "False",
                    "hash": "def"
                },
                "B.txt": {
                    "downloading": "False",
                    "exists": "True",
                    "hash": "abc"
                }
            }
            """.ReplaceLineEndings("\n"), ContentFixture.Read("Local.json")!.ReplaceLineEndings("\n"));
        var loaded = Manifest.CreateOrLoad<LocalManifest>();
        Assert.Equal((true, false, "def"), (loaded["A.txt"]!.Downloading, loaded["A.txt"]!.Exists, loaded["A.txt"]!.Hash));
        Assert.Equal(1, loaded.ActiveDownloadCount);
        Assert.True(loaded["A.txt"] == new ManifestData { Hash = "def", Date = "yesterday" });
        Assert.Null(Manifest.FromJSON<LocalManifest>("{\"C\":{\"Hash\":\"x\",\"exists\":\"perhaps\"}}")["C"]!.Hash);
    }

    [Fact]
    public void Content_keys_lead_to_paths_in_two_steps()
    {
        var structure = DataAsset.Make<StructureConfiguration>();
        structure.LoadFromJsonString("""{"top":"ignored","a":{"b":{"c":"ZONE"},"n":5}}""");
        Assert.Equal("ZONE", structure["a.b.c"]);
        Assert.Equal(["a.b.c"], structure);
        var paths = DataAsset.Make<PathsConfiguration>();
        paths.LoadFromJsonString("""{"ZONE":"Bundles/zone.pack","NONE":""}""");
        Assert.Equal(("Bundles/zone.pack", false, ""), (paths["ZONE"], paths.ContainsKey("NONE"), FileManager.GetPath("a.b.c")));
    }

    [Fact]
    public void Messages_hashes_and_names_of_downloads()
    {
        Assert.Equal("ERROR_UNEXPECTED", ErrorMessages.GetDownloadFailureErrorMessage(FailReason.InvalidRequest));
        ContentFixture.Write("x.txt", "abc");
        Assert.Equal("900150983cd24fb0d6963f7d28e17f72", CryptographyHelper.Md5(ContentFixture.PathOf("x.txt")));
        Assert.Equal("", CryptographyHelper.Sha256("nowhere"));
        Assert.Equal("cards_en-us.png", AssetDownloader.GetLocalizedBundleName("cards.png", "EN-US"));
        Assert.EndsWith("/dev/Bundles/Android/zone.pack", AssetLocator.GetRemoteUri("Bundles/Android/zone.pack"));
    }
}
