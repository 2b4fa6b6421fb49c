using System.Collections;
using Velmora.Analytics;
using Vorel.Audio.Voiceovers;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Patterns.GameEvents;
using Vorel.ResourceLoader;
using Vorel.Types.Coroutines;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The view of a ride. Each frame, it updates rider, surroundings, camera and road in a fixed order.</summary>
public sealed partial class GameSceneView : View, ITieredOptimization
{
    public const string PARAM_KEY_RIDE_DEFINITION = "RideDefinition", EVENT_RUN_START = "EventRunStart";
    const string FTUX_TYPE = "Onboarding";
    const float BREAKAWAY_TIME = 0.5f, PAYOFF_FADE_WEATHER_TIME = 0.25f, CHARACTER_BIO_START_DELAY = 2;

    [Stored] public Loader m_BiomeLoader = null!;
    [Stored] public TerrainGenerator m_Terrain = null!;
    [Stored] public PathGenerator m_Path = null!;
    [Stored] public WeatherController m_Weather = null!;
    [Stored] public AmbienceController m_Ambience = null!;
    [Stored] public BiomeTransitionner m_Transitionner = null!;
    [Stored] public SegmentSequencerContext m_Sequencer = null!;
    [Stored] public PlayerController m_Player = null!;
    [Stored] public RideCamera m_Camera = null!;
    [Stored] public InGameTrophyController m_TrophyController = null!;
    [Stored] public ExtraGuardianSpawner? m_ExtraGuardianSpawner;
    [Stored] public List<Particles> m_PathDusts = [];
    [Stored] public Node m_RepoolingLimit = null!;
    [Stored] public GameScenePause m_GameScenePause = null!;
    [Stored] public RideIntroContext m_RideIntro = null!;
    [Stored] public SpeedBurstContext m_SpeedBurst = null!;
    [Stored] public LowEnergySequence m_LowEnergy = null!;
    [Stored] public WidescreenBars m_WideScreenBars = null!;

    bool m_IsWaitingForRespawn, m_IsBreakaway;
    readonly Timer m_BreakawayTimer = new(), m_CharacterBioStartTimer = new(CHARACTER_BIO_START_DELAY);

    public Biome? Biome => m_CurrentBiome;
    public TerrainGenerator Terrain => m_Terrain;
    public SegmentSequencerContext SegmentSequencer => m_Sequencer;
    public WeatherController Weather => m_Weather;
    public PlayerController Player => m_Player;
    public PlayerContext PlayerContext => m_Player.Context;
    public eCharacterId CharacterId => m_CurrentRide.CharacterId;
    public InGameTrophyController TrophyController => m_TrophyController;

    /// <summary>Resumes the ride when a popup has closed.</summary>
    public Action? OnFocusGainingSequence { get; set; }

