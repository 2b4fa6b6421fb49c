using System.Numerics;
using Engine;
using VelMora.Extensions;
using Vorel.Flow;
using Vorel.Gameplay.Stickers;
using Vorel.TouchInput;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

public class StableTests
{
    /// The wheel waits askew; from there some petals are nearer the other way round. A dressed horse brings signs that must not take the taps.
    [Fact]
    public void Every_tapped_petal_comes_to_the_top_with_its_things()
    {
        using var visit = new StableVisit();
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(visit.Horse)[0], eActivity.ARMOR, visit.Horse);
        foreach (var activity in (eActivity[])[eActivity.DECOR, eActivity.ARMOR, eActivity.FOOD, eActivity.BRUSH])
        {
            visit.Choose(activity);
            Assert.Equal(activity, visit.Tray.CurrentActivity);
            Assert.Equal(activity, ((StableScrollData)visit.Tray.ScrollData!).Activity);
        }
    }

    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.5f)]                                                    // the next petal lies there
    [InlineData(0.9f)]                                                    // and has come to rest
    public void A_hasty_second_tap_does_not_turn_the_wheel_back(float pause)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        var place = Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR).Node.Position;
        visit.Tap(place);
        visit.Game.Seconds(pause);                                        // the petal has left the finger
        visit.Tap(place);
        visit.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
    }

    /// The meter, the purse, and the rug down to its hem, where no shelf lies yet.
    [Fact]
    public void What_is_only_looked_at_answers_a_finger()
    {
        using var visit = new StableVisit();
        foreach (var place in (Vector3[])[new(0, 314, 0), new(170, 314, 0), visit.View.m_EmberUIController!.EmberTransForm!.Position, new(-60, -250, 0), new(100, -250, 0)])
        {
            visit.Tap(place);
            Assert.True(Node.Everywhere<Particles>().Any(it => it is { IsPlaying: true, Node: { Name: "Sparks", Parent.Name: "Answer" } }), $"{place}");
            visit.Game.Seconds(2);
        }
    }

    /// A page with something to buy puts the meter away in the middle of its joy.
    [Fact]
    public void A_meter_that_is_put_away_while_it_celebrates_logs_no_error_and_is_full_when_it_is_back()
    {
        using var visit = new StableVisit();
        var meter = Node.Everywhere<StableHappinessMeterController>().First(it => it.m_SpeedText != null);
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 0.3f);
        meter.SetMeter(false);
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, 1);
        meter.SetMeter(true);
        visit.Game.Until(() => meter.m_SpeedText!.Enabled, 5);
        meter.Node.Active = false;
        visit.Game.Seconds(3);
        meter.Node.Active = true;
        visit.Game.Seconds(3);
        Assert.Equal(1, meter.m_MaxMeterAsset!.Find<Renderer>()!.SharedMaterial!.Color("_Color").A);
        Assert.False(meter.m_ShineElement!.Enabled);
    }

    [Fact]
    public void Keys_turn_the_wheel()
    {
        using var visit = new StableVisit();
        foreach (var key in (Keys[])[Keys.Right, Keys.Left, Keys.Return]) visit.Game.Press(key);        // the play button, the nearest petal, a press
        visit.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
    }

    /// Who cannot drag yet taps it.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void The_horse_eats_what_is_brought_to_its_mouth_and_an_apple_is_always_there(bool isDragged)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        float before = StableDataManager.Instance.GetAppetite(visit.Horse);
        visit.TapThing(eFoodId.APPLE);
        var food = visit.View.m_FoodGameController!;
        Assert.True(food.HasItem);
        var eye = visit.View.m_CharacterCamera!;
        var mouth = eye.ToScreen(visit.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var (fruit, beside) = (food.CurrentItem!, 0f);
        if (isDragged) visit.Game.Drag(StableVisit.Seen(food.Node.Position), new Vector2(mouth.X, mouth.Y), 0.5f);
        else visit.Tap(food.Node.Position);
        visit.Game.Until(() =>
        {
            if (fruit.Exists) beside = Vector2.Distance(StableVisit.Seen(fruit.Position), StableVisit.Seen(food.Mouth!.Value)) / Host.PictureHeight;
            return !fruit.Exists;
        }, 2);
        Assert.InRange(beside, 0, 0.03f);                                 // not where the mouth was before the head turned
        Assert.False(food.HasItem);
        Assert.True(StableDataManager.Instance.GetAppetite(visit.Horse) > before);
        visit.TapThing(eFoodId.APPLE);
        Assert.True(food.HasItem);
    }

    /// The second half of a double click put it back, and nothing seemed to happen.
    [Theory]
    [InlineData(0.15f, 2), InlineData(0.45f, 2)]                          // small children take their time
    [InlineData(0.3f, 15)]                                                // or drum
    public void Who_taps_fruit_twice_gets_it(float pause, int taps)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        var place = visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(eFoodId.APPLE)!.ToBeDisplayed!.Position;
        for (int i = 0; i < taps; i++)
        {
            visit.Tap(place);
            visit.Game.Seconds(pause);
        }
        visit.Game.Seconds(1);
        Assert.True(visit.View.m_FoodGameController!.HasItem);
    }

    /// Small hands let go early: near the mouth is near enough, from elsewhere it goes home, and so does one that was only tapped.
    [Fact]
    public void Fruit_never_stays_in_the_air()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        var food = visit.View.m_FoodGameController!;
        var seen = visit.View.m_CharacterCamera!.ToScreen(visit.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var mouth = new Vector2(seen.X, seen.Y);
        float before = StableDataManager.Instance.GetAppetite(visit.Horse);
        foreach (var (let, isEaten) in ((Vector2?, bool)[])[(mouth + WholeGame.Way(330, -60), false),
            (null, false), (mouth + WholeGame.Way(190, -60), true)])
        {
            visit.TapThing(eFoodId.APPLE);
            Assert.True(food.HasItem);
            if (let is { } place) visit.Game.Drag(StableVisit.Seen(food.Node.Position), place, 0.5f);
            visit.Game.Seconds(let is null ? 21 : 1);
            Assert.False(food.HasItem);
            Assert.Equal(isEaten, StableDataManager.Instance.GetAppetite(visit.Horse) > before);
        }
    }

    /// Before a button it would catch all taps meant for that.
    [Fact]
    public void A_brush_waits_where_it_hides_no_button()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var brush = visit.View.m_BrushGameController!;
        foreach (var button in brush.m_Buttons.ToArray())
            foreach (float beside in (float[])[0, 90])
            {
                var inner = new Vector3(-MathF.Sign(button.Position.X), 0, 0);
                if (brush.IsPositionInTray(button.Position + beside * inner)) continue;                       // in a narrow window the shelf lies there
                StableDataManager.Instance.DecreaseCleanliness(visit.Horse, eBodyPartId.HEAD, 1);             // once all is clean, the brush goes home
                visit.Game.Drag(StableVisit.Seen(brush.Node.Position), StableVisit.Seen(button.Position + beside * inner), 0.4f);
                visit.Game.Seconds(0.6f);
                Assert.True(brush.HasItem);
                Assert.False(brush.m_Collider!.Bounds.Has((button.Position + 30 * inner) with { Z = brush.Node.Position.Z }));
            }
        visit.Tap(visit.View.m_PlayButton!.Node.Position);
        visit.Game.Seconds(0.5f);
        Assert.Equal(Vorel.Flow.ViewStateId.Closing, visit.View.State);
    }

    /// The meter at the top, or what the horse thinks of.
    [Theory, InlineData(true), InlineData(false)]
    public void A_brush_that_waits_before_what_only_hops_can_be_taken(bool isMeter)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var (brush, thoughts) = (visit.View.m_BrushGameController!, visit.View.m_StableBubbleHintManager!);
        var behind = isMeter ? visit.View.HappinessController!.Node : thoughts.m_HintLocationZoom;
        visit.Game.Drag(StableVisit.Seen(brush.Node.Position), StableVisit.Seen(behind.Position - brush.m_DraggedVisualOffset), 0.4f);
        visit.Game.Until(() => thoughts.m_BubbleHint.IsShowing);
        visit.Game.Seconds(1.5f);
        var horse = new Vector3(-60, 20, 0);
        visit.Game.Drag(StableVisit.Seen(brush.Node.Position), StableVisit.Seen(horse), 0.4f);
        Assert.InRange(Vector3.Distance(brush.Node.Position with { Z = 0 }, horse), 0, 50);
    }

    [Fact]
    public void What_a_hand_holds_is_put_away_before_a_page_opens()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.FOOD);
        visit.TapThing(eFoodId.APPLE);
        Assert.True(visit.View.m_FoodGameController!.HasItem);
        var stable = visit.View;
        visit.TapThing(eFoodId.CARROT);
        visit.Game.Until(() => Vorel.Flow.FlowManager.Instance.CurrentView is ItemPurchasePopupView, 20);
        Assert.False(stable.m_FoodGameController!.HasItem);
    }

    [Fact]
    public void Who_puts_the_first_brush_back_is_shown_the_shelf_again()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.BrushFtuxComplete = false;
        visit.RideAndReturn();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var brush = visit.View.m_BrushGameController!;
        visit.Game.Drag(StableVisit.Seen(brush.Node.Position), StableVisit.Seen(new(0, -300, 0)), 0.6f);
        Assert.False(brush.HasItem);
        visit.Game.Seconds(2);
        Assert.Contains(Node.Everywhere<ActivityTapTrayItemState>(), it => it.m_PulseTapHint.Node.Active);
    }

    [Fact]
    public void The_wheel_rests_with_the_finger()
    {
        using var visit = new StableVisit();
        var wheel = Node.Everywhere<ActivityRotationScroller>().Single();
        var middle = wheel.Node.Position;
        Headless.Finger(0, true, StableVisit.Seen(middle + new Vector3(-60, 90, 0)));
        for (int x = -60; x <= 60; x += 20)
        {
            Headless.Move(0, StableVisit.Seen(middle + new Vector3(x, 90, 0)));
            visit.Game.Frame();
        }
        visit.Game.Seconds(0.3f);
        float left = wheel.CurrentRotation;
        Headless.Finger(0, false, StableVisit.Seen(middle + new Vector3(60, 90, 0)));
        visit.Game.Seconds(3);                                              // the next petal clicks into place
        Assert.InRange(Math.Abs(Math.IEEERemainder(wheel.CurrentRotation - left, 360)), 0, 45);
    }

    /// The fairy would speak of the next shelf during the ride.
    [Fact]
    public void Who_rides_off_while_the_wheel_turns_hears_no_more_of_it()
    {
        using var visit = new StableVisit();
        var tray = visit.Tray;
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR).Node.Position);
        visit.Game.Seconds(0.3f);
        visit.View.PlayGame();
        visit.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView, 60);
        Assert.Equal(eActivity.NONE, tray.CurrentActivity);
    }

    /// They would stand in the bare room while everything around them fades.
    [Fact]
    public void Things_that_roll_onto_the_shelf_stay_away_from_who_rides_off()
    {
        using var visit = new StableVisit();
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node.Position);
        visit.Game.Seconds(1);
        visit.View.PlayGame();
        visit.Game.Frame(2);
        float[] places = Places();
        visit.Game.Seconds(0.8f);
        Assert.Equal(places, Places());

        float[] Places() => [.. visit.Tray.ItemContainers.Select(it => it.LocalPosition.X)];
    }

    /// Whoever does nothing for a while; the shelf may have been turned away from what is free.
    [Theory]
    [InlineData(eActivity.BRUSH, false), InlineData(eActivity.BRUSH, true), InlineData(eActivity.FOOD, false), InlineData(eActivity.FOOD, true)]
    public void Who_hesitates_is_shown_something_within_reach(eActivity activity, bool isTurned)
    {
        using var visit = new StableVisit();
        visit.Choose(activity);
        if (isTurned) visit.Tray.ScrollTo(2000, 3, true, false);
        visit.Game.Seconds(17);
        var ring = Node.Everywhere<StableHintManager>().Single().m_PulseTapHint;
        var shown = visit.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Where(visit.Tray.ShowsNow)
            .MinBy(it => (it.ToBeDisplayed!.Position - ring.Node.Position).Length())!;
        Assert.True(ring.Node.ActiveInTree && ring.OnDone != null);
        Assert.True(shown.Purchased, shown.ItemID);
        Assert.InRange((shown.ToBeDisplayed!.Position - ring.Node.Position).Length(), 0, 40);
    }

    /// Whoever cannot buy anything there has nothing to learn there yet, and is helped like one who knows it.
    [Theory]
    [InlineData(3, eActivity.NONE), InlineData(25, eActivity.DECOR)]
    public void The_fairy_opens_no_shelf_that_the_purse_cannot_pay(int embers, eActivity opened)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.ArmorFtuxComplete = false;
        visit.RideAndReturn();
        EmberManager.Instance.SetTotalEmbers(embers);
        visit.Game.Seconds(12);
        Assert.Equal(opened, visit.Tray.CurrentActivity);
        visit.Choose(eActivity.ARMOR);
        Assert.False(Node.Everywhere<ActivityArmorFtuxContext>().Single().isActive);
        visit.Game.Seconds(15);
        Assert.Equal(eActivity.ARMOR, visit.Tray.CurrentActivity);            // nor does she close one that somebody looks at
    }

    /// "Rub here": the fairy stops as soon as somebody does, and does not begin again while the brush only rests in the hand.
    [Fact]
    public void Nobody_is_shown_how_to_rub_who_holds_the_brush()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var lesson = Node.Everywhere<ActivityBrushFtuxState>().Single();
        visit.Game.Until(() => lesson.IsRunning, 12);
        Headless.Finger(2, true, StableVisit.Seen(visit.View.m_BrushGameController!.Node.Position));
        visit.Game.Frame(3);
        Assert.False(lesson.IsRunning);
        visit.Game.Seconds(15);
        Assert.True(visit.View.m_BrushGameController.IsHeld);
        Assert.Null(Node.Everywhere<ActivityBrushFtuxContext>().Single().CurrentState);
    }

    /// The waiting brush may be fetched, or comes to the finger that strokes the horse.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Rubbing_cleans_the_horse(bool isFetched)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        float before = StableDataManager.Instance.GetCleanliness(visit.Horse);
        visit.TapThing(eBrushId.DEFAULT);
        Vector2 held = StableVisit.Seen(visit.View.m_BrushGameController!.Node.Position),
            back = StableVisit.Seen(new(-60, 20, 0)), neck = StableVisit.Seen(new(90, 60, 0));
        if (isFetched) visit.Game.Drag(held, back, 0.5f);
        visit.Game.Drag(back, neck, 0.8f);
        visit.Game.Drag(neck, back, 0.8f);
        Assert.True(StableDataManager.Instance.GetCleanliness(visit.Horse) > before);
    }

    [Fact]
    public void Things_serve_after_a_quick_look_at_another_petal()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.Tray.OnActivityChanged(eActivity.FOOD);
        visit.Game.Frame(3);
        visit.Tray.OnActivityChanged(eActivity.BRUSH);
        visit.Game.Seconds(4);
        visit.TapThing(eBrushId.DEFAULT);
        Assert.True(visit.View.m_BrushGameController!.HasItem);
    }

    /// As when a screen opens by itself while a finger carries something from the shelf.
    [Fact]
    public void A_drag_that_is_cut_off_leaves_nothing_hanging()
    {
        using var visit = new StableVisit();
        string id = visit.Horse.Value + "_07";
        StableDataManager.Instance.BuyItem(id, eActivity.DECOR, 1);
        visit.Choose(eActivity.DECOR);
        visit.View.RefreshItems(true);
        visit.Tray.ScrollTo(10000, id, true, false);
        visit.Game.Seconds(2);
        var touches = TouchManager.Instance;
        touches.OnTouchMoved += _ => touches.IsHandlingTouches = Node.Named("TempStickerContainer") == null;
        for (int i = 0; i < 2; i++)
        {
            touches.IsHandlingTouches = true;
            var from = StableVisit.Seen(visit.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
            visit.Game.Drag(from, from + WholeGame.Way(0, 300), 0.5f);
            Assert.False(touches.IsHandlingTouches);
            Assert.Null(Node.Named("TempStickerContainer"));
        }
    }

    /// Nobody asks for what has just been done.
    [Fact]
    public void Who_has_fed_the_horse_is_not_told_how()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.FoodFtuxComplete = false;
        visit.RideAndReturn();
        visit.Choose(eActivity.FOOD);
        visit.TapThing(eFoodId.APPLE);
        var food = visit.View.m_FoodGameController!;
        List<string?> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource?.AudioClip?.Name);
        visit.Game.Drag(StableVisit.Seen(food.Node.Position), StableVisit.Seen(food.Mouth!.Value), 0.5f);
        visit.Game.Seconds(9);
        Assert.False(food.HasItem);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_09_FEEDING_HINT, said);
    }

    /// The lesson in sizing ends with the thing that it is about.
    [Theory]
    [InlineData(0.2f), InlineData(2)]
    public void Two_fingers_never_wave_at_a_thing_that_was_put_away(float seconds)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        visit.Choose(eActivity.DECOR);
        var lesson = Node.Everywhere<ActivityDecorFtuxState>().Single();
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName);
        visit.Game.Seconds(seconds);
        Assert.Equal(seconds > 1, Waves());
        StickerOnStageManager.Instance.RemoveSticker(Node.Everywhere<DecorationTransformableController>().Single().Node);
        for (int i = 0; i < 8; i++)
        {
            visit.Game.Seconds(0.5f);
            Assert.False(Waves());
        }

        bool Waves() => lesson.m_PinchBubbles.Exists(it => it.Node.ActiveInTree);
    }

    /// A rug lies half under the shelf.
    [Fact]
    public void Who_touches_where_the_lesson_in_sizing_shows_fingers_keeps_the_thing()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        string rug = visit.Horse.Value + "_01";
        StableDataManager.Instance.BuyItem(rug, eActivity.DECOR, 1);
        visit.Choose(eActivity.DECOR);
        visit.TapThing(rug);
        var fingers = Node.Everywhere<ActivityDecorFtuxState>().Single().m_PinchBubbles;
        visit.Game.Until(() => fingers.TrueForAll(it => it.Node.ActiveInTree));
        visit.Game.Seconds(1.6f);                                         // they have come together
        visit.Tap(fingers[1].Node.Position);
        visit.Game.Seconds(1);
        Assert.Single(StickerOnStageManager.Instance.StickersOnStage);
        Assert.Same(visit.View, Vorel.Flow.FlowManager.Instance.CurrentView);
    }

    /// A room that nobody touched must not creep from visit to visit.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Things_of_the_room_stand_where_they_were_left_as_large_as_the_wheel_made_them(bool isHeld)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName);
        visit.Game.Seconds(0.5f);
        var (place, size) = Thing();
        var held = StableVisit.Seen(place);
        if (isHeld) Headless.Finger(0, true, held);
        visit.Game.Frame();
        Headless.Wheel(held, 3);
        visit.Game.Frame();
        if (isHeld) Headless.Finger(0, false, held);
        visit.Game.Seconds(0.5f);
        Assert.True(Thing().Item2 > 1.2f * size);
        (place, size) = Thing();
        for (int i = 0; i < 3; i++)
        {
            visit.RideAndReturn();
            visit.Choose(eActivity.DECOR);
        }
        var (later, grown) = Thing();
        Assert.Equal(place.X, later.X, 0.5f);
        Assert.Equal(place.Y, later.Y, 0.5f);
        Assert.Equal(place.Z, later.Z, 0.5f);
        Assert.Equal(size, grown, 0.01f);

        static (Vector3, float) Thing() => Node.Everywhere<DecorationTransformableController>().Single().Node is { } thing
            ? (thing.Position, thing.WorldScale.X) : default;
    }

    /// From the wheel's middle: on it, in the corner behind it, held by its right edge beside it; above it one sees it.
    [Theory]
    [InlineData(0, 0, 0, false), InlineData(-135, 0, 0, false), InlineData(-135, -135, 0, false), InlineData(128, -20, 65, false), InlineData(0, 190, 0, true)]
    public void Nothing_is_lost_behind_the_wheel(float x, float y, float heldAt, bool stays)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        visit.Game.Seconds(0.5f);
        var thing = Node.Everywhere<DecorationTransformableController>().Single().Node;
        var wheel = Node.Everywhere<ActivityRotationScroller>().Single().Node.Position;
        visit.Game.Drag(StableVisit.Seen(thing.Position + new Vector3(heldAt, 0, 0)), StableVisit.Seen(wheel + new Vector3(x, y, 0)), 0.5f);
        visit.Game.Seconds(0.5f);
        Assert.Equal(stays, thing.Exists);
    }

    /// Small fingers do so all the time: as they lift, or all the while.
    [Theory, InlineData(11, 1), InlineData(4, 10), InlineData(30, 12)]
    public void A_finger_that_slips_still_taps_the_wheel(float far, int frames)
    {
        using var visit = new StableVisit();
        visit.Slip(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.FOOD).Node.Position, far, frames);
        visit.Game.Seconds(4);
        Assert.Equal(eActivity.FOOD, visit.Tray.CurrentActivity);
    }

    /// Up at its left edge, down at its right one: both turn it clockwise.
    [Theory, InlineData(-90), InlineData(90)]
    public void The_wheel_follows_the_finger(float edge)
    {
        using var visit = new StableVisit();
        var wheel = Node.Everywhere<ActivityRotationScroller>().Single();
        var (middle, before) = (wheel.Node.Position, wheel.CurrentRotation);
        visit.Game.Drag(StableVisit.Seen(middle + new Vector3(edge, edge / 4, 0)), StableVisit.Seen(middle + new Vector3(edge, -edge / 4, 0)), 0.2f);
        Assert.InRange(Math.IEEERemainder(wheel.CurrentRotation - before, 360), -40, -25);
    }

    [Theory, InlineData(eActivity.FOOD, 0.25f), InlineData(eActivity.ARMOR, 0.25f), InlineData(eActivity.FOOD, 0.12f), InlineData(eActivity.ARMOR, 0.12f)]
    public void What_is_quickly_pulled_to_the_top_of_the_wheel_stays_there(eActivity petal, float seconds)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        Vector3 Place(eActivity of) => Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == of).Node.Position;
        visit.Game.Drag(StableVisit.Seen(Place(petal)), StableVisit.Seen(Place(eActivity.BRUSH)), seconds);
        visit.Game.Seconds(4);
        Assert.Equal(petal, visit.Tray.CurrentActivity);
    }

    [Theory, InlineData(0.5f), InlineData(1.1f)]
    public void A_petal_that_the_fairy_turns_away_from_under_the_finger_is_still_meant(float late)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.Game.Seconds(2);
        var petal = Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR);
        var place = petal.Node.Position;
        Node.Everywhere<ActivityRotationScroller>().Single().Choose(petal);
        visit.Game.Seconds(late);
        visit.Tap(place);
        visit.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
    }

    [Theory, InlineData(eActivity.FOOD), InlineData(eActivity.ARMOR)]
    public void A_horse_turns_its_side_to_the_brush_and_back(eActivity next)
    {
        using var visit = new StableVisit();
        var horse = visit.View.m_CharacterRotation!.m_RotationAnchor!;
        float ahead = horse.LocalAngles.Y;
        visit.Choose(eActivity.BRUSH);
        visit.Game.Seconds(2);
        Assert.InRange(Math.Abs(Math.IEEERemainder(horse.LocalAngles.Y - ahead, 360)), 20, 60);
        visit.Choose(next);
        visit.Game.Seconds(2);
        Assert.Equal(0, Math.IEEERemainder(horse.LocalAngles.Y - ahead, 360), 0.5);
    }

    [Fact]
    public void A_horse_that_was_turned_round_shows_its_new_armour()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.ARMOR);
        var horse = visit.View.m_CharacterRotation!.m_RotationAnchor!;
        float ahead = horse.LocalAngles.Y;
        visit.Game.Drag(WholeGame.At(-100, 0), WholeGame.At(200, 0), 0.5f);
        Assert.InRange(Math.Abs(Math.IEEERemainder(horse.LocalAngles.Y - ahead, 360)), 60, 180);
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(visit.Horse)[0], eActivity.ARMOR, visit.Horse);
        visit.Game.Seconds(0.3f);
        visit.Game.Drag(WholeGame.At(0, 0), WholeGame.At(3, 0), 0.05f);
        visit.Game.Seconds(3);
        Assert.Equal(0, Math.IEEERemainder(horse.LocalAngles.Y - ahead, 360), 0.5);
    }

    /// A large rug reaches behind it.
    [Fact]
    public void The_wheel_turns_whatever_lies_behind_it()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_01", StickerOnStageManager.DefaultSheetName);
        var rug = Node.Everywhere<DecorationTransformableController>().Single().Node.Parent!;
        var petal = Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node;
        rug.Position = petal.Position with { Z = rug.Position.Z };
        visit.Game.Seconds(0.5f);
        visit.Choose(eActivity.ARMOR);
        Assert.Equal(eActivity.ARMOR, visit.Tray.CurrentActivity);
        Assert.True(rug.Exists);
    }

    /// Things that are still to roll in wait unseen beneath it, and a friend sits behind it.
    [Theory]
    [InlineData(-0.3f), InlineData(0.3f)]
    public void The_green_button_rides_away_wherever_it_is_touched(float beside)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.DECOR);
        var button = visit.View.m_PlayButton!;
        StickerOnStageManager.Instance.AddStickerFromTap(visit.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        var friend = Node.Everywhere<DecorationTransformableController>().Single().Node.Parent!;
        friend.Position = button.Node.Position with { Z = friend.Position.Z };
        visit.Game.Seconds(0.5f);
        bool rides = false;
        button.ButtonFiredResponse += () => rides = true;
        visit.Tap(button.Node.Position + new Vector3(beside * button.Node.Get<Collider>()!.Bounds.Size.X, 0, 0));
        visit.Game.Frame(2);
        Assert.True(rides);
    }

    /// The camera is still on its way: who wants something else by then need not wait for it.
    [Theory]
    [InlineData(0.25f), InlineData(0.5f), InlineData(0.9f)]
    public void What_leads_elsewhere_answers_at_once(float after)
    {
        using var visit = new StableVisit();
        var petals = Node.Everywhere<ActivityScrollableObject>();
        foreach (var first in petals)
        {
            var place = first.Node.Position;
            visit.Tap(place);
            visit.Game.Seconds(after);
            var other = petals.Where(it => it != first).MaxBy(it => Vector3.Distance(it.Node.Position, place))!;        // not the one that comes under the finger
            visit.Tap(other.Node.Position);
            visit.Game.Seconds(4);
            Assert.Equal((other.ActivityName, other.ActivityName, true),
                (visit.Tray.CurrentActivity, ((StableScrollData)visit.Tray.ScrollData!).Activity, visit.Tray.IsAtRest));
        }
        visit.Tap(petals.First(it => it.ActivityName != visit.Tray.CurrentActivity).Node.Position);
        visit.Game.Seconds(after);
        visit.Tap(visit.View.m_PlayButton!.Node.Position);
        visit.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView, 10);
    }
}
