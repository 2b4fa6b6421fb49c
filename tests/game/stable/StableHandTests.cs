using System.Numerics;
using Engine;
using Vorel.Cameras;
using Vorel.Flow;
using Vorel.Gameplay.Stickers;
using Vorel.Saving;
using Vorel.UI.Scrollers.Draggable;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// What a hand does, and what becomes of it when something comes between.
public sealed class StableHandTests : IDisposable
{
    readonly StableVisit visit = new();

    public void Dispose() => visit.Dispose();

    StableTouchableGameController? Game(eActivity activity) => activity switch
    {
        eActivity.BRUSH => visit.View.m_BrushGameController, eActivity.FOOD => visit.View.m_FoodGameController, _ => null
    };

    bool IsOut(eActivity activity) => Game(activity)?.HasItem ?? Node.Named("TempStickerContainer") != null;
    Vector3 OnShelf(string id) => visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position;

    string Thing(eActivity activity)
    {
        string id = activity == eActivity.BRUSH ? eBrushId.DEFAULT : activity == eActivity.FOOD ? eFoodId.APPLE : visit.Horse.Value + "_01";
        if (activity == eActivity.DECOR) StableDataManager.Instance.BuyItem(id, activity, 1);
        visit.Choose(activity);
        return id;
    }

    // The finger stays down.
    void Carry(string id, int finger, float aside = 0)
    {
        var from = StableVisit.Seen(OnShelf(id));
        Headless.Finger(finger, true, from);
        for (int i = 0; i < 20; i++)
        {
            visit.Game.Frame();
            Headless.Move(finger, from + WholeGame.Way(aside * i / 20, 12 * i));
        }
        visit.Game.Frame(2);
    }

    /// Only a brush waits in the air for whoever comes back. The next thing from that shelf must serve as ever.
    [Theory]
    [InlineData(eActivity.BRUSH, "wheel"), InlineData(eActivity.FOOD, "wheel"), InlineData(eActivity.DECOR, "wheel")]
    [InlineData(eActivity.BRUSH, "window"), InlineData(eActivity.FOOD, "window"), InlineData(eActivity.DECOR, "window")]
    public void What_a_hand_loses_does_not_hang_about(eActivity activity, string loss)
    {
        string id = Thing(activity);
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
        Assert.Equal((activity, loss) == (eActivity.BRUSH, "window"), IsOut(activity));
        Assert.Equal(Vector3.One, visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.LocalScale);
        if (Game(activity) is { } game) Assert.False(game.IsHeld);
        Carry(id, 2);
        Assert.True(IsOut(activity));
    }

    /// A lost finger is no tap, and only a tap feeds.
    [Fact]
    public void Who_leaves_with_an_apple_in_the_hand_has_fed_nobody()
    {
        visit.TapThing(Thing(eActivity.FOOD));
        var horse = visit.Horse;
        float before = StableDataManager.Instance.GetAppetite(horse);
        Headless.Finger(2, true, StableVisit.Seen(visit.View.m_FoodGameController!.Node.Position));
        visit.Game.Frame(3);
        visit.Tap(visit.View.m_HomeButton!.Node.Position);
        visit.Game.Until(() => FlowManager.Instance.CurrentView is MainMenuView, 20);
        Assert.Equal(before, StableDataManager.Instance.GetAppetite(horse));
    }

    [Fact]
    public void The_other_hand_takes_another_brush()
    {
        Carry(Thing(eActivity.BRUSH), 2);
        var other = visit.Tray.ScrollData!.ComponentList.OfType<BrushTrayDataItem>().First(it => it.Purchased && it.ItemID != eBrushId.DEFAULT && visit.Tray.ShowsNow(it));
        Carry(other.ItemID!, 3, -200);
        var brush = visit.View.m_BrushGameController!;
        var place = brush.Node.Position;
        Assert.Equal(other.ItemID, brush.CurrentItemId);
        Headless.Move(2, StableVisit.Seen(new(200, 100, 0)));
        visit.Game.Frame(2);
        Assert.Equal(place.X, brush.Node.Position.X, 1f);                 // it does not leap to the hand that held the first one
    }

