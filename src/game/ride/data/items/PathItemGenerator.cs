using Vorel.Patterns.Observer;

namespace Velmora;

/// <summary>Hands out pooled items by key and takes them back once the ride has passed them. An item's key is its name.</summary>
public partial class PathItemGenerator : Observer
{
    public const string DEFAULT_LOADING_PATH = "Prefabs/Scenes/GameScene/PathItems/";

    [Stored] public Node m_ItemAnchor = null!;
    [Stored] public string m_LoadingPath = DEFAULT_LOADING_PATH;
    [Stored] public List<PathItem> m_OtherResources = [];

    protected readonly Dictionary<string, List<PathItem>> m_InUse = [];
    protected readonly Dictionary<string, Stack<PathItem>> m_Pool = [];
    readonly List<List<PathItem>> inUseLists = [];         // the lists of m_InUse, as keys may be added while iterating

    // Peak number of items that a ride had in use, plus one, by loading path and key. The next ride preloads that many.
    static readonly Dictionary<(string path, string key), int> poolSizes = [];
    static PathItemGenerator() => Statics.OnReset(poolSizes.Clear);

    public Dictionary<string, List<PathItem>> ItemsInUse => m_InUse;
    public Node ItemAnchor => m_ItemAnchor;

    /// <summary>The same lists, for iterating over all of them in each frame.</summary>
    public List<List<PathItem>> AllInUse => inUseLists;

    /// <summary>Sideways distance from the center of the road. laneIndex may lie between two lanes.</summary>
    public static float GetLaneOffset(float laneIndex) => (laneIndex - 1) * PathMeshGenerator.LANE_TO_LANE_DISTANCE;

    /// <summary>Returns the nearest lane.</summary>
    public static int GetLane(float laneOffset) => (int)MathF.Round(laneOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE) + 1;

    [Pausable] protected override void OnFrame()
    {
        for (int list = 0; list < inUseLists.Count; list++)
            for (int i = 0; i < inUseLists[list].Count; i++) UpdatePathItem(inUseLists[list][i]);
    }

    public virtual void UpdatePathItem(PathItem? pathItem) => pathItem?.VerifyRepoolingLimit();

    public override void OnNotify(ISubject subject, object? args)
    {
        if (subject is PathItem item && args is PathItem.EVENT_TRIGGER_REPOOL) ReleasePathItem(item);
    }

    public PathItem? FetchPathItem(string itemKey)
    {
        if (!m_InUse.TryGetValue(itemKey, out List<PathItem>? inUse)) inUseLists.Add(m_InUse[itemKey] = inUse = []);
        PathItem? item = QueryPool(itemKey);
        if (item == null) return null;
        inUse.Add(item);
        if (inUse.Count >= poolSizes.GetValueOrDefault((m_LoadingPath, itemKey))) poolSizes[(m_LoadingPath, itemKey)] = inUse.Count + 1;
        item.EnableCollider(true);
        item.Node.Active = true;
        return item;
    }

    public PathItem? QueryPool(string itemKey) =>
        m_Pool.TryGetValue(itemKey, out Stack<PathItem>? pool) && pool.Count > 0 ? pool.Pop() : LoadItem(itemKey);

    public virtual PathItem? LoadItem(string itemKey)
    {
        FindReferenceInPool(itemKey, out PathItem? template, out PathItem? reference);
        template ??= m_OtherResources.Find(r => r != null && r.Name == itemKey) ?? Resources.Load<PathItem>(m_LoadingPath + itemKey);
        if (template == null) return null;

        PathItem item = Copy(template);
        item.Name = itemKey;
        item.Node.SetParent(m_ItemAnchor);
        item.Node.Position = item.Node.Position with { Y = m_ItemAnchor.Position.Y };
        if (reference != null) item.Initialize(reference);
        else item.Initialize();
        item.RegisterObserver(this);
        return item;
    }

    /// <summary>Finds an existing item to copy, so that the resource need not be loaded.</summary>
    public void FindReferenceInPool(string itemKey, out PathItem? template, out PathItem? reference)
    {
        template = null;
        if (m_Pool.TryGetValue(itemKey, out Stack<PathItem>? pool) && pool.Count > 0) template = pool.Peek();
        else if (m_InUse.TryGetValue(itemKey, out List<PathItem>? inUse)) template = inUse.Find(i => i.CanBeCloned && !i.IsFading);
        reference = template;
    }

    public virtual void ReleasePathItem(PathItem item)
    {
        item.OnDespawnEvent();
        if (!m_InUse.TryGetValue(item.Name, out List<PathItem>? inUse)) return;
        inUse.Remove(item);
        Repool(item);
        item.Node.Active = false;
    }

    public void DespawnPathItem(PathItem item) => ReleasePathItem(item);

    public void Repool(PathItem item)
    {
        if (!m_Pool.TryGetValue(item.Name, out Stack<PathItem>? pool)) m_Pool[item.Name] = pool = [];
        pool.Push(item);
    }

    public void PrePool(IEnumerable<string> itemKeys, int amount)
    {
        foreach (string key in itemKeys) PrePool(key, amount);
    }

    public void PrePool(string itemKey, int amount)
    {
        if (m_Pool.TryGetValue(itemKey, out Stack<PathItem>? pool) && pool.Count > 0) return;
        if (m_InUse.TryGetValue(itemKey, out List<PathItem>? inUse) && inUse.Count > 0) return;
        amount = Math.Max(amount, poolSizes.GetValueOrDefault((m_LoadingPath, itemKey)));
        for (int i = 0; i < amount; i++)
        {
            PathItem? item = LoadItem(itemKey);
            if (item == null) return;
            item.EnableCollider(false);                    // finds its colliders now instead of during the ride
            Repool(item);
            item.Node.Active = false;
        }
    }

    /// <summary>Lets all items report at the end of a ride. They stay on the road as they are, since the player still sees them.</summary>
    public void ForceActiveItemDespawnEvents()
    {
        foreach (List<PathItem> inUse in m_InUse.Values)
            foreach (PathItem item in inUse) item.FireDespawnEvents();
    }

    public virtual void ClearAllItems()
    {
        foreach (PathItem item in m_InUse.Values.SelectMany(i => i).ToArray()) ReleasePathItem(item);
    }

    public virtual void DestroyAllItems()
    {
        ClearAllItems();
        foreach (PathItem item in m_Pool.Values.SelectMany(i => i))
        {
            if (item == null) continue;
            item.Clean();
            Destroy(item.Node);
        }
        m_Pool.Clear();
    }

    public virtual void Clean()
    {
        DestroyAllItems();
        m_OtherResources.Clear();
    }

    /// <summary>Called after the items on a new stretch of path have been placed.</summary>
    public virtual void OnPathItemGenerationDone() { }
}
