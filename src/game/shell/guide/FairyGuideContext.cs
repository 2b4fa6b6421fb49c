using VelMora.Extensions;
using Vorel.Cameras;
using Vorel.Curves;
using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

public sealed class eFairyGuideStateId : TypeSafeEnum
{
    public static readonly eFairyGuideStateId
        FOLLOW_PATH_STATE = new(), TAP_ME_STATE = new(), IDLE_STATE = new(), GIGGLING_STATE = new(),
        LOOK_AT_STATE = new(), FLYING_LOOK_AT_STATE = new(), WHEEL_STATE = new(), BRUSH_STATE = new();

    static eFairyGuideStateId() { }

    public static implicit operator eFairyGuideStateId(string value) => CastedImplicitOperator<eFairyGuideStateId>(value);
}

/// <summary>Moves the fairy from place to place: she flies along arcs, then floats, points, giggles or shows a gesture.
/// To interrupt a flight, call CancelMovement and ClearCallbacks first, or the flight would carry her on.</summary>
public class FairyGuideContext : Context
{
    public enum ePointDirection { RIGHT, LEFT }

    public const float DEFAULT_FLIGHT_SPEED = 4, DEFAULT_ROTATION_SPEED = 5;

    [Stored] public string m_FairyGuidePath = "Prefabs/FairyGuide/FairyGuide";
    [Stored] public Space m_PathSpace = Space.World;
    [Stored] public float m_FlightSpeed = DEFAULT_FLIGHT_SPEED;                             // units per second
    [Stored] public Node? m_LookAtTransform, m_OrientationTransform;
    [Stored] public ePointDirection m_PointDirection;
    [Stored] public bool m_IsHandlingPauseManager = true;
    FairyGuide? m_FairyGuide;
    BezierPath m_Path = null!;

    public FairyGuide? FairyGuide => m_FairyGuide;
    public BezierPath Path => m_Path;
    public Node? LookAtTransform => m_LookAtTransform;
    public Node? OrientationTransform => m_OrientationTransform;
    public Space PathSpace { get => m_PathSpace; set => m_PathSpace = value; }
    public float FlightSpeed { get => m_FlightSpeed; set => m_FlightSpeed = value; }
    public ePointDirection PointDirection { get => m_PointDirection; set => m_PointDirection = value; }
    public bool IsHandlingPauseManager { get => m_IsHandlingPauseManager; set => m_IsHandlingPauseManager = value; }

    protected override void OnCreated()
    {
        base.OnCreated();
        if (Resources.Load<Node>(m_FairyGuidePath) is { } template)
        {
            var model = Copy(template, Node);
            m_FairyGuide = model.Get<FairyGuide>();
            model.Position = Vector3.Zero;
            FadeExtensions.SetRendererAlpha(model.FindAll<Renderer>(includeInactive: true), 1, false);
        }
        m_Path = Node.Add<BezierPath>();
    }

    protected override void OnFrame()
    {
        if ((m_IsHandlingPauseManager && Time.IsPaused) || CurrentState == null) return;
        if (CurrentState.IsDone) SetCurrentState(CurrentState.GetNextStateId());
        CurrentState?.UpdateState();
    }

    /// <summary>Runs the previous state's callback last, as it may send her on at once.</summary>
    public override void SetCurrentState(string stateId)
    {
        var onDone = CurrentState?.OnStateDone;
        ClearCallbacks();
        base.SetCurrentState(stateId);
        onDone?.Invoke();
    }

    public virtual void MoveToPosition(Vector3 targetPosition, float apex, eFairyGuideStateId? nextState, Action? onDone, Space pathSpace)
    {
        if (FairyGuide is not { } fairy) return;
        m_PathSpace = pathSpace;
        GenericFunctions.GenerateFourPointBezier(m_Path, [fairy.Node.Position, targetPosition], apex, Space.World);
        SetFollowPathState(nextState, onDone);
    }

    public virtual void MoveToPosition(Vector3 targetPosition, eFairyGuideStateId? nextState, Action? onDone, Space pathSpace) =>
        MoveToPosition(targetPosition, 0, nextState, onDone, pathSpace);

    public virtual void FollowPath(BezierPath path, eFairyGuideStateId? nextState, Action? onDone)
    {
        m_Path.Points = [.. path.Points];
        m_Path.UpdateLength();
        SetFollowPathState(nextState, onDone);
    }

