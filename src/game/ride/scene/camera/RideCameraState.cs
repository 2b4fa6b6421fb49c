using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

/// <summary>A way to look at the rider: where to, from where, how wide. All of it changes with speed and eases toward its target.
/// The camera stands on the line from the point that it looks at through the rider, so its distance is negative.</summary>
public class RideCameraState : State
{
    protected const float MIN_POINT_DEPTH = 0.1f;

    [Stored] public string m_CameraStateId = "";
    // a second
    [Stored] public float m_DirectionLerpWeight = 2, m_LookAtLerpWeight = 2, m_CameraLerpWeight = 2, m_GlobalOffsetLerpWeight = 2, m_FovLerpWeight = 2;
    [Stored] public float m_LookAtDistance, m_MaxSpeedLookAtDistance, m_CameraDistance, m_MaxSpeedCameraDistance;
    [Stored] public Vector3 m_LookAtOffset, m_MaxSpeedLookAtOffset, m_CameraOffset, m_MaxSpeedCameraOffset, m_GlobalOffset, m_MaxSpeedGlobalOffset;
    [Stored] public MinMaxFloat m_Fov;
    [Stored] public float m_MaxSpeedFov;
    [Stored] public Color m_GizmoColours = new(1, 1, 1);

    protected Vector3 m_LookAtPosition, m_CameraDirectionCurrent, m_CameraDirectionTarget;
    protected float m_CurrentLookAtDistance, m_CurrentCameraDistance, m_CurrentFov;
    protected Vector3 m_CurrentLookAtOffset, m_CurrentCameraOffset, m_CurrentGlobalOffset;

    static float SpeedRatio => FrameUpdateVariables.MaxSpeed > 0 ? FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed : 0;
    static float BySpeed(float rest, float top) => Maths.Lerp(rest, top, SpeedRatio);
    static Vector3 BySpeed(Vector3 rest, Vector3 top) => Vector3.Lerp(rest, top, Math.Clamp(SpeedRatio, 0, 1));

    public float LookAtDistance => BySpeed(m_LookAtDistance, m_MaxSpeedLookAtDistance);
    public Vector3 LookAtOffset => BySpeed(m_LookAtOffset, m_MaxSpeedLookAtOffset);
    public float CameraDistance => BySpeed(m_CameraDistance, m_MaxSpeedCameraDistance);
    public Vector3 CameraOffset => BySpeed(m_CameraOffset, m_MaxSpeedCameraOffset);
    public Vector3 GlobalOffset => BySpeed(m_GlobalOffset, m_MaxSpeedGlobalOffset);
    public float Fov => SpeedRatio < 1 ? m_Fov.Lerp(SpeedRatio) : m_MaxSpeedFov;           // full speed is seen

    public override string StateId { get => m_CameraStateId; set => m_CameraStateId = value; }
    protected RideCamera m_CameraContext => (RideCamera)CurrentContext;
    protected Node Eye => m_CameraContext.Node;                       // the picture itself trembles below it
    protected Vector3 Anchor => m_CameraContext.Player.MovementAnchorPosition;
    protected static float Part(float weight) => Math.Clamp(weight * Time.Delta, 0, 1);

    /// <summary>An obstacle on the road asks for another framing.</summary>
    public virtual void CameraTrigger(string cameraState)
    {
        if (m_CameraContext.GetState(cameraState) == null)
        {
            Log.Error($"The ride camera does not know the framing {cameraState}");
            return;
        }
        NextStateID = cameraState;
        IsDone = true;
    }

    public virtual void UpdateCamera()
    {
        UpdateLookAt();
        UpdatePosition();
        UpdateFOV();
        UpdateDirection();
        UpdateTransform();
    }

    protected virtual void UpdateLookAt()
    {
        float part = Part(m_LookAtLerpWeight);
        m_CurrentLookAtDistance = Maths.Lerp(m_CurrentLookAtDistance, LookAtDistance, part);
        m_CurrentLookAtOffset = Vector3.Lerp(m_CurrentLookAtOffset, LookAtOffset, part);
    }

    protected virtual void UpdatePosition()
    {
        m_CurrentCameraDistance = Maths.Lerp(m_CurrentCameraDistance, CameraDistance, Part(m_CameraLerpWeight));
        m_CurrentCameraOffset = Vector3.Lerp(m_CurrentCameraOffset, CameraOffset, Part(m_DirectionLerpWeight));
        m_CurrentGlobalOffset = Vector3.Lerp(m_CurrentGlobalOffset, GlobalOffset, Part(m_GlobalOffsetLerpWeight));
    }

    protected virtual void UpdateFOV() =>
        m_CameraContext.m_Camera.FieldOfView = m_CurrentFov = Maths.Lerp(m_CurrentFov, Fov, Part(m_FovLerpWeight));

    protected virtual void UpdateDirection()
    {
        m_LookAtPosition = FrameUpdateVariables.GetPointOnPath(m_CurrentLookAtDistance, MIN_POINT_DEPTH) + m_CurrentLookAtOffset;
        SetDirections(Anchor);
    }

    protected void SetDirections(Vector3 rider)
    {
        m_CameraDirectionCurrent = (Eye.Position - rider - m_CurrentCameraOffset - m_CurrentGlobalOffset).Unit();
        m_CameraDirectionTarget = (rider - m_LookAtPosition).Unit();
    }

    protected virtual void UpdateTransform() => PlaceBehind(Anchor);

    protected void PlaceBehind(Vector3 rider)
    {
        Vector3 direction = Maths.Slerp(m_CameraDirectionCurrent, m_CameraDirectionTarget, Part(m_CameraLerpWeight));
        Vector3 place = rider - m_CurrentCameraDistance * direction + m_CurrentCameraOffset;
        Eye.Forward = (rider - place).Unit();
        Eye.Position = place + m_CurrentGlobalOffset;                  // shifts the view without turning it
    }

    /// <summary>No easing: the ride has just begun.</summary>
    public void SetInitialValues()
    {
        (m_CurrentLookAtDistance, m_CurrentLookAtOffset) = (LookAtDistance, LookAtOffset);
        (m_CurrentCameraDistance, m_CurrentCameraOffset) = (CameraDistance, CameraOffset);
        (m_CurrentGlobalOffset, m_CurrentFov) = (GlobalOffset, Fov);
        m_LookAtPosition = Anchor + Vector3.UnitZ * m_CurrentLookAtDistance + m_CurrentLookAtOffset;     // the road itself is laid afterwards
        m_CameraDirectionCurrent = m_CameraDirectionTarget = (Anchor - m_LookAtPosition).Unit();
        Vector3 place = Anchor - m_CameraDistance * m_CameraDirectionTarget + m_CameraOffset;
        Eye.Forward = (Anchor - place).Unit();
        Eye.Position = place + m_GlobalOffset;
    }

    public void CopyFrom(RideCameraState fromState)
    {
        (m_CurrentLookAtDistance, m_CurrentLookAtOffset) = (fromState.m_CurrentLookAtDistance, fromState.m_CurrentLookAtOffset);
        (m_CurrentCameraDistance, m_CurrentCameraOffset) = (fromState.m_CurrentCameraDistance, fromState.m_CurrentCameraOffset);
        (m_CurrentGlobalOffset, m_CurrentFov) = (fromState.m_CurrentGlobalOffset, fromState.m_CurrentFov);
    }
}
