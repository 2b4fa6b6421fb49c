using Vorel.Cameras;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Vorel.UI.Components;

/// <summary>Lets the player drag one object inside the window of its own box collider. The content coasts after a fling,
/// never leaves the window's edges, and is clipped there by its shaders.</summary>
public class ScrollableView : Subject, ITouchable
{
    public const float KMaxSpeed = Drag.KMaxSpeed, KAutoMoveSpeedTrigger = Drag.KAutoMoveSpeedTrigger, KMouvementTrigger = Drag.KMouvementTrigger;

    // what observers hear: the phases of a touch
    static readonly object began = (int)Phase.Began, moved = (int)Phase.Moved, ended = (int)Phase.Ended;
    static readonly Property top = "_PositionTop", bottom = "_PositionBottom";

    const float GlideRate = 11;

    /// <summary>The content, with a collider that gives its size.</summary>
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
    Collider? content;
    Vector3 _lastPosition;
    Drag drag;
    float toGlide;

    protected override void OnFirstFrame()
    {
        TouchableComponent = new(this, swallowsTouches: false);
        var handler = TouchableComponent.GetTouchHandler();
        handler.HandleMultipleTouch = HandleMultiTouches;
        handler.ShouldCancelPreviousTouches = true;                 // the list cannot follow two hands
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

    // edges along the axis, in world units

    float Along(Vector3 place) => IsVertical ? place.Y : place.X;
    float Sign => IsVertical ? 1 : -1;                              // the first edge is the upper or the left one
    float HalfWindow => _boxCollider == null ? 0 : Along(_boxCollider.Bounds.Size) / 2;
    float WindowCenter => Along(Node.Position) + (_boxCollider == null ? 0 : Along(_boxCollider.Center));
    float ContentCenter => Along(ScrollingObject.Position) + Along(_scrollingObjectBoundCenter);

    public float GetScrollViewTopOrLeft() => WindowCenter + Sign * HalfWindow;
    public float GetScrollViewBottomOrRight() => WindowCenter - Sign * HalfWindow;
    public float GetScrollingObjectTopOrLeft() => ContentCenter + Sign * Along(_scrollingObjectHalfSize);
    public float GetScrollingObjectBottomOrRight() => ContentCenter - Sign * Along(_scrollingObjectHalfSize);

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
        content ??= ScrollingObject.Get<Collider>();
        var bounds = content == null ? default : content.Bounds;
        halfSize = bounds.Size / 2;
        center = content == null ? Vector3.Zero : bounds.Center - ScrollingObject.Position;
    }

    /// <summary>Cuts off what reaches beyond the edges of the screen; the rest stays where it was.</summary>
    public virtual void ClipBoxToScreen()
    {
        if (_boxCollider == null || CameraManager.Instance.GUICamera is not { } camera) return;
        var place = Node.Position - (ParentRoot == null ? Vector3.Zero : ParentRoot.Position) + _boxCollider.Center;
        float x = Overflow(place.X, _boxCollider.Size.X, camera.Size * camera.Aspect), y = Overflow(place.Y, _boxCollider.Size.Y, camera.Size);
        _boxCollider.Center -= new Vector3(x, y, 0) / 2;
        _boxCollider.Size -= new Vector3(Math.Abs(x), Math.Abs(y), 0);
    }

    static float Overflow(float center, float size, float limit) =>
        center - size / 2 < -limit ? center - size / 2 + limit : center + size / 2 > limit ? center + size / 2 - limit : 0;

    void ApplyClipping() => UpdateClipingShader(ScrollingObject, GetScrollViewTopOrLeft(), GetScrollViewBottomOrRight(),
        Shader.Find(IsVertical ? VerticalClipShader : HorizontalClipShader), Shader.Find(IsVertical ? VerticalTextClipShader : HoriontalTextClipShader));

    protected virtual void UpdateClipingShader(Node parent, float clipPosTopOrLeft, float clipPosBottomOrRight, Shader? clipShader, Shader? clipTextShader)
    {
        foreach (var renderer in parent.All<Renderer>(inactive: true))
        {
            var shader = renderer is WorldText && clipTextShader != null ? clipTextShader : clipShader;
            // plain labels have no material of their own until now
            if (renderer.SharedMaterial == null && shader != null) renderer.Material = new(shader);
            if (renderer.SharedMaterial == null) continue;
            var material = renderer.Material;
            if (shader != null && material.Shader != shader) material.Shader = shader;
            material.Set(top, clipPosTopOrLeft);
            material.Set(bottom, clipPosBottomOrRight);
        }
    }

