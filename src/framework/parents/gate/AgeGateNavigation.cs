using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;

namespace Vorel.AgeGates.UI;

/// <summary>Up from the top row of the keys lies the close button.</summary>
public class AgeGateNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup?[] _navigationGroups = [];
    [Stored] public Choice? _closeButton;

    public override void UpdateNavigationLinks()
    {
        foreach (var group in _navigationGroups)
        {
            if (group == null || !group.Node.ActiveInTree) continue;
            group.UpdateNavigationLinks();
            if (_closeButton == null) continue;
            SetCloseButtonNavigation(group);
            foreach (var it in group.Selectables)
            {
                if (it == null || it.Links.Up != null) continue;
                it.Links = it.Links.Clone();
                it.Links.Up = _closeButton;
            }
        }
    }

    void SetCloseButtonNavigation(NavigationGroup group)
    {
        var links = _closeButton!.Links.Clone();
        links.IsAutomatic = false;
        links.IsNone = false;
        links.Down = _closeButton.FindNearestSelectable(group.Selectables);
        _closeButton.Links = links;
    }
}

public class AgeGateEventSystemInitializer : Component
{
    [Stored] public TapSystem? _eventSystem;
    [Stored] public Choice? _defaultFirstSelected, _shapeGateFirstSelected;

    public void Initialize(AgeGateChallengeType challengeType)
    {
        if (_eventSystem == null) return;
        _eventSystem.First = challengeType == AgeGateChallengeType.Shape ? _shapeGateFirstSelected : _defaultFirstSelected;
        if (_eventSystem.First != null) _eventSystem.Selected = _eventSystem.First;
    }
}
