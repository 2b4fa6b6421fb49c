using Vorel.UI.Scrollers.Draggable;
using Vorel.Utilities;

namespace Velmora;

/// <summary>"Turn the wheel": repeated until the player does.</summary>
public class StableScrollWheelFtuxState : StableFtuxState
{
    public const float WAIT_TIME = 0.5f;

    [Stored] public Particles? m_Particles;
    [Stored] public bool m_MoveGuideOffScreenWhenDone = true;
    [Stored] public Node m_IdleFairyTransform = null!;
    [Stored] public ActivityRotationScroller m_Wheel = null!;
    [Stored] public int m_Rounds = 2, m_RoundsWhileChoosing = 8;                            // then the fairy turns it herself
    readonly Timer m_WaitTimer = new(WAIT_TIME);
    int demonstrationCount;

    StableFairyGuideBehaviour? Fairy => m_StableFTUXContext?.FairyGuide;

    public override void OnBegin()
    {
        base.OnBegin();
        demonstrationCount = 0;
        Reminder.Task = VoiceoverResourcesData.WHEEL_HINT;
        m_Particles?.Play();
        m_WaitTimer.OnDone = Demonstrate;
        Demonstrate();
    }

    void Demonstrate()
    {
        int rounds = m_StableFTUXContext is { IsChoosing: true } ? m_RoundsWhileChoosing : m_Rounds;
        if (demonstrationCount++ < rounds || m_StableFTUXContext is { IsBrowsing: true }) Fairy?.PlayScrollWheelAnimation(true, null);
        else if (m_Wheel.Elements.OfType<ActivityScrollableObject>().Where(IsNew).MinBy(it => m_StableFTUXContext?.GetPriority(it.ActivityName)) is { } petal)
            m_Wheel.Select(petal);
    }

    bool IsNew(ActivityScrollableObject petal) => CurrentContext.GetState(petal.ActivityName.ToString()) is StableFtuxState { IsDue: true };

    public override void UpdateState()
    {
        if (!Input.IsIdle || TransformableController.IsHoldingScalable) demonstrationCount = 0;  // a busy player needs no help
        m_WaitTimer.Update();
        if (!m_WaitTimer.IsStarted && Fairy is { IsPlaying: false }) m_WaitTimer.Start();
    }

    public override void OnEnd()
    {
        Reminder.End(VoiceoverResourcesData.WHEEL_HINT);
        m_WaitTimer.Stop();
        Fairy?.FairyGuideFadeOut(null, true);
        if (m_MoveGuideOffScreenWhenDone) Fairy?.MoveOffscreen(true);
        else Fairy?.SetFairyAtTransform(m_IdleFairyTransform);
        base.OnEnd();
    }
}