    public override bool CapturesKeys => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (CameraManager.Instance.MainCamera is { } main) main.Enabled = false;
        m_CharacterBioStartTimer.OnDone += PlayBioVo;
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        MenuDeepLinks.CancelPending();
        TieredOptimizationHelper.Optimize(this);
        ChooseRide(parameters);
        PathItem.RepoolingLimit = BaseSceneryManager.RepoolingLimit = m_RepoolingLimit;
        foreach (var gameEvent in ObservedEvents) GameEvents.Register(gameEvent, this);
        m_BiomeEncounterCount = m_CurrentRide.ShowIntroBiome ? -1 : 0;
        m_SegmentManager = new(m_Weather);
        VelmoraAnalyticsEvents.RunnerEntryPoint = FlowManager.Current?.LastActiveViewKey ?? "";
        Initialize(OnFirstTimeInitialization);
    }

    static readonly CustomGameEvent[] ObservedEvents = [CustomGameEvent.OnRespawnRequired, CustomGameEvent.OnRespawned, CustomGameEvent.OnBreakAwayInitiated];

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        Telemetry.Run_Started();
        m_GameScenePause.Initialize(this);
        this.StartStoppableCoroutine(StartIntro(), isPausable: true);
        VelmoraAnalyticsEvents.StartTimeTracker();
    }

    // Waits until the white has cleared: dark bars showing through it would spoil the first image.
    IEnumerator StartIntro()
    {
        while (PayoffController.WhiteAlpha > 0 || FlowManager.Current?.LoadingScreen is VelMoraLoadingScreen { IsFadingOut: true }) yield return null;
        m_RideIntro.StartIntro(m_CurrentRide.IsFTUX, OnRideIntroComplete);
    }

    void OnRideIntroComplete()
    {
        if (m_SpeedBurst.ActivateSpeedBurst) m_SpeedBurst.StartSequence(OnPostRideIntroComplete);
        else if (m_LowEnergy.ActivateLowEnergy && !m_CurrentRide.IsFTUX) m_LowEnergy.StartSequence(OnPostRideIntroComplete, m_CurrentRide.CharacterData);
        else OnPostRideIntroComplete();
    }

    // Shows the meters, and lets the horse introduce itself once nobody else speaks.
    void OnPostRideIntroComplete()
    {
        m_WideScreenBars.ShowUI();
        if (m_SpeedBurst.PlayedVo || (m_LowEnergy.ActivateLowEnergy && !m_CurrentRide.IsFTUX)) m_CharacterBioStartTimer.Start();
        else PlayBioVo();
    }

    void PlayBioVo() => NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_RUN_START, m_CurrentRide));

    [Pausable] protected override void OnFrame()
    {
        m_CharacterBioStartTimer.Update();
        if (m_CurrentBiome == null) return;
        FrameUpdateVariables.FrameClear();
        if (m_IsWaitingForRespawn)
        {
            m_ExtraGuardianSpawner.IfExists()?.UpdatePosition();               // else they would hang in the air
            m_Camera.UpdateCamera();
            FrameUpdateVariables.UpdateMovementListeners();
            return;
        }
        CreateMovement();
        if (m_IsBreakaway) BreakawayUpdate();
        else PlayUpdate();
    }

    void CreateMovement()
    {
        PlayerContext.UpdateSpeedGain();
        m_Player.UpdateSpeed();
        m_ExtraGuardianSpawner.IfExists()?.UpdateSpeed();
        m_Path.MoveAlongPath();
    }

    void PlayUpdate()
    {
        MoveLevel();
        FrameUpdateVariables.UpdateMovementListeners();
        SpawnNextLevelPortion();
        m_TrophyController.UpdateTrophyProgress();
    }

    void MoveLevel()
    {
        m_Weather.UpdatePosition();
        m_CurrentBiome!.UpdateComponents();
        m_Player.UpdatePlayer();
        m_ExtraGuardianSpawner.IfExists()?.UpdatePosition();
        m_Camera.UpdateCamera();
        m_Ambience.UpdateParticles();
    }

    void SpawnNextLevelPortion()
    {
        m_Terrain.RecenterTerrain(m_Path.ExtendPath());
        m_CurrentBiome!.ConsolidateScenery();
    }

    // The horse runs away while the camera stays.
    void BreakawayUpdate()
    {
        m_Player.UpdatePlayer();
        m_ExtraGuardianSpawner.IfExists()?.UpdatePosition();
        FrameUpdateVariables.UpdateMovementListeners();
        m_BreakawayTimer.Update();
    }

    public void OnRespawnRequired(object sender, object[] args)
    {
        m_IsWaitingForRespawn = true;
        if (m_SpeedBurst.CurrentState != null) m_SpeedBurst.StopSequence();     // else it would take the camera away from the fall
    }
    public void OnRespawned(object sender, object[] args) => m_IsWaitingForRespawn = false;

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
        m_Weather.IsWaitingOnDynamicSegment = false;                            // nobody rides on to its end
        m_Weather.ClearWeather(PAYOFF_FADE_WEATHER_TIME, null);
        m_IsBreakaway = true;
        m_BreakawayTimer.OnDone = PayoffController.ResumePayoff;
        m_BreakawayTimer.Start(BREAKAWAY_TIME);
        PlayerContext.PlayPayoffPetals();
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (FlowManager.Current?.LastActiveViewKey != "INSERT_COINS") return;
        if (FlowManager.Instance.LastUsedActionKey == "FAIL") m_GameScenePause.CanPause = false;
        else if (FlowManager.Instance.LastUsedActionKey == "SUCCESS") m_GameScenePause.CanPause = true;
    }

    protected override void StartFocusGainingSequence()
    {
        base.StartFocusGainingSequence();
        if (PayoffController.IsForRide(m_CurrentRide)) PayoffController.ResumePayoff();
        else OnFocusGainingSequence?.Invoke();
    }

    /// <summary>Every way to leave a ride leads through this method or OnQuitting.</summary>
    public override void CloseView(FlowParameters? parameters)
    {
        PlayerContext.Saver.Abandon();
        base.CloseView(parameters);
    }

    protected override void OnQuitting() => PlayerContext.Saver.Abandon();

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        if (!PayoffController.IsInPayoff) Time.ResetScale();                  // if left in slow motion: the loading screen must appear at once
        FrameUpdateVariables.Clear();
        if (m_Transitionner != null)
        {
            m_Transitionner.EndCurrentBiome -= DestroyBiome;
            m_Transitionner.StartNextBiome -= Initialize;
        }
        foreach (var gameEvent in ObservedEvents) GameEvents.Unregister(gameEvent, this);
        m_CharacterBioStartTimer.OnDone -= PlayBioVo;
        CustomAudioManager.Current?.StopInGameMusic();
        VoiceoverManager.Current?.Stop();
        if (m_CurrentRide.IsFTUX) VelmoraAnalyticsEvents.CompleteFTUXEvent(FTUX_TYPE);
        if (PlayerContext.RideDefinition is { } ride) VelmoraAnalyticsEvents.CloseRunnerScene(ride.IsEndless, PlayerContext);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        m_Sequencer.Clean();
        DestroyBiome();
        if (CameraManager.Current?.MainCamera is { } main) main.Enabled = true;               // earlier, its background would hide the road
    }

    public void HighEndOptimization() { }
    public void MidEndOptimization() { }
    public void LowEndAndroidOptimization() => LowEndOptimization();

    public void LowEndOptimization()
    {
        foreach (var dust in m_PathDusts) Destroy(dust.Node);
        m_PathDusts.Clear();
        m_Player.RunningVFX.Clear();
    }
}
