using System.Numerics;
using Engine;
using TrophySystem;
using Vorel.Cameras;
using Vorel.Sprites;

namespace Velmora.Tests.Game;

public class TrophyListTests
{
    /// Whatever scrolls out of the list must disappear. Collected medals, and reward buttons from which a finger had slipped, used to stay.
    [Fact]
    public void The_list_clips_every_sprite_in_it()
    {
        using var fixture = MenuFixture.AtCarousel();
        var won = TrophyManager.Instance.GetEarnedTrophies(false).Take(3).ToArray();
        foreach (var it in won) it.IsEarned = it.IsRevealed = true;
        won[0].IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var present = Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.Node;
        var at = CameraManager.Instance.GUICamera!.WorldToScreen(present.Position);
        fixture.Game.Drag(new(at.X, at.Y), new Vector2(at.X, at.Y) + WholeGame.ToPixels(0, 150), 0.3f);
        Assert.True(present.ActiveInTree);
        var pictures = Node.FindEverywhere<ExtendedScrollableView>().Single().ScrollingObject.FindAll<VorelSprite>(inactive: false);
        Assert.Single(pictures, it => it.Node.Parent!.Name == "Medals" && it.Name == "Sign" && it.MeshRenderer.Enabled);
        Assert.DoesNotContain(pictures, it => !it.MeshRenderer.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP));
        Assert.All(Node.FindEverywhere<MenuTrophyBanner>(), it => Assert.True(it.m_CollectBanner!.m_Renderer!.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP)));
    }

    [Theory]
    [InlineData(10, true)]
    [InlineData(2, false)]
    public void Only_a_long_list_has_a_scroll_bar(int left, bool hasBar)
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(left).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        Assert.Equal(hasBar, Node.FindEverywhere<TrophyMenuView>().Single().m_ScrollBar!.Active);
    }

    [Fact]
    public void A_short_list_stays_in_place_when_a_trophy_is_collected()
    {
        using var fixture = MenuFixture.AtCarousel();
        var left = TrophyManager.Instance.GetEarnedTrophies(false).ToArray();
        foreach (var it in left.SkipLast(1)) it.IsEarned = it.IsRevealed = true;
        foreach (var it in left.SkipLast(2)) it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var shelf = Node.FindEverywhere<TrophyShelf>().Single().Node;
        float height = shelf.Position.Y;
        var strip = Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree);
        strip.m_CollectButton.OnButtonFire();
        fixture.Game.Until(() =>
        {
            Assert.Equal(height, shelf.Position.Y, 1f);
            return !strip.Exists;
        }, 10);
    }

    [Theory]
    [InlineData(34)]
    [InlineData(6)]
    public void The_scroll_bar_stays_under_the_finger(int left)
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(left).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var bar = Node.FindEverywhere<ExtendedScrollableView>().Single().m_ScrollBar!;
        var from = CameraManager.Instance.GUICamera!.WorldToScreen(bar.Position);
        var to = new Vector2(from.X, from.Y) - WholeGame.ToPixels(0, 100);
        fixture.Game.Drag(new(from.X, from.Y), to, 0.3f);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(to.Y, CameraManager.Instance.GUICamera.WorldToScreen(bar.Position).Y, 2f);
    }

    /// Anywhere on the banner, except where the list clips it.
    [Fact]
    public void A_reward_is_collected_by_a_tap_on_the_visible_part_of_its_row()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(12).ToArray()) it.IsEarned = it.IsRevealed = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var list = Node.FindEverywhere<ExtendedScrollableView>().Single();
        var strips = Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ToArray();
        Assert.True(Takes(strips[0], 0));
        fixture.Game.Seconds(5);
        list.MoveWithDelta(list.GetScrollViewTopOrLeft() + 40 - strips[2].Node.Position.Y);
        Assert.False(Takes(strips[2], 0));
        Assert.False(Takes(strips[2], 300));
        Assert.True(Takes(strips[4], 300));

        bool Takes(MenuTrophyBanner strip, float aside)
        {
            var at = CameraManager.Instance.GUICamera!.WorldToScreen(strip.Node.Position + new Vector3(aside, 0, 0));
            fixture.Game.Tap(at.X, at.Y);
            fixture.Game.Frame(3);
            return strip.Trophy.IsCollected;
        }
    }

    /// Small fingers slip when they tap. Dragging moves the list, wherever the finger is and however high the letterbox bars are.
    [Theory]
    [InlineData(0, 0.05f, true)]
    [InlineData(300, 0.05f, true)]
    [InlineData(0, 0.2f, false)]
    [InlineData(300, 0.2f, false)]
    [InlineData(0, 0.1f, false, true)]
    public void A_sliding_tap_collects_the_reward_and_a_drag_scrolls_the_list(float aside, float heights, bool takes, bool isUpright = false)
    {
        using var fixture = MenuFixture.AtCarousel(isUpright);
        var (list, strip, at) = FirstPresent(fixture, aside);
        float embers = EmberManager.Instance.CurrentEmbers;
        fixture.Game.Drag(new(at.X, at.Y), new(at.X, at.Y + heights * Host.ViewportHeight), 0.3f);
        fixture.Game.Frame(3);
        Assert.Equal(takes, strip.Trophy.IsCollected);
        Assert.Equal(takes ? strip.Trophy.GetEmberValue() : 0, EmberManager.Instance.CurrentEmbers - embers);
        Assert.Equal(takes, list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 50);
    }

    /// The medal flies to its slot at the top of the list.
    [Theory]
    [InlineData(0)]
    [InlineData(300)]
    public void A_quick_sliding_tap_on_a_reward_does_not_scroll_the_list(float aside)
    {
        using var fixture = MenuFixture.AtCarousel();
        var (list, strip, at) = FirstPresent(fixture, aside);
        fixture.Game.Drag(new(at.X, at.Y), new(at.X, at.Y + 0.045f * Host.ViewportHeight), 0.1f);
        fixture.Game.Seconds(1);
        Assert.True(strip.Trophy.IsCollected);
        Assert.True(list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 36);
    }

    // Returns the first of five rewards. Another one was collected before, so that the tutorial does not start.
    static (ExtendedScrollableView list, MenuTrophyBanner strip, Vector3 at) FirstPresent(MenuFixture fixture, float aside)
    {
        var won = TrophyManager.Instance.GetEarnedTrophies(false).Take(6).ToArray();
        foreach (var it in won) it.IsEarned = it.IsRevealed = true;
        won[0].IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var strip = Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ElementAt(1);
        return (Node.FindEverywhere<ExtendedScrollableView>().Single(), strip, CameraManager.Instance.GUICamera!.WorldToScreen(strip.Node.Position + new Vector3(aside, 0, 0)));
    }
}
