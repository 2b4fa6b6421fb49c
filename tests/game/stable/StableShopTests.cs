using System.Numerics;
using Engine;
using Vorel.Flow;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableShopTests
{
    const string Carrot = "CARROT", Banana = "BANANA";

    static int Embers => EmberManager.Instance.CurrentEmbers;
    static int Owned => StableDataManager.Instance.FoodItemQuantityOwned(Carrot);
    static ItemPurchasePopupView? PurchasePage => FlowManager.Instance.CurrentView as ItemPurchasePopupView;

    static StableFixture OpenPurchasePage(int embers)
    {
        var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(embers);
        fixture.Choose(eActivity.FOOD);
        fixture.TapItem(Carrot);
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        return fixture;
    }

    static void Buy(StableFixture fixture) => fixture.Tap(PurchasePage!.m_ItemPurchaseButton.Node.Position);

    static void WaitForStable(StableFixture fixture)
    {
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is StableView && !FlowManager.Instance.IsBusy, 20);
        fixture.Game.Seconds(1);
    }

    [Fact]
    public void No_item_is_visible_beside_the_shelf_while_it_fills()
    {
        using var fixture = new StableFixture();
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.BRUSH).Node.Position);
        const float Bottom = -384;                                        // bottom edge of the screen
        float center = fixture.Tray.ItemContainersManager!.Node.Position.X;
        for (int i = 0; i < 120; i++)
        {
            fixture.Game.Frame();
            foreach (var item in Node.FindEverywhere<StableItem>())
                if (MathF.Abs(item.Node.Position.X - center) > 250 && item.Node.Position.Y > Bottom)
                    Assert.True(item.m_ScaledItems!.WorldScale.X < 0.01f, $"{item.Node.Parent!.Name} in frame {i}");
        }
    }

    /// They are in the purse from the start, so they can be spent before the counter shows them.
    [Fact]
    public void Embers_that_are_still_flying_can_be_spent_but_only_once()
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(0);
        fixture.Choose(eActivity.FOOD);
        var counter = fixture.View.m_EmberUIController.Node.Find<EmberUIPanel>()!;
        fixture.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
        fixture.TapItem(Carrot);
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        int min = 0;
        fixture.Game.Until(() =>
        {
            min = Math.Min(min, counter.TargetCount);
            return FlowManager.Instance is { IsBusy: false, CurrentView: StableView { m_MiniGameController: var miniGame } } && !miniGame!.isPlayingGame();
        }, 30);
        Assert.True(Owned > 0);
        Assert.Equal((0, Embers), (min, counter.TargetCount));
    }

    /// Otherwise the horse has its new armor without any smoke when the player comes back from the next price.
    [Fact]
    public void The_smoke_around_new_armor_waits_during_a_pause()
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.Choose(eActivity.ARMOR);
        fixture.TapItem(fixture.Horse.Value + "_PETAL_HEAD");
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        fixture.Game.Until(() => Node.FindEverywhere<RevealPuffController>().Length > 0, 20);
        var smoke = Node.FindEverywhere<RevealPuffController>().Single().ParticleSystems;
        Pause(5);
        Assert.Contains(smoke, it => it.Count > 0);
        fixture.Game.Seconds(5);
        Pause(0.1f);
        Assert.DoesNotContain(smoke, it => it.IsAlive);

        void Pause(float seconds)
        {
            Vorel.Pausing.PauseManager.Instance.Pause();
            fixture.Game.Seconds(seconds);
            Vorel.Pausing.PauseManager.Instance.Resume();
            fixture.Game.Frame();
        }
    }

    [Fact]
    public void Repeated_presses_pay_once_and_uneaten_fruit_is_kept()
    {
        using var fixture = OpenPurchasePage(100);
        int price = PurchasePage!.m_ItemPurchaseManager.Price;
        for (int i = 0; i < 4 && PurchasePage != null; i++) Buy(fixture);
        WaitForStable(fixture);
        Assert.Equal(100 - price, Embers);
        Assert.Equal(1, Owned);
        Assert.Equal(Carrot, fixture.View.m_FoodGameController!.CurrentItemId);

        fixture.RideAndReturn();
        Assert.Equal((100 - price, 1), (Embers, Owned));
    }

    [Fact]
    public void Without_enough_embers_nothing_is_bought_and_a_voice_says_so()
    {
        using var fixture = OpenPurchasePage(1);
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        for (int click = 0; click < 2; click++) Buy(fixture);
        fixture.Game.Seconds(1);
        Assert.NotNull(PurchasePage);
        Assert.Equal([VoiceoverResourcesData.TOO_FEW_EMBERS], said);
        Assert.Equal((1, 0), (Embers, Owned));
        fixture.Game.Press(Keys.Escape);
        WaitForStable(fixture);
        Assert.False(Vorel.Pausing.PauseManager.Instance.IsPaused);

        fixture.TapItem(Banana);                                          // too expensive as well
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        fixture.Game.Seconds(1);
        Assert.Equal(VoiceoverResourcesData.TOO_FEW_EMBERS + "_2", said[^1]);

        said.Clear();
        foreach (float pause in (float[])[1, 0.15f, 1])                   // the first press only focuses the button
        {
            fixture.Game.Press(Keys.Return);
            fixture.Game.Seconds(pause);
        }
        Assert.Single(said);
        fixture.Game.Press(Keys.Escape);
        WaitForStable(fixture);
        fixture.TapItem(eFoodId.APPLE);
        Assert.True(fixture.View.m_FoodGameController!.HasItem);
    }

    /// The second one used to let the game continue behind the page. A shelf that changed meanwhile did not answer afterwards.
    [Fact]
    public void Two_fingers_on_two_prices_open_a_page_behind_which_the_game_waits()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var prices = fixture.Tray.ItemContainers.Where(it => it.Get<ShelfSlot>()!.IsInView).TakeLast(2).ToArray();
        foreach (bool isDown in (bool[])[true, false])
        {
            for (int i = 0; i < prices.Length; i++) Headless.Finger(i, isDown, StableFixture.ToScreen(prices[i].Position));
            fixture.Game.Frame();
        }
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        Assert.True(Time.IsPaused);
    }

    /// A clean horse gives no reason to brush, but the next ride should show what was paid for.
    [Fact]
    public void A_new_brush_is_selected_at_once()
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(100);
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.YELLOW);
        fixture.Game.Until(() => PurchasePage != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        WaitForStable(fixture);
        Assert.Equal(eBrushId.YELLOW, StableDataManager.Instance.GetSelectedBrush(fixture.Horse));
    }

    /// She shows it only once, so it must be something that the child can do.
    [Theory, InlineData(1, false), InlineData(100, true)]
    public void The_fairy_points_only_at_an_affordable_purchase(int embers, bool isPointing)
    {
        using var fixture = OpenPurchasePage(embers);
        fixture.Game.Seconds(1);
        Assert.Equal(isPointing, PurchasePage!.m_FairyGuide!.Node.Find<FairyGuide>() != null);
        fixture.Game.Press(Keys.Escape);
        WaitForStable(fixture);
        Assert.Equal(isPointing, SaveManager.Instance.Load(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false));
    }

    /// A tap beside the page closes it, except on something pretty there. A finger that passes by does not close it either.
    [Fact]
    public void Tapping_the_fairy_or_the_embers_does_not_close_the_page()
    {
        using var fixture = OpenPurchasePage(100);
        fixture.Game.Seconds(2);
        foreach (var it in (Node[])[PurchasePage!.m_FairyGuide!.FairyGuide!.Node, PurchasePage.m_EmberController!.EmberTransForm!])
        {
            fixture.Tap(it.Position);
            fixture.Game.Seconds(1);
            Assert.NotNull(PurchasePage);
        }
        fixture.Game.Drag(WholeGame.At(-480, -84), StableFixture.ToScreen(PurchasePage.m_ItemPurchaseButton.Node.Position), 0.3f);
        fixture.Game.Seconds(1);
        Assert.NotNull(PurchasePage);
        var beside = WholeGame.At(-480, -84);
        fixture.Game.Tap(beside.X, beside.Y);
        WaitForStable(fixture);
        Assert.Equal(100, Embers);
    }

    /// A small hand swipes in an arc.
    [Fact]
    public void Scrolling_in_an_arc_does_not_open_the_purchase_page()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var item = fixture.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Last(it => !it.Purchased && fixture.Tray.IsItemVisible(it)).ToBeDisplayed!;
        var (from, position) = (StableFixture.ToScreen(item.Position), item.Position);
        Headless.Finger(2, true, from);
        foreach (var offset in (Vector2[])[WholeGame.ToPixels(-60, 0), WholeGame.ToPixels(-110, 10), WholeGame.ToPixels(-130, 60), WholeGame.ToPixels(-140, 130)])
        {
            fixture.Game.Frame(4);
            Headless.MoveFinger(2, from + offset);
        }
        fixture.Game.Frame(4);
        Headless.Finger(2, false, from + WholeGame.ToPixels(-140, 130));
        fixture.Game.Seconds(1.5f);
        Assert.True(item.Position.X < position.X - 100);
        Assert.Null(PurchasePage);
    }

    [Theory]
    [InlineData(5, false), InlineData(120, true)]
    public void A_tap_that_stops_a_fast_shelf_does_not_open_the_purchase_page(int frames, bool opens)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        var position = fixture.Tray.CenterPoint.Position;
        fixture.Game.Drag(StableFixture.ToScreen(position) + WholeGame.ToPixels(220, 0), StableFixture.ToScreen(position), 0.06f);
        fixture.Game.Frame(frames);
        fixture.Tap(position);
        fixture.Game.Seconds(1.5f);
        Assert.Equal(opens, PurchasePage != null);
    }

    [Theory]
    [InlineData(20, 300), InlineData(260, 170), InlineData(-200, 160)]
    public void Dragging_an_item_out_opens_its_purchase_page_and_scrolling_does_not(float x, float y)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        fixture.Game.Drag(PositionOf(Banana), PositionOf(Carrot) - WholeGame.ToPixels(20, 0), 0.3f);  // the shelf ends a little earlier
        fixture.Game.Seconds(1.5f);
        Assert.Null(PurchasePage);

        fixture.Game.Drag(PositionOf(Banana), PositionOf(Banana) + WholeGame.ToPixels(x, y), 0.5f);
        fixture.Game.Until(() => PurchasePage != null, 20);
        Assert.Equal(StableDataManager.Instance.GetPrice(Banana), PurchasePage!.m_ItemPurchaseManager.Price);

        Vector2 PositionOf(string id) => StableFixture.ToScreen(fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
    }
}
