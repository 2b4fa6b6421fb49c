using Vorel.Audio.Voiceovers;
using Vorel.UI.Scrollers;
using Vorel.Utilities;

namespace Velmora;

/// <summary>"Take this one": points at an item on the shelf while it is at rest.</summary>
public class ActivityTapTrayItemState : ActivityFtuxState
{
    public const float WAIT_TIME_HINT = 2;
    const float VoiceDelay = 1;                                                             // seconds between two lines

    [Stored] public StableScrollItemController m_ScrollItemController = null!;
    [Stored] public PulseTapHint m_PulseTapHint = null!;
    [Stored] public bool m_WaitForPanels = true, m_WaitsForSilence;                         // the second: speaks only if no other line plays
    [Stored] public int m_NumberOfScrollFinisedCallsToActiviate = 2;                        // frames; between two movements it may seem to be at rest
    [Stored] public Vector3 m_OffsetFairyGuide = new(100, 0, -40), m_OffsetHint = new(0, 0, -10);
    int m_CurrentNumberOfScrollFinisedCalls;
    readonly Timer m_WaitTimer = new(WAIT_TIME_HINT);
    bool m_TrayAutoScrollStopped, isReminding;
    float silenceTime;
    protected bool canScrollTray;

    public override void OnBegin()
    {
        base.OnBegin();
        (canScrollTray, m_TrayAutoScrollStopped, m_CurrentNumberOfScrollFinisedCalls, silenceTime) = (true, false, 0, 0);
        m_WaitTimer.OnDone = PlayHint;
        m_PulseTapHint.OnDone = m_WaitTimer.Start;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_WaitTimer.Update();
        if (m_ActivityFtuxContext is { isActive: true }) EnsureVoiceover();
        bool isAtRest = IsAtRest;
        m_CurrentNumberOfScrollFinisedCalls = isAtRest ? m_CurrentNumberOfScrollFinisedCalls + 1 : 0;
        if (isAtRest && m_CurrentNumberOfScrollFinisedCalls < m_NumberOfScrollFinisedCallsToActiviate || isAtRest == m_TrayAutoScrollStopped) return;
        if (isAtRest) OnAutoScrollDone();
        else RemoveFairyAndHint();
        m_TrayAutoScrollStopped = IsAtRest;                                                 // false if that scrolls the shelf: a long frame may cover the whole way
    }

    bool IsAtRest => m_ScrollItemController.IsIdle || !m_WaitForPanels;

    protected virtual void OnAutoScrollDone()
    {
        SetUpFairyAndHint();
        if (!m_WaitsForSilence) PlayVo();
    }

    // The line may have been interrupted, or another one may have played meanwhile.
    void EnsureVoiceover()
    {
        silenceTime = VoiceoverManager.Instance.IsPlaying ? 0 : silenceTime + Time.Delta;
        if (Reminder.IsAsking(m_VOName)) m_HasHeardVO = true;
        else if (silenceTime < VoiceDelay) return;
        else if (!m_HasHeardVO) PlayVo();
        else
        {
            Reminder.Task = m_VOName;
            isReminding = true;
        }
    }

    void SetUpFairyAndHint()
    {
        if (GetItemToTap()?.ToBeDisplayed is not { } node)
        {
            ScrollToFreeItem();
            return;
        }
        m_PulseTapHint.Node.Position = node.Position + m_OffsetHint;
        Fairy?.PlayPointAt(node.Position + m_OffsetFairyGuide, FairyGuideContext.ePointDirection.LEFT, true, null);
        PlayHint();
    }

    // Nothing in view is affordable: scrolls to a free item, which leads back here once the shelf is at rest. Without one, the fairy only watches.
    void ScrollToFreeItem()
    {
        var tray = m_ScrollItemController;
        if (canScrollTray && tray.ScrollData?.ComponentList.Find(it => it is StableBaseTrayItem { Purchased: true }) is StableBaseTrayItem free)
        {
            canScrollTray = false;
            tray.ShowItem(tray.CurrentActivity, free);
        }
        else if (tray.GetSelectedComponent()?.ToBeDisplayed is { } middle) Fairy?.FadeInIdle(middle.Position + m_OffsetFairyGuide, true, null);
    }

    /// <summary>Returns the middle item, but prefers a free one in view, as a first try should cost nothing. Never an unaffordable one.</summary>
    protected virtual ScrollDataItem? GetItemToTap()
    {
        var middle = m_ScrollItemController.GetSelectedComponent();
        if (middle is not StableBaseTrayItem { Purchased: false } forSale) return middle;
        return FindVisible(isOwned: true) ?? (forSale.IsAvailable ? middle : FindVisible(isOwned: false));
    }

    protected ScrollDataItem? FindVisible(bool isOwned) => m_ScrollItemController.ScrollData?.ComponentList.Find(it =>
        it is StableBaseTrayItem { IsAvailable: true } item && item.Purchased == isOwned && m_ScrollItemController.IsItemVisible(item));

    void PlayHint()
    {
        m_PulseTapHint.Node.Active = true;
        m_PulseTapHint.StartHint();
    }

    void RemoveFairyAndHint()
    {
        canScrollTray = false;                                                              // the player is looking around the shelf
        StopPulse();
        Fairy?.FairyGuideFadeOut(null, true);
    }

    void StopPulse()
    {
        m_WaitTimer.Stop();
        m_PulseTapHint.StopHint(false);
        m_PulseTapHint.Node.Active = false;
    }

    public override void StartEndingSequence(Action? onDone)
    {
        StopPulse();
        m_PulseTapHint.OnDone = null;
        if (isReminding) Reminder.End(m_VOName);
        isReminding = false;
        base.StartEndingSequence(onDone);
    }
}

/// <summary>Points at the first piece of armor that the player can still buy, or else at an owned one.</summary>
public class ActivityArmorTapTrayItemState : ActivityTapTrayItemState
{
    const float ScrollSpeed = 1000;

    protected override ScrollDataItem? GetItemToTap() => FindVisible(isOwned: false) ?? base.GetItemToTap();

    protected override void OnAutoScrollDone()
    {
        if (canScrollTray && FirstForSale is { } it && !m_ScrollItemController.IsItemVisible(it)) OnScrollToNonPurchaseFinished();
        else base.OnAutoScrollDone();
        canScrollTray = false;
    }

    ScrollDataItem? FirstForSale => m_ScrollItemController.ScrollData?.ComponentList.Find(it => it is StableBaseTrayItem { Purchased: false, IsAvailable: true });

    public void OnScrollToNonPurchaseFinished()
    {
        if (FirstForSale is { } it) m_ScrollItemController.ScrollTo(ScrollSpeed, it.ItemID!, true, false);
    }
}
