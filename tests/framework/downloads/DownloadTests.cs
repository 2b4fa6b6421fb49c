using Engine;
using Vorel.Core;
using Vorel.Downloads;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Requests;
using Vorel.Hardware.Services;
using static Velmora.Tests.Framework.Downloads.ContentFixture;

namespace Velmora.Tests.Framework.Downloads;

public sealed class DownloadTests : IDisposable
{
    readonly ContentFixture fixture = new();
    readonly List<string> events = [];

    public void Dispose() => fixture.Dispose();

    AssetDownloadRequest Request(string path, bool waits = true)
    {
        var request = AssetDownloadRequest.CreateRequest(path);
        request.OnSucceeded += _ => events.Add("success");
        request.OnFailed += it => events.Add(it.FailReason.ToString());
        request.OnCompleted += _ => events.Add("end");
        request.StartDownload();
        if (waits) fixture.Game.Until(() => events.Contains("end"), 60);
        return request;
    }

    string TakeEvents()
    {
        string text = string.Join(" ", events);
        events.Clear();
        return text;
    }

    [Fact]
    public void A_file_is_downloaded_once_and_again_when_it_changes()
    {
        fixture.AddFile("Levels/One.json", "first");
        fixture.LoadManifest();
        var request = Request("Levels/One.json");
        Assert.Equal("success end", TakeEvents());
        Assert.Equal((1, "first"), (request.Progress, ((TextDownloadRequest)request).GetRequestContents()));
        Assert.Equal("Levels/One.json", fixture.TakeRequests("GET"));
        Assert.True(ManifestManager.LocalManifest!["Levels/One.json"]!.Hash == Md5("first"u8.ToArray()));

        Request("Levels/One.json");
        Assert.Equal(("success end", ""), (TakeEvents(), fixture.TakeRequests("GET")));

        fixture.AddFile("Levels/One.json", "second");
        ManifestManager.LocalManifest["Levels/One.json"]!.Downloading = true;              // the program ended during the download
        ManifestManager.LocalManifest["Levels/One.json"]!.Exists = false;
        ManifestManager.LocalManifest.Save();
        fixture.Restart();
        fixture.LoadManifest();
        Assert.Equal(["Levels/One.json"], ManifestManager.OutdatedFiles);
        bool isDone = false;
        ManifestManager.DownloadComplete += () => isDone = true;
        ManifestManager.UpdateAllOutdated();
        fixture.Game.Until(() => isDone, 60);
        Assert.Equal("second", Read("Levels/One.json"));
        Assert.Empty(ManifestManager.OutdatedFiles);
        Assert.Contains("\"exists\": \"True\"", Read("Local.json"));
    }

    [Theory]
    [InlineData("rest", "bytes=1000-")]
    [InlineData("changed meanwhile", "bytes=1000-, Long.txt")]
    [InlineData("whole answer", "bytes=1000-")]
    [InlineData("complete already", "bytes=3000-, Long.txt")]
    public void An_interrupted_download_resumes_and_never_mixes_files(string scenario, string expectedRequests)
    {
        string old = new('a', 3000), current = scenario == "changed meanwhile" ? new('b', 3000) : old;
        fixture.AddFile("Long.txt", current);
        fixture.LoadManifest();
        ManifestManager.LocalManifest!.AddFromServerManifest("Long.txt", true);
        fixture.IgnoresRanges = scenario == "whole answer";
        Write("Temp/Long.txt", old[..(scenario == "complete already" ? 3000 : 1000)]);
        Request("Long.txt");
        Assert.Equal("success end", TakeEvents());
        Assert.Equal("Long.txt " + expectedRequests, fixture.TakeRequests("GET"));
        Assert.Equal(current, Read("Long.txt"));
        Assert.False(File.Exists(PathOf("Temp/Long.txt")));
    }

