using Vorel.Debugging;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Utilities;
using Vorel.Pausing;

namespace Vorel.Downloads.Requests;

/// <summary>Downloads one file from the content server, unless the local copy is current. Coroutines can wait for it.</summary>
public abstract partial class AssetDownloadRequest : IAssetRequest, IWait, IDisposable, ICloneable
{
    public const float PoorConnectivityThresholdKbps = 5;
    const string DebugTag = "AssetDownloadRequest";

    public static class ResponseCodes { public const long None = -1, Cached = 0, HttpOk = 200, PartialContent = 206; }
    public static class DownloadProgress { public const float None = -1, Max = 1; }

    protected readonly int HashCode;
    protected Action<AssetDownloadRequest>? OnCompletedAction, OnFailedAction, OnProgressUpdatedAction, OnSucceededAction;
    protected WebRequest? WebRequest;
    protected float LastProgressUpdateTime;
    protected readonly WaitIfPaused WaitIfPaused = new(true);

    FailReason _failReason;
    bool _isCancelled, _isDownloading, _hasStarted, _suppressUserNotifications, _isChild, _hasSufficientFreeSpace, _hashMatchesServer;
    float _progress, _timeoutDuration = 120, _timeElapsedUnderPoorConnection;
    Coroutine? _routine;
    string _relativePath, _serverHash = "";
    readonly AssetDownloadRequestHeaders _headers = new();
    AssetDownloadHandler? _downloadHandler;
    bool isCorrupt;                                                                   // the content does not match the server's manifest
    bool hasReportedFailure;                                                          // each run reports only one failure

    protected AssetDownloadRequest(string relativeBundlePath) : this(relativeBundlePath, (relativeBundlePath ?? "").GetHashCode(StringComparison.Ordinal)) { }
    protected AssetDownloadRequest(string relativeBundlePath, int hashcode) => (_relativePath, HashCode) = (relativeBundlePath ?? "", hashcode);

    public static AssetDownloadRequest CreateRequest(string relativePath) => RequestFactory.CreateRequest(relativePath);

    public event Action<AssetDownloadRequest>? OnCompleted { add => OnCompletedAction += value; remove => OnCompletedAction -= value; }
    public event Action<AssetDownloadRequest>? OnFailed { add => OnFailedAction += value; remove => OnFailedAction -= value; }
    public event Action<AssetDownloadRequest>? OnProgressUpdated { add => OnProgressUpdatedAction += value; remove => OnProgressUpdatedAction -= value; }
    public event Action<AssetDownloadRequest>? OnSucceeded { add => OnSucceededAction += value; remove => OnSucceededAction -= value; }

    public virtual string RelativePath { get => _relativePath; set => _relativePath = value; }
    public virtual bool IsComplete => !_isDownloading && _hasStarted && _failReason == FailReason.None;
    public virtual float Progress { get => _progress; set => _progress = value; }
    public FailReason FailReason { get => _failReason; set => _failReason = value; }
    public bool Failed => _failReason != FailReason.None;
    public bool IsCancelled { get => _isCancelled; set => _isCancelled = value; }
    public bool IsDownloading { get => _isDownloading; set => _isDownloading = value; }
    public bool HasStarted { get => _hasStarted; set => _hasStarted = value; }
    public bool IsChild { get => _isChild; set => _isChild = value; }
    public bool SuppressUserNotifications { get => _suppressUserNotifications; set => _suppressUserNotifications = value; }
    public Coroutine? Routine { get => _routine; set => _routine = value; }
    public float TimeoutDuration { get => _timeoutDuration; set => _timeoutDuration = value; }

    /// <summary>Aborting also ends the wait.</summary>
    public bool keepWaiting => !_isCancelled && (!_hasStarted || _isDownloading);
    public bool IsOver => !keepWaiting;

