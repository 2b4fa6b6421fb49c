using Engine.Canvases;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// <summary>A part of a page that expands and collapses. Animates its preferred size between two values.</summary>
public class VUIExpandableLayoutElement : VUILayoutElement
{
    public const int RamThresholdForAnimations = 1024;               // megabytes

    [Stored] public bool _matchContentWidth, _matchContentHeight;
    [Stored] public Ease _closeEaseType = Ease.InQuad;
    [Stored] public float _closeDuration = 0.25f, _closedHeight, _closedWidth = 300;
    [Stored] public Ease _openEaseType = Ease.OutQuad;
    [Stored] public float _openDuration = 0.25f, _openedWidth = 300, _openedHeight = 300;
    [Stored] public Node?[] _toggleObjects = [];                     // shown only while it is open
    CanvasElementEvents? _canvasElementEvents;
    bool _wasLayoutRebuilt;
    Action? _closed, _openStarted, _opened;
    float openProgress;

    public event Action? Closed { add => _closed += value; remove => _closed -= value; }
    public event Action? OpenStarted { add => _openStarted += value; remove => _openStarted -= value; }
    public event Action? Opened { add => _opened += value; remove => _opened -= value; }

    protected override void OnCreated()
    {
        _canvasElementEvents = Node.Get<CanvasElementEvents>();
        if (Host.Memory < RamThresholdForAnimations) _openDuration = _closeDuration = 0;
    }

    protected override void OnEnabled() => _canvasElementEvents?.LayoutCompleted += OnLayoutCompleted;
    protected override void OnDisabled() => _canvasElementEvents?.LayoutCompleted -= OnLayoutCompleted;

    void OnLayoutCompleted() => _wasLayoutRebuilt = true;

    protected override void OnLateFrame()
    {
        if (!_wasLayoutRebuilt) return;
        _wasLayoutRebuilt = false;
        if (IsClosed()) OnCloseCompleted();
    }

    public bool IsOpen() => Height > 0 && Height == _openedHeight;
    public bool IsClosed() => Height == -1 || Height == _closedHeight;

    public void Open()
    {
        SafeInvoke(_openStarted);
        SetToggleObjectsActive(true);
        UpdateConstraints();
        Animate(0, 1, _openDuration, _openEaseType, () => SafeInvoke(_opened));
    }

    public void Close() => Animate(1, 0, _closeDuration, _closeEaseType, OnCloseCompleted);

    void Animate(float from, float to, float duration, Ease ease, Action onComplete)
    {
        Tween.KillAll(this);
        openProgress = from;
        Tween.Value(this, () => openProgress, UpdateInterpolation, to, duration).With(ease).OnComplete(onComplete);
    }

    void OnCloseCompleted()
    {
        SetToggleObjectsActive(false);
        // Clears the focus from a control that is now hidden, so that keyboard navigation continues at the heading.
        if (InputDispatcher.Current?.Focused is { Node.ActiveInTree: false }) VUIEventSystem.SetSelectedObject(null);
        SafeInvoke(_closed);
    }

    public void UpdateInterpolation(float t)
    {
        this.openProgress = t = Math.Clamp(t, 0, 1);
        Height = _closedHeight + t * (_openedHeight - _closedHeight);
        Width = _closedWidth + t * (_openedWidth - _closedWidth);
    }

    public void UpdateConstraints()
    {
        bool wasOpen = IsOpen();
        Height = -1;
        if (_matchContentWidth || _matchContentHeight)
        {
            var rects = Node.FindAll<Node>().Where(it => it.Rect is not null);
            var (width, height) = GetMaxPreferredSize(rects, Node);
            if (_matchContentWidth) _openedWidth = width;
            if (_matchContentHeight) _openedHeight = height;
        }
        (_closedWidth, _closedHeight) = (Math.Max(0, _closedWidth), Math.Max(0, _closedHeight));
        (_openedWidth, _openedHeight) = (Math.Max(0, _openedWidth), Math.Max(0, _openedHeight));
        if (wasOpen) (Height, Width) = (_openedHeight, _openedWidth);
    }

    public static (float width, float height) GetMaxPreferredSize(IEnumerable<Node> rectTransforms, Node root)
    {
        Layout.Rebuild(root);
        float width = 0, height = 0;
        foreach (var it in rectTransforms) (width, height) = (Math.Max(width, Layout.GetPreferredSize(it, 0)), Math.Max(height, Layout.GetPreferredSize(it, 1)));
        return (width, height);
    }

    public static void SafeInvoke(Action? action) => action?.Invoke();

    public void SetToggleObjectsActive(bool isActive)
    {
        foreach (var it in _toggleObjects) if (it != null) it.Active = isActive;
    }
}

/// <summary>A heading that expands the content below it.</summary>
public class VUIExpandableSection : Component
{
    [Stored] public VUIExpandableLayoutElement? _expandable;
    [Stored] public VUIToggleButton? _toggle;
    [Stored] public SpriteSwapper? _stateIndicator;

    protected override void OnEnabled() { if (_toggle != null) _toggle.Changed.Add(OnToggled); }
    protected override void OnDisabled() { if (_toggle != null) _toggle.Changed.Remove(OnToggled); }

    void OnToggled(bool isOn)
    {
        _stateIndicator?.Next();
        if (_expandable == null) return;
        if (isOn) _expandable.Open();
        else _expandable.Close();
    }
}

/// <summary>Tints the images that cover the edges of a section.</summary>
public class VUIExpandableSectionOverlay : Component, IVUIStylable<VUIStyleResource>
{
    [Stored] public VUIImage?[] _images = [];
    [Stored] public VUIStyleResource? _style;
    [Stored] public Color _color;

    public VUIStyleResource? Style { set => SetStyle(value); }
    public Color Color { get => _color; set => SetColor(value); }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style == null) return;
        _style = style;
        SetColor(style.BackgroundColor);
    }

    public void SetColor(Color color)
    {
        _color = color;
        foreach (var image in _images) if (image != null) image.Color = color;
    }
}
