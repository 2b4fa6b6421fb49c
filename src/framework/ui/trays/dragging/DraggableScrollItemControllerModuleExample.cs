using Vorel.UI.Components;

namespace Vorel.UI.Scrollers.Draggable;

/// <summary>Displays a tray's events as text, for trying one out.</summary>
public class DraggableScrollItemControllerModuleExample : ItemManager
{
    const string LogPrefix = "****** DraggableScrollItemControllerModuleExample, ", ButtonLogPrefix = "****** ScrollItemControllerModuleExample, ";

    [Stored] public WorldText? SelectedItemId, SelectedButtonId;
    bool _isScrolling;

    protected override void OnItemTouchBegin(ItemContainer itemContainer)
    {
        _isScrolling = false;
        ShowOrLog(SelectedItemId, "Tap Begin: " + itemContainer.ItemID, LogPrefix + "OnItemTouchBegin: " + itemContainer.ItemID);
    }

    protected override void OnItemTouchTap(ItemContainer itemContainer) =>
        ShowOrLog(SelectedItemId, "Tap End: " + itemContainer.ItemID, LogPrefix + "OnItemTouchTap: " + itemContainer.ItemID);
    protected override void OnItemTouchDrop(ItemContainer itemContainer) =>
        ShowOrLog(SelectedItemId, "Drop: " + itemContainer.ItemID, LogPrefix + "OnItemTouchDrop: " + itemContainer.ItemID);

    protected override void OnScrollTouchMove(ScrollTouchController touchController)
    {
        if (_isScrolling) return;
        _isScrolling = true;
        ShowOrLog(SelectedItemId, "Tap Cancelled.", LogPrefix + "OnScrollTouchMove.");
    }

    protected override void OnButtonDown(UIButton button) => ShowOrLog(button, "Button Down: ", "OnButtonDown: ");
    protected override void OnButtonUp(UIButton button) => ShowOrLog(button, "Button Up: ", "OnButtonUp: ");
    protected override void OnButtonFire(UIButton button) => ShowOrLog(button, "Button Tap: ", "OnButtonTap: ");

    void ShowOrLog(UIButton button, string labelText, string logText)
    {
        string tail = $"{button.Node.Name}({button.UIButtonID}";
        ShowOrLog(SelectedButtonId, $"{labelText}{tail})", $"{ButtonLogPrefix}{logText}{tail})");
    }

    static void ShowOrLog(WorldText? label, string labelText, string logText)
    {
        if (label != null) label.Text = labelText;
        else Log.Info(logText);
    }
}
