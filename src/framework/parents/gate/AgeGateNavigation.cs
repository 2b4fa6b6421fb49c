using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;

namespace Vorel.AgeGates.UI;

/// <summary>Makes "up" from the top row of keys lead to the close button.</summary>
public class AgeGateNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup?[] _navigationGroups = [];
    [Stored] public Control? _closeButton;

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
                if (it == null || it.Neighbors.Up != null) continue;
                it.Neighbors = it.Neighbors.Clone();
                it.Neighbors.Up = _closeButton;
            }
        }
    }

    void SetCloseButtonNavigation(NavigationGroup group)
    {
        var links = _closeButton!.Neighbors.Clone();
        links.IsAutomatic = false;
        links.IsNone = false;
        links.Down = _closeButton.FindNearestSelectable(group.Selectables);
        _closeButton.Neighbors = links;
    }
}

public class AgeGateEventSystemInitializer : Component
{
    [Stored] public InputDispatcher? _eventSystem;
    [Stored] public Control? _defaultFirstSelected, _shapeGateFirstSelected;

    public void Initialize(AgeGateChallengeType challengeType)
    {
        if (_eventSystem == null) return;
        _eventSystem.InitialFocus = challengeType == AgeGateChallengeType.Shape ? _shapeGateFirstSelected : _defaultFirstSelected;
        if (_eventSystem.InitialFocus != null) _eventSystem.Focused = _eventSystem.InitialFocus;
    }
}
