using System.Numerics;
using Engine;
using TrophySystem;
using Vorel.Cameras;
using Vorel.Sprites;

namespace Velmora.Tests.Game;

public class TrophyListTests
{
    /// What is scrolled away is gone: taken medals stayed in the air, and presents from which a finger had slipped.
    [Fact]
    public void The_edges_of_the_list_cut_every_picture_in_it()
    {
        using var visit = HubVisit.AtTheDoors();
        var won = TrophyManager.Instance.GetEarnedTrophies(false).Take(3).ToArray();
        foreach (var it in won) it.IsEarned = it.IsRevealed = true;
        won[0].IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var present = Node.Everywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.Node;
        var at = CameraManager.Instance.GUICamera!.ToScreen(present.Position);
        visit.Game.Drag(new(at.X, at.Y), new Vector2(at.X, at.Y) + WholeGame.Way(0, 150), 0.3f);
        Assert.True(present.ActiveInTree);
        var pictures = Node.Everywhere<ExtendedScrollableView>().Single().ScrollingObject.All<VorelSprite>(inactive: false);
        Assert.Single(pictures, it => it.Node.Parent!.Name == "Medals" && it.Name == "Sign" && it.MeshRenderer.Enabled);
        Assert.DoesNotContain(pictures, it => !it.MeshRenderer.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP));
        Assert.All(Node.Everywhere<MenuTrophyBanner>(), it => Assert.True(it.m_CollectBanner!.m_Renderer!.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP)));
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

    [Fact]
    public void A_short_list_stays_in_place_when_a_trophy_is_taken()
    {
        using var visit = HubVisit.AtTheDoors();
        var left = TrophyManager.Instance.GetEarnedTrophies(false).ToArray();
        foreach (var it in left.SkipLast(1)) it.IsEarned = it.IsRevealed = true;
        foreach (var it in left.SkipLast(2)) it.IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var shelf = Node.Everywhere<TrophyShelf>().Single().Node;
        float height = shelf.Position.Y;
        var strip = Node.Everywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree);
        strip.m_CollectButton.OnButtonFire();
        visit.Game.Until(() =>
        {
            Assert.Equal(height, shelf.Position.Y, 1f);
            return !strip.Exists;
        }, 10);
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
        var to = new Vector2(from.X, from.Y) - WholeGame.Way(0, 100);
        visit.Game.Drag(new(from.X, from.Y), to, 0.3f);
        visit.Game.Seconds(0.5f);
        Assert.Equal(to.Y, CameraManager.Instance.GUICamera.ToScreen(bar.Position).Y, 2f);
    }

    /// Anywhere on the strip, but not where the list has taken it out of sight.
    [Fact]
    public void A_present_is_taken_by_a_tap_on_its_strip_that_is_seen()
    {
        using var visit = HubVisit.AtTheDoors();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(12).ToArray()) it.IsEarned = it.IsRevealed = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var list = Node.Everywhere<ExtendedScrollableView>().Single();
        var strips = Node.Everywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ToArray();
        Assert.True(Takes(strips[0], 0));
        visit.Game.Seconds(5);
        list.MoveWithDelta(list.GetScrollViewTopOrLeft() + 40 - strips[2].Node.Position.Y);
        Assert.False(Takes(strips[2], 0));
        Assert.False(Takes(strips[2], 300));
        Assert.True(Takes(strips[4], 300));

        bool Takes(MenuTrophyBanner strip, float aside)
        {
            var at = CameraManager.Instance.GUICamera!.ToScreen(strip.Node.Position + new Vector3(aside, 0, 0));
            visit.Game.Tap(at.X, at.Y);
            visit.Game.Frame(3);
            return strip.Trophy.IsCollected;
        }
    }

    /// Small fingers slip when they tap. Who pulls means the list, wherever the finger lies and however high the bars are above and below.
    [Theory]
    [InlineData(0, 0.05f, true)]
    [InlineData(300, 0.05f, true)]
    [InlineData(0, 0.2f, false)]
    [InlineData(300, 0.2f, false)]
    [InlineData(0, 0.1f, false, true)]
    public void A_slip_takes_the_present_and_a_pull_moves_the_list(float aside, float heights, bool takes, bool isUpright = false)
    {
        using var visit = HubVisit.AtTheDoors(isUpright);
        var (list, strip, at) = FirstPresent(visit, aside);
        float embers = EmberManager.Instance.CurrentEmbers;
        visit.Game.Drag(new(at.X, at.Y), new(at.X, at.Y + heights * Host.PictureHeight), 0.3f);
        visit.Game.Frame(3);
        Assert.Equal(takes, strip.Trophy.IsCollected);
        Assert.Equal(takes ? strip.Trophy.GetEmberValue() : 0, EmberManager.Instance.CurrentEmbers - embers);
        Assert.Equal(takes, list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 50);
    }

    /// The medal flies to its hollow at the head of the list.
    [Theory]
    [InlineData(0)]
    [InlineData(300)]
    public void A_quick_slip_that_takes_a_present_flings_no_list(float aside)
    {
        using var visit = HubVisit.AtTheDoors();
        var (list, strip, at) = FirstPresent(visit, aside);
        visit.Game.Drag(new(at.X, at.Y), new(at.X, at.Y + 0.045f * Host.PictureHeight), 0.1f);
        visit.Game.Seconds(1);
        Assert.True(strip.Trophy.IsCollected);
        Assert.True(list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 36);
    }

    // Of five. One more was taken before, so there is no first lesson.
    static (ExtendedScrollableView list, MenuTrophyBanner strip, Vector3 at) FirstPresent(HubVisit visit, float aside)
    {
        var won = TrophyManager.Instance.GetEarnedTrophies(false).Take(6).ToArray();
        foreach (var it in won) it.IsEarned = it.IsRevealed = true;
        won[0].IsCollected = true;
        visit.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        visit.Game.Seconds(2);
        var strip = Node.Everywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ElementAt(1);
        return (Node.Everywhere<ExtendedScrollableView>().Single(), strip, CameraManager.Instance.GUICamera!.ToScreen(strip.Node.Position + new Vector3(aside, 0, 0)));
    }
}
