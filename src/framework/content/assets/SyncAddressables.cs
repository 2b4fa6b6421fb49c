using System.Diagnostics.CodeAnalysis;

namespace Vorel.Addressables;

/// <summary>Loads assets by address, synchronously. An address is a resource path. A single call of "Release" drops it for all users.</summary>
public static class SyncAddressables
{
    static readonly Dictionary<object, EngineObject> s_handles = [];
    static bool s_initialized;

    static SyncAddressables() => Statics.OnReset(() =>
    {
        s_initialized = false;
        s_handles.Clear();
    });

    public static bool Ready => s_initialized;

    [Startup(StartupPhase.AfterFirstScene)]
    public static void Init() => InitDone();

    public static void InitDone() => s_initialized = true;

    public static T LoadAsset<T>(object key) where T : EngineObject
    {
        CheckReady();
        if (s_handles.GetValueOrDefault(key) is T cached && cached.Exists) return cached;
        var asset = Resources.Load<T>(ToAddress(key));
        if (asset == null) throw new Exception("Sync LoadAsset has null result " + key);
        AddHandle(key, asset);
        return asset;
    }

    public static Node Instantiate(object key, Node? parent = null, bool instantiateInWorldSpace = false)
    {
        CheckReady();
        var template = Resources.Load<Node>(ToAddress(key));
        if (template == null) throw new Exception("Sync Instantiate has null result " + key);
        var instance = EngineObject.Copy(template, instantiateInWorldSpace ? null : parent);
        if (instantiateInWorldSpace) instance.SetParent(parent);
        try
        {
            AddHandle(key, instance);
        }
        catch (ArgumentException)
        {
            EngineObject.Destroy(instance);                                               // or nobody would ever release it
            throw;
        }
        return instance;
    }

    public static void Release(object key)
    {
        if (!s_handles.Remove(key, out var asset))
        {
            Log.Error($"No Handle found for key {key}, nothing will be released.");
            return;
        }
        // Only instances are destroyed. Shared assets are freed when unused resources are unloaded.
        if (asset is Node instance && instance.Scene is not null) EngineObject.Destroy(instance);
    }

    static void AddHandle(object key, EngineObject asset)
    {
        // A destroyed object no longer occupies its key.
        if (s_handles.TryGetValue(key, out var existing) && !existing.Exists) s_handles.Remove(key);
        s_handles.Add(key, asset);
    }

    static void CheckReady()
    {
        if (!s_initialized) throw new Exception("SyncAddressables not Initialized!");
    }

    static string ToAddress(object key) => key.ToString() ?? "";
}

/// <summary>A second cache of loaded assets, with a reference count per key.</summary>
public static class EditorAddressables
{
    static readonly Dictionary<string, EngineObject?> _editorAssetReferences = [];
    static readonly Dictionary<string, int> _referenceCounter = [];

    static EditorAddressables() => Statics.OnReset(ReleaseEntireAddressablesCache);

    [return: MaybeNull]
    public static T GetAsset<T>(string key) where T : EngineObject
    {
        if (!_editorAssetReferences.TryGetValue(key, out var asset))
        {
            _editorAssetReferences[key] = asset = Resources.Load<T>(key);
            _referenceCounter[key] = 0;
        }
        _referenceCounter[key]++;
        return (T?)asset;
    }

    public static void RemoveAsset<T>(string key, T? asset) where T : EngineObject
    {
        EngineObject.Destroy(asset);
        RemoveAsset(key);
    }

    public static void RemoveAsset(string key)
    {
        if (!_referenceCounter.TryGetValue(key, out int count)) return;
        _referenceCounter[key] = count - 1;
        if (count > 1) return;
        _referenceCounter.Remove(key);
        RemoveEditorAddressable(key);
    }

    public static void RemoveEditorAddressable(string key) => _editorAssetReferences.Remove(key);

    public static void ReleaseEntireAddressablesCache()
    {
        _editorAssetReferences.Clear();
        _referenceCounter.Clear();
    }
}

/// <summary>Labels that authors give to addresses.</summary>
public class AddressableSettingsAsset : DataAsset
{
    [Stored] public List<string> _labels = [];
    public IReadOnlyList<string> Labels => _labels;
}
