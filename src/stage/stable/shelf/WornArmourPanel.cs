using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>The bonuses of the worn armor, and the panel that explains them.</summary>
static class WornArmourPanel
{
    public static (ArmourEnhancementPanel panel, ArmourLegend legend) Make(Node scene)
    {
        var root = new Node("EnhancementPanel", scene) { LocalPosition = V(460, 96, 0) };
        Ui.AnchorTo(root, Edge.Right);
        var face = new Node("Face", root);
        var panel = root.Add<ArmourEnhancementPanel>();
        panel.m_UIPanel = Ui.SlidingPanel<UIPanel>(face, V(220, 0, 0), 0.35f);
        Ui.Sprite(face, "Paper", "Worn", z: 2, atlas: StableAtlas.Path);
        for (int i = 0; i < 3; i++)
            panel.m_EnhancementSlots.Add(AddPulse(Ui.Sprite(face, "Slot" + i, StableAtlas.Enhancements[0].spriteName, 0, 90 - i * 90, -1, StableAtlas.Path)));

        // In the upper corner: in the lower one, it would be hidden by the fairy when she points at the green button.
        var button = Ui.Sprite(face, "LegendButton", "Info", -42, 144, -1, StableAtlas.Path).Node;
        button.LocalScale = new(0.70f);
        var touchArea = button.Add<BoxCollider>();                                        // covers the icons below, because children tap those
        (touchArea.Center, touchArea.Size) = (V(36, -176, 0), V(193, 477, 1));
        var legend = panel.m_ArmourLegend = button.Add<ArmourLegend>();
        legend.m_TapSFX = Sounds.Effect("UI_Fire");
        legend.m_SwallowsTouches = true;
        legend.m_LegendPanel = new Node("LegendPanel", scene) { LocalPosition = V(60, 28, -110) };
        Ui.Sprite(legend.m_LegendPanel, "Board", "LegendPanel", z: 1, atlas: StableAtlas.Path);
        legend.m_LegendPanel.Add<BoxCollider>().Size = V(540, 470, 1);
        legend.m_LegendPanel.Add<ArmourLegendPanel>().m_SwallowsTouches = true;
        for (int i = 0; i < StableAtlas.Enhancements.Length; i++)
        {
            float y = 166 - i * 94;
            legend.m_ArmourIcons.Add(AddPulse(Ui.Sprite(legend.m_LegendPanel, "Gain" + i, StableAtlas.Enhancements[i].spriteName, -196, y, -1, StableAtlas.Path)));
            Ui.LocalizedLabel(legend.m_LegendPanel, "Words" + i, "LEGEND_" + StableAtlas.Enhancements[i].kind, 30, y + 22, 330, 26, 15, 0x9A6A4A, isBold: false);
        }
        Ui.LocalizedLabel(legend.m_LegendPanel, "Note", "LEGEND_NOTE", 0, -192, 420, 24, 14, 0x9A6A4A, isBold: false);
        return (panel, legend);
    }

    static Vorel.Sprites.VorelSprite AddPulse(Vorel.Sprites.VorelSprite icon)
    {
        var pulse = icon.Node.Add<Pulse>();
        pulse.m_PlayOnAwake = false;
        pulse.m_ResetScaleOnDisable = true;                                               // or it would keep the size at which it stopped
        pulse.m_MinScale = 1;
        pulse.m_MaxScale = 1.10f;
        pulse.m_Speed = 5;
        return icon;
    }
}
