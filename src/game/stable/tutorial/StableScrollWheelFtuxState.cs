using Vorel.Patterns.Observer;
using Vorel.Pausing;
using Vorel.UI.Scrollers.Draggable;
using Vorel.Utilities;
using static Velmora.ActivityScrollableObject;

namespace Velmora;

/// <summary>"Turn the wheel": shown again and again until somebody does.</summary>
public class StableScrollWheelFtuxState : StableFtuxState
{
    public const float WAIT_TIME = 0.5f;

    [Stored] public Particles? m_Particles;
    [Stored] public bool m_MoveGuideOffScreenWhenDone = true;
    [Stored] public Node? m_IdleFairyTransform;
    [Stored] public EmberMiniGameController? m_EmberGame;
    [Stored] public List<StableTouchableGameController> m_Hands = [];
    [Stored] public ActivityRotationScroller? m_Wheel;
    [Stored] public int m_Rounds = 2;                                                       // then she turns it herself
    readonly Timer m_WaitTimer = new(WAIT_TIME) { IsHandlingPauseManager = true };
    bool isShowing;
    int shown;
    StableFairyGuideBehaviour? Fairy => Tutorial?.FairyGuide;

    public override void OnBegin()
    {
        base.OnBegin();
        shown = 0;
        if (StableFtuxContext.IsAllDone)
        {
            if (m_IdleFairyTransform != null) Fairy?.FadeInIdle(m_IdleFairyTransform.Position, false, null);
            return;
        }
        if (Fairy != null)
        {
            m_Particles?.Play();
            Demonstrate();
            m_WaitTimer.OnDone = Demonstrate;
        }
        Tutorial?.BubbleHintManager?.StartBubbleHints();
        Reminder.Task = VoiceoverResourcesData.WHEEL_HINT;
    }

    static bool IsKnown(eActivity activity) => StableSaveManager.Instance is var known && activity switch
    {
        eActivity.BRUSH => known.BrushFtuxComplete, eActivity.FOOD => known.FoodFtuxComplete,
        eActivity.DECOR => known.DecorFtuxComplete, eActivity.ARMOR => known.ArmorFtuxComplete, _ => true,
    };

    void Demonstrate()
    {
        if (shown++ == m_Rounds && m_Wheel != null && m_Wheel.Elements.OfType<ActivityScrollableObject>()
            .FirstOrDefault(it => !IsKnown(it.ActivityName)) is { } petal)
        {
            m_Wheel.Choose(petal);
            return;
        }
        isShowing = true;
        Fairy?.PlayScrollWheelAnimation(true, null);
    }

    // Embers float, or a brush waits: the wheel has time.
    bool GivesWay()
    {
        if (m_EmberGame is not { Exists: true } game || (!game.isPlayingGame() && !m_Hands.Exists(it => it.IsItemWanted))) return false;
        if (isShowing) Fairy?.StopHint(null, false);
        isShowing = false;
        m_WaitTimer.Restart();
        return true;
    }

    public override void UpdateState()
    {
        if (GivesWay())
        {
            base.UpdateState();
            return;
        }
        if (!Input.IsIdle || TransformableController.IsSizing) shown = 0;                   // who is busy needs no help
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
        if (!ReferenceEquals(CurrentContext?.CurrentState, this)) return;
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
