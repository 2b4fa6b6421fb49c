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

/// <summary>Main menu: the carousel of horses, and the way to all other screens.</summary>
public partial class MainMenuView : MainMenuTransitionView
{
    public const string GO_TO_TREETOP_ACTION = "GO_TO_TREETOP_BONUS", GO_TO_TROPHY_MENU_ACTION = "GO_TO_TROPHY_MENU", GO_TO_STABLE_ACTION = "GO_TO_STABLE";
    public const string GO_TO_SETTINGS_ACTION = "GO_TO_SETTINGS", GO_TO_STORE_ACTION = "GO_TO_STORE";
    public const string EVENT_REACHED_CAROUSEL = "EventReachedCarousel", EVENT_STOP_VOS = "EVENT_STOP_VOS", EVENT_ENABLE_VOS = "EVENT_ENABLE_VOS";
    public const string FROM_STABLE = "STABLE", TROPHY_FTUX_VO = "TROPHY_FTUX", PARAM_REFRESH_CAROUSEL = "RefreshCarousel";
    public const string TREETOP_TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TransitionController";
    public const string TROPHY_MENU_TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TrophyTransitionController";
    const float TrophyHintTime = 2.5f, AfterTrophyHintDelay = 3;
    const string UnlockedPacksKey = "UNLOCKED_PACK_NAMES", EndlessModeKey = "PARAMETER_ENDLESS_MODE";

    // Popups after which the menu continues where it was.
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
    double nextUpdate;
    bool m_TrophyFtux, m_IsFromEndlessModePopup, hasPendingUpsell, hasPendingMarketing = true;
    Coroutine? presentations;
    string? currentReminderTask;

    public Camera? CharacterCamera => m_CharacterCamera;
    public MainMenuToLoadingZoom? LoadingZoomController => m_LoadingZoomController;
    public CarouselZoomController? StableZoom => m_StableZoomController;
    public MainMenuFairyGuideBehaviour? FairyGuide => m_FairyGuide as MainMenuFairyGuideBehaviour;
    /// <summary>True while the fairy shows where to collect the first trophy, or is still about to. No other hint is shown meanwhile.</summary>
    public bool HasTrophyHint => m_TrophyFtux;
    /// <summary>True once all automatic presentations are over: horses may tell their stories, and a hand may show the way to the others.</summary>
    public bool HasShownAll => presentations is { IsOver: true };
    public MainMenuMarketing Marketing => m_MainMenuMarketing;
    CarouselLockedItemController? LockedItems => m_ScrollItemController as CarouselLockedItemController;

    static string LastView => FlowManager.Current?.LastActiveViewKey ?? "";

