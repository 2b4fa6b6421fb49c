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

    static StableVisit AtThePage(int embers)
    {
        var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(embers);
        visit.Choose(eActivity.FOOD);
        visit.TapThing(Fruit);
        visit.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        return visit;
    }

    static void Press(StableVisit visit) => visit.Tap(Page!.m_ItemPurchaseButton.Node.Position);

    static void BackInTheStable(StableVisit visit)
    {
        visit.Game.Until(() => FlowManager.Instance.CurrentView is StableView && !FlowManager.Instance.IsBusy, 20);
        visit.Game.Seconds(1);
    }

    [Fact]
    public void While_things_slide_onto_the_shelf_none_is_seen_beside_it()
    {
        using var visit = new StableVisit();
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.BRUSH).Node.Position);
        const float Bottom = -384;                                        // of the screen
        float middle = visit.Tray.ItemContainersManager!.Node.Position.X;
        for (int i = 0; i < 120; i++)
        {
            visit.Game.Frame();
            foreach (var thing in Node.Everywhere<StableItem>())
                if (MathF.Abs(thing.Node.Position.X - middle) > 250 && thing.Node.Position.Y > Bottom)
                    Assert.True(thing.m_ScaledItems!.WorldScale.X < 0.01f, $"{thing.Node.Parent!.Name} in frame {i}");
        }
    }

    /// They are in the purse from the start, so they can be spent before the counter has seen them.
    [Fact]
    public void Embers_that_still_fly_can_be_spent_and_nobody_owes_any()
    {
        using var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(0);
        visit.Choose(eActivity.FOOD);
        var counter = visit.View.m_EmberUIController.Node.Find<EmberUIPanel>()!;
        visit.View.m_MiniGameController!.StartMiniGame(eActivity.FOOD, "");
        visit.TapThing(Fruit);
        visit.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        Press(visit);
        int least = 0;
        visit.Game.Until(() =>
        {
            least = Math.Min(least, counter.TargetCount);
            return FlowManager.Instance is { IsBusy: false, CurrentView: StableView { m_MiniGameController: var hunt } } && !hunt!.isPlayingGame();
        }, 30);
        Assert.True(Owned > 0);
        Assert.Equal((0, Embers), (least, counter.TargetCount));
    }

    [Fact]
    public void An_impatient_child_pays_once_and_an_uneaten_fruit_is_kept()
    {
        using var visit = AtThePage(100);
        int price = Page!.m_ItemPurchaseManager.Price;
        for (int i = 0; i < 4 && Page != null; i++) Press(visit);
        BackInTheStable(visit);
        Assert.Equal(100 - price, Embers);
        Assert.Equal(1, Owned);
        Assert.Equal(Fruit, visit.View.m_FoodGameController!.CurrentItemId);

        visit.RideAndReturn();
        Assert.Equal((100 - price, 1), (Embers, Owned));
    }

    [Fact]
    public void Too_few_embers_buy_nothing_somebody_says_so_and_the_way_back_is_open()
    {
        using var visit = AtThePage(1);
        List<string> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
        for (int click = 0; click < 2; click++) Press(visit);
        visit.Game.Seconds(1);
        Assert.NotNull(Page);
        Assert.Equal([VoiceoverResourcesData.TOO_FEW_EMBERS], said);
        Assert.Equal((1, 0), (Embers, Owned));
        visit.Game.Press(Keys.Escape);
        BackInTheStable(visit);
        Assert.False(Vorel.Pausing.PauseManager.Instance.IsPaused);

        visit.TapThing(Sweet);                                            // too dear as well
        visit.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        Press(visit);
        visit.Game.Seconds(1);
        Assert.Equal(VoiceoverResourcesData.TOO_FEW_EMBERS + "_2", said[^1]);

        said.Clear();
        foreach (float pause in (float[])[1, 0.15f, 1])                   // the first press only frames the button
        {
            visit.Game.Press(Keys.Return);
            visit.Game.Seconds(pause);
        }
        Assert.Single(said);
        visit.Game.Press(Keys.Escape);
        BackInTheStable(visit);
        visit.TapThing(eFoodId.APPLE);
        Assert.True(visit.View.m_FoodGameController!.HasItem);
    }

    /// A clean horse gives no reason to rub, and the next ride shall show what was paid for.
    [Fact]
    public void A_new_brush_leaves_its_trail_from_now_on()
    {
        using var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(100);
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.YELLOW);
        visit.Game.Until(() => Page != null && !FlowManager.Instance.IsBusy, 20);
        Press(visit);
        BackInTheStable(visit);
        Assert.Equal(eBrushId.YELLOW, StableDataManager.Instance.GetSelectedBrush(visit.Horse));
    }

    /// She shows it once, so it has to be something that the child can do.
    [Theory, InlineData(1, false), InlineData(100, true)]
    public void The_fairy_points_at_the_first_button_that_sells_something(int embers, bool points)
    {
        using var visit = AtThePage(embers);
        visit.Game.Seconds(1);
        Assert.Equal(points, Page!.m_FairyGuide!.Node.Find<FairyGuide>() != null);
        visit.Game.Press(Keys.Escape);
        BackInTheStable(visit);
        Assert.Equal(points, SaveManager.Instance.Load(ItemPurchasePopupView.PURCHASE_FTUX_COMPLETE, false));
    }

    /// A tap beside the page closes it, but not one on what is lovely there, and no finger that passes by.
    [Fact]
    public void Fairy_and_embers_beside_the_page_are_no_way_out()
    {
        using var visit = AtThePage(100);
        visit.Game.Seconds(2);
        foreach (var it in (Node[])[Page!.m_FairyGuide!.FairyGuide!.Node, Page.m_EmberController!.EmberTransForm!])
        {
            visit.Tap(it.Position);
            visit.Game.Seconds(1);
            Assert.NotNull(Page);
        }
        visit.Game.Drag(WholeGame.At(-480, -84), StableVisit.Seen(Page.m_ItemPurchaseButton.Node.Position), 0.3f);
        visit.Game.Seconds(1);
        Assert.NotNull(Page);
        var beside = WholeGame.At(-480, -84);
        visit.Game.Tap(beside.X, beside.Y);
        BackInTheStable(visit);
        Assert.Equal(100, Embers);
    }

    /// A small hand strokes in a bow.
    [Fact]
    public void Who_turns_the_shelf_and_lifts_the_finger_above_it_is_shown_no_price()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        var dear = visit.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Last(it => !it.Purchased && visit.Tray.ShowsNow(it)).ToBeDisplayed!;
        var (from, place) = (StableVisit.Seen(dear.Position), dear.Position);
        Headless.Finger(2, true, from);
        foreach (var way in (Vector2[])[WholeGame.Way(-60, 0), WholeGame.Way(-110, 10), WholeGame.Way(-130, 60), WholeGame.Way(-140, 130)])
        {
            visit.Game.Frame(4);
            Headless.Move(2, from + way);
        }
        visit.Game.Frame(4);
        Headless.Finger(2, false, from + WholeGame.Way(-140, 130));
        visit.Game.Seconds(1.5f);
        Assert.True(dear.Position.X < place.X - 100);
        Assert.Null(Page);
    }

    [Theory]
    [InlineData(20, 300), InlineData(260, 170), InlineData(-200, 160)]
    public void What_is_for_sale_can_be_asked_for_by_pulling_it_out_but_not_by_turning_the_shelf(float aside, float up)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        visit.Game.Drag(Place(Sweet), Place(Fruit) - WholeGame.Way(20, 0), 0.3f);             // the shelf ends a little sooner
        visit.Game.Seconds(1.5f);
        Assert.Null(Page);

        visit.Game.Drag(Place(Sweet), Place(Sweet) + WholeGame.Way(aside, up), 0.5f);
        visit.Game.Until(() => Page != null, 20);
        Assert.Equal(StableDataManager.Instance.GetPrice(Sweet), Page!.m_ItemPurchaseManager.Price);

        Vector2 Place(string id) => StableVisit.Seen(visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
    }
}