    [Fact]
    public void A_lost_connection_leaves_the_old_file_and_a_partial_download()
    {
        fixture.AddFile("Big.txt", "old");
        fixture.LoadManifest();
        Request("Big.txt");
        fixture.AddFile("Big.txt", new('x', 600_000));
        fixture.Restart();
        fixture.LoadManifest();
        fixture.CutAfter = 300_000;
        TakeEvents();
        Request("Big.txt");
        Assert.Equal("CannotConnectToInternet end", TakeEvents());
        Assert.Equal("old", Read("Big.txt"));
        Assert.True(new FileInfo(PathOf("Temp/Big.txt")).Length > 0);
        fixture.CutAfter = int.MaxValue;
        fixture.TakeRequests("GET");
        Request("Big.txt");
        Assert.Equal("success end", TakeEvents());
        Assert.StartsWith("Big.txt bytes=", fixture.TakeRequests("GET"));
        Assert.Equal(600_000, Read("Big.txt")!.Length);
    }

    [Theory]
    [InlineData(404, null)]
    [InlineData(503, "old")]
    public void Files_missing_on_the_server_are_deleted_but_server_errors_delete_nothing(int code, string? expectedText)
    {
        fixture.AddFile("Page.txt", "new");
        fixture.LoadManifest();
        Write("Page.txt", "old");
        fixture.StatusCodes["Page.txt"] = code;
        Request("Page.txt");
        Assert.Equal("InvalidResponse end", TakeEvents());
        Assert.Equal(expectedText, Read("Page.txt"));
        Assert.False(File.Exists(PathOf("Temp/Page.txt")));
    }

    [Fact]
    public void A_file_that_does_not_match_its_hash_is_discarded()
    {
        fixture.AddFile("Map.txt", "real");
        fixture.LoadManifest();
        fixture.AddFile("Map.txt", "forged", isListed: false);
        Request("Map.txt");
        Assert.Equal("InvalidResponse end", TakeEvents());
        Assert.Null(Read("Map.txt"));
    }

    [Theory]
    [InlineData("../../Prefs.json")]
    [InlineData("/etc/passwd.txt")]
    [InlineData("Art/../../../x.txt")]
    [InlineData("C:/x.txt")]
    public void Paths_outside_the_content_folder_are_rejected(string path)
    {
        Request(path);
        Assert.Equal("InvalidRequest end", TakeEvents());
        Assert.Equal("", fixture.TakeRequests("GET"));
        Assert.False(Manifest.FromJSON<ServerManifest>($"{{\"{path}\":{{\"hash\":\"1\"}}, \"Good.txt\":{{\"hash\":\"2\"}}}}").Contains(path));
        Write("Side.manifest", $"{{\"RelativePath\":\"{path}\",\"AssetFileHash\":\"1\"}}");
        Assert.Null(ManifestEntry.LoadFromDisk("Side.manifest"));
    }

    [Fact]
    public void A_full_disk_and_a_missing_network_are_reported()
    {
        fixture.AddFile("Page.txt", "12345");
        CoreServices.Set<IHardwareService>(new FakeDisk(5));
        Request("Page.txt");
        Assert.Equal(("DiskFull end", ""), (TakeEvents(), fixture.TakeRequests("GET")));
        CoreServices.Set<IHardwareService>(new FakeDisk(32 << 20));                       // the remaining space is reserved for saved games
        Request("Page.txt");
        Assert.Equal(("DiskFull end", "Page.txt"), (TakeEvents(), fixture.TakeRequests("GET")));
        Assert.False(File.Exists(PathOf("Temp/Page.txt")));
        CoreServices.Set<IHardwareService>(null!);
        Web.IsReachable = false;
        fixture.Game.Frame(2);
        Request("Page.txt");
        Assert.Equal("CannotConnectToInternet end", TakeEvents());
    }

