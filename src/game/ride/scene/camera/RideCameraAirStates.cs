using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Slow motion until the rider starts to come down.</summary>
public sealed class RideCameraSlowmoState : RideCameraState
{
    [Stored] public string m_NextCameraState = "";
    [Stored] public float m_SlowTimeScale = 1;
    [Stored] public bool m_AllowCameraTriggers, m_PlaySFX;

    float m_PreviousHeight;

    public override void OnBegin()
    {
        base.OnBegin();
        NextStateID = m_NextCameraState;
        Time.Slow(this, m_SlowTimeScale);
        m_PreviousHeight = m_CameraContext.Player.CurrentHeightAboveGround;
        if (m_PlaySFX) m_CameraContext.PlayBigAirSFX();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        float height = m_CameraContext.Player.CurrentHeightAboveGround;
        if (height < m_PreviousHeight) IsDone = true;
        else m_PreviousHeight = height;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Time.Slow(this, 1);
    }

    public override void CameraTrigger(string cameraState)
    {
        if (m_AllowCameraTriggers) base.CameraTrigger(cameraState);
    }
}

/// <summary>Waits to see whether the rider jumps or falls at the edge.</summary>
public sealed class RideCameraJumpCheckState : RideCameraState
{
    [Stored] public string m_StateIfJump = "", m_StateIfFall = "";

    public override void UpdateState()
    {
        base.UpdateState();
        var rider = m_CameraContext.Player;
        if (rider.IsFlying) CameraTrigger(eCameraStateId.BASE_STATE);
        else if (rider.IsJumping) CameraTrigger(m_StateIfJump);
        else if (rider.IsFalling) CameraTrigger(m_StateIfFall);
    }
}

/// <summary>Follows the fall until the ground is near.</summary>
public sealed class RideCameraLeapFallState : RideCameraState
{
    [Stored] public float m_EndStateHeight;

    bool m_HasPassedEndHeight;

    public override void OnBegin()
    {
        base.OnBegin();
        m_CameraContext.PlayBigAirSFX();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        var rider = m_CameraContext.Player;
        float height = rider.CurrentHeightAboveGround;
        m_HasPassedEndHeight |= height > m_EndStateHeight;
        // two frames ahead: the next state must begin before the horse has landed
        if ((m_HasPassedEndHeight && height - rider.GetDrop(2 * Time.Delta) < m_EndStateHeight) || !rider.IsAirborne) IsDone = true;
    }

    public override string GetNextStateId() => eCameraStateId.LEAP_OF_FAITH_FALL_END_STATE;
}

/// <summary>Shows the heavy landing.</summary>
public sealed class RideCameraLeapEndState : RideCameraState
{
    [Stored] public float m_TimeScale = 1;
    [Stored] public Particles? m_DustCloud;

    public override void OnBegin()
    {
        base.OnBegin();
        GameEvents.Fire(CustomGameEvent.TriggerHeavyLanding, this);
        Time.Slow(this, m_TimeScale);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        IsDone |= m_CameraContext.Player.IsFlying;                    // wings appeared meanwhile: there is no heavy landing
        if (m_CameraContext.Player.IsAirborne) return;
        GameEvents.Fire(CustomGameEvent.OnHeavyLanding, this);
        m_DustCloud?.Play();
        IsDone = true;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Time.Slow(this, 1);
    }

    public override string GetNextStateId() => eCameraStateId.BASE_STATE;
}
