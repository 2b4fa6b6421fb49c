// Steps at the great tree: the flower of this ride, new branches, a branch or the whole tree in bloom.
using System.Collections;
using Vorel.Achievements;
using Vorel.Audio;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Flow;
using Vorel.TouchInput;
using Vorel.Utilities;
using Step = Velmora.eStoryModeSuccessPayoffStateId;

namespace Velmora;

public sealed class StoryModeSuccessPayoffLoadTreetopState : StoryModeSuccessPayoffState
{
    const string TreetopKey = "TREETOP";

    public override void OnBegin()
    {
        base.OnBegin();
        if (m_PayoffContext.Achievement is not null) AudioManager.Instance.StopMusic();       // the flower has its own music
        m_PayoffContext.FadeToWhite(() => Run(GoToTree()));
    }

    // Waits for the hub, the page with other games, to close: no flower opens beneath it.
    static IEnumerator GoToTree()
    {
        while (TouchManager.Current is { IsFullyBlocked: true }) yield return null;
        FlowManager.Instance.TriggerAction("GO_TO_TREETOP");
    }

    // Repeats the last frame while the white still hides the tree and the blurred screenshot is taken.
    public override void UpdateState()
    {
        base.UpdateState();
        if (CurrentView is TreetopView { State: ViewStateId.Opened }) Host.ReuseLastFrame();
    }

    /// <summary>Ignores the ride end view, which may still call this while it closes.</summary>
    public override void ResumeState()
    {
        if (CurrentView?.Key == TreetopKey) IsDone = true;
    }

    public override string GetNextStateId() => m_PayoffContext.Achievement is not null ? Step.BUD_BLOOM_STATE
        : PendingMoments.Contains(eMoment.Growth) ? Step.TRANSITION_TO_CAROUSEL_STATE : Step.NEW_BRANCHES_STATE;
}

public sealed class StoryModeSuccessPayoffBudBloomState : StoryModeSuccessPayoffState
{
    const float CONTINUE_DELAY = 0.5f;

    readonly Timer m_Timer = new();
    int m_ResumeIndex;

    public override void OnBegin()
    {
        base.OnBegin();
        m_ResumeIndex = 0;
        m_Timer.OnDone = () => IsDone = true;
        FlowParameters parameters = [];
        if (CurrentView is TreetopView { BlurTexture: { } texture }) parameters[BudBloomView.PARAM_BLUR_TEXTURE] = texture;
        FlowManager.Instance.TriggerAction("GO_TO_BUD_BLOOM", parameters);
    }

    /// <summary>Called when the popup has opened, and again when it has closed.</summary>
    public override void ResumeState()
    {
        if (m_ResumeIndex++ == 0) m_PayoffContext.FadeFromWhite(null);
        else if (!m_Timer.IsStarted) m_Timer.Start(CONTINUE_DELAY);
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_ResumeIndex == 0 && !IsDone) Host.ReuseLastFrame();            // the flower appears behind the white
        m_Timer.Update();
    }

    public override void Skip() => SkipAndFinish();

    public override string GetNextStateId()
    {
        if (HasSkipped) return Step.LOAD_MAIN_MENU_STATE;
        if (m_PayoffContext.Achievement is null) return Step.TRANSITION_TO_CAROUSEL_STATE;
        if (PayoffController.IsFinale) return Step.GAME_COMPLETE_STATE;
        return CustomAchievementManager.Instance.AreAllAchievementsEarned(m_PayoffContext.CharacterId) ? Step.BRANCH_COMPLETE_STATE : Step.TRANSITION_TO_CAROUSEL_STATE;
    }
}

public sealed class StoryModeSuccessNewBranchesState : StoryModeSuccessPayoffState
{
    const string NEW_BRANCH_REVEAL_VO = "NEW_BRANCH_REVEAL_VO";
    const float TIMER_TIME = 2;

    readonly Timer m_Timer = new();

    public override void OnBegin()
    {
        base.OnBegin();
        m_Timer.OnDone = () => IsDone = true;
        m_PayoffContext.FadeFromWhite(ShowBranches);
    }

