using Vorel.UI.Components;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>Shows in words what a tray tells: for people who try one out.</summary>
public class DraggableScrollItemControllerModuleExample : ItemManager
{
    const string Own = "****** DraggableScrollItemControllerModuleExample, ", Buttons = "****** ScrollItemControllerModuleExample, ";

    [Stored] public WorldText? SelectedItemId, SelectedButtonId;
    bool _isScrolling;

    protected override void OnItemTouchBegin(ItemContainer itemContainer)
    {
        _isScrolling = false;
        Tell(SelectedItemId, "Tap Begin: " + itemContainer.ItemID, Own + "OnItemTouchBegin: " + itemContainer.ItemID);
    }

    protected override void OnItemTouchTap(ItemContainer itemContainer) =>
        Tell(SelectedItemId, "Tap End: " + itemContainer.ItemID, Own + "OnItemTouchTap: " + itemContainer.ItemID);
    protected override void OnItemTouchDrop(ItemContainer itemContainer) =>
        Tell(SelectedItemId, "Drop: " + itemContainer.ItemID, Own + "OnItemTouchDrop: " + itemContainer.ItemID);

    protected override void OnScrollTouchMove(ScrollTouchController touchController)
    {
        if (_isScrolling) return;
        _isScrolling = true;
        Tell(SelectedItemId, "Tap Cancelled.", Own + "OnScrollTouchMove.");
    }

    protected override void OnButtonDown(UIButton button) => Tell(button, "Button Down: ", "OnButtonDown: ");
    protected override void OnButtonUp(UIButton button) => Tell(button, "Button Up: ", "OnButtonUp: ");
    protected override void OnButtonFire(UIButton button) => Tell(button, "Button Tap: ", "OnButtonTap: ");

    void Tell(UIButton button, string shown, string logged)
    {
        string tail = $"{button.Node.Name}({button.UIButtonID}";
        Tell(SelectedButtonId, $"{shown}{tail})", $"{Buttons}{logged}{tail})");
    }

    static void Tell(WorldText? label, string shown, string logged)
    {
        if (label != null) label.Text = shown;
        else Log.Plain(logged);
    }
}
