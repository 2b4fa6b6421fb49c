using Vorel.Attributes;
using Vorel.Debugging;
using Vorel.Patterns.Singleton;

namespace Vorel.Downloads.Settings;

[Flags]
public enum AssetDownloaderEditorAnchor { Center = 0, Top = 1, Right = 2, TopRight = 3, Bottom = 4, BottomRight = 6, Left = 8, TopLeft = 9, BottomLeft = 12 }

/// <summary>Names the content server and the folder for downloaded content.</summary>
[ResourcePath("AssetDownloader/AssetDownloaderConfiguration")]
public class AssetDownloaderConfiguration : ScriptableSingleton<AssetDownloaderConfiguration>
{
    public const string ConfigurationName = "AssetDownloaderConfiguration", DefaultContentDirectory = "Content";

    static AssetDownloaderConfiguration? defaults;
    static AssetDownloaderConfiguration() => Statics.OnReset(() => defaults = null);

    [Stored] public string? _remoteHost, _subDirectory, _contentDirectory;
    [Stored] public bool _useSubDirectory, _customContentDirectory;
    [Stored] public List<string>? _signedCookiePairs;
    [Stored] public bool _showButton = true;
    [Stored] public AssetDownloaderEditorAnchor _buttonAnchor = AssetDownloaderEditorAnchor.TopRight;

    /// <summary>Returns an empty configuration without a server if there is no such asset.</summary>
    public static new AssetDownloaderConfiguration Instance =>
        ScriptableSingleton<AssetDownloaderConfiguration>.Instance ?? (defaults ??= Make<AssetDownloaderConfiguration>());

    public string RemoteHost => _useSubDirectory && !string.IsNullOrEmpty(_subDirectory) ? $"{_remoteHost}/{_subDirectory}" : _remoteHost ?? "";
    public string ContentDirectory => _customContentDirectory && !string.IsNullOrEmpty(_contentDirectory) ? _contentDirectory : DefaultContentDirectory;
    public List<string>? SignedCookiePairs => _signedCookiePairs;
    public bool ShowButton => _showButton;
    public AssetDownloaderEditorAnchor ButtonAnchor => _buttonAnchor;

    public static void LogWarningFormat(string format, params object?[] arguments) => Devorel.LogWarningFormat(ConfigurationName, format, arguments);
}

public enum BundleLocation { Server = 0, Config = 1, Ask = 2 }

/// <summary>Where a developer's machine gets packs from.</summary>
public static class AssetDownloaderPlayerSettings
{
    public static class SettingKeys { public const string BundleLocation = "BundleLocation"; }
    public static class SettingDefaults { public const BundleLocation BundleLocation = Settings.BundleLocation.Server; }

    public static BundleLocation BundleLocation
    {
        get => (BundleLocation)Prefs.GetInt(SettingKeys.BundleLocation, (int)SettingDefaults.BundleLocation);
        set => Prefs.Set(SettingKeys.BundleLocation, (int)value);
    }
}
