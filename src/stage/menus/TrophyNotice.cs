using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>A small board that slides in from the right when a trophy is won during a ride.</summary>
static class TrophyNotice
{
    const float SlideDistance = 300;

    public static InGameTrophyBanner Make(Node ui)
    {
        var container = new Node("TrophyNotices", ui);
        container.Add<HideDuringPopups>();
        var node = new Node("Place", container) { LocalPosition = V(366, 214, -10) };
        Ui.AnchorTo(node, Edge.Right);
        var root = new Node("InGameTrophyBanner", node) { LocalPosition = V(SlideDistance, 0, 0), Active = false };
        var it = root.Add<InGameTrophyBanner>();
        var panel = it.m_UIPanel = Ui.SlidingPanel<UIPanel>(root, V(SlideDistance, 0, 0), 0.3f);
        panel.IsHiddenAtStart = true;
        panel.SfxShow = Sounds.Effect("Trophy_Banner");
        Ui.Sprite(root, "Board", "Notice", atlas: MenuAtlas.NoticePath);
        it.m_TierIcon = Ui.Sprite(root, "Medal", "InGameAchievement_Bronze", -92, -2, -0.5f, MenuAtlas.NoticePath);
        it.m_TierIcon.Node.LocalScale = new(0.84f);
        var icon = root.Add<TrophyBannerIcon>();
        icon.Banner = it;
        icon.Icon = Ui.Sprite(root, "Sign", TrophyBannerIcon.SpritePrefix + "RIDE", -92, 5.5f, -0.7f, MenuAtlas.NoticePath);
        it.m_Title = Ui.Label(root, "Title", "", 26, 0, 158, 56, 23, 0xFFF8E4, isMultiline: true);
        return it;
    }
}