    protected override void OnCreated()
    {
        base.OnCreated();
        NativeApp.SetListener(this);
        if (LastView == "TREETOP" && !PayoffController.IsLoadingMainMenu)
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

    void BlockTouches(bool isOn) => m_TouchBlocker?.Node.Active = isOn;

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if ((PayoffController.PayoffCharacter ?? PendingMoments.First([.. PendingMoments.StableMoments, eMoment.Door])) is { } horse)
            CarouselItemManager.LastSelectedCharacter = horse;                             // it has a moment to show
        VelmoraAnalyticsEvents.StartTimeTracker();
        VelmoraAnalyticsEvents.CarouselEntryPoint = LastView;
        FairyGuide?.Initialize();
        DisplayUI(false, immediate: true);
        m_ProgressionShader?.Initialize(CustomAchievementManager.Instance.GetProgressionState());
        m_IsFromEndlessModePopup = LastView is "FAILED_RUN_POPUP" or "FAILED_RUN_MENU" && parameters?.ContainsKey(EndlessModeKey) == true;
        m_ScrollItemController.Initialize(m_VoiceoverEventHandler);
        CustomAudioManager.Instance.PlayMainMenuMusic();
        var trophies = TrophyManager.Instance;
        m_TrophyFtux = trophies.GetEarnedUncollectedTrophies().Count > 0 && trophies.GetCollectedTrophies().Count == 0;
        if (parameters?.GetValueOrDefault("FROM") is FROM_STABLE) SnapZoom();
        else BlockTouches(false);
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
            // After a won ride, the new high score is shown later, once the flower has opened.
            if (PayoffController.CurrentPayoffType == PayoffController.ePayoffType.STORY_MODE_FAIL_PAYOFF) UpdateHighScore();
            PayoffController.ResumePayoff();
        }
        m_ScrollItemController.OnViewOpened();
        hasPendingUpsell = CanShowUpsell();
        RestartPresentations();
    }

    // Polled, as the reward may also become ready while the menu is open.
    protected override void OnFrame()
    {
        if (Time.Now < nextUpdate) return;
        nextUpdate = Time.Now + 1;
        m_DailyRewardNotification?.Active = DailyRewardSchedule.IsReady;
        if (HasShownAll && currentReminderTask != ReminderTask && FlowManager.Instance.CurrentView == this) Reminder.Task = currentReminderTask = ReminderTask;
    }

    // What the reminder asks for. Nothing for a locked horse, which speaks for itself, and no choice of horse if the player has only one.
    string? ReminderTask => !CustomSaveManager.Instance.HasViewedStable || Selected is not { } item || StoreExtensions.IsItemLocked(item.CharacterId) ? null
        : StoreExtensions.GetUnlockedCharacters().Count > 1 ? VoiceoverResourcesData.CAROUSEL_IDLE_RANDOM_UNLOCKED
        : VoiceoverResourcesData.SELECT_HORSE_TAP;

    /// <summary>Starts the presentations over, after a page that covered the menu or when a deep link comes in.</summary>
    public void RestartPresentations()
    {
        StopPresentations();
        presentations = Run(RunPresentations());
    }

    void StopPresentations() => Pending.Take(ref presentations)?.Stop();

    // Shows one thing after the other, each time the first that is due.
    IEnumerator RunPresentations()
    {
        while (true)
        {
            yield return null;
            if (!IsIdle || PayoffController.IsInPayoff || PayoffController.BeginPending()) continue;
            if (PendingMoments.First(eMoment.Door) is { } horse) yield return ShowBoughtHorse(horse);
            else if (hasPendingMarketing) OnPayoffComplete();
            else if (!IsAtRest) continue;
            else if (MenuDeepLinks.RunPending(this)) hasPendingUpsell = false;
            else if (hasPendingUpsell) ShowUpsell();
            else if (HasPendingReward) yield return GoToDailyReward();
            else if (m_TrophyFtux) yield return FairyTrophyFtux();
            else break;
        }
        if (!CustomSaveManager.Instance.HasViewedStable && !CarouselScrollItemController.HasBeenScrolled)
            NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_REACHED_CAROUSEL));
    }

    // Everything won has been shown: now the marketing, once per visit.
    void OnPayoffComplete()
    {
        hasPendingMarketing = false;
        m_MainMenuMarketing.PreLoadAdvertisement();
        m_MainMenuMarketing.ShowHubButton();
        m_MainMenuMarketing.ShowMainMenuMarketing();
    }

    // The fairy shows where to collect the first trophy. Once per visit is enough, as the horses have something to say too.
    IEnumerator FairyTrophyFtux()
    {
        bool hasArrived = false, isLineOver = false;
        float pointingTime = TrophyHintTime;
        FairyGuide?.MoveToTrophyAnchor(Space.World, false, () => hasArrived = true);
        while (!hasArrived || !IsIdle) yield return null;
        FairyGuide?.PlayPulseHint();
        NotifyObservers(VoiceoverEventHandler.BuildParameters(TROPHY_FTUX_VO, null, null, line =>
        {
            pointingTime += VoiceoverManager.Instance.GetSilentDuration(line);
            isLineOver = true;
        }));
        while (!isLineOver) yield return null;
        yield return Wait.Seconds(pointingTime);
        while (!IsIdle) yield return null;
        m_TrophyFtux = false;
        FairyGuide?.MoveAwayFromTrophyAnchor();
        yield return Wait.Seconds(AfterTrophyHintDelay);                                   // slow hands may still be on their way to the button
    }

    public void StartPayoff() => m_ScrollItemController.StartPayoff();
    public void UpdateHighScore() => m_ScrollItemController.UpdateHighScore();

    /// <summary>Zooms out after a return from the stable, starting with one frame up close.</summary>
    public void SnapZoom() => Run(SnapZoomDelay());

    IEnumerator SnapZoomDelay()
    {
        yield return null;
        BlockTouches(false);
        StableZoom?.Zoom(null, true);
        StableZoom?.Zoom();
    }

    public void Celebrate() => FairyGuide?.Celebrate(OnGainFocusMoveFairy);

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
        if (parameters?.ContainsKey(PARAM_REFRESH_CAROUSEL) == true) LockedItems?.ForceRefresh();
        PlayOrPauseVOs(true);
        RestartPresentations();
    }

    public override void LoseFocus(FlowParameters? parameters)
    {
        StopPresentations();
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
        StopPresentations();
        Reminder.Task = currentReminderTask = null;
        wasVisited = true;
        VelmoraAnalyticsUserProperties.EndCarouselTimer();
        VelmoraAnalyticsEvents.CloseCarousel(m_TransitionFlowAction);
        m_MainMenuMarketing.HideHubButton();
        if (PayoffController.IsInPayoff && !PayoffController.IsLoadingTreetop) PayoffController.DestroyPayoff();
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
        StopCoroutines();
    }
}
