using Vorel.Core;
using Vorel.Downloads.FileIO;
using Vorel.Downloads.Manifest;
using Vorel.Downloads.Utilities;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;

namespace Vorel.Downloads.Requests;

/// <summary>Asks the server about a file without downloading it.</summary>
public abstract partial class AssetDownloadRequest
{
    /// <summary>Calls back only if the server has the file.</summary>
    public IEnumerator RequestHeaders(Action<Dictionary<string, string>>? callback)
    {
        var request = new WebRequest("HEAD", GetRemoteUri());
        new AssetDownloadRequestHeaders().WriteTo(request);
        yield return request.Send();
        if (request.StatusCode != ResponseCodes.HttpOk) yield break;
        Dictionary<string, string> headers = new(StringComparer.OrdinalIgnoreCase);
        foreach (string name in RequestHeaderHelper.Names)
            if (request.GetResponseHeader(name) is { } value) headers[name] = value;
        callback?.Invoke(headers);
    }

    public IEnumerator RequestHeader(string name, Action<string>? callback)
    {
        string value = "";
        yield return RequestHeaders(headers => value = headers.GetValueOrDefault(name, ""));
        callback?.Invoke(value);
    }

    public IEnumerator RequestHeader(RequestHeader header, Action<string>? callback) => RequestHeader(RequestHeaderHelper.EnumToString(header), callback);

    public IEnumerator RequestContentLength(Action<bool, int>? callback) => RequestHeader(Downloads.RequestHeader.ContentLength, text =>
    {
        bool isKnown = int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int size);
        callback?.Invoke(isKnown, isKnown ? size : 0);
    });

    public IEnumerator RequestServerHashAsync(Action<string>? callback) =>
        RequestHeader(Downloads.RequestHeader.ETag, text => callback?.Invoke(text.Trim('"')));
    public void RequestServerHash(Action<string>? callback) => AssetDownloader.Instance.RequestServerHash(this, callback);
    public void ValidateUpToDate(Action<bool>? callback) => AssetDownloader.Instance.ValidateUpToDate(this, callback);

    /// <summary>Calls back with true if the local file is missing or outdated.</summary>
    public IEnumerator ValidateUpToDateAsync(Action<bool>? callback)
    {
        if (!Files.Exists(RelativePath))
        {
            callback?.Invoke(true);
            yield break;
        }
        string localHash = GetLocalHash(Files.GetLocalPath(RelativePath)), serverHash = "";
        yield return RequestServerHashAsync(hash => serverHash = hash);
        callback?.Invoke(localHash != serverHash);
    }

    public IEnumerator CheckForFreeSpace()
    {
        int size = int.MaxValue;
        yield return RequestContentLength((isKnown, length) => size = isKnown ? length : int.MaxValue);
        _hasSufficientFreeSpace = size < GetAvailableFreeSpace();
    }

    public static long GetAvailableFreeSpace() => CoreServices.Get<IHardwareService>()?.GetDevice<IStorage>(0)?.AvailableFreeSpace ?? long.MaxValue;

    public IEnumerator GetServerHash(string path)
    {
        if (Path.GetFileName(path) == ServerManifest.Filename)
        {
            yield return AssetDownloader.Instance.RequestServerHashCoroutine(this, hash => _serverHash = hash);
            yield break;
        }
        yield return ManifestManager.WaitForInitialization;
        _serverHash = ManifestManager.ServerManifest?.GetHash(Files.PersistentAssets.AbsoluteToRelativePath(path).TrimStart('/', '\\')) ?? "";
    }

    public IEnumerator CompareToServerHash()
    {
        string path = Files.GetLocalPath(RelativePath);
        if (path.Length > 0) yield return GetServerHash(path);
        _hashMatchesServer = Files.StreamingAssets.Exists(RelativePath) || _serverHash.Length == 0 || CompareHashes(GetLocalHash(path), _serverHash);
    }

    // A file that cannot be read is downloaded again.
    static string GetLocalHash(string path)
    {
        try { return CryptographyHelper.Md5(path); }
        catch (Exception error) when (FileErrors.Is(error)) { return ""; }
    }

    public static bool CompareHashes(string? localHash, string? serverHash) => (localHash ?? "") == (serverHash ?? "");
}
