using Vorel.Audio.Voiceovers;
using Vorel.UI.Scrollers;
using Vorel.Utilities;

namespace Velmora;

/// <summary>"Take this one": points at a thing on the shelf as long as that lies still.</summary>
public class ActivityTapTrayItemState : ActivityFtuxState
{
    public const float WAIT_TIME_HINT = 2;
    const float Breath = 1;                                                                 // between two who speak

    [Stored] public StableScrollItemController m_ScrollItemController = null!;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public bool m_WaitForPanels = true, m_SpeaksIntoSilence;                       // the second: unless somebody else says it
    [Stored] public int m_NumberOfScrollFinisedCallsToActiviate = 2;                        // frames: between two movements it may seem to lie still
    [Stored] public Vector3 m_OffsetFairyGuide = new(100, 0, -40), m_OffsetHint = new(0, 0, -10);
    int m_CurrentNumberOfScrollFinisedCalls;
    readonly Timer m_WaitTimer = new(WAIT_TIME_HINT);
    bool m_TrayAutoScrollStopped, isReminding;
    float silence;
    protected bool mayTurnTray;

    public override void OnBegin()
    {
        base.OnBegin();
        (mayTurnTray, m_TrayAutoScrollStopped, m_CurrentNumberOfScrollFinisedCalls, silence) = (true, false, 0, 0);
        m_WaitTimer.OnDone = PlayHint;
        m_PulseTapHint.OnDone = m_WaitTimer.Start;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_WaitTimer.Update();
        if (m_ActivityFtuxContext is { isActive: true }) SeeThatItIsSaid();
        bool liesStill = m_ScrollItemController.IsAtRest || !m_WaitForPanels;
        m_CurrentNumberOfScrollFinisedCalls = liesStill ? m_CurrentNumberOfScrollFinisedCalls + 1 : 0;
        if (liesStill && m_CurrentNumberOfScrollFinisedCalls < m_NumberOfScrollFinisedCallsToActiviate || liesStill == m_TrayAutoScrollStopped) return;
        m_TrayAutoScrollStopped = liesStill;
        if (liesStill) OnAutoScrollDone();
        else RemoveFairyAndHint();
    }

    protected virtual void OnAutoScrollDone()
    {
        SetUpFairyAndHint();
        if (!m_SpeaksIntoSilence) PlayVo();
    }

    // Somebody may have been interrupted, or have spoken of something else meanwhile.
    void SeeThatItIsSaid()
    {
        silence = VoiceoverManager.Instance.IsPlaying ? 0 : silence + Time.Delta;
        if (Reminder.IsAsking(m_VOName)) m_HasHeardVO = true;
        else if (silence < Breath) return;
        else if (!m_HasHeardVO) PlayVo();
        else
        {
            Reminder.Task = m_VOName;
            isReminding = true;
        }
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
        PlayHint();
    }

    // Nothing in sight is within reach: the shelf turns to what is free, and its rest brings us back here. Without that she only looks on.
    void LookForMore()
    {
        var tray = m_ScrollItemController;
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
        var middle = m_ScrollItemController.GetSelectedComponent();
        if (middle is not StableBaseTrayItem { Purchased: false } forSale) return middle;
        return FirstSeen(isOwned: true) ?? (forSale.IsWithinReach ? middle : FirstSeen(isOwned: false));
    }

    protected ScrollDataItem? FirstSeen(bool isOwned) => m_ScrollItemController.ScrollData?.ComponentList.Find(it =>
        it is StableBaseTrayItem { IsWithinReach: true } thing && thing.Purchased == isOwned && m_ScrollItemController.ShowsNow(thing));

    void PlayHint()
    {
        m_PulseTapHint.Node.Active = true;
        m_PulseTapHint.StartHint();
    }

    void RemoveFairyAndHint()
    {
        mayTurnTray = false;                                                                // somebody looks at what lies there
        StopRing();
        Fairy?.FairyGuideFadeOut(null, true);
    }

    void StopRing()
    {
        m_WaitTimer.Stop();
        m_PulseTapHint.StopHint(false);
        m_PulseTapHint.Node.Active = false;
    }

    public override void StartEndingSequence(Action? onDone)
    {
        StopRing();
        m_PulseTapHint.OnDone = null;
        if (isReminding) Reminder.End(m_VOName);
        isReminding = false;
        base.StartEndingSequence(onDone);
    }
}

/// <summary>The first piece of armour that is still to be had.</summary>
public class ActivityArmorTapTrayItemState : ActivityTapTrayItemState
{
    const float Speed = 1000;

    protected override ScrollDataItem? ThingToTap() => FirstSeen(isOwned: false) ?? base.ThingToTap();

    protected override void OnAutoScrollDone()
    {
        if (mayTurnTray && FirstForSale is { } it && !m_ScrollItemController.ShowsNow(it)) OnScrollToNonPurchaseFinished();
        else base.OnAutoScrollDone();
        mayTurnTray = false;
    }

    ScrollDataItem? FirstForSale => m_ScrollItemController.ScrollData?.ComponentList.Find(it => it is StableBaseTrayItem { Purchased: false });

    public void OnScrollToNonPurchaseFinished()
    {
        if (FirstForSale is { } it) m_ScrollItemController.ScrollTo(Speed, it.ItemID!, true, false);
    }
}
