using Vorel.Downloads.Settings;
using Vorel.Platforms;

namespace Vorel.Downloads;

public enum RequestHeader { AcceptRanges, CacheControl, Connection, ContentLength, ContentType, Date, ETag, LastModified, Server, Via, XAmzCfId, XCache }

public static class RequestHeaderHelper
{
    static readonly string[] names = ["Accept-Ranges", "Cache-Control",
        "Connection", "Content-Length", "Content-Type", "Date", "ETag", "Last-Modified", "Server", "Via", "X-Amz-Cf-Id", "X-Cache"];

    internal static IReadOnlyList<string> Names => names;
    public static string EnumToString(RequestHeader header) => (uint)header < (uint)names.Length ? names[(int)header] : "";
}

/// <summary>Maps files to their location on the content server.</summary>
public static class AssetLocator
{
    public const string BuildRevision = "dev", BundleDirectory = "Bundles", PlatformBundleFormat = "Bundles/{0}";

    static readonly string s_platformName = PlatformDirectoryResolver.GetPlatformName(Host.Platform);
    static readonly string s_platformBundleDirectoryPrefix = string.Format(PlatformBundleFormat, s_platformName);

    public static string RemoteHost => AssetDownloaderConfiguration.Instance.RemoteHost;

    /// <summary>Always encrypted, except for a server on the local machine.</summary>
    public static string GetRemoteUri(string path)
    {
        string host = RemoteHost;
        bool isLocal = Uri.TryCreate($"http://{host}/", UriKind.Absolute, out var address) && address.IsLoopback;
        string[] parts = [Host.Version, BuildRevision, .. path.Split('/')];
        return $"{(isLocal ? Uri.UriSchemeHttp : Uri.UriSchemeHttps)}://{host}/{string.Join('/', parts.Select(Uri.EscapeDataString))}";
    }

    public static bool IsBundle(string? path) => !string.IsNullOrEmpty(path) && path.StartsWith(BundleDirectory, StringComparison.Ordinal);
    public static bool BundleIsForCurrentPlatform(string? name) =>
        !string.IsNullOrEmpty(name) && name.StartsWith(s_platformBundleDirectoryPrefix, StringComparison.Ordinal);
    public static string GetBundlePath(string path) =>
        path.Contains(s_platformBundleDirectoryPrefix, StringComparison.Ordinal) ? path : s_platformBundleDirectoryPrefix + "/" + path;
}

/// <summary>HTTP headers of a request, with several values per name.</summary>
public class AssetDownloadRequestHeaders
{
    public const string CookieValueDelimiter = ";", HeaderValueDelimiter = ",";
    public static class Keys { public const string Cookie = "Cookie"; }

    readonly OrderedDictionary<string, List<string>> _headers = [];

    public AssetDownloadRequestHeaders() => AddCloudFrontCookie();

    public void AddCloudFrontCookie()
    {
        foreach (string pair in AssetDownloaderConfiguration.Instance.SignedCookiePairs ?? []) Add(Keys.Cookie, pair);
    }

    public void Add(string name, string value)
    {
        if (!_headers.TryGetValue(name, out var values)) _headers.Add(name, values = []);
        if (!values.Contains(value)) values.Add(value);
    }

    public void Remove(string name) => _headers.Remove(name);

    public void Remove(string name, string value)
    {
        if (_headers.TryGetValue(name, out var values) && values.Remove(value) && values.Count == 0) _headers.Remove(name);
    }

    public void Clear() => _headers.Clear();
    public Dictionary<string, string> Headers => GetHeaders();
    public Dictionary<string, string> GetHeaders() =>
        _headers.ToDictionary(it => it.Key, it => string.Join(it.Key == Keys.Cookie ? CookieValueDelimiter : HeaderValueDelimiter, it.Value));

    internal void WriteTo(WebRequest request)
    {
        foreach (var (name, value) in GetHeaders()) request.Headers[name] = value;
    }
}
