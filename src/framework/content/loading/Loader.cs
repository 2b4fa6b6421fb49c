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
        if (Resources.Load<Node>(path) is { } template) return Instance(template);
        Log.Error("Resource doesn't exist in this path " + path);
        return null;
    }

    public T? LoadAsset<T>(string path) where T : Component => LoadAsset(path)?.Get<T>();

    static Node Instance(Node template)
    {
        var made = Copy(template);
        made.Name = made.Name.Replace("(Clone)", "");
        return made;
    }

    public virtual Node? LoadAndAssignAssetAsChildren(Node? parent, bool forcePrefabToParentScaleAndPosition, bool isLocalPosition, bool setLayerRecursive) =>
        Key is { } key ? LoadAndAssignAssetAsChildren(key, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive) : null;

    public virtual Node? LoadAndAssignAssetAsChildren(string? key, Node? parent,
        bool forcePrefabToParentScaleAndPosition = false, bool isLocalPosition = false, bool setLayerRecursive = false)
    {
        if (string.IsNullOrEmpty(key)) return null;
        Initialize();
        var made = AssetPaths!.TryGetValue(key, out string? path) ? LoadAsset(ResourcePath(path)) : null;
        return Finish(made, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive);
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
        var made = AssetPaths!.TryGetValue(key, out string? path) ? LoadAsset(ResourcePath(path)) : null;
        if (made == null) return null;
        Attach(made, parent, isLocalPosition, setLayerRecursive);
        if (forceToParentPosition) made.LocalPosition = default;
        if (forceToParentRotation) made.LocalAngles = default;
        if (forceToParentScale) made.LocalScale = Vector3.One;
        if (_deactivateGeneratedObjectOnLoad) made.Active = false;
        return made;
    }

    public virtual IEnumerator LoadAndAssignAssetAsChildrenAsync(string? key, Node? parent, Action<string, Node?>? onAssetLoaded,
        bool forcePrefabToParentScaleAndPosition, bool isLocalPosition, bool setLayerRecursive)
    {
        if (string.IsNullOrEmpty(key) || onAssetLoaded == null) yield break;
        Initialize();
        Node? made = null;
        if (AssetPaths!.TryGetValue(key, out string? path))
        {
            var load = Resources.LoadAsync<Node>(ResourcePath(path));
            do yield return null;
            while (!load.IsOver);
            if (load.Result is { } template) made = Instance(template);
            else Log.Error("Resource doesn't exist in this path " + ResourcePath(path));
        }
        onAssetLoaded(key, Finish(made, parent, forcePrefabToParentScaleAndPosition, isLocalPosition, setLayerRecursive));
    }

    Node? Finish(Node? made, Node? parent, bool force, bool isLocalPosition, bool setLayerRecursive)
    {
        if (made == null) return null;
        if (parent == null) Destroy(made);
        else
        {
            Attach(made, parent, isLocalPosition, setLayerRecursive);
            if (force)
            {
                made.LocalPosition = default;
                made.LocalScale = Vector3.One;
                made.LocalAngles = default;
            }
        }
        if (_deactivateGeneratedObjectOnLoad) made.Active = false;
        return made;
    }

    static void Attach(Node made, Node? parent, bool isLocalPosition, bool setLayerRecursive)
    {
        var position = made.Position;
        made.SetParent(parent);
        if (setLayerRecursive && parent != null) SetLayerRecursive(made, parent.Layer);
        if (isLocalPosition) made.LocalPosition = position;
    }

    public static void SetLayerRecursive(Node node, int layer) => node.SetLayer(layer, below: true);
}
