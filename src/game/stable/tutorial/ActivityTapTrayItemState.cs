using Vorel.Patterns.Observer;
using Vorel.UI.Scrollers;
using Vorel.Utilities;

namespace Velmora;

/// <summary>"Take this one": points at the thing in the middle of the shelf, once the shelf has come to rest.</summary>
public class ActivityTapTrayItemState : ActivityFtuxState
{
    public const float WAIT_TIME_HINT = 2;

    [Stored] public StableScrollItemController? m_ScrollItemController;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public bool m_WaitForPanels = true;
    [Stored] public int m_NumberOfScrollFinisedCallsToActiviate = 2;
    [Stored] public Vector3 m_OffsetFairyGuide = new(100, 0, -40), m_OffsetHint = new(0, 0, -10);
    protected int m_CurrentNumberOfScrollFinisedCalls;
    readonly Timer m_WaitTimer = new(WAIT_TIME_HINT);
    bool m_TrayAutoScrollStopped, mayTurnTray;

    bool IsTrayAtRest => m_ScrollItemController is { IsAtRest: true };

    public override void OnBegin()
    {
        base.OnBegin();
        mayTurnTray = true;
        string? previous = Lesson?.PreviousStateId;
        bool isSettled = !m_WaitForPanels || m_TrayAutoScrollStopped || IsTrayAtRest;       // a shelf at rest tells nothing more
        if (isSettled || previous == eStableFtuxStateId.PURCHASE_ITEM.Value || previous == eStableFtuxStateId.TEACH_ACTIVITY.Value) OnAutoScrollDone();
    }

    protected virtual void OnAutoScrollDone()
    {
        SetUpFairyAndHint();
        PlayVo();
    }

    public override void OnNotify(ISubject subject, object args)
    {
        if (IsCurrent && subject is StableItemManager && args is string news)
            switch (news)
            {
                case StableHintManager.USER_ACTIVE_DRAG or StableHintManager.USER_ACTIVE_DRAG_SCROLLER: RemoveFairyAndHint(); break;
                case StableHintManager.USER_INACTIVE or StableHintManager.USER_INACTIVE_SCROLLER: OnTrayRests(); break;
            }
        base.OnNotify(subject, args);
    }

    void OnTrayRests()
    {
        m_CurrentNumberOfScrollFinisedCalls++;
        bool isSettled = m_CurrentNumberOfScrollFinisedCalls >= m_NumberOfScrollFinisedCallsToActiviate || IsTrayAtRest;
        if (isSettled && !m_TrayAutoScrollStopped)
        {
            m_TrayAutoScrollStopped = true;
            OnAutoScrollDone();
        }
        else if (isSettled || !m_WaitForPanels) SetUpFairyAndHint();
    }

    void SetUpFairyAndHint()
    {
        if (ThingToTap()?.ToBeDisplayed is not { } thing)
        {
            LookForMore();
            return;
        }
        m_PulseTapHint.Node.Position = thing.Position + m_OffsetHint;
        Fairy?.PlayPointAt(thing.Position + m_OffsetFairyGuide, FairyGuideContext.ePointDirection.LEFT, true, null);
        m_PulseTapHint.OnDone = m_WaitTimer.Start;
        m_WaitTimer.OnDone = PlayHint;
        PlayHint();
    }

    // Nothing in sight is within reach: the shelf turns to what is free, and its rest brings us back here. Without that she only looks on.
    void LookForMore()
    {
        if (m_ScrollItemController is not { } tray) return;
        if (mayTurnTray && tray.ScrollData?.ComponentList.Find(it => it is StableBaseTrayItem { Purchased: true }) is StableBaseTrayItem free)
        {
            mayTurnTray = false;
            tray.Present(tray.CurrentActivity, free);
        }
        else if (tray.GetSelectedComponent()?.ToBeDisplayed is { } middle) Fairy?.FadeInIdle(middle.Position + m_OffsetFairyGuide, true, null);
    }

    /// <summary>What lies in the middle; but a first try should cost nothing, if something on the shelf is free. Never what the purse cannot pay.</summary>
    protected virtual ScrollDataItem? ThingToTap()
    {
        var middle = m_ScrollItemController?.GetSelectedComponent();
        if (middle is not StableBaseTrayItem { Purchased: false } forSale) return middle;
        return FirstSeen(isOwned: true) ?? (forSale.IsWithinReach ? middle : FirstSeen(isOwned: false));
    }

    protected ScrollDataItem? FirstSeen(bool isOwned) => m_ScrollItemController?.ScrollData?.ComponentList.Find(it =>
        it is StableBaseTrayItem { IsWithinReach: true } thing && thing.Purchased == isOwned && m_ScrollItemController.ShowsNow(thing));

    void PlayHint()
    {
        m_PulseTapHint.Node.Active = true;
        m_PulseTapHint.StartHint();
    }

    void RemoveFairyAndHint()
    {
        mayTurnTray = false;                                                                // somebody looks at what lies there
        m_PulseTapHint.StopHint();
        m_PulseTapHint.Node.Active = false;
        Fairy?.FairyGuideFadeOut(null, true);
        m_WaitTimer.Stop();
        m_WaitTimer.OnDone = null;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_WaitTimer.Update();
    }

    public override void StartEndingSequence(Action? onDone)
    {
        m_WaitTimer.Stop();
        (m_PulseTapHint.OnDone, m_WaitTimer.OnDone) = (null, null);
        m_PulseTapHint.StopHint();
        m_PulseTapHint.Node.Active = false;
        base.StartEndingSequence(onDone);
    }

    public override void Reset() => m_CurrentNumberOfScrollFinisedCalls = 0;
}

/// <summary>The first piece of armour that is still to be had.</summary>
public class ActivityArmorTapTrayItemState : ActivityTapTrayItemState
{
    const float Speed = 1000;

    public override void OnNotify(ISubject subject, object args)
    {
        if (IsCurrent && subject is StableScrollItemController && args is StableScrollItemController.DATA_PANEL_SHOW) OnScrollToNonPurchaseFinished();
        else base.OnNotify(subject, args);
    }

    protected override ScrollDataItem? ThingToTap() => FirstSeen(isOwned: false) ?? base.ThingToTap();

    public void OnScrollToNonPurchaseFinished()
    {
        if (m_ScrollItemController?.ScrollData is { } data
            && data.ComponentList.FindIndex(it => it is StableBaseTrayItem { Purchased: false }) is >= 0 and var index)
            m_ScrollItemController.ScrollTo(Speed, index, true, false);
        m_CurrentNumberOfScrollFinisedCalls = m_NumberOfScrollFinisedCallsToActiviate;
    }
}