    [Theory]
    [InlineData(eActivity.DECOR), InlineData(eActivity.ARMOR)]
    public void Two_hands_bring_two_things(eActivity activity)
    {
        string[] ids = activity == eActivity.DECOR ? [visit.Horse.Value + "_01", visit.Horse.Value + "_02"]
            : [.. eArmourId.GetCharacterArmours(visit.Horse).Take(2).Select(it => it.Value)];
        foreach (string id in ids) StableDataManager.Instance.BuyItem(id, activity, 1);
        visit.Choose(activity);
        for (int i = 0; i < 2; i++) Carry(ids[i], 2 + i, -100 * i);
        for (int i = 0; i < 2; i++) Headless.Finger(2 + i, false, StableVisit.Seen(new(0, 100, 0)));
        visit.Game.Seconds(0.5f);
        Assert.All(ids, id => Assert.True(StableDataManager.Instance.IsSelected(id, activity, visit.Horse)));
        Assert.Equal(activity == eActivity.DECOR ? 2 : 0, StickerOnStageManager.Instance.StickersOnStage.Count);
        Assert.Null(Node.Named("TempStickerContainer"));
    }

    [Fact]
    public void What_a_narrow_window_pushes_inside_returns_to_its_place_in_a_wide_one()
    {
        visit.Choose(eActivity.DECOR);
        var room = (DecorationStickerOnStageManager)StickerOnStageManager.Instance;
        var thing = room.AddStickerFromTap(visit.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName)!.Node.Find<TransformableController>()!.Node;
        thing.Position = room.m_LeftLimit!.Position with { Y = 0 };
        var (place, kept) = (thing.Position, room.CreationToXML());
        Widen(-150);
        Assert.True(thing.Position.X > room.m_LeftLimit.Position.X - 1);
        Assert.Equal(kept, room.CreationToXML());
        Widen(150);
        Assert.Equal(place.X, thing.Position.X, 0.01f);

        void Widen(float by)
        {
            foreach (var limit in (Node[])[room.m_LeftLimit!, room.m_RightLimit!]) limit.Position += new Vector3(MathF.Sign(limit.Position.X) * by, 0, 0);
            visit.Game.Frame(2);
        }
    }

