using Engine;
using Vorel.Patterns.Observer;
using Vorel.Pausing;
using Vorel.Utilities;

namespace Velmora;

/// <summary>"Turn the wheel": shown again and again until somebody does.</summary>
public class StableScrollWheelFtuxState : StableFtuxState
{
    public const float WAIT_TIME = 0.5f;

    [Stored] public Particles? m_Particles;
    [Stored] public bool m_MoveGuideOffScreenWhenDone = true;
    [Stored] public Node? m_IdleFairyTransform;
    readonly Timer m_WaitTimer = new(WAIT_TIME) { IsHandlingPauseManager = true };
    bool isShowing;
    StableFairyGuideBehaviour? Fairy => Tutorial.Alive()?.FairyGuide;

    public override void OnBegin()
    {
        base.OnBegin();
        if (StableFtuxContext.IsAllDone)
        {
            if (m_IdleFairyTransform != null) Fairy?.FadeInIdle(m_IdleFairyTransform.Position, false, null);
            return;
        }
        if (Fairy != null)
        {
            if (m_Particles != null) m_Particles.Play();
            Demonstrate();
            m_WaitTimer.OnDone = Demonstrate;
        }
        Tutorial.Alive()?.BubbleHintManager?.StartBubbleHints();
        Reminder.Task = VoiceoverResourcesData.WHEEL_HINT;
    }

    void Demonstrate()
    {
        isShowing = true;
        Fairy?.PlayScrollWheelAnimation(true, null);
    }

    public override void UpdateState()
    {
        m_WaitTimer.Update();
        if (!PauseManager.Instance.IsPaused && isShowing && Fairy is { IsPlaying: false } && !m_WaitTimer.IsStarted) m_WaitTimer.Start();
        if (Tutorial is { WaitingForLastVo: false } tutorial && StableFtuxContext.IsAllDone)
        {
            tutorial.SetCurrentState("");
            tutorial.StartHintManager(true);
        }
        base.UpdateState();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (!ReferenceEquals(CurrentContext.Alive()?.CurrentState, this)) return;
        if (subject is StableView && args is eStableFtuxStateId step)
        {
            if (step == eStableFtuxStateId.PURCHASE_ITEM)
            {
                m_WaitTimer.Stop();
                isShowing = false;
                Fairy?.StopHint(null, true);
                Fairy?.EnableFairyBody(false);
            }
            else if (step == eStableFtuxStateId.RETURN_FROM_PURCHASE_NO_ITEM || step == eStableFtuxStateId.TEACH_ACTIVITY)
            {
                Fairy?.EnableFairyBody(true);
                Demonstrate();
                m_WaitTimer.Stop();
            }
        }
        base.OnNotify(subject, args);
    }

    public override void OnEnd()
    {
        base.OnEnd();
        Reminder.Task = null;
        m_WaitTimer.Stop();
        m_WaitTimer.OnDone = null;
        isShowing = false;
        if (m_MoveGuideOffScreenWhenDone) Fairy?.MoveOffscreen(true);
        else Fairy?.StopHint(null, true);
    }
}