    public void IdleAt(Vector3 targetPosition, bool snapToPosition)
    {
        if (!snapToPosition) MoveToPosition(targetPosition, eFairyGuideStateId.IDLE_STATE, null, Space.World);
        else
        {
            Snap(targetPosition);
            SetIdleState();
        }
    }

    public void GiggleAt(Vector3 targetPosition, bool snapToPosition)
    {
        if (!snapToPosition) MoveToPosition(targetPosition, eFairyGuideStateId.GIGGLING_STATE, null, Space.World);
        else
        {
            Snap(targetPosition);
            SetGigglingState(eFairyGuideStateId.IDLE_STATE, null);
        }
    }

    /// <summary>If snapToPosition is set, the callback runs when she stops pointing, otherwise when she arrives.</summary>
    public void TapMeAt(Vector3 targetPosition, bool snapToPosition, ePointDirection pointDirection, Action? onDone)
    {
        if (snapToPosition)
        {
            Snap(targetPosition);
            SetTapMeState(pointDirection, onDone);
            return;
        }
        m_PointDirection = pointDirection;
        MoveToPosition(targetPosition, eFairyGuideStateId.TAP_ME_STATE, onDone, Space.World);
    }

    void Snap(Vector3 position)
    {
        if (FairyGuide is { } fairy) fairy.Node.Position = position;
    }

    public void SetIdleState() => SetCurrentState(eFairyGuideStateId.IDLE_STATE);
    public void SetScrollWheelState() => SetCurrentState(eFairyGuideStateId.WHEEL_STATE);
    public void ScrollWheelAt() => SetScrollWheelState();
    public void SetBrushState() => SetCurrentState(eFairyGuideStateId.BRUSH_STATE);
    public void SetLookAtState(bool fly) => SetCurrentState(fly ? eFairyGuideStateId.FLYING_LOOK_AT_STATE : eFairyGuideStateId.LOOK_AT_STATE);
    public void SetGigglingState(eFairyGuideStateId? nextState, Action? onDone) => Enter(eFairyGuideStateId.GIGGLING_STATE, nextState, onDone);
    public void SetFollowPathState(eFairyGuideStateId? nextState, Action? onDone) => Enter(eFairyGuideStateId.FOLLOW_PATH_STATE, nextState, onDone);

    public void SetTapMeState(ePointDirection pointDirection, Action? onDone)
    {
        ClearCallbacks();
        m_PointDirection = pointDirection;
        SetCurrentState(eFairyGuideStateId.TAP_ME_STATE);
        CurrentState?.OnStateDone = onDone;
    }

    void Enter(eFairyGuideStateId state, eFairyGuideStateId? nextState, Action? onDone)
    {
        ClearCallbacks();
        SetCurrentState(state);
        if (CurrentState == null) return;
        CurrentState.NextStateID = nextState?.Value;
        CurrentState.OnStateDone = onDone;
    }

    public void SetLookAt(Node lookAt) => m_LookAtTransform = lookAt;
    public void RemoveLookAt() => m_LookAtTransform = null;
    public void SetOrientationTransform(Node orientation) => m_OrientationTransform = orientation;

    public void ClearOrientation(bool immediate)
    {
        m_OrientationTransform = null;
        if (immediate && FairyGuide is { } fairy) fairy.Node.Up = Vector3.UnitY;
    }

    /// <summary>Turns her one step toward her target, or toward the main camera if none is set. Her face is at -z, so "forward" points away from it.</summary>
    public void LookAt()
    {
        if (FairyGuide is not { Node: var model }) return;
        var target = m_LookAtTransform ?? (CameraManager.Instance.MainCamera?.Node);
        if (target != null) TurnTowards(model, model.Position - target.Position, DEFAULT_ROTATION_SPEED);
        if (m_OrientationTransform != null) model.Up = (m_OrientationTransform.Position - model.Position).Normalized();
    }

    internal static void TurnTowards(Node model, Vector3 forward, float speed)
    {
        if (forward.Normalized() is var direction && direction.LengthSquared() > 0)
            model.Rotation = Maths.Nlerp(model.Rotation, Maths.LookTo(direction), Time.Delta * speed);
    }

    public void ResizeFairyGuide(Vector3 scale) => FairyGuide?.Resize(scale);
    public void EnableFairyBody(bool enable) => FairyGuide?.EnableBody(enable);

    public void CancelMovement()
    {
        if (FairyGuide is { } fairy) Tween.KillAll(fairy.Node);
    }

    public void ClearCallbacks() => CurrentState?.OnStateDone = null;
}
