using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>Translates touches on the carousel into reactions of the horses.</summary>
public partial class CarouselItemManager : ItemManager
{
    public enum eScrollerNotification { SCROLL_TOUCH_MOVE, SCROLL_STARTED, SCROLL_TOUCH_END, SNAPPED, SCROLL_FINISHED }

    public const float SCROLL_TO_SPEED = 1000;
    const float NeighborDistance = 250;                            // from the center; neighbors look closer to it, as they stand farther back
    const float TapDebounceTime = 1.4f;                            // seconds; a later tap means the next horse
    const float ArrowsTop = -175;                                  // below it are the arrows, where each tap moves by one horse

    [Stored] public CarouselScrollItemController m_ScrollItemController = null!;

    void MoveHorsesBack()
    {
        foreach (var item in m_ScrollItemController.Horses) item.MoveBackward(false);
    }

    protected override void OnScrollTouchMove(ScrollTouchController touchController)
    {
        base.OnScrollTouchMove(touchController);
        MoveHorsesBack();
        NotifyObservers(eScrollerNotification.SCROLL_TOUCH_MOVE);
    }

    protected override void OnScrollStarted(ScrollDataItem? selectedItem)
    {
        base.OnScrollStarted(selectedItem);
        MoveHorsesBack();
    }

    protected override void OnScrollTouchEnd(ScrollTouchController touchController)
    {
        base.OnScrollTouchEnd(touchController);
        NotifyObservers(eScrollerNotification.SCROLL_TOUCH_END);
    }

    protected override void OnScrollFinished()
    {
        base.OnScrollFinished();
        NotifyObservers(eScrollerNotification.SCROLL_FINISHED);
    }

    protected override void OnItemTouchTap(ItemContainer itemContainer)
    {
        base.OnItemTouchTap(itemContainer);
        var carousel = m_ScrollItemController;
        float offsetX = itemContainer.CurrentTouchedPosition.X - carousel.CenterPoint.Position.X;
        if (MathF.Abs(offsetX) >= NeighborDistance)
        {
            if (!carousel.IsScrollable) return;                    // held by a celebration: the fairy would wait in vain for the scroll to end
            NotifyObservers(eScrollerNotification.SCROLL_STARTED);
            carousel.ScrollToNeighbor(MathF.Sign(offsetX), SCROLL_TO_SPEED);  // may finish at once
            if (itemContainer.CurrentTouchedPosition.Y > ArrowsTop) Input.Debounce(TapDebounceTime); // a double tap means this horse, not the next
        }
        else if (itemContainer.Node.Position.AlmostEquals(carousel.CenterPoint.Position))
            (itemContainer.ScrollDataItem as CarouselScrollDataItem)?.Behaviour?.Greet();
    }

    protected override void OnItemSnap(ScrollDataItem? snappedItem)
    {
        base.OnItemSnap(snappedItem);
        if (snappedItem is not CarouselScrollDataItem item) return;
        bool isSame = item.CharacterId == s_lastSelectedCharacter;
        if (!isSame) item.ResetNamePlayed();
        item.MoveForward(false, !isSame);
        LastSelectedCharacter = item.CharacterId;
        string horse = item.CharacterId.Value;
        if (StoreExtensions.IsItemLocked(item.CharacterId) && !VelmoraAnalyticsEvents.GuardiansVisited.Contains(horse))
            VelmoraAnalyticsEvents.GuardiansVisited.Add(horse);
        NotifyObservers(eScrollerNotification.SNAPPED);
    }
}
