using System.Collections;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Velmora.Stage;

static class MenuParts
{
    /// <summary>Something lies before the horses, and they will be there again.</summary>
    public static bool IsCovered => FlowManager.Current is { CurrentView: { } front } flow
        && (front is MainMenuView ? HasShelf : flow.IsViewOnTheStack("MAIN_MENU"));

    /// <summary>Wind and birds over the meadow.</summary>
    public static void Air(TransitionView view) => (view.m_AmbStartSFX, view.m_AmbLoopSFX, view.m_AmbEndSFX) =
        (Sounds.Of("Menu_Ambience_Start"), Sounds.Of("Menu_Ambience_Loop"), Sounds.Of("Menu_Ambience_End"));

    /// <summary>The page with pictures of other games is no view of the flow.</summary>
    public static bool HasShelf => Vorel.VorelNetwork.Hub.Services.VorelNetworkHubAdService.MoreVorelHubIsShowing();
}

/// <summary>Marks what belongs to the place behind the signs: another camera films it.</summary>
sealed class WorldPart : Component;

/// <summary>A horse stands a little turned, towards the middle of the screen. In narrow windows neighbours stand nearer, or nobody would know of
/// them.</summary>
[Order(5)]
sealed class FacesViewer : Component
{
    const float Neighbour = 598, Nose = 100, Nearest = 0.68f, Farthest = 0.95f;

    [Stored] public MainMenuCharacterBehaviour m_Horse = null!;

    protected override void OnLateFrame()
    {
        float half = Host.Width * 384f / Host.PictureHeight, share = Math.Clamp((half - Nose) / Neighbour, Nearest, Farthest);
        m_Horse.CameraDependentScaleFactor = MainMenuCharacterBehaviour.DEFAULT_CAMERA_SCALE_FACTOR / share;
        float side = Math.Clamp(Node.Position.X / (Glade.Step * share), -1, 1);
        Node.Angles = V(0, 206 + (side < 0 ? 88 : 42) * side, 0);              // both neighbours show their side: from the front a horse is a post
    }
}

/// <summary>A finger that sweeps on from it means the horses. So does each one while they turn, though the button passes under it:
/// only that of the horse which is nearly there can be pressed, and waits for it.</summary>
sealed class InCarousel : UIButton
{
    const float Near = 100;

    CarouselScrollItemController? Tray => Node.FindUp<CarouselScrollItemController>();
    bool IsTurning => Tray is { IsItemControllerMoved: true };
    bool IsComing => Tray is { CurrentScrollBehaviour: SoftSlide slide } tray && Node.FindUp<ItemContainer>() is { } place
        && place.ScrollDataItem == tray.ScrollData!.ComponentList[slide.Goal] && MathF.Abs(place.Node.Position.X - tray.CenterPoint.Position.X) < Near;

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        TouchManager.Instance.OnTouchMoved += OnSlid;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchMoved -= OnSlid;
    }

    void OnSlid(TouchEvent touch)
    {
        if (TouchAnswer.LetSlide(TouchHandler, touch, isOnlySideways: true)) OnButtonCancel();
    }

    public override bool OnButtonDown() => IsTurning ? IsComing : base.OnButtonDown();

    public override void OnButtonFire()
    {
        if (!IsTurning) base.OnButtonFire();
        else if (IsComing) Run(FireOnceThere());
        else OnButtonCancel();
    }

    IEnumerator FireOnceThere()
    {
        while (IsTurning) yield return null;
        base.OnButtonFire();
    }
}

/// <summary>Grows when its horse comes into the middle: nobody can press the button of a neighbour.</summary>
sealed class ComesInMiddle : Component
{
    const float Near = 60, Far = 330;

    [Stored] public Node m_Anchor = null!, m_Shown = null!;

    protected override void OnLateFrame()
    {
        float size = MenuParts.HasShelf ? 0 : Smooth(Far, Near, MathF.Abs(m_Anchor.Position.X));
        m_Shown.Active = size > 0.01f;
        m_Shown.LocalScale = new(MathF.Max(size, 0.01f));
    }
}

/// <summary>Nothing looks out from behind the page with pictures of other games.</summary>
sealed class HidesFromShelf : Component
{
    const float Unseen = 1000;                                     // behind all that the interface's camera sees

    bool isHidden;

