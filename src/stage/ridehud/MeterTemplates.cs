using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The counter of embers during a ride.</summary>
sealed class MeterTemplates : StageModule
{
    public const string EmberPanel = "Prefabs/Common/InGameEmberUI";

    public override void Register(Catalogue c) => c.Template(EmberPanel, () =>
    {
        var root = new Node("InGameEmberUI");
        var panel = Ui.Sliding<UIPanel>(root, V(300, 0, 0), 0.35f);
        var it = root.Add<InGameEmberUIPanel>();
        var face = new Node("Face", root);
        GrowsInward.Make(face, V(150, 0, 0));
        Ui.Picture(face, "Plate", "EmberPlate", 62, 0, 0, RideAtlas.Path);       // the orb is the middle: there the sparks arrive
        var orb = Ui.Picture(face, "Orb", "EmberOrb", 0, 0, -1, RideAtlas.Path).Node;
        it.m_CounterTextPro = Ui.Label(face, "Count", "0", 78, 0, 106, 46, 29, 0xFFF2C8).Node.Get<WorldText>();
        (it.m_EmberLocationTransform, it.m_EmberRenderer, it.m_EmberPulse) = (orb, orb.GetOrAdd<MeshRenderer>(), orb);
        it.m_BouncyScale = RideMeters.Hop(face);
        it.m_RideIntroUI = RideMeters.Presented(root, panel, -90);
        it.m_EmberTallySFXStart = Sounds.Of("Ride_Tally_Start");
        it.m_EmberTallySFXLoop = Sounds.Of("Ride_Tally_Loop");
        it.m_EmberTallySFXEnd = Sounds.Of("Ride_Tally_End");
        Ui.Finish(root);
        return root;
    });
}
