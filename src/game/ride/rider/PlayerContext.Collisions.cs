using TrophySystem;
using Velmora.Analytics;
using Vorel.Advertising;
using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Handles what the horse touches.</summary>
public sealed partial class PlayerContext
{
    public void OnPathItemCollision(PathItem item)
    {
        if (IsRespawning) return;
        bool isOver = IsEndOfRunState;
        if (!isOver && item is LethalObstacle { IsLow: true } low && Node.Get<PlayerController>() is { } rider && rider.TryHop())
        {
            low.OnSteppedOn(m_RideDefinition.CharacterId);
            return;
        }
        item.OnHit(isOver);
        if (!IsInState(ePlayerStateId.SUCCESSFULRUN_STATE)) OnTriggerPassed(item);
        if (isOver || FailedDuringHillslide) return;
        switch (item)                                     // a RespawnObstacle is also a LethalObstacle, so it comes first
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
            case PowerupItem powerupItem: OnPowerupItemHit(powerupItem); break;
            case Portal:
                GameEvents.Fire(CustomGameEvent.OnBiomeCompleted, this, FrameUpdateVariables.CurrentBiomeId, m_RideDefinition.CharacterId);
                GameEvents.Fire(CustomGameEvent.OnPortalCollision, this);
                break;
        }
    }

    // Also called while the horse slows down without hearts, as bought hearts let it continue from there.
    void OnTriggerPassed(PathItem item)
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

    void FireObstacleEvent(CustomGameEvent gameEvent, Obstacle obstacle) =>
        GameEvents.Fire(gameEvent, this, obstacle.Data.ObstacleId, FrameUpdateVariables.CurrentBiomeId, m_RideDefinition.CharacterId);

    bool IsInGracePeriod => m_CurrentTime <= INVINCIBILITY_TIME || graceTimeLeft > 0;

    void OnLethalObstacleHit(LethalObstacle obstacle)
    {
        if (IsInGracePeriod) return;
        if (IsInvincible || DEBUG_IsInvincible || obstacle.IsFragile)
        {
            FireObstacleEvent(CustomGameEvent.OnObstacleDestroyed, obstacle);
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
        if (PlayerHealth == 1 && RewardedAd.IsAvailable(INSERT_COINS_LOCATION)) AdvertisementHelper.PreloadAdvertisement(INSERT_COINS_LOCATION, false);
        if (isLost)
        {
            if (IsInHillSlide)
            {
                FailedDuringHillslide = true;
                Saver.OnLastHeart();
            }
            else SetCurrentState(ePlayerStateId.FAILEDRUN_STATE);
        }
        m_PowerupContext?.StopPowerup();
        FireObstacleEvent(CustomGameEvent.OnObstacleHit, obstacle);
    }

    // The camera puts the rider down beyond the gap. The heart is lost then, unless the horse was invincible.
    void OnLethalRespawnObstacleHit(RespawnObstacle obstacle)
    {
        if (DEBUG_IsInvincible || IsRespawning) return;
        if (Node.Position.Z > obstacle.RespawnDepth - 1) return;      // put down beyond a long gap, the horse still touches its last piece
        m_WasInvincibleOnRespawn = IsInGracePeriod || IsInvincible;
        IsRespawning = true;
        if (PlayerHealth == 1 && !m_WasInvincibleOnRespawn && m_RideDefinition.ShowPayoff) Saver.OnLastHeart();
        m_PowerupContext?.StopPowerup();
        m_PlayerSFXController.StopGallopSFX(false);
        StopTopSpeedEffects(false);
        FireObstacleEvent(CustomGameEvent.OnChasmHit, obstacle);
        GameEvents.Fire(CustomGameEvent.OnRespawnRequired, this, GameEvents.RentBox(obstacle.RespawnDepth));
    }

    public void OnRespawned(object sender, object[] args)
    {
        if (!m_WasInvincibleOnRespawn) m_HealthUI.LoseHeart();
        m_WasInvincibleOnRespawn = false;
        m_CurrentTime = RespawnStartTime;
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
