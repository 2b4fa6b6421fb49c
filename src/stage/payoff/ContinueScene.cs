using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Asks whether to keep riding. Letting the timer run out is an answer too.</summary>
sealed class ContinueScene : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("InsertCoinsPopup", () =>
    {
        var root = new Node("InsertCoinsPopup");
        var view = root.Add<InsertCoinsPopupView>();
        PageVoiceover.AddTo(root, VoiceoverResourcesData.KEEP_GOING_NOADS);
        view.m_CloseBackgroundButton = PayoffUi.AddOutsideButton(root, "CloseBackgroundButton");
        view.m_Panel = PayoffUi.Panel(root, "ContinuePanel", default, V(0, 700, 0));
        Node panel = view.m_Panel.Node;
        PayoffUi.AddTouchBlocker(panel, 600, 480, 20);                                      // covers the ribbon too
        UiEffects.OutlinedText(Ui.LocalizedLabel(panel, "Title", "KEEP_GOING_TITLE", 0, 217, 290, 50, 28, 0xFFFFFF, z: -2).Node);

        var row = new Node("Hearts", panel) { LocalPosition = V(0, 104, -2) };
        for (int i = 0; i < 3; i++)
        {
            var heart = Ui.Sprite(row, "Heart" + i, "Heart", atlas: PayoffAtlas.Path);
            view.m_Hearts.Add(heart);
            var pulse = heart.Node.Add<Pulse>();
            pulse.m_MinScale = 0.92f;
            pulse.m_MaxScale = 1.3f;
            pulse.m_Speed = 11;
            pulse.m_HandlePauseManager = false;
            view.m_HeartPulses.Add(pulse);
            TouchFeedback.Make(row, V(100 * (i - 1), 0, -1), 96, heart.Node, "Stable_ItemIn");  // not a child of the heart, which may fly from this popup to the HUD
        }

        view.m_TimerRenderer = PayoffUi.ShaderQuad(panel, "TimerRing", "Velmora/TimeRing", 208, -1);      // leaves room for the focus indicator
        view.m_TimerRenderer.Node.LocalPosition = V(0, -64, -1);
        view.m_EmberButton = Ui.Button(panel, "EmberButton", "Give", 0, -64, -2, PayoffAtlas.Path, 136, TouchPriority.Interface2);
        view.m_EmberPrice = Ui.Sprite(panel, "Price", "Price", 0, -168, -2, PayoffAtlas.Path).Node;
        view.m_EmberButtonCostText = Ui.Label(view.m_EmberPrice, "EmberButtonCostText", "100", 14, 0, 70, 34, 20, 0xFFF2C8, z: -1).Node.Get<WorldText>()!;
        // The heart shows what you get, the tag below it the price: embers or an ad.
        view.m_WatchAdButton = Ui.Button(panel, "WatchAdButton", "Give", 0, -64, -2, PayoffAtlas.Path, 136, TouchPriority.Interface2);
        view.m_WatchAdText = Ui.Sprite(panel, "FilmPrice", "FilmPrice", 0, -168, -2, PayoffAtlas.Path).Node;
        var ring = TouchFeedback.Make(panel, V(0, -64, -1), 208, view.m_TimerRenderer.Node, "UI_Down");      // not on the ring, whose node is scaled
        foreach (var (tag, button) in new[] { (view.m_EmberPrice, view.m_EmberButton), (view.m_WatchAdText, view.m_WatchAdButton) })
        {
            ForwardTouch.Make(TouchFeedback.Make(tag, V(0, 0, -1), 120, tag, "UI_Down"), button);
            ForwardTouch.Make(ring, button);
        }
        Ui.CornerButton(root, "CloseButton", "Close", "FAIL", -2, TouchPriority.Interface2);

        var blocker = new Node("TouchBlocker", root) { LocalPosition = V(0, 0, -60) };
        blocker.Add<BoxCollider>().Size = V(4000, 2000, 1);
        view.m_TouchBlocker = blocker.Add<TouchBlocker>();
        view.m_TouchBlocker.Priority = TouchPriority.Interface1;
        view.m_EmberUI = PayoffUi.Counter<EmberUIController>(root, isHidden: false);
        Ui.Finish(root);
    });
}