    [Theory]
    [InlineData("Local.json.new", "Page.txt", "success end", 0)]                          // the local manifest cannot be saved
    [InlineData("Page.txt", "Page.txt", "DiskFull end", 0)]
    [InlineData("Page.asset_manifest", "Page.manifest", "InvalidResponse", 1)]
    public void A_download_ends_even_if_a_file_cannot_be_written(string blocked, string path, string expectedEvents, int errorCount)
    {
        fixture.AddFile("Page.txt", "1");
        fixture.AddFile("Page.manifest", "{\"RelativePath\":\"Page.txt\",\"AssetFileHash\":\"1\"}");
        fixture.LoadManifest();
        Directory.CreateDirectory(PathOf(blocked));
        Request(path, waits: false);
        fixture.Game.Until(() => events.Count > 0, 60);
        fixture.Game.Frame(2);
        Assert.Equal((expectedEvents, false), (TakeEvents(), AssetDownloader.Instance.IsDownloading));
        Assert.Equal(errorCount, fixture.Game.Errors.Count);
    }

    [Theory]
    [InlineData("Local.json")]
    [InlineData("Manifest.json")]
    public void A_locked_manifest_does_not_block_downloads(string manifest)
    {
        fixture.AddFile("Page.txt", "1");
        Write(manifest, "{}");
        using (new FileStream(PathOf(manifest), FileMode.Open, FileAccess.ReadWrite, FileShare.None))
        {
            fixture.LoadManifest();
            Request("Page.txt");
        }
        Assert.Equal("success end", TakeEvents());
    }

    [Fact]
    public void Files_that_were_aborted_by_minimizing_are_still_outdated()
    {
        fixture.AddFile("Page.txt", "1");
        fixture.LoadManifest();
        ManifestManager.LocalManifest!.AddFromServerManifest("Page.txt", true);
        ManifestManager.UpdateAllOutdated();
        Headless.Focus(true);
        Headless.Suspend(true);
        Assert.Equal(["Page.txt"], ManifestManager.OutdatedFiles);
    }

