using Engine;
using Vorel.Core;
using Vorel.Downloads;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Requests;
using Vorel.Hardware.Services;
using static Velmora.Tests.Framework.Downloads.ContentWorld;

namespace Velmora.Tests.Framework.Downloads;

public sealed class DownloadTests : IDisposable
{
    readonly ContentWorld world = new();
    readonly List<string> diary = [];

    public void Dispose() => world.Dispose();

    AssetDownloadRequest Ask(string path, bool waits = true)
    {
        var request = AssetDownloadRequest.CreateRequest(path);
        request.OnSucceeded += _ => diary.Add("success");
        request.OnFailed += it => diary.Add(it.FailReason.ToString());
        request.OnCompleted += _ => diary.Add("end");
        request.StartDownload();
        if (waits) world.Game.Until(() => diary.Contains("end"), 60);
        return request;
    }

    string Take()
    {
        string text = string.Join(" ", diary);
        diary.Clear();
        return text;
    }

    [Fact]
    public void A_file_comes_once_and_again_when_the_server_has_another()
    {
        world.Offer("Levels/One.json", "first");
        world.Know();
        var request = Ask("Levels/One.json");
        Assert.Equal("success end", Take());
        Assert.Equal((1, "first"), (request.Progress, ((TextDownloadRequest)request).GetRequestContents()));
        Assert.Equal("Levels/One.json", world.Take("GET"));
        Assert.True(ManifestManager.LocalManifest!["Levels/One.json"]!.Hash == Md5("first"u8.ToArray()));

        Ask("Levels/One.json");
        Assert.Equal(("success end", ""), (Take(), world.Take("GET")));

        world.Offer("Levels/One.json", "second");
        ManifestManager.LocalManifest["Levels/One.json"]!.Downloading = true;              // the program ended while it came
        ManifestManager.LocalManifest["Levels/One.json"]!.Exists = false;
        ManifestManager.LocalManifest.Save();
        world.Restart();
        world.Know();
        Assert.Equal(["Levels/One.json"], ManifestManager.OutdatedFiles);
        bool isDone = false;
        ManifestManager.DownloadComplete += () => isDone = true;
        ManifestManager.UpdateAllOutdated();
        world.Game.Until(() => isDone, 60);
        Assert.Equal("second", Read("Levels/One.json"));
        Assert.Empty(ManifestManager.OutdatedFiles);
        Assert.Contains("\"exists\": \"True\"", Read("Local.json"));
    }

    [Theory]
    [InlineData("rest", "bytes=1000-")]
    [InlineData("changed meanwhile", "bytes=1000-, Long.txt")]
    [InlineData("whole answer", "bytes=1000-")]
    [InlineData("complete already", "bytes=3000-, Long.txt")]
    public void A_broken_transfer_goes_on_where_it_was_and_never_mixes_files(string what, string asked)
    {
        string old = new('a', 3000), now = what == "changed meanwhile" ? new('b', 3000) : old;
        world.Offer("Long.txt", now);
        world.Know();
        ManifestManager.LocalManifest!.AddFromServerManifest("Long.txt", true);
        world.IgnoresRanges = what == "whole answer";
        Write("Temp/Long.txt", old[..(what == "complete already" ? 3000 : 1000)]);
        Ask("Long.txt");
        Assert.Equal("success end", Take());
        Assert.Equal("Long.txt " + asked, world.Take("GET"));
        Assert.Equal(now, Read("Long.txt"));
        Assert.False(File.Exists(PathOf("Temp/Long.txt")));
    }

    [Fact]
    public void A_line_that_breaks_leaves_the_old_file_and_a_beginning_of_the_new_one()
    {
        world.Offer("Big.txt", "old");
        world.Know();
        Ask("Big.txt");
        world.Offer("Big.txt", new('x', 600_000));
        world.Restart();
        world.Know();
        world.CutAfter = 300_000;
        Take();
        Ask("Big.txt");
        Assert.Equal("CannotConnectToInternet end", Take());
        Assert.Equal("old", Read("Big.txt"));
        Assert.True(new FileInfo(PathOf("Temp/Big.txt")).Length > 0);
        world.CutAfter = int.MaxValue;
        world.Take("GET");
        Ask("Big.txt");
        Assert.Equal("success end", Take());
        Assert.StartsWith("Big.txt bytes=", world.Take("GET"));
        Assert.Equal(600_000, Read("Big.txt")!.Length);
    }

    [Theory]
    [InlineData(404, null)]
    [InlineData(503, "old")]
    public void What_the_server_no_longer_has_goes_but_its_troubles_cost_nothing(int code, string? left)
    {
        world.Offer("Page.txt", "new");
        world.Know();
        Write("Page.txt", "old");
        world.Codes["Page.txt"] = code;
        Ask("Page.txt");
        Assert.Equal("InvalidResponse end", Take());
        Assert.Equal(left, Read("Page.txt"));
        Assert.False(File.Exists(PathOf("Temp/Page.txt")));
    }