    void ShowBranches()
    {
        NotifyObservers(VoiceoverEventHandler.BuildParameters(NEW_BRANCH_REVEAL_VO));
        if (CurrentView is TreetopView tree)
        {
            tree.TreetopController.ShowBranches();
            m_Timer.Start(TIMER_TIME);
        }
        else IsDone = true;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_Timer.Update();
    }

    public override string GetNextStateId() => Step.TRANSITION_TO_CAROUSEL_STATE;
}

public sealed class StoryModeSuccessPayoffBranchCompleteState : StoryModeSuccessPayoffState
{
    const string BRANCH_COMPLETE_VO = "BRANCH_COMPLETE_VO";
    const float MaxCelebrationTime = 15, PostSpeechDelay = 0.4f;

    readonly Timer m_Timer = new();

    /// <summary>Plays the lights and their music, then the fairy's speech, then goes home.</summary>
    public override void OnBegin()
    {
        base.OnBegin();
        (CurrentView as TreetopView)?.StartBranchCompletePayoff();
        m_Timer.OnDone = () => IsDone = true;
        m_Timer.Start(MaxCelebrationTime);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(BRANCH_COMPLETE_VO, null, null, _ => m_Timer.Start(PostSpeechDelay)));
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_Timer.Update();
    }

    public override string GetNextStateId() => Step.TRANSITION_TO_CAROUSEL_STATE;
}

/// <summary>Every flower of every horse is open. The player decides when to leave.</summary>
public sealed class StoryModeSuccessPayoffGameCompleteState : StoryModeSuccessPayoffState
{
    const string EVENT_GAME_COMPLETE = "EventGameComplete";
    const float MaxCelebrationTime = 35;

    readonly Timer timeout = new();
    bool hasSpoken;

    public override void OnBegin()
    {
        base.OnBegin();
        hasSpoken = false;
        (CurrentView as TreetopView)?.StartFinalPayoff();
        TouchManager.Instance.SuspendWhile(this, () => !hasSpoken);
        timeout.OnDone = () => OnVoiceoverEnded(null);
        timeout.Start(MaxCelebrationTime);
        NotifyObservers(VoiceoverEventHandler.BuildParameters(EVENT_GAME_COMPLETE, null, null, OnVoiceoverEnded));
    }

    // Also runs if nothing was said: without touches the player could never leave.
    void OnVoiceoverEnded(VoiceoverResource? voiceover)
    {
        if (hasSpoken || !Exists) return;
        hasSpoken = true;
        PendingMoments.Remove(eMoment.Finale, m_PayoffContext.CharacterId);
        PendingMoments.Remove(eMoment.Feast, m_PayoffContext.CharacterId);
        timeout.Stop();
    }

    // A popup may cover the tree when the fairy has finished. The way home opens as soon as it is gone.
    public override void UpdateState()
    {
        base.UpdateState();
        timeout.Update();
        if (hasSpoken && CurrentView is TreetopView { CanLeave: false } tree) tree.EndFinalPayoff();
    }

    public override void ResumeState() => IsDone = true;

    public override void OnEnd()
    {
        base.OnEnd();
        hasSpoken = true;
    }

    public override string GetNextStateId() => Step.TRANSITION_TO_CAROUSEL_STATE;
}

/// <summary>Shows the daily reward in place of a flower.</summary>
public sealed class StoryModeSuccessPayoffLoadTreetopDailyBonusState : StoryModeSuccessPayoffState
{
    const string GO_TO_DAILY_BONUS = "GO_TO_DAILY_BONUS";

    public override void OnBegin()
    {
        base.OnBegin();
        if (CurrentView is BudBloomView) FlowManager.Instance.TriggerAction("CLOSE");
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (CurrentView is TreetopView) FlowManager.Instance.TriggerAction(GO_TO_DAILY_BONUS);
        else if (CurrentView is DailyBonusPopupView) IsDone = true;
    }

    public override string GetNextStateId() => Step.DAILY_BONUS_STATE;
}

public sealed class StoryModeSuccessDailyBonusState : StoryModeSuccessPayoffState
{
    public override void UpdateState()
    {
        base.UpdateState();
        if (CurrentView is not DailyBonusPopupView) IsDone = true;
    }

    public override string GetNextStateId() => Step.TRANSITION_TO_CAROUSEL_STATE;
}
