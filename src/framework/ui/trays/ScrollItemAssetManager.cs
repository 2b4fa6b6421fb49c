using Vorel.Patterns.Singleton;

namespace Vorel.UI.Scrollers;

/// <summary>Decides which items may leave their tray, and creates the nodes that represent them in the scene.</summary>
public class ScrollItemAssetManager : SingletonComponent<ScrollItemAssetManager>
{
    public delegate void IsUnlockedDelegate(string? itemID, ref bool isUnlocked);
    public delegate void OnLoadDropItemDelegate(string? itemID, ref Node? dropItem);

    [Stored] public string PrefabPath = "";
    [Stored] public bool UseDefaultLoadDropItem = true;

    public event IsUnlockedDelegate? OnIsUnlocked;
    public event OnLoadDropItemDelegate? OnLoadedDropItem;

    public virtual Node? LoadDropItem(string? itemId)
    {
        if (!UseDefaultLoadDropItem)
        {
            Node? dropItem = null;
            OnLoadedDropItem?.Invoke(itemId, ref dropItem);
            return dropItem;
        }
        if (string.IsNullOrEmpty(PrefabPath) || string.IsNullOrEmpty(itemId)) return null;
        return Resources.Load<Node>($"{PrefabPath}/{itemId}") is { } template ? Copy(template) : null;
    }

    public virtual bool IsUnlocked(string? itemId)
    {
        bool isUnlocked = true;
        OnIsUnlocked?.Invoke(itemId, ref isUnlocked);
        return isUnlocked;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        (OnIsUnlocked, OnLoadedDropItem) = (null, null);
    }
}
