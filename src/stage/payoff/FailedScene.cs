using Vorel.TouchInput;

namespace Velmora.Stage;

/// <summary>Shown after a failed ride: a smiling horse, the embers collected, and a green button to ride again.</summary>
sealed class FailedScene : StageModule
{
    const TouchPriority ButtonPriority = TouchPriority.Interface2;

    public override void Register(AssetRegistry registry) => registry.AddScene("FailedRunPopup", () =>
    {
        var root = new Node("FailedRunPopup");
        var view = root.Add<FailedRunPopupView>();
        PopupBackdrop.AddTo(root, view);

        view.m_Panel = PayoffUi.Panel(root, "FailedPanel", V(0, 64, 0), V(0, 620, 0));
        Node panel = view.m_Panel.Node;
        view.m_TryAgainTitleText = Title(panel, "TryAgainTitleText", "TRY_AGAIN");
        view.m_WellDoneTitleText = Title(panel, "WellDoneTitleText", "WELL_DONE");
        view.m_HighscoreTitleText = Title(panel, "HighscoreTitleText", "NEW_HIGH_SCORE");
        var portrait = HorsePortrait.Make(panel, -196, -20, 92);
        portrait.Petting = Petting.Make(panel, V(-196, -20, -4), 184, 184, ButtonPriority, swallowsTouches: true);
        var number = Ui.Label(panel, "HighscoreNumberText", "", -196, -96, 130, 70, 48, 0xFFF2A0, z: -3).Node;
        view.m_HighscoreNumberText = UiEffects.OutlinedText(number);
        Ui.Sprite(number, "Petal", "Small", -88, 4, 0, PayoffAtlas.Path).Color = ToColor(Hex(0xFF6FAE));

        view.m_RestartButton = Ui.Button(panel, "RestartButton", "Go", 26, -30, -2, PayoffAtlas.Path, 148, ButtonPriority);
        PayoffUi.Halo(view.m_RestartButton.Node);
        view.m_StableButton = Ui.Button(panel, "StableButton", "Care", 208, -58, -2, PayoffAtlas.Path, 100, ButtonPriority);
        view.m_Notification = Notice(panel, view);

        view.m_MainMenuButton = Ui.CornerButton(root, "MainMenuButton", "Home", -2, ButtonPriority);
        view.m_EmberUI = PayoffUi.Counter<EmberUIController>(root);
        view.m_EmberBonus = Bonus(root);
        view.m_TrophyController = Trophies(root);
        view.m_PetalParticles = PayoffUi.PetalRain(root, 16, false);
        view.m_HighScoreJingle = Sounds.Music("VlM_Jingle_HighScore");

        view.m_OffscreenTransform = new Node("FairyOutside", root) { LocalPosition = V(600, 130, -30) };
        Ui.AnchorTo(view.m_OffscreenTransform, Edge.Right);
        view.m_IdleTransform = new Node("FairyPlace", root) { LocalPosition = V(400, 60, -30) };
        var voices = new Node("Voices", root).Add<GameSceneVoiceoverEventHandler>();
        voices.SubjectsList = [view, view.m_Notification];
        Ui.Finish(root);
        view.m_Fairy = PayoffUi.Fairy(root);
        view.m_Fairy?.Node.Add<FairyAppearance>().Size = 1.8f;
        view.m_Fairy?.m_PointDirection = FairyGuideContext.ePointDirection.LEFT;                 // at the new record
        PayoffUi.AddFairyCamera(root);
    });

    static WorldText Title(Node panel, string name, string key)
    {
        var text = Ui.LocalizedLabel(panel, name, key, 0, 162, 290, 50, 28, 0xFFFFFF, z: -2).Node;
        return UiEffects.OutlinedText(text);
    }

    // A thought bubble above the stable button.
    static FailedRunNotification Notice(Node panel, FailedRunPopupView view)
    {
        var node = new Node("Notification", panel) { LocalPosition = V(256, 40, -3) };
        var bounce = node.Add<BouncyScale>();
        bounce.m_ItemToScale = node;
        bounce.m_StartScale = Vector3.Zero;
        bounce.m_EndScale = Vector3.One;
        bounce.m_TimeBounceToEnd = 0.12f;
        bounce.m_EndEaseType = Ease.InOutQuad;
        bounce.m_BounceValues = [new() { Scale = new(1.25f), TimeToBounce = 0.22f, EaseType = Ease.OutQuad },
            new() { Scale = new(0.92f), TimeToBounce = 0.12f }];
        var it = node.Add<FailedRunNotification>();
        it.m_Icon = Ui.Sprite(node, "Icon", "Notification_ARMOR", atlas: PayoffAtlas.Path);
        ForwardTouch.Make(TouchFeedback.Make(node, V(0, 14, -1), 100, node, "Stable_ItemIn"), view.m_StableButton);
        var pulse = it.m_StableButtonPulse = view.m_StableButton.Node.Add<Pulse>();
        pulse.m_MinScale = 0.97f;
        pulse.m_MaxScale = 1.12f;
        pulse.m_Speed = 5;
        it.m_StableButtonEffect = Sparkles.Burst(view.m_StableButton.Node, "Stars", "Star", 0xFF8A1A, 0xFFC62E, 12, 26, 170, 1.2f);
        (it.m_StableButtonEffect.Loops, it.m_StableButtonEffect.Duration) = (true, 1.6f);       // lasts until the fairy has explained the button
        return it;
    }

    static FailedRunEmberBonus Bonus(Node root)
    {
        var node = new Node("EmberBonus", root) { LocalPosition = V(408, 246, -20) };
        Ui.AnchorTo(node, Edge.Right);
        var it = node.Add<FailedRunEmberBonus>();
        it.m_PlusText = UiEffects.OutlinedText(Ui.Label(node, "Plus", "+", -56, 0, 40, 50, 30, 0xFFFFFF).Node);
        it.m_EmberSprite = Ui.Sprite(node, "Ember", "EmberOrb", -14, 0, 0, RideAtlas.Path);
        it.m_NumberText = UiEffects.OutlinedText(Ui.Label(node, "Number", "0", 42, 0, 90, 50, 28, 0xFFFFFF).Node);
        return it;
    }

    static RideEndTrophyController Trophies(Node root)
    {
        var node = new Node("Trophies", root);
        var it = node.Add<RideEndTrophyController>();
        it.m_TrophyBannerBase = Resources.LoadRequired<PayoffTrophyBanner>(SmallTrophyBanner.Path);
        // m_BufferBetweenTrophies is negative, so that the shadows of the banners overlap
        it.m_TrophyContainer = node;
        it.m_BufferBetweenTrophies = -18;
        it.m_TopTransform = new Node("Top", node) { LocalPosition = V(0, -184, -4) };
        it.m_BottomTransform = new Node("Bottom", node) { LocalPosition = V(0, -520, -4) };
        it.m_TrophyUpSFX = Sounds.Effect("Payoff_TrophyUp");
        return it;
    }
}
