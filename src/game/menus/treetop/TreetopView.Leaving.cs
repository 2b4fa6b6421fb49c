// The whiteout at the start, the daily reward, the payoff's steps at the tree, and the way to the main menu.
using Vorel.Audio;
using Vorel.Flow;
using Vorel.Types.Coroutines;

namespace Velmora;

public partial class TreetopView
{
    public const string DAILY_BONUS_VIEW = "DAILY_BONUS", DAILY_BONUS_LOCATION = "DAILY_BONUS", DAILY_BONUS_ACTION = "GO_TO_DAILY_BONUS",
        DAILY_BONUS_VIEW_NAME = "DailyBonusPopup";

    bool m_DailyRewardTransition, isLeaving, isFinalPayoffOver;

    // Asks the schedule too: the lock may still hold the time from before the clock was known.
    public bool IsRewardReady => m_TimedLock is { IsUnlocked: true } && DailyRewardSchedule.IsReady;

    void SetWhiteoutColor(Color color) => m_WhiteoutScreen?.Material.Tint = color;

    void StartWhiteout()
    {
        if (m_WhiteoutScreen == null) return;
        (m_IntroScreenTimer.OnUpdate, m_IntroScreenTimer.OnDone) = (OnScreenTimerUpdate, OnScreenTimerDone);
        SetWhiteoutColor(new(1, 1, 1));
        m_WhiteoutScreen.Node.Active = true;
        m_IntroScreenTimer.Start(WhiteoutTime);
    }

    public void OnScreenTimerUpdate() => SetWhiteoutColor(new(1, 1, 1, InterpolateValue.CircOut(1 - m_IntroScreenTimer.Ratio, 1, 0)));

    public void OnScreenTimerDone()
    {
        OnScreenTimerUpdate();
        m_WhiteoutScreen!.Node.Active = false;
    }

    void CheckDailyReward()
    {
        if (m_DailyRewardTransition) return;
        TimeHelper.DailyRewardReady = m_TimedLock is { IsUnlocked: true };
        if (TimeHelper.DailyRewardReady) GoToDailyReward();
    }

    public void SetRewardReady() => TimeHelper.DailyRewardReady = true;

    /// <summary>Opens the daily reward if it is ready, but only for players who came to look at the tree.</summary>
    public bool GoToDailyReward()
    {
        bool cameToLook = INTRO_VIDEO_VIEWS.Contains(LastView) || LastAction == GameConstants.GO_TO_TREETOP_DAILY_BONUS_ACTION;
        if (!cameToLook || !CanInteract || !CustomSaveManager.Instance.HasCompletedNewFtux || !IsRewardReady) return false;
        m_MainMenuMarketing.PreloadDailyBonus(DAILY_BONUS_LOCATION);
        m_DailyRewardTransition = FlowManager.Instance.TriggerAction(DAILY_BONUS_ACTION, new() { [EntryPointKey] = m_EntryPoint });
        if (m_DailyRewardTransition) Fairy?.MoveOffscreen(null);
        return m_DailyRewardTransition;
    }

    // True while nothing covers the tree and the player is not leaving.
    bool CanInteract => !isLeaving && IsIdle;

    /// <summary>False during a payoff, which continues by itself. Only the final celebration waits for the player.</summary>
    public bool CanLeave => !PayoffController.IsInPayoff || isFinalPayoffOver;

    public void OnMainMenuButtonFired()
    {
        if (!CanInteract) return;
        if (PayoffController.IsInPayoff)
        {
            if (isFinalPayoffOver) ResumePayoff();                                        // earlier it would end the celebration before it begins
            return;
        }
        GoHome();
    }

    protected override bool GoHome()
    {
        if (PayoffController.IsInPayoff) return false;
        if (isLeaving) return true;
        isLeaving = true;
        FlowManager.Instance.PreloadAction(GO_TO_MAIN_MENU_ACTION);
        Refresh();
        m_MainMenuButton.ButtonFiredResponse -= OnMainMenuButtonFired;
        FlowManager.Instance.BackButtonReleased -= OnMainMenuButtonFired;
        AudioManager.Instance.PlaySFX(m_Clap);
        m_MainMenuButton.Node.Active = false;
        if (m_IntroScreenTimer.IsStarted) m_IntroScreenTimer.Stop();
        if (Node.Find<FairyGuideTouchHint>() is { } hint) hint.PlayTouchRipple();
        m_FairyOutroTimer.OnDone = TriggerTransition;
        m_FairyOutroTimer.Start(FAIRY_DELAY_TIME);
        return true;
    }

    /// <summary>Last step of the payoff at the tree: grows the tree if it has reached a new stage, then goes to the main menu.</summary>
    public void TriggerEvolution()
    {
        if (m_TreetopEvolution is not { HasEvolution: true })
        {
            TriggerTransition();
            return;
        }
        m_TreetopEvolution.StartEvolution(TriggerTransition);
        AudioManager.Instance.PlaySFX(m_FairyOut);
    }

    public void TriggerTransition()
    {
        isLeaving = true;
        FlowManager.Current?.BackButtonReleased -= OnMainMenuButtonFired;
        if (Fairy is { FairyGuide: not null } fairy) fairy.MoveOffscreen(OnFairyTransitionReady);
        else m_FairyTransitionReady = true;
        DisplayUI(false);
        this.StartStoppableCoroutine(m_TreetopController.GradualPause(SlowDownTime, OnTreetopTransitionReady), true);
    }

    public void OnTreetopTransitionReady()
    {
        m_TreetopTransitionReady = true;
        GoToMainMenu();
    }

    public void OnFairyTransitionReady()
    {
        m_FairyTransitionReady = true;
        GoToMainMenu();
    }

    public void GoToMainMenu()
    {
        if (m_TreetopTransitionReady && m_FairyTransitionReady) TakeScreenshot();
    }

    protected override void OnScreenshotTaken(Texture? texture)
    {
        base.OnScreenshotTaken(texture);
        if (texture != null) m_MainMenuParameters[VelMoraLoadingScreen.LOADING_SCREEN_SHOT] = texture;
        FlowManager.Instance.TriggerAction(GO_TO_MAIN_MENU_ACTION, m_MainMenuParameters);
    }

    public void StartBranchCompletePayoff()
    {
        CustomAudioManager.Instance.PlayJingle(PayoffController.IsFinale ? m_GameCompleteJingle : m_BranchPayoffJingle);
        CustomAudioManager.Instance.PlayMainMenuMusic();                                  // starts after the jingle
        m_TreetopController.StartBranchCompletePayoff();
    }

    public void StartFinalPayoff()
    {
        DisplayUI(false);
        m_PayoffZoomController?.StartSequence(null);
        StartBranchCompletePayoff();
        foreach (var firework in m_FinalPayoffParticles) firework.Play();
        if (m_FairyGuidePayoffIdlePosition is { Position: var position }) Fairy?.IdleAtPosition(position.X, position.Y, position.Z, false);
    }

    public void EndFinalPayoff()
    {
        isFinalPayoffOver = true;
        DisplayUI(true);
        Fairy?.MoveToNextIdle(true);
    }
}