    [Fact]
    public void What_does_not_fit_its_promise_is_not_kept()
    {
        world.Offer("Map.txt", "real");
        world.Know();
        world.Offer("Map.txt", "forged", isListed: false);
        Ask("Map.txt");
        Assert.Equal("InvalidResponse end", Take());
        Assert.Null(Read("Map.txt"));
    }

    [Theory]
    [InlineData("../../Prefs.json")]
    [InlineData("/etc/passwd.txt")]
    [InlineData("Art/../../../x.txt")]
    [InlineData("C:/x.txt")]
    public void Nothing_leaves_the_content_folder(string path)
    {
        Ask(path);
        Assert.Equal("InvalidRequest end", Take());
        Assert.Equal("", world.Take("GET"));
        Assert.False(Manifest.FromJSON<ServerManifest>($"{{\"{path}\":{{\"hash\":\"1\"}}, \"Good.txt\":{{\"hash\":\"2\"}}}}").Contains(path));
        Write("Side.manifest", $"{{\"RelativePath\":\"{path}\",\"AssetFileHash\":\"1\"}}");
        Assert.Null(ManifestEntry.LoadFromDisk("Side.manifest"));
    }

    [Fact]
    public void A_full_disk_and_a_missing_network_are_named()
    {
        world.Offer("Page.txt", "12345");
        CoreServices.Set<IHardwareService>(new Disk(5));
        Ask("Page.txt");
        Assert.Equal(("DiskFull end", ""), (Take(), world.Take("GET")));
        CoreServices.Set<IHardwareService>(new Disk(32 << 20));                           // the rest is for saved games
        Ask("Page.txt");
        Assert.Equal(("DiskFull end", "Page.txt"), (Take(), world.Take("GET")));
        Assert.False(File.Exists(PathOf("Temp/Page.txt")));
        CoreServices.Set<IHardwareService>(null!);
        Web.IsReachable = false;
        world.Game.Frame(2);
        Ask("Page.txt");
        Assert.Equal("CannotConnectToInternet end", Take());
    }

