using Vorel.Analytics;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.VorelNetwork;

namespace Vorel.Downloads.Requests;

/// <summary>Caches downloaded images as files and loads them as textures. Downloads one at a time.</summary>
public sealed partial class ContentProvider(Material? gammaCorrectionMaterial = null)
{
    public const long MIN_REQUIRED_SPACE = 1000000;
    const string TempSuffix = ".new";

    public sealed record RequestInfo(string Uri, Action? Completed);

    readonly Queue<RequestInfo> _queuedRequest = new();
    readonly List<CachedDownloadRequest> _completedCachedDownloadRequests = [], _activeRequests = [];
    readonly Dictionary<string, string> _uriRequest = [];
    readonly Dictionary<string, Uri> builtInUris = [];                                    // by path; built-in images are never written
    readonly Material? _gammaCorrectionMaterial = gammaCorrectionMaterial;     // unused: colors here are never linear
    RequestInfo? _currentProcessingRequest;
    bool _canSaveToDevice = true;

    public event Action<CachedDownloadRequest>? DownloadCompleted, DownloadFailed;

    /// <summary>Includes images of this run that could not be written to disk.</summary>
    public int TextureCount => _uriRequest.Count;

    public void Download(string uri, Action? callback = null, CleanupCacheRequestInfo? cleanupCacheRequestInfo = null)
    {
        ArgumentNullException.ThrowIfNull(uri);
        if (cleanupCacheRequestInfo != null)
        {
            cleanupCacheRequestInfo.Uri = uri;
            QueueCachedAssetsCleanup(cleanupCacheRequestInfo);
        }
        _queuedRequest.Enqueue(new(uri, callback));
        if (_currentProcessingRequest == null) Download();
    }

    void Download()
    {
        if (!_queuedRequest.TryDequeue(out var next))
        {
            SweepLater();
            return;
        }
        _currentProcessingRequest = next;
        if (!System.Uri.TryCreate(next.Uri, UriKind.Absolute, out _))
        {
            Devorel.LogWarning($"\"{next.Uri}\" is not an image URL.");
            CompleteCurrent();
            return;
        }
        var request = new CachedDownloadRequest(next.Uri);
        request.Completed += OnRequestCompleted;
        request.Failed += OnRequestFailed;
        _activeRequests.Add(request);
        request.Send();
    }

    void Release(CachedDownloadRequest request)
    {
        _activeRequests.Remove(request);
        request.Completed -= OnRequestCompleted;
        request.Failed -= OnRequestFailed;
    }

    void OnRequestCompleted(CachedDownloadRequest request)
    {
        Release(request);
        _uriRequest[request.RemoteUri.AbsoluteUri] = request.LocalUri.LocalPath;
        if (HouseNetwork.IsBuiltIn(request.RemoteUri)) builtInUris[request.LocalUri.LocalPath] = request.RemoteUri;
        if (request.DownloadedBytes != null) _completedCachedDownloadRequests.Add(request);
        CheckRequestCompleted(request);
        DownloadCompleted?.Invoke(request);
    }

    void OnRequestFailed(CachedDownloadRequest request)
    {
        _activeRequests.Remove(request);
        CheckRequestCompleted(request);
        Release(request);
        LogTelemetryEvent("VorelNetworkHubImageDownloadFailed", new()
        {
            ["Error"] = request.Error, ["ErrorCode"] = request.ResponseCode.ToString(CultureInfo.InvariantCulture),
            ["Filename"] = request.RemoteUri.AbsoluteUri,
        });
        DownloadFailed?.Invoke(request);
    }

    void CheckRequestCompleted(CachedDownloadRequest request)
    {
        // images that ship with the game need no disk space
        if (request.DownloadedBytes != null && !CanSaveToDevice(request)) return;
        SaveToDisk();
        CompleteCurrent();
    }

    void CompleteCurrent()
    {
        var done = _currentProcessingRequest;
        _currentProcessingRequest = null;
        done?.Completed?.Invoke();
        if (_currentProcessingRequest == null) Download();
    }

    bool CanSaveToDevice(CachedDownloadRequest request)
    {
        if (!_canSaveToDevice || GetAvailableFreeSpace() > MIN_REQUIRED_SPACE) return _canSaveToDevice;
        _canSaveToDevice = false;
        Release(request);
        LogTelemetryEvent("VorelNetworkHubImageDiskWriteFail", new() { ["Error"] = "DiskFull", ["Filename"] = request.RemoteUri.AbsoluteUri });
        return false;
    }

    static long GetAvailableFreeSpace() => CoreServices.Get<IHardwareService>()?.GetDevice<IStorage>(0)?.AvailableFreeSpace ?? 0;

    // Writes to a temporary file and renames it: existing files are always used, so none may be incomplete.
    void SaveToDisk()
    {
        foreach (var request in _completedCachedDownloadRequests)
        {
            string path = request.LocalUri.LocalPath;
            if (request.DownloadedBytes is not { Length: > 0 } data)
            {
                Devorel.LogWarning($"Can't save {path}");
                continue;
            }
            try
            {
                Directory.CreateDirectory(Path.GetDirectoryName(path)!);
                File.WriteAllBytes(path + TempSuffix, data);                              // no flush: after a power cut it is downloaded again
                File.Move(path + TempSuffix, path, overwrite: true);
                AddToIndex(path);
            }
            catch (Exception error) when (FileErrors.Is(error))
            {
                Log.Warning($"Can't save {path}: {error.Message}");
            }
            request.DownloadedBytes = null;
        }
        _completedCachedDownloadRequests.Clear();
    }

    public static void LogTelemetryEvent(string eventName, Dictionary<string, string> parameters)
    {
        ArgumentNullException.ThrowIfNull(eventName);
        VorelTelemetry.LogDebug(eventName, parameters);
    }

    public string LocalPath(string assetUri) => _uriRequest.GetValueOrDefault(assetUri, "");
    public bool IsAssetAvailable(string assetUri) => LocalPath(assetUri) is var path && (builtInUris.ContainsKey(path) || File.Exists(path));

    public Texture? GetTextureForRemoteUri(string? assetUri)
    {
        if (string.IsNullOrEmpty(assetUri)) return null;
        if (!_uriRequest.TryGetValue(assetUri, out string? path)) Devorel.LogWarning($"No image received for {assetUri}");
        return path == null ? null : LoadTexture(path);
    }

    public Texture? GetTextureForUri(string uri)
    {
        ArgumentException.ThrowIfNullOrEmpty(uri);
        return _uriRequest.TryGetValue(uri, out string? path) ? LoadTexture(path) : null;
    }

    /// <summary>Always returns a new texture, owned by the caller. It is blank if the file is missing.</summary>
    public Texture LoadTexture(string filePath)
    {
        ArgumentNullException.ThrowIfNull(filePath);
        if (builtInUris.TryGetValue(filePath, out var uri) && HouseNetwork.GetBuiltInTexture(uri) is { } builtInTexture) return EngineObject.Copy(builtInTexture);
        var texture = new Texture(1, 1) { Name = Path.GetFileNameWithoutExtension(filePath) };
        try
        {
            if (File.Exists(filePath) && File.ReadAllBytes(filePath) is { Length: > 0 } data) texture.Decode(data);
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            Log.Warning($"Can't read {filePath}: {error.Message}");
        }
        return texture;
    }
}
