using System.Numerics;
using Engine;
using Vorel.Audio;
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
    readonly StableFixture fixture = new();

    public void Dispose() => fixture.Dispose();

    StableTouchableGameController? ControllerOf(eActivity activity) => activity switch
    {
        eActivity.BRUSH => fixture.View.m_BrushGameController, eActivity.FOOD => fixture.View.m_FoodGameController, _ => null
    };

    bool IsTaken(eActivity activity) => ControllerOf(activity)?.HasItem ?? Node.FindByName("TempStickerContainer") != null;
    Vector3 ShelfPosition(string id) => fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position;

    string OpenShelf(eActivity activity)
    {
        string id = activity == eActivity.BRUSH ? eBrushId.DEFAULT : activity == eActivity.FOOD ? eFoodId.APPLE : fixture.Horse.Value + "_01";
        if (activity == eActivity.DECOR) StableDataManager.Instance.BuyItem(id, activity, 1);
        fixture.Choose(activity);
        return id;
    }

    // Takes an item from the shelf and keeps the finger down.
    void Carry(string id, int finger, float xOffset = 0)
    {
        var from = StableFixture.ToScreen(ShelfPosition(id));
        Headless.Finger(finger, true, from);
        for (int i = 0; i < 20; i++)
        {
            fixture.Game.Frame();
            Headless.MoveFinger(finger, from + WholeGame.ToPixels(xOffset * i / 20, 12 * i));
        }
        fixture.Game.Frame(2);
    }

    /// Only a brush keeps floating until the player returns. The next item from that shelf must work as usual.
    [Theory]
    [InlineData(eActivity.BRUSH, "wheel"), InlineData(eActivity.FOOD, "wheel"), InlineData(eActivity.DECOR, "wheel")]
    [InlineData(eActivity.BRUSH, "window"), InlineData(eActivity.FOOD, "window"), InlineData(eActivity.DECOR, "window")]
    public void Items_of_a_lost_touch_do_not_stay_in_the_air(eActivity activity, string cause)
    {
        string id = OpenShelf(activity);
        Carry(id, 2);
        if (cause == "wheel") fixture.Choose(eActivity.ARMOR);
        else
        {
            Headless.Focus(true);
            Headless.Suspend(true);
            fixture.Game.Frame(10);
            Headless.Suspend(false);
            fixture.Game.Frame(3);
        }
        Headless.Finger(2, false, WholeGame.At(-683, -384));
        fixture.Game.Frame();
        if (cause == "wheel") fixture.Choose(activity);
        Assert.Equal((activity, cause) == (eActivity.BRUSH, "window"), IsTaken(activity));
        Assert.Equal(Vector3.One, fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.LocalScale);
        if (ControllerOf(activity) is { } controller) Assert.False(controller.IsHeld);
        Carry(id, 2);
        Assert.True(IsTaken(activity));
    }

    /// A finger that was lost is not a tap, and only a tap feeds.
    [Fact]
    public void Leaving_while_holding_an_apple_does_not_feed_the_horse()
    {
        fixture.TapItem(OpenShelf(eActivity.FOOD));
        var horse = fixture.Horse;
        float before = StableDataManager.Instance.GetAppetite(horse);
        Headless.Finger(2, true, StableFixture.ToScreen(fixture.View.m_FoodGameController!.Node.Position));
        fixture.Game.Frame(3);
        fixture.Tap(fixture.View.m_HomeButton!.Node.Position);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView, 20);
        Assert.Equal(before, StableDataManager.Instance.GetAppetite(horse));
    }

    /// Armor that the horse already wears must not vanish when it is brought to the horse once more.
    [Fact]
    public void Armor_is_worn_when_dropped_on_the_horse_and_off_when_dropped_on_the_shelf()
    {
        string piece = eArmourId.GetCharacterArmours(fixture.Horse)[0].Value;
        StableDataManager.Instance.BuyItem(piece, eActivity.ARMOR, 1);
        fixture.Choose(eActivity.ARMOR);
        foreach (bool isOnHorse in (bool[])[true, true, false, false])
        {
            Carry(piece, 2);
            var target = StableFixture.ToScreen(isOnHorse ? new(0, 100, 0) : ShelfPosition(piece));
            Headless.MoveFinger(2, target);
            fixture.Game.Frame(3);
            Headless.Finger(2, false, target);
            fixture.Game.Frame(60);
            Assert.Equal(isOnHorse, StableDataManager.Instance.IsSelected(piece, eActivity.ARMOR, fixture.Horse));
        }
    }

    /// As small as on the shelf, a rug dropped on the horse would be out of sight behind it.
    [Fact]
    public void A_rug_is_as_large_after_dragging_as_after_a_tap()
    {
        string rug = OpenShelf(eActivity.DECOR);
        fixture.TapItem(rug);
        float size = Size();
        fixture.TapItem(rug);
        Carry(rug, 2);
        Headless.Finger(2, false, WholeGame.At(0, 0));
        fixture.Game.Seconds(1);
        Assert.Equal(size, Size(), 0.01f);

        static float Size() => Node.FindEverywhere<DecorationTransformableController>().Single().Node.WorldScale.X;
    }

    [Fact]
    public void The_other_hand_can_take_another_brush()
    {
        Carry(OpenShelf(eActivity.BRUSH), 2);
        var other = fixture.Tray.ScrollData!.ComponentList.OfType<BrushTrayDataItem>()
            .First(it => it.Purchased && it.ItemID != eBrushId.DEFAULT && fixture.Tray.IsItemVisible(it));
        Carry(other.ItemID!, 3, -200);
        var brush = fixture.View.m_BrushGameController!;
        var position = brush.Node.Position;
        Assert.Equal(other.ItemID, brush.CurrentItemId);
        Headless.MoveFinger(2, StableFixture.ToScreen(new(200, 100, 0)));
        fixture.Game.Frame(2);
        Assert.Equal(position.X, brush.Node.Position.X, 1f);              // it does not jump to the hand that held the first one
    }

    [Theory]
    [InlineData(eActivity.DECOR), InlineData(eActivity.ARMOR)]
    public void Two_hands_can_place_two_items(eActivity activity)
    {
        string[] ids = activity == eActivity.DECOR ? [fixture.Horse.Value + "_01", fixture.Horse.Value + "_02"]
            : [.. eArmourId.GetCharacterArmours(fixture.Horse).Take(2).Select(it => it.Value)];
        foreach (string id in ids) StableDataManager.Instance.BuyItem(id, activity, 1);
        fixture.Choose(activity);
        for (int i = 0; i < 2; i++) Carry(ids[i], 2 + i, -100 * i);
        for (int i = 0; i < 2; i++) Headless.Finger(2 + i, false, StableFixture.ToScreen(new(0, 100, 0)));
        fixture.Game.Seconds(0.5f);
        Assert.All(ids, id => Assert.True(StableDataManager.Instance.IsSelected(id, activity, fixture.Horse)));
        Assert.Equal(activity == eActivity.DECOR ? 2 : 0, StickerOnStageManager.Instance.StickersOnStage.Count);
        Assert.Null(Node.FindByName("TempStickerContainer"));
    }

    [Fact]
    public void Decorations_moved_by_a_narrow_window_return_in_a_wide_one()
    {
        fixture.Choose(eActivity.DECOR);
        var stageManager = (DecorationStickerOnStageManager)StickerOnStageManager.Instance;
        var decoration = stageManager.AddStickerFromTap(fixture.Horse.Value + "_07",
            StickerOnStageManager.DefaultSheetName)!.Node.Find<TransformableController>()!.Node;
        decoration.Position = stageManager.m_LeftLimit!.Position with { Y = 0 };
        var (position, savedXml) = (decoration.Position, stageManager.CreationToXML());
        Widen(-150);
        Assert.True(decoration.Position.X > stageManager.m_LeftLimit.Position.X - 1);
        Assert.Equal(savedXml, stageManager.CreationToXML());
        Widen(150);
        Assert.Equal(position.X, decoration.Position.X, 0.01f);

        void Widen(float by)
        {
            foreach (var limit in (Node[])[stageManager.m_LeftLimit!, stageManager.m_RightLimit!])
                limit.Position += new Vector3(MathF.Sign(limit.Position.X) * by, 0, 0);
            fixture.Game.Frame(2);
        }
    }

    [Fact]
    public void A_brush_follows_the_finger_to_the_edge_of_the_window()
    {
        float edge = Host.Width / 2 / WholeGame.ToPixels(1, 0).X - 60;
        Carry(OpenShelf(eActivity.BRUSH), 2);
        Headless.MoveFinger(2, StableFixture.ToScreen(new(edge, 0, 0)));
        fixture.Game.Frame(2);
        Assert.Equal(edge, fixture.View.m_BrushGameController!.Node.Position.X, 30f);
    }

    /// The first one is put down when the other hand takes the second.
    [Fact]
    public void An_item_dragged_by_both_hands_is_placed_once()
    {
        string id = OpenShelf(eActivity.DECOR);
        for (int finger = 2; finger < 4; finger++) Carry(id, finger, -100 * finger);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, StableFixture.ToScreen(new(0, 100, 0)));
        fixture.Game.Seconds(0.5f);
        Assert.Single(StickerOnStageManager.Instance.StickersOnStage);
        Assert.True(StableDataManager.Instance.IsSelected(id, eActivity.DECOR, fixture.Horse));
    }

    [Fact]
    public void A_dragged_item_does_not_jump_to_the_other_hand()
    {
        Carry(OpenShelf(eActivity.DECOR), 2);
        var item = Node.FindByName("TempStickerContainer")!.Find<TransformableController>()!.Node;
        var position = item.Position;
        Headless.Finger(3, true, StableFixture.ToScreen(position));
        fixture.Game.Frame(2);
        Headless.MoveFinger(3, StableFixture.ToScreen(position + new Vector3(200, 100, 0)));
        fixture.Game.Frame(2);
        Assert.Equal(position, item.Position);
    }

    [Fact]
    public void Resizing_with_the_mouse_wheel_is_saved_at_once()
    {
        fixture.TapItem(OpenShelf(eActivity.DECOR));
        Headless.Wheel(StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position), 2);
        fixture.Game.Frame(3);
        string savedXml = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, fixture.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), savedXml);
    }

    /// A tap does not put it down: it has its own sound.
    [Theory, InlineData(60, true), InlineData(0, false)]
    public void A_decoration_is_heard_when_it_is_put_down_elsewhere(float distance, bool isHeard)
    {
        fixture.TapItem(OpenShelf(eActivity.DECOR));
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        Headless.Finger(2, true, position);
        fixture.Game.Frame(3);
        position += WholeGame.ToPixels(0, distance);
        Headless.MoveFinger(2, position);
        fixture.Game.Frame(3);
        Headless.Finger(2, false, position);
        fixture.Game.Frame(2);
        Assert.Equal(isHeard, AudioManager.Instance.IsSFXPlaying(AudioManager.FindSFX("UI_Drop")));
    }

    [Fact]
    public void The_bin_disappears_when_the_other_hand_removes_the_decoration()
    {
        string id = OpenShelf(eActivity.DECOR);
        fixture.TapItem(id);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        Headless.Finger(2, true, position);
        fixture.Game.Frame(3);
        Headless.MoveFinger(2, position + WholeGame.ToPixels(0, 40));
        fixture.Game.Seconds(0.5f);
        var bin = StickerGameManager.Instance!.DeleteButton!.Node;
        Assert.True(bin.LocalScale.X > 0.5f);
        Assert.True(bin.Position.Z < DecorationItemManager.ITEM_DRAG_DEPTH);    // what is held over it must not hide it
        fixture.TapItem(id);
        Assert.Empty(StickerOnStageManager.Instance.StickersOnStage);
        Assert.Equal(0, bin.LocalScale.X);
    }

    /// A thought bubble would get between the hand and the horse.
    [Fact]
    public void No_thought_bubble_appears_while_a_decoration_is_held()
    {
        fixture.TapItem(OpenShelf(eActivity.DECOR));
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        fixture.Game.Until(() => thought.IsShowing, 30);
        Headless.Finger(2, true, StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position));
        fixture.Game.Seconds(1);
        Assert.False(thought.IsShowing);
    }

    /// Another petal moves to the top and away again.
    [Fact]
    public void A_held_decoration_stays_in_place_while_the_other_hand_turns_the_wheel()
    {
        fixture.TapItem(OpenShelf(eActivity.DECOR));
        var decoration = Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        var position = StableFixture.ToScreen(decoration.Position);
        Headless.Finger(2, true, position);
        fixture.Game.Frame(3);
        Headless.MoveFinger(2, position + WholeGame.ToPixels(0, 40));
        fixture.Game.Frame(3);
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var petals = Node.FindEverywhere<ActivityScrollableObject>().Select(it => StableFixture.ToScreen(it.Node.Position)).ToList();
        var center = petals.Aggregate((a, b) => a + b) / petals.Count;
        var rim = petals.MaxBy(it => it.Y) - center;
        Vector2 At(int degrees) => center + Vector2.Transform(rim, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));
        Headless.Finger(3, true, At(0));
        for (int i = 1; i <= 60; i++, fixture.Game.Frame()) Headless.MoveFinger(3, At(i));
        Assert.Equal(eActivity.NONE, wheel.CurrentActivity);
        for (int i = 60; i >= 0; i--, fixture.Game.Frame()) Headless.MoveFinger(3, At(i));
        Headless.Finger(3, false, At(0));
        fixture.Game.Until(() => wheel.CurrentActivity == eActivity.DECOR);
        var before = decoration.Position;
        Headless.MoveFinger(2, position + WholeGame.ToPixels(0, 90));
        fixture.Game.Frame(2);
        Assert.True(decoration.Position.Y > before.Y + 40);
        Headless.Finger(2, false, position + WholeGame.ToPixels(0, 90));
        fixture.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    /// The lesson shows it like this. A player who lifts one finger may start again. Beside the horse's friend, the right finger is on the food petal.
    [Theory, InlineData("_07", 1), InlineData("_03", 1), InlineData("_03", -1)]
    public void Two_fingers_beside_a_decoration_resize_it_in_place(string itemSuffix, int firstSide)
    {
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + itemSuffix, StickerOnStageManager.DefaultSheetName);
        fixture.Game.Frame(5);
        var decoration = Node.FindEverywhere<DecorationTransformableController>().Single();
        var (position, center, side) = (decoration.Node.Position, StableFixture.ToScreen(decoration.Node.Position), firstSide * WholeGame.ToPixels(126, 28));
        Headless.Finger(2, true, center + side);
        fixture.Game.Frame(6);
        for (int i = 0; i < 2; i++)
        {
            float size = decoration.CurrentScaleRatio;
            Headless.Finger(3, true, center - side);
            fixture.Game.Frame(3);
            Headless.MoveFinger(3, center - 1.5f * side);
            fixture.Game.Frame(3);
            Assert.Equal(size * 1.25f, decoration.CurrentScaleRatio, 0.01f);
            Headless.Finger(3, false, center - 1.5f * side);
            fixture.Game.Frame(3);
        }
        Headless.Finger(2, false, center + side);
        fixture.Game.Seconds(2);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
        Assert.Equal(position, decoration.Node.Position);
        Assert.False(TransformableController.IsHoldingScalable);
        string savedXml = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, fixture.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), savedXml);
    }

    /// One finger holds it and moves down over the shelf. With both fingers, it may be carried there.
    [Theory, InlineData(0, -1, 1), InlineData(10, -1, 1), InlineData(0, 1, 0), InlineData(0, 0, 0)]
    public void Resizing_a_decoration_beside_the_shelf_does_not_remove_it(int frames, int along, int remaining)
    {
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_01", StickerOnStageManager.DefaultSheetName);
        fixture.Game.Frame(5);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        Vector2 down = WholeGame.ToPixels(10, -8), other = position + WholeGame.ToPixels(-40, 120);
        Headless.Finger(2, true, position);
        Headless.Finger(3, true, other);
        for (int i = 1; i <= 20; i++, fixture.Game.Frame())
        {
            Headless.MoveFinger(2, position + i * down);
            Headless.MoveFinger(3, other + i * along * down);
        }
        Assert.True(StickerGameManager.Instance!.IsInDeletionArea(CameraManager.Instance.MainCamera!.ScreenToWorld(new(position + 20 * down, 0))));
        Headless.Finger(3, false, other + 20 * along * down);
        fixture.Game.Frame(frames);
        Headless.Finger(2, false, position + 20 * down);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(remaining, StickerOnStageManager.Instance.StickersOnStage.Count);
    }

    /// The horse's friend sits beside the food petal.
    [Fact]
    public void A_second_finger_that_resizes_a_decoration_does_not_tap_the_wheel()
    {
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        fixture.Game.Frame(5);
        var position = StableFixture.ToScreen(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        var foodPetal = position + WholeGame.ToPixels(102, -14);
        Headless.Finger(2, true, position);
        fixture.Game.Frame(2);
        Headless.Finger(3, true, foodPetal);
        fixture.Game.Seconds(1);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, position);
        fixture.Game.Seconds(0.5f);
        fixture.Game.Tap(foodPetal.X, foodPetal.Y);
        fixture.Game.Until(() => fixture.Tray.CurrentActivity == eActivity.FOOD);
    }

    /// In directions that could also mean scrolling the shelf or pulling the item out.
    [Theory]
    [InlineData(eActivity.DECOR, 37, 180), InlineData(eActivity.BRUSH, 34, 180)]
    [InlineData(eActivity.DECOR, 37, 90), InlineData(eActivity.FOOD, 37, 90), InlineData(eActivity.BRUSH, 37, -80)]
    public void A_sliding_tap_still_takes_an_item_from_the_shelf(eActivity activity, float distance, float degrees)
    {
        fixture.SlidingTap(ShelfPosition(OpenShelf(activity)), distance, 10, degrees);
        fixture.Game.Seconds(0.5f);
        Assert.True(ControllerOf(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count == 1);
    }

    /// The shelf does not move there, so the finger ends on the item on which it started.
    [Fact]
    public void Scrolling_past_the_end_of_the_shelf_takes_no_item()
    {
        var position = StableFixture.ToScreen(ShelfPosition(OpenShelf(eActivity.FOOD)));
        fixture.Game.Drag(position - WholeGame.ToPixels(25, 0), position + WholeGame.ToPixels(25, 0), 0.2f);
        fixture.Game.Seconds(0.5f);
        Assert.False(IsTaken(eActivity.FOOD));
    }

    [Theory, InlineData(0), InlineData(-1)]
    public void Items_line_up_with_the_shelf_at_both_ends(int end)
    {
        fixture.Choose(eActivity.FOOD);
        var list = fixture.Tray.ScrollData!.ComponentList;
        if (end < 0) fixture.Tray.ScrollTo(fixture.Tray.ScrollVelocity, list.Count - 1, true, false);
        fixture.Game.Seconds(2);
        var hollows = Node.FindEverywhere<Vorel.Sprites.VorelSprite>().Where(it => it.Node.Name == "Hollow").Select(it => it.Node.Position.X).Order().ToList();
        var items = list.Where(fixture.Tray.IsItemVisible).Select(it => it.ToBeDisplayed!.Position.X).Order().ToList();
        Assert.Equal(hollows.Count, items.Count);
        for (int i = 0; i < hollows.Count; i++) Assert.Equal(hollows[i], items[i], 0.5f);
        Assert.True(fixture.Tray.IsItemVisible(end < 0 ? list[^1] : list[0]));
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
            Headless.MoveFinger(2, position - WholeGame.ToPixels(i, 0));
            fixture.Game.Frame();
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
        fixture.Game.Drag(position, position - WholeGame.ToPixels(120, 0), 0.1f);
        fixture.Game.Frame(5);
        float before = ShelfPosition(eFoodId.CORN_COB).X;
        Headless.Finger(2, true, position);
        fixture.Game.Frame();
        Assert.Equal(before, ShelfPosition(eFoodId.CORN_COB).X, 1f);
        Headless.Finger(2, false, position);
    }

    /// One step to the side is not scrolling yet.
    [Fact]
    public void A_slow_trembling_finger_can_still_drag_an_item_off_the_shelf()
    {
        var position = StableFixture.ToScreen(ShelfPosition(OpenShelf(eActivity.BRUSH)));
        Headless.Finger(2, true, position);
        foreach (var offset in (Vector2[])[WholeGame.ToPixels(1, 30), WholeGame.ToPixels(-2, 30), WholeGame.ToPixels(0, 60), WholeGame.ToPixels(0, 200)])
        {
            fixture.Game.Frame(2);
            Headless.MoveFinger(2, position + offset);
        }
        fixture.Game.Frame(2);
        Assert.True(ControllerOf(eActivity.BRUSH)!.HasItem);
        Headless.Finger(2, false, position + WholeGame.ToPixels(0, 200));
    }

    /// A touchpad taps for one frame.
    [Fact]
    public void The_bin_disappears_after_a_quick_tap_on_a_decoration()
    {
        fixture.TapItem(OpenShelf(eActivity.DECOR));
        fixture.Tap(Node.FindEverywhere<DecorationTransformableController>().Single().Node.Position);
        fixture.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    [Fact]
    public void Double_tapped_items_keep_their_size()
    {
        string id = OpenShelf(eActivity.DECOR);
        var position = ShelfPosition(id);
        for (int i = 0; i < 2; i++)
        {
            fixture.Tap(position);
            fixture.Game.Seconds(0.15f);
        }
        Assert.All(((StableScrollData)fixture.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// Its items are still rolling into place, so another one arrives under the finger.
    [Fact]
    public void Items_touched_while_the_shelf_fills_keep_their_size()
    {
        fixture.Choose(eActivity.DECOR);
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node.Position);
        fixture.Game.Until(() => fixture.Tray is { IsShown: true, IsScrolling: false, ScrollData: StableScrollData { Activity: eActivity.ARMOR } });
        fixture.Game.Frame(8);
        var position = StableFixture.ToScreen(fixture.Tray.ScrollData!.ComponentList.First(fixture.Tray.IsItemVisible).ToBeDisplayed!.Position);
        Headless.Finger(2, true, position);
        fixture.Game.Frame(2);
        Assert.Contains(((StableScrollData)fixture.Tray.ScrollData!).TrayItems, it => it.DataStableItem!.Node.LocalScale.X < 1);
        fixture.Game.Seconds(1);
        Headless.Finger(2, false, position);
        fixture.Game.Frame(2);
        Assert.All(((StableScrollData)fixture.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// A hand that brings it back easily moves too far.
    [Theory]
    [InlineData(eActivity.BRUSH, 4), InlineData(eActivity.DECOR, 4), InlineData(eActivity.DECOR, -40)]
    public void Items_dropped_below_the_shelf_return_to_it(eActivity activity, float height)
    {
        fixture.TapItem(OpenShelf(activity));
        var item = ControllerOf(activity)?.Node ?? Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        fixture.Game.Drag(StableFixture.ToScreen(item.Position), new(StableFixture.ToScreen(fixture.Tray.CenterPoint.Position).X, height), 0.4f);
        fixture.Game.Frame(2);
        Assert.False(ControllerOf(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count > 0);
    }

    /// The shelf cannot change beneath a page, so it must do so afterwards.
    [Fact]
    public void The_shelf_returns_after_a_purchase_page_was_opened_while_the_wheel_turned()
    {
        fixture.Choose(eActivity.FOOD);
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var center = wheel.Node.Position;
        var unpurchased = fixture.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => !it.Purchased && fixture.Tray.IsItemVisible(it));
        fixture.Game.Drag(StableFixture.ToScreen(center + new Vector3(-90, 0, 0)), StableFixture.ToScreen(center + new Vector3(-40, 85, 0)), 0.5f);
        fixture.Game.Until(() => wheel.IsTurningTo);
        fixture.Tap(unpurchased.ToBeDisplayed!.Position);
        fixture.Game.Until(() => FlowManager.Instance is { CurrentView: ItemPurchasePopupView, IsBusy: false });
        fixture.Game.Seconds(2);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance is { CurrentView: StableView, IsBusy: false });
        fixture.Game.Seconds(4);
        Assert.NotEqual(eActivity.FOOD, fixture.Tray.CurrentActivity);
        Assert.Equal(fixture.Tray.CurrentActivity, ((StableScrollData)fixture.Tray.ScrollData!).Activity);
        Assert.True(fixture.Tray.IsIdle);
    }
}
