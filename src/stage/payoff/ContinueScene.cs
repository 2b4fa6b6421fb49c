using Vorel.TouchInput;
using Vorel.TouchInput.Components;

namespace Velmora.Stage;

/// <summary>Keep riding? A quiet offer; no answer is an answer too.</summary>
sealed class ContinueScene : StageModule
{
    public override void Register(Catalogue c) => c.Scene("InsertCoinsPopup", () =>
    {
        var root = new Node("InsertCoinsPopup");
        var view = root.Add<InsertCoinsPopupView>();
        OpeningWords.Put(root, VoiceoverResourcesData.KEEP_GOING_NOADS);
        view.m_CloseBackgroundButton = PayoffPieces.Beside(root, "CloseBackgroundButton");
        view.m_Panel = PayoffPieces.Panel(root, "ContinuePanel", default, V(0, 700, 0));
        Node panel = view.m_Panel.Node;
        PayoffPieces.Page(panel, 600, 480, 20);                                             // with its ribbon
        Signs.Rimmed(Ui.Localized(panel, "Title", "KEEP_GOING_TITLE", 0, 217, 290, 50, 28, 0xFFFFFF, z: -2).Node);

        var row = new Node("Hearts", panel) { LocalPosition = V(0, 104, -2) };
        for (int i = 0; i < 3; i++)
        {
            var heart = Ui.Picture(row, "Heart" + i, "Heart", atlas: PayoffAtlas.Path);
            view.m_Hearts.Add(heart);
            var pulse = heart.Node.Add<Pulse>();
            pulse.m_MinScale = 0.92f;
            pulse.m_MaxScale = 1.3f;
            pulse.m_Speed = 11;
            pulse.m_HandlePauseManager = false;
            view.m_HeartPulses.Add(pulse);
            TouchAnswer.Make(row, V(100 * (i - 1), 0, -1), 96, heart.Node, "Stable_ItemIn");           // beside it: the hearts leave this page
        }

        view.m_TimerRenderer = PayoffPieces.Round(panel, "TimerRing", "Velmora/TimeRing", 208, -1);       // wide enough for the frame of keys and gamepad
        view.m_TimerRenderer.Node.LocalPosition = V(0, -64, -1);
        view.m_EmberButton = Ui.Button(panel, "EmberButton", "Give", 0, -64, -2, PayoffAtlas.Path, 136, TouchPriority.Interface2);
        view.m_EmberPrice = Ui.Picture(panel, "Price", "Price", 0, -168, -2, PayoffAtlas.Path).Node;
        view.m_EmberButtonCostText = Ui.Label(view.m_EmberPrice, "EmberButtonCostText", "100", 14, 0, 70, 34, 20, 0xFFF2C8, z: -1).Node.Get<WorldText>()!;
        // A heart says what one gets, the tag below what it costs: embers or a film.
        view.m_WatchAdButton = Ui.Button(panel, "WatchAdButton", "Give", 0, -64, -2, PayoffAtlas.Path, 136, TouchPriority.Interface2);
        view.m_WatchAdText = Ui.Picture(panel, "FilmPrice", "FilmPrice", 0, -168, -2, PayoffAtlas.Path).Node;
        var ring = TouchAnswer.Make(panel, V(0, -64, -1), 208, view.m_TimerRenderer.Node, "UI_Down");        // the ring itself is scaled
        foreach (var (tag, button) in new[] { (view.m_EmberPrice, view.m_EmberButton), (view.m_WatchAdText, view.m_WatchAdButton) })
        {
            LeadsThere.Make(TouchAnswer.Make(tag, V(0, 0, -1), 120, tag, "UI_Down"), button);
            LeadsThere.Make(ring, button);
        }
        Ui.Corner(root, "CloseButton", "Close", "FAIL", -2, TouchPriority.Interface2);

        var blocker = new Node("TouchBlocker", root) { LocalPosition = V(0, 0, -60) };
        blocker.Add<BoxCollider>().Size = V(4000, 2000, 1);
        view.m_TouchBlocker = blocker.Add<TouchBlocker>();
        view.m_TouchBlocker.Priority = TouchPriority.Interface1;
        view.m_EmberUI = PayoffPieces.Counter<EmberUIController>(root, isHidden: false);
        Ui.Finish(root);
    });
}

