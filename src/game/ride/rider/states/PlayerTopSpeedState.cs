namespace Velmora;

public sealed class PlayerTopSpeedState : PlayerState
{
    [Stored] public SonicBoomEffect? m_SonicBoom;

    public override void OnBegin()
    {
        base.OnBegin();
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);                  // the choice of music depends on it
        CustomAudioManager.Instance.PlayInGameMusic();
        if (!FrameUpdateVariables.IsSideScrolling) m_PlayerContext.PlayTopSpeedEffects();
        if (m_PlayerContext.RideDefinition.CharacterData.Happiness >= 1) m_SonicBoom?.PlayEffect();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_PlayerContext.PowerupContext?.CharacterBehaviour?.IsFlying == true) m_PlayerContext.StopTopSpeedEffects(false);
        else m_PlayerContext.PlayTopSpeedEffects();
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);
    }
}

/// <summary>The speed is controlled from outside, by a power.</summary>
public sealed class ControlledSpeedState : PlayerState
{
    public override void UpdateState()
    {
        base.UpdateState();
        FrameUpdateVariables.SetSpeed(m_PlayerContext.CurrentSpeedRatio);
        if (m_PlayerContext.CurrentSpeedRatio >= 1) m_PlayerContext.PlayTopSpeedEffects();
        else m_PlayerContext.StopTopSpeedEffects(false);
    }
}
