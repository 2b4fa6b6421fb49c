using Vorel.Debugging;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Requests;
using Vorel.Downloads.Utilities;

namespace Vorel.Downloads.Manifest;

public enum ManifestErrors { InternetNotAvailable = 0, ServerManifestMissing = 1, ServerMissingFile = 2, ServerNotAvailable = 3 }

public sealed class YieldForInitialization : IWait
{
    public bool IsOver => !ManifestManager.IsInitializing || ManifestManager.IsInitialized;
}

public sealed class YieldForFileSynchronization : IWait
{
    public bool IsOver => ManifestManager.IsInitialized && ManifestManager.IsSynchronized;
}

/// <summary>Keeps the local content in sync with the server's manifest. Offline, the local content stays as it is.</summary>
public static class ManifestManager
{
    public const string BulkRequestTag = "ManifestManagerBulkRequest", DevorelTag = "ManifestManager", DownloadingFilesFormat = "Downloading {0} File{1}.";
    const string RemoteHost = "RemoteHost", RemoteUri = "RemoteUri";

    public static readonly YieldForInitialization WaitForInitialization = new();
    public static readonly YieldForFileSynchronization WaitForFileSynchronization = new();

    static bool s_isInitialized, s_isInitializing;
    static TextDownloadRequest? s_manifestRequest;
    static BulkRequest? s_bulkRequest;
    static Action? s_downloadComplete, s_onInitialized;
    static ServerManifest? s_serverManifest;
    static LocalManifest? s_localManifest;

    static ManifestManager() => Statics.OnReset(() =>
    {
        s_isInitialized = s_isInitializing = false;
        s_manifestRequest = null;
        s_bulkRequest = null;
        s_downloadComplete = s_onInitialized = null;
        s_serverManifest = null;
        s_localManifest = null;
    });

    public static event Action? DownloadComplete { add => s_downloadComplete += value; remove => s_downloadComplete -= value; }

    /// <summary>Each handler is added only once.</summary>
    public static event Action? OnInitialized
    {
        add
        {
            s_onInitialized -= value;
            s_onInitialized += value;
        }
        remove => s_onInitialized -= value;
    }

    public static ServerManifest? ServerManifest => s_serverManifest;
    public static LocalManifest? LocalManifest => s_localManifest;
    public static string PersistentDataPath => Files.PersistentAssets.Path;
    public static bool IsInitializing { get => s_isInitializing; internal set => s_isInitializing = value; }

    /// <summary>Listeners are called before the value changes.</summary>
    public static bool IsInitialized
    {
        get => s_isInitialized;
        internal set
        {
            if (value) s_onInitialized?.Invoke();
            s_isInitialized = value;
        }
    }

    internal static bool IsSynchronized => s_bulkRequest is null || s_bulkRequest.IsComplete;
    public static float UpdateProgress => s_bulkRequest is null ? 0 : s_bulkRequest.IsDownloading ? s_bulkRequest.Progress : s_bulkRequest.IsComplete ? 1 : 0;
    public static bool IsUpdating => s_isInitializing && !s_isInitialized && s_bulkRequest is { Progress: > 0 };
    public static bool IsFileForCurrentPlatform(string file) => !AssetLocator.IsBundle(file) || AssetLocator.BundleIsForCurrentPlatform(file);

    public static void InitializeManifest()
    {
        if (s_isInitializing) return;
        s_isInitializing = true;
        s_localManifest = Manifest.CreateOrLoad<LocalManifest>();
        foreach (string path in s_localManifest) s_localManifest[path]!.Downloading = false;        // downloads cut off by the end of the last run
        s_localManifest.Save();
        if (!Reachability.IsInternetReachable)
        {
            LogError(ManifestErrors.InternetNotAvailable);
            LoadManifest();
            return;
        }
        s_manifestRequest = RequestFactory.CreateRequest<TextDownloadRequest>(Downloads.Manifest.ServerManifest.Filename);
        AssetDownloader.Instance.ValidateServer(s_manifestRequest, OnServerCheckComplete);
    }

    static void LogError(ManifestErrors error, Dictionary<string, string>? parameters = null) => AssetDownloaderTelemetry.LogEvent(error.ToString(), parameters);

    static void OnServerCheckComplete(bool serverAvailable)
    {
        if (serverAvailable)
        {
            AssetDownloader.Instance.ValidateUpToDate(s_manifestRequest!, UpToDateValidationCallback);
            return;
        }
        Devorel.Log(DevorelTag, "Server Not Available. Checking For Local copy of Server Manifest.");
        LogError(ManifestErrors.ServerNotAvailable, new() { [RemoteHost] = AssetLocator.RemoteHost, [RemoteUri] = s_manifestRequest!.GetRemoteUri() });
        LoadManifest();
    }

