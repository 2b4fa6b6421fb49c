using System.Collections;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The carousel. Only the horse in the center and two on each side are animated: the others are out of sight.</summary>
public class CarouselScrollItemController : ScrollItemController
{
    const int AnimatedNeighbors = 2;
    const float MomentTimeout = 20, CenterTolerance = 1;

    [Stored] public Sound? m_ScrollSFX;
    CarouselVoiceoverEventHandler? m_voiceEventHandler;
    Action? m_OnScrollCompleted;

    static CarouselScrollItemController() => PlayerStatics.OnReset(() => HasBeenScrolled = false);

    /// <summary>True once the carousel has turned, by hand or by itself: the player has seen that there are more horses.</summary>
    public static bool HasBeenScrolled { get; private set; }

    public IEnumerable<CarouselScrollDataItem> Horses => ScrollData?.ComponentList.OfType<CarouselScrollDataItem>() ?? [];

    public virtual void Initialize(CarouselVoiceoverEventHandler? voEventHandler)
    {
        m_voiceEventHandler = voEventHandler;
        SnapToItem(GetLastCharacterItemId());
        if (FlowManager.Current?.LastActiveViewKey is "INFO_MENU" or "SETTINGS" or "STABLE")
            (GetSelectedComponent() as CarouselScrollDataItem)?.MoveForward(true, false);
        if (m_voiceEventHandler != null)
            foreach (var item in Horses) item.RegisterVoiceoverEventHandler(m_voiceEventHandler);
        SetAnimationsAround(GetSelectedComponentIndex());
    }

    protected override void InitBehaviour() => _scrollBehaviour = new CarouselScrollBehaviour(this);

    public override void ScrollToNext() => ScrollToNeighbor(1, ScrollVelocity);
    public override void ScrollToPrevious() => ScrollToNeighbor(-1, ScrollVelocity);

    public void ScrollToNeighbor(int direction, float speed)
    {
        if (_scrollBehaviour is CarouselScrollBehaviour slide) ScrollTo(speed, slide.GetNeighbor(direction), true, false);
    }

    public static string GetLastCharacterItemId() => CarouselItemManager.LastSelectedCharacter.Value.EnumToAssetName();

    void SetAnimationsAround(int index)
    {
        var items = ScrollData!.ComponentList;
        for (int i = 0; i < items.Count; i++)
        {
            int distance = Math.Abs(i - index);
            (items[i] as CarouselScrollDataItem)?.EnableFluff(Math.Min(distance, items.Count - distance) <= AnimatedNeighbors);
        }
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        HasBeenScrolled |= args is CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE or CarouselItemManager.eScrollerNotification.SCROLL_FINISHED;
        if (args is CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE) m_OnScrollCompleted = null;
        else if (args is CarouselItemManager.eScrollerNotification.SCROLL_FINISHED)
        {
            SetAnimationsAround(GetSelectedComponentIndex());
            Pending.Take(ref m_OnScrollCompleted)?.Invoke();
            if (m_ScrollSFX != null) AudioManager.Instance.PlaySFX(m_ScrollSFX);
        }
    }

    /// <summary>onComplete is called for the latest scroll only, and not if a touch interrupts it.</summary>
    public void ScrollTo(eCharacterId? characterId, bool scrollToClosest = true, bool ignoreCurrentIndex = false,
        bool disableTouches = false, Action? onComplete = null)
    {
        if (characterId is null || !IsScrollable) return;
        m_OnScrollCompleted = onComplete;
        if (disableTouches) TouchManager.Instance.SuspendWhile(this, () => IsScrolling);
        ScrollTo(CarouselItemManager.SCROLL_TO_SPEED, characterId.Value.EnumToAssetName(), scrollToClosest, ignoreCurrentIndex);
    }

    static bool IsMenuOnTop => FlowManager.Current?.CurrentView is MainMenuView { IsOnTop: true };

    /// <summary>Shows a one-time moment in front of its horse. Scrolling is locked meanwhile, so that it is seen from start to end.
    /// If a page covers the carousel, the moment starts over afterwards.</summary>
    public IEnumerator Show(eMoment moment, eCharacterId horse, Action<Action>? show)
    {
        while (PendingMoments.Contains(moment, horse))
        {
            while (!IsMenuOnTop || !IsScrollable || !IsCentered(horse))
            {
                if (IsMenuOnTop && !IsScrolling) ScrollTo(horse);
                yield return null;
            }
            bool isOver = show == null;
            CurrentScrollBehaviour!.IsScrollable = false;
            show?.Invoke(() => isOver = true);
            for (float t = 0; !isOver && IsMenuOnTop && t < MomentTimeout; t += Time.Delta) yield return null;
            EnableScrolling();
            if (IsMenuOnTop) PendingMoments.Remove(moment, horse);
        }
    }

    /// <summary>Unlocks scrolling. A moment may call this before its end, when only speech is left, which may end in front of another horse.</summary>
    public void EnableScrolling() => CurrentScrollBehaviour!.IsScrollable = true;

    bool IsCentered(eCharacterId horse) => !IsScrolling && GetSelectedComponent()?.ItemID == horse.Value.EnumToAssetName()
        && MathF.Abs(_itemContainers[SelectedIndex].Position.X - CenterPoint.Position.X) < CenterTolerance;

    public override void OnTouchMoved(ScrollTouchController touchCtrl)
    {
        if (IsScrollable) base.OnTouchMoved(touchCtrl);
    }

    public void OnViewOpened() => NotifyObservers(ScrollItemNotifyState.ItemSnapped);

    public void StartPayoff()
    {
        foreach (var item in Horses) item.StartPayoff();
    }

    public void UpdateHighScore()
    {
        foreach (var item in Horses) item.UpdateHighScore();
    }

    public override void ClearScrollController()
    {
        _scrollBehaviour?.ResetScrollState();
        foreach (var item in ScrollData?.ComponentList ?? [])
            if (item != null && item.ToBeDisplayed != null) item.ToBeDisplayed.SetParent(item.Node);
        foreach (var node in _itemContainers)
            if (ContainerOf(node) is { } container) (container.ScrollDataItem, container.Item) = (null, null);
    }

    protected override void OnDestroyed()
    {
        var horses = Horses.ToArray();
        base.OnDestroyed();
        if (m_voiceEventHandler is null) return;
        foreach (var item in horses) item.UnregisterVoiceoverEventHandler(m_voiceEventHandler);
    }
}
