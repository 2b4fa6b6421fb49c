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

/// <summary>The screen of a ride. It runs the ride frame by frame, in one fixed order, and nothing in the ride runs by itself.</summary>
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

    /// <summary>What brings the ride back when a popup has closed.</summary>
    public Action? OnFocusGainingSequence { get; set; }

    public override bool UsesKeys => true;

    protected override void OnCreated()
    {
        base.OnCreated();
        if (CameraManager.Instance.MainCamera is { } main) main.Enabled = false;
        m_CharacterBioStartTimer.OnDone += PlayBioVo;
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        HouseLinks.Forget();
        TieredOptimizationHelper.Optimize(this);
        ChooseRide(parameters);
        PathItem.RepoolingLimit = BaseSceneryManager.RepoolingLimit = m_RepoolingLimit;
        foreach (var happening in Heard) GameEvents.Register(happening, this);
        m_BiomeEncounterCount = m_CurrentRide.ShowIntroBiome ? -1 : 0;
        m_SegmentManager = new(m_Weather);
        VelmoraAnalyticsEvents.RunnerEntryPoint = FlowManager.Current?.LastActiveViewKey ?? "";
        Initialize(OnFirstTimeInitialization);
    }

    static readonly CustomGameEvent[] Heard = [CustomGameEvent.OnRespawnRequired, CustomGameEvent.OnRespawned, CustomGameEvent.OnBreakAwayInitiated];

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        Telemetry.Run_Started();
        m_GameScenePause.Initialize(this);
        this.StartStoppableCoroutine(StartIntro(), isPausable: true);
        VelmoraAnalyticsEvents.StartTimeTracker();
    }

    // Dark bars that come through clearing white would cut the first picture to pieces.
    IEnumerator StartIntro()
    {
        while (PayoffController.White > 0 || FlowManager.Current?.LoadingScreen is VelMoraLoadingScreen { IsMelting: true }) yield return null;
        m_RideIntro.StartIntro(m_CurrentRide.IsFTUX, OnRideIntroComplete);
    }

    void OnRideIntroComplete()
    {
        if (m_SpeedBurst.ActivateSpeedBurst) m_SpeedBurst.StartSequence(OnPostRideIntroComplete);
        else if (m_LowEnergy.ActivateLowEnergy && !m_CurrentRide.IsFTUX) m_LowEnergy.StartSequence(OnPostRideIntroComplete, m_CurrentRide.CharacterData);
        else OnPostRideIntroComplete();
    }

    // The meters come, and the horse introduces itself once nobody else speaks.
    void OnPostRideIntroComplete()
    {
        m_WideScreenBars.ShowUI();
        if (m_SpeedBurst.PlayedVo || (m_LowEnergy.ActivateLowEnergy && !m_CurrentRide.IsFTUX)) m_CharacterBioStartTimer.Start();
        else PlayBioVo();
    }

    void PlayBioVo() => NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_RUN_START, m_CurrentRide));

    /// <summary>The ride's frame.</summary>
    [Pausable] protected override void OnFrame()
    {
        m_CharacterBioStartTimer.Update();
        if (m_CurrentBiome == null) return;
        FrameUpdateVariables.FrameClear();
        if (m_IsWaitingForRespawn)
        {
            m_ExtraGuardianSpawner.IfExists()?.UpdatePosition();               // or they would hang in the air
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
        PlayerContext.GrowFaster();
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

    // The horse runs away from a camera that stays.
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
        if (m_SpeedBurst.CurrentState != null) m_SpeedBurst.StopSequence();     // or it takes the camera away from the fall
    }
    public void OnRespawned(object sender, object[] args) => m_IsWaitingForRespawn = false;

    public void OnBreakAwayInitiated(object sender, object[] args)
    {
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
        if (PayoffController.Follows(m_CurrentRide)) PayoffController.ResumePayoff();
        else OnFocusGainingSequence?.Invoke();
    }

    /// <summary>Every way off the road leads through one of these two.</summary>
    public override void CloseView(FlowParameters? parameters)
    {
        PlayerContext.Book.Leave();
        base.CloseView(parameters);
    }

    protected override void OnQuitting() => PlayerContext.Book.Leave();

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        if (!PayoffController.IsInPayoff) Time.RunOn();                       // left in the middle of a slow moment: what covers the ride comes at once
        FrameUpdateVariables.Clear();
        if (m_Transitionner != null)
        {
            m_Transitionner.EndCurrentBiome -= DestroyBiome;
            m_Transitionner.StartNextBiome -= Initialize;
        }
        foreach (var happening in Heard) GameEvents.Unregister(happening, this);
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
        if (CameraManager.Current?.MainCamera is { } main) main.Enabled = true;               // earlier, its paper would hide the road before the cover does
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
