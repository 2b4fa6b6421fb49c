using Vorel.Core;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Utilities;
using Vorel.Localization.Services;
using Vorel.Patterns.Singleton;

namespace Vorel.Downloads.Requests
{
    [Flags]
    public enum AssetDownloadState { NoState = 0, NotStarted = 2, Cached = 4, Queued = 8, Yielded = 16, Downloading = 32 }

    public delegate bool RequestSearchDelegate<T>(T request) where T : AssetDownloadRequest;
}

namespace Vorel.Downloads
{
    /// <summary>Runs all downloads: limits how many run at a time and never downloads the same file twice at once.</summary>
    public class AssetDownloader : SingletonComponent<AssetDownloader>
    {
        const int Unlimited = -1;

        int _allocatedRequestSlots, _maxConcurrentRequests = Unlimited;
        readonly HashSet<AssetDownloadRequest> _activeDownloadRequests = new(ReferenceEqualityComparer.Instance),
            _yieldedRequests = new(ReferenceEqualityComparer.Instance);
        readonly List<AssetDownloadRequest> _pendingRequestQueue = [];
        bool _isYieldingRequests;

        public IReadOnlyCollection<AssetDownloadRequest> ActiveDownloadRequests => _activeDownloadRequests;
        public bool IsDownloading => _allocatedRequestSlots > 0;
        public bool IsYieldingRequests => _isYieldingRequests;
        public int MaxConcurrentRequests => _maxConcurrentRequests;

        public void SetMaxConcurrentRequests(int maxConcurrentRequests)
        {
            if (maxConcurrentRequests == 0)
                throw new ArgumentException("The value for maxConcurrentRequests MUST be bigger then 0 or -1 for unlimited requests.",
                    nameof(maxConcurrentRequests));
            _maxConcurrentRequests = maxConcurrentRequests;
        }

        bool HasFreeSlot => _maxConcurrentRequests < 1 || _allocatedRequestSlots < _maxConcurrentRequests;

        public void Download(AssetDownloadRequest request)
        {
            if (request is not BulkRequest)
            {
                if (string.IsNullOrEmpty(request.RelativePath))
                    throw new ArgumentNullException(nameof(request), "You can't start a request without defining it's FilePath.");
                if (FindInRequests<AssetDownloadRequest>(it => it.RelativePath == request.RelativePath
                    && it.keepWaiting && !ReferenceEquals(it, request)) is { } existing)
                {
                    AssetDownloadRequest.CombineCallbacks(existing, request);
                    request.Dispose();
                    request.AdoptResultOf(existing);
                    return;
                }
            }
            if (!Contains(request)) Run(StartOrQueue(request));
            else if (!request.keepWaiting) Run(RestartWhenReleased(request));             // otherwise it is already on its way
        }

        // A listener may restart a request as soon as its end is reported, while that run still has a last step to finish.
        IEnumerator RestartWhenReleased(AssetDownloadRequest request)
        {
            while (Contains(request)) yield return null;
            yield return StartOrQueue(request);
        }

        bool Contains(AssetDownloadRequest request) => _activeDownloadRequests.Contains(request)
            || _yieldedRequests.Contains(request) || _pendingRequestQueue.Exists(it => ReferenceEquals(it, request));

        IEnumerator StartOrQueue(AssetDownloadRequest request)
        {
            if (_isYieldingRequests || !HasFreeSlot && !request.IsChild)
            {
                request.ResetState();                                                     // the result of an earlier run no longer counts
                if (_isYieldingRequests) _yieldedRequests.Add(request);
                else _pendingRequestQueue.Add(request);
                yield break;
            }
            bool tookSlot = !request.IsChild;
            if (tookSlot) _allocatedRequestSlots++;
            _activeDownloadRequests.Add(request);
            var run = request.Routine = Run(request.ProcessRequest());
            yield return run;
            if (request.Routine == run) request.EndBrokenRun();                           // otherwise a listener has restarted it

            _activeDownloadRequests.Remove(request);
            if (!tookSlot) yield break;
            _allocatedRequestSlots--;
            if (_pendingRequestQueue.Count == 0 || !HasFreeSlot) yield break;
            var next = _pendingRequestQueue[0];
            _pendingRequestQueue.RemoveAt(0);
            Run(StartOrQueue(next));
        }

        public void YieldNewRequests() => _isYieldingRequests = true;

        public void ResumeYieldedRequests()
        {
            _isYieldingRequests = false;
            AssetDownloadRequest[] yielded = [.. _yieldedRequests];
            _yieldedRequests.Clear();
            foreach (var request in yielded) Run(StartOrQueue(request));
        }

