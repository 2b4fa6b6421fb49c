using System.Collections;
using Vorel.Curves;
using Timer = Vorel.Utilities.Timer;

namespace Velmora;

/// <summary>The transition between main menu and treetop: through the clouds into the sky, which rushes by, and out on the other side.</summary>
public class TransitionController : BaseTransitionController
{
    public enum eTransitionState { START, MOVE_OVERLAY_IN, MOVE_TO_CENTER, SCROLLING, MOVE_TO_TARGET, MOVE_OVERLAY_OUT, END }

    public const string FAIRY_GUIDE_CONTEXT = "Prefabs/FairyGuide/FairyGuideContext";
    public const float MIN_SCROLL_TIME = 0, OVERLAY_TRANSITION_MODIFIER = 3;
    public static readonly Vector3 FAIRY_GUIDE_SCALE = new(175);
    const float StartDelay = 0.15f;                                                          // seconds in which the screenshot stands still

    [Stored] public ParallaxScrollController m_ScrollController = null!;
    [Stored] public Node m_TransitionTarget = null!;
    [Stored] public Node m_UpwardOverlay = null!, m_UpwardOverlayInTarget = null!, m_UpwardOverlayOutTarget = null!;
    [Stored] public Node m_DownwardOverlay = null!, m_DownwardOverlayInTarget = null!, m_DownwardOverlayOutTarget = null!;
    [Stored] public Node m_FairyAnchor = null!;
    readonly Timer m_ScrollTimer = new(MIN_SCROLL_TIME);
    eTransitionState m_State;
    Node? m_TargetOverlay, m_StartOverlayTransform, m_TargetOverlayTransform;
    float m_LastCameraHeight, m_LastObjectHeight, m_CurrentVerticalScrollSpeed = 1;
    FairyGuideContext? m_FairyGuideContext;

    public eTransitionState State => m_State;
    bool IsUp => m_Direction == eTransitionDirection.UP;
    float CurrentHeight => m_Cameras[0].Camera.Node.Position.Y / m_Cameras[0].Scale - m_Cameras[0].Offset.Y;

    protected override void OnCreated()
    {
        if (Resources.Load<Node>(FAIRY_GUIDE_CONTEXT) is not { } template) return;
        m_FairyGuideContext = Copy(template, m_FairyAnchor).Get<FairyGuideContext>();
        if (m_FairyGuideContext == null) return;
        var fairy = m_FairyGuideContext.Node;
        fairy.SetLayer(Layers.IndexOf("UI"), includeChildren: true);
        (fairy.LocalPosition, fairy.LocalScale) = (default, Vector3.One);
        m_FairyGuideContext.ResizeFairyGuide(FAIRY_GUIDE_SCALE);
        if (m_FairyGuideContext.FairyGuide is { } body) body.ParticlesActive = false;
    }

    public override void Initialize(eTransitionDirection direction, Action? onMoveToTarget, Action? onDone)
    {
        base.Initialize(direction, onMoveToTarget, onDone);
        SetupTransitionObject();
        if (m_FairyGuideContext?.FairyGuide is { } body) body.Node.Active = false;
    }

    // The next screen stays in place; the transition is positioned to end there.
    void SetupTransitionObject()
    {
        Node.Position = new(0, m_TransitionTarget.Position.Y - m_TargetTransform!.Position.Y, 0);
        m_UpwardScreenshotRenderer?.Enabled = !IsUp;
        m_DownwardScreenshotRenderer?.Enabled = IsUp;
        Place(m_UpwardOverlay, IsUp ? m_UpwardOverlayInTarget : m_UpwardOverlayOutTarget);
        Place(m_DownwardOverlay, IsUp ? m_DownwardOverlayOutTarget : m_DownwardOverlayInTarget);

        static void Place(Node overlay, Node target) => overlay.Position = target.Position with { Z = overlay.Position.Z };
    }

    public override void StartTransition()
    {
        var start = m_StartTransform!.Position;
        foreach (var it in m_Cameras)
            if (it.Camera.Exists) it.Camera.Node.Position = new(it.Offset.X + it.Scale * start.X, it.Offset.Y + it.Scale * start.Y, it.Camera.Node.Position.Z);
        Run(StartTransitionAfterDelay(StartDelay));
    }

    IEnumerator StartTransitionAfterDelay(float delay)
    {
        yield return Wait.Seconds(delay);
        MoveOverlayIn();
    }

    protected override void OnFrame()
    {
        if (!SceneIsLoaded) return;
        switch (m_State)
        {
            case eTransitionState.MOVE_OVERLAY_IN or eTransitionState.MOVE_OVERLAY_OUT:
                UpdateObjectMovement();
                CheckObjectHasReachedTarget();
                break;
            case eTransitionState.MOVE_TO_CENTER or eTransitionState.MOVE_TO_TARGET:
                UpdateCameraMovement();
                CheckCameraHasReachedTarget();
                break;
            case eTransitionState.SCROLLING:
                UpdateScroller();
                break;
        }
    }

    void MoveOverlayIn() => MoveOverlay(!IsUp, isIn: true, eTransitionState.MOVE_OVERLAY_IN, InterpolateValue.EaseType.CircIn);
    void MoveOverlayOut() => MoveOverlay(IsUp, isIn: false, eTransitionState.MOVE_OVERLAY_OUT, InterpolateValue.EaseType.QuadInOut);