    [Fact]
    public void Concurrent_downloads_are_limited_and_each_file_is_downloaded_once()
    {
        fixture.Gate = new(0);
        var downloader = AssetDownloader.Instance;
        downloader.SetMaxConcurrentRequests(2);
        Assert.Throws<ArgumentException>(() => downloader.SetMaxConcurrentRequests(0));
        for (int i = 0; i < 5; i++) fixture.AddFile($"{i}.txt", $"{i}");
        for (int i = 0; i < 5; i++) Request($"{i}.txt", waits: false);
        var duplicate = Request("3.txt", waits: false);
        Assert.Equal(2, downloader.ActiveDownloadRequests.Count);
        Assert.Equal(AssetDownloadState.Downloading, downloader.GetRequestState("4.txt"));
        Assert.Equal(AssetDownloadState.NotStarted, downloader.GetRequestState("9.txt"));
        int max = 0;
        fixture.Gate.Release(5);
        fixture.Game.Until(() =>
        {
            max = Math.Max(max, downloader.ActiveDownloadRequests.Count);
            return events.Count(it => it == "end") == 6;
        }, 200);
        Assert.Equal(2, max);
        Assert.True(duplicate.IsOver && duplicate.IsComplete);
        Assert.Equal(5, fixture.TakeRequests("GET").Split(", ").Length);
        fixture.Game.Frame(2);
        Assert.False(downloader.IsDownloading);

        downloader.YieldNewRequests();
        events.Clear();
        fixture.AddFile("5.txt", "5");
        Request("5.txt", waits: false);
        Assert.Equal(AssetDownloadState.Yielded, downloader.GetRequestState("5.txt"));
        fixture.Gate.Release();
        downloader.ResumeYieldedRequests();
        fixture.Game.Until(() => events.Contains("end"), 60);
        Assert.Equal("success end", TakeEvents());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_bulk_request_shares_files_that_are_already_queued(bool isYielded)
    {
        AssetDownloader.Instance.SetMaxConcurrentRequests(1);
        foreach (string path in (string[])["a.txt", "b.txt"]) fixture.AddFile(path, path);
        fixture.LoadManifest();
        var bulk = new BulkRequest("both", ["a.txt", "b.txt"]);
        bool isOver = false;
        bulk.OnCompleted += _ => isOver = true;
        bulk.StartDownload();
        fixture.Game.Frame();
        if (isYielded) AssetDownloader.Instance.YieldNewRequests();
        Request("b.txt", waits: false);
        if (isYielded)
        {
            fixture.Game.Seconds(1);
            Assert.False(isOver);
            AssetDownloader.Instance.ResumeYieldedRequests();
        }
        fixture.Game.Until(() => isOver, 60);
        Assert.Equal(("a.txt", "b.txt"), (Read("a.txt"), Read("b.txt")));
    }

    [Fact]
    public void Aborted_downloads_can_be_restarted()
    {
        fixture.Gate = new(0);
        AssetDownloader.Instance.SetMaxConcurrentRequests(1);
        for (int i = 0; i < 3; i++) fixture.AddFile($"{i}.txt", $"{i}");
        AssetDownloadRequest[] all = [.. Enumerable.Range(0, 3).Select(i => Request($"{i}.txt", waits: false))];
        fixture.Game.Frame(3);
        AssetDownloader.Instance.AbortAllRequests(false);
        Assert.Equal("Cancelled end Cancelled end Cancelled end", TakeEvents());
        Assert.All(all, it => Assert.True(it.IsOver));
        fixture.Game.Frame(3);
        Assert.False(AssetDownloader.Instance.IsDownloading);
        Assert.Empty(AssetDownloader.Instance.ActiveDownloadRequests);

        foreach (var it in all) it.StartDownload();                                       // one starts, two are queued
        Assert.All(all, it => Assert.False(it.IsOver));
        fixture.Gate.Release(9);
        fixture.Game.Until(() => all.All(it => it.IsOver), 60);
        Assert.All(all, it => Assert.True(it.IsComplete));
    }

    [Fact]
    public void A_bulk_request_continues_after_a_missing_file()
    {
        fixture.AddFile("A.txt", "a");
        fixture.AddFile("C.txt", "c");
        List<string> started = [];
        BulkRequest bulk = new("all", ["A.txt", "", "B.txt", "A.txt", "C.txt"]) { AbortOnChildRequestFailed = false };
        Assert.Equal(BulkRequest.CalculateAssetHash("all", ["C.txt", "A.txt", "A.txt", "B.txt"]), bulk.GetHashCode());
        bulk.OnFileStartDownload += it => started.Add(it.RelativePath);
        bulk.OnFailed += it => events.Add(it.GetFailingRequest()!.RelativePath);
        bulk.OnCompleted += _ => events.Add("end");
        bulk.StartDownload();
        fixture.Game.Until(() => events.Contains("end"), 60);
        Assert.Equal("B.txt end", TakeEvents());
        Assert.Equal(["A.txt", "B.txt", "C.txt"], started);
        Assert.Equal("c", Read("C.txt"));

        BulkRequest aborted = new("given up", ["A.txt", "B.txt"]);
        aborted.OnFailed += it => events.Add(it.FailReason.ToString());
        aborted.StartDownload();
        fixture.Game.Until(() => aborted.ActiveRequest != null, 60);
        AssetDownloader.Instance.AbortRequest(aborted);
        Assert.Equal("Cancelled", TakeEvents());

        BulkRequest strict = new("strict", ["B.txt", "D.txt"]);
        strict.OnCompleted += _ => events.Add("end");
        strict.StartDownload();
        fixture.TakeRequests("GET");
        fixture.Game.Until(() => events.Contains("end"), 60);
        Assert.Equal("B.txt", fixture.TakeRequests("GET"));
    }

    [Fact]
    public void A_bulk_request_waits_for_the_content_of_a_manifest()
    {
        fixture.AddFile("Zone.manifest", "{\"RelativePath\":\"Zone.txt\",\"AssetFileHash\":\"1\"}", isListed: false);
        fixture.AddFile("Zone.txt", "zone", isListed: false);
        BulkRequest bulk = new("zone", ["Zone.manifest"]);
        bulk.OnChildRequestSucceeded += it => events.Add($"{it.RelativePath} {Read("Zone.txt")}");
        bulk.OnCompleted += _ => events.Add("end");
        bulk.StartDownload();
        fixture.Game.Until(() => events.Contains("end"), 60);
        Assert.Equal("Zone.manifest zone end", TakeEvents());
    }

    [Fact]
    public void A_manifest_decides_when_its_content_is_downloaded_again()
    {
        void AddManifest(string hash) =>
            fixture.AddFile("Zone.manifest", $"{{\"RelativePath\":\"Zone.txt\",\"AssetFileHash\":\"{hash}\",\"EngineVersion\":\"\"}}", isListed: false);
        fixture.AddFile("Zone.txt", "old zone", isListed: false);
        AddManifest("1");
        Request("Zone.manifest");
        Assert.Equal(("success end", "old zone"), (TakeEvents(), Read("Zone.txt")));
        Assert.Equal("Zone.manifest, Zone.txt", fixture.TakeRequests("GET"));

        // offline, the local content is good enough
        Web.IsReachable = false;
        fixture.Game.Frame(2);
        Request("Zone.manifest");
        Assert.Equal("success end", TakeEvents());
        Web.IsReachable = true;
        fixture.Game.Frame(2);

        fixture.AddFile("Zone.txt", "new zone", isListed: false);
        AddManifest("2");
        Files.Delete("Zone.manifest");
        Request("Zone.manifest");
        Assert.Equal(("success end", "new zone"), (TakeEvents(), Read("Zone.txt")));
    }

    [Fact]
    public void A_manifest_without_its_content_fails_offline()
    {
        fixture.AddFile("Zone.manifest", "newer");
        fixture.LoadManifest();
        foreach (string path in (string[])["Zone.manifest", "Zone.asset_manifest"]) Write(path, "{\"RelativePath\":\"Zone.txt\",\"AssetFileHash\":\"1\"}");
        Web.IsReachable = false;
        fixture.Game.Frame(2);
        Request("Zone.manifest", waits: false);
        fixture.Game.Until(() => events.Count > 0, 60);
        Assert.Equal("ManifestOfflineRequiresDownload", TakeEvents());
    }

    [Theory]
    [InlineData("README")]
    [InlineData("Zone.exe")]
    [InlineData("Zone.manifest")]
    [InlineData("../Zone.txt")]
    public void A_manifest_without_a_valid_content_file_fails(string content)
    {
        fixture.AddFile("Zone.manifest", $"{{\"RelativePath\":\"{content}\",\"AssetFileHash\":\"1\"}}", isListed: false);
        Request("Zone.manifest", waits: false);
        fixture.Game.Until(() => events.Count > 0, 60);                                   // only requests for content report an end
        Assert.Equal("ManifestOfflineRequiresDownload", TakeEvents());
    }

    static class Files
    {
        public static void Delete(string path) { if (Read(path) != null) Vorel.Downloads.FileIO.Files.PersistentAssets.Delete(path); }
    }

    [Fact]
    public void Without_a_server_the_last_manifest_is_used()
    {
        fixture.AddFile("Page.txt", "1");
        fixture.LoadManifest();
        foreach (string corrupt in (string[])["<html>Who are you?</html>", "", "[]", "{\"Page.txt\":-}"])
        {
            fixture.Restart();
            fixture.AddFile("Manifest.json", corrupt, isListed: false);
            fixture.LoadManifest();
            Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
        }
        fixture.Restart();
        fixture.StatusCodes["Manifest.json"] = 500;
        fixture.LoadManifest();
        Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
        fixture.Restart();
        Web.IsReachable = false;
        fixture.Game.Frame(2);
        fixture.LoadManifest();
        Assert.True(ManifestManager.ServerManifest!.Contains("Page.txt"));
    }
}
