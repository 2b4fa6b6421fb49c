using System.Security.Cryptography;
using Vorel.Json;

namespace Vorel.Configurations;

/// <summary>What the device already has: the built-in files and the cached responses.</summary>
public partial class DataServerClient
{
    /// <summary>The server signs with the matching private key.</summary>
    public const string PublicKey =
        "<RSAKeyValue><Modulus>3zb6PytAIrfkxSGICQOLvLDZNFkvW4eJPDMPv2BiUwaDBia4269LiYyQ3xBMr1p8If7XUUbGiuQXPuIAbTi2EPwNfOK1GbA/B6XfbYDlRHzjO+ZY3Iapu2G1doSIZgK+3uizCJN1041LHei8W2QkqDTVb/9aE4j+KueiUrNHWTXP1O5SJmuiZZ+/D1FRoqRFyiD2m57CCDL+SyWuQJsQmw3o7ch4tvezV9xJOGsr064tk087vDHyfSpNkAFjEjWCRHlenLRzmap1mp8dPh33dg//QHye7RXLMNU4Jz9K1rmHE5aKL/ulnJkUEuoeyD4l0QDRvCcgRKQu5E88CDvvww==</Modulus><Exponent>AQAB</Exponent></RSAKeyValue>";

    static string s_publicKey = PublicKey;
    static RSA? s_verifier;
    static DataServerClientCache? s_cache;
    static Action? s_onDataServerInitialized;
    static bool s_abTestingInitialized;

    static DataServerClient()
    {
        Reset();
        Statics.OnReset(Reset);
    }

    static void Reset()
    {
        IsOffline = s_abTestingInitialized = false;
        s_onDataServerInitialized = null;
        LocaleUpdated = null;
        Locale = new();
        s_cache = null;
        SetPublicKey(PublicKey);
    }

    /// <summary>Lets tests sign with their own key.</summary>
    internal static void SetPublicKey(string publicKey) => (s_publicKey, s_verifier) = (publicKey, null);

    static RSA Verifier
    {
        get
        {
            if (s_verifier != null) return s_verifier;
            s_verifier = RSA.Create();
            s_verifier.FromXmlString(s_publicKey);
            return s_verifier;
        }
    }

    /// <summary>If set, every request is answered from the built-in files and nothing is sent.</summary>
    public static bool IsOffline { get; set; }
    public static bool ABTestingInitialized { set => s_abTestingInitialized = value; }
    public static DataServerClientLocale Locale { get; private set; } = new();
    public static string CachePath => Path.Join(Host.DataFolder, "DataServerClient");
    public static DataServerClientCache Cache => s_cache ??= new(CachePath, Locale);
    public static string ClientCountryCode => Locale.CountryCode;
    public static string ClientRegionCode => Locale.RegionCode;

    public static event Action<DataServerClientLocale>? LocaleUpdated;

    /// <summary>Each handler is added only once.</summary>
    public static event Action OnDataServerInitialized
    {
        add => s_onDataServerInitialized = s_onDataServerInitialized - value + value;
        remove => s_onDataServerInitialized -= value;
    }

    public static JsonFile GetJsonFileForKey(string key, Action<DataServerRequest>? callback) =>
        GetJsonFileForKey(key, GetResourcesFilePath(key), callback);

    public static JsonFile GetJsonFileForKey(string key, string? defaultPath, Action<DataServerRequest>? callback)
    {
        var file = DataAsset.Make<JsonFile>();
        file.Initialize(GetFilePathForKey(key, defaultPath, callback));
        if (IsOffline) callback?.Invoke(new(key, callback) { Data = file.ToJson(false) });
        return file;
    }

    public static string? GetFilePathForKey(string key, Action<DataServerRequest>? callback) =>
        GetFilePathForKey(key, GetResourcesFilePath(key), callback);

    public static string? GetFilePathForKey(string key, string? defaultPath, Action<DataServerRequest>? callback)
    {
        if (IsOffline) return defaultPath;
        var request = new DataServerRequest(key, callback) { WriteToDisk = true };
        string cached = Cache.Read(key);
        bool isVerified = VerifyData(cached);
        if (isVerified) request.Hash = cached.HashtableFromJson()[HashKey] as string ?? "";
        request.Send();
        return isVerified && !string.IsNullOrEmpty(defaultPath) ? Cache.GetFilePath(key) : defaultPath;
    }

    public string? GetFilePathForKey(string key, string? defaultPath) => GetFilePathForKey(key, defaultPath, null);

    public JsonFile? CachedJsonFileForKey(string key)
    {
        if (GetLocalFilePath(key) is not { } path) return null;
        var file = DataAsset.Make<JsonFile>();
        file.Initialize(path);
        return file;
    }

    /// <summary>Ignores a cached copy that has been modified.</summary>
    public static string? GetLocalFilePath(string? key)
    {
        if (string.IsNullOrEmpty(key)) return null;
        string? path = GetCacheFilePath(Cache, key);
        return File.Exists(path) && VerifyData(Cache.Read(key)) ? path : GetResourcesFilePath(key);
    }

    public static string? GetResourcesFilePath(string key) => JsonFile.DefaultPathWithKey(key, true);
    public static string? GetCacheFilePath(DataServerClientCache? cache, string key) => cache?.GetFilePath(key);

    public static string? GetDebugFilePath(string? key) =>
        string.IsNullOrEmpty(key) ? null : Path.ChangeExtension(Cache.GetFilePath(key), ".debug.json");

    public static void DeleteFromCache(string key) => Cache.Delete(key);
}
