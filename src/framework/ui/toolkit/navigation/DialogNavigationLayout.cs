using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;

namespace Vorel.UI.Views.Dialogs;

/// <summary>The buttons of a prompt side by side, the close button above them all.</summary>
public class DialogNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup? _buttonNavigationGroup;
    [Stored] public Choice? _closeButton;

    public override void UpdateNavigationLinks()
    {
        if (_buttonNavigationGroup == null) return;
        _buttonNavigationGroup.UpdateNavigationLinks();
        if (_closeButton == null) return;
        SetCloseButtonNavigation();
        foreach (var it in _buttonNavigationGroup.Selectables)
        {
            it.Links = it.Links.Clone();
            it.Links.Up = _closeButton;
        }
    }

    public void SetCloseButtonNavigation()
    {
        var links = _closeButton!.Links.Clone();
        (links.IsAutomatic, links.IsNone) = (false, false);
        links.Down = _closeButton.FindNearestSelectable(_buttonNavigationGroup!.Selectables);
        _closeButton.Links = links;
    }
}
