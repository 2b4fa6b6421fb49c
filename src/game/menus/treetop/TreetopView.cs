using System.Collections;
using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Saving;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.Utilities;

namespace Velmora;

/// <summary>The great tree, which shows what was won on the rides. Part of the payoff after a ride; at other times a place to rest.</summary>
public partial class TreetopView : MainMenuTransitionView
{
    /// <summary>Views that are shown while the game starts.</summary>
    public static readonly IReadOnlyList<string> INTRO_VIDEO_VIEWS = ["INTRO", "NATIVE_MOVIE_PLAYER", "SPLASH", "FTUX_TRANSITION", "LANDING_PAGE"];

    public const string GameStart = "GameStart", Carousel = "Carousel", RunCompleted = "RunCompleted", EntryPointKey = "EntryPoint", RideEndView = "RIDE_END";
    public const string AMBIENT_BLEAK_KEY = "Bleak", AMBIENT_SUNNY_KEY = "Sunny";
    public const string BUD_BLOOM_VIEW = "BUD_BLOOM", TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TransitionController";
    public const float FAIRY_DELAY_TIME = 0.25f;
    const float WhiteoutTime = 1.25f, FairyOffsetX = 190, FairyOffsetY = 60;
    const float SlowDownTime = UI_FADE_TIME + 0.07f;                                       // the screenshot shows no half-faded UI
    const int FirstSunnyState = 2;                                                         // birds are heard from this stage on

    [Stored] public TreetopEvolution? m_TreetopEvolution;
    [Stored] public TreetopController m_TreetopController = null!;
    [Stored] public UIButton m_MainMenuButton = null!;
    [Stored] public Sound? m_FairyOut, m_BranchPayoffJingle, m_GameCompleteJingle, m_Clap;
    [Stored] public Sound? m_BleakStart, m_BleakLoop, m_BleakEnd, m_SunnyStart, m_SunnyLoop, m_SunnyEnd;
    [Stored] public ZoomParallaxController? m_PayoffZoomController;
    [Stored] public List<Particles> m_FinalPayoffParticles = [];
    [Stored] public Node? m_FairyGuidePayoffIdlePosition;
    [Stored] public Renderer? m_WhiteoutScreen;
    [Stored] public CameraScreenshot? m_BlurredScreenshot;
    [Stored] public CustomTimedLock? m_TimedLock;
    readonly Timer m_IntroScreenTimer = new(), m_FairyOutroTimer = new();
    readonly FlowParameters m_MainMenuParameters = [];
    string m_EntryPoint = "";
    RuntimeBlurChanger? m_Blur;
    Texture? m_BlurTexture;
    bool m_TreetopTransitionReady, m_FairyTransitionReady;

    public TreetopEvolution? TreetopEvolution => m_TreetopEvolution;
    public TreetopController TreetopController => m_TreetopController;
    public Texture? BlurTexture => m_BlurTexture;
    TreetopFairyGuideBehaviour? Fairy => m_FairyGuide as TreetopFairyGuideBehaviour;

    static string LastView => FlowManager.Current?.LastActiveViewKey ?? "";
    static string? LastAction => FlowManager.Current?.LastUsedActionKey;

    protected override void OnCreated()
    {
        base.OnCreated();
        Refresh();
        SetWhiteoutColor(default);
        if (LastView != "MAIN_MENU" || PayoffController.IsInPayoff) return;              // a payoff fades in from white instead
        InitializeTransitionController(TRANSITION_PREFAB_PATH, BaseTransitionController.eTransitionDirection.UP);
    }

    public void Refresh()
    {
        TimeHelper.DailyRewardReady = false;
        m_TimedLock?.Initialize(CustomSaveManager.Instance.NextDailyRewardTime);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        MenuDeepLinks.CancelPendingTree();
        VelmoraAnalyticsEvents.StartTimeTracker();
        m_TreetopEvolution?.Initialize();
        int state = m_TreetopEvolution != null ? m_TreetopEvolution.ProgressionState : CustomAchievementManager.Instance.GetProgressionState();
        m_TreetopController.Initialize(state, false);

        m_EntryPoint = INTRO_VIDEO_VIEWS.Contains(LastView) ? GameStart : LastView == RideEndView ? RunCompleted : Carousel;
        if (m_EntryPoint == GameStart) StartWhiteout();
        if (!PayoffController.IsInPayoff)
        {
            CustomAudioManager.Instance.PlayMainMenuMusic();
            if (state >= FirstSunnyState) AudioManager.Instance.PlayLoopingSFX(AMBIENT_SUNNY_KEY, m_SunnyStart, m_SunnyLoop, m_SunnyEnd, 1, true);
            else AudioManager.Instance.PlayLoopingSFX(AMBIENT_BLEAK_KEY, m_BleakStart, m_BleakLoop, m_BleakEnd, 1, true);
        }
        else if (PayoffController.IsFinale) m_PayoffZoomController?.Initialize();
    }

