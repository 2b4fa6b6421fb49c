using System.Collections;
using Vorel.Flow;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;
using Vorel.UI.Scrollers;

namespace Velmora.Stage;

static class MenuState
{
    /// <summary>True while a page covers the horses and will return to them.</summary>
    public static bool IsCovered => FlowManager.Current is { CurrentView: { } front } flow
        && (front is MainMenuView ? IsMoreGamesOpen : flow.IsViewOnTheStack("MAIN_MENU"));

    /// <summary>Wind and birds over the meadow.</summary>
    public static void SetAmbience(TransitionView view) => (view.m_AmbStartSFX, view.m_AmbLoopSFX, view.m_AmbEndSFX) =
        (Sounds.Effect("Menu_Ambience_Start"), Sounds.Effect("Menu_Ambience_Loop"), Sounds.Effect("Menu_Ambience_End"));

    /// <summary>The page with other games is not a view of the flow.</summary>
    public static bool IsMoreGamesOpen => Vorel.VorelNetwork.Hub.Services.VorelNetworkHubAdService.MoreVorelHubIsShowing();
}

/// <summary>Marks nodes of the world behind the interface, which another camera renders.</summary>
sealed class WorldLayerMarker : Component;

/// <summary>Turns each horse slightly toward the middle of the screen. In narrow windows neighbors stand closer, to be noticed.</summary>
[Order(5)]
sealed class CarouselHorseLayout : Component
{
    const float NeighborOffset = 598, NoseLength = 100, MinSpacing = 0.68f, MaxSpacing = 0.95f;

    [Stored] public MainMenuCharacterBehaviour Horse = null!;

    protected override void OnLateFrame()
    {
        float halfWidth = Host.Width * 384f / Host.ViewportHeight, spacing = Math.Clamp((halfWidth - NoseLength) / NeighborOffset, MinSpacing, MaxSpacing);
        Horse.CameraDependentScaleFactor = MainMenuCharacterBehaviour.DEFAULT_CAMERA_SCALE_FACTOR / spacing;
        float side = Math.Clamp(Node.Position.X / (Glade.Spacing * spacing), -1, 1);
        Node.Angles = V(0, 206 + (side < 0 ? 88 : 42) * side, 0);              // neighbors show their side; from the front a horse looks like a post
    }
}

/// <summary>A finger that swipes on from the button turns the carousel. So does a touch on a passing button while the carousel turns:
/// only the button of the horse that is about to stop can be pressed, and waits for it.</summary>
sealed class CarouselButton : UIButton
{
    const float SnapDistance = 100;

    CarouselScrollItemController? Carousel => Node.FindUp<CarouselScrollItemController>();
    bool IsScrolling => Carousel is { IsItemControllerMoved: true };
    bool IsSnappingHere => Carousel is { CurrentScrollBehaviour: CarouselScrollBehaviour scroll } carousel && Node.FindUp<ItemContainer>() is { } container
        && container.ScrollDataItem == carousel.ScrollData!.ComponentList[scroll.TargetIndex]
        && MathF.Abs(container.Node.Position.X - carousel.CenterPoint.Position.X) < SnapDistance;

    protected override void OnFirstFrame()
    {
        base.OnFirstFrame();
        TouchManager.Instance.OnTouchMoved += OnTouchMoved;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchMoved -= OnTouchMoved;
    }

    void OnTouchMoved(TouchEvent touch)
    {
        if (TouchFeedback.ReleaseIfDragged(TouchHandler, touch, isOnlySideways: true)) OnButtonCancel();
    }

    public override bool OnButtonDown() => IsScrolling ? IsSnappingHere : base.OnButtonDown();

    public override void OnButtonFire()
    {
        if (!IsScrolling) base.OnButtonFire();
        else if (IsSnappingHere) Run(FireWhenSnapped());
        else OnButtonCancel();
    }

    IEnumerator FireWhenSnapped()
    {
        while (IsScrolling) yield return null;
        base.OnButtonFire();
    }
}

/// <summary>Appears when its horse comes into the middle, so that nobody can press a neighbor's button.</summary>
sealed class ScaleWhenCentered : Component
{
    const float Near = 60, Far = 330;

    [Stored] public Node Anchor = null!, Shown = null!;

    protected override void OnLateFrame()
    {
        float size = MenuState.IsMoreGamesOpen ? 0 : SmoothStep(Far, Near, MathF.Abs(Anchor.Position.X));
        Shown.Active = size > 0.01f;
        Shown.LocalScale = new(MathF.Max(size, 0.01f));
    }
}