    [Fact]
    public void So_many_at_a_time_and_each_file_once()
    {
        world.Gate = new(0);
        var downloader = AssetDownloader.Instance;
        downloader.SetMaxConcurrentRequests(2);
        Assert.Throws<ArgumentException>(() => downloader.SetMaxConcurrentRequests(0));
        for (int i = 0; i < 5; i++) world.Offer($"{i}.txt", $"{i}");
        for (int i = 0; i < 5; i++) Ask($"{i}.txt", waits: false);
        var twin = Ask("3.txt", waits: false);
        Assert.Equal(2, downloader.ActiveDownloadRequests.Count);
        Assert.Equal(AssetDownloadState.Downloading, downloader.GetRequestState("4.txt"));
        Assert.Equal(AssetDownloadState.NotStarted, downloader.GetRequestState("9.txt"));
        int most = 0;
        world.Gate.Release(5);
        world.Game.Until(() =>
        {
            most = Math.Max(most, downloader.ActiveDownloadRequests.Count);
            return diary.Count(it => it == "end") == 6;
        }, 200);
        Assert.Equal(2, most);
        Assert.True(twin.IsOver && twin.IsComplete);
        Assert.Equal(5, world.Take("GET").Split(", ").Length);
        world.Game.Frame(2);
        Assert.False(downloader.IsDownloading);

        downloader.YieldNewRequests();
        diary.Clear();
        world.Offer("5.txt", "5");
        Ask("5.txt", waits: false);
        Assert.Equal(AssetDownloadState.Yielded, downloader.GetRequestState("5.txt"));
        world.Gate.Release();
        downloader.ResumeYieldedRequests();
        world.Game.Until(() => diary.Contains("end"), 60);
        Assert.Equal("success end", Take());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_list_takes_along_what_waits_for_its_place(bool isHeld)
    {
        AssetDownloader.Instance.SetMaxConcurrentRequests(1);
        foreach (string path in (string[])["a.txt", "b.txt"]) world.Offer(path, path);
        world.Know();
        var list = new BulkRequest("both", ["a.txt", "b.txt"]);
        bool isOver = false;
        list.OnCompleted += _ => isOver = true;
        list.StartDownload();
        world.Game.Frame();
        if (isHeld) AssetDownloader.Instance.YieldNewRequests();
        Ask("b.txt", waits: false);
        if (isHeld)
        {
            world.Game.Seconds(1);
            Assert.False(isOver);
            AssetDownloader.Instance.ResumeYieldedRequests();
        }
        world.Game.Until(() => isOver, 60);
        Assert.Equal(("a.txt", "b.txt"), (Read("a.txt"), Read("b.txt")));
    }

    [Fact]
    public void Minimising_the_game_ends_all_downloads()
    {
        world.Gate = new(0);
        AssetDownloader.Instance.SetMaxConcurrentRequests(1);
        for (int i = 0; i < 3; i++) world.Offer($"{i}.txt", $"{i}");
        AssetDownloadRequest[] all = [.. Enumerable.Range(0, 3).Select(i => Ask($"{i}.txt", waits: false))];
        world.Game.Frame(3);
        AssetDownloader.Instance.AbortAllRequests(false);
        Assert.Equal("Cancelled end Cancelled end Cancelled end", Take());
        Assert.All(all, it => Assert.True(it.IsOver));
        world.Game.Frame(3);
        Assert.False(AssetDownloader.Instance.IsDownloading);
        Assert.Empty(AssetDownloader.Instance.ActiveDownloadRequests);

        foreach (var it in all) it.StartDownload();                                       // one runs, two wait for it
        Assert.All(all, it => Assert.False(it.IsOver));
        world.Gate.Release(9);
        world.Game.Until(() => all.All(it => it.IsOver), 60);
        Assert.All(all, it => Assert.True(it.IsComplete));
    }

    [Fact]
    public void A_list_of_files_goes_on_after_a_missing_one()
    {
        world.Offer("A.txt", "a");
        world.Offer("C.txt", "c");
        List<string> begun = [];
        BulkRequest bulk = new("all", ["A.txt", "", "B.txt", "A.txt", "C.txt"]) { AbortOnChildRequestFailed = false };
        Assert.Equal(BulkRequest.CalculateAssetHash("all", ["C.txt", "A.txt", "A.txt", "B.txt"]), bulk.GetHashCode());
        bulk.OnFileStartDownload += it => begun.Add(it.RelativePath);
        bulk.OnFailed += it => diary.Add(it.GetFailingRequest()!.RelativePath);
        bulk.OnCompleted += _ => diary.Add("end");
        bulk.StartDownload();
        world.Game.Until(() => diary.Contains("end"), 60);
        Assert.Equal("B.txt end", Take());
        Assert.Equal(["A.txt", "B.txt", "C.txt"], begun);
        Assert.Equal("c", Read("C.txt"));

        BulkRequest given = new("given up", ["A.txt", "B.txt"]);
        given.OnFailed += it => diary.Add(it.FailReason.ToString());
        given.StartDownload();
        world.Game.Until(() => given.ActiveRequest != null, 60);
        AssetDownloader.Instance.AbortRequest(given);
        Assert.Equal("Cancelled", Take());

        BulkRequest strict = new("strict", ["B.txt", "D.txt"]);
        strict.OnCompleted += _ => diary.Add("end");
        strict.StartDownload();
        world.Take("GET");
        world.Game.Until(() => diary.Contains("end"), 60);
        Assert.Equal("B.txt", world.Take("GET"));
    }

    [Fact]
    public void A_side_file_tells_when_the_content_must_come_again()
    {
        void Side(string hash) =>
            world.Offer("Zone.manifest", $"{{\"RelativePath\":\"Zone.txt\",\"AssetFileHash\":\"{hash}\",\"EngineVersion\":\"\"}}", isListed: false);
        world.Offer("Zone.txt", "old zone", isListed: false);
        Side("1");
        Ask("Zone.manifest");
        Assert.Equal(("success end", "old zone"), (Take(), Read("Zone.txt")));
        Assert.Equal("Zone.manifest, Zone.txt", world.Take("GET"));

        // offline the content here is good enough
        Web.IsReachable = false;
        world.Game.Frame(2);
        Ask("Zone.manifest");
        Assert.Equal("success end", Take());
        Web.IsReachable = true;
        world.Game.Frame(2);

        world.Offer("Zone.txt", "new zone", isListed: false);
        Side("2");
        Files.Delete("Zone.manifest");
        Ask("Zone.manifest");
        Assert.Equal(("success end", "new zone"), (Take(), Read("Zone.txt")));
    }

    [Theory]
    [InlineData("README")]
    [InlineData("Zone.exe")]
    [InlineData("Zone.manifest")]
    [InlineData("../Zone.txt")]
    public void A_side_file_that_names_no_content_fails(string content)
    {
        world.Offer("Zone.manifest", $"{{\"RelativePath\":\"{content}\",\"AssetFileHash\":\"1\"}}", isListed: false);
        Ask("Zone.manifest", waits: false);
        world.Game.Until(() => diary.Count > 0, 60);                                      // only content has an end
        Assert.Equal("ManifestOfflineRequiresDownload", Take());
    }

    static class Files
    {
        public static void Delete(string path) { if (Read(path) != null) Vorel.Downloads.FileIO.Files.PersistentAssets.Delete(path); }
    }

    [Fact]
    public void Without_a_server_the_list_of_the_last_time_serves()
    {
        world.Offer("Page.txt", "1");
        world.Know();
        foreach (string spoilt in (string[])["<html>Who are you?</html>", "", "[]", "{\"Page.txt\":-}"])
        {
            world.Restart();
            world.Offer("Manifest.json", spoilt, isListed: false);
            world.Know();
            Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
        }
        world.Restart();
        world.Codes["Manifest.json"] = 500;
        world.Know();
        Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
        world.Restart();
        Web.IsReachable = false;
        world.Game.Frame(2);
        world.Know();
        Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
    }
}
