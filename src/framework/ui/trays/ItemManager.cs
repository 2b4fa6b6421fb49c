using Vorel.Patterns.Observer;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Vorel.UI.Scrollers;

public enum ScrollItemNotifyState { ItemSelected, ItemSnapped, ScrollFinished, ScrollStarted }

/// <summary>Observes a tray and calls one method for each kind of event.</summary>
public class ItemManager : SubjectObserver
{
    [Stored] public ScrollData? ScrollData;
    protected UIButton? _downButton;
    protected ItemContainerTouchSubStates _lastItemContainerSubState;

    public override void OnNotify(ISubject subject, object args)
    {
        if (subject is not BaseItemController tray) return;
        switch (args)
        {
            case ScrollTouchController touch: OnScrollTouch(touch); break;
            case ItemContainer container: OnItemTouch(container); break;
            case UIButton button: OnButton(button); break;
            case ScrollItemNotifyState state when tray is ScrollItemController scroller: OnScroll(scroller, state); break;
        }
    }

    void OnScrollTouch(ScrollTouchController touch)
    {
        bool isScroll = touch.TouchSubState == ScrollTouchSubStates.TouchScroll;
        switch (touch.TouchState)
        {
            case ScrollTouchStates.TouchStart:
                _lastItemContainerSubState = ItemContainerTouchSubStates.TouchFail;
                OnScrollTouchBegin(touch);
                break;
            case ScrollTouchStates.TouchMove when isScroll: OnScrollTouchMove(touch); break;
            case ScrollTouchStates.TouchEnd when isScroll: OnScrollTouchEnd(touch); break;
            case ScrollTouchStates.TouchEnd when _lastItemContainerSubState == ItemContainerTouchSubStates.TouchFail: OnScrollTouchCancel(touch); break;
        }
    }

    void OnItemTouch(ItemContainer container)
    {
        _lastItemContainerSubState = container.TouchSubState;
        switch (container.TouchState, container.TouchSubState)
        {
            case (ItemContainerTouchStates.TouchStart, _): OnItemTouchBegin(container); break;
            case (ItemContainerTouchStates.TouchMove, ItemContainerTouchSubStates.TouchDrag): OnItemTouchDrag(container); break;
            case (ItemContainerTouchStates.TouchEnd, ItemContainerTouchSubStates.TouchTap): OnItemTouchTap(container); break;
            case (ItemContainerTouchStates.TouchEnd, ItemContainerTouchSubStates.TouchDrag): OnItemTouchDrop(container); break;
            case (ItemContainerTouchStates.TouchEnd, _): OnItemTouchCancel(container); break;
        }
    }

    void OnButton(UIButton button)
    {
        switch (button.ButtonComponentState)
        {
            case ButtonComponentState.ButtonDown: OnButtonDown(button); break;
            case ButtonComponentState.ButtonUp or ButtonComponentState.ButtonCancel: OnButtonUp(button); break;
            case ButtonComponentState.ButtonFire: OnButtonFire(button); break;
        }
    }

    void OnScroll(ScrollItemController tray, ScrollItemNotifyState state)
    {
        switch (state)
        {
            case ScrollItemNotifyState.ItemSelected: OnScrollSelectItem(tray.GetSelectedComponent()); break;
            case ScrollItemNotifyState.ItemSnapped: OnItemSnap(tray.GetSelectedComponent()); break;
            case ScrollItemNotifyState.ScrollStarted: OnScrollStarted(tray.GetSelectedComponent()); break;
            case ScrollItemNotifyState.ScrollFinished: OnScrollFinished(); break;
        }
    }

    protected virtual void OnButtonDown(UIButton button) => _downButton = button;
    protected virtual void OnButtonUp(UIButton button) => _downButton = null;

    /// <summary>Cancels the button under the finger, because the tray starts to move.</summary>
    protected virtual void OnScrollTouchMove(ScrollTouchController touchController)
    {
        var held = _downButton;
        _downButton = null;
        held?.CancelButton();
    }

    protected virtual void OnItemTouchBegin(ItemContainer itemContainer) { }
    protected virtual void OnItemTouchTap(ItemContainer itemContainer) { }
    protected virtual void OnItemTouchDrop(ItemContainer itemContainer) { }
    protected virtual void OnItemTouchDrag(ItemContainer itemContainer) { }
    protected virtual void OnItemTouchCancel(ItemContainer itemContainer) { }
    protected virtual void OnButtonFire(UIButton button) { }
    protected virtual void OnScrollTouchBegin(ScrollTouchController touchController) { }
    protected virtual void OnScrollTouchEnd(ScrollTouchController touchController) { }
    protected virtual void OnScrollTouchCancel(ScrollTouchController touchController) { }
    protected virtual void OnScrollSelectItem(ScrollDataItem? selectedItem) { }
    protected virtual void OnItemSnap(ScrollDataItem? snappedItem) { }
    protected virtual void OnScrollStarted(ScrollDataItem? selectedItem) { }
    protected virtual void OnScrollFinished() { }
}