        public void ClearRequestQueue() => _pendingRequestQueue.Clear();
        public bool RemoveQueuedRequest(AssetDownloadRequest request) => _pendingRequestQueue.RemoveAll(it => ReferenceEquals(it, request)) > 0;

        internal bool RemovePending(AssetDownloadRequest request) => RemoveQueuedRequest(request) || _yieldedRequests.Remove(request);

        public AssetDownloadRequest? GetRequest(string relativePath) => FindInRequests<AssetDownloadRequest>(it => it.RelativePath == relativePath);
        public BulkRequest? GetBulkDownloadRequest(string tag) => FindInRequests<BulkRequest>(it => it.Tag == tag);

        public T? FindInRequests<T>(RequestSearchDelegate<T> predicate) where T : AssetDownloadRequest =>
            _activeDownloadRequests.Concat(_pendingRequestQueue).Concat(_yieldedRequests).OfType<T>().FirstOrDefault(it => predicate(it));

        public AssetDownloadState GetRequestState(string relativePath) =>
            GetRequest(relativePath) is not { } request ? AssetDownloadState.NotStarted
                : _yieldedRequests.Contains(request) ? AssetDownloadState.Yielded : AssetDownloadState.Downloading;

        public void AbortRequest(AssetDownloadRequest request)
        {
            _pendingRequestQueue.RemoveAll(it => ReferenceEquals(it, request));            // first, so that the freed slot does not start it
            _yieldedRequests.Remove(request);
            request.AbortRequest(this);
            _activeDownloadRequests.Remove(request);
        }

        /// <summary>Clears the queues first, or each freed slot would start another request.</summary>
        public void AbortAllRequests(bool suppressUserNotifications)
        {
            AssetDownloadRequest[] all = [.. _activeDownloadRequests, .. _pendingRequestQueue, .. _yieldedRequests];
            _activeDownloadRequests.Clear();
            _pendingRequestQueue.Clear();
            _yieldedRequests.Clear();
            foreach (var request in all)
                if (!request.IsCancelled) request.AbortRequest(this);                     // a bulk request has already aborted its own
        }

        protected override void OnSuspended(bool on)
        {
            if (on) AbortAllRequests(false);
        }

        protected override void OnDestroyed()
        {
            foreach (var request in _activeDownloadRequests.Concat(_pendingRequestQueue).Concat(_yieldedRequests).ToArray()) request.Dispose();
            base.OnDestroyed();
        }

        public static string GetDownloadFailureErrorMessage(FailReason reason) => ErrorMessages.GetDownloadFailureErrorMessage(reason);

        /// <summary>"cards.png" becomes "cards_en-us.png".</summary>
        public static string GetLocalizedBundleName(string bundleName, string localeId)
        {
            string suffix = "_" + localeId.ToLowerInvariant(), extension = Path.GetExtension(bundleName);
            return extension.Length == 0 ? bundleName + suffix : bundleName.Replace(extension, suffix, StringComparison.Ordinal) + extension;
        }

        public static string GetLocalizedBundleName(string bundleName) =>
            CoreServices.Get<ILocalizationService>()?.Locale is { } locale ? GetLocalizedBundleName(bundleName, locale.ID) : bundleName;

        public static bool FileExists(string relativePath) => Files.Exists(relativePath);
        public static void DeleteBundle(string bundleName) => Files.PersistentAssets.Delete(AssetLocator.GetBundlePath(bundleName));

        public void RequestServerHash(AssetDownloadRequest request, Action<string>? callback) => RequestServerHashCoroutine(request, callback);
        public Coroutine RequestServerHashCoroutine(AssetDownloadRequest request, Action<string>? callback) => Run(request.RequestServerHashAsync(callback));
        public void ValidateServer(AssetDownloadRequest request, Action<bool>? callback) => Run(ValidateServerAsync(request, callback));
        public void ValidateUpToDate(AssetDownloadRequest request, Action<bool>? callback) => Run(request.ValidateUpToDateAsync(callback));

        /// <summary>Checks whether the server responds at all.</summary>
        public static IEnumerator ValidateServerAsync(AssetDownloadRequest request, Action<bool>? callback)
        {
            var probe = new WebRequest("HEAD", request.GetRemoteUri());
            new AssetDownloadRequestHeaders().WriteTo(probe);
            yield return probe.Send();
            callback?.Invoke(probe.Result == WebResult.Done);
        }
    }
}