    public string RemoteUri => GetRemoteUri();
    public string PersistentUri => GetPersistentUri();
    public virtual string GetRemoteUri() => AssetLocator.GetRemoteUri(RelativePath);
    public virtual string GetPersistentUri() => Files.PersistentAssets.RelativeToAbsolutePath(RelativePath);
    public virtual string GetStreamingUri() => Files.StreamingAssets.RelativeToAbsolutePath(RelativePath);
    public virtual AssetDownloadRequest? GetFailingRequest() => Failed ? this : null;
    public abstract AssetDownloadRequest Clone(string relativePath);
    public object Clone() => Clone(RelativePath);

    public virtual AssetDownloadRequest StartDownload()
    {
        if ((!_hasStarted || Failed) && !_isDownloading) AssetDownloader.Instance.Download(this);
        return this;
    }

    public virtual void LoadAll()
    {
        if (!_hasStarted) throw new InvalidOperationException("The bundle requests have not started so there is no bundles to load");
        if (_isDownloading) throw new InvalidOperationException("The bundle requests have not completed downloading so we are unable to load all");
    }

    public static void CombineCallbacks(AssetDownloadRequest combineInto, AssetDownloadRequest combineFrom)
    {
        if (combineInto == null)
            throw new ArgumentNullException(nameof(combineInto), "You can't combine Asset Download Request delegates if combineInto target is null");
        if (combineFrom == null)
            throw new ArgumentNullException(nameof(combineFrom), "You can't combine Asset Download Request delegates if combineFrom target is null");
        combineInto.OnFailedAction += combineFrom.OnFailedAction;
        combineInto.OnSucceededAction += combineFrom.OnSucceededAction;
        combineInto.OnCompletedAction += combineFrom.OnCompletedAction;
        combineInto.OnProgressUpdatedAction += combineFrom.OnProgressUpdatedAction;
    }

    /// <summary>Takes over the result of another request, which is already downloading the same file.</summary>
    internal void AdoptResultOf(AssetDownloadRequest other) => other.OnCompletedAction += it =>
    {
        _hasStarted = true;
        _isDownloading = false;
        _isCancelled = it._isCancelled;
        _failReason = it._failReason;
        _progress = it._progress;
    };

    public void Dispose()
    {
        OnDisposed();
        GC.SuppressFinalize(this);
    }

    public virtual void OnDisposed() => OnCompletedAction = OnFailedAction = OnProgressUpdatedAction = OnSucceededAction = null;
    public override string ToString() => $"{GetType().Name}, IsChild:{IsChild} Current: {RelativePath}";
    public override int GetHashCode() => HashCode;
    public override bool Equals(object? obj) => ReferenceEquals(this, obj);
    public IEnumerator ProcessRequest() => Send();
    public bool AbortRequest(Component owner) => OnRequestAborted(owner);

    public virtual void ResetState()
    {
        _failReason = FailReason.None;
        _hasSufficientFreeSpace = _hashMatchesServer = _isCancelled = _isDownloading = _hasStarted = isCorrupt = hasReportedFailure = false;
        _timeElapsedUnderPoorConnection = 0;
    }

    public virtual IEnumerator Send()
    {
        ResetState();
        _hasStarted = true;
        if (!AssetDirectory.IsSafe(RelativePath))
        {
            Fail(FailReason.InvalidRequest);
            OnComplete();
            yield break;
        }
        _isDownloading = true;
        LastProgressUpdateTime = Time.Now;
        bool existsLocally = Files.Exists(RelativePath);
        yield return CheckForFreeSpace();
        if (existsLocally) yield return CompareToServerHash();
        if (existsLocally && _hashMatchesServer)
        {
            Progress = DownloadProgress.Max;
            OnSuccess();
        }
        else if (!_hasSufficientFreeSpace) Fail(FailReason.DiskFull);
        else
        {
            // if the resumed part does not match, discard it and download the whole file once more
            bool shouldRetry;
            do
            {
                yield return Transfer();
                shouldRetry = !hasReportedFailure && _downloadHandler is { IsResumed: true } && (isCorrupt || WebRequest?.StatusCode == 416);
                if (shouldRetry) _downloadHandler!.DeletePartialFile();
                else HandleResult();
            } while (shouldRetry);
        }
        _isDownloading = false;
        OnComplete();
    }

