using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The ember counter during a ride.</summary>
sealed class RideEmberCounter : StageModule
{
    public const string EmberPanelPath = "Prefabs/Common/InGameEmberUI";

    public override void Register(AssetRegistry registry) => registry.AddTemplate(EmberPanelPath, () =>
    {
        var root = new Node("InGameEmberUI");
        var panel = Ui.SlidingPanel<UIPanel>(root, V(300, 0, 0), 0.35f);
        var it = root.Add<InGameEmberUIPanel>();
        var face = new Node("Face", root);
        ScaleFromEdge.AddTo(face, V(150, 0, 0));
        it.m_GlowRenderer = Ui.Sprite(face, "Glow", "EmberGlow", 62, 0, 1, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        Ui.Sprite(face, "Plate", "EmberPlate", 62, 0, 0, RideAtlas.Path);        // the orb is the origin, where the sparks arrive
        var orb = Ui.Sprite(face, "Orb", "EmberOrb", 0, 0, -1, RideAtlas.Path).Node;
        it.m_CounterTextPro = Ui.Label(face, "Count", "0", 78, 0, 106, 46, 29, 0xFFF2C8).Node.Get<WorldText>();
        (it.m_EmberLocationTransform, it.m_EmberRenderer, it.m_EmberPulse) = (orb, orb.GetOrAdd<MeshRenderer>(), orb);
        it.m_BouncyScale = RideHud.AddBounce(face);
        it.m_RideIntroUI = RideHud.AddIntroUi(root, panel, -90);
        it.m_EmberTallySFXStart = Sounds.Effect("Ride_Tally_Start");
        it.m_EmberTallySFXLoop = Sounds.Effect("Ride_Tally_Loop");
        it.m_EmberTallySFXEnd = Sounds.Effect("Ride_Tally_End");
        Ui.Finish(root);
        return root;
    });
}
