using Engine;
using Vorel.Gameplay.Stickers;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableKeysTests
{
    static KeyFocus Focus => Node.Everywhere<KeyFocus>().Single();

    [Fact]
    public void The_shoulders_turn_the_wheel_petal_by_petal()
    {
        using var visit = new StableVisit();
        foreach (var (key, activity) in ((Keys, eActivity)[])[(Keys.E, eActivity.BRUSH),
            (Keys.Q, eActivity.ARMOR), (Keys.PadShoulderRight, eActivity.BRUSH), (Keys.E, eActivity.FOOD)])
        {
            visit.Game.Press(key);
            visit.Game.Seconds(3.5f);
            Assert.Equal(activity, visit.Tray.CurrentActivity);
        }
    }

    /// Left to the shelf, press takes, arrows rub, press lets go.
    [Fact]
    public void Keys_brush_the_horse()
    {
        using var visit = new StableVisit();
        var brush = visit.View.m_BrushGameController!;
        float before = StableDataManager.Instance.GetCleanliness(visit.Horse);
        visit.Game.Press(Keys.E);
        visit.Game.Seconds(3.5f);
        Assert.IsType<ShelfPlace>(Focus.Chosen);                          // the wheel was turned by key: the first brush is offered
        visit.Game.Press(Keys.Return);
        visit.Game.Seconds(0.5f);
        Assert.True(brush.HasItem);
        Assert.True(Focus.IsCarrying);

        for (int i = 0; i < 2; i++)
        {
            visit.Game.Press(Keys.Left, 0.5f);
            visit.Game.Press(Keys.Right, 0.4f);
        }
        Assert.True(StableDataManager.Instance.GetCleanliness(visit.Horse) > before);
        visit.Game.Press(Keys.Return);
        visit.Game.Frame(2);
        Assert.False(Focus.IsCarrying);
        Assert.True(brush.HasItem);                                       // it lies where it was put
        visit.Game.Press(Keys.Return);
        visit.Game.Frame(2);
        Assert.True(Focus.IsCarrying);
    }

    [Theory]
    [InlineData(Keys.E, Keys.Return)]
    [InlineData(Keys.PadShoulderRight, Keys.PadA)]
    public void One_key_feeds_apple_after_apple_and_does_not_ride_away(Keys turn, Keys press)
    {
        using var visit = new StableVisit();
        visit.Game.Press(turn);
        visit.Game.Seconds(3.5f);
        visit.Game.Press(turn);
        visit.Game.Seconds(3.5f);
        for (int i = 0; i < 2; i++)
        {
            Assert.IsType<ShelfPlace>(Focus.Chosen);
            visit.Game.Press(press);                                      // takes it
            visit.Game.Seconds(0.5f);
            Assert.True(Focus.IsCarrying);
            visit.Game.Press(press);                                      // lets it go: it is eaten
            visit.Game.Seconds(4);
        }
        Assert.Same(visit.View, Vorel.Flow.FlowManager.Instance.CurrentView);
    }

    /// Whoever has opened the shelf with a finger begins there, not at the button that rides away.
    [Fact]
    public void The_first_press_after_a_finger_frames_the_shelf()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.Game.Press(Keys.Return);
        Assert.IsType<ShelfPlace>(Focus.Chosen);
    }

    [Theory]
    [InlineData(Keys.E, Keys.Q), InlineData(Keys.PadShoulderRight, Keys.PadShoulderLeft)]
    public void Keys_buy_a_thing_for_the_room_and_size_it(Keys larger, Keys smaller)
    {
        using var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(500);
        for (int i = 0; i < 3; i++)
        {
            visit.Game.Press(Keys.E);
            visit.Game.Seconds(3.5f);
        }
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        for (int i = 0; i < 3; i++)                                       // the thing, then frame and press of the button with its price
        {
            visit.Game.Press(Keys.Return);
            visit.Game.Seconds(2);
        }
        Assert.True(Focus.IsCarrying);
        var thing = Node.Everywhere<DecorationTransformableController>().Single(it => it.Node.ActiveInTree);
        float size = thing.CurrentScaleRatio;
        visit.Game.Press(larger, 0.4f);
        float grown = thing.CurrentScaleRatio;
        visit.Game.Press(smaller, 0.8f);
        Assert.True(grown > size * 1.1f && thing.CurrentScaleRatio < size * 0.95f, $"{size} > {grown} > {thing.CurrentScaleRatio}");
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
    }

    [Fact]
    public void Who_carries_a_thing_by_keys_is_shown_how_to_size_it()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        while (visit.Tray.CurrentActivity != eActivity.DECOR)
        {
            visit.Game.Press(Keys.E);
            visit.Game.Seconds(3.5f);
        }
        for (int i = 0; i < 3; i++)
        {
            visit.Game.Press(Keys.Return);
            visit.Game.Seconds(2);
        }
        var signs = Node.Everywhere<ActivityDecorFtuxState>().Single().m_PinchBubbles;
        visit.Game.Until(() => Focus.IsCarrying && signs.TrueForAll(it => it.Node.ActiveInTree && it.MeshRenderer.Enabled));
        var thing = Node.Everywhere<DecorationTransformableController>().Single(it => it.Node.ActiveInTree).Node;
        float from = thing.Position.X, beside = Beside();
        visit.Game.Press(Keys.Left, 0.5f);
        visit.Game.Frame(2);
        Assert.True(from - thing.Position.X > 30);
        Assert.Equal(beside, Beside(), 3f);                                                 // they go along

        float Beside() => (signs[0].Node.Position.X + signs[1].Node.Position.X) / 2 - thing.Position.X;
    }

    [Fact]
    public void Armour_that_is_chosen_by_a_double_press_stays_on()
    {
        using var visit = new StableVisit();
        foreach (var turn in (Keys[])[Keys.E, Keys.Q])
        {
            visit.Game.Press(turn);
            visit.Game.Seconds(3.5f);
        }
        Assert.Equal(eActivity.ARMOR, visit.Tray.CurrentActivity);
        var item = (StableBaseTrayItem)Focus.Chosen!.Node.Get<Vorel.UI.Scrollers.ItemContainer>()!.ScrollDataItem!;
        item.UnlockItem();
        for (int i = 0; i < 15; i++)
        {
            visit.Game.Press(Keys.Return);
            visit.Game.Seconds(0.3f);
            Assert.True(item.Selected);
        }
    }

    /// The button lies before it and has the first claim on a finger.
    [Fact]
    public void Keys_take_what_is_framed_also_behind_the_way_home()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        var friend = Node.Everywhere<DecorationTransformableController>().Single().Node;
        friend.Parent!.Position = visit.View.m_HomeButton!.Node.Position with { Z = friend.Parent.Position.Z };
        visit.Game.Press(Keys.Return);
        friend.Get<KeyThing>()!.Offer();
        visit.Game.Frame(2);
        float height = friend.Position.Y;
        visit.Game.Press(Keys.Down, 0.2f);
        Assert.True(friend.Position.Y < height - 20, $"{height} > {friend.Position.Y}");
    }

    /// The fairy turns the wheel only for those who do nothing.
    [Fact]
    public void A_newcomer_who_walks_about_by_keys_keeps_the_shelf()
    {
        using var play = new Earned.Play();
        Earned.Moments.Onces["first visit"].Reach(play);
        var stable = play.Until<StableView>(12);
        play.Game.Press(Keys.E);
        play.Wait(5);
        play.Game.Press(Keys.Return);                                     // an apple, and the lesson is learnt
        play.Wait(1.5f);
        play.Game.Press(Keys.Return);
        play.Wait(3);
        for (int i = 0; i < 20; i++)
        {
            play.Game.Press(i % 2 == 0 ? Keys.Right : Keys.Left);
            play.Wait(1);
            Assert.Equal(eActivity.FOOD, stable.m_StableScrollItemController!.CurrentActivity);
        }
    }

    /// Whoever holds a thing and thinks where to put it is not idle.
    [Fact]
    public void The_fairy_takes_nothing_out_of_a_hand()
    {
        using var play = new Earned.Play();
        Earned.Moments.Onces["first visit"].Reach(play);
        var shelf = play.Until<StableView>(12).m_StableScrollItemController!;
        EmberManager.Instance.SetTotalEmbers(500);
        for (int i = 0; i < 4 && shelf.CurrentActivity != eActivity.DECOR; i++)
        {
            play.Game.Press(Keys.E);
            play.Wait(4);
        }
        foreach (float pause in (float[])[3, 1, 3, 12, 15])               // its page, the frame, bought, put down, taken again
        {
            play.Game.Press(Keys.Return);
            play.Wait(pause);
        }
        Assert.Equal((eActivity.DECOR, true), (shelf.CurrentActivity, Focus.IsCarrying));
    }
}