    /// The first one is put down as the other hand takes the second.
    [Fact]
    public void What_both_hands_bring_is_there_once()
    {
        string id = Thing(eActivity.DECOR);
        for (int finger = 2; finger < 4; finger++) Carry(id, finger, -100 * finger);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, StableVisit.Seen(new(0, 100, 0)));
        visit.Game.Seconds(0.5f);
        Assert.Single(StickerOnStageManager.Instance.StickersOnStage);
        Assert.True(StableDataManager.Instance.IsSelected(id, eActivity.DECOR, visit.Horse));
    }

    [Fact]
    public void What_one_hand_brings_does_not_leap_to_the_other()
    {
        Carry(Thing(eActivity.DECOR), 2);
        var thing = Node.Named("TempStickerContainer")!.Find<TransformableController>()!.Node;
        var place = thing.Position;
        Headless.Finger(3, true, StableVisit.Seen(place));
        visit.Game.Frame(2);
        Headless.Move(3, StableVisit.Seen(place + new Vector3(200, 100, 0)));
        visit.Game.Frame(2);
        Assert.Equal(place, thing.Position);
    }

    [Fact]
    public void What_the_wheel_of_the_mouse_sizes_is_kept_at_once()
    {
        visit.TapThing(Thing(eActivity.DECOR));
        Headless.Wheel(StableVisit.Seen(Node.Everywhere<DecorationTransformableController>().Single().Node.Position), 2);
        visit.Game.Frame(3);
        string kept = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, visit.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), kept);
    }

    [Fact]
    public void No_bin_waits_for_what_the_other_hand_put_away()
    {
        string id = Thing(eActivity.DECOR);
        visit.TapThing(id);
        var place = StableVisit.Seen(Node.Everywhere<DecorationTransformableController>().Single().Node.Position);
        Headless.Finger(2, true, place);
        visit.Game.Frame(3);
        Headless.Move(2, place + WholeGame.Way(0, 40));
        visit.Game.Seconds(0.5f);
        var bin = StickerGameManager.Instance!.DeleteButton!.Node;
        Assert.True(bin.LocalScale.X > 0.5f);
        visit.TapThing(id);
        Assert.Empty(StickerOnStageManager.Instance.StickersOnStage);
        Assert.Equal(0, bin.LocalScale.X);
    }

    /// A thought would come between the hand and the horse.
    [Fact]
    public void Nobody_dreams_while_a_thing_of_the_room_is_in_a_hand()
    {
        visit.TapThing(Thing(eActivity.DECOR));
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => thought.IsShowing, 30);
        Headless.Finger(2, true, StableVisit.Seen(Node.Everywhere<DecorationTransformableController>().Single().Node.Position));
        visit.Game.Seconds(1);
        Assert.False(thought.IsShowing);
    }

    /// Another petal comes to the top and goes again.
    [Fact]
    public void A_thing_of_the_room_stays_in_its_hand_when_the_other_one_pushes_the_wheel_to_and_fro()
    {
        visit.TapThing(Thing(eActivity.DECOR));
        var thing = Node.Everywhere<DecorationTransformableController>().Single().Node;
        var place = StableVisit.Seen(thing.Position);
        Headless.Finger(2, true, place);
        visit.Game.Frame(3);
        Headless.Move(2, place + WholeGame.Way(0, 40));
        visit.Game.Frame(3);
        var wheel = Node.Everywhere<ActivityRotationScroller>().Single();
        var petals = Node.Everywhere<ActivityScrollableObject>().Select(it => StableVisit.Seen(it.Node.Position)).ToList();
        var middle = petals.Aggregate((a, b) => a + b) / petals.Count;
        var rim = petals.MaxBy(it => it.Y) - middle;
        Vector2 At(int degrees) => middle + Vector2.Transform(rim, Matrix3x2.CreateRotation(degrees * MathF.PI / 180));
        Headless.Finger(3, true, At(0));
        for (int i = 1; i <= 60; i++, visit.Game.Frame()) Headless.Move(3, At(i));
        Assert.Equal(eActivity.NONE, wheel.CurrentActivity);
        for (int i = 60; i >= 0; i--, visit.Game.Frame()) Headless.Move(3, At(i));
        Headless.Finger(3, false, At(0));
        visit.Game.Until(() => wheel.CurrentActivity == eActivity.DECOR);
        var before = thing.Position;
        Headless.Move(2, place + WholeGame.Way(0, 90));
        visit.Game.Frame(2);
        Assert.True(thing.Position.Y > before.Y + 40);
        Headless.Finger(2, false, place + WholeGame.Way(0, 90));
        visit.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    /// So the lesson shows it. Whoever lifts one finger may begin anew. Beside the room's friend the right one lies on the apples.
    [Theory, InlineData("_07", 1), InlineData("_03", 1), InlineData("_03", -1)]
    public void Two_fingers_beside_a_thing_of_the_room_size_it_where_it_stands(string kind, int first)
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + kind, StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var thing = Node.Everywhere<DecorationTransformableController>().Single();
        var (place, middle, side) = (thing.Node.Position, StableVisit.Seen(thing.Node.Position), first * WholeGame.Way(126, 28));
        Headless.Finger(2, true, middle + side);
        visit.Game.Frame(6);
        for (int i = 0; i < 2; i++)
        {
            float size = thing.CurrentScaleRatio;
            Headless.Finger(3, true, middle - side);
            visit.Game.Frame(3);
            Headless.Move(3, middle - 1.5f * side);
            visit.Game.Frame(3);
            Assert.Equal(size * 1.25f, thing.CurrentScaleRatio, 0.01f);
            Headless.Finger(3, false, middle - 1.5f * side);
            visit.Game.Frame(3);
        }
        Headless.Finger(2, false, middle + side);
        visit.Game.Seconds(2);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        Assert.Equal(place, thing.Node.Position);
        Assert.False(TransformableController.IsHolding);
        string kept = SaveManager.Instance.Load(string.Format(DecorationStickerOnStageManager.STICKER_SAVE_KEY, visit.Horse), "");
        Assert.Equal(StickerOnStageManager.Instance.CreationToXML(), kept);
    }

    /// One finger holds it, and goes down over the shelf. With both one may carry it there.
    [Theory, InlineData(0, -1, 1), InlineData(10, -1, 1), InlineData(0, 1, 0), InlineData(0, 0, 0)]
    public void Who_sizes_a_thing_beside_the_shelf_does_not_put_it_away(int frames, int along, int stay)
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_01", StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var place = StableVisit.Seen(Node.Everywhere<DecorationTransformableController>().Single().Node.Position);
        Vector2 down = WholeGame.Way(10, -8), other = place + WholeGame.Way(-40, 120);
        Headless.Finger(2, true, place);
        Headless.Finger(3, true, other);
        for (int i = 1; i <= 20; i++, visit.Game.Frame())
        {
            Headless.Move(2, place + i * down);
            Headless.Move(3, other + i * along * down);
        }
        Assert.True(StickerGameManager.Instance!.IsInDeletionArea(CameraManager.Instance.MainCamera!.FromScreen(new(place + 20 * down, 0))));
        Headless.Finger(3, false, other + 20 * along * down);
        visit.Game.Frame(frames);
        Headless.Finger(2, false, place + 20 * down);
        visit.Game.Seconds(0.5f);
        Assert.Equal(stay, StickerOnStageManager.Instance.StickersOnStage.Count);
    }

    /// The room's friend sits beside the apples.
    [Fact]
    public void A_second_finger_that_sizes_a_thing_does_not_ask_for_apples()
    {
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        visit.Game.Frame(5);
        var place = StableVisit.Seen(Node.Everywhere<DecorationTransformableController>().Single().Node.Position);
        var apples = place + WholeGame.Way(102, -14);
        Headless.Finger(2, true, place);
        visit.Game.Frame(2);
        Headless.Finger(3, true, apples);
        visit.Game.Seconds(1);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        for (int finger = 2; finger < 4; finger++) Headless.Finger(finger, false, place);
        visit.Game.Seconds(0.5f);
        visit.Game.Tap(apples.X, apples.Y);
        visit.Game.Until(() => visit.Tray.CurrentActivity == eActivity.FOOD);
    }

    /// To where the shelf could still be turned, or the thing pulled out.
    [Theory]
    [InlineData(eActivity.DECOR, 37, 180), InlineData(eActivity.BRUSH, 34, 180)]
    [InlineData(eActivity.DECOR, 37, 90), InlineData(eActivity.FOOD, 37, 90), InlineData(eActivity.BRUSH, 37, -80)]
    public void A_finger_that_slips_still_taps_a_thing_of_the_shelf(eActivity activity, float far, float degrees)
    {
        visit.Slip(OnShelf(Thing(activity)), far, 10, degrees);
        visit.Game.Seconds(0.5f);
        Assert.True(Game(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count == 1);
    }

    /// Nothing moves there, and the finger ends on the thing on which it began.
    [Fact]
    public void Who_leafs_on_where_the_shelf_ends_takes_nothing()
    {
        var place = StableVisit.Seen(OnShelf(Thing(eActivity.FOOD)));
        visit.Game.Drag(place - WholeGame.Way(25, 0), place + WholeGame.Way(25, 0), 0.2f);
        visit.Game.Seconds(0.5f);
        Assert.False(IsOut(eActivity.FOOD));
    }

    [Theory, InlineData(0), InlineData(-1)]
    public void The_shelf_rests_in_its_hollows_at_both_ends(int end)
    {
        visit.Choose(eActivity.FOOD);
        var list = visit.Tray.ScrollData!.ComponentList;
        if (end < 0) visit.Tray.ScrollTo(visit.Tray.ScrollVelocity, list.Count - 1, true, false);
        visit.Game.Seconds(2);
        var hollows = Node.Everywhere<Vorel.Sprites.VorelSprite>().Where(it => it.Node.Name == "Hollow").Select(it => it.Node.Position.X).Order().ToList();
        var things = list.Where(visit.Tray.ShowsNow).Select(it => it.ToBeDisplayed!.Position.X).Order().ToList();
        Assert.Equal(hollows.Count, things.Count);
        for (int i = 0; i < hollows.Count; i++) Assert.Equal(hollows[i], things[i], 0.5f);
        Assert.True(visit.Tray.ShowsNow(end < 0 ? list[^1] : list[0]));
    }

    /// A finger that slips still taps. Once it leafs, the things need not be under it at once.
    [Fact]
    public void The_shelf_follows_a_finger_without_a_leap()
    {
        Thing(eActivity.FOOD);
        var place = StableVisit.Seen(OnShelf(eFoodId.CORN_COB));
        float first = OnShelf(eFoodId.CORN_COB).X, before = first;
        Headless.Finger(2, true, place);
        for (int i = 1; i <= 100; i++)
        {
            Headless.Move(2, place - WholeGame.Way(i, 0));
            visit.Game.Frame();
            Assert.InRange(before - OnShelf(eFoodId.CORN_COB).X, 0, 15);
            before = OnShelf(eFoodId.CORN_COB).X;
        }
        Assert.Equal(first - 100, before, 3f);
        Headless.Finger(2, false, place - WholeGame.Way(100, 0));
    }

    [Fact]
    public void A_running_shelf_is_caught_where_it_is()
    {
        Thing(eActivity.FOOD);
        var place = StableVisit.Seen(OnShelf(eFoodId.CORN_COB));
        visit.Game.Drag(place, place - WholeGame.Way(120, 0), 0.1f);
        visit.Game.Frame(5);
        float before = OnShelf(eFoodId.CORN_COB).X;
        Headless.Finger(2, true, place);
        visit.Game.Frame();
        Assert.Equal(before, OnShelf(eFoodId.CORN_COB).X, 1f);
        Headless.Finger(2, false, place);
    }

    /// One step to the side is not yet leafing.
    [Fact]
    public void A_slow_finger_that_trembles_still_pulls_a_thing_off_the_shelf()
    {
        var place = StableVisit.Seen(OnShelf(Thing(eActivity.BRUSH)));
        Headless.Finger(2, true, place);
        foreach (var way in (Vector2[])[WholeGame.Way(1, 30), WholeGame.Way(-2, 30), WholeGame.Way(0, 60), WholeGame.Way(0, 200)])
        {
            visit.Game.Frame(2);
            Headless.Move(2, place + way);
        }
        visit.Game.Frame(2);
        Assert.True(Game(eActivity.BRUSH)!.HasItem);
        Headless.Finger(2, false, place + WholeGame.Way(0, 200));
    }

    /// A touchpad taps for one frame.
    [Fact]
    public void No_bin_stays_after_a_quick_tap_on_a_thing_of_the_room()
    {
        visit.TapThing(Thing(eActivity.DECOR));
        visit.Tap(Node.Everywhere<DecorationTransformableController>().Single().Node.Position);
        visit.Game.Seconds(1);
        Assert.Equal(0, StickerGameManager.Instance!.DeleteButton!.Node.LocalScale.X);
    }

    [Fact]
    public void What_is_tapped_twice_stays_as_large_as_the_others()
    {
        string id = Thing(eActivity.DECOR);
        var place = OnShelf(id);
        for (int i = 0; i < 2; i++)
        {
            visit.Tap(place);
            visit.Game.Seconds(0.15f);
        }
        Assert.All(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// Its things still roll to their places, and another one arrives under the finger.
    [Fact]
    public void What_is_touched_as_the_shelf_comes_stays_as_large_as_the_others()
    {
        visit.Choose(eActivity.DECOR);
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node.Position);
        visit.Game.Until(() => visit.Tray is { IsShown: true, IsScrolling: false, ScrollData: StableScrollData { Activity: eActivity.ARMOR } });
        visit.Game.Frame(8);
        var place = StableVisit.Seen(visit.Tray.ScrollData!.ComponentList.First(visit.Tray.ShowsNow).ToBeDisplayed!.Position);
        Headless.Finger(2, true, place);
        visit.Game.Frame(2);
        Assert.Contains(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => it.DataStableItem!.Node.LocalScale.X < 1);
        visit.Game.Seconds(1);
        Headless.Finger(2, false, place);
        visit.Game.Frame(2);
        Assert.All(((StableScrollData)visit.Tray.ScrollData!).TrayItems, it => Assert.Equal(Vector3.One, it.DataStableItem!.Node.LocalScale));
    }

    /// A hand that brings it back easily goes too far.
    [Theory]
    [InlineData(eActivity.BRUSH, 4), InlineData(eActivity.DECOR, 4), InlineData(eActivity.DECOR, -40)]
    public void What_is_dropped_below_the_shelf_is_back_on_it(eActivity activity, float height)
    {
        visit.TapThing(Thing(activity));
        var thing = Game(activity)?.Node ?? Node.Everywhere<DecorationTransformableController>().Single().Node;
        visit.Game.Drag(StableVisit.Seen(thing.Position), new(StableVisit.Seen(visit.Tray.CenterPoint.Position).X, height), 0.4f);
        visit.Game.Frame(2);
        Assert.False(Game(activity)?.HasItem ?? StickerOnStageManager.Instance.StickersOnStage.Count > 0);
    }

    /// The shelf cannot change under a page: it would stay away.
    [Fact]
    public void Who_pushes_the_wheel_and_then_asks_for_a_price_finds_a_shelf_again()
    {
        visit.Choose(eActivity.FOOD);
        var wheel = Node.Everywhere<ActivityRotationScroller>().Single();
        var middle = wheel.Node.Position;
        var dear = visit.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => !it.Purchased && visit.Tray.ShowsNow(it));
        visit.Game.Drag(StableVisit.Seen(middle + new Vector3(-90, 0, 0)), StableVisit.Seen(middle + new Vector3(-40, 85, 0)), 0.5f);
        visit.Game.Until(() => wheel.IsTurningTo);
        visit.Tap(dear.ToBeDisplayed!.Position);
        visit.Game.Until(() => FlowManager.Instance is { CurrentView: ItemPurchasePopupView, IsBusy: false });
        visit.Game.Seconds(2);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => FlowManager.Instance is { CurrentView: StableView, IsBusy: false });
        visit.Game.Seconds(4);
        Assert.NotEqual(eActivity.FOOD, visit.Tray.CurrentActivity);
        Assert.Equal(visit.Tray.CurrentActivity, ((StableScrollData)visit.Tray.ScrollData!).Activity);
        Assert.True(visit.Tray.IsAtRest);
    }
}