/// <summary>Twice the embers, for grown-ups who sit beside.</summary>
sealed class DoubleScene : StageModule
{
    public override void Register(Catalogue c) => c.Scene("DoubleEmbersPopup", () =>
    {
        var root = new Node("DoubleEmbersPopup");
        var view = root.Add<DoubleEmbersPopupView>();
        OpeningWords.Put(root, VoiceoverResourcesData.DOUBLE_EMBERS);
        view.m_CloseBackgroundButton = PayoffPieces.Beside(root, "CloseBackgroundButton");
        view.m_Panel = PayoffPieces.Panel(root, "DoublePanel", V(0, -118, 0), V(0, -700, 0));                // the flower that was won stays above
        Node panel = view.m_Panel.Node;
        PayoffPieces.Page(panel, 660, 660, 130);                                            // with the flower above it
        Signs.Rimmed(Ui.Localized(panel, "Title", "DOUBLE_EMBERS_TITLE", 0, 197, 280, 50, 28, 0xFFFFFF, z: -2).Node);
        view.m_GodRayRoot = new Node("GodRays", panel) { LocalPosition = V(0, 66, -0.5f) };
        Ui.Picture(view.m_GodRayRoot, "Rays", "Rays", atlas: RideAtlas.Path).Node.LocalScale = V(0.62f, 0.62f, 1);

        view.m_EmberSprite = Ui.Picture(panel, "EmberSprite", "Orb", -146, 66, -2, PayoffAtlas.Path);
        view.m_EmberNumberText = Signs.Rimmed(Ui.Label(view.m_EmberSprite.Node, "EmberNumberText", "30", 116, 0, 150, 90, 56, 0xFFFFFF).Node);
        view.m_MultiplierTextAnchor = new Node("MultiplierTextAnchor", panel) { LocalPosition = V(70, 66, -2) };
        var multiplier = Ui.Label(view.m_MultiplierTextAnchor, "MultiplierText", "x2", 60, 0, 120, 90, 60, 0xFFE45A).Node;
        view.m_MultiplierText = Signs.Rimmed(multiplier, 0x8A3A6A);
        view.m_Pulse = multiplier.Add<Pulse>();
        view.m_Pulse.m_PlayOnAwake = true;
        view.m_Pulse.m_MinScale = 0.96f;
        view.m_Pulse.m_MaxScale = 1.08f;
        view.m_Pulse.m_Speed = 4;
        view.m_Pulse.m_HandlePauseManager = false;
        view.m_ExplosionParticles = Signs.Flash(view.m_MultiplierTextAnchor, 0xFFC83C, 0xFFFFE8, 30, 24, 320);

        TouchAnswer.Make(view.m_EmberSprite.Node, V(60, 0, -1), 190, view.m_EmberSprite.Node, "Stable_EmberTap_1").Node.Get<BoxCollider>()!.Size = V(190, 100, 1);
        TouchAnswer.Make(view.m_MultiplierTextAnchor, V(60, 0, -1), 100, view.m_MultiplierTextAnchor, "Stable_EmberTap_2");

        view.m_WatchAdButton = PayoffPieces.FilmButton(panel, 0, -92);
        view.m_CloseButton = Ui.Corner(root, "CloseButton", "Close", -2, TouchPriority.Interface2);
        view.m_PayoffVideoX2 = Sounds.Of("Payoff_Doubled");
        view.m_Banner = PayoffPieces.Banner(root, null, isPausable: false);
        Ui.Finish(root);
    });
}
