using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Extensions;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The icon on a trophy's medal. When its strip is touched, the medal spins, the icon grows, and a waiting present is collected.</summary>
sealed class TrophyBannerIcon : TapListener
{
    public const string SpritePrefix = "Sign_";
    public const float TouchSlop = 0.06f;                            // of the viewport's height; a finger that goes further scrolls the list

    [Stored] public TrophyBannerBase Banner = null!;
    [Stored] public VorelSprite Icon = null!;
    [Stored] public List<Sound> Sounds = [];
    static int nextSound;                                            // shared, so that consecutive touches sound different
    TrophySystem.Trophy? shownTrophy;
    TouchEvent? activeTouch;

    protected override void OnFirstFrame()
    {
        if (Sounds.Count == 0) return;
        RegisterTouch(TouchPriority.Interface2, swallowsTouches: false);                   // the same finger may scroll the list
        TouchManager.Instance.OnTouchEnded += OnTouchEnded;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchEnded -= OnTouchEnded;
    }

    void OnTouchEnded(TouchEvent touch)
    {
        if (activeTouch is not { } firstTouch || firstTouch.FingerId != touch.FingerId) return;
        activeTouch = null;
        if (!Input.IsIntended || Vector2.Distance(firstTouch.Position, touch.Position) >= TouchSlop * Host.ViewportHeight) return;
        if (Banner.Trophy.IsEarned) Node.FindUp<ScrollableView>()?.StopInertia();          // or the medal's place on the shelf would scroll away
        if (Banner is not MenuTrophyBanner { m_CollectButton: { IsEnabled: true, Node.ActiveInTree: true } collectButton }) return;
        collectButton.CancelButton();                                // it may get the same touch and would fire again
        collectButton.OnButtonFire();
    }

    // During a ride one strip shows many trophies.
    protected override void OnFrame()
    {
        if (Banner.Trophy is not { } trophy || trophy == shownTrophy) return;
        shownTrophy = trophy;
        Icon.SwitchSprite(SpritePrefix + TrophyIcons.NameFor(trophy.Id));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (!ListButton.IsVisibleAt(Node, touch.Position)) return false;
        activeTouch = touch;
        var medal = Banner.m_TierIcon.Node;
        Tween.KillAll(medal);
        Tween.KillAll(Icon.Node);
        (medal.LocalAngles, Icon.Node.LocalScale) = (default, Vector3.One);
        Tween.Rotate(medal, V(0, 360, 0), 0.6f).With(Ease.OutQuad).OnComplete(() => medal.LocalAngles = default);
        Tween.Punch(Icon.Node, new(0.35f), 0.6f, scale: true, swings: 3);
        AudioManager.Instance.PlaySFX(Sounds[nextSound++ % Sounds.Count]);
        return false;
    }
}

/// <summary>Ignores touches where the edge of the list hides the button.</summary>
sealed class ListButton : UIButton
{
    // Always true during smooth scrolling: keys press what is still moving into view.
    public static bool IsVisibleAt(Node item, Vector2 position) => item.FindUp<ScrollableView>() is not { IsSmoothScrolling: false } list
        || list.IsInView(CameraManager.Instance.GUICamera!.ScreenToWorld(new(position, 0)));

    public override bool OnButtonDown() => IsVisibleAt(Node, ButtonCtrl!.FingerBeginPosition) && base.OnButtonDown();
}

/// <summary>A hollow for every medal, filled when its trophy is collected.</summary>
sealed class MedalShelf : TrophyShelf
{
    const float Width = 748, RowSpacing = 54, FlightTime = 0.8f;

    [Stored] public List<VorelSprite> Medals = [], Icons = [];
    [Stored] public Particles Stars = null!;
    [Stored] public Sound? LandSFX;

    public static MedalShelf Make(Node content)
    {
        var root = new Node("Medals", content);
        var it = root.Add<MedalShelf>();
        Ui.Sprite(root, "Board", "MedalBoard", atlas: MenuAtlas.Path);
        int count = TrophySystem.TrophyManager.Instance.Count, perRow = (count + 1) / 2;
        float spacing = Math.Min(44, Width / perRow);
        for (int i = 0; i < count; i++)
        {
            float x = (i % perRow - (perRow - 1) / 2f) * spacing, y = (i / perRow == 0 ? 1 : -1) * RowSpacing / 2;
            var medal = Ui.Sprite(root, "Medal", "MedalHollow", x, y, -0.5f, MenuAtlas.Path);
            var icon = Ui.Sprite(root, "Sign", TrophyBannerIcon.SpritePrefix + "RIDE", x, y + 5, -0.7f, MenuAtlas.Path);
            medal.Node.LocalScale = icon.Node.LocalScale = new(spacing / 102);
            icon.MeshRenderer.Enabled = false;
            it.Medals.Add(medal);
            it.Icons.Add(icon);
        }
        it.Stars = Sparkles.Burst(root, "Stars", "Star", 0xFFB21A, 0xFFF2A0, 14, 26, 210, 1.2f);
        it.LandSFX = Sounds.Effect("Menu_Medal");
        return it;
    }

    protected override void Put(TrophySystem.Trophy trophy, int index, Vector3? from)
    {
        if (index >= Medals.Count) return;
        var (medal, icon) = (Medals[index], Icons[index]);
        medal.SwitchSprite(string.Format(PayoffTrophyBanner.MENU_ICON_NAME, trophy.Tier.ToString().EnumToAssetName()));
        icon.SwitchSprite(TrophyBannerIcon.SpritePrefix + TrophyIcons.NameFor(trophy.Id));
        icon.MeshRenderer.Enabled = true;
        if (from is not { } start) return;
        var offset = start - medal.Node.Position;
        foreach (var it in (VorelSprite[])[medal, icon])
        {
            var (targetPosition, targetScale) = (it.Node.LocalPosition, it.Node.LocalScale);
            it.Node.LocalPosition += offset with { Z = -30 };            // in front of the strips
            it.Node.LocalScale = Vector3.One;
            Tween.Scale(it.Node, targetScale, FlightTime).With(Ease.InQuad);
            var flight = Tween.Move(it.Node, targetPosition, FlightTime, local: true).With(Ease.InOutQuad);
            if (it == medal) flight.OnComplete(() => Land(medal.Node));
        }
    }

    void Land(Node medal)
    {
        AudioManager.Instance.PlaySFX(LandSFX);
        Stars.Node.Position = medal.Position with { Z = Stars.Node.Position.Z };
        Stars.Play();
        Tween.Punch(medal, new(0.16f), 0.6f, scale: true, swings: 3);
    }
}
