using System.Collections;
using Vorel.Audio;
using Vorel.Extensions;
using Vorel.Flow;
using Vorel.Patterns.Observer;
using Vorel.TouchInput;
using Vorel.UI.Scrollers;

namespace Velmora;

/// <summary>The carousel itself. Only the horse in the middle and two on each side move: the others are not seen.</summary>
public class CarouselScrollItemController : ScrollItemController
{
    const int MovingNeighbours = 2;
    const float Patience = 20, NearMiddle = 1;

    [Stored] public Sound? m_ScrollSFX;
    CarouselVoiceoverEventHandler? m_voiceEventHandler;
    Action? m_OnScrollCompleted;

    static CarouselScrollItemController() => Memory.OnNextChild(() => WasTurned = false);

    /// <summary>Somebody has found out that there are more horses.</summary>
    public static bool WasTurned { get; private set; }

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

    protected override void InitBehaviour() => _scrollBehaviour = new SoftSlide(this);

    public override void ScrollToNext() => Turn(1, ScrollVelocity);
    public override void ScrollToPrevious() => Turn(-1, ScrollVelocity);

    public void Turn(int way, float speed)
    {
        if (_scrollBehaviour is SoftSlide slide) ScrollTo(speed, slide.Beside(way), true, false);
    }

    public static string GetLastCharacterItemId() => CarouselItemManager.LastSelectedCharacter.Value.EnumToAssetName();

    void SetAnimationsAround(int index)
    {
        var items = ScrollData!.ComponentList;
        for (int i = 0; i < items.Count; i++)
        {
            int way = Math.Abs(i - index);
            (items[i] as CarouselScrollDataItem)?.EnableFluff(Math.Min(way, items.Count - way) <= MovingNeighbours);
        }
    }

    public override void OnNotify(ISubject subject, object args)
    {
        base.OnNotify(subject, args);
        WasTurned |= args is CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE or CarouselItemManager.eScrollerNotification.SCROLL_FINISHED;
        if (args is CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE) m_OnScrollCompleted = null;
        else if (args is CarouselItemManager.eScrollerNotification.SCROLL_FINISHED)
        {
            SetAnimationsAround(GetSelectedComponentIndex());
            Once.Take(ref m_OnScrollCompleted)?.Invoke();
            if (m_ScrollSFX != null) AudioManager.Instance.PlaySFX(m_ScrollSFX);
        }
    }

    /// <summary>Of two ways only the last one's end is told, and one that a finger breaks off has none.</summary>
    public void ScrollTo(eCharacterId? characterId, bool scrollToClosest = true, bool ignoreCurrentIndex = false,
        bool disableTouches = false, Action? onComplete = null)
    {
        if (characterId is null || !IsScrollable) return;
        m_OnScrollCompleted = onComplete;
        if (disableTouches) TouchManager.Instance.RestWhile(this, () => IsScrolling);
        ScrollTo(CarouselItemManager.SCROLL_TO_SPEED, characterId.Value.EnumToAssetName(), scrollToClosest, ignoreCurrentIndex);
    }

    static bool IsOpen => FlowManager.Current?.CurrentView is MainMenuView { IsInFront: true };

    /// <summary>Shows what comes but once before its horse, in sight from its beginning to its end: meanwhile nothing turns the horses.
    /// A page that lies over it puts it off; then it begins anew.</summary>
    public IEnumerator Show(eMoment moment, eCharacterId horse, Action<Action>? show)
    {
        while (Owed.Is(moment, horse))
        {
            while (!IsOpen || !IsScrollable || !Stands(horse))
            {
                if (IsOpen && !IsScrolling) ScrollTo(horse);
                yield return null;
            }
            bool isOver = show == null;
            CurrentScrollBehaviour!.IsScrollable = false;
            show?.Invoke(() => isOver = true);
            for (float t = 0; !isOver && IsOpen && t < Patience; t += Time.Delta) yield return null;
            LetTurn();
            if (IsOpen) Owed.Seen(moment, horse);
        }
    }

    /// <summary>The best was seen: what is still said of it may be heard before another horse.</summary>
    public void LetTurn() => CurrentScrollBehaviour!.IsScrollable = true;

    bool Stands(eCharacterId horse) => !IsScrolling && GetSelectedComponent()?.ItemID == horse.Value.EnumToAssetName()
        && MathF.Abs(_itemContainers[SelectedIndex].Position.X - CenterPoint.Position.X) < NearMiddle;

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
