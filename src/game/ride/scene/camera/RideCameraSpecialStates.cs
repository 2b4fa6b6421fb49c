namespace Velmora;

/// <summary>Moves in or out during the speed burst.</summary>
public sealed class RideCameraSpeedBurstState : RideCameraState
{
    [Stored] public SpeedBurstContext m_SpeedBurst = null!;

    public override void CameraTrigger(string cameraState)
    {
        base.CameraTrigger(cameraState);
        m_SpeedBurst.StopSequence();
    }
}

/// <summary>After a fall into a gap, the camera continues alone and slows to a stop.</summary>
public sealed class RideCameraSlowdownState : RideCameraState
{
    [Stored] public float m_SlowdownSpeed = 30;

    float m_AdjustedSlowdownSpeed = 30, m_CurrentSpeed, m_LaneIndex;
    Vector3 m_TargetPlayerPosition, m_ExpectedPlayerPosition;

    public override void OnBegin()
    {
        base.OnBegin();
        var rider = m_CameraContext.Player;
        m_CurrentSpeed = FrameUpdateVariables.Speed;
        m_AdjustedSlowdownSpeed = m_SlowdownSpeed * m_CurrentSpeed / rider.Context.BaseMaxSpeed;      // every stop takes the same time
        m_ExpectedPlayerPosition = Anchor;
        m_TargetPlayerPosition = m_CameraContext.SlowDownPlayerPosition + new Vector3(rider.LanePositionOffset, 0, 0);
        m_LaneIndex = rider.LanePositionOffset / PathMeshGenerator.LANE_TO_LANE_DISTANCE + 1;
        if (m_CurrentSpeed <= 0) m_CameraContext.FadeInBlackScreen();                                   // already stopped
    }

    public override void UpdateCamera()
    {
        if (m_CurrentSpeed <= 0) return;
        m_CurrentSpeed -= Time.Delta * m_AdjustedSlowdownSpeed;
        if (m_CurrentSpeed <= 0)
        {
            m_CurrentSpeed = 0;
            m_CameraContext.FadeInBlackScreen();
        }
        Vector3 offset = m_TargetPlayerPosition - m_ExpectedPlayerPosition;
        float step = m_CurrentSpeed * Time.Delta;
        m_ExpectedPlayerPosition = offset.Length() <= step ? m_TargetPlayerPosition : m_ExpectedPlayerPosition + offset.Normalized() * step;
        base.UpdateCamera();
    }

    protected override void UpdateDirection()
    {
        m_LookAtPosition = FrameUpdateVariables.GetPointOnLaneAheadOfPosition(m_ExpectedPlayerPosition,
            m_CurrentLookAtDistance, m_LaneIndex, true) + m_CurrentLookAtOffset;
        SetDirections(m_ExpectedPlayerPosition);
    }

    protected override void UpdateTransform() => FollowFromBehind(m_ExpectedPlayerPosition);
}

/// <summary>Side view, where only jumps count.</summary>
public sealed class SideCameraState : RideCameraState
{
    /// <summary>Plants closer to the camera than this would hide the rider, so they are clipped.</summary>
    [Stored] public float m_NearPlane = 2.6f;

    float originalNearPlane;

    public override void OnBegin()
    {
        base.OnBegin();
        originalNearPlane = m_CameraContext.PerspectiveCamera.Near;
        m_CameraContext.PerspectiveCamera.Near = MathF.Max(originalNearPlane, m_NearPlane);
        m_CameraContext.Player.IsSideMode = true;
        m_CameraContext.Player.Context.StopTopSpeedEffects(false);
        FrameUpdateVariables.IsSideScrolling = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        m_CameraContext.PerspectiveCamera.Near = originalNearPlane;
        m_CameraContext.Player.IsSideMode = false;
        FrameUpdateVariables.IsSideScrolling = false;                  // the top speed effects return by themselves
    }

    protected override void UpdateDirection()
    {
        m_LookAtPosition = Anchor - m_CameraContext.Player.MovementAnchor.Right * m_LookAtDistance;
        SetDirections(Anchor);
    }
}