/// <summary>Hides what would show behind the page with other games.</summary>
sealed class HideBehindMoreGames : Component
{
    const float HiddenDepth = 1000;                                // beyond the range of the interface camera

    bool isHidden;

    protected override void OnFrame()
    {
        if (MenuState.IsMoreGamesOpen == isHidden) return;
        isHidden = !isHidden;
        Node.LocalPosition += V(0, 0, isHidden ? HiddenDepth : -HiddenDepth);
    }
}

/// <summary>Hides the fairy and her pulsing ring behind the page with other games. Other pages hide her themselves.</summary>
sealed class HideFairyBehindMoreGames : Component
{
    [Stored] public MainMenuFairyGuideBehaviour Guide = null!;
    bool isHidden;

    protected override void OnFrame()
    {
        if (MenuState.IsMoreGamesOpen == isHidden) return;
        isHidden = !isHidden;
        Guide.m_PulseHint!.Node.Active = !isHidden;
        if (Guide.FairyGuide is not { } fairy || FlowManager.Current?.CurrentView is not MainMenuView) return;
        fairy.EnableBody(!isHidden);
        fairy.ParticlesActive = !isHidden;
    }
}

/// <summary>Hangs above the screen, and comes down when its horse is in the middle and no page covers it.</summary>
sealed class LowerWhenCentered : Component
{
    const float Near = 40, Far = 300, RaisedHeight = 290, Speed = 3;

    [Stored] public Node Anchor = null!;
    float coveredRatio;

    protected override void OnLateFrame()
    {
        bool isCovered = MenuState.IsCovered;
        coveredRatio = Math.Clamp(coveredRatio + (isCovered ? Speed : -Speed) * Time.Delta, 0, 1);
        float height = RaisedHeight * MathF.Max(SmoothStep(0, 1, coveredRatio), SmoothStep(Near, Far, MathF.Abs(Anchor.Position.X)));
        if (Node.LocalPosition.Y != height) Node.LocalPosition = V(0, height, 0);
    }
}

/// <summary>Turns the glow off while the fairy shows the first trophy: only one thing should attract attention.</summary>
sealed class HideDuringTrophyHint : Component
{
    protected override void OnFrame()
    {
        bool isHintShown = FlowManager.Current?.CurrentView is MainMenuView { HasTrophyHint: true };
        if (Node.Get<MeshRenderer>() is { } glow && glow.Enabled == isHintShown) glow.Enabled = !isHintShown;
    }
}

sealed class HideOthersWhileActive : Component
{
    [Stored] public List<Node> Others = [];
    [Stored] public Renderer? HiddenRenderer;                       // hidden only, so that its button still takes touches

    protected override void OnEnabled() => Show(false);
    protected override void OnDisabled() => Show(true);

    void Show(bool isShown)
    {
        HiddenRenderer?.Enabled = isShown;
        foreach (var it in Others)
            it?.Active = isShown;
    }
}

/// <summary>Shows how many of a horse's embers are already there. Glows when they are enough, and stays full after they are spent.</summary>
sealed class EmberProgress : Component
{
    const int StepCount = 10;

    [Stored] public LockableCarouselScrollDataItem Item = null!;
    [Stored] public Node Glow = null!;
    int shownStep = -1;

    protected override void OnFrame()
    {
        int step = !Item.IsLocked ? StepCount : Item.EmberCost <= 0 ? 0
            : Math.Min(StepCount, EmberManager.Instance.CurrentEmbers * StepCount / Item.EmberCost);
        if (step == shownStep) return;
        shownStep = step;
        Glow.Active = step == StepCount;
        Node.Get<VorelSprite>()!.SwitchSprite("Ring" + step);
    }
}

/// <summary>A single burst of sparks.</summary>
static class ParticleBursts
{
    public static Particles Make(Node node, int color, int count, float reach)
    {
        var it = node.Add<Particles>();
        it.Loops = false;
        it.Duration = 1;
        it.PlaysAtStart = false;
        it.EmissionRate = 0;
        it.Lifetime = ParticleValue.Between(0.6f, 1.3f);
        it.StartSize = ParticleValue.Between(reach * 0.06f, reach * 0.16f);
        it.EmissionShape = Particles.Shape.Sphere;
        it.Radius = reach * 0.2f;
        it.StartSpeed = ParticleValue.Between(reach * 0.5f, reach * 1.6f);
        it.Gravity = 0;
        it.MaxParticles = 100;
        it.Bursts = [(0, count, count + 8)];
        it.Tint(color, 0xFFF6D0);
        it.Fade(0.6f);
        it.SharedMaterial = Ripples.GlowMaterial("Textures/Sparks/Star");
        return it;
    }
}
