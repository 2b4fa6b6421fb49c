// Lists the packs of large content, how they are delivered, and where their files are.
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.AssetDelivery;

public enum BundleMode { DoNotPackage = 0, InstallTime = 1, FastFollow = 2, OnDemand = 3 }

public static class AssetDeliverySettings
{
    public const string AddressablePackName = "AddressableAssets", AddressableAssetPackName = "AddressableAssetPack", Platform = "Android";

    public static string AssetDeliveryLibraryPath => Path.Join(Host.ContentFolder, "..", "Library", "com.vorel.asset-delivery");
    public static string AssetDeliveryLibraryPlatformPath => Path.Join(AssetDeliveryLibraryPath, Platform);
    public static string AddressablesAssetPackPath => Path.Join(AssetDeliveryLibraryPlatformPath, AddressableAssetPackName);
    public static bool IsAAB => GetIsAAB();
    public static bool GetIsAAB() => true;
}

public class AssetDeliveryConfiguration
{
    public const string ConfigPath = "Configs/PlayAssetPackConfig", AddressableConfigPath = "Configs/PlayAddressableAssets";

    readonly OrderedDictionary<string, BundleMode> _assetPacks = [];
    readonly List<string> _addressableGroupPacks = [];

    public IReadOnlyDictionary<string, BundleMode> AssetPacks => _assetPacks;
    public IReadOnlyList<string> AddressableGroupPacks => _addressableGroupPacks;

    /// <summary>Logs and skips invalid entries; the others still apply.</summary>
    public AssetDeliveryConfiguration()
    {
        if (Read(ConfigPath) is Hashtable packs)
            foreach (string kind in (string[])["assetBundles", "assetPacks"])
                foreach (var pack in (packs[kind] as ArrayList ?? []).OfType<Hashtable>()) Add(pack.GetValue<string>("name"), pack.GetValue<string>("deliveryMode"));
        if (Read(AddressableConfigPath) is ArrayList groups) _addressableGroupPacks.AddRange(groups.OfType<string>().Select(it => it.ToLowerInvariant()));
    }

    void Add(string? name, string? mode)
    {
        if (string.IsNullOrEmpty(name)) Log.Error($"{ConfigPath}: a pack has no name.");
        else if (!Enum.TryParse(mode, out BundleMode value) || !Enum.IsDefined(value))
            Log.Error($"{ConfigPath}: pack {name} has an unknown delivery mode: {mode}.");
        else if (!_assetPacks.TryAdd(name, value)) Log.Error($"{ConfigPath}: duplicate pack {name}.");
    }

    static object? Read(string path) => Resources.Load<TextAsset>(path) is { } file && JsonUtility.IsValid(file.Text) ? VorelJson.JSONDecode(file.Text) : null;

    public List<string> GetPacksOfDeliveryMode(BundleMode mode) => [.. _assetPacks.Where(pack => pack.Value == mode).Select(pack => pack.Key)];
    public bool IsAddressableGroup(string groupName) => _addressableGroupPacks.Contains(groupName);
    public static AssetDeliveryWorker CreateWorker() => new GooglePlayWorker();
}

/// <summary>A file requested by address: its group, its pack and its path in the pack.</summary>
public class AssetDeliveryLocation
{
    public const string AddressablePackName = "AddressableAssetPack", AddressableFolderName = AddressablePackName + "/";
    public const string AddressableProfileKey = "AAB_Addressable.BuildPath", BuildTargetTag = "[BuildTarget]";

    static readonly char[] separators = ['\\', '/'];

    readonly string _InternalId, _PrimaryKey, _AddressableGroupName, _AssetPackFolderName, _BundleLocationInAssetPack, _EditorPath;

    public AssetDeliveryLocation(Addressables.ResourceLocation location) : this(location.InternalId, location.PrimaryKey) { }

    public AssetDeliveryLocation(string internalId, string primaryKey)
    {
        (_InternalId, _PrimaryKey) = (internalId, primaryKey);
        _AddressableGroupName = GroupOf(primaryKey);
        _AssetPackFolderName = PackOf(internalId, _AddressableGroupName);
        int start = internalId.IndexOf(_AssetPackFolderName, StringComparison.Ordinal) + _AssetPackFolderName.Length + 1;
        _BundleLocationInAssetPack = start < internalId.Length ? internalId[start..] : "";
        _EditorPath = GetEditorPath(internalId, _BundleLocationInAssetPack);
    }

    public string InternalId => _InternalId;
    public string PrimaryKey => _PrimaryKey;
    public string AddressableGroupName => _AddressableGroupName;
    public string AssetPackFolderName => _AssetPackFolderName;
    public string BundleLocationInAssetPack => _BundleLocationInAssetPack;
    public string EditorPath => _EditorPath;

    // "characters_assets_all_3f2a.bundle" belongs to the group "characters".
    static string GroupOf(string key)
    {
        int end = Math.Max(key.IndexOf("_assets", StringComparison.OrdinalIgnoreCase), key.IndexOf("_scenes", StringComparison.OrdinalIgnoreCase));
        return end <= 0 ? "" : AfterSeparator(key[..end]);
    }

    static string PackOf(string id, string group)
    {
        int at = id.IndexOf(group, StringComparison.Ordinal);
        if (at <= 0) return id;
        string before = id[..(at - 1)];
        return before.LastIndexOfAny(separators) > 0 ? AfterSeparator(before) : id;
    }

    static string AfterSeparator(string text) => text.LastIndexOfAny(separators) is > 0 and var at ? text[(at + 1)..] : text;

    public static string GetPlatform() => AssetDeliverySettings.Platform;
    public static string GetEditorPath(string internalId, string bundleLocationInAssetPack) => internalId;
    public override string ToString() =>
        JsonUtility.Serialize(new { _InternalId, _PrimaryKey, _AddressableGroupName, _AssetPackFolderName, _BundleLocationInAssetPack, _EditorPath });
}
