using Vorel.Utilities;

namespace Vorel.Downloads.Requests;

/// <summary>Deletes cached images that are no longer needed, once all users have reported theirs.</summary>
public sealed partial class ContentProvider
{
    const string IndexName = ".pictures";                           // lists the files this cache wrote; nothing else is ever deleted
    const float SweepDelay = 20;                                    // the users start one after the other, each when the one before has its images

    public sealed class CleanupCacheRequestInfo(string baseUri)
    {
        public string BaseUri { get; } = baseUri;
        public string? Uri { get; set; }
    }

    readonly HashSet<string> _cachedAssets = [];
    int _cleanupRequestsCount, _cleanupRequestsRequired;
    string? sweepFolder;
    int sweepCallId;

    /// <summary>Announces one more user that will report which images it needs.</summary>
    public void RequiresCachedAssetCleanup() => _cleanupRequestsRequired++;

    public void QueueCachedAssetsCleanup(CleanupCacheRequestInfo cleanupCacheRequestInfo)
    {
        ArgumentNullException.ThrowIfNull(cleanupCacheRequestInfo);
        _cleanupRequestsCount++;
        if (cleanupCacheRequestInfo.Uri is { } uri && System.Uri.TryCreate(uri, UriKind.Absolute, out var imageUri))
            _cachedAssets.Add(CachedDownloadRequest.ToLocalUri(CachedDownloadRequest.CacheFolder, imageUri).LocalPath);
        if (!System.Uri.TryCreate(cleanupCacheRequestInfo.BaseUri.Replace("{0}", "x", StringComparison.Ordinal), UriKind.Absolute, out var sampleUri)) return;
        string folder = Path.GetDirectoryName(CachedDownloadRequest.ToLocalUri(CachedDownloadRequest.CacheFolder, sampleUri).LocalPath) ?? "";
        if (folder.Length > Path.TrimEndingDirectorySeparator(Path.GetFullPath(CachedDownloadRequest.CacheFolder)).Length) sweepFolder = folder;
    }

    static string IndexPath(string folder) => Path.Join(folder, IndexName);

    static void AddToIndex(string path) => File.AppendAllLines(IndexPath(Path.GetDirectoryName(path)!), [Path.GetFileName(path)]);

    // Called when the download queue is empty. More images may still be reported as needed.
    void SweepLater()
    {
        DelayCall.CancelWithID(sweepCallId);
        sweepCallId = DelayCall.BySeconds(SweepDelay, Sweep);
    }

    void Sweep()
    {
        if (_currentProcessingRequest != null || sweepFolder is not { } folder || !File.Exists(IndexPath(folder))) return;
        if (_cleanupRequestsCount == 0 || _cleanupRequestsCount < _cleanupRequestsRequired) return;
        try
        {
            var cachedNames = File.ReadAllLines(IndexPath(folder)).Distinct().Where(name => !name.Contains('\0')).ToList();  // zeros left by a power failure
            foreach (string name in cachedNames)
            {
                string path = Path.Join(folder, Path.GetFileName(name));
                if (!_cachedAssets.Contains(path) && !_uriRequest.ContainsValue(path)) File.Delete(path);
            }
            File.WriteAllLines(IndexPath(folder), cachedNames.Where(name => File.Exists(Path.Join(folder, Path.GetFileName(name)))));
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            Log.Warning($"Cannot delete old images: {error.Message}");
        }
    }
}
