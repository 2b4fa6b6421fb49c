using Engine.Canvases;
using Vorel.UI;
using Vorel.UI.Extensions;
using Vorel.UI.Navigation;
using Vorel.UI.Utilities;

namespace Vorel.Settings.Navigation;

/// <summary>Moves the focus from row to row, also while rows expand and collapse.</summary>
public class VorelSettingsNavigationLayout : NavigationLayout
{
    [Stored] public NavigationGroup?[] _navigationGroups = [];
    [Stored] public Control? _leftNavigationSelectable, _rightNavigationSelectable;
    readonly List<NavigationGroup> _activeNavigationGroups = [];
    VUIExpandableLayoutElement[] _expandleElements = [];

    public override void Initialize(CanvasElementEvents? canvasElementEvents)
    {
        base.Initialize(canvasElementEvents);
        Unsubscribe();
        _expandleElements = Node.FindAll<VUIExpandableLayoutElement>(includeInactive: true);
        foreach (var it in _expandleElements)
        {
            it.Opened += UpdateNavigationLinks;
            it.Closed += UpdateNavigationLinks;
        }
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Unsubscribe();
    }

    void Unsubscribe()
    {
        foreach (var it in _expandleElements)
        {
            it.Opened -= UpdateNavigationLinks;
            it.Closed -= UpdateNavigationLinks;
        }
    }

    public override void UpdateNavigationLinks()
    {
        _activeNavigationGroups.Clear();
        foreach (var group in _navigationGroups)
            if (group != null && group.Node.ActiveInTree) _activeNavigationGroups.Add(group);
        foreach (var group in _activeNavigationGroups) group.UpdateNavigationLinks();
        for (int i = 0; i < _activeNavigationGroups.Count; i++)
            foreach (var it in _activeNavigationGroups[i].Selectables)
            {
                var links = it.Neighbors.Clone();
                if (i > 0) links.Up ??= it.FindNearestSelectable(_activeNavigationGroups[i - 1].Selectables);
                if (i < _activeNavigationGroups.Count - 1) links.Down ??= it.FindNearestSelectable(_activeNavigationGroups[i + 1].Selectables);
                links.Left ??= _leftNavigationSelectable;
                links.Right ??= _rightNavigationSelectable;
                it.Neighbors = links;
            }
    }
}
