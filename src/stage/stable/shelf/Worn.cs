using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>What the worn armour gives, and the page that explains it.</summary>
static class Worn
{
    public static (ArmourEnhancementPanel panel, ArmourLegend legend) Make(Node scene)
    {
        var root = new Node("EnhancementPanel", scene) { LocalPosition = V(460, 96, 0) };
        Ui.Follow(root, Edge.Right);
        var face = new Node("Face", root);
        var panel = root.Add<ArmourEnhancementPanel>();
        panel.m_UIPanel = Ui.Sliding<UIPanel>(face, V(220, 0, 0), 0.35f);
        Ui.Picture(face, "Paper", "Worn", z: 2, atlas: StableAtlas.Path);
        for (int i = 0; i < 3; i++)
            panel.m_EnhancementSlots.Add(Beating(Ui.Picture(face, "Slot" + i, StableAtlas.Gains[0].picture, 0, 90 - i * 90, -1, StableAtlas.Path)));

        // At the upper corner: below, the fairy who points at the green button would hide it.
        var button = Ui.Picture(face, "LegendButton", "Info", -42, 144, -1, StableAtlas.Path).Node;
        button.LocalScale = new(0.70f);
        var touch = button.Add<BoxCollider>();                                            // the signs below are what a child taps
        (touch.Center, touch.Size) = (V(36, -176, 0), V(193, 477, 1));
        var legend = panel.m_ArmourLegend = button.Add<ArmourLegend>();
        legend.m_TapSFX = Sounds.Of("UI_Fire");
        legend.m_SwallowsTouches = true;
        legend.m_LegendPanel = new Node("LegendPanel", scene) { LocalPosition = V(60, 28, -110) };
        Ui.Picture(legend.m_LegendPanel, "Board", "LegendPanel", z: 1, atlas: StableAtlas.Path);
        legend.m_LegendPanel.Add<BoxCollider>().Size = V(540, 470, 1);
        legend.m_LegendPanel.Add<ArmourLegendPanel>().m_SwallowsTouches = true;
        for (int i = 0; i < StableAtlas.Gains.Length; i++)
        {
            float y = 166 - i * 94;
            legend.m_ArmourIcons.Add(Beating(Ui.Picture(legend.m_LegendPanel, "Gain" + i, StableAtlas.Gains[i].picture, -196, y, -1, StableAtlas.Path)));
            Ui.Localized(legend.m_LegendPanel, "Words" + i, "LEGEND_" + StableAtlas.Gains[i].kind, 30, y + 22, 330, 26, 15, 0x9A6A4A, isBold: false);
        }
        Ui.Localized(legend.m_LegendPanel, "Note", "LEGEND_NOTE", 0, -192, 420, 24, 14, 0x9A6A4A, isBold: false);
        return (panel, legend);
    }

    static Vorel.Sprites.VorelSprite Beating(Vorel.Sprites.VorelSprite icon)
    {
        var beat = icon.Node.Add<Pulse>();
        beat.m_PlayOnAwake = false;
        beat.m_MinScale = 1;
        beat.m_MaxScale = 1.10f;
        beat.m_Speed = 5;
        return icon;
    }
}
