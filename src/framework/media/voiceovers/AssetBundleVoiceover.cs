using Vorel.Addressables;
using Vorel.Core;
using Vorel.Initialization;
using Vorel.Localization.Services;
using Vorel.Platforms.Applications;
using Vorel.Saving.Android;

namespace Vorel.Audio.Voiceovers.Assets;

/// <summary>File names and location of the voice bundles for each language.</summary>
[Record]
public class AssetBundleSettings
{
    [Stored] public string _baseFileName = "voiceovers", _fileExtension = "bundle", _relativePath = "Bundles/";

    public string BaseFileName => _baseFileName;
    public string FileExtension => _fileExtension;
    public string RelativePath => _relativePath;
}

/// <summary>A clip from the bundle of the player's language. Only one such bundle is loaded at a time.</summary>
public class AssetBundleVoiceover : VoiceoverResource
{
    const string PlatformFolder = "Android";

    static AssetBundle? s_assetBundle;
    static string? s_localeID;

    public Sound? _audioClip;
    [Stored] public string? _audioClipName;

    static AssetBundleVoiceover() => Statics.OnReset(() => (s_assetBundle, s_localeID) = (null, null));

    public override Sound? GetAudioClip()
    {
        if (string.IsNullOrEmpty(_audioClipName)) _audioClipName = Name;
        string? locale = GetActiveLocaleID();
        if (locale != s_localeID)
        {
            s_assetBundle?.Unload(true);
            (s_assetBundle, s_localeID, _audioClip) = (null, locale, null);
        }
        if (s_assetBundle is null && GetSettings() is { } settings && GetAssetBundlePath(settings) is { } path)
            s_assetBundle = AssetBundle.LoadFromFile(path);
        if (_audioClip == null) _audioClip = s_assetBundle?.LoadAsset(_audioClipName, typeof(Sound)) as Sound;
        return _audioClip;
    }

    public static string? GetActiveLocaleID() => CoreServices.Get<ILocalizationService>()?.Locale?.ID;
    public static AssetBundleSettings? GetSettings() => FrameworkSettings.Instance?.Get<VoiceoversSettings>()?.AssetBundleSettings;

    /// <summary>Downloaded files take precedence over shipped ones.</summary>
    public static string? GetAssetBundlePath(AssetBundleSettings settings)
    {
        ArgumentNullException.ThrowIfNull(settings);
        string folder = settings.RelativePath.TrimEnd('/') + "/" + PlatformFolder + "/";
        foreach (string id in GetFallbackLocaleIdentifiers())
        {
            string name = $"{settings.BaseFileName}.{id}" + (settings.FileExtension.Length > 0 ? "." + settings.FileExtension : "");
            if (id.Length == 0 || !IsSafePath(folder + name)) continue;
            string downloaded = Path.Join(AndroidFileStorage.InternalFilesPath, folder, name);
            if (File.Exists(downloaded)) return downloaded;
            if (FileExistsInStreamingAssets(folder + name)) return folder + name;
        }
        return null;
    }

    static bool IsSafePath(string path) => !Path.IsPathRooted(path) && !path.Split('/', '\\').Contains("..");

    public static bool FileExistsInStreamingAssets(string uri)
    {
        ArgumentNullException.ThrowIfNull(uri);
        return CoreServices.Get<IApplicationService>()?.StreamingAssets?.FileExists(uri) ?? false;
    }

    public static List<string> GetFallbackLocaleIdentifiers() => AudioManager.GetFallbackLocaleIdentifiers();
    public static string? ConvertLegacyLocaleID(string? id) => LegacyLocale.Convert(id);

    public override void OnStarted() { }

    public override void OnEnded()
    {
        if (_audioClip != null) Resources.Unload(_audioClip);
    }
}
