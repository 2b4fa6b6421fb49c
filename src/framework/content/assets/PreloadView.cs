using Vorel.Addressables;
using Vorel.Core;
using Vorel.Flow;

namespace Vorel.AssetDelivery.Views;

/// <summary>Names the scene to load after preloading.</summary>
public class PreloadSettings : DataAsset
{
    [Stored] public string _initialScene = "Initialization";
    public string InitialScene => _initialScene;
}

/// <summary>Runs in a scene of its own at startup: fetches the packs needed from the start, then loads the initial scene.</summary>
public class PreloadView : Component
{
    [Stored] public AssetDeliveryService m_AssetDeliveryService = null!;

    protected override void OnFirstFrame() => m_AssetDeliveryService.Run(Start());

    IEnumerator Start()
    {
        m_AssetDeliveryService.Node.Persist();
        CoreServices.Set<IAssetDeliveryService>(m_AssetDeliveryService);
        yield return m_AssetDeliveryService.DownloadAssetPacks();
        string next = Resources.Load<PreloadSettings>("Initialization/PreloadSettings") is { InitialScene.Length: > 0 } settings
            ? settings.InitialScene : "Initialization";
        Scenes.Load(next, additive: false);
    }
}

public enum SampleViewBundleType { Capsule = 0, Cylinder = 1, Sphere = 2 }

public readonly struct PackInfo(string editorPath, string prefabName)
{
    public string EditorPath { get; } = editorPath;
    public string PrefabName { get; } = prefabName;
}

/// <summary>Shows three solids from three packs, to check that packs work. A second press removes a solid again.</summary>
public class SampleView : View
{
    readonly Dictionary<SampleViewBundleType, PackInfo> _allPackInfo = new()
    {
        [SampleViewBundleType.Capsule] = new("AssetPacks/capsule/capsule_bundle", "Capsule"),
        [SampleViewBundleType.Cylinder] = new("AssetPacks/cylinder/cylinder_bundle", "Cylinder"),
        [SampleViewBundleType.Sphere] = new("AssetPacks/sphere/sphere_bundle", "Sphere"),
    };
    readonly Dictionary<string, Node> _loadedInstances = [];
    IAssetDeliveryService? _assetDeliveryService;

    protected override void OnCreated()
    {
        base.OnCreated();
        _assetDeliveryService = CoreServices.Get<IAssetDeliveryService>();
    }

    public void ButtonFire(string button)
    {
        if (Enum.TryParse(button, true, out SampleViewBundleType kind) && Enum.IsDefined(kind)) LoadBundle(kind);
        else Log.Info("Can't parse button " + button);
    }

    public void ButtonFired(SampleViewBundleType kind) => LoadBundle(kind);
    public void TestButtonFire() { }
    public void TestButton2Fire() =>
        (_assetDeliveryService as AssetDeliveryService)?.GetAddressableBundle("cylinder_assets_all.bundle")?.LoadAsset("Cylinder", typeof(Node));
    public void OnButtonLoaded(Node? template) { if (template != null) Copy(template); }

    public void LoadBundle(SampleViewBundleType kind)
    {
        string name = kind.ToString().ToLowerInvariant() + "_bundle";
        if (_loadedInstances.Remove(name, out var old)) DestroyNow(old);
        else Run(Load(name, _allPackInfo[kind].PrefabName));
    }

    IEnumerator Load(string name, string objectName)
    {
        Log.Info($"Loading Bundle {name} | {objectName}");
        var request = AssetPacks.Retrieve(name);
        while (!request.IsOver) yield return null;
        Log.Info("Load Request Done");
        var bundle = request.GetAssetLocation("") is { } path ? AssetBundle.LoadFromFile(path.TrimEnd('/')) : null;
        if (bundle?.LoadAsset(objectName, typeof(Node)) is Node template)
        {
            var instance = Copy(template);
            instance.LocalPosition = default;
            _loadedInstances[name] = instance;
        }
        bundle?.Unload(false);
        Log.Info("Load Bundle Complete");
    }
}
