using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Patterns.Observer;

namespace Velmora.Stage;

/// <summary>Shows how to turn the carousel until it has been turned once: arrows on both sides, and after a while a hand.
/// While the fairy asks for a tap on the green button, the hand shows that instead. A player who lingers at a horse that is still too expensive is
/// shown the way back to one that can be ridden.</summary>
sealed class CarouselHint : GestureHint, IObserver
{
    const float SwipeHalfWidth = 190, SwipeY = -20, FadeSpeed = 3, LingerDelay = 4, ShortDelay = 3, LongDelay = 9;

    static readonly Vector3 buttonPosition = V(232, -226, -100);

    static bool isKnown;
    static CarouselHint() => PlayerStatics.OnReset(() => isKnown = false);

    [Stored] public CarouselItemManager Carousel = null!;
    [Stored] public List<Node> Arrows = [];
    readonly float[] arrowScales = new float[2];
    float idleTime;
    bool tapsButton;
    int unlockedSide;                                               // -1 or 1: side of the nearest unlocked horse; 0: this one is unlocked

    public static void Make(Node ui, CarouselItemManager carousel)
    {
        var it = Make<CarouselHint>(ui, LongDelay);
        it.Carousel = carousel;
        foreach (int side in (int[])[-1, 1])
        {
            var node = new Node(side < 0 ? "Left" : "Right", it.Node) { LocalPosition = V(side * 456, -216, -6) };
            Ui.AnchorTo(node, side < 0 ? Edge.Left : Edge.Right);
            var arrow = Ui.Sprite(node, "Arrow", "Way", atlas: MenuAtlas.Path).Node;
            arrow.LocalAngles = V(0, 0, side < 0 ? 180 : 0);
            it.Arrows.Add(arrow);
        }
    }

    protected override void OnFirstFrame()
    {
        isKnown |= StoreExtensions.GetUnlockedCharacters().Count > 2;                       // a player with three horses has turned it before
        Carousel.RegisterObserver(this);
        VoiceoverManager.VoiceoverStarted += OnVoiceover;
        if (!CustomSaveManager.Instance.HasViewedStable) Delay = ShortDelay;               // the fairy is talking about it
    }

    protected override void OnDestroyed()
    {
        Carousel?.UnregisterObserver(this);
        VoiceoverManager.VoiceoverStarted -= OnVoiceover;
    }

    // Lets the hand show what the fairy is talking about.
    void OnVoiceover(ManagedVoiceover line)
    {
        bool asksForTap = line.Resource?.Name == VoiceoverResourcesData.SELECT_HORSE_TAP;
        if (asksForTap || tapsButton) ShowNow();
        tapsButton = asksForTap;
    }

    public void OnNotify(ISubject subject, object args)
    {
        switch (args)
        {
            case CarouselItemManager.eScrollerNotification.SNAPPED: unlockedSide = FindUnlockedSide(); break;
            case CarouselItemManager.eScrollerNotification.SCROLL_STARTED or CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE
                or CarouselItemManager.eScrollerNotification.SCROLL_FINISHED:
                (isKnown, tapsButton) = (true, false);
                break;
        }
    }

    int FindUnlockedSide()
    {
        var controller = Carousel.m_ScrollItemController;
        var horses = controller.Horses.ToList();
        int selected = horses.FindIndex(it => it == controller.GetSelectedComponent());
        for (int i = 0; selected >= 0 && i <= horses.Count / 2; i++)
            foreach (int side in (int[])[1, -1])
                if (!StoreExtensions.IsItemLocked(horses[(selected + side * i + horses.Count) % horses.Count].CharacterId)) return i == 0 ? 0 : side;
        return 0;
    }

    static bool IsMenuIdle => FlowManager.Current?.CurrentView is MainMenuView { IsIdle: true, HasShownAll: true };

    // An affordable horse attracts attention by itself.
    bool IsTooExpensive => Carousel.m_ScrollItemController.GetSelectedComponent() is LockableCarouselScrollDataItem { IsLocked: true } it
        && it.EmberCost > EmberManager.Instance.CurrentEmbers;

    bool ShouldShow(int side) => IsMenuIdle && (!isKnown || side == unlockedSide && idleTime > LingerDelay && IsTooExpensive);

    protected override (Vector3 from, Vector3 to)? Gesture
    {
        get
        {
            if (tapsButton && IsMenuIdle) return (buttonPosition + V(0, 150, 0), buttonPosition);
            bool isNext = ShouldShow(1);
            if (!isNext && !ShouldShow(-1)) return null;
            float from = isNext ? SwipeHalfWidth : -SwipeHalfWidth;
            return (V(from, SwipeY, -100), V(-from, SwipeY, -100));
        }
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        idleTime = Input.IsIdle ? idleTime + Time.Delta : 0;
        for (int i = 0; i < Arrows.Count; i++)
        {
            int side = i == 0 ? -1 : 1;
            arrowScales[i] = Math.Clamp(arrowScales[i] + (ShouldShow(side) ? FadeSpeed : -FadeSpeed) * Time.Delta, 0, 1);
            Arrows[i].Active = arrowScales[i] > 0;
            Arrows[i].LocalScale = new(MathF.Max(0.01f, arrowScales[i]));
            Arrows[i].LocalPosition = V(side * 6 * MathF.Sin(Time.Now * 3), 0, 0);
        }
    }
}
