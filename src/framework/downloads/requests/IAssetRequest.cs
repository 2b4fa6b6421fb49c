namespace Vorel.Downloads
{
    public enum FailReason
    {
        None = 0, Cancelled = 1, CannotConnectToInternet = 2, DiskFull = 3,
        InvalidResponse = 4, InvalidRequest = 5, ManifestOfflineRequiresDownload = 6, TimeOut = 7
    }
}

namespace Vorel.Downloads.Requests
{
    /// <summary>What the downloader and bulk requests need from a request.</summary>
    public interface IAssetRequest
    {
        IEnumerator ProcessRequest();
        string RelativePath { get; }
        Coroutine? Routine { get; set; }
        bool IsChild { get; set; }
        bool Failed { get; }
        bool IsComplete { get; }
        FailReason FailReason { get; set; }
        event Action<AssetDownloadRequest>? OnCompleted;
        event Action<AssetDownloadRequest>? OnFailed;
        event Action<AssetDownloadRequest>? OnProgressUpdated;
        bool AbortRequest(Component owner);
        AssetDownloadRequest StartDownload();
    }
}
