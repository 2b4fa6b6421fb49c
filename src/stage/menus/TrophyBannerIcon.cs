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
    public const string Frame = "Sign_";
    public const float TouchSlop = 0.06f;                            // of the viewport's height; a finger that goes further scrolls the list

    [Stored] public TrophyBannerBase m_Banner = null!;
    [Stored] public VorelSprite m_Sign = null!;
    [Stored] public List<Sound> m_Sounds = [];
    static int nextSound;                                            // shared, so that consecutive touches sound different
    TrophySystem.Trophy? shown;
    TouchEvent? finger;

    protected override void OnFirstFrame()
    {
        if (m_Sounds.Count == 0) return;
        RegisterTouch(TouchPriority.Interface2, keepsFinger: false);                       // the same finger may scroll the list
        TouchManager.Instance.OnTouchEnded += OnTouchEnded;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchEnded -= OnTouchEnded;
    }

    void OnTouchEnded(TouchEvent touch)
    {
        if (finger is not { } begun || begun.FingerId != touch.FingerId) return;
        finger = null;
        if (!Input.IsIntended || Vector2.Distance(begun.Position, touch.Position) >= TouchSlop * Host.ViewportHeight) return;
        if (m_Banner.Trophy.IsEarned) Node.FindUp<ScrollableView>()?.StopInertia();        // or the medal's place on the shelf would scroll away
        if (m_Banner is not MenuTrophyBanner { m_CollectButton: { IsEnabled: true, Node.ActiveInTree: true } present }) return;
        present.CancelButton();                                      // it may get the same touch and would fire again
        present.OnButtonFire();
    }

    // During a ride one strip shows many trophies.
    protected override void OnFrame()
    {
        if (m_Banner.Trophy is not { } trophy || trophy == shown) return;
        shown = trophy;
        m_Sign.SwitchSprite(Frame + TrophyIcons.NameFor(trophy.Id));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (!ListButton.IsVisibleAt(Node, touch.Position)) return false;
        finger = touch;
        var medal = m_Banner.m_TierIcon.Node;
        Tween.KillAll(medal);
        Tween.KillAll(m_Sign.Node);
        (medal.LocalAngles, m_Sign.Node.LocalScale) = (default, Vector3.One);
        Tween.Rotate(medal, V(0, 360, 0), 0.6f).With(Ease.OutQuad).OnComplete(() => medal.LocalAngles = default);
        Tween.Punch(m_Sign.Node, new(0.35f), 0.6f, scale: true, swings: 3);
        AudioManager.Instance.PlaySFX(m_Sounds[nextSound++ % m_Sounds.Count]);
        return false;
    }
}

/// <summary>Ignores touches where the edge of the list hides the button.</summary>
sealed class ListButton : UIButton
{
    // Always true during smooth scrolling: keys press what is still moving into view.
    public static bool IsVisibleAt(Node item, Vector2 finger) => item.FindUp<ScrollableView>() is not { IsSmoothScrolling: false } list
        || list.IsInView(CameraManager.Instance.GUICamera!.ScreenToWorld(new(finger, 0)));

    public override bool OnButtonDown() => IsVisibleAt(Node, ButtonCtrl!.FingerBeginPosition) && base.OnButtonDown();
}

/// <summary>A hollow for every medal, filled when its trophy is collected.</summary>
sealed class MedalShelf : TrophyShelf
{
    const float Width = 748, RowStep = 54, Flight = 0.8f;

    [Stored] public List<VorelSprite> m_Medals = [], m_Signs = [];
    [Stored] public Particles m_Stars = null!;
    [Stored] public Sound? m_LandsSFX;

    public static MedalShelf Make(Node content)
    {
        var root = new Node("Medals", content);
        var it = root.Add<MedalShelf>();
        Ui.Sprite(root, "Board", "MedalBoard", atlas: MenuAtlas.Path);
        int count = TrophySystem.TrophyManager.Instance.Count, inRow = (count + 1) / 2;
        float step = Math.Min(44, Width / inRow);
        for (int i = 0; i < count; i++)
        {
            float x = (i % inRow - (inRow - 1) / 2f) * step, y = (i / inRow == 0 ? 1 : -1) * RowStep / 2;
            var medal = Ui.Sprite(root, "Medal", "MedalHollow", x, y, -0.5f, MenuAtlas.Path);
            var sign = Ui.Sprite(root, "Sign", TrophyBannerIcon.Frame + "RIDE", x, y + 5, -0.7f, MenuAtlas.Path);
            medal.Node.LocalScale = sign.Node.LocalScale = new(step / 102);
            sign.MeshRenderer.Enabled = false;
            it.m_Medals.Add(medal);
            it.m_Signs.Add(sign);
        }
        it.m_Stars = Sparkles.Burst(root, "Stars", "Star", 0xFFB21A, 0xFFF2A0, 14, 26, 210, 1.2f);
        it.m_LandsSFX = Sounds.Effect("Menu_Medal");
        return it;
    }

    protected override void Put(TrophySystem.Trophy trophy, int place, Vector3? from)
    {
        if (place >= m_Medals.Count) return;
        var (medal, sign) = (m_Medals[place], m_Signs[place]);
        medal.SwitchSprite(string.Format(PayoffTrophyBanner.MENU_ICON_NAME, trophy.Tier.ToString().EnumToAssetName()));
        sign.SwitchSprite(TrophyBannerIcon.Frame + TrophyIcons.NameFor(trophy.Id));
        sign.MeshRenderer.Enabled = true;
        if (from is not { } start) return;
        var offset = start - medal.Node.Position;
        foreach (var it in (VorelSprite[])[medal, sign])
        {
            var (home, size) = (it.Node.LocalPosition, it.Node.LocalScale);
            it.Node.LocalPosition += offset with { Z = -30 };            // in front of the strips
            it.Node.LocalScale = Vector3.One;
            Tween.Scale(it.Node, size, Flight).With(Ease.InQuad);
            var flight = Tween.Move(it.Node, home, Flight, local: true).With(Ease.InOutQuad);
            if (it == medal) flight.OnComplete(() => Land(medal.Node));
        }
    }

    void Land(Node medal)
    {
        AudioManager.Instance.PlaySFX(m_LandsSFX);
        m_Stars.Node.Position = medal.Position with { Z = m_Stars.Node.Position.Z };
        m_Stars.Play();
        Tween.Punch(medal, new(0.16f), 0.6f, scale: true, swings: 3);
    }
}
