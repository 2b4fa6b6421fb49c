namespace Velmora;

/// <summary>Checks whether the rider slides down the hill or is in the air.</summary>
public sealed class RideCameraSlidingCheckState : RideCameraState
{
    [Stored] public string m_SlidingStateId = "", m_FlyingStateId = "";

    public override void UpdateState()
    {
        base.UpdateState();
        var rider = m_CameraContext.Player;
        if (rider.IsSliding) CameraTrigger(m_SlidingStateId);
        else if (rider.IsFlying || rider.IsJumping) CameraTrigger(m_FlyingStateId);
    }
}

public sealed class RideCameraHillslideLoopState : RideCameraState
{
    public enum eHillslideState { SLIDING, FLYING, NONE }

    [Stored] public eHillslideState m_State = eHillslideState.NONE;

    public override void UpdateState()
    {
        base.UpdateState();
        var rider = m_CameraContext.Player;
        bool isOver = m_State switch
        {
            eHillslideState.SLIDING => !rider.IsSliding,
            eHillslideState.FLYING => !rider.IsFlying,
            _ => rider.IsSliding || rider.IsFlying,
        };
        if (isOver) CameraTrigger(eCameraStateId.HILLSLIDE_CHECK_STATE);
    }
}

public sealed class RideCameraHillslideAirborneState : RideCameraState
{
    public override void UpdateState()
    {
        base.UpdateState();
        if (!m_CameraContext.Player.IsJumping && !m_CameraContext.Player.IsFlying) CameraTrigger(eCameraStateId.HILLSLIDE_CHECK_STATE);
    }
}
