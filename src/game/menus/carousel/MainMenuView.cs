using System.Collections;
using TrophySystem;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio.Voiceovers;
using Vorel.Curves;
using Vorel.DeepLinks;
using Vorel.DeepLinks.Interop;
using Vorel.Flow;
using Vorel.TouchInput.Components;
using Vorel.UI.Components;

namespace Velmora;

/// <summary>The carousel of horses, and the ways to everything else.</summary>
public partial class MainMenuView : MainMenuTransitionView
{
    public const string GO_TO_TREETOP_ACTION = "GO_TO_TREETOP_BONUS", GO_TO_TROPHY_MENU_ACTION = "GO_TO_TROPHY_MENU", GO_TO_STABLE_ACTION = "GO_TO_STABLE";
    public const string GO_TO_SETTINGS_ACTION = "GO_TO_SETTINGS", GO_TO_STORE_ACTION = "GO_TO_STORE";
    public const string EVENT_REACHED_CAROUSEL = "EventReachedCarousel", EVENT_STOP_VOS = "EVENT_STOP_VOS", EVENT_ENABLE_VOS = "EVENT_ENABLE_VOS";
    public const string FROM_STABLE = "STABLE", TROPHY_FTUX_VO = "TROPHY_FTUX", PARAM_REFRESH_CAROUSEL = "RefreshCarousel";
    public const string TREETOP_TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TransitionController";
    public const string TROPHY_MENU_TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TrophyTransitionController";
    const float TrophyLooks = 2.5f, Breath = 3;
    const string Unlocked = "UNLOCKED_PACK_NAMES", EndlessMode = "PARAMETER_ENDLESS_MODE";

    // Popups after which the menu goes on where it was.
    static readonly IReadOnlyList<string> GAINFOCUS_VALID_VIEWS =
        ["STORE_POPUP", "AGE_GATE", "MORE_APPS_CONTENT_VERIFICATION", "MORE_APPS_BUTTON_VERIFICATION", "DIALOG_PROMPT", "SETTINGS"];

    [Stored] public CarouselScrollItemController m_ScrollItemController = null!;
    [Stored] public ApplyProgressionShader? m_ProgressionShader;
    [Stored] public UIButton m_TreeTopButton = null!, m_TrophyButton = null!;
    [Stored] public UIButton? _settingButton;
    [Stored] public List<Material> m_ParticleMaterials = [];
    [Stored] public CarouselVoiceoverEventHandler? m_VoiceoverEventHandler;
    [Stored] public Camera? m_CharacterCamera;
    [Stored] public float m_CharacterCameraScale = 1;
    [Stored] public System.Numerics.Vector3 m_CharacterCameraOffset;
    [Stored] public List<CarouselZoomController> m_StoreZoomControllers = [];
    [Stored] public MainMenuToLoadingZoom? m_LoadingZoomController;
    [Stored] public CarouselZoomController? m_StableZoomController;
    [Stored] public EmberUIController? m_EmberUI;
    [Stored] public Node? m_DailyRewardNotification;
    [Stored] public TouchBlocker? m_TouchBlocker;
    string m_TransitionFlowAction = "";
    double nextLook;
    bool m_WaitingForZoom, m_TrophyFtux, m_IsFromEndlessModePopup, offersHorse, hasNews = true;
    Routine? showing;
    string? question;

    public Camera? CharacterCamera => m_CharacterCamera;
    public MainMenuToLoadingZoom? LoadingZoomController => m_LoadingZoomController;
    public CarouselZoomController? StableZoom => m_StableZoomController;
    public MainMenuFairyGuideBehaviour? FairyGuide => m_FairyGuide as MainMenuFairyGuideBehaviour;
    /// <summary>The fairy shows the first trophy: nothing else asks for the finger meanwhile.</summary>
    public bool PointsAtTrophy => m_TrophyFtux;
    /// <summary>All that comes by itself was shown: the horses may tell their stories, and a hand the way to the others.</summary>
    public bool IsCalm => showing is { IsOver: true };
    public MainMenuMarketing Marketing => m_MainMenuMarketing;
    CarouselLockedItemController? Locks => m_ScrollItemController as CarouselLockedItemController;

    static string LastView => FlowManager.Current?.LastActiveViewKey ?? "";

    protected override void OnCreated()
    {
        base.OnCreated();
        NativeApp.SetListener(this);
        if (LastView == "TREETOP" && !PayoffController.IsBehindWhite)
            InitializeTransitionController(TREETOP_TRANSITION_PREFAB_PATH, BaseTransitionController.eTransitionDirection.DOWN);
        else if (LastView == "TROPHY_MENU")
            InitializeTransitionController(TROPHY_MENU_TRANSITION_PREFAB_PATH, BaseTransitionController.eTransitionDirection.UP);
        SetParticleAlpha(1);
    }

