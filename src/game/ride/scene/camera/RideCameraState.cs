using Vorel.Patterns.States;
using Vorel.Types;

namespace Velmora;

/// <summary>A camera framing: look-at point, camera position and field of view. All values depend on speed and ease toward their targets.
/// The camera stands on the line from the look-at point through the rider, so its distance is negative.</summary>
public class RideCameraState : State
{
    protected const float MIN_POINT_DEPTH = 0.1f;

    [Stored] public string m_CameraStateId = "";
    // per second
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
    static float LerpBySpeed(float rest, float top) => Maths.Lerp(rest, top, SpeedRatio);
    static Vector3 LerpBySpeed(Vector3 rest, Vector3 top) => Vector3.Lerp(rest, top, Math.Clamp(SpeedRatio, 0, 1));

    public float LookAtDistance => LerpBySpeed(m_LookAtDistance, m_MaxSpeedLookAtDistance);
    public Vector3 LookAtOffset => LerpBySpeed(m_LookAtOffset, m_MaxSpeedLookAtOffset);
    public float CameraDistance => LerpBySpeed(m_CameraDistance, m_MaxSpeedCameraDistance);
    public Vector3 CameraOffset => LerpBySpeed(m_CameraOffset, m_MaxSpeedCameraOffset);
    public Vector3 GlobalOffset => LerpBySpeed(m_GlobalOffset, m_MaxSpeedGlobalOffset);
    public float Fov => SpeedRatio < 1 ? m_Fov.Lerp(SpeedRatio) : m_MaxSpeedFov;           // makes full speed noticeable

    public override string StateId { get => m_CameraStateId; set => m_CameraStateId = value; }
    protected RideCamera m_CameraContext => (RideCamera)CurrentContext;
    protected Node CameraNode => m_CameraContext.Node;                // the shake is applied to a child node
    protected Vector3 Anchor => m_CameraContext.Player.MovementAnchorPosition;
    protected static float GetLerpFactor(float weight) => Math.Clamp(weight * Time.Delta, 0, 1);

    /// <summary>Called when an obstacle on the road requests another framing.</summary>
    public virtual void CameraTrigger(string cameraState)
    {
        if (m_CameraContext.GetState(cameraState) == null)
        {
            Log.Error($"The ride camera has no state {cameraState}");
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
        float factor = GetLerpFactor(m_LookAtLerpWeight);
        m_CurrentLookAtDistance = Maths.Lerp(m_CurrentLookAtDistance, LookAtDistance, factor);
        m_CurrentLookAtOffset = Vector3.Lerp(m_CurrentLookAtOffset, LookAtOffset, factor);
    }

    protected virtual void UpdatePosition()
    {
        m_CurrentCameraDistance = Maths.Lerp(m_CurrentCameraDistance, CameraDistance, GetLerpFactor(m_CameraLerpWeight));
        m_CurrentCameraOffset = Vector3.Lerp(m_CurrentCameraOffset, CameraOffset, GetLerpFactor(m_DirectionLerpWeight));
        m_CurrentGlobalOffset = Vector3.Lerp(m_CurrentGlobalOffset, GlobalOffset, GetLerpFactor(m_GlobalOffsetLerpWeight));
    }

    protected virtual void UpdateFOV() =>
        m_CameraContext.m_Camera.FieldOfView = m_CurrentFov = Maths.Lerp(m_CurrentFov, Fov, GetLerpFactor(m_FovLerpWeight));

    protected virtual void UpdateDirection()
    {
        m_LookAtPosition = FrameUpdateVariables.GetPointOnPath(m_CurrentLookAtDistance, MIN_POINT_DEPTH) + m_CurrentLookAtOffset;
        SetDirections(Anchor);
    }

    protected void SetDirections(Vector3 riderPosition)
    {
        m_CameraDirectionCurrent = (CameraNode.Position - riderPosition - m_CurrentCameraOffset - m_CurrentGlobalOffset).Normalized();
        m_CameraDirectionTarget = (riderPosition - m_LookAtPosition).Normalized();
    }

    protected virtual void UpdateTransform() => FollowFromBehind(Anchor);

    protected void FollowFromBehind(Vector3 riderPosition)
    {
        Vector3 direction = Maths.Slerp(m_CameraDirectionCurrent, m_CameraDirectionTarget, GetLerpFactor(m_CameraLerpWeight));
        Vector3 position = riderPosition - m_CurrentCameraDistance * direction + m_CurrentCameraOffset;
        CameraNode.Forward = (riderPosition - position).Normalized();
        CameraNode.Position = position + m_CurrentGlobalOffset;        // shifts the view without turning it
    }

    /// <summary>Applies the values without easing, at the start of each biome.</summary>
    public void SetInitialValues()
    {
        (m_CurrentLookAtDistance, m_CurrentLookAtOffset) = (LookAtDistance, LookAtOffset);
        (m_CurrentCameraDistance, m_CurrentCameraOffset) = (CameraDistance, CameraOffset);
        (m_CurrentGlobalOffset, m_CurrentFov) = (GlobalOffset, Fov);
        m_LookAtPosition = Anchor + Vector3.UnitZ * m_CurrentLookAtDistance + m_CurrentLookAtOffset;     // the road does not exist yet
        m_CameraDirectionCurrent = m_CameraDirectionTarget = (Anchor - m_LookAtPosition).Normalized();
        Vector3 position = Anchor - m_CameraDistance * m_CameraDirectionTarget + m_CameraOffset;
        CameraNode.Forward = (Anchor - position).Normalized();
        CameraNode.Position = position + m_GlobalOffset;
    }

    public void CopyFrom(RideCameraState fromState)
    {
        (m_CurrentLookAtDistance, m_CurrentLookAtOffset) = (fromState.m_CurrentLookAtDistance, fromState.m_CurrentLookAtOffset);
        (m_CurrentCameraDistance, m_CurrentCameraOffset) = (fromState.m_CurrentCameraDistance, fromState.m_CurrentCameraOffset);
        (m_CurrentGlobalOffset, m_CurrentFov) = (fromState.m_CurrentGlobalOffset, fromState.m_CurrentFov);
    }
}