    IEnumerator Transfer()
    {
        isCorrupt = false;
        var handler = _downloadHandler = new(Files.PersistentAssets.Path, RelativePath, OnDownloadHandlerMoveAsset);
        var request = WebRequest = new("GET", GetRemoteUri()) { Sink = handler };
        _headers.WriteTo(request);
        if (handler.PopulateRequestHeader(request)) Devorel.Log("AssetDownloader", "Resuming Request: " + RelativePath);
        request.Send();
        long received = 0;
        while (!request.IsOver)
        {
            if (!Reachability.IsInternetReachable)
            {
                Fail(FailReason.CannotConnectToInternet);
                yield break;
            }
            yield return null;
            if (!hasReportedFailure && IsErrorCode(request.StatusCode) && !(request.StatusCode == 416 && handler.IsResumed)) RejectResponse();
            if (handler.GetEstimatedSpeed() < PoorConnectivityThresholdKbps) _timeElapsedUnderPoorConnection += Time.Delta;
            if (request.Received > received) (received, LastProgressUpdateTime) = (request.Received, Time.Now);
            if (!request.IsOver && !hasReportedFailure
                && (Time.Now - LastProgressUpdateTime > _timeoutDuration || _timeElapsedUnderPoorConnection > _timeoutDuration))
            {
                Fail(FailReason.TimeOut);
                yield break;
            }
            yield return WaitIfPaused;
            if (handler.ReceivedContentLength) UpdateDownloadProgress();
        }
    }

    static bool IsErrorCode(long code) => code is not (ResponseCodes.None or ResponseCodes.Cached or ResponseCodes.HttpOk or ResponseCodes.PartialContent);

    // The server no longer has the file, so the local copy is deleted as well. Other errors leave it alone.
    void RejectResponse()
    {
        if (WebRequest?.StatusCode is >= 400 and < 500 && Path.GetFileName(RelativePath) != ServerManifest.Filename) DeletePersistentDataFile();
        Fail(FailReason.InvalidResponse);
    }

    void HandleResult()
    {
        var request = WebRequest;
        var handler = _downloadHandler;
        if (!hasReportedFailure)
        {
            if (handler is { IsDiskFull: true })
            {
                handler.DeletePartialFile();
                Fail(FailReason.DiskFull);
            }
            else if (isCorrupt) Fail(FailReason.InvalidResponse);
            else if (IsErrorCode(request!.StatusCode)) RejectResponse();
            else if (WasDownloadSuccessful(request) && handler is { IsComplete: true })
            {
                Progress = DownloadProgress.Max;
                Devorel.Log("AssetDownloadRequestDetail", $"Completed {RelativePath} in {handler.ElapsedTime} seconds");
                OnSuccess();
            }
            else Fail(request.Result == WebResult.NoConnection ? FailReason.CannotConnectToInternet : FailReason.InvalidResponse);
        }
        if (WebRequest?.Result != WebResult.Done || Failed) ClearRequestAndHandler();
    }

    void Fail(FailReason reason)
    {
        if (hasReportedFailure) return;
        hasReportedFailure = true;
        OnFail(reason);
    }

    void UpdateDownloadProgress()
    {
        float progress = _downloadHandler?.GetProgress() ?? 0;
        if (progress <= _progress) return;
        LastProgressUpdateTime = Time.Now;
        Progress = progress;
        if (progress <= DownloadProgress.Max) InvokeHandledAction(OnProgressUpdatedAction);
    }

    /// <summary>Relies on the transport's result, because a body may come without a length.</summary>
    public static bool WasDownloadSuccessful(WebRequest? request) =>
        request is { Result: WebResult.Done, StatusCode: ResponseCodes.HttpOk or ResponseCodes.PartialContent or ResponseCodes.Cached };
}

/// <summary>A request whose file can be loaded as T.</summary>
public abstract class AssetDownloadRequest<T> : AssetDownloadRequest
{
    protected AssetDownloadRequest(string relativeBundlePath) : base(relativeBundlePath) { }
    protected AssetDownloadRequest(string relativeBundlePath, int hashcode) : base(relativeBundlePath, hashcode) { }
    public abstract T? GetRequestContents();
}
