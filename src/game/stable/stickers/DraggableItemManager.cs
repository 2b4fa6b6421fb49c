using Vorel.Patterns.Observer;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Vorel.Gameplay.Stickers;

/// <summary>Moves items from the tray to the stage.</summary>
public class DraggableItemManager : ItemManager
{
    public bool IsItemDragged { get; set; }

    static StickerOnStageManager Stage => StickerOnStageManager.Instance;
    static StickerGameManager? Game => StickerGameManager.Instance;

    protected override void OnItemTouchTap(ItemContainer itemContainer)
    {
        if (Stage.CanAddStickers(StickerOnStageManager.DefaultSheetName))
            Stage.AddStickerFromTap(itemContainer.ItemID!, StickerOnStageManager.DefaultSheetName);
        else OnSceneFull();
        Game?.EndStickerTap(itemContainer.Node, itemContainer.CurrentTouchedPosition);
        IsItemDragged = false;
    }

    protected override void OnItemTouchDrag(ItemContainer itemContainer)
    {
        if (!IsItemDragged)
        {
            IsItemDragged = true;
            Game?.BeginStickerDrag();
        }
        Game?.StickerDrag(itemContainer.Node, itemContainer.CurrentTouchedPosition);
    }

    protected override void OnItemTouchDrop(ItemContainer itemContainer)
    {
        var position = itemContainer.CurrentTouchedPosition;
        if (Game?.IsInDeletionArea(position) == true || !Stage.CanAddStickers(StickerOnStageManager.DefaultSheetName)) OnSceneFull();
        else Stage.AddStickerDragged(itemContainer, StickerOnStageManager.DefaultSheetName);
        Game?.EndStickerDrag(itemContainer.Node, position);
        IsItemDragged = false;
    }

    protected virtual void OnSceneFull() { }
}

/// <summary>A tab that puts its own items into the tray.</summary>
public class StickerTab : UIButton
{
    [Stored] public ScrollData? ScrollData;
}

/// <summary>Tabs above a shared tray. The selected one is in front; tapping it again closes the tray.</summary>
public class StickerTabController : UIPanel
{
    [Stored] public ScrollItemController? ScrollItemController;
    [Stored] public float DepthBetweenStickerTabs = 1;
    readonly List<StickerTab> tabs = [];
    StickerTab? selected;

    public IReadOnlyList<StickerTab> Tabs => tabs;

    protected override void OnCreated()
    {
        foreach (var tab in SubjectsList?.OfType<StickerTab>() ?? [])
        {
            tab.Node.SetParent(Node);
            tabs.Add(tab);
        }
        selected = tabs.FirstOrDefault();
        ReorderStickerTabs(selected);
    }

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        SetScrollData(selected);
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not StickerTab tab || args is not ButtonComponentState.ButtonFire) return;
        if (tab != selected) SelectTab(tab);
        else if (IsHidden) Show();
        else Hide();
    }

    public void SelectTab(StickerTab stickerTab)
    {
        selected = stickerTab;
        ReorderStickerTabs(stickerTab);
        SetScrollData(stickerTab);
        Show();
    }

    public void SetScrollData(StickerTab? latestStickerTab)
    {
        if (ScrollItemController != null && latestStickerTab != null) ScrollItemController.ScrollData = latestStickerTab.ScrollData;
    }

    public void ReorderStickerTabs(StickerTab? latestStickerTab)
    {
        if (latestStickerTab != null && tabs.Remove(latestStickerTab)) tabs.Insert(0, latestStickerTab);
        for (int i = 0; i < tabs.Count; i++) tabs[i].Node.LocalPosition = tabs[i].Node.LocalPosition with { Z = DepthBetweenStickerTabs * i };
    }
}
