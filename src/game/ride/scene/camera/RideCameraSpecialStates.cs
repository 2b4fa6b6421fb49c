namespace Velmora;

/// <summary>Pushed in, or thrown back, while the horse bursts forward.</summary>
public sealed class RideCameraSpeedBurstState : RideCameraState
{
    [Stored] public SpeedBurstContext m_SpeedBurst = null!;

    public override void CameraTrigger(string cameraState)
    {
        base.CameraTrigger(cameraState);
        m_SpeedBurst.StopSequence();
    }
}

/// <summary>The rider fell into a gap: the camera goes on alone and comes to rest.</summary>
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
        if (m_CurrentSpeed <= 0) m_CameraContext.FadeInBlackScreen();                                   // nothing to wait for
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
        Vector3 way = m_TargetPlayerPosition - m_ExpectedPlayerPosition;
        float step = m_CurrentSpeed * Time.Delta;
        m_ExpectedPlayerPosition = way.Length() <= step ? m_TargetPlayerPosition : m_ExpectedPlayerPosition + way.Unit() * step;
        base.UpdateCamera();
    }

    protected override void UpdateDirection()
    {
        m_LookAtPosition = FrameUpdateVariables.GetPointOnLaneAheadOfPosition(m_ExpectedPlayerPosition,
            m_CurrentLookAtDistance, m_LaneIndex, true) + m_CurrentLookAtOffset;
        SetDirections(m_ExpectedPlayerPosition);
    }

    protected override void UpdateTransform() => PlaceBehind(m_ExpectedPlayerPosition);
}

/// <summary>From the side, where only jumps count.</summary>
public sealed class SideCameraState : RideCameraState
{
    /// <summary>What grows nearer to the eye than this would hide the rider: it is not drawn.</summary>
    [Stored] public float m_ClearView = 2.6f;

    float near;

    public override void OnBegin()
    {
        base.OnBegin();
        near = m_CameraContext.PerspectiveCamera.Near;
        m_CameraContext.PerspectiveCamera.Near = MathF.Max(near, m_ClearView);
        m_CameraContext.Player.IsSideMode = true;
        m_CameraContext.Player.Context.StopTopSpeedEffects(false);
        FrameUpdateVariables.IsSideScrolling = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        m_CameraContext.PerspectiveCamera.Near = near;
        m_CameraContext.Player.IsSideMode = false;
        FrameUpdateVariables.IsSideScrolling = false;                  // the effects of full speed come back by themselves
    }

    protected override void UpdateDirection()
    {
        m_LookAtPosition = Anchor - m_CameraContext.Player.MovementAnchor.Right * m_LookAtDistance;
        SetDirections(Anchor);
    }
}
