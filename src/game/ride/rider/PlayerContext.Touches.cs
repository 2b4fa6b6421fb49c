using TrophySystem;
using Velmora.Analytics;
using Vorel.Advertising;
using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>What the horse touches, and what that does to the ride.</summary>
public sealed partial class PlayerContext
{
    public void OnPathItemCollision(PathItem item)
    {
        if (IsRespawning) return;
        bool isOver = IsEndOfRunState;
        if (!isOver && item is LethalObstacle { IsLow: true } low && Node.Get<PlayerController>() is { } rider && rider.HopOff())
        {
            low.StepOn(m_RideDefinition.CharacterId);
            return;
        }
        item.OnHit(isOver);
        if (!IsIn(ePlayerStateId.SUCCESSFULRUN_STATE)) PassMark(item);
        if (isOver || FailedDuringHillslide) return;
        switch (item)                                     // a chasm is a kind of lethal obstacle: it comes first
        {
            case Heart heart:
                GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.HEART, m_RideDefinition.CharacterId);
                m_HealthUI.OnHeartCollected(heart);
                break;
            case RespawnObstacle chasm:
                VelmoraAnalyticsEvents.FallenCount++;
                OnLethalRespawnObstacleHit(chasm);
                break;
            case LethalObstacle obstacle:
                VelmoraAnalyticsEvents.HitObstacleCount++;
                OnLethalObstacleHit(obstacle);
                break;
            case NonLethalObstacle: OnNonLethalObstacleHit(); break;
            case KillPowerupObstacle: m_PowerupContext?.StopPowerup(); break;
            case Petal petal: m_PetalUI.OnPetalHit(petal); break;
            case Ember ember: m_EmberUI.OnEmberHit(ember); break;
            case PowerupItem coin: OnPowerupItemHit(coin); break;
            case Portal:
                GameEvents.Fire(CustomGameEvent.OnBiomeCompleted, this, FrameUpdateVariables.CurrentBiomeId, m_RideDefinition.CharacterId);
                GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
                break;
        }
    }

    // Also while the horse comes to a stand without hearts: bought ones carry it on from there.
    void PassMark(PathItem item)
    {
        if (item is CameraTriggerObstacle) GameEvents.Fire(CustomGameEvent.OnCameraObstacleHit, this, item);
        else if (item is SegmentTitle title) OnSegmentTitleHit(title.SegmentName);
    }

    void OnSegmentTitleHit(string name)
    {
        if (CurrentSegmentName.Length > 0 && !IsEndOfRunState && !FailedDuringHillslide)
            GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, this, CurrentSegmentName);
        CurrentSegmentName = name;
        OnSegmentStarted?.Invoke(name);
    }

    void FireObstacle(CustomGameEvent happening, Obstacle obstacle) =>
        GameEvents.Fire(happening, this, obstacle.Data.ObstacleId, FrameUpdateVariables.CurrentBiomeId, m_RideDefinition.CharacterId);

    bool IsSpared => m_CurrentTime <= INVINCIBILITY_TIME || spared > 0;

    void OnLethalObstacleHit(LethalObstacle obstacle)
    {
        if (IsSpared) return;
        if (IsInvincible || DEBUG_IsInvincible || obstacle.IsFragile)
        {
            FireObstacle(CustomGameEvent.OnObstacleDestroyed, obstacle);
            return;
        }
        m_CurrentTime = 0;
        m_HealthUI.LoseHeart();
        bool isLost = PlayerHealth <= 0 && m_RideDefinition.ShowPayoff;
        if (!IsHillSlideState)
        {
            SetOnCollisionSpeed();
            if (!isLost) SetCurrentState(ePlayerStateId.ACCELERATION_STATE);
        }
        if (PlayerHealth == 1 && RewardedFilm.IsThere(INSERT_COINS_LOCATION)) AdvertisementHelper.PreloadAdvertisement(INSERT_COINS_LOCATION, false);
        if (isLost)
        {
            if (IsInHillSlide)
            {
                FailedDuringHillslide = true;
                Book.OnLastHeart();
            }
            else SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        }
        m_PowerupContext?.StopPowerup();
        FireObstacle(CustomGameEvent.OnObstacleHit, obstacle);
    }

    // The camera brings the rider back behind the gap; the heart goes then, unless a power guards it.
    void OnLethalRespawnObstacleHit(RespawnObstacle obstacle)
    {
        if (DEBUG_IsInvincible || IsRespawning) return;
        if (Node.Position.Z > obstacle.RespawnDepth - 1) return;      // brought behind a long gap, it touches the gap's last piece on its way
        m_WasInvincibleOnRespawn = IsSpared || IsInvincible;
        IsRespawning = true;
        if (PlayerHealth == 1 && !m_WasInvincibleOnRespawn && m_RideDefinition.ShowPayoff) Book.OnLastHeart();
        m_PowerupContext?.StopPowerup();
        m_PlayerSFXController.StopGallopSFX(false);
        StopTopSpeedEffects(false);
        FireObstacle(CustomGameEvent.OnChasmHit, obstacle);
        GameEvents.Fire(CustomGameEvent.OnRespawnRequired, this, GameEvents.Lend(obstacle.RespawnDepth));
    }

    public void OnRespawned(object sender, object[] args)
    {
        if (!m_WasInvincibleOnRespawn) m_HealthUI.LoseHeart();
        m_WasInvincibleOnRespawn = false;
        m_CurrentTime = AfterRespawn;
        CurrentSpeedRatio = 0;
        FrameUpdateVariables.SetSpeed(0);
        SetCurrentState(PlayerHealth <= 0 && m_RideDefinition.ShowPayoff ? ePlayerStateId.FAILEDRUN_STATE : ePlayerStateId.ACCELERATION_STATE);
    }

    void OnNonLethalObstacleHit()
    {
        if (IsInvincible || DEBUG_IsInvincible || IsHillSlideState || CurrentSpeedRatio <= m_NonLethalSlowdownRate) return;
        CurrentSpeedRatio = MathF.Min(MathF.Max(CurrentSpeedRatio - m_NonLethalSlowdownRate, m_MinSpeedRatioForSlowdown), RatioForTopSpeed);
        FrameUpdateVariables.SetSpeed(CurrentSpeedRatio);
        SetCurrentState(ePlayerStateId.ACCELERATION_STATE);
    }
}
