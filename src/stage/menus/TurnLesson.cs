using VelMora.Extensions;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Patterns.Observer;

namespace Velmora.Stage;

/// <summary>There are ten horses: until somebody has turned the carousel, arrows stand at both sides, and after a while a hand shows how.
/// Whoever is told to tap the green button sees that instead. Whoever lingers at a horse that is still too dear is shown the way back to one that can be ridden.</summary>
sealed class TurnLesson : ShowingHand, IObserver
{
    const float Reach = 190, High = -20, Pace = 3, Lingering = 4, Soon = 3, Later = 9;

    static readonly Vector3 button = V(232, -226, -100);

    static bool isKnown;
    static TurnLesson() => Memory.OnNextChild(() => isKnown = false);

    [Stored] public CarouselItemManager m_Carousel = null!;
    [Stored] public List<Node> m_Arrows = [];
    readonly float[] shown = new float[2];
    float rest;
    bool tapsButton;
    int wayBack;                                                    // to the left or right; 0: this one can be ridden

    public static void Make(Node signs, CarouselItemManager carousel)
    {
        var it = Make<TurnLesson>(signs, Later);
        it.m_Carousel = carousel;
        foreach (int side in (int[])[-1, 1])
        {
            var place = new Node(side < 0 ? "Left" : "Right", it.Node) { LocalPosition = V(side * 456, -216, -6) };
            Ui.Follow(place, side < 0 ? Edge.Left : Edge.Right);
            var arrow = Ui.Picture(place, "Arrow", "Way", atlas: MenuAtlas.Path).Node;
            arrow.LocalAngles = V(0, 0, side < 0 ? 180 : 0);
            it.m_Arrows.Add(arrow);
        }
    }

    protected override void OnFirstFrame()
    {
        isKnown |= StoreExtensions.GetUnlockedCharacters().Count > 2;                       // who has three horses has turned them on other days
        m_Carousel.RegisterObserver(this);
        VoiceoverManager.VoiceoverStarted += OnLine;
        if (!CustomSaveManager.Instance.HasViewedStable) m_Patience = Soon;                // the fairy speaks of it
    }

    protected override void OnDestroyed()
    {
        m_Carousel?.UnregisterObserver(this);
        VoiceoverManager.VoiceoverStarted -= OnLine;
    }

    // The hand shows what the fairy speaks of.
    void OnLine(ManagedVoiceover line)
    {
        bool asksForTap = line.Resource?.Name == VoiceoverResourcesData.SELECT_HORSE_TAP;
        if (asksForTap || tapsButton) ShowAtOnce();
        tapsButton = asksForTap;
    }

    public void OnNotify(ISubject subject, object args)
    {
        switch (args)
        {
            case CarouselItemManager.eScrollerNotification.SNAPPED: wayBack = FindWayBack(); break;
            case CarouselItemManager.eScrollerNotification.SCROLL_STARTED or CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE
                or CarouselItemManager.eScrollerNotification.SCROLL_FINISHED:
                (isKnown, tapsButton) = (true, false);
                break;
        }
    }

    int FindWayBack()
    {
        var tray = m_Carousel.m_ScrollItemController;
        var horses = tray.Horses.ToList();
        int here = horses.FindIndex(it => it == tray.GetSelectedComponent());
        for (int i = 0; here >= 0 && i <= horses.Count / 2; i++)
            foreach (int side in (int[])[1, -1])
                if (!StoreExtensions.IsItemLocked(horses[(here + side * i + horses.Count) % horses.Count].CharacterId)) return i == 0 ? 0 : side;
        return 0;
    }

    static bool IsFree => FlowManager.Current?.CurrentView is MainMenuView { IsAtRest: true, IsCalm: true };

    // A horse that can be won calls by itself.
    bool IsTooDear => m_Carousel.m_ScrollItemController.GetSelectedComponent() is LockableCarouselScrollDataItem { IsLocked: true } it
        && it.EmberCost > EmberManager.Instance.CurrentEmbers;

    bool IsWanted(int side) => IsFree && (!isKnown || side == wayBack && rest > Lingering && IsTooDear);

    protected override (Vector3 from, Vector3 to)? Way
    {
        get
        {
            if (tapsButton && IsFree) return (button + V(0, 150, 0), button);
            bool isNext = IsWanted(1);
            if (!isNext && !IsWanted(-1)) return null;
            float from = isNext ? Reach : -Reach;
            return (V(from, High, -100), V(-from, High, -100));
        }
    }

    protected override void OnFrame()
    {
        base.OnFrame();
        rest = Input.IsIdle ? rest + Time.Delta : 0;
        for (int i = 0; i < m_Arrows.Count; i++)
        {
            int side = i == 0 ? -1 : 1;
            shown[i] = Math.Clamp(shown[i] + (IsWanted(side) ? Pace : -Pace) * Time.Delta, 0, 1);
            m_Arrows[i].Active = shown[i] > 0;
            m_Arrows[i].LocalScale = new(MathF.Max(0.01f, shown[i]));
            m_Arrows[i].LocalPosition = V(side * 6 * MathF.Sin(Time.Now * 3), 0, 0);
        }
    }
}