    void MoveOverlay(bool isUpper, bool isIn, eTransitionState state, InterpolateValue.EaseType ease)
    {
        var (overlay, covering, cleared) = isUpper ? (m_UpwardOverlay, m_UpwardOverlayInTarget, m_UpwardOverlayOutTarget)
            : (m_DownwardOverlay, m_DownwardOverlayInTarget, m_DownwardOverlayOutTarget);
        (m_TargetOverlay, m_StartOverlayTransform, m_TargetOverlayTransform) = isIn ? (overlay, cleared, covering) : (overlay, covering, cleared);
        (m_LastObjectHeight, m_State) = (overlay.Position.Y, state);
        float from = m_StartOverlayTransform.Position.Y, to = m_TargetOverlayTransform.Position.Y;
        m_Interpolation.StartDurationInterpolation(from, to, MathF.Abs(to - from) / m_VerticalScrollSpeed * OVERLAY_TRANSITION_MODIFIER, ease);
    }

    // Follows the curve, but never faster than the top speed. After the curve has ended, it closes in at top speed.
    float Advance(float last, float target)
    {
        float value = m_Interpolation.GetValue();
        m_CurrentVerticalScrollSpeed = value == target ? value - last >= 0 ? m_VerticalScrollSpeed : -m_VerticalScrollSpeed
            : Time.Delta > 0 ? Math.Clamp((value - last) / Time.Delta, -m_VerticalScrollSpeed, m_VerticalScrollSpeed) : 0;
        return last + m_CurrentVerticalScrollSpeed * Time.Delta;
    }

    void UpdateObjectMovement()
    {
        m_LastObjectHeight = Advance(m_LastObjectHeight, m_TargetOverlayTransform!.Position.Y);
        SetOverlayHeight(m_LastObjectHeight);
    }

    void SetOverlayHeight(float height) => m_TargetOverlay!.Position = m_TargetOverlay.Position with { Y = height };

    void CheckObjectHasReachedTarget()
    {
        float target = m_TargetOverlayTransform!.Position.Y, height = m_TargetOverlay!.Position.Y;
        if (IsUp ? height > target : height < target) return;
        SetOverlayHeight(target);
        if (m_State == eTransitionState.MOVE_OVERLAY_OUT) EndTransition();
        else MoveToCenter(target - height);
    }

    void MoveToCenter(float extraOffset)
    {
        StartMove(extraOffset, m_TransitionTarget, eTransitionState.MOVE_TO_CENTER);
        StartFairyGuide();
    }

    void MoveToTarget(float extraOffset)
    {
        StartMove(extraOffset, m_TargetTransform!, eTransitionState.MOVE_TO_TARGET);
        NotifyMoveToTarget();
    }

    void StartMove(float extraOffset, Node target, eTransitionState state)
    {
        if (m_Cameras.Count == 0) return;
        foreach (var it in m_Cameras)
            if (it.Camera.Exists && extraOffset != 0) it.Camera.Node.Position += new Vector3(0, it.Scale * extraOffset, 0);
        (m_LastCameraHeight, m_State) = (CurrentHeight, state);
        float time = MathF.Abs(target.Position.Y - m_LastCameraHeight) / m_VerticalScrollSpeed;
        bool isLast = state == eTransitionState.MOVE_TO_TARGET;                            // slows down gently, which takes twice as long
        m_Interpolation.StartDurationInterpolation(m_LastCameraHeight, target.Position.Y, isLast ? time * 2 : time,
            isLast ? InterpolateValue.EaseType.QuadOut : InterpolateValue.EaseType.Linear);
    }

    // The fairy is in place at once, upright, and watches while the sky rushes by.
    void StartFairyGuide()
    {
        if (m_FairyGuideContext is not { FairyGuide: { } body } guide) return;
        body.Node.Active = true;
        guide.FlightSpeed = (m_UpwardTarget!.Position.Y - m_DownwardTarget!.Position.Y) / MIN_SCROLL_TIME;
        var from = IsUp ? m_UpwardTarget : m_DownwardTarget;
        body.Node.Position = from.Position;
        guide.SetLookAt(from);
        guide.MoveToPosition(m_FairyAnchor.Position with { Y = m_TransitionTarget.Position.Y }, eFairyGuideStateId.FLYING_LOOK_AT_STATE, null, Space.World);
    }

    void UpdateCameraMovement()
    {
        m_LastCameraHeight = Advance(m_LastCameraHeight, TargetHeight);
        SetCameraHeight(m_LastCameraHeight);
    }

    float TargetHeight => (m_State == eTransitionState.MOVE_TO_CENTER ? m_TransitionTarget : m_TargetTransform!).Position.Y;

    void CheckCameraHasReachedTarget()
    {
        if (m_Cameras.Count == 0) return;
        float height = CurrentHeight, target = TargetHeight;
        if (IsUp ? height < target : height > target) return;
        SetCameraHeight(target);
        if (m_State == eTransitionState.MOVE_TO_TARGET) MoveOverlayOut();
        else BeginScroller(0, (target - height) / m_ScrollController.ScrollHeight);
    }

    // The sky continues at the speed of the cameras.
    void BeginScroller(float initialHorizontalOffset, float initialVerticalOffset)
    {
        m_State = eTransitionState.SCROLLING;
        m_ScrollTimer.Start();
        float cycles = MathF.Abs(m_CurrentVerticalScrollSpeed) / m_ScrollController.ScrollHeight;
        m_ScrollController.StartScrolling(m_HorizontalScrollSpeed / m_ScrollController.ScrollWidth,
            IsUp ? cycles : -cycles, initialHorizontalOffset, initialVerticalOffset);
    }

    void UpdateScroller()
    {
        m_ScrollTimer.Update();
        if (m_ScrollTimer.IsDone && !m_ScrollController.StopOnNextCycle) StopScroller(true, () => MoveToTarget(0));
    }

    void StopScroller(bool stopOnNextCycle, Action onDone)
    {
        m_ScrollTimer.Stop();
        m_ScrollController.StopScrolling(stopOnNextCycle, onDone);
    }

    void EndTransition()
    {
        m_State = eTransitionState.END;
        NotifyComplete();
    }
}