    public void OnOpenUrl(string? link) => DeepLinkManager.Handle(link);

    protected override void InitializeTransitionController(string templatePath, BaseTransitionController.eTransitionDirection direction)
    {
        base.InitializeTransitionController(templatePath, direction);
        if (m_TransitionController != null && m_CharacterCamera != null)
            m_TransitionController.AddCamera(m_CharacterCamera, m_CharacterCameraScale, m_CharacterCameraOffset);
    }

    void SetParticleAlpha(float alpha)
    {
        foreach (var material in m_ParticleMaterials) material.Tint = material.Tint with { A = alpha };
    }

    void Block(bool isOn) => m_TouchBlocker?.Node.Active = isOn;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if ((PayoffController.PayoffCharacter ?? Owed.First([.. Owed.AtStable, eMoment.Door])) is { } horse)
            CarouselItemManager.LastSelectedCharacter = horse;                             // it has something to show
        VelmoraAnalyticsEvents.StartTimeTracker();
        VelmoraAnalyticsEvents.CarouselEntryPoint = LastView;
        FairyGuide?.Initialize();
        DisplayUI(false, immediate: true);
        m_ProgressionShader?.Initialize(CustomAchievementManager.Instance.GetProgressionState());
        m_IsFromEndlessModePopup = LastView is "FAILED_RUN_POPUP" or "FAILED_RUN_MENU" && parameters?.ContainsKey(EndlessMode) == true;
        m_ScrollItemController.Initialize(m_VoiceoverEventHandler);
        CustomAudioManager.Instance.PlayMainMenuMusic();
        var trophies = TrophyManager.Instance;
        m_TrophyFtux = trophies.GetEarnedUncollectedTrophies().Count > 0 && trophies.GetCollectedTrophies().Count == 0;
        if (parameters?.GetValueOrDefault("FROM") is not FROM_STABLE)
        {
            Block(false);
            return;
        }
        m_WaitingForZoom = true;
        SnapZoom();
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        VelmoraAnalyticsUserProperties.StartCarouselTimer();
        m_TreeTopButton.ButtonFiredResponse += OnTreetopButtonFired;
        m_TrophyButton.ButtonFiredResponse += OnTrophyButtonFired;
        _settingButton?.ButtonFiredResponse += OnSettingsButtonFired;
        NotifyObservers(ViewStateId.Opened);
        DisplayUI(true);
        if (PayoffController.IsInPayoff)
        {
            if (PayoffController.CurrentPayoffType == PayoffController.ePayoffType.STORY_MODE_FAIL_PAYOFF) UpdateHighScore();      // else after the flower
            PayoffController.ResumePayoff();
        }
        m_ScrollItemController.OnViewOpened();
        offersHorse = CanShowUpsell();
        GoOn();
    }

    // Also when it becomes ready while somebody plays.
    protected override void OnFrame()
    {
        if (Time.Now < nextLook) return;
        nextLook = Time.Now + 1;
        m_DailyRewardNotification?.Active = DailyPresents.IsReady;
        if (IsCalm && question != Question && FlowManager.Instance.CurrentView == this) Reminder.Task = question = Question;
    }

    // A horse that is still to win speaks for itself, and who has but one has nobody to choose from.
    string? Question => !CustomSaveManager.Instance.HasViewedStable || Selected is not { } item || StoreExtensions.IsItemLocked(item.CharacterId) ? null
        : StoreExtensions.GetUnlockedCharacters().Count > 1 ? VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED
        : VoiceoverResourcesData.SELECT_HORSE_TAP;

    /// <summary>After a page that lay over the horses, or when somebody wishes for something.</summary>
    public void GoOn()
    {
        Halt();
        showing = Run(ShowInTurn());
    }

    void Halt() => Once.Take(ref showing)?.Stop();

    // What comes after what: each time the first that is due.
    IEnumerator ShowInTurn()
    {
        while (true)
        {
            yield return null;
            if (!IsAtRest || PayoffController.IsInPayoff || PayoffController.BeginOwed()) continue;
            if (Owed.First(eMoment.Door) is { } horse) yield return LetOut(horse);
            else if (hasNews) OnPayoffComplete();
            else if (m_WaitingForZoom) continue;
            else if (HouseLinks.Grant(this)) offersHorse = false;
            else if (offersHorse) OfferHorse();
            else if (m_TrophyFtux) yield return FairyTrophyFtux();
            else break;
        }
        if (!CustomSaveManager.Instance.HasViewedStable && !CarouselScrollItemController.WasTurned)
            NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_REACHED_CAROUSEL));
    }

    // All that was won is seen: now the house's own news, once for each visit.
    void OnPayoffComplete()
    {
        hasNews = false;
        m_MainMenuMarketing.PreLoadAdvertisement();
        m_MainMenuMarketing.ShowHubButton();
        m_MainMenuMarketing.ShowMainMenuMarketing();
    }

    // The fairy shows where to take the first trophy. Once is enough for a visit: the horses have something to say, too.
    IEnumerator FairyTrophyFtux()
    {
        bool isThere = false, isTold = false;
        float looks = TrophyLooks;
        FairyGuide?.MoveToTrophyAnchor(Space.World, false, () => isThere = true);
        while (!isThere || !IsAtRest) yield return null;
        FairyGuide?.PlayPulseHint();
        NotifyObservers(VoiceoverEventHandler.BuildParameters(TROPHY_FTUX_VO, null, null, line =>
        {
            looks += VoiceoverManager.Instance.Unheard(line);
            isTold = true;
        }));
        while (!isTold) yield return null;
        yield return Wait.Seconds(looks);
        while (!IsAtRest) yield return null;
        m_TrophyFtux = false;
        FairyGuide?.MoveAwayFromTrophyAnchor();
        yield return Wait.Seconds(Breath);                                                 // slow hands are still on their way to the trophies
    }

    public void StartPayoff() => m_ScrollItemController.StartPayoff();
    public void UpdateHighScore() => m_ScrollItemController.UpdateHighScore();

    /// <summary>Back from the stable: seen close for one frame, then from afar.</summary>
    public void SnapZoom() => Run(SnapZoomDelay());

    IEnumerator SnapZoomDelay()
    {
        yield return null;
        Block(false);
        m_WaitingForZoom = StableZoom != null;
        StableZoom?.Zoom(null, true);
        StableZoom?.Zoom(() => m_WaitingForZoom = false, false);
    }

    public void Rejoice() => FairyGuide?.Celebrate(OnGainFocusMoveFairy);

    void OnGainFocusMoveFairy()
    {
        if (FairyGuide is { IsCelebrating: false } fairy) fairy.MoveToIdle(true);
    }

    void ShowFairy(bool isShown)
    {
        if (FairyGuide?.FairyGuide is not { } fairy) return;
        fairy.EnableBody(isShown);
        fairy.ParticlesActive = isShown;
    }

    public override void GainFocus(FlowParameters? parameters)
    {
        base.GainFocus(parameters);
        ShowFairy(true);
        if (m_EmberUI != null)
        {
            m_EmberUI.UpdateEmberCounter(0);
            m_EmberUI.Show();
        }
        if (LastView != "STORE_POPUP") DisplayUI(true);
        if (GAINFOCUS_VALID_VIEWS.Contains(LastView))
        {
            m_MainMenuMarketing.OnMainMenuFocusChanged(true);
            if (LastView == "STORE_POPUP") ReturnFromStore(parameters);
            else OnGainFocusMoveFairy();
        }
        if (parameters?.ContainsKey(PARAM_REFRESH_CAROUSEL) == true) Locks?.ForceRefresh();
        PlayOrPauseVOs(true);
        GoOn();
    }

    public override void LoseFocus(FlowParameters? parameters)
    {
        Halt();
        FairyGuide?.StopPulseHint();
        ShowFairy(false);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(CarouselVoiceoverEventHandler.FORCE_STOP_VO));
        base.LoseFocus(parameters);
        PlayOrPauseVOs(false);
    }

    protected override void OnFocusLost()
    {
        m_EmberUI?.Hide();
        HideUiImmediate();
        m_MainMenuMarketing.OnMainMenuFocusChanged(false);
        base.OnFocusLost();
    }

    void PlayOrPauseVOs(bool isPlaying)
    {
        var selected = m_ScrollItemController.GetSelectedComponent();
        foreach (var item in m_ScrollItemController.Horses) item.PauseTimer(!isPlaying || item != selected);
        if (!isPlaying) VoiceoverManager.Instance.Stop();
    }

    protected override void StartClosingSequence()
    {
        NotifyObservers(this);
        base.StartClosingSequence();
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        Halt();
        Reminder.Task = question = null;
        VelmoraAnalyticsUserProperties.EndCarouselTimer();
        VelmoraAnalyticsEvents.CloseCarousel(m_TransitionFlowAction);
        m_MainMenuMarketing.HideHubButton();
        if (PayoffController.IsInPayoff && !PayoffController.IsOnWayToTree) PayoffController.DestroyPayoff();
        m_TreeTopButton.ButtonFiredResponse -= OnTreetopButtonFired;
        m_TrophyButton.ButtonFiredResponse -= OnTrophyButtonFired;
        m_TransitionFlowAction = "";
        NotifyObservers(VoiceoverEventHandler.BuildParameters(CarouselVoiceoverEventHandler.FORCE_STOP_VO));
        VoiceoverManager.Instance.Stop();
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        SetParticleAlpha(1);
        m_MainMenuMarketing.OnMainMenuDestroyed();
        StopRoutines();
    }
}