    protected override void OnFrame()
    {
        if (MenuParts.HasShelf == isHidden) return;
        isHidden = !isHidden;
        Node.LocalPosition += V(0, 0, isHidden ? Unseen : -Unseen);
    }
}

/// <summary>Nor do the fairy and the ring that beats where she points. Which other pages she rests behind, their views know.</summary>
sealed class CallsNobodyFromShelf : Component
{
    [Stored] public MainMenuFairyGuideBehaviour m_Guide = null!;
    bool isHidden;

    protected override void OnFrame()
    {
        if (MenuParts.HasShelf == isHidden) return;
        isHidden = !isHidden;
        m_Guide.m_PulseHint!.Node.Active = !isHidden;
        if (m_Guide.FairyGuide is not { } fairy || FlowManager.Current?.CurrentView is not MainMenuView) return;
        fairy.EnableBody(!isHidden);
        fairy.ParticlesActive = !isHidden;
    }
}

/// <summary>Hangs above the picture and comes down when its horse is in the middle and no page lies before it.</summary>
sealed class ComesDownInMiddle : Component
{
    const float Near = 40, Far = 300, High = 290, Pace = 3;

    [Stored] public Node m_Anchor = null!;
    float covered;

    protected override void OnLateFrame()
    {
        bool isCovered = MenuParts.IsCovered;
        covered = Math.Clamp(covered + (isCovered ? Pace : -Pace) * Time.Delta, 0, 1);
        float up = High * MathF.Max(Smooth(0, 1, covered), Smooth(Near, Far, MathF.Abs(m_Anchor.Position.X)));
        if (Node.LocalPosition.Y != up) Node.LocalPosition = V(0, up, 0);
    }
}

/// <summary>Of two things that call, one waits: no glow while the fairy shows the first trophy.</summary>
sealed class RestsForTrophy : Component
{
    protected override void OnFrame()
    {
        bool rests = FlowManager.Current?.CurrentView is MainMenuView { PointsAtTrophy: true };
        if (Node.Get<MeshRenderer>() is { } glow && glow.Enabled == rests) glow.Enabled = !rests;
    }
}

/// <summary>While this shows, the others do not.</summary>
sealed class HidesOthers : Component
{
    [Stored] public List<Node> m_Others = [];
    [Stored] public Renderer? m_Face;                               // what it belongs to still feels a finger

    protected override void OnEnabled() => Show(false);
    protected override void OnDisabled() => Show(true);

    void Show(bool isShown)
    {
        m_Face?.Enabled = isShown;
        foreach (var it in m_Others)
            it?.Active = isShown;
    }
}

/// <summary>How many of a horse's embers are there already. Once they suffice it glows, and it stays full when they are given.</summary>
sealed class SavingsRing : Component
{
    const int Full = 10;

    [Stored] public LockableCarouselScrollDataItem m_Item = null!;
    [Stored] public Node m_Glow = null!;
    int shown = -1;

    protected override void OnFrame()
    {
        int part = !m_Item.IsLocked ? Full : m_Item.EmberCost <= 0 ? 0 : Math.Min(Full, EmberManager.Instance.CurrentEmbers * Full / m_Item.EmberCost);
        if (part == shown) return;
        shown = part;
        m_Glow.Active = part == Full;
        Node.Get<VorelSprite>()!.SwitchSprite("Ring" + part);
    }
}

/// <summary>A handful of sparks, once.</summary>
static class Bursts
{
    public static Particles Make(Node node, int ink, int count, float reach)
    {
        var it = node.Add<Particles>();
        it.Loops = false;
        it.Duration = 1;
        it.PlaysAtStart = false;
        it.OverTime = 0;
        it.Lifetime = Amount.Between(0.6f, 1.3f);
        it.StartSize = Amount.Between(reach * 0.06f, reach * 0.16f);
        it.From = Particles.Shape.Sphere;
        it.Radius = reach * 0.2f;
        it.StartSpeed = Amount.Between(reach * 0.5f, reach * 1.6f);
        it.Gravity = 0;
        it.Most = 100;
        it.Bursts = [(0, count, count + 8)];
        it.Tint(ink, 0xFFF6D0);
        it.Fade(0.6f);
        it.SharedMaterial = Ripples.Light("Textures/Sparks/Star");
        return it;
    }
}
