using Engine;
using Vorel.Gameplay.Stickers;
using Vorel.UI.Components;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableKeysTests
{
    static FocusNavigator Focus => Node.FindEverywhere<FocusNavigator>().Single();

    [Fact]
    public void The_shoulder_buttons_turn_the_wheel_petal_by_petal()
    {
        using var fixture = new StableFixture();
        foreach (var (key, activity) in ((Keys, eActivity)[])[(Keys.E, eActivity.BRUSH),
            (Keys.Q, eActivity.ARMOR), (Keys.PadShoulderRight, eActivity.BRUSH), (Keys.E, eActivity.FOOD)])
        {
            fixture.Game.Press(key);
            fixture.Game.Seconds(3.5f);
            Assert.Equal(activity, fixture.Tray.CurrentActivity);
        }
    }

    /// Left moves to the shelf, a press takes the brush, arrows rub, another press lets go.
    [Fact]
    public void Keys_brush_the_horse()
    {
        using var fixture = new StableFixture();
        var brush = fixture.View.m_BrushGameController!;
        float before = StableDataManager.Instance.GetCleanliness(fixture.Horse);
        fixture.Game.Press(Keys.E);
        fixture.Game.Seconds(3.5f);
        Assert.IsType<ShelfSlot>(Focus.Focused);                          // the wheel was turned by key, so the first brush has the focus
        fixture.Game.Press(Keys.Return);
        fixture.Game.Seconds(0.5f);
        Assert.True(brush.HasItem);
        Assert.True(Focus.IsDragging);

        for (int i = 0; i < 2; i++)
        {
            fixture.Game.Press(Keys.Left, 0.5f);
            fixture.Game.Press(Keys.Right, 0.4f);
        }
        Assert.True(StableDataManager.Instance.GetCleanliness(fixture.Horse) > before);
        fixture.Game.Press(Keys.Return);
        fixture.Game.Frame(2);
        Assert.False(Focus.IsDragging);
        Assert.True(brush.HasItem);                                       // it is where it was put down
        fixture.Game.Press(Keys.Return);
        fixture.Game.Frame(2);
        Assert.True(Focus.IsDragging);
    }

    [Theory]
    [InlineData(Keys.E, Keys.Return)]
    [InlineData(Keys.PadShoulderRight, Keys.PadA)]
    public void One_key_feeds_apple_after_apple_and_does_not_ride_away(Keys turn, Keys press)
    {
        using var fixture = new StableFixture();
        fixture.Game.Press(turn);
        fixture.Game.Seconds(3.5f);
        fixture.Game.Press(turn);
        fixture.Game.Seconds(3.5f);
        for (int i = 0; i < 2; i++)
        {
            Assert.IsType<ShelfSlot>(Focus.Focused);
            fixture.Game.Press(press);                                    // takes it
            fixture.Game.Seconds(0.5f);
            Assert.True(Focus.IsDragging);
            fixture.Game.Press(press);                                    // lets go, and it is eaten
            fixture.Game.Seconds(4);
        }
        Assert.Same(fixture.View, Vorel.Flow.FlowManager.Instance.CurrentView);
    }

    /// After opening the shelf with a finger, the player starts there, not at the button that leads to the ride.
    [Fact]
    public void The_first_key_after_a_touch_focuses_the_shelf()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.Game.Press(Keys.Return);
        Assert.IsType<ShelfSlot>(Focus.Focused);
    }

    [Theory]
    [InlineData(Keys.E, Keys.Q), InlineData(Keys.PadShoulderRight, Keys.PadShoulderLeft)]
    public void Keys_can_buy_and_resize_a_decoration(Keys larger, Keys smaller)
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(500);
        for (int i = 0; i < 3; i++)
        {
            fixture.Game.Press(Keys.E);
            fixture.Game.Seconds(3.5f);
        }
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
        for (int i = 0; i < 3; i++)                                       // takes the item, then focuses and presses the buy button
        {
            fixture.Game.Press(Keys.Return);
            fixture.Game.Seconds(2);
        }
        Assert.True(Focus.IsDragging);
        var decoration = Node.FindEverywhere<DecorationTransformableController>().Single(it => it.Node.ActiveInTree);
        float size = decoration.CurrentScaleRatio;
        fixture.Game.Press(larger, 0.4f);
        float grown = decoration.CurrentScaleRatio;
        fixture.Game.Press(smaller, 0.8f);
        Assert.True(grown > size * 1.1f && decoration.CurrentScaleRatio < size * 0.95f, $"{size} > {grown} > {decoration.CurrentScaleRatio}");
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
    }

    [Fact]
    public void The_resize_hint_follows_a_decoration_moved_by_keys()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        while (fixture.Tray.CurrentActivity != eActivity.DECOR)
        {
            fixture.Game.Press(Keys.E);
            fixture.Game.Seconds(3.5f);
        }
        for (int i = 0; i < 3; i++)
        {
            fixture.Game.Press(Keys.Return);
            fixture.Game.Seconds(2);
        }
        var pinchBubbles = Node.FindEverywhere<ActivityDecorFtuxState>().Single().m_PinchBubbles;
        fixture.Game.Until(() => Focus.IsDragging && pinchBubbles.TrueForAll(it => it.Node.ActiveInTree && it.MeshRenderer.Enabled));
        var decoration = Node.FindEverywhere<DecorationTransformableController>().Single(it => it.Node.ActiveInTree).Node;
        float from = decoration.Position.X, beside = Beside();
        fixture.Game.Press(Keys.Left, 0.5f);
        fixture.Game.Frame(2);
        Assert.True(from - decoration.Position.X > 30);
        Assert.Equal(beside, Beside(), 3f);                                                 // they move along

        float Beside() => (pinchBubbles[0].Node.Position.X + pinchBubbles[1].Node.Position.X) / 2 - decoration.Position.X;
    }

    [Fact]
    public void Armour_chosen_by_a_double_press_stays_on()
    {
        using var fixture = new StableFixture();
        foreach (var turn in (Keys[])[Keys.E, Keys.Q])
        {
            fixture.Game.Press(turn);
            fixture.Game.Seconds(3.5f);
        }
        Assert.Equal(eActivity.ARMOR, fixture.Tray.CurrentActivity);
        var item = (StableBaseTrayItem)Focus.Focused!.Node.Get<Vorel.UI.Scrollers.ItemContainer>()!.ScrollDataItem!;
        item.UnlockItem();
        for (int i = 0; i < 15; i++)
        {
            fixture.Game.Press(Keys.Return);
            fixture.Game.Seconds(0.3f);
            Assert.True(item.Selected);
        }
    }

    /// The button is in front of it and would get a finger's touch.
    [Fact]
    public void Keys_take_the_focused_item_even_behind_the_home_button()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        var friend = Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        friend.Parent!.Position = fixture.View.m_HomeButton!.Node.Position with { Z = friend.Parent.Position.Z };
        fixture.Game.Press(Keys.Return);
        friend.Get<FocusableItem>()!.RequestFocus();
        fixture.Game.Frame(2);
        float height = friend.Position.Y;
        fixture.Game.Press(Keys.Down, 0.2f);
        Assert.True(friend.Position.Y < height - 20, $"{height} > {friend.Position.Y}");
    }

    /// The fairy turns the wheel only for players who do nothing.
    [Fact]
    public void The_shelf_stays_open_while_a_new_player_navigates_by_keys()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.OneTime["first visit"].Reach(session);
        var stable = session.Until<StableView>(12);
        session.Game.Press(Keys.E);
        session.Wait(5);
        session.Game.Press(Keys.Return);                                  // an apple, which completes the lesson
        session.Wait(1.5f);
        session.Game.Press(Keys.Return);
        session.Wait(3);
        for (int i = 0; i < 20; i++)
        {
            session.Game.Press(i % 2 == 0 ? Keys.Right : Keys.Left);
            session.Wait(1);
            Assert.Equal(eActivity.FOOD, stable.m_StableScrollItemController!.CurrentActivity);
        }
    }

    /// A player who is holding an item and deciding where to put it is not idle.
    [Fact]
    public void The_fairy_does_not_interrupt_a_player_who_holds_an_item()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.OneTime["first visit"].Reach(session);
        var shelf = session.Until<StableView>(12).m_StableScrollItemController!;
        EmberManager.Instance.SetTotalEmbers(500);
        for (int i = 0; i < 4 && shelf.CurrentActivity != eActivity.DECOR; i++)
        {
            session.Game.Press(Keys.E);
            session.Wait(4);
        }
        foreach (float pause in (float[])[3, 1, 3, 12, 15])               // opens its page, sets the focus, buys it, puts it down, takes it again
        {
            session.Game.Press(Keys.Return);
            session.Wait(pause);
        }
        Assert.Equal((eActivity.DECOR, true), (shelf.CurrentActivity, Focus.IsDragging));
    }
}
