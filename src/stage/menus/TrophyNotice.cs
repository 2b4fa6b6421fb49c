using Vorel.UI.Components;

namespace Velmora.Stage;

/// <summary>A little board that slides in from the right while the horse runs on: a trophy was won.</summary>
static class TrophyNotice
{
    const float Away = 300;

    public static InGameTrophyBanner Make(Node signs)
    {
        var space = new Node("TrophyNotices", signs);
        space.Add<PageSpace>();
        var place = new Node("Place", space) { LocalPosition = V(366, 214, -10) };
        Ui.Follow(place, Edge.Right);
        var root = new Node("InGameTrophyBanner", place) { LocalPosition = V(Away, 0, 0), Active = false };
        var it = root.Add<InGameTrophyBanner>();
        var panel = it.m_UIPanel = Ui.Sliding<UIPanel>(root, V(Away, 0, 0), 0.3f);
        panel.IsHiddenAtStart = true;
        panel.SfxShow = Sounds.Of("Trophy_Banner");
        Ui.Picture(root, "Board", "Notice", atlas: MenuAtlas.NoticePath);
        it.m_TierIcon = Ui.Picture(root, "Medal", "InGameAchievement_Bronze", -92, -2, -0.5f, MenuAtlas.NoticePath);
        it.m_TierIcon.Node.LocalScale = new(0.84f);
        var sign = root.Add<TrophySigns>();
        sign.m_Banner = it;
        sign.m_Sign = Ui.Picture(root, "Sign", TrophySigns.Frame + "RIDE", -92, 5.5f, -0.7f, MenuAtlas.NoticePath);
        it.m_Title = Ui.Label(root, "Title", "", 26, 0, 158, 56, 23, 0xFFF8E4, isMultiline: true);
        return it;
    }
}