    protected override void OnViewOpened()
    {
        base.OnViewOpened();
        StoreExtensions.UpdateLockedItemCache();
        Refresh();
        Fairy?.Initialize();
        m_MainMenuButton.ButtonFiredResponse += OnMainMenuButtonFired;
        FlowManager.Current?.BackButtonReleased += OnMainMenuButtonFired;

        if (PayoffController.IsInPayoff)
        {
            if (PayoffController.IsFtuxPayoff && !SaveManager.Instance.Load(GameConstants.FREE_LOOP_COMPLETED_KEY, false))
                SaveManager.Instance.Save(GameConstants.FREE_LOOP_COMPLETED_KEY, true);
            if (PayoffController.PayoffAchievement is not null) PrepareNewFlower();
        }
        else
        {
            Fairy?.MoveToNextIdle(false);
            m_TreetopController.Pause(false);
        }
        DisplayUI(true);
        if (PayoffController.IsInPayoff && PayoffController.PayoffAchievement is null)
        {
            Fairy?.MoveToNextIdle(false);
            PayoffController.ResumePayoff();
            return;
        }
        if (GoToDailyReward()) return;
        m_MainMenuMarketing.PreLoadAdvertisement();
        m_MainMenuMarketing.ShowMainMenuMarketing();
    }

    // The flower opens in a popup, with a blurred screenshot of the tree behind it.
    void PrepareNewFlower()
    {
        m_TreetopController.HideNewFlower();
        if (Fairy is { } fairy)
        {
            var position = m_TreetopController.GetFairyPayoffPosition();
            fairy.IdleAtPosition(position.X, position.Y, position.Z + fairy.CurrentFairyPosition.Z, false);
        }
        m_Blur = m_BlurredScreenshot?.Node.Find<RuntimeBlurChanger>(includeInactive: true);
        if (m_Blur == null)
        {
            PresentNewFlower();
            return;
        }
        m_Blur.m_BlurComplete = OnBlurComplete;
        m_Blur.Blur();
        Host.ReuseLastFrame();                                              // hidden by the white transition of the payoff
    }

    public void OnBlurComplete() => Run(TakeBlurredScreenshot());

    // Waits a frame: a tree that was just loaded gets its light and size only then.
    IEnumerator TakeBlurredScreenshot()
    {
        yield return null;
        m_BlurredScreenshot!.TakeScreenshot(OnBlurScreenshotTaken);
    }

    public void OnBlurScreenshotTaken(Texture? texture)
    {
        m_BlurTexture = texture;
        m_Blur?.UnBlur();
        PresentNewFlower();
    }

    void PresentNewFlower()
    {
        m_TreetopController.ShowNewFlower();
        ResumePayoff();
    }

    public void ResumePayoff()
    {
        TouchManager.Instance.SuspendWhile(this, () => IsOnTop);
        PayoffController.ResumePayoff();
    }

    [Pausable] protected override void OnFrame()
    {
        m_FairyOutroTimer.Update();
        m_IntroScreenTimer.Update();
        CheckDailyReward();
    }

    /// <summary>Whatever covers the tree handles the back key itself.</summary>
    protected override void OnFocusLost()
    {
        base.OnFocusLost();
        FlowManager.Instance.BackButtonReleased -= OnMainMenuButtonFired;
    }

    protected override void OnFocusGain()
    {
        base.OnFocusGain();
        if (!isLeaving) FlowManager.Instance.BackButtonReleased += OnMainMenuButtonFired;
        Refresh();
        if (LastView == BUD_BLOOM_VIEW && PayoffController.IsInPayoff)
        {
            m_TreetopController.Pause(false);
            m_TreetopController.PlayBirdParticle();
            LandNewFlower();
        }
        else if (LastView == DAILY_BONUS_VIEW)
        {
            m_DailyRewardTransition = false;
            Fairy?.MoveToNextIdle(true);
        }
    }

    // Moves the fairy aside, to make room for the flower.
    void LandNewFlower()
    {
        if (m_TreetopController.LandNewFlower(PayoffController.ResumePayoff) is not { } screenPosition || CameraManager.Instance.GUICamera is not { } guiCamera
            || Fairy is not { } fairy) return;
        var position = guiCamera.ScreenToWorld(screenPosition with { Z = 0 });
        fairy.IdleAtPosition(position.X + (position.X < 0 ? FairyOffsetX : -FairyOffsetX), position.Y + FairyOffsetY, fairy.CurrentFairyPosition.Z, false);
    }

    protected override void OnViewClosed()
    {
        base.OnViewClosed();
        VelmoraAnalyticsEvents.CloseTreeScene(m_EntryPoint);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        (m_IntroScreenTimer.OnUpdate, m_IntroScreenTimer.OnDone) = (null, null);
        FlowManager.Current?.BackButtonReleased -= OnMainMenuButtonFired;
        m_Blur?.Enabled = false;
        Destroy(m_BlurTexture);
        AudioManager.Current?.StopLoopingSFX(AMBIENT_BLEAK_KEY, true);
        AudioManager.Current?.StopLoopingSFX(AMBIENT_SUNNY_KEY, true);
    }
}
