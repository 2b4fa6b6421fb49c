using System.Net;
using System.Security.Cryptography;
using System.Text;
using System.Threading;
using Engine;
using Vorel.Downloads;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Settings;

namespace Velmora.Tests.Framework.Downloads;

/// A game with an empty content folder, and a content server that can be told to misbehave.
sealed class ContentFixture : StageModule, IDisposable
{
    readonly LocalServer server;
    readonly string folder = Directory.CreateTempSubdirectory("content").FullName;

    public readonly Dictionary<string, byte[]> ServedFiles = [];
    public readonly List<string> Requests = [];
    public readonly Dictionary<string, int> StatusCodes = [];
    public int CutAfter = int.MaxValue;                                                   // after this many bytes, the connection breaks
    public bool IgnoresRanges;
    public SemaphoreSlim? Gate;

    public Headless Game { get; private set; }

    public ContentFixture()
    {
        server = new(Respond);
        Game = Start();
    }

    Headless Start() => Headless.Start(options => (options.SaveFolder, options.Stage) = (folder, [this]));

    public void Restart()
    {
        Game.Dispose();
        Game = Start();
    }

    public override void Register(AssetRegistry registry)
    {
        registry.AddScene("Initialization", () => new Node("Start"));
        registry.AddAsset("AssetDownloader/AssetDownloaderConfiguration", () =>
        {
            var settings = DataAsset.Make<AssetDownloaderConfiguration>();
            settings._remoteHost = new Uri(server.Address).Authority;
            settings._signedCookiePairs = ["a=1", "b=2"];
            return settings;
        });
    }

    public static string Md5(byte[] data) => Convert.ToHexStringLower(MD5.HashData(data));

    public void AddFile(string path, string text, bool isListed = true)
    {
        lock (Requests)
        {
            ServedFiles[path] = Encoding.UTF8.GetBytes(text);
            if (!isListed) return;
            var entries = ServedFiles.Where(it => it.Key != "Manifest.json").Select(it => $"\"{it.Key}\":{{\"hash\":\"{Md5(it.Value)}\",\"date\":\"today\"}}");
            ServedFiles["Manifest.json"] = Encoding.UTF8.GetBytes("{" + string.Join(",", entries) + "}");
        }
    }

    void Respond(HttpListenerContext context)
    {
        var (request, response) = (context.Request, context.Response);
        string path = string.Join('/', request.Url!.AbsolutePath.Split('/').Skip(3).Select(Uri.UnescapeDataString));
        byte[]? data;
        lock (Requests)
        {
            Requests.Add($"{request.HttpMethod} {path}{(request.Headers["Range"] is { } range ? " " + range : "")}");
            ServedFiles.TryGetValue(path, out data);
        }
        Assert.Equal("a=1;b=2", request.Headers["Cookie"]);
        if (data == null || StatusCodes.ContainsKey(path))
        {
            response.StatusCode = StatusCodes.GetValueOrDefault(path, 404);
            if (request.HttpMethod == "GET") response.OutputStream.Write("<?xml version=\"1.0\"?><Error>no</Error>"u8);
            return;
        }
        response.Headers["ETag"] = $"\"{Md5(data)}\"";
        if (request.HttpMethod == "HEAD")
        {
            response.ContentLength64 = data.Length;
            return;
        }
        Gate?.Wait(5000);
        int from = 0;
        if (!IgnoresRanges && request.Headers["Range"] is { } rangeHeader)
        {
            from = int.Parse(rangeHeader["bytes=".Length..^1]);
            response.StatusCode = from < data.Length ? 206 : 416;
            if (from >= data.Length) return;
        }
        response.ContentLength64 = data.Length - from;
        int count = Math.Min(CutAfter, data.Length - from);
        response.OutputStream.Write(data, from, count);
        response.OutputStream.Flush();
        if (count < data.Length - from) response.Abort();
    }

    public string TakeRequests(string method)
    {
        lock (Requests)
        {
            string text = string.Join(", ", Requests.Where(it => it.StartsWith(method, StringComparison.Ordinal)).Select(it => it[(method.Length + 1)..]));
            Requests.Clear();
            return text;
        }
    }

    public void LoadManifest()
    {
        ManifestManager.InitializeManifest();
        Game.Until(() => ManifestManager.IsInitialized && !ManifestManager.IsInitializing, 60);
        TakeRequests("GET");
    }

    public static string? Read(string path) => Files.PersistentAssets.Exists(path) ? Files.PersistentAssets.ReadAllText(path) : null;
    public static string PathOf(string path) => Files.PersistentAssets.RelativeToAbsolutePath(path);

    public static void Write(string path, string text)
    {
        AssetDownloadHandler.CreateContainingPath(PathOf(path));
        File.WriteAllText(PathOf(path), text);
    }

    public void Dispose()
    {
        Gate?.Release(100);
        Game.Dispose();
        server.Dispose();
        Directory.Delete(folder, true);
    }
}
