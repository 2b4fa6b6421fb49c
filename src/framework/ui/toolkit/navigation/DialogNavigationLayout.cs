using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;

namespace Vorel.UI.Views.Dialogs;

/// <summary>Links the buttons of a dialog side by side, with the close button above them.</summary>
public class DialogNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup? _buttonNavigationGroup;
    [Stored] public Control? _closeButton;

    public override void UpdateNavigationLinks()
    {
        if (_buttonNavigationGroup == null) return;
        _buttonNavigationGroup.UpdateNavigationLinks();
        if (_closeButton == null) return;
        SetCloseButtonNavigation();
        foreach (var it in _buttonNavigationGroup.Selectables)
        {
            it.Neighbors = it.Neighbors.Clone();
            it.Neighbors.Up = _closeButton;
        }
    }

    public void SetCloseButtonNavigation()
    {
        var links = _closeButton!.Neighbors.Clone();
        (links.IsAutomatic, links.IsNone) = (false, false);
        links.Down = _closeButton.FindNearestSelectable(_buttonNavigationGroup!.Selectables);
        _closeButton.Neighbors = links;
    }
}