    static void UpToDateValidationCallback(bool hashDifferent)
    {
        if (!hashDifferent)
        {
            Devorel.Log(DevorelTag, "Manifest Up To Date");
            LoadManifest();
            return;
        }
        Devorel.Log(DevorelTag, "Manifest Out of Date. Attempting to Update...");
        s_manifestRequest!.OnCompleted += _ => LoadManifest();
        s_manifestRequest.OnSucceeded += _ => Devorel.Log(DevorelTag, "Manifest Download Succeeded");
        s_manifestRequest.OnFailed += _ => Devorel.Log(DevorelTag, "Manifest Download Failed, Files will be out of date");
        s_manifestRequest.StartDownload();
    }

    static void LoadManifest()
    {
        Devorel.Log(DevorelTag, "Loading Server Manifest from File");
        s_serverManifest = Manifest.CreateOrLoad<ServerManifest>();
        try { IsInitialized = true; }
        finally { (s_isInitialized, s_isInitializing) = (true, false); }                   // even if a listener fails
        if (Files.PersistentAssets.Exists(Downloads.Manifest.ServerManifest.Filename)) return;
        LogError(ManifestErrors.ServerManifestMissing);
        Devorel.Log(DevorelTag, "Server Manifest Missing!");
    }

    public static List<string> OutdatedFiles => GetOutdatedFiles();

    public static List<string> GetOutdatedFiles() => [.. (s_localManifest ?? []).Where(path => IsFileForCurrentPlatform(path) && IsOutdated(path))];

    static bool IsOutdated(string path) =>
        s_localManifest![path] is not { } localData || !(localData.Exists || localData.Downloading) || s_serverManifest?[path] is not { } serverData
        || localData.Hash != serverData.Hash;

    public static List<string> GetActiveDownloads() =>
        [.. (s_localManifest ?? []).Where(path => IsFileForCurrentPlatform(path) && s_localManifest![path] is { Downloading: true, Exists: false })];

    public static void UpdateAllOutdated()
    {
        Devorel.Log(DevorelTag, "Looking for changes between Local and Server Manifest");
        DownloadFiles(OutdatedFiles, null);
        Devorel.Log(DevorelTag, "Manifest Update Complete!");
        s_localManifest?.Save();
    }

    public static void UpdateFiles(List<string> filePaths, Action<AssetDownloadRequest>? onFileStartDownload) => DownloadFiles(filePaths, onFileStartDownload);
    public static void UpdateFile(string path, Action<AssetDownloadRequest>? onFileStartDownload) => DownloadFiles([path], onFileStartDownload);

    static void DownloadFiles(List<string> filesToDownload, Action<AssetDownloadRequest>? onFileStartDownload)
    {
        foreach (string path in filesToDownload) SetDownloading(path, isDownloading: true);
        if (filesToDownload.Count == 0)
        {
            s_downloadComplete?.Invoke();
            return;
        }
        Devorel.Log(DevorelTag, string.Format(DownloadingFilesFormat, filesToDownload.Count, filesToDownload.Count > 1 ? "s" : ""));
        var bulk = s_bulkRequest = BulkRequest.CreateOrGetRequest(BulkRequestTag, filesToDownload);
        bulk.AbortOnChildRequestFailed = false;
        bulk.OnChildRequestSucceeded += OnChildRequestSucceeded;
        bulk.OnFailed += OnFailed;
        bulk.OnCompleted += OnCompleted;
        if (onFileStartDownload != null) bulk.OnFileStartDownload += onFileStartDownload;
        bulk.StartDownload();
    }

    static void SetDownloading(string path, bool isDownloading)
    {
        if (s_localManifest?[path] is not { } entry) return;
        entry.Downloading = isDownloading;
        s_localManifest.MarkChanged();
    }

    // The bulk request also reports failed files here: those do not exist yet.
    static void OnChildRequestSucceeded(AssetDownloadRequest child)
    {
        SetDownloading(child.RelativePath, isDownloading: false);
        if (!child.Failed && s_localManifest?[child.RelativePath] is { } entry) entry.Exists = true;
        s_localManifest?.Save();
    }

    static void OnFailed(AssetDownloadRequest bulk)
    {
        if (bulk.GetFailingRequest() is { } child) LogError(ManifestErrors.ServerMissingFile, new() { [RemoteUri] = child.GetRemoteUri() });
        else LogError(ManifestErrors.ServerMissingFile);
    }

    // After an abort, the remaining files are still outdated.
    static void OnCompleted(AssetDownloadRequest bulk)
    {
        foreach (string path in ((BulkRequest)bulk).GetRelativeBundlePaths()) SetDownloading(path, isDownloading: false);
        s_downloadComplete?.Invoke();
        s_localManifest?.Save();
    }
}
