using Vorel.Audio;
using Vorel.Cameras;
using Vorel.Extensions;
using Vorel.Sprites;
using Vorel.TouchInput;
using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The picture on a strip's medal. A touched strip answers: its medal spins and the picture comes nearer. If there is a present on it, it is taken.</summary>
sealed class TrophySigns : Tapped
{
    public const string Frame = "Sign_";
    public const float Still = 0.06f;                                // of the picture's height: a finger that goes farther moves the list

    [Stored] public TrophyBannerBase m_Banner = null!;
    [Stored] public VorelSprite m_Sign = null!;
    [Stored] public List<Sound> m_Sounds = [];
    static int turn;                                                 // whichever strip is touched next sounds unlike the one before
    TrophySystem.Trophy? shown;
    TouchEvent? finger;

    protected override void OnFirstFrame()
    {
        if (m_Sounds.Count == 0) return;
        Listen(TouchPriority.Interface2, keepsFinger: false);                              // the list may be moved by the same finger
        TouchManager.Instance.OnTouchEnded += OnLifted;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        TouchManager.Current?.OnTouchEnded -= OnLifted;
    }

    void OnLifted(TouchEvent touch)
    {
        if (finger is not { } begun || begun.FingerId != touch.FingerId) return;
        finger = null;
        if (!Input.IsMeant || Vector2.Distance(begun.Position, touch.Position) >= Still * Host.PictureHeight) return;
        if (m_Banner.Trophy.IsEarned) Node.FindUp<ScrollableView>()?.Halt();               // or the medal's hollow would go out of sight
        if (m_Banner is not MenuTrophyBanner { m_CollectButton: { IsEnabled: true, Node.ActiveInTree: true } present }) return;
        present.CancelButton();                                      // it may feel the same finger, and would fire again
        present.OnButtonFire();
    }

    // On the road one strip serves many trophies.
    protected override void OnFrame()
    {
        if (m_Banner.Trophy is not { } trophy || trophy == shown) return;
        shown = trophy;
        m_Sign.SwitchSprite(Frame + TrophyPictures.Of(trophy.Id));
    }

    public override bool OnTapped(TouchEvent touch)
    {
        if (!InList.Shows(Node, touch.Position)) return false;
        finger = touch;
        var medal = m_Banner.m_TierIcon.Node;
        Tween.KillAll(medal);
        Tween.KillAll(m_Sign.Node);
        (medal.LocalAngles, m_Sign.Node.LocalScale) = (default, Vector3.One);
        Tween.Turn(medal, V(0, 360, 0), 0.6f).With(Ease.OutQuad).OnDone(() => medal.LocalAngles = default);
        Tween.Punch(m_Sign.Node, new(0.35f), 0.6f, scale: true, swings: 3);
        AudioManager.Instance.PlaySFX(m_Sounds[turn++ % m_Sounds.Count]);
        return false;
    }
}

/// <summary>What the list's edge hides is not there for a finger, either.</summary>
sealed class InList : UIButton
{
    // Keys press what is still gliding into sight.
    public static bool Shows(Node item, Vector2 finger) => item.FindUp<ScrollableView>() is not { IsGliding: false } list
        || list.Shows(CameraManager.Instance.GUICamera!.FromScreen(new(finger, 0)));

    public override bool OnButtonDown()
    {
        return Shows(Node, ButtonCtrl!.FingerBeginPosition) && base.OnButtonDown();
    }
}

/// <summary>A hollow for every medal there is, until it was taken: something to show to grandma.</summary>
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
        Ui.Picture(root, "Board", "MedalBoard", atlas: MenuAtlas.Path);
        int count = TrophySystem.TrophyManager.Instance.Count, inRow = (count + 1) / 2;
        float step = Math.Min(44, Width / inRow);
        for (int i = 0; i < count; i++)
        {
            float x = (i % inRow - (inRow - 1) / 2f) * step, y = (i / inRow == 0 ? 1 : -1) * RowStep / 2;
            var medal = Ui.Picture(root, "Medal", "MedalHollow", x, y, -0.5f, MenuAtlas.Path);
            var sign = Ui.Picture(root, "Sign", TrophySigns.Frame + "RIDE", x, y + 5, -0.7f, MenuAtlas.Path);
            medal.Node.LocalScale = sign.Node.LocalScale = new(step / 102);
            sign.MeshRenderer.Enabled = false;
            it.m_Medals.Add(medal);
            it.m_Signs.Add(sign);
        }
        it.m_Stars = Sparkles.Burst(root, "Stars", "Star", 0xFFB21A, 0xFFF2A0, 14, 26, 210, 1.2f);
        it.m_LandsSFX = Sounds.Of("Menu_Medal");
        return it;
    }

    protected override void Put(TrophySystem.Trophy trophy, int place, Vector3? from)
    {
        if (place >= m_Medals.Count) return;
        var (medal, sign) = (m_Medals[place], m_Signs[place]);
        medal.SwitchSprite(string.Format(PayoffTrophyBanner.MENU_ICON_NAME, trophy.Tier.ToString().EnumToAssetName()));
        sign.SwitchSprite(TrophySigns.Frame + TrophyPictures.Of(trophy.Id));
        sign.MeshRenderer.Enabled = true;
        if (from is not { } start) return;
        var way = start - medal.Node.Position;
        foreach (var it in (VorelSprite[])[medal, sign])
        {
            var (home, size) = (it.Node.LocalPosition, it.Node.LocalScale);
            it.Node.LocalPosition += way with { Z = -30 };                  // before the strips
            it.Node.LocalScale = Vector3.One;
            Tween.Scale(it.Node, size, Flight).With(Ease.InQuad);
            var flight = Tween.Move(it.Node, home, Flight, local: true).With(Ease.InOutQuad);
            if (it == medal) flight.OnDone(() => Land(medal.Node));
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
