using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Utilities;

namespace Vorel.Downloads.Requests;

/// <summary>Downloads the manifest of a content file, then the file itself if it has changed. Callers are notified about the content.</summary>
[AssetRequest(FileExtensions.BundleManifest)]
public class ManifestRequest(string relativePath) : AssetDownloadRequest(relativePath)
{
    public const string NewManifestPersistentPostfix = "__NEW";

    AssetDownloadRequest? _childRequest;
    string _childRelativePath = "[Not Started]";
    ManifestEntry? _currentManifest;

    public ManifestEntry? NewManifest { get; private set; }
    internal AssetDownloadRequest? ContentRequest => _childRequest;

    public override AssetDownloadRequest Clone(string relativePath) => new ManifestRequest(relativePath);
    public override void OnDownloadHandlerMoveAsset(string source, string destination) =>
        base.OnDownloadHandlerMoveAsset(source, destination + NewManifestPersistentPostfix);

    public override void OnSuccess()
    {
        string newManifestPath = RelativePath + NewManifestPersistentPostfix;
        _currentManifest = ManifestEntry.LoadFromDisk(RelativePath);
        bool hasNewManifest = Files.PersistentAssets.Exists(newManifestPath);
        NewManifest = hasNewManifest ? ManifestEntry.LoadFromDisk(newManifestPath) : _currentManifest;  // the local one was current: nothing was sent
        if (NewManifest is not { } manifest)
        {
            _childRelativePath = "[Manifest Error]";
            if (hasNewManifest) Files.PersistentAssets.Delete(newManifestPath);
            OnFail(FailReason.ManifestOfflineRequiresDownload);
            return;
        }
        if (_currentManifest != manifest)
        {
            if (manifest.RequiresContentDownload())
            {
                if (_currentManifest is { } old) DeleteLocalFile(old.RelativePath);
                DeleteLocalFile(manifest.RelativePath);
                manifest.OverwriteAssetManifest();
            }
            File.Copy(manifest.FilePath, GetPersistentUri(), overwrite: true);
        }
        if (hasNewManifest) Files.PersistentAssets.Delete(newManifestPath);
        IsDownloading = false;
        _childRelativePath = manifest.RelativePath;
        _childRequest = RequestFactory.CreateRequest(_childRelativePath);
        _childRequest.IsChild = true;
        CombineCallbacks(_childRequest, this);
        Dispose();
        _childRequest.StartDownload();
    }

    static void DeleteLocalFile(string path)
    {
        if (Files.PersistentAssets.Exists(path)) Files.PersistentAssets.Delete(path);
    }

    /// <summary>Offline, content that is already current counts as a success.</summary>
    public override void OnFail(FailReason reason)
    {
        bool isCurrent = ManifestEntry.LoadFromDisk(RelativePath) is { } entry && Files.Exists(entry.RelativePath) && !entry.RequiresContentDownload();
        DeleteLocalFile(RelativePath);
        if (!isCurrent || reason == FailReason.Cancelled)
        {
            base.OnFail(reason == FailReason.CannotConnectToInternet ? FailReason.ManifestOfflineRequiresDownload : reason);
            return;
        }
        Progress = DownloadProgress.Max;
        base.OnSuccess();
        base.OnComplete();
    }

    /// <summary>The request for the content reports completion.</summary>
    public override void OnComplete() { }
}
