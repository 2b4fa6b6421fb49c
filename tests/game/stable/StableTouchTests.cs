using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Gameplay.Stickers;
using Vorel.Saving;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// Touches in the stable, and what happens when they are interrupted.
public sealed class StableTouchTests : IDisposable
{
    readonly StableFixture visit = new();

    public void Dispose() => visit.Dispose();

    StableTouchableGameController? ControllerOf(eActivity activity) => activity switch
    {
        eActivity.BRUSH => visit.View.m_BrushGameController, eActivity.FOOD => visit.View.m_FoodGameController, _ => null
    };

    bool IsTaken(eActivity activity) => ControllerOf(activity)?.HasItem ?? Node.FindByName("TempStickerContainer") != null;
    Vector3 ShelfPosition(string id) => visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position;

    string OpenShelf(eActivity activity)
    {
        string id = activity == eActivity.BRUSH ? eBrushId.DEFAULT : activity == eActivity.FOOD ? eFoodId.APPLE : visit.Horse.Value + "_01";
        if (activity == eActivity.DECOR) StableDataManager.Instance.BuyItem(id, activity, 1);
        visit.Choose(activity);
        return id;
    }

    // Takes an item from the shelf and keeps the finger down.
    void Carry(string id, int finger, float aside = 0)
    {
        var from = StableFixture.ToScreen(ShelfPosition(id));
        Headless.Finger(finger, true, from);
        for (int i = 0; i < 20; i++)
        {
            visit.Game.Frame();
            Headless.Move(finger, from + WholeGame.ToPixels(aside * i / 20, 12 * i));
        }
        visit.Game.Frame(2);
    }

    /// Only a brush keeps floating until the player returns. The next item from that shelf must work as usual.
    [Theory]
    [InlineData(eActivity.BRUSH, "wheel"), InlineData(eActivity.FOOD, "wheel"), InlineData(eActivity.DECOR, "wheel")]
    [InlineData(eActivity.BRUSH, "window"), InlineData(eActivity.FOOD, "window"), InlineData(eActivity.DECOR, "window")]
    public void Items_of_a_lost_touch_do_not_stay_in_the_air(eActivity activity, string loss)
    {
        string id = OpenShelf(activity);
        Carry(id, 2);
        if (loss == "wheel") visit.Choose(eActivity.ARMOR);
        else
        {
            Headless.Focus(true);
            Headless.Suspend(true);
            visit.Game.Frame(10);
            Headless.Suspend(false);
            visit.Game.Frame(3);
        }
        Headless.Finger(2, false, WholeGame.At(-683, -384));
        visit.Game.Frame();
        if (loss == "wheel") visit.Choose(activity);
        Assert.Equal((activity, loss) == (eActivity.BRUSH, "window"), IsTaken(activity));
        Assert.Equal(Vector3.One, visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.LocalScale);
        if (ControllerOf(activity) is { } game) Assert.False(game.IsHeld);
        Carry(id, 2);
        Assert.True(IsTaken(activity));
    }

