using Vorel.Cameras;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>Lets the player drag a node within the bounds of its own box collider. The content coasts after a fling,
/// stops at its ends, and is clipped at the edges of the box by its shaders.</summary>
public class ScrollableView : Subject, ITouchable
{
    public const float KMaxSpeed = KineticDrag.KMaxSpeed, KAutoMoveSpeedTrigger = KineticDrag.KAutoMoveSpeedTrigger,
        KMouvementTrigger = KineticDrag.KMouvementTrigger;

    // passed to observers: the phases of a touch
    static readonly object touchBegan = (int)TouchPhase.Began, touchMoved = (int)TouchPhase.Moved, touchEnded = (int)TouchPhase.Ended;
    static readonly Property top = "_PositionTop", bottom = "_PositionBottom";

    const float SmoothScrollRate = 11;

    /// <summary>The content. Its collider determines its size.</summary>
    [Stored] public Node ScrollingObject = null!;
    [Stored] public List<UIButton> ButtonsToCancelOnMove = [];
    [Stored] public TouchPriority TouchPriority = TouchPriority.Interface6;
    [Stored] public bool IsVertical = true;
    [Stored] public bool IsClipBoxToScreen;
    [Stored] public Node? ParentRoot;
    [Stored] public bool HandleMultiTouches = true;
    [Stored] public string VerticalClipShader = "Vorel Works/Clip Height Alpha";
    [Stored] public string HorizontalClipShader = "Vorel Works/Clip Width Alpha";
    [Stored] public string VerticalTextClipShader = "Vorel Works/Clipped Height 3D Text Shader";
    [Stored] public string HoriontalTextClipShader = "Vorel Works/Clipped Width 3D Text Shader";

    protected TouchableComponent? TouchableComponent;
    protected BoxCollider? _boxCollider;
    protected Vector3 _scrollingObjectHalfSize, _scrollingObjectBoundCenter;
    Collider? contentCollider;
    Vector3 _lastPosition;
    KineticDrag drag;
    float remainingScroll;

    protected override void OnFirstFrame()
    {
        TouchableComponent = new(this, swallowsTouches: false);
        var handler = TouchableComponent.GetTouchHandler();
        handler.HandleMultipleTouch = HandleMultiTouches;
        handler.ShouldCancelPreviousTouches = true;                 // the list can follow only one finger
        TouchableComponent.RegisterTouchComponent(TouchPriority);
        _boxCollider = Node.Get<BoxCollider>();
        UpdateBoundingBox();
        SnapTopOrLeft();
        ApplyClipping();
        _lastPosition = Node.Position;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchableComponent?.UnregisterTouchComponent();
        TouchableComponent = null;
    }

    // edges along the scroll axis, in world units

    float MainAxis(Vector3 position) => IsVertical ? position.Y : position.X;
    float AxisSign => IsVertical ? 1 : -1;                          // the first edge is the upper or the left one
    float HalfViewLength => _boxCollider == null ? 0 : MainAxis(_boxCollider.Bounds.Size) / 2;
    float ViewCenter => MainAxis(Node.Position) + (_boxCollider == null ? 0 : MainAxis(_boxCollider.Center));
    float ContentCenter => MainAxis(ScrollingObject.Position) + MainAxis(_scrollingObjectBoundCenter);

    public float GetScrollViewTopOrLeft() => ViewCenter + AxisSign * HalfViewLength;
    public float GetScrollViewBottomOrRight() => ViewCenter - AxisSign * HalfViewLength;
    public float GetScrollingObjectTopOrLeft() => ContentCenter + AxisSign * MainAxis(_scrollingObjectHalfSize);
    public float GetScrollingObjectBottomOrRight() => ContentCenter - AxisSign * MainAxis(_scrollingObjectHalfSize);

    public virtual void Refresh()
    {
        if (_boxCollider == null) return;
        UpdateBoundingBox();
        ApplyClipping();
        _lastPosition = Node.Position;
    }

    public virtual void UpdateBoundingBox()
    {
        if (IsClipBoxToScreen) ClipBoxToScreen();
        Measure(out _scrollingObjectHalfSize, out _scrollingObjectBoundCenter);
    }

    void Measure(out Vector3 halfSize, out Vector3 center)
    {
        contentCollider ??= ScrollingObject.Get<Collider>();
        var bounds = contentCollider == null ? default : contentCollider.Bounds;
        halfSize = bounds.Size / 2;
        center = contentCollider == null ? Vector3.Zero : bounds.Center - ScrollingObject.Position;
    }

    /// <summary>Cuts off what extends beyond the edges of the screen. The rest stays in place.</summary>
    public virtual void ClipBoxToScreen()
    {
        if (_boxCollider == null || CameraManager.Instance.GUICamera is not { } camera) return;
        var position = Node.Position - (ParentRoot == null ? Vector3.Zero : ParentRoot.Position) + _boxCollider.Center;
        float x = Overflow(position.X, _boxCollider.Size.X, camera.Size * camera.Aspect), y = Overflow(position.Y, _boxCollider.Size.Y, camera.Size);
        _boxCollider.Center -= new Vector3(x, y, 0) / 2;
        _boxCollider.Size -= new Vector3(Math.Abs(x), Math.Abs(y), 0);
    }

    static float Overflow(float center, float size, float limit) =>
        center - size / 2 < -limit ? center - size / 2 + limit : center + size / 2 > limit ? center + size / 2 - limit : 0;