/// <summary>Offers to double the embers that were won, for adults sitting nearby.</summary>
sealed class DoubleEmbersScene : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("DoubleEmbersPopup", () =>
    {
        var root = new Node("DoubleEmbersPopup");
        var view = root.Add<DoubleEmbersPopupView>();
        PageVoiceover.AddTo(root, VoiceoverResourcesData.DOUBLE_EMBERS);
        view.m_CloseBackgroundButton = PayoffUi.AddOutsideButton(root, "CloseBackgroundButton");
        view.m_Panel = PayoffUi.Panel(root, "DoublePanel", V(0, -118, 0), V(0, -700, 0));                    // the flower that was won stays visible
        Node panel = view.m_Panel.Node;
        PayoffUi.AddTouchBlocker(panel, 660, 660, 130);                                     // covers the flower above it too
        UiEffects.OutlinedText(Ui.LocalizedLabel(panel, "Title", "DOUBLE_EMBERS_TITLE", 0, 197, 280, 50, 28, 0xFFFFFF, z: -2).Node);
        view.m_GodRayRoot = new Node("GodRays", panel) { LocalPosition = V(0, 66, -0.5f) };
        var rays = Ui.Sprite(view.m_GodRayRoot, "Rays", "Rays", atlas: RideAtlas.Path);
        (rays.Node.LocalScale, rays.Color) = (V(0.8f, 0.8f, 1), ToColor(Hex(0xFFB040)));       // darker than the paper

        view.m_EmberSprite = Ui.Sprite(panel, "EmberSprite", "Orb", -146, 66, -2, PayoffAtlas.Path);
        view.m_EmberNumberText = UiEffects.OutlinedText(Ui.Label(view.m_EmberSprite.Node, "EmberNumberText", "30", 116, 0, 150, 90, 56, 0xFFFFFF).Node);
        view.m_MultiplierTextAnchor = new Node("MultiplierTextAnchor", panel) { LocalPosition = V(70, 66, -2) };
        var multiplier = Ui.Label(view.m_MultiplierTextAnchor, "MultiplierText", "x2", 60, 0, 120, 90, 60, 0xFFE45A).Node;
        view.m_MultiplierText = UiEffects.OutlinedText(multiplier, 0x8A3A6A);
        view.m_Pulse = multiplier.Add<Pulse>();
        view.m_Pulse.m_PlayOnAwake = true;
        view.m_Pulse.m_MinScale = 0.96f;
        view.m_Pulse.m_MaxScale = 1.08f;
        view.m_Pulse.m_Speed = 4;
        view.m_Pulse.m_HandlePauseManager = false;
        view.m_ExplosionParticles = UiEffects.Burst(view.m_MultiplierTextAnchor, 0xFF8A1A, 0xFFC62E, 40, 34, 560);     // darker than the paper, too
        view.m_ExplosionParticles.Node.LocalPosition += multiplier.LocalPosition;

        TouchFeedback.Make(view.m_EmberSprite.Node, V(60, 0, -1), 190, view.m_EmberSprite.Node, "Stable_EmberTap_1").Node.Get<BoxCollider>()!.Size = V(190, 100, 1);
        TouchFeedback.Make(view.m_MultiplierTextAnchor, V(60, 0, -1), 100, view.m_MultiplierTextAnchor, "Stable_EmberTap_2");

        view.m_WatchAdButton = PayoffUi.WatchAdButton(panel, 0, -92);
        view.m_CloseButton = Ui.CornerButton(root, "CloseButton", "Close", -2, TouchPriority.Interface2);
        view.m_PayoffVideoX2 = Sounds.Effect("Payoff_Doubled");
        view.m_Banner = PayoffUi.Banner(root, null, isPausable: false);
        Ui.Finish(root);
    });
}