    /// A finger that was lost is not a tap, and only a tap feeds.
    [Fact]
    public void Leaving_while_holding_an_apple_does_not_feed_the_horse()
    {
        visit.TapItem(OpenShelf(eActivity.FOOD));
        var horse = visit.Horse;
        float before = StableDataManager.Instance.GetAppetite(horse);
        Headless.Finger(2, true, StableFixture.ToScreen(visit.View.m_FoodGameController!.Node.Position));
        visit.Game.Frame(3);
        visit.Tap(visit.View.m_HomeButton!.Node.Position);
        visit.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView, 20);
        Assert.Equal(before, StableDataManager.Instance.GetAppetite(horse));
    }

    [Fact]
    public void The_other_hand_can_take_another_brush()
    {
        Carry(OpenShelf(eActivity.BRUSH), 2);
        var other = visit.Tray.ScrollData!.ComponentList.OfType<BrushTrayDataItem>().First(it => it.Purchased && it.ItemID != eBrushId.DEFAULT && visit.Tray.IsItemVisible(it));
        Carry(other.ItemID!, 3, -200);
        var brush = visit.View.m_BrushGameController!;
        var position = brush.Node.Position;
        Assert.Equal(other.ItemID, brush.CurrentItemId);
        Headless.Move(2, StableFixture.ToScreen(new(200, 100, 0)));
        visit.Game.Frame(2);
        Assert.Equal(position.X, brush.Node.Position.X, 1f);              // it does not jump to the hand that held the first one
    }

    [Theory]
    [InlineData(eActivity.DECOR), InlineData(eActivity.ARMOR)]
    public void Two_hands_can_place_two_items(eActivity activity)
    {
        string[] ids = activity == eActivity.DECOR ? [visit.Horse.Value + "_01", visit.Horse.Value + "_02"]
            : [.. eArmourId.GetCharacterArmours(visit.Horse).Take(2).Select(it => it.Value)];
        foreach (string id in ids) StableDataManager.Instance.BuyItem(id, activity, 1);
        visit.Choose(activity);
        for (int i = 0; i < 2; i++) Carry(ids[i], 2 + i, -100 * i);
        for (int i = 0; i < 2; i++) Headless.Finger(2 + i, false, StableFixture.ToScreen(new(0, 100, 0)));
        visit.Game.Seconds(0.5f);
        Assert.All(ids, id => Assert.True(StableDataManager.Instance.IsSelected(id, activity, visit.Horse)));
        Assert.Equal(activity == eActivity.DECOR ? 2 : 0, StickerOnStageManager.Instance.StickersOnStage.Count);
        Assert.Null(Node.FindByName("TempStickerContainer"));
    }

    [Fact]
    public void Decorations_moved_by_a_narrow_window_return_in_a_wide_one()
    {
        visit.Choose(eActivity.DECOR);
        var room = (DecorationStickerOnStageManager)StickerOnStageManager.Instance;
        var thing = room.AddStickerFromTap(visit.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName)!.Node.Find<TransformableController>()!.Node;
        thing.Position = room.m_LeftLimit!.Position with { Y = 0 };
        var (position, kept) = (thing.Position, room.CreationToXML());
        Widen(-150);
        Assert.True(thing.Position.X > room.m_LeftLimit.Position.X - 1);
        Assert.Equal(kept, room.CreationToXML());
        Widen(150);
        Assert.Equal(position.X, thing.Position.X, 0.01f);

        void Widen(float by)
        {
            foreach (var limit in (Node[])[room.m_LeftLimit!, room.m_RightLimit!]) limit.Position += new Vector3(MathF.Sign(limit.Position.X) * by, 0, 0);
            visit.Game.Frame(2);
        }
    }

    /// The first one is put down when the other hand takes the second.
    [Fact]
    public void An_item_dragged_by_both_hands_is_placed_once()
    {
        string id = OpenShelf(eActivity.DECOR);
        for (int finger = 2; finger < 4; finger++) Carry(id, finger, -100 * finger);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, StableFixture.ToScreen(new(0, 100, 0)));
        visit.Game.Seconds(0.5f);
        Assert.Single(StickerOnStageManager.Instance.StickersOnStage);
        Assert.True(StableDataManager.Instance.IsSelected(id, eActivity.DECOR, visit.Horse));
    }

    [Fact]
    public void A_dragged_item_does_not_jump_to_the_other_hand()
    {
        Carry(OpenShelf(eActivity.DECOR), 2);
        var thing = Node.FindByName("TempStickerContainer")!.Find<TransformableController>()!.Node;
        var position = thing.Position;
        Headless.Finger(3, true, StableFixture.ToScreen(position));
        visit.Game.Frame(2);
        Headless.Move(3, StableFixture.ToScreen(position + new Vector3(200, 100, 0)));
        visit.Game.Frame(2);
        Assert.Equal(position, thing.Position);
    }

    [Fact]
    public void Resizing_with_the_mouse_wheel_is_saved_at_once()
    {
        visit.TapItem(OpenShelf(eActivity.DECOR));
        Headless.Wheel(StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position), 2);
        visit.Game.Frame(3);
        string kept = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, visit.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), kept);
    }

    [Fact]
    public void The_bin_disappears_when_the_other_hand_removes_the_decoration()
    {
        string id = OpenShelf(eActivity.DECOR);
        visit.TapItem(id);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        Headless.Finger(2, true, position);
        visit.Game.Frame(3);
        Headless.Move(2, position + WholeGame.ToPixels(0, 40));
        visit.Game.Seconds(0.5f);
        var bin = StickerGameManager.Instance!.DeleteButton!.Node;
        Assert.True(bin.LocalScale.X > 0.5f);
        visit.TapItem(id);
        Assert.Empty(StickerOnStageManager.Instance.StickersOnStage);
        Assert.Equal(0, bin.LocalScale.X);
    }

    /// A thought bubble would get between the hand and the horse.
    [Fact]
    public void No_thought_bubble_appears_while_a_decoration_is_held()
    {
        visit.TapItem(OpenShelf(eActivity.DECOR));
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => thought.IsShowing, 30);
        Headless.Finger(2, true, StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position));
        visit.Game.Seconds(1);
        Assert.False(thought.IsShowing);
    }

    /// Another petal moves to the top and away again.
    [Fact]
    public void A_held_decoration_stays_in_place_while_the_other_hand_turns_the_wheel()
    {
        visit.TapItem(OpenShelf(eActivity.DECOR));
        var thing = Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        var position = StableFixture.ToScreen(thing.Position);
        Headless.Finger(2, true, position);
        visit.Game.Frame(3);
        Headless.Move(2, position + WholeGame.ToPixels(0, 40));
        visit.Game.Frame(3);
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var petals = Node.FindEverywhere<ActivityScrollableObject>().Select(it => StableFixture.ToScreen(it.Node.Position)).ToList();
        var center = petals.Aggregate((a, b) => a + b) / petals.Count;
        var rim = petals.MaxBy(it => it.Y) - center;
        Vector2 At(int degrees) => center + Vector2.Transform(rim, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));
        Headless.Finger(3, true, At(0));
        for (int i = 1; i <= 60; i++, visit.Game.Frame()) Headless.Move(3, At(i));
        Assert.Equal(eActivity.NONE, wheel.CurrentActivity);
        for (int i = 60; i >= 0; i--, visit.Game.Frame()) Headless.Move(3, At(i));
        Headless.Finger(3, false, At(0));
        visit.Game.Until(() => wheel.CurrentActivity == eActivity.DECOR);
        var before = thing.Position;
        Headless.Move(2, position + WholeGame.ToPixels(0, 90));
        visit.Game.Frame(2);
        Assert.True(thing.Position.Y > before.Y + 40);
        Headless.Finger(2, false, position + WholeGame.ToPixels(0, 90));
        visit.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    /// The lesson shows it like this. A player who lifts one finger may start again. Beside the horse's friend, the right finger is on the food petal.
    [Theory, InlineData("_07", 1), InlineData("_03", 1), InlineData("_03", -1)]
    public void Two_fingers_beside_a_decoration_resize_it_in_place(string kind, int first)
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + kind, StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var thing = Node.FindEverywhere<DecorationTransformableController>().Single();
        var (position, center, side) = (thing.Node.Position, StableFixture.ToScreen(thing.Node.Position), first * WholeGame.ToPixels(126, 28));
        Headless.Finger(2, true, center + side);
        visit.Game.Frame(6);
        for (int i = 0; i < 2; i++)
        {
            float size = thing.CurrentScaleRatio;
            Headless.Finger(3, true, center - side);
            visit.Game.Frame(3);
            Headless.Move(3, center - 1.5f * side);
            visit.Game.Frame(3);
            Assert.Equal(size * 1.25f, thing.CurrentScaleRatio, 0.01f);
            Headless.Finger(3, false, center - 1.5f * side);
            visit.Game.Frame(3);
        }
        Headless.Finger(2, false, center + side);
        visit.Game.Seconds(2);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        Assert.Equal(position, thing.Node.Position);
        Assert.False(TransformableController.IsHolding);
        string kept = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, visit.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), kept);
    }

    /// One finger holds it and moves down over the shelf. With both fingers, it may be carried there.
    [Theory, InlineData(0, -1, 1), InlineData(10, -1, 1), InlineData(0, 1, 0), InlineData(0, 0, 0)]
    public void Resizing_a_decoration_beside_the_shelf_does_not_remove_it(int frames, int along, int stay)
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_01", StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        Vector2 down = WholeGame.ToPixels(10, -8), other = position + WholeGame.ToPixels(-40, 120);
        Headless.Finger(2, true, position);
        Headless.Finger(3, true, other);
        for (int i = 1; i <= 20; i++, visit.Game.Frame())
        {
            Headless.Move(2, position + i * down);
            Headless.Move(3, other + i * along * down);
        }
        Assert.True(StickerGameManager.Instance!.IsInDeletionArea(CameraManager.Instance.MainCamera!.ScreenToWorld(new(position + 20 * down, 0))));
        Headless.Finger(3, false, other + 20 * along * down);
        visit.Game.Frame(frames);
        Headless.Finger(2, false, position + 20 * down);
        visit.Game.Seconds(0.5f);
        Assert.Equal(stay, StickerOnStageManager.Instance.StickersOnStage.Count);
    }

    /// The horse's friend sits beside the food petal.
    [Fact]
    public void A_second_finger_that_resizes_a_decoration_does_not_tap_the_wheel()
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        var apples = position + WholeGame.ToPixels(102, -14);
        Headless.Finger(2, true, position);
        visit.Game.Frame(2);
        Headless.Finger(3, true, apples);
        visit.Game.Seconds(1);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, position);
        visit.Game.Seconds(0.5f);
        visit.Game.Tap(apples.X, apples.Y);
        visit.Game.Until(() => visit.Tray.CurrentActivity == eActivity.FOOD);
    }

    /// In directions that could also mean scrolling the shelf or pulling the item out.
    [Theory]
    [InlineData(eActivity.DECOR, 37, 180), InlineData(eActivity.BRUSH, 34, 180)]
    [InlineData(eActivity.DECOR, 37, 90), InlineData(eActivity.FOOD, 37, 90), InlineData(eActivity.BRUSH, 37, -80)]
    public void A_sliding_tap_still_takes_an_item_from_the_shelf(eActivity activity, float far, float degrees)
    {
        visit.SlidingTap(ShelfPosition(OpenShelf(activity)), far, 10, degrees);
        visit.Game.Seconds(0.5f);
        Assert.True(ControllerOf(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count == 1);
    }

    /// The shelf does not move there, so the finger ends on the item on which it started.
    [Fact]
    public void Scrolling_past_the_end_of_the_shelf_takes_no_item()
    {
        var position = StableFixture.ToScreen(ShelfPosition(OpenShelf(eActivity.FOOD)));
        visit.Game.Drag(position - WholeGame.ToPixels(25, 0), position + WholeGame.ToPixels(25, 0), 0.2f);
        visit.Game.Seconds(0.5f);
        Assert.False(IsTaken(eActivity.FOOD));
    }

    [Theory, InlineData(0), InlineData(-1)]
    public void Items_line_up_with_the_shelf_at_both_ends(int end)
    {
        visit.Choose(eActivity.FOOD);
        var list = visit.Tray.ScrollData!.ComponentList;
        if (end < 0) visit.Tray.ScrollTo(visit.Tray.ScrollVelocity, list.Count - 1, true, false);
        visit.Game.Seconds(2);
        var hollows = Node.FindEverywhere<Vorel.Sprites.VorelSprite>().Where(it => it.Node.Name == "Hollow").Select(it => it.Node.Position.X).Order().ToList();
        var things = list.Where(visit.Tray.IsItemVisible).Select(it => it.ToBeDisplayed!.Position.X).Order().ToList();
        Assert.Equal(hollows.Count, things.Count);
        for (int i = 0; i < hollows.Count; i++) Assert.Equal(hollows[i], things[i], 0.5f);
        Assert.True(visit.Tray.IsItemVisible(end < 0 ? list[^1] : list[0]));
    }

    /// A finger that slips still taps. Once it scrolls, the items need not catch up with it at once.
    [Fact]
    public void The_shelf_follows_a_finger_without_jumping()
    {
        OpenShelf(eActivity.FOOD);
        var position = StableFixture.ToScreen(ShelfPosition(eFoodId.CORN_COB));
        float first = ShelfPosition(eFoodId.CORN_COB).X, before = first;
        Headless.Finger(2, true, position);
        for (int i = 1; i <= 100; i++)
        {
            Headless.Move(2, position - WholeGame.ToPixels(i, 0));
            visit.Game.Frame();
            Assert.InRange(before - ShelfPosition(eFoodId.CORN_COB).X, 0, 15);
            before = ShelfPosition(eFoodId.CORN_COB).X;
        }
        Assert.Equal(first - 100, before, 3f);
        Headless.Finger(2, false, position - WholeGame.ToPixels(100, 0));
    }

    [Fact]
    public void A_scrolling_shelf_stops_under_the_finger()
    {
        OpenShelf(eActivity.FOOD);
        var position = StableFixture.ToScreen(ShelfPosition(eFoodId.CORN_COB));
        visit.Game.Drag(position, position - WholeGame.ToPixels(120, 0), 0.1f);
        visit.Game.Frame(5);
        float before = ShelfPosition(eFoodId.CORN_COB).X;
        Headless.Finger(2, true, position);
        visit.Game.Frame();
        Assert.Equal(before, ShelfPosition(eFoodId.CORN_COB).X, 1f);
        Headless.Finger(2, false, position);
    }

    /// One step to the side is not scrolling yet.
    [Fact]
    public void A_slow_trembling_finger_can_still_drag_an_item_off_the_shelf()
    {
        var position = StableFixture.ToScreen(ShelfPosition(OpenShelf(eActivity.BRUSH)));
        Headless.Finger(2, true, position);
        foreach (var direction in (Vector2[])[WholeGame.ToPixels(1, 30), WholeGame.ToPixels(-2, 30), WholeGame.ToPixels(0, 60), WholeGame.ToPixels(0, 200)])
        {
            visit.Game.Frame(2);
            Headless.Move(2, position + direction);
        }
        visit.Game.Frame(2);
        Assert.True(ControllerOf(eActivity.BRUSH)!.HasItem);
        Headless.Finger(2, false, position + WholeGame.ToPixels(0, 200));
    }

    /// A touchpad taps for one frame.
    [Fact]
    public void The_bin_disappears_after_a_quick_tap_on_a_decoration()
    {
        visit.TapItem(OpenShelf(eActivity.DECOR));
        visit.Tap(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        visit.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    [Fact]
    public void Double_tapped_items_keep_their_size()
    {
        string id = OpenShelf(eActivity.DECOR);
        var position = ShelfPosition(id);
        for (int i = 0; i < 2; i++)
        {
            visit.Tap(position);
            visit.Game.Seconds(0.15f);
        }
        Assert.All(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// Its items are still rolling into place, so another one arrives under the finger.
    [Fact]
    public void Items_touched_while_the_shelf_fills_keep_their_size()
    {
        visit.Choose(eActivity.DECOR);
        visit.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node.Position);
        visit.Game.Until(() => visit.Tray is { IsShown: true, IsScrolling: false, ScrollData: StableScrollData { Activity: eActivity.ARMOR } });
        visit.Game.Frame(8);
        var position = StableFixture.ToScreen(visit.Tray.ScrollData!.ComponentList.First(visit.Tray.IsItemVisible).ToBeDisplayed!.Position);
        Headless.Finger(2, true, position);
        visit.Game.Frame(2);
        Assert.Contains(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => it.DataStableItem!.Node.LocalScale.X < 1);
        visit.Game.Seconds(1);
        Headless.Finger(2, false, position);
        visit.Game.Frame(2);
        Assert.All(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// A hand that brings it back easily moves too far.
    [Theory]
    [InlineData(eActivity.BRUSH, 4), InlineData(eActivity.DECOR, 4), InlineData(eActivity.DECOR, -40)]
    public void Items_dropped_below_the_shelf_return_to_it(eActivity activity, float height)
    {
        visit.TapItem(OpenShelf(activity));
        var thing = ControllerOf(activity)?.Node ?? Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        visit.Game.Drag(StableFixture.ToScreen(thing.Position), new(StableFixture.ToScreen(visit.Tray.CenterPoint.Position).X, height), 0.4f);
        visit.Game.Frame(2);
        Assert.False(ControllerOf(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count > 0);
    }

    /// The shelf cannot change beneath a page, so it must do so afterwards.
    [Fact]
    public void The_shelf_returns_after_a_price_was_opened_while_the_wheel_turned()
    {
        visit.Choose(eActivity.FOOD);
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var center = wheel.Node.Position;
        var dear = visit.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => !it.Purchased && visit.Tray.IsItemVisible(it));
        visit.Game.Drag(StableFixture.ToScreen(center + new Vector3(-90, 0, 0)), StableFixture.ToScreen(center + new Vector3(-40, 85, 0)), 0.5f);
        visit.Game.Until(() => wheel.IsTurningTo);
        visit.Tap(dear.ToBeDisplayed!.Position);
        visit.Game.Until(() => FlowManager.Instance is { CurrentView: ItemPurchasePopupView, IsBusy: false });
        visit.Game.Seconds(2);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => FlowManager.Instance is { CurrentView: StableView, IsBusy: false });
        visit.Game.Seconds(4);
        Assert.NotEqual(eActivity.FOOD, visit.Tray.CurrentActivity);
        Assert.Equal(visit.Tray.CurrentActivity, ((StableScrollData)visit.Tray.ScrollData!).Activity);
        Assert.True(visit.Tray.IsIdle);
    }
}
