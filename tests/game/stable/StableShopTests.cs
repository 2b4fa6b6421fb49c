using System.Numerics;
using Engine;
using Vorel.Flow;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableShopTests
{
    const string Fruit = "CARROT", Sweet = "BANANA";

    static int Embers => EmberManager.Instance.CurrentEmbers;
    static int Owned => StableDataManager.Instance.FoodItemQuantityOwned(Fruit);
    static ItemPurchasePopupView? Page => FlowManager.Instance.CurrentView as ItemPurchasePopupView;

    static StableFixture OpenPage(int embers)
    {
        var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(embers);
        fixture.Choose(eActivity.FOOD);
        fixture.TapItem(Fruit);
        fixture.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        return fixture;
    }

    static void Buy(StableFixture fixture) => fixture.Tap(Page!.m_ItemPurchaseButton.Node.Position);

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
            foreach (var thing in Node.FindEverywhere<StableItem>())
                if (MathF.Abs(thing.Node.Position.X - center) > 250 && thing.Node.Position.Y > Bottom)
                    Assert.True(thing.m_ScaledItems!.WorldScale.X < 0.01f, $"{thing.Node.Parent!.Name} in frame {i}");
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
        fixture.TapItem(Fruit);
        fixture.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        int min = 0;
        fixture.Game.Until(() =>
        {
            min = Math.Min(min, counter.TargetCount);
            return FlowManager.Instance is { IsBusy: false, CurrentView: StableView { m_MiniGameController: var hunt } } && !hunt!.isPlayingGame();
        }, 30);
        Assert.True(Owned > 0);
        Assert.Equal((0, Embers), (min, counter.TargetCount));
    }

    [Fact]
    public void Repeated_presses_pay_once_and_uneaten_fruit_is_kept()
    {
        using var fixture = OpenPage(100);
        int price = Page!.m_ItemPurchaseManager.Price;
        for (int i = 0; i < 4 && Page != null; i++) Buy(fixture);
        WaitForStable(fixture);
        Assert.Equal(100 - price, Embers);
        Assert.Equal(1, Owned);
        Assert.Equal(Fruit, fixture.View.m_FoodGameController!.CurrentItemId);

        fixture.RideAndReturn();
        Assert.Equal((100 - price, 1), (Embers, Owned));
    }

    [Fact]
    public void Without_enough_embers_nothing_is_bought_and_a_voice_says_so()
    {
        using var fixture = OpenPage(1);
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        for (int click = 0; click < 2; click++) Buy(fixture);
        fixture.Game.Seconds(1);
        Assert.NotNull(Page);
        Assert.Equal([VoiceoverResourcesData.TOO_FEW_EMBERS], said);
        Assert.Equal((1, 0), (Embers, Owned));
        fixture.Game.Press(Keys.Escape);
        WaitForStable(fixture);
        Assert.False(Vorel.Pausing.PauseManager.Instance.IsPaused);

        fixture.TapItem(Sweet);                                           // too expensive as well
        fixture.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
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

    /// A clean horse gives no reason to brush, but the next ride should show what was paid for.
    [Fact]
    public void A_new_brush_is_selected_at_once()
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(100);
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.YELLOW);
        fixture.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        Buy(fixture);
        WaitForStable(fixture);
        Assert.Equal(eBrushId.YELLOW, StableDataManager.Instance.GetSelectedBrush(fixture.Horse));
    }

    /// She shows it only once, so it must be something that the child can do.
    [Theory, InlineData(1, false), InlineData(100, true)]
    public void The_fairy_points_only_at_an_affordable_purchase(int embers, bool points)
    {
        using var fixture = OpenPage(embers);
        fixture.Game.Seconds(1);
        Assert.Equal(points, Page!.m_FairyGuide!.Node.Find<FairyGuide>() != null);
        fixture.Game.Press(Keys.Escape);
        WaitForStable(fixture);
        Assert.Equal(points, SaveManager.Instance.Load(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false));
    }

    /// A tap beside the page closes it, except on something pretty there. A finger that passes by does not close it either.
    [Fact]
    public void Tapping_the_fairy_or_the_embers_does_not_close_the_page()
    {
        using var fixture = OpenPage(100);
        fixture.Game.Seconds(2);
        foreach (var it in (Node[])[Page!.m_FairyGuide!.FairyGuide!.Node, Page.m_EmberController!.EmberTransForm!])
        {
            fixture.Tap(it.Position);
            fixture.Game.Seconds(1);
            Assert.NotNull(Page);
        }
        fixture.Game.Drag(WholeGame.At(-480, -84), StableFixture.ToScreen(Page.m_ItemPurchaseButton.Node.Position), 0.3f);
        fixture.Game.Seconds(1);
        Assert.NotNull(Page);
        var beside = WholeGame.At(-480, -84);
        fixture.Game.Tap(beside.X, beside.Y);
        WaitForStable(fixture);
        Assert.Equal(100, Embers);
    }

    /// A small hand swipes in an arc.
    [Fact]
    public void Scrolling_in_an_arc_does_not_open_a_price()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var dear = fixture.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Last(it => !it.Purchased && fixture.Tray.IsItemVisible(it)).ToBeDisplayed!;
        var (from, position) = (StableFixture.ToScreen(dear.Position), dear.Position);
        Headless.Finger(2, true, from);
        foreach (var direction in (Vector2[])[WholeGame.ToPixels(-60, 0), WholeGame.ToPixels(-110, 10), WholeGame.ToPixels(-130, 60), WholeGame.ToPixels(-140, 130)])
        {
            fixture.Game.Frame(4);
            Headless.Move(2, from + direction);
        }
        fixture.Game.Frame(4);
        Headless.Finger(2, false, from + WholeGame.ToPixels(-140, 130));
        fixture.Game.Seconds(1.5f);
        Assert.True(dear.Position.X < position.X - 100);
        Assert.Null(Page);
    }

    [Theory]
    [InlineData(20, 300), InlineData(260, 170), InlineData(-200, 160)]
    public void Dragging_an_item_out_opens_its_price_and_scrolling_does_not(float aside, float up)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        fixture.Game.Drag(Place(Sweet), Place(Fruit) - WholeGame.ToPixels(20, 0), 0.3f);      // the shelf ends a little earlier
        fixture.Game.Seconds(1.5f);
        Assert.Null(Page);

        fixture.Game.Drag(Place(Sweet), Place(Sweet) + WholeGame.ToPixels(aside, up), 0.5f);
        fixture.Game.Until(() => Page != null, 20);
        Assert.Equal(StableDataManager.Instance.GetPrice(Sweet), Page!.m_ItemPurchaseManager.Price);

        Vector2 Place(string id) => StableFixture.ToScreen(fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
    }
}
