using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Utilities;

namespace Vorel.UI.Navigation;

/// <summary>Links the controls below it to their nearest neighbors.</summary>
public class NavigationGroup : Component
{
    [Stored] public Control[] _selectables = [];
    public Control[] Selectables => _selectables;

    protected override void OnCreated() => UpdateChildSelectables();

    public void UpdateChildSelectables() => _selectables = Node.FindAll<Control>(includeInactive: true);

    public void UpdateNavigationLinks()
    {
        UpdateChildSelectables();
        foreach (var it in _selectables)
        {
            if (it.Neighbors.IsNone) continue;
            it.Neighbors = new()
            {
                IsAutomatic = false,
                Up = it.FindSelectableOnUp(_selectables), Down = it.FindSelectableOnDown(_selectables),
                Left = it.FindSelectableOnLeft(_selectables), Right = it.FindSelectableOnRight(_selectables)
            };
        }
    }
}

/// <summary>Updates a view's navigation links after every layout pass of its canvas.</summary>
public abstract class NavigationLayout : Component
{
    [Stored] public CanvasElementEvents? CanvasElementEvents;

    protected override void OnDestroyed() => ClearCanvasElementEvents();
    public abstract void UpdateNavigationLinks();

    public virtual void Initialize(CanvasElementEvents? canvasElementEvents)
    {
        ClearCanvasElementEvents();
        CanvasElementEvents = canvasElementEvents;
        UpdateNavigationLinks();
        SetupCanvasElementEvents();
    }

    protected void SetupCanvasElementEvents()
    {
        if (CanvasElementEvents == null) return;
        CanvasElementEvents.LayoutCompleted += UpdateNavigationLinks;
        CanvasElementEvents.Rebuilt += UpdateNavigationLinks;
    }

    protected void ClearCanvasElementEvents()
    {
        if (CanvasElementEvents is null) return;
        CanvasElementEvents.LayoutCompleted -= UpdateNavigationLinks;
        CanvasElementEvents.Rebuilt -= UpdateNavigationLinks;
    }
}

/// <summary>Clears the initial focus, except on platforms operated by remote control.</summary>
public class InitializeFirstSelected : Component
{
    const int TvPlatform = 31;
    InputDispatcher? _eventSystem;

    protected override void OnCreated()
    {
        _eventSystem = Node.Get<InputDispatcher>();
        if (_eventSystem == null || PlatformUtility.GetTargetPlatform() == TvPlatform) return;
        (_eventSystem.InitialFocus, _eventSystem.Focused) = (null, null);
    }
}

public class AutoSelectCloseButton : Component;

public class AutoSelectScrollBar : Component;

/// <summary>Settings for keyboard scrolling.</summary>
public class ScrollInputModifier : Component
{
    [Stored] public float _scrollActionsPerSecond = 100, _scrollRepeatDelay = 0.5f, _initialActionsPerSecond, _initialRepeatDelay;
    [Stored] public VUIEventSystem? _eventSystem;
    [Stored] public InputDispatcher? _inputModule;
    [Stored] public Node? _lastSelected;
}
