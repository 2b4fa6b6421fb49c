using System.Numerics;
using Engine;
using TrophySystem;
using Vorel.Audio;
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
        var trophies = TrophyManager.Instance.GetEarnedTrophies(false).Take(3).ToArray();
        foreach (var it in trophies) it.IsEarned = it.IsRevealed = true;
        trophies[0].IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var button = Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree).m_CollectButton.Node;
        var position = CameraManager.Instance.GUICamera!.WorldToScreen(button.Position);
        fixture.Game.Drag(new(position.X, position.Y), new Vector2(position.X, position.Y) + WholeGame.ToPixels(0, 150), 0.3f);
        Assert.True(button.ActiveInTree);
        var sprites = Node.FindEverywhere<ExtendedScrollableView>().Single().ScrollingObject.FindAll<VorelSprite>(includeInactive: false);
        Assert.Single(sprites, it => it.Node.Parent!.Name == "Medals" && it.Name == "Sign" && it.MeshRenderer.Enabled);
        Assert.DoesNotContain(sprites, it => !it.MeshRenderer.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP));
        Assert.All(Node.FindEverywhere<MenuTrophyBanner>(),
            it => Assert.True(it.m_CollectBanner!.m_Renderer!.SharedMaterial!.Has(ExtendedScrollableView.SHADER_PROPERTY_TOP)));
    }

    [Theory]
    [InlineData(10, true)]
    [InlineData(2, false)]
    public void Only_a_long_list_has_a_scroll_bar(int remaining, bool hasBar)
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(remaining).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        Assert.Equal(hasBar, Node.FindEverywhere<TrophyMenuView>().Single().m_ScrollBar!.Active);
    }

    [Fact]
    public void A_short_list_stays_in_place_when_a_trophy_is_collected()
    {
        using var fixture = MenuFixture.AtCarousel();
        var remaining = TrophyManager.Instance.GetEarnedTrophies(false).ToArray();
        foreach (var it in remaining.SkipLast(1)) it.IsEarned = it.IsRevealed = true;
        foreach (var it in remaining.SkipLast(2)) it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var shelf = Node.FindEverywhere<TrophyShelf>().Single().Node;
        float shelfY = shelf.Position.Y;
        var banner = Node.FindEverywhere<MenuTrophyBanner>().First(it => it.m_CollectButton.Node.ActiveInTree);
        banner.m_CollectButton.OnButtonFire();
        fixture.Game.Until(() =>
        {
            Assert.Equal(shelfY, shelf.Position.Y, 1f);
            return !banner.Exists;
        }, 10);
    }

    [Theory]
    [InlineData(34)]
    [InlineData(6)]
    public void The_scroll_bar_stays_under_the_finger(int remaining)
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).SkipLast(remaining).ToArray()) it.IsEarned = it.IsRevealed = it.IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var bar = Node.FindEverywhere<ExtendedScrollableView>().Single().m_ScrollBar!;
        var from = CameraManager.Instance.GUICamera!.WorldToScreen(bar.Position);
        var to = new Vector2(from.X, from.Y) - WholeGame.ToPixels(0, 100);
        Headless.Finger(1, true, default);                                                // the thumb of the hand that holds the device
        fixture.Game.Drag(new(from.X, from.Y), to, 0.3f);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(to.Y, CameraManager.Instance.GUICamera.WorldToScreen(bar.Position).Y, 2f);
    }

    [Fact]
    public void The_next_reward_to_collect_pulses()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray()) it.IsEarned = it.IsRevealed = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        var banners = Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ToArray();
        Assert.Equal([true, false], banners.Select(IsPulsing));
        banners[0].m_CollectButton.OnButtonFire();
        fixture.Game.Seconds(1);
        Assert.True(IsPulsing(banners[1]));

        bool IsPulsing(MenuTrophyBanner banner)
        {
            float size = banner.m_Halo!.LocalScale.X;
            fixture.Game.Seconds(0.2f);
            return banner.m_Halo.ActiveInTree && banner.m_Halo.LocalScale.X != size;
        }
    }

    [Fact]
    public void Rewards_collected_in_quick_succession_can_all_be_heard()
    {
        using var fixture = MenuFixture.AtCarousel();
        foreach (var it in TrophyManager.Instance.GetEarnedTrophies(false).Take(2).ToArray()) it.IsEarned = it.IsRevealed = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        foreach (var banner in Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).ToArray())
        {
            banner.m_CollectButton.OnButtonFire();
            fixture.Game.Seconds(0.4f);
        }
        fixture.Game.Seconds(1);
        var burning = Node.FindEverywhere<TrophyMenuView>().Single().m_BurnSFX;
        Assert.Equal(2, AudioManager.Instance.SFXAudioSourceList.Count(it => it.IsPlaying && it.Sound == burning));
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
        var banners = Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ToArray();
        Assert.True(IsCollectedByTap(banners[0], 0));
        fixture.Game.Until(() => banners[0].m_CollectBanner!.m_Renderer!.Enabled, 1);
        Assert.Equal(default, banners[0].m_TierIcon.Node.LocalAngles);                     // the touch spins it, but its picture must not burn half-turned
        fixture.Game.Seconds(5);
        list.MoveWithDelta(list.GetScrollViewTopOrLeft() + 40 - banners[2].Node.Position.Y);
        Assert.False(IsCollectedByTap(banners[2], 0));
        Assert.False(IsCollectedByTap(banners[2], 300));
        Assert.True(IsCollectedByTap(banners[4], 300));

        bool IsCollectedByTap(MenuTrophyBanner banner, float offsetX)
        {
            var position = CameraManager.Instance.GUICamera!.WorldToScreen(banner.Node.Position + new Vector3(offsetX, 0, 0));
            fixture.Game.Tap(position.X, position.Y);
            fixture.Game.Frame(3);
            return banner.Trophy.IsCollected;
        }
    }

    /// Small fingers slip when they tap. Dragging moves the list, wherever the finger is and however high the letterbox bars are.
    [Theory]
    [InlineData(0, 0.05f, true)]
    [InlineData(300, 0.05f, true)]
    [InlineData(0, 0.2f, false)]
    [InlineData(300, 0.2f, false)]
    [InlineData(0, 0.1f, false, true)]
    public void A_sliding_tap_collects_the_reward_and_a_drag_scrolls_the_list(float offsetX, float distance, bool isCollected, bool isPortrait = false)
    {
        using var fixture = MenuFixture.AtCarousel(isPortrait);
        var (list, banner, position) = ShowFirstReward(fixture, offsetX);
        float embers = EmberManager.Instance.CurrentEmbers;
        fixture.Game.Drag(new(position.X, position.Y), new(position.X, position.Y + distance * Host.ViewportHeight), 0.3f);
        fixture.Game.Frame(3);
        Assert.Equal(isCollected, banner.Trophy.IsCollected);
        Assert.Equal(isCollected ? banner.Trophy.GetEmberValue() : 0, EmberManager.Instance.CurrentEmbers - embers);
        Assert.Equal(isCollected, list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 50);
    }

    /// The medal flies to its slot at the top of the list.
    [Theory]
    [InlineData(0)]
    [InlineData(300)]
    public void A_quick_sliding_tap_on_a_reward_does_not_scroll_the_list(float offsetX)
    {
        using var fixture = MenuFixture.AtCarousel();
        var (list, banner, position) = ShowFirstReward(fixture, offsetX);
        fixture.Game.Drag(new(position.X, position.Y), new(position.X, position.Y + 0.045f * Host.ViewportHeight), 0.1f);
        fixture.Game.Seconds(1);
        Assert.True(banner.Trophy.IsCollected);
        Assert.True(list.GetScrollingObjectTopOrLeft() - list.GetScrollViewTopOrLeft() < 36);
    }

    // Returns the first of five rewards. Another one was collected before, so that the tutorial does not start.
    static (ExtendedScrollableView list, MenuTrophyBanner banner, Vector3 position) ShowFirstReward(MenuFixture fixture, float offsetX)
    {
        var trophies = TrophyManager.Instance.GetEarnedTrophies(false).Take(6).ToArray();
        foreach (var it in trophies) it.IsEarned = it.IsRevealed = true;
        trophies[0].IsCollected = true;
        fixture.Go("GO_TO_TROPHY_MENU", "TROPHY_MENU");
        fixture.Game.Seconds(2);
        var banner = Node.FindEverywhere<MenuTrophyBanner>().Where(it => it.Trophy.IsEarned).OrderByDescending(it => it.Node.Position.Y).ElementAt(1);
        return (Node.FindEverywhere<ExtendedScrollableView>().Single(), banner,
            CameraManager.Instance.GUICamera!.WorldToScreen(banner.Node.Position + new Vector3(offsetX, 0, 0)));
    }
}
