using Vorel.Patterns.GameEvents;
using Vorel.Patterns.States;

namespace Velmora;

/// <summary>The rider's state in one ride: speed states, hearts and grace period, and what happens when the horse touches something.
/// Updated by PlayerController, because no speed is gained in the air.</summary>
public sealed partial class PlayerContext : Context
{
    public const string FINAL_RUN_VO = "FINAL_RUN_VO", INSERT_COINS_LOCATION = "INSERT_COINS";
    const float INVINCIBILITY_TIME = 1, RespawnStartTime = -1, GracePeriod = 4, ClearedDistance = 40;

    [Stored] public HealthUIController m_HealthUI = null!;
    [Stored] public PetalUIController m_PetalUI = null!;
    [Stored] public InGameEmberUI m_EmberUI = null!;
    [Stored] public PowerupUIController m_PowerupUI = null!;
    [Stored] public PetalGenerator m_PetalGenerator = null!;
    [Stored] public EmberGenerator m_EmberGenerator = null!;
    [Stored] public HeartGenerator m_HeartGenerator = null!;
    [Stored] public ObstacleGenerator m_ObstacleGenerator = null!;
    [Stored] public PlayerSFXController m_PlayerSFXController = null!;

    RideDefinition m_RideDefinition = null!;
    float m_CurrentTime;                                  // seconds on the ground since the last lost heart, respawn or flight
    float graceTimeLeft;                                  // seconds on the ground in which no heart can be lost
    bool m_IsInvincible, m_WasInvincibleOnRespawn;

    /// <summary>Raised when the rider enters a segment.</summary>
    public event Action<string>? OnSegmentStarted;

    public RideDefinition RideDefinition => m_RideDefinition;
    public RideSaver Saver => field ??= new(this);
    public PlayerSFXController PlayerSFXController => m_PlayerSFXController;
    public InGameEmberUI EmberUI => m_EmberUI;
    public PetalUIController PetalUI => m_PetalUI;
    public string CurrentSegmentName { get; private set; } = "";
    public float CurrentTime => m_CurrentTime;

    public bool IsInvincible => m_IsInvincible || IsRespawning;
    public bool DEBUG_IsInvincible { get; set; }
    public bool IsRespawning { get; set; }
    public bool FailedDuringHillslide { get; set; }       // the slide still continues to its end

    /// <summary>The meters store the ride's counts.</summary>
    public int PlayerHealth => m_HealthUI.CurrentHealth;
    public int ExtraHealth => m_HealthUI.ExtraHealth;
    public bool IsUpdatingHealth { get => m_HealthUI.IsUpdatingHealth; set => m_HealthUI.IsUpdatingHealth = value; }
    public int PetalsCollected { get => m_PetalUI.PetalsCollected; set => m_PetalUI.PetalsCollected = value; }
    public int EmbersCollected => m_EmberUI.EmberCount;

    public bool IsInTopSpeedState => IsInState(ePlayerStateId.TOP_SPEED_STATE);
    public bool IsHillSlideState => IsInState(ePlayerStateId.HILLSLIDE_ACCELERATION_STATE);
    public bool IsInHillSlide => IsHillSlideState || IsInState(ePlayerStateId.HILLSLIDE_DECELERATION_STATE);
    public bool IsEndOfRunState => IsInState(ePlayerStateId.FAILEDRUN_STATE) || IsInState(ePlayerStateId.FAILEDRUN_CHECK_STATE)
        || IsInState(ePlayerStateId.SUCCESSFULRUN_STATE);
    bool IsInState(ePlayerStateId state) => CurrentState != null && CurrentState.StateId == state.Value;

    protected override void OnFrame() { }
    protected override void OnLateFrame() { }

    public void Initialize(RideDefinition rideDefinition, InGameCharacterBehaviour characterBehaviour)
    {
        if (CurrentState != null) return;
        m_RideDefinition = rideDefinition;
        LoadSpeeds();
        SetCurrentState(ePlayerStateId.ACCELERATION_STATE);

        Node body = characterBehaviour.CharacterTransform ?? characterBehaviour.Node;
        m_HealthUI.Initialize(this);
        m_PetalUI.Initialize(this, body);
        m_EmberUI.Initialize(this, body);
        BindPowerup(characterBehaviour);
        int armourCount = 0;
        if (!rideDefinition.IsFTUX)
            foreach (var enhancement in rideDefinition.CharacterData.Enhancements)
                if (enhancement == eArmourId.eEnhancement.POWERUP) armourCount++;
        m_PowerupUI.Initialize(this, body, armourCount);
        GameEvents.Register(CustomGameEvent.OnRespawned, this);
    }

    /// <summary>Called when the next biome has begun.</summary>
    public void OnTransitionInitialize()
    {
        m_HealthUI.RefreshHealthDisplay();
        m_PowerupContext?.OnTransitionInitialize();
        Saver.SaveCheckpoint();
    }

    public void UpdateContext(bool canUpdateSpeed, bool isInHillSlide)
    {
        m_PowerupContext?.UpdatePowerup();
        if (!canUpdateSpeed) return;
        if (!IsEndOfRunState && isInHillSlide != IsHillSlideState)
            SetCurrentState(isInHillSlide ? ePlayerStateId.HILLSLIDE_ACCELERATION_STATE : ePlayerStateId.HILLSLIDE_DECELERATION_STATE);
        if (FrameUpdateVariables.MaxSpeed != MaxSpeed) FrameUpdateVariables.UpdateMaxSpeed(MaxSpeed);
        m_CurrentTime += Time.Delta;
        graceTimeLeft -= Time.Delta;
        base.OnFrame();
        base.OnLateFrame();
    }

    public void SetInvincibility() => m_CurrentTime = 0;

    /// <summary>After buying hearts, the player starts on a free road and cannot lose any for a while.</summary>
    public void StartGracePeriod()
    {
        graceTimeLeft = GracePeriod;
        m_ObstacleGenerator?.ClearObstaclesUpTo(FrameUpdateVariables.GetPointOnPath(ClearedDistance, 0));
    }
    public void ToggleInvincibility(bool isInvincible) => m_IsInvincible = isInvincible;

    public void RefreshPowerupDisplay(float fillRatio) => m_PowerupUI.RefreshDisplay(fillRatio);
    public void ShowHealthDisplay(bool immediate) => m_HealthUI.ShowHealthDisplay(immediate);
    public void PlayPayoffPetals() => m_PetalUI.PlayPayoffPetals();
    public void ResetRewardCacheFlag() => m_PetalUI.RequestRewardAdCache = false;

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopTopSpeedEffects(true);
        GameEvents.Unregister(CustomGameEvent.OnRespawned, this);
    }
}
