// Download helpers: error messages, hashes, reachability, and developers' URLs.
using System.Reflection;
using System.Security.Cryptography;
using Vorel.Analytics;
using Vorel.Core;
using Vorel.Downloads.Settings;
using Vorel.Json;
using Vorel.Localization.Services;
using Vorel.Networking;

namespace Vorel.Downloads.Utilities;

public static class FileExtensions
{
    public const string GIF = ".gif", JPEG = ".jpeg", JPG = ".jpg", JSON = ".json",
        MP3 = ".mp3", MP4 = ".mp4", PNG = ".png", TGA = ".tga", TXT = ".txt", XML = ".xml", YAML = ".yaml",
        AssetBundle = ".pack", BundleManifest = ".manifest";
}

public static class ErrorMessages
{
    const string Unexpected = "ERROR_UNEXPECTED";

    public static string GetErrorMessageKey(FailReason reason) => reason switch
    {
        FailReason.Cancelled => "ERROR_DOWNLOAD_CANCELLED",
        FailReason.CannotConnectToInternet => "ERROR_NO_INTERNET",
        FailReason.DiskFull => "ERROR_DISK_FULL",
        FailReason.InvalidResponse => "ERROR_RETRIEVE_CONTENT",
        FailReason.TimeOut => "ERROR_DOWNLOAD_TIMEOUT",
        _ => Unexpected,
    };

    public static string GetDownloadFailureErrorMessage(FailReason reason)
    {
        string key = GetErrorMessageKey(reason);
        return CoreServices.Get<ILocalizationService>()?.GetText(key) ?? key;
    }
}

public static class Reachability
{
    public static bool IsInternetReachable => GetIsInternetReachable();
    public static bool GetIsInternetReachable() => VorelInternetReachability.Instance.IsInternetReachable;
}

public static class AssetDownloaderTelemetry
{
    public static void LogEvent(string eventName, Dictionary<string, string>? parameters = null) => VorelTelemetry.LogEvent(eventName, parameters);
}

/// <summary>File hashes in lowercase hex. Empty if the file is missing.</summary>
public static class CryptographyHelper
{
    public static string Md5(string filePath) => Hash<MD5>(filePath);
    public static string Sha1(string filePath) => Hash<SHA1>(filePath);
    public static string Sha256(string filePath) => Hash<SHA256>(filePath);
    public static string Sha512(string filePath) => Hash<SHA512>(filePath);

    public static string Hash<T>(string filePath) where T : HashAlgorithm
    {
        if (!File.Exists(filePath)) return "";
        if (typeof(T).GetMethod("Create", BindingFlags.Public | BindingFlags.Static, [])?.Invoke(null, null) is not T algorithm)
        {
            Log.Info("MethodInfo is null. Returning Empty string");
            return "";
        }
        using (algorithm)
        using (var file = File.OpenRead(filePath)) return Convert.ToHexStringLower(algorithm.ComputeHash(file));
    }

    public static string Hash(string filePath) => throw new NotImplementedException("Specify the hash algorithm.");
}

/// <summary>Lets developers load packs from their own disk.</summary>
public static class EditorUtils
{
    public const string FileScheme = "file", LocalConfigPath = "/../../config.json";

    public static class BundleTags { public const string Stickers = "stickers", Zone = "zone"; }
    public static class BundlePathKeys { public const string Stickers = "STICKERS_BUNDLE_PATH",
        Zone = "ZONE_BUNDLE_PATH", Activities = "ACTIVITIES_BUNDLE_PATH"; }

    public static BundleLocation GetBundleLocationSetting => AssetDownloaderPlayerSettings.BundleLocation;
    public static string GetLocalConfigPath => Path.GetFullPath(Host.ContentFolder + LocalConfigPath);

    public static string GetBundleUrl(string relativePath) => GetBundleLocationSetting switch
    {
        BundleLocation.Server => AssetLocator.GetRemoteUri(relativePath),
        BundleLocation.Config => GetUrlFromConfig(relativePath),
        BundleLocation.Ask => GetUserSpecifiedBundleUri(relativePath),
        _ => "",
    };

    public static string GetUserSpecifiedBundleUri(string relativePath) => AssetLocator.GetRemoteUri(relativePath);

    public static string GetUrlFromConfig(string relativePath)
    {
        var config = DataAsset.Make<JsonFile>();
        config.Initialize(GetLocalConfigPath);
        string name = Path.GetFileName(relativePath);
        string key = name.Contains(BundleTags.Stickers, StringComparison.Ordinal) ? BundlePathKeys.Stickers
            : name.Contains(BundleTags.Zone, StringComparison.Ordinal) ? BundlePathKeys.Zone : BundlePathKeys.Activities;
        return $"{FileScheme}://{config.GetStringValue(key)}/{name}";
    }
}
