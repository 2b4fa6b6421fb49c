using Vorel.Flow;
using Vorel.Patterns.Observer;

namespace Velmora.Stage;

/// <summary>There are ten horses: until somebody has turned the carousel, arrows stand at both sides, and after a while a hand shows how.</summary>
sealed class TurnLesson : ShowingHand, IObserver
{
    const float Reach = 190, High = -112, Pace = 3;

    static bool isKnown;
    static TurnLesson() => Statics.OnReset(() => isKnown = false);

    [Stored] public CarouselItemManager m_Carousel = null!;
    [Stored] public List<Node> m_Arrows = [];
    float shown;

    public static void Make(Node signs, CarouselItemManager carousel)
    {
        var it = Make<TurnLesson>(signs, 9);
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

    protected override void OnFirstFrame() => m_Carousel.RegisterObserver(this);

    protected override void OnDestroyed() => m_Carousel?.UnregisterObserver(this);

    public void OnNotify(ISubject subject, object args)
    {
        if (args is CarouselItemManager.eScrollerNotification.SCROLL_STARTED or CarouselItemManager.eScrollerNotification.SCROLL_TOUCH_MOVE
            or CarouselItemManager.eScrollerNotification.SCROLL_FINISHED) isKnown = true;
    }

    static bool IsWanted => !isKnown && !FlowManager.IsInstanceNull
        && FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView { PointsAtTrophy: false } };

    protected override (Vector3 from, Vector3 to)? Way => IsWanted ? (V(Reach, High, -100), V(-Reach, High, -100)) : null;

    protected override void OnFrame()
    {
        base.OnFrame();
        shown = Math.Clamp(shown + (IsWanted ? Pace : -Pace) * Time.Delta, 0, 1);
        for (int i = 0; i < m_Arrows.Count; i++)
        {
            m_Arrows[i].Active = shown > 0;
            m_Arrows[i].LocalScale = new(MathF.Max(0.01f, shown));
            m_Arrows[i].LocalPosition = V((i == 0 ? -6 : 6) * MathF.Sin(Time.Now * 3), 0, 0);
        }
    }
}
