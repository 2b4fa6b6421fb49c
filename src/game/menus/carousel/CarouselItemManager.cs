using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>What a finger on the carousel means to the horses.</summary>
public partial class CarouselItemManager : ItemManager
{
    public enum eScrollerNotification { SCROLL_TOUCH_MOVE, SCROLL_STARTED, SCROLL_TOUCH_END, SNAPPED, SCROLL_FINISHED }

    public const float SCROLL_TO_SPEED = 1000;
    const float Beside = 250;                                      // from the middle: there the neighbours are seen, who stand farther back than their places
    const float Drumming = 1.4f;                                   // seconds: who goes on tapping after that wants to see more horses
    const float Arrows = -175;                                     // below lie the signs of the way on: each tap there is one horse

    [Stored] public CarouselScrollItemController m_ScrollItemController = null!;

    void StepBack()
    {
        foreach (var item in m_ScrollItemController.Horses) item.MoveBackward(false);
    }

    protected override void OnScrollTouchMove(ScrollTouchController touchController)
    {
        base.OnScrollTouchMove(touchController);
        StepBack();
        NotifyObservers(eScrollerNotification.SCROLL_TOUCH_MOVE);
    }

    protected override void OnScrollStarted(ScrollDataItem? selectedItem)
    {
        base.OnScrollStarted(selectedItem);
        StepBack();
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
        var tray = m_ScrollItemController;
        float aside = itemContainer.CurrentTouchedPosition.X - tray.CenterPoint.Position.X;
        if (MathF.Abs(aside) >= Beside)
        {
            if (!tray.IsScrollable) return;                        // a feast holds them, and the fairy would wait for their way's end
            NotifyObservers(eScrollerNotification.SCROLL_STARTED);
            tray.Turn(MathF.Sign(aside), SCROLL_TO_SPEED);         // may be over at once
            if (itemContainer.CurrentTouchedPosition.Y > Arrows) Input.Answered(Drumming); // who taps twice on a horse means that one, not the next
        }
        else if (itemContainer.Node.Position.Same(tray.CenterPoint.Position)) (itemContainer.ScrollDataItem as CarouselScrollDataItem)?.Behaviour?.Greet();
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
