using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The ember counter in the upper right corner of menus and popups. The ride has its own.</summary>
sealed class MenuEmberCounter : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddTemplate("Prefabs/Common/EmberUI", () =>
    {
        var root = new Node("EmberUI");
        Ui.SlidingPanel<UIPanel>(root, V(320, 0, 0), 0.35f, isHidden: false);
        var it = root.Add<EmberUIPanel>();
        var face = new Node("Face", root);
        it.m_GlowRenderer = Ui.Sprite(face, "Glow", "EmberGlow", 62, 0, 1, RideAtlas.Path).Node.GetOrAdd<MeshRenderer>();
        Ui.Sprite(face, "Plate", "EmberPlate", 62, 0, 0, RideAtlas.Path);
        var orb = Ui.Sprite(face, "Orb", "EmberOrb", 0, 0, -1, RideAtlas.Path).Node;
        it.m_CounterText = Ui.Label(face, "Count", "0", 78, 0, 106, 46, 29, 0xFFF2C8).Node.Get<WorldText>();
        (it.m_EmberLocationTransform, it.m_EmberPulse) = (orb, orb);
        it.m_EmberTallySFXStart = Sounds.Effect("Ride_Tally_Start");
        it.m_EmberTallySFXLoop = Sounds.Effect("Ride_Tally_Loop");
        it.m_EmberTallySFXEnd = Sounds.Effect("Ride_Tally_End");
        Ui.Finish(root);
        return root;
    });
}