    void ApplyClipping() => UpdateClipingShader(ScrollingObject, GetScrollViewTopOrLeft(), GetScrollViewBottomOrRight(),
        Shader.Find(IsVertical ? VerticalClipShader : HorizontalClipShader), Shader.Find(IsVertical ? VerticalTextClipShader : HoriontalTextClipShader));

    protected virtual void UpdateClipingShader(Node parent, float clipPosTopOrLeft, float clipPosBottomOrRight, Shader? clipShader, Shader? clipTextShader)
    {
        foreach (var renderer in parent.FindAll<Renderer>(includeInactive: true))
        {
            var shader = renderer is WorldText && clipTextShader != null ? clipTextShader : clipShader;
            // plain labels have had no material of their own so far
            if (renderer.SharedMaterial == null && shader != null) renderer.Material = new(shader);
            if (renderer.SharedMaterial == null) continue;
            var material = renderer.Material;
            if (shader != null && material.Shader != shader) material.Shader = shader;
            material.Set(top, clipPosTopOrLeft);
            material.Set(bottom, clipPosBottomOrRight);
        }
    }

    public void SnapTopOrLeft() => Snap(GetScrollViewTopOrLeft(), -AxisSign);
    public void SnapBottomOrRight() => Snap(GetScrollViewBottomOrRight(), AxisSign);

    void Snap(float edge, float inwards)
    {
        if (_boxCollider == null) return;
        float coordinate = edge - MainAxis(_scrollingObjectBoundCenter) + inwards * MainAxis(_scrollingObjectHalfSize);
        var (view, depth) = (Node.Position, ScrollingObject.Position.Z);
        ScrollingObject.Position = IsVertical ? new(view.X, coordinate, depth) : new(coordinate, view.Y, depth);
        drag.Stop();
    }

    public void MoveWithDelta(float delta)
    {
        ScrollingObject.Position += IsVertical ? new Vector3(0, delta, 0) : new(delta, 0, 0);
        if (AxisSign * (GetScrollViewTopOrLeft() - GetScrollingObjectTopOrLeft()) > 0) SnapTopOrLeft();
        else if (AxisSign * (GetScrollingObjectBottomOrRight() - GetScrollViewBottomOrRight()) > 0) SnapBottomOrRight();
        NotifyObservers(touchMoved);
    }

    public bool IsAtBeginning => AxisSign * (GetScrollingObjectTopOrLeft() - GetScrollViewTopOrLeft()) < 1;

    public bool IsSmoothScrolling => remainingScroll != 0;

    /// <summary>Scrolls smoothly, for players who cannot drag.</summary>
    public void SmoothScrollBy(float distance) => remainingScroll += distance;

    /// <summary>True on displays of the highest density. Drags do not depend on it, because they are measured in UI units.</summary>
    public static bool IsRunning4XResolution() => CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { DensityScale: >= 3 };

    public void StopInertia() => drag.Stop();

    public void OnWheel(float notches) => SmoothScrollBy(-AxisSign * notches * HalfViewLength / 2);

    /// <summary>Scrolls this item into view.</summary>
    public void ScrollIntoView(Node item, float size)
    {
        float offset = MainAxis(item.Position) + remainingScroll - ViewCenter, maxOffset = HalfViewLength - size;
        SmoothScrollBy(Math.Clamp(offset, -maxOffset, maxOffset) - offset);
    }

    public bool IsInView(Node item) => IsInView(item.Position);
    public bool IsInView(Vector3 position) => Math.Abs(MainAxis(position) - ViewCenter) < HalfViewLength;

    public virtual bool OnTouchBegan(TouchEvent evt)
    {
        remainingScroll = 0;
        drag.Begin(KineticDrag.GetPosition(evt));
        NotifyObservers(touchBegan);
        return _boxCollider != null && MainAxis(_scrollingObjectHalfSize) > HalfViewLength;
    }

    public virtual void OnTouchMoved(TouchEvent evt)
    {
        float distance = drag.Move(KineticDrag.GetPosition(evt), IsVertical, out bool hasStarted);
        if (hasStarted)
        {
            foreach (var button in ButtonsToCancelOnMove)
                if (button != null && button.IsEnabled) button.CancelButton();
        }
        else if (drag.IsDragging) MoveWithDelta(distance);
    }

    public virtual void OnTouchEnded(TouchEvent evt)
    {
        drag.End();
        NotifyObservers(touchEnded);
    }

    protected override void OnFrame()
    {
        if (drag.IsAutoMoving)
        {
            float distance = drag.UpdateInertia();
            if (drag.IsAutoMoving) MoveWithDelta(distance);
        }
        if (remainingScroll != 0)
        {
            float distance = MathF.Abs(remainingScroll) < 0.5f ? remainingScroll : remainingScroll * MathF.Min(1, SmoothScrollRate * Time.RealDelta);
            remainingScroll -= distance;
            MoveWithDelta(distance);
        }
        if (!Node.Position.AlmostEquals(_lastPosition)) Refresh();

        Measure(out var halfSize, out var center);
        if (AlmostEquals(halfSize, _scrollingObjectHalfSize) && AlmostEquals(center, _scrollingObjectBoundCenter)) return;
        (_scrollingObjectHalfSize, _scrollingObjectBoundCenter) = (halfSize, center);
        Refresh();
        MoveWithDelta(0);
    }

    // rounding errors stay below this and are no change of size
    static bool AlmostEquals(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-4f;
}
