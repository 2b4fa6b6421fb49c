using Engine.Canvases;
using Vorel.UI.Utilities;

namespace Vorel.UI;

/// <summary>Scrolls to the control focused by keyboard or gamepad.</summary>
public class VUIAutoScroller : Component
{
    public const int BottomLeftCornerIndex = 0;

    [Stored] public Ease _easeType = Ease.OutQuad;
    [Stored] public float _animationDuration = 0.5f, _edgePadding = 100;
    VUIScrollRect? _scroller;
    AnchoredRect? _scrollerRect;
    readonly Vector3[] _scrollerWorldCorners = new Vector3[4];
    Control? focused;

    protected override void OnCreated()
    {
        _scroller = Node.Find<VUIScrollRect>(includeInactive: true);
        _scrollerRect = _scroller?.Node.Rect;
    }

    // Watches the focus instead of the buttons, because some are created later, like those of the languages.
    protected override void OnFrame()
    {
        var now = InputDispatcher.Current?.Focused;
        if (ReferenceEquals(now, focused)) return;
        focused = now;
        if (now is IVUIButton button && now.Node.IsDescendantOf(Node)) OnElementSelected(button);
    }

    /// <summary>Scrolls only for keyboard and gamepad: hovering with the mouse must not move anything.</summary>
    public void OnElementSelected(IVUIButton button)
    {
        if (InputDispatcher.Current is { UsesKeys: true } && button is Component { Exists: true } it && !IsPositionOnScreen(it.Node.Position, -_edgePadding))
            ScrollToPosition(it.Node.Position);
    }

    public static bool IsPositionOnScreen(Vector3 position, float edgeBuffer) => ScreenUtility.IsPointOnScreen(position, edgeBuffer);

    public void ScrollToPosition(Vector3 target)
    {
        if (_scroller == null || _scrollerRect == null) return;
        Tween.KillAll(this);
        Tween.Value(this, () => _scroller.Position.Y, OnScrollUpdate, GetVerticalNormalizedPosition(target), _animationDuration).With(_easeType);
    }

    /// <summary>Normalized scroll position that centers the target, as far as there is room to scroll.</summary>
    public float GetVerticalNormalizedPosition(Vector3 target)
    {
        if (_scroller == null || _scroller.Content?.Rect is not { } content) return 0;
        float viewportHeight = HeightOf(_scrollerRect!), scrollableHeight = HeightOf(content) - viewportHeight;
        return scrollableHeight <= 0 ? 0 : Math.Clamp((target.Y - _scrollerWorldCorners[BottomLeftCornerIndex].Y - viewportHeight / 2) / scrollableHeight, 0, 1);
    }

    float HeightOf(AnchoredRect rect)
    {
        rect.Corners(_scrollerWorldCorners);
        return _scrollerWorldCorners[2].Y - _scrollerWorldCorners[BottomLeftCornerIndex].Y;
    }

    public void OnScrollUpdate(float ratio)
    {
        if (_scroller != null) _scroller.Position = _scroller.Position with { Y = ratio };
    }
}
