using Engine;
using TrophySystem;
using Vorel.Cameras;
using Vorel.Sprites;

namespace Velmora.Tests.Game;

public class TrophyListTests
{
    /// What is scrolled away is gone: taken medals stayed in the air.
    [Fact]
    public void The_edges_of_the_list_cut_every_picture_in_it()
    {
        using var visit = HubVisit.AtTheDoors();
        var won = TrophyManager.Instance.GetEarnedTrophies(false).Take(3).ToArray();
        foreach (var it in won) it.IsEarned = it.IsRevealed = true;
        won[0].IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var pictures = Node.Everywhere<ExtendedScrollableView>().Single().ScrollingObject.All<VorelSprite>(inactive: false);
        Assert.Single(pictures, it => it.Node.Parent!.Name == "Medals" && it.Name == "Sign" && it.MeshRenderer.Enabled);
        Assert.DoesNotContain(pictures, it => !it.MeshRenderer.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP));
    }

    [Theory]
    [InlineData(10, true)]
    [InlineData(2, false)]
    public void Only_a_long_list_has_a_bar(int left, bool hasBar)
    {
        using var visit = HubVisit.AtTheDoors();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(left).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        Assert.Equal(hasBar, Node.Everywhere<TrophyMenuView>().Single().m_ScrollBar!.Active);
    }

    [Theory]
    [InlineData(34)]
    [InlineData(6)]
    public void The_bar_stays_under_the_finger(int left)
    {
        using var visit = HubVisit.AtTheDoors();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(left).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var bar = Node.Everywhere<ExtendedScrollableView>().Single().m_ScrollBar!;
        var from = CameraManager.Instance.GUICamera!.ToScreen(bar.Position);
        visit.Game.Drag(new(from.X, from.Y), new(from.X, from.Y - 100), 0.3f);
        visit.Game.Seconds(0.5f);
        Assert.Equal(from.Y - 100, CameraManager.Instance.GUICamera.ToScreen(bar.Position).Y, 2f);
    }
}
