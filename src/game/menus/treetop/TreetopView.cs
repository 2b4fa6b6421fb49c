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

/// <summary>The great tree: what grew on the rides. After a ride the payoff leads through it; at other times it is a place to rest.</summary>
public partial class TreetopView : MainMenuTransitionView
{
    /// <summary>The screens that a start of the game passes through.</summary>
    public static readonly IReadOnlyList<string> INTRO_VIDEO_VIEWS = ["INTRO", "NATIVE_MOVIE_PLAYER", "SPLASH", "FTUX_TRANSITION", "LANDING_PAGE"];

    public const string GameStart = "GameStart", Carousel = "Carousel", RunCompleted = "RunCompleted", EntryPoint = "EntryPoint", RideEndView = "RIDE_END";
    public const string AMBIENT_BLEAK_KEY = "Bleak", AMBIENT_SUNNY_KEY = "Sunny";
    public const string BUD_BLOOM_VIEW = "BUD_BLOOM", TRANSITION_PREFAB_PATH = "Prefabs/MainMenu/Transition/TransitionController";
    public const float FAIRY_DELAY_TIME = 0.25f;
    const float WhiteoutTime = 1.25f, SlowDownTime = 0.5f, FairyBeside = 190, FairyAbove = 60;
    const int InLeaf = 2;                                                                  // from this stage on birds are heard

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
        Whiten(default);
        if (LastView != "MAIN_MENU" || PayoffController.IsInPayoff) return;              // a flower that waited comes through the white
        DisplayUI(false, immediate: true);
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
        HouseLinks.ForgetTree();
        VelmoraAnalyticsEvents.StartTimeTracker();
        m_TreetopEvolution?.Initialize();
        int state = m_TreetopEvolution != null ? m_TreetopEvolution.ProgressionState : CustomAchievementManager.Instance.GetProgressionState();
        m_TreetopController.Initialize(state, false);

        m_EntryPoint = INTRO_VIDEO_VIEWS.Contains(LastView) ? GameStart : LastView == RideEndView ? RunCompleted : Carousel;
        if (m_EntryPoint == GameStart) StartWhiteout();
        if (!PayoffController.IsInPayoff)
        {
            CustomAudioManager.Instance.PlayMainMenuMusic();
            if (state >= InLeaf) AudioManager.Instance.PlayLoopingSFX(AMBIENT_SUNNY_KEY, m_SunnyStart, m_SunnyLoop, m_SunnyEnd, 1, true);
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
            if (PayoffController.PayoffAchievement is not null) WaitAtNewFlower();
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

    // The flower opens in a popup: a soft picture of the tree lies behind it.
    void WaitAtNewFlower()
    {
        m_TreetopController.AwaitNewFlower();
        if (Fairy is { } fairy)
        {
            var place = m_TreetopController.GetFairyPayoffPosition();
            fairy.IdleAtPosition(place.X, place.Y, place.Z + fairy.CurrentFairyPosition.Z, false);
        }
        m_Blur = m_BlurredScreenshot?.Node.Find<RuntimeBlurChanger>(inactive: true);
        if (m_Blur == null)
        {
            PresentNewFlower();
            return;
        }
        m_Blur.m_BlurComplete = OnBlurComplete;
        m_Blur.Blur();
        Host.KeepPicture();                                                 // nobody sees it through the white
    }

    public void OnBlurComplete() => Run(TakeSoftPicture());

    // The tree that has just come gets its light and size in the next frame.
    IEnumerator TakeSoftPicture()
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
        TouchManager.Instance.RestWhile(this, () => IsInFront);
        PayoffController.ResumePayoff();
    }

    [Pausable] protected override void OnFrame()
    {
        m_FairyOutroTimer.Update();
        m_IntroScreenTimer.Update();
        WatchDailyReward();
    }

    /// <summary>What lies on the tree answers the back key itself.</summary>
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
            WatchNewFlower();
        }
        else if (LastView == DAILY_BONUS_VIEW)
        {
            m_DailyRewardTransition = false;
            Fairy?.MoveToNextIdle(true);
        }
    }

    // The fairy makes room for it.
    void WatchNewFlower()
    {
        if (m_TreetopController.LandNewFlower(PayoffController.ResumePayoff) is not { } seen || CameraManager.Instance.GUICamera is not { } signs
            || Fairy is not { } fairy) return;
        var place = signs.FromScreen(seen with { Z = 0 });
        fairy.IdleAtPosition(place.X + (place.X < 0 ? FairyBeside : -FairyBeside), place.Y + FairyAbove, fairy.CurrentFairyPosition.Z, false);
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
