namespace Vorel.Downloads.Requests;

/// <summary>Pictures that nobody wants any more are thrown away, once all wishes are known.</summary>
public sealed partial class ContentProvider
{
    const string ListName = ".pictures";                            // what this cache wrote, beside the files: nothing else is ever deleted

    public sealed class CleanupCacheRequestInfo(string baseUri)
    {
        public string BaseUri { get; } = baseUri;
        public string? Uri { get; set; }
    }

    readonly HashSet<string> _cachedAssets = [];
    int _cleanupRequestsCount, _cleanupRequestsRequired;
    string? sweepFolder;

    /// <summary>One more user will tell what it still needs.</summary>
    public void RequiresCachedAssetCleanup() => _cleanupRequestsRequired++;

    public void QueueCachedAssetsCleanup(CleanupCacheRequestInfo cleanupCacheRequestInfo)
    {
        ArgumentNullException.ThrowIfNull(cleanupCacheRequestInfo);
        _cleanupRequestsCount++;
        if (cleanupCacheRequestInfo.Uri is { } uri && System.Uri.TryCreate(uri, UriKind.Absolute, out var picture))
            _cachedAssets.Add(CachedDownloadRequest.ToLocalUri(CachedDownloadRequest.CacheFolder, picture).LocalPath);
        if (!System.Uri.TryCreate(cleanupCacheRequestInfo.BaseUri.Replace("{0}", "x", StringComparison.Ordinal), UriKind.Absolute, out var root)) return;
        string folder = Path.GetDirectoryName(CachedDownloadRequest.ToLocalUri(CachedDownloadRequest.CacheFolder, root).LocalPath) ?? "";
        if (folder.Length > Path.TrimEndingDirectorySeparator(Path.GetFullPath(CachedDownloadRequest.CacheFolder)).Length) sweepFolder = folder;
    }

    static string ListIn(string folder) => Path.Join(folder, ListName);

    static void Remember(string path) => File.AppendAllLines(ListIn(Path.GetDirectoryName(path)!), [Path.GetFileName(path)]);

    // Waits for the last download: before it, most wishes are still to come.
    void SweepWhenIdle()
    {
        if (sweepFolder is not { } folder || _cleanupRequestsCount == 0 || _cleanupRequestsCount < _cleanupRequestsRequired || !File.Exists(ListIn(folder)))
            return;
        try
        {
            var own = File.ReadAllLines(ListIn(folder)).Distinct().Where(name => !name.Contains('\0')).ToList();      // as a power cut leaves them
            foreach (string name in own)
            {
                string path = Path.Join(folder, Path.GetFileName(name));
                if (!_cachedAssets.Contains(path) && !_uriRequest.ContainsValue(path)) File.Delete(path);
            }
            File.WriteAllLines(ListIn(folder), own.Where(name => File.Exists(Path.Join(folder, Path.GetFileName(name)))));
        }
        catch (Exception error) when (Refusals.Is(error))
        {
            Log.Warning($"Old pictures stay: {error.Message}");
        }
    }
}
