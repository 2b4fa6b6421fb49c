using Vorel.Debugging;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Utilities;
using Vorel.Json;

namespace Vorel.Downloads.Requests;

/// <summary>Handles the end of a download: moves the file, updates the manifests and notifies listeners.</summary>
public abstract partial class AssetDownloadRequest
{
    public virtual void OnFail(FailReason reason)
    {
        Devorel.LogWarning(DebugTag, WebRequest != null ? $"Download failed ({WebRequest.Address}): {reason}" : $"Download failed: {reason}");
        _failReason = reason;
        _isDownloading = false;
        InvokeHandledAction(OnFailedAction);
    }

    public virtual void OnSuccess()
    {
        _isDownloading = false;
        InvokeHandledAction(OnSucceededAction);
    }

    public virtual void OnComplete()
    {
        _isDownloading = false;
        InvokeHandledAction(OnCompletedAction);
        Dispose();
    }

    protected void InvokeHandledAction(Action<AssetDownloadRequest>? action)
    {
        try { action?.Invoke(this); }
        catch (Exception error) { Devorel.LogError(DebugTag, error.ToString()); }
    }

    public void DeletePersistentDataFile()
    {
        if (Files.PersistentAssets.Exists(RelativePath)) Files.PersistentAssets.Delete(RelativePath);
    }

    public virtual bool OnRequestAborted(Component owner)
    {
        bool wasDownloading = _isDownloading;
        _routine?.Stop();
        (_hasStarted, _isCancelled, _isDownloading) = (false, true, false);
        OnFail(FailReason.Cancelled);
        ClearRequestAndHandler();
        OnComplete();
        return wasDownloading;
    }

    /// <summary>An error, such as a locked file, can end a run before it has reported anything.</summary>
    internal void EndBrokenRun()
    {
        if (!_isDownloading || _isCancelled) return;
        Fail(FailReason.InvalidResponse);
        ClearRequestAndHandler();
        OnComplete();
    }

    // Keeps the partial file on disk, so that the next run can resume.
    void ClearRequestAndHandler()
    {
        _isDownloading = false;
        WebRequest?.Abort();
        WebRequest = null;
        _downloadHandler?.Abort();
        _downloadHandler?.Dispose();
        _downloadHandler = null;
    }

    // The manifest has no hash of itself, but the login page of a public network must not replace it.
    static bool MatchesManifest(string file, string relativePath) =>
        relativePath == ServerManifest.Filename ? File.ReadAllText(file).TableFromJson() != null
        : ManifestManager.ServerManifest?.GetHash(relativePath) is not { Length: > 0 } expectedHash
            || expectedHash.Equals(CryptographyHelper.Md5(file), StringComparison.OrdinalIgnoreCase);

    /// <summary>Moves a finished file into place only if it matches the server's manifest.</summary>
    public virtual void OnDownloadHandlerMoveAsset(string source, string destination)
    {
        if (!MatchesManifest(source, RelativePath))
        {
            isCorrupt = true;
            File.Delete(source);
            return;
        }
        AssetDownloadHandler.CreateContainingPath(destination);
        File.Move(source, destination, overwrite: true);
        UpdateManifests(destination);
    }

    public static void UpdateManifests(string absolutePath)
    {
        string path = Files.PersistentAssets.AbsoluteToRelativePath(absolutePath).TrimStart('/', '\\').Replace('\\', '/');
        if (path.Length == 0 || !ManifestManager.IsInitialized || ManifestManager.LocalManifest is not { } local
            || ManifestManager.ServerManifest?[path] is not { } serverData)
            return;
        if (local[path] is not { } localData) local.Add(path, serverData, saveImmediate: true);
        else
        {
            localData.Update(serverData);
            local.Update(path, localData, saveImmediate: true);
        }
    }

    public static bool StartsWithSequence(byte[]? data, byte[]? sequence) => data != null && sequence != null && data.AsSpan().StartsWith(sequence);
}
