using Engine.Canvases;
using Vorel.UI.Extensions;
using Vorel.UI.Utilities;

namespace Vorel.UI.Navigation;

/// <summary>Links the controls below it to their nearest neighbours.</summary>
public class NavigationGroup : Component
{
    [Stored] public Choice[] _selectables = [];
    public Choice[] Selectables => _selectables;

    protected override void OnCreated() => UpdateChildSelectables();

    public void UpdateChildSelectables() => _selectables = Node.All<Choice>(inactive: true);

    public void UpdateNavigationLinks()
    {
        UpdateChildSelectables();
        foreach (var it in _selectables)
        {
            if (it.Links.IsNone) continue;
            it.Links = new()
            {
                IsAutomatic = false,
                Up = it.FindSelectableOnUp(_selectables), Down = it.FindSelectableOnDown(_selectables),
                Left = it.FindSelectableOnLeft(_selectables), Right = it.FindSelectableOnRight(_selectables)
            };
        }
    }
}

/// <summary>Keeps a screen's links right whenever its canvas was laid out anew.</summary>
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

/// <summary>Nothing starts out selected, unless the screen is steered from afar.</summary>
public class InitializeFirstSelected : Component
{
    const int RemoteControlled = 31;
    TapSystem? _eventSystem;

    protected override void OnCreated()
    {
        _eventSystem = Node.Get<TapSystem>();
        if (_eventSystem == null || PlatformUtility.GetTargetPlatform() == RemoteControlled) return;
        (_eventSystem.First, _eventSystem.Selected) = (null, null);
    }
}

public class AutoSelectCloseButton : Component;

public class AutoSelectScrollBar : Component;

/// <summary>Settings for scrolling by keys.</summary>
public class ScrollInputModifier : Component
{
    [Stored] public float _scrollActionsPerSecond = 100, _scrollRepeatDelay = 0.5f, _initialActionsPerSecond, _initialRepeatDelay;
    [Stored] public VUIEventSystem? _eventSystem;
    [Stored] public TapSystem? _inputModule;
    [Stored] public Node? _lastSelected;
}
