// Maps short keys to templates and instantiates them below a parent.

namespace Vorel.ResourceLoader;

[Record]
public struct AssetKeyValuePair(string key, string assetPath, string prefixAssetPath = "")
{
    [Stored] public string Key = key;
    [Stored] public string AssetPath = assetPath;                                         // everything from the first "." on is ignored
    [Stored] public string PrefixAssetPath = prefixAssetPath;
}

public class Loader : Component
{
    [Stored] public List<AssetKeyValuePair> AssetPathList = [];
    [Stored] public bool SaveToXML;
    [Stored] public PathHandler PathHandler = new();
    [Stored] public bool _deactivateGeneratedObjectOnLoad;

    protected internal Dictionary<string, string>? AssetPaths, AssetPathPrefixs;

    public virtual string? Key => HasValues() ? AssetPathList[0].Key : null;
    public bool DeactivateGeneratedObjectOnLoad { get => _deactivateGeneratedObjectOnLoad; set => _deactivateGeneratedObjectOnLoad = value; }

    protected override void OnCreated()
    {
        if (SaveToXML)
        {
            if (PathHandler.LoadPaths(Node) is { } error) Log.Error(error);               // the loader keeps its own list
            else AssetPathList = PathHandler.AssetPathList;
        }
        Initialize();
    }

    public virtual void Initialize()
    {
        if (AssetPaths != null) return;
        AssetPaths = [];
        AssetPathPrefixs = [];
        foreach (var entry in AssetPathList)
        {
            AssetPaths[entry.Key] = entry.AssetPath;
            AssetPathPrefixs[entry.Key] = entry.PrefixAssetPath;
        }
    }

    public virtual bool HasValues() => AssetPathList is { Count: > 0 };
    public virtual string GetFirstKey() => HasValues() ? AssetPathList[0].Key : "";

    public virtual T? GetAsset<T>(string key) where T : EngineObject
    {
        Initialize();
        return AssetPaths!.TryGetValue(key, out string? path) ? Resources.Load<T>(ResourcePath(path)) : null;
    }

    static string ResourcePath(string path) => path.Split('.')[0];

    public Node? LoadAsset(string path)
    {
        if (Resources.Load<Node>(path) is { } template) return CreateInstance(template);
        Log.Error("Resource doesn't exist in this path " + path);
        return null;
    }

    public T? LoadAsset<T>(string path) where T : Component => LoadAsset(path)?.Get<T>();

    static Node CreateInstance(Node template)
    {
        var instance = Copy(template);
        instance.Name = instance.Name.Replace("(Clone)", "");
        return instance;
    }

    public virtual Node? LoadAndAssignAssetAsChildren(Node? parent, bool forcePrefabToParentScaleAndPosition, bool isLocalPosition, bool setLayerRecursive) =>
        Key is { } key ? LoadAndAssignAssetAsChildren(key, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive) : null;

    public virtual Node? LoadAndAssignAssetAsChildren(string? key, Node? parent,
        bool forcePrefabToParentScaleAndPosition = false, bool isLocalPosition = false, bool setLayerRecursive = false)
    {
        if (string.IsNullOrEmpty(key)) return null;
        Initialize();
        var instance = AssetPaths!.TryGetValue(key, out string? path) ? LoadAsset(ResourcePath(path)) : null;
        return Finish(instance, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive);
    }

    /// <summary>Resets position, rotation and scale independently.</summary>
    public virtual Node? LoadAndAssignAssetAsChildren2(string? key, Node? parent,
        bool forceToParentPosition, bool forceToParentRotation, bool forceToParentScale,
        bool isLocalPosition, bool setLayerRecursive)
    {
        if (string.IsNullOrEmpty(key)) return null;
        if (forceToParentPosition == forceToParentRotation && forceToParentRotation == forceToParentScale)
            return LoadAndAssignAssetAsChildren(key, parent, forceToParentPosition, isLocalPosition, setLayerRecursive);
        Initialize();
        var instance = AssetPaths!.TryGetValue(key, out string? path) ? LoadAsset(ResourcePath(path)) : null;
        if (instance == null) return null;
        Attach(instance, parent, isLocalPosition, setLayerRecursive);
        if (forceToParentPosition) instance.LocalPosition = default;
        if (forceToParentRotation) instance.LocalAngles = default;
        if (forceToParentScale) instance.LocalScale = Vector3.One;
        if (_deactivateGeneratedObjectOnLoad) instance.Active = false;
        return instance;
    }

    public virtual IEnumerator LoadAndAssignAssetAsChildrenAsync(string? key, Node? parent, Action<string, Node?>? onAssetLoaded,
        bool forcePrefabToParentScaleAndPosition, bool isLocalPosition, bool setLayerRecursive)
    {
        if (string.IsNullOrEmpty(key) || onAssetLoaded == null) yield break;
        Initialize();
        Node? instance = null;
        if (AssetPaths!.TryGetValue(key, out string? path))
        {
            var load = Resources.LoadAsync<Node>(ResourcePath(path));
            do yield return null;
            while (!load.IsOver);
            if (load.Result is { } template) instance = CreateInstance(template);
            else Log.Error("Resource doesn't exist in this path " + ResourcePath(path));
        }
        onAssetLoaded(key, Finish(instance, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive));
    }

    Node? Finish(Node? instance, Node? parent, bool resetTransform, bool isLocalPosition, bool setLayerRecursive)
    {
        if (instance == null) return null;
        if (parent == null) Destroy(instance);
        else
        {
            Attach(instance, parent, isLocalPosition, setLayerRecursive);
            if (resetTransform)
            {
                instance.LocalPosition = default;
                instance.LocalScale = Vector3.One;
                instance.LocalAngles = default;
            }
        }
        if (_deactivateGeneratedObjectOnLoad) instance.Active = false;
        return instance;
    }

    static void Attach(Node instance, Node? parent, bool isLocalPosition, bool setLayerRecursive)
    {
        var position = instance.Position;
        instance.SetParent(parent);
        if (setLayerRecursive && parent != null) SetLayerRecursive(instance, parent.Layer);
        if (isLocalPosition) instance.LocalPosition = position;
    }

    public static void SetLayerRecursive(Node node, int layer) => node.SetLayer(layer, includeChildren: true);
}
