using Velmora.Analytics;
using Vorel.Cameras;
using Vorel.Patterns.States;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The power that a horse brings to the ride: starts with a power-up item, lasts a while and fades.
/// The rider updates it, so that it stops whenever the ride does.</summary>
public abstract partial class PowerupContext : Context, ITieredOptimization
{
    [Stored] public string m_PowerupId = "";
    [Stored] public bool m_DisablesHillSlides;

    protected PetalGenerator m_PetalGenerator = null!;
    protected EmberGenerator m_EmberGenerator = null!;
    protected ObstacleGenerator m_ObstacleGenerator = null!;
    protected eCharacterId m_CharacterID = eCharacterId.LILY;
    protected PlayerContext m_PlayerContext = null!;
    protected InGameCharacterBehaviour m_CharacterBehaviour = null!;
    readonly Timer m_Timer = new();                       // delay before the looping sound

    public PetalGenerator PetalGenerator => m_PetalGenerator;
    public EmberGenerator EmberGenerator => m_EmberGenerator;
    public ObstacleGenerator ObstacleGenerator => m_ObstacleGenerator;
    public PlayerContext PlayerContext => m_PlayerContext;
    public PlayerSFXController PlayerSFXController => m_PlayerContext.PlayerSFXController;
    public InGameCharacterBehaviour? CharacterBehaviour => m_CharacterBehaviour;

    /// <summary>Seconds that the horse's armor adds to the power.</summary>
    public virtual float EnhancementMultiplier => 0;

    /// <summary>Factor by which the armor extends the power's duration.</summary>
    public virtual float DurationMultiplier => 1;

    bool IsInState(string state) => CurrentState != null && CurrentState.StateId == state;
    public bool CanHillSlide => !m_DisablesHillSlides || CurrentState == null || IsInState(ePowerupStateId.NOPOWERUP_STATE);

    public virtual void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        (m_PlayerContext, m_CharacterBehaviour) = (playerContext, characterBehaviour);
        (m_PetalGenerator, m_EmberGenerator, m_ObstacleGenerator) = (petalGenerator, emberGenerator, obstacleGenerator);
        m_CharacterID = playerContext.RideDefinition.CharacterId;
        m_GameSceneCamera = CameraManager.Instance[RideCameraName];
        TieredOptimizationHelper.Optimize(this);
        LoadValuesFromConfigFiles();
        PrepareBlur();
        ToggleOutlineQuad(false, true);
        if (CurrentState == null) SetCurrentState(ePowerupStateId.NOPOWERUP_STATE);
    }

    /// <summary>Called when the next biome begins.</summary>
    public virtual void OnTransitionInitialize() { }

    /// <summary>Called when a power-up item is collected. Restarts a power that is already active.</summary>
    public virtual void StartPowerup()
    {
        VelmoraAnalyticsEvents.PowerUpsUsed++;
        SetCurrentState(ePowerupStateId.BEGIN_STATE);
    }

    public virtual void UpdatePowerup()
    {
        m_Timer.Update();
        base.OnFrame();
        base.OnLateFrame();
    }

    public virtual void StopPowerup()
    {
        if (CurrentState == null || IsInState(ePowerupStateId.NOPOWERUP_STATE) || IsInState(ePowerupStateId.END_STATE)) return;
        SetCurrentState(ePowerupStateId.END_STATE);
    }

    public void EndInvincibility() => m_PlayerContext.ToggleInvincibility(false);

    public virtual float GetRatio() => 1;

    public static float GetRatio(float timeLeft, float totalTime)
    {
        if (totalTime > 0) return timeLeft / totalTime;
        Log.Info("totaltime is 0");
        return 0;
    }

    public void RefreshPowerUpDisplay(float fillRatio) => m_PlayerContext.RefreshPowerupDisplay(fillRatio);

    protected override void OnFrame() { }
    protected override void OnLateFrame() => PlaceOutline();

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        StopLoopingSFX(true);
    }
}