    public void SnapTopOrLeft() => Snap(GetScrollViewTopOrLeft(), -Sign);
    public void SnapBottomOrRight() => Snap(GetScrollViewBottomOrRight(), Sign);

    void Snap(float edge, float inwards)
    {
        if (_boxCollider == null) return;
        float along = edge - Along(_scrollingObjectBoundCenter) + inwards * Along(_scrollingObjectHalfSize);
        var (view, depth) = (Node.Position, ScrollingObject.Position.Z);
        ScrollingObject.Position = IsVertical ? new(view.X, along, depth) : new(along, view.Y, depth);
        drag.Stop();
    }

    public void MoveWithDelta(float delta)
    {
        ScrollingObject.Position += IsVertical ? new Vector3(0, delta, 0) : new(delta, 0, 0);
        if (Sign * (GetScrollViewTopOrLeft() - GetScrollingObjectTopOrLeft()) > 0) SnapTopOrLeft();
        else if (Sign * (GetScrollingObjectBottomOrRight() - GetScrollViewBottomOrRight()) > 0) SnapBottomOrRight();
        NotifyObservers(moved);
    }

    public bool IsAtBeginning => Sign * (GetScrollingObjectTopOrLeft() - GetScrollViewTopOrLeft()) < 1;

    public bool IsGliding => toGlide != 0;

    /// <summary>Moves by and by, for those who cannot drag.</summary>
    public void Glide(float way) => toGlide += way;

    /// <summary>One of the finest displays. Drags need not know: they are counted in units of the interface.</summary>
    public static bool IsRunning4XResolution() => CoreServices.Get<IHardwareService>()?.GetDevice<IDisplay>(0) is { DensityScale: >= 3 };

    /// <summary>Ends what a finger has flung.</summary>
    public void Halt() => drag.Stop();

    public void OnWheel(float notches) => Glide(-Sign * notches * HalfWindow / 2);

    /// <summary>Brings this piece of the list into the window.</summary>
    public void Show(Node item, float size)
    {
        float at = Along(item.Position) + toGlide - WindowCenter, room = HalfWindow - size;
        Glide(Math.Clamp(at, -room, room) - at);
    }

    public bool Shows(Node item) => Shows(item.Position);
    public bool Shows(Vector3 place) => Math.Abs(Along(place) - WindowCenter) < HalfWindow;

    public virtual bool OnTouchBegan(TouchEvent evt)
    {
        toGlide = 0;
        drag.Begin(Drag.Place(evt));
        NotifyObservers(began);
        return _boxCollider != null && Along(_scrollingObjectHalfSize) > HalfWindow;
    }

    public virtual void OnTouchMoved(TouchEvent evt)
    {
        float way = drag.Move(Drag.Place(evt), IsVertical, out bool hasStarted);
        if (hasStarted)
        {
            foreach (var button in ButtonsToCancelOnMove)
                if (button != null && button.IsEnabled) button.CancelButton();
        }
        else if (drag.IsDragging) MoveWithDelta(way);
    }

    public virtual void OnTouchEnded(TouchEvent evt)
    {
        drag.End();
        NotifyObservers(ended);
    }

    protected override void OnFrame()
    {
        if (drag.IsAutoMoving)
        {
            float way = drag.Coast();
            if (drag.IsAutoMoving) MoveWithDelta(way);
        }
        if (toGlide != 0)
        {
            float way = MathF.Abs(toGlide) < 0.5f ? toGlide : toGlide * MathF.Min(1, GlideRate * Time.RealDelta);
            toGlide -= way;
            MoveWithDelta(way);
        }
        if (!Node.Position.Same(_lastPosition)) Refresh();

        Measure(out var halfSize, out var center);
        if (IsNear(halfSize, _scrollingObjectHalfSize) && IsNear(center, _scrollingObjectBoundCenter)) return;
        (_scrollingObjectHalfSize, _scrollingObjectBoundCenter) = (halfSize, center);
        Refresh();
        MoveWithDelta(0);
    }

    // rounding alone moves the measure by less, and is no change of size
    static bool IsNear(Vector3 a, Vector3 b) => Vector3.DistanceSquared(a, b) < 1e-4f;
}
