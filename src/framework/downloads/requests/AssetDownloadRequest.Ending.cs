using Vorel.Debugging;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Utilities;
using Vorel.Json;

namespace Vorel.Downloads.Requests;

/// <summary>What follows an answer: the file moves to its place, the lists learn of it, whoever asked is told.</summary>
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

    // What has come so far stays on the disk for the next run.
    void ClearRequestAndHandler()
    {
        _isDownloading = false;
        WebRequest?.Abort();
        WebRequest = null;
        _downloadHandler?.Abort();
        _downloadHandler?.Dispose();
        _downloadHandler = null;
    }

    // The list itself has none that tells of it, and a hotel's login page must not take its place.
    static bool IsMeant(string file, string relativePath) =>
        relativePath == ServerManifest.Filename ? File.ReadAllText(file).TableFromJson() != null
        : ManifestManager.ServerManifest?.GetHash(relativePath) is not { Length: > 0 } promised
            || promised.Equals(CryptographyHelper.Md5(file), StringComparison.OrdinalIgnoreCase);

    /// <summary>A finished file takes its place only when it is the one that the server's list means.</summary>
    public virtual void OnDownloadHandlerMoveAsset(string source, string destination)
    {
        if (!IsMeant(source, RelativePath))
        {
            isSpoilt = true;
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
            || ManifestManager.ServerManifest?[path] is not { } promised)
            return;
        if (local[path] is not { } known) local.Add(path, promised, saveImmediate: true);
        else
        {
            known.Update(promised);
            local.Update(path, known, saveImmediate: true);
        }
    }

    public static bool StartsWithSequence(byte[]? data, byte[]? sequence) => data != null && sequence != null && data.AsSpan().StartsWith(sequence);
}
