namespace Vorel.Downloads.Requests;

/// <summary>Downloads several files, one after another, as a single request.</summary>
public class BulkRequest : AssetDownloadRequest, IEnumerable<string>
{
    Action<AssetDownloadRequest>? ChildRequestSucceeded, _fileStartDownload;
    readonly int _totalRequests;
    readonly string _tag;
    AssetDownloadRequest? _requestThatFailed;
    bool _abortOnFail = true;
    IAssetRequest? _activeRequest;
    readonly List<string> _bundleRelativePaths;
    int _requestsCompleted;
    readonly LinkedList<string> _downloadRequestQueue = new();

    public BulkRequest(string tag, IEnumerable<string?> bundleRelativePaths) : base("", CalculateAssetHash(tag, bundleRelativePaths))
    {
        _bundleRelativePaths = [.. WhereNotEmpty(bundleRelativePaths)];
        (_tag, _totalRequests) = (tag, _bundleRelativePaths.Count);
        foreach (string path in _bundleRelativePaths) Enqueue(path);
    }

    static IEnumerable<string> WhereNotEmpty(IEnumerable<string?>? paths)
    {
        foreach (string? path in paths ?? [])
            if (!string.IsNullOrEmpty(path)) yield return path;
    }

    /// <summary>Returns the running request if it is for the same files.</summary>
    public static BulkRequest CreateOrGetRequest(string tag, IEnumerable<string?> bundleRelativePaths)
    {
        List<string?> paths = [.. bundleRelativePaths];
        return AssetDownloader.Instance.GetBulkDownloadRequest(tag) is { } existing && existing.GetHashCode() == CalculateAssetHash(tag, paths)
            ? existing : new(tag, paths);
    }

    public static int CalculateAssetHash(string tag, IEnumerable<string?> paths)
    {
        int sum = tag.GetHashCode(StringComparison.Ordinal);
        foreach (string path in WhereNotEmpty(paths)) sum = unchecked(sum + path.GetHashCode(StringComparison.Ordinal));
        return sum;
    }

    public event Action<AssetDownloadRequest>? OnChildRequestSucceeded { add => ChildRequestSucceeded += value; remove => ChildRequestSucceeded -= value; }
    public event Action<AssetDownloadRequest>? OnFileStartDownload { add => _fileStartDownload += value; remove => _fileStartDownload -= value; }

    public string Tag => _tag;
    public int Count => _totalRequests;
    public int ChildRequestCount => _bundleRelativePaths.Count;
    public List<string> GetRelativeBundlePaths() => _bundleRelativePaths;
    public bool AbortOnChildRequestFailed { get => _abortOnFail; set => _abortOnFail = value; }
    public override bool IsComplete => _downloadRequestQueue.Count == _requestsCompleted;
    public override AssetDownloadRequest? GetFailingRequest() => _requestThatFailed;
    public override string GetRemoteUri() => AssetLocator.GetRemoteUri("");

    public override string RelativePath
    {
        get => "";
        set => throw new InvalidOperationException("You can't set the relative path of a bulk request. The path is controlled by the download process. To assign paths use the Constructor");
    }

    public IAssetRequest? ActiveRequest
    {
        get => _activeRequest;
        private set
        {
            if (ReferenceEquals(value, _activeRequest)) return;
            _activeRequest = value;
            _fileStartDownload?.Invoke((value as AssetDownloadRequest)!);
        }
    }

    public void Enqueue(string? bundleRelativePath)
    {
        if (string.IsNullOrEmpty(bundleRelativePath) || _downloadRequestQueue.Contains(bundleRelativePath)) return;
        if (HasStarted && IsComplete)
            throw new InvalidOperationException("You are trying to enqueue a request to a bulk download request that has already finished.");
        if (AssetDownloader.Instance.GetRequestState(bundleRelativePath).HasFlag(AssetDownloadState.Cached))
        {
            _downloadRequestQueue.AddFirst(bundleRelativePath);
            _requestsCompleted++;
        }
        else _downloadRequestQueue.AddLast(bundleRelativePath);
    }

    public override void ResetState()
    {
        base.ResetState();
        (_activeRequest, _requestThatFailed, _requestsCompleted) = (null, null, 0);
    }

    public override IEnumerator Send()
    {
        ResetState();
        (IsDownloading, HasStarted) = (true, true);
        for (var path = _downloadRequestQueue.First; path != null; path = path.Next)
        {
            yield return WaitIfPaused;
            var child = AssetDownloader.Instance.GetRequest(path.Value) ?? CreateChild(path.Value);
            if (AssetDownloader.Instance.RemovePending(child)) child.IsChild = true;           // it was waiting for the slot that this request holds
            ActiveRequest = child;
            if (!child.IsComplete)
            {
                child.OnProgressUpdated += OnRequestProgressUpdated;
                child.OnFailed += OnRequestFailed;
                child.StartDownload();
                yield return child;
                if (child is ManifestRequest { Failed: false, ContentRequest: { } content })
                {
                    ActiveRequest = content;
                    yield return content;
                    child.FailReason = content.FailReason;
                }
            }
            if (child.Failed && _abortOnFail)
            {
                FailReason = child.FailReason;
                OnComplete();
                yield break;
            }
            _requestsCompleted++;
            ChildRequestSucceeded?.Invoke(child);
        }
        if (IsComplete) OnSuccess();
        OnComplete();
    }

    static AssetDownloadRequest CreateChild(string path)
    {
        var child = RequestFactory.CreateRequest(path);
        child.IsChild = true;
        return child;
    }

    void OnRequestProgressUpdated(AssetDownloadRequest child)
    {
        Progress = (_requestsCompleted + child.Progress) / _downloadRequestQueue.Count;
        InvokeHandledAction(OnProgressUpdatedAction);
    }

    // Reports only the first failure.
    void OnRequestFailed(AssetDownloadRequest child)
    {
        if (Failed) return;
        (_requestThatFailed, FailReason, IsDownloading) = (child, child.FailReason, false);
        InvokeHandledAction(OnFailedAction);
    }

    public override bool OnRequestAborted(Component owner)
    {
        FailReason = FailReason.Cancelled;                                                // only the end of the whole request is reported
        _activeRequest?.AbortRequest(owner);
        return base.OnRequestAborted(owner);
    }

    public override void OnDisposed()
    {
        base.OnDisposed();
        ChildRequestSucceeded = null;
    }

    public override AssetDownloadRequest Clone(string relativePath) =>
        throw new NotImplementedException("You can clone an instance of BulkRequest just a relative path");
    public override string ToString() => $"{GetType().Name}, IsChild:{IsChild} Count:{Count} Current: {_activeRequest?.RelativePath ?? "No Active Request"}";

    public IEnumerator<string> GetEnumerator() => _bundleRelativePaths.GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
    public IEnumerator<Addressables.AssetBundle?> GetBundleLoadEnumerator() =>
        _bundleRelativePaths.Select(static Addressables.AssetBundle? (_) => null).GetEnumerator();

    public static bool operator ==(BulkRequest? a, BulkRequest? b) =>
        a is null ? b is null : b is not null && a._tag == b._tag && a.Count == b.Count && a.HashCode == b.HashCode;
    public static bool operator !=(BulkRequest? a, BulkRequest? b) => !(a == b);
    public override bool Equals(object? obj) => obj is BulkRequest other && this == other;
    public override int GetHashCode() => HashCode;
}
