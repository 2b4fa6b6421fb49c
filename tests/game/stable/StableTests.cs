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
    /// The wheel rests at an angle, from which some petals are nearer the other way round.
    /// A horse in armor also has icons, which must not take the taps.
    [Fact]
    public void Every_tapped_petal_moves_to_the_top_and_opens_its_shelf()
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(fixture.Horse)[0], eActivity.ARMOR, fixture.Horse);
        foreach (var activity in (eActivity[])[eActivity.DECOR, eActivity.ARMOR, eActivity.FOOD, eActivity.BRUSH])
        {
            fixture.Choose(activity);
            Assert.Equal(activity, fixture.Tray.CurrentActivity);
            Assert.Equal(activity, ((StableScrollData)fixture.Tray.ScrollData!).Activity);
        }
    }

    [Theory]
    [InlineData(0.25f)]
    [InlineData(0.5f)]                                                    // the next petal is there
    [InlineData(0.9f)]                                                    // and has stopped moving
    public void A_hasty_second_tap_does_not_turn_the_wheel_back(float pause)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var position = Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR).Node.Position;
        fixture.Tap(position);
        fixture.Game.Seconds(pause);                                      // the petal has moved away from the finger
        fixture.Tap(position);
        fixture.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
    }

    /// The meter, the purse, and the rug down to its edge, where there is no shelf yet.
    [Fact]
    public void Passive_elements_react_to_touches()
    {
        using var fixture = new StableFixture();
        foreach (var position in (Vector3[])[new(0, 314, 0), new(170, 314, 0), fixture.View.m_EmberUIController!.EmberTransForm!.Position,
            new(-60, -250, 0), new(100, -250, 0)])
        {
            fixture.Tap(position);
            Assert.True(Node.FindEverywhere<Particles>().Any(it => it is { IsPlaying: true, Node: { Name: "Sparks", Parent.Name: "Answer" } }), $"{position}");
            fixture.Game.Seconds(2);
        }
    }

    /// A page that sells something hides the meter in the middle of its celebration.
    [Fact]
    public void A_meter_hidden_during_its_celebration_is_full_when_it_returns()
    {
        using var fixture = new StableFixture();
        var meter = Node.FindEverywhere<StableHappinessMeterController>().First(it => it.m_SpeedText != null);
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 0.3f);
        meter.SetMeter(false);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 1);
        meter.SetMeter(true);
        fixture.Game.Until(() => meter.m_SpeedText!.Enabled, 5);
        meter.Node.Active = false;
        fixture.Game.Seconds(3);
        meter.Node.Active = true;
        fixture.Game.Seconds(3);
        Assert.Equal(1, meter.m_MaxMeterAsset!.Find<Renderer>()!.SharedMaterial!.GetColor("_Color").A);
        Assert.False(meter.m_ShineElement!.Enabled);
    }

    [Fact]
    public void A_meter_glows_only_while_it_rises()
    {
        using var fixture = new StableFixture();
        var meter = fixture.View.HappinessController!;
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 0.5f);
        meter.SetMeter(false);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 0.1f);
        meter.SetMeter(true);
        Assert.True(meter.m_Highlight!.Active && meter.m_MaxOutlineAsset!.Node.Active);
        fixture.Game.Until(() => !meter.m_Highlight.Active, 5);
        meter.Node.Active = false;                                   // a page opens while the outline still fades
        meter.Node.Active = true;
        Assert.False(meter.m_MaxOutlineAsset.Node.Active);
    }

    [Fact]
    public void Keys_turn_the_wheel()
    {
        using var fixture = new StableFixture();
        foreach (var key in (Keys[])[Keys.Right, Keys.Left, Keys.Return]) fixture.Game.Press(key);      // the play button, the nearest petal, a press
        fixture.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
    }

    /// Children who cannot drag yet tap it.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void The_horse_eats_what_is_brought_to_its_mouth_and_apples_never_run_out(bool isDragged)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        float before = StableDataManager.Instance.GetAppetite(fixture.Horse);
        fixture.TapItem(eFoodId.APPLE);
        var food = fixture.View.m_FoodGameController!;
        Assert.True(food.HasItem);
        var camera = fixture.View.m_CharacterCamera!;
        var mouth = camera.WorldToScreen(fixture.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var (fruit, distance) = (food.CurrentItem!, 0f);
        if (isDragged) fixture.Game.Drag(StableFixture.ToScreen(food.Node.Position), new Vector2(mouth.X, mouth.Y), 0.5f);
        else fixture.Tap(food.Node.Position);
        fixture.Game.Until(() =>
        {
            if (fruit.Exists) distance = Vector2.Distance(StableFixture.ToScreen(fruit.Position), StableFixture.ToScreen(food.Mouth!.Value)) / Host.ViewportHeight;
            return !fruit.Exists;
        }, 2);
        Assert.InRange(distance, 0, 0.03f);                               // not where the mouth was before the head turned
        Assert.False(food.HasItem);
        Assert.True(StableDataManager.Instance.GetAppetite(fixture.Horse) > before);
        fixture.TapItem(eFoodId.APPLE);
        Assert.True(food.HasItem);
    }

    /// The second tap of a double click used to put it back, and nothing seemed to happen.
    [Theory]
    [InlineData(0.15f, 2), InlineData(0.45f, 2)]                          // small children take their time
    [InlineData(0.3f, 15)]                                                // or drum
    public void A_double_tap_takes_fruit(float pause, int taps)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var position = fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(eFoodId.APPLE)!.ToBeDisplayed!.Position;
        for (int i = 0; i < taps; i++)
        {
            fixture.Tap(position);
            fixture.Game.Seconds(pause);
        }
        fixture.Game.Seconds(1);
        Assert.True(fixture.View.m_FoodGameController!.HasItem);
    }

    /// Small hands let go early. Near the mouth is near enough; from elsewhere the fruit returns, and so does fruit that was only tapped.
    [Fact]
    public void Fruit_never_stays_in_the_air()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        var food = fixture.View.m_FoodGameController!;
        var head = fixture.View.m_CharacterCamera!.WorldToScreen(fixture.View.m_CharacterAnchor!.FindTransform("Bip001 Head")!.Position);
        var mouth = new Vector2(head.X, head.Y);
        float before = StableDataManager.Instance.GetAppetite(fixture.Horse);
        foreach (var (releasePosition, isEaten) in ((Vector2?, bool)[])[(mouth + WholeGame.ToPixels(330, -60), false),
            (null, false), (mouth + WholeGame.ToPixels(190, -60), true)])
        {
            fixture.TapItem(eFoodId.APPLE);
            Assert.True(food.HasItem);
            if (releasePosition is { } position) fixture.Game.Drag(StableFixture.ToScreen(food.Node.Position), position, 0.5f);
            fixture.Game.Seconds(releasePosition is null ? 21 : 1);
            Assert.False(food.HasItem);
            Assert.Equal(isEaten, StableDataManager.Instance.GetAppetite(fixture.Horse) > before);
        }
    }

    [Theory, InlineData(eActivity.BRUSH, "DEFAULT"), InlineData(eActivity.FOOD, "APPLE")]
    public void A_tapped_item_comes_out_of_a_puff(eActivity activity, string id)
    {
        using var fixture = new StableFixture();
        fixture.Choose(activity);
        fixture.TapItem(id);
        StableTouchableGameController game = activity is eActivity.BRUSH ? fixture.View.m_BrushGameController! : fixture.View.m_FoodGameController!;
        Assert.True(game.m_RevealSmokeCloud!.Node.Position.Z < game.CurrentItem!.Position.Z);
    }

    /// In front of a button it would catch all taps meant for the button.
    [Fact]
    public void A_floating_brush_does_not_cover_buttons()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var brush = fixture.View.m_BrushGameController!;
        foreach (var button in brush.m_Buttons.ToArray())
            foreach (float distance in (float[])[0, 90])
            {
                var inward = new Vector3(-MathF.Sign(button.Position.X), 0, 0);
                if (brush.IsPositionInTray(button.Position + distance * inward)) continue;                    // in a narrow window, the shelf is there
                StableDataManager.Instance.DecreaseCleanliness(fixture.Horse, eBodyPartId.HEAD, 1);           // once all is clean, the brush goes home
                fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), StableFixture.ToScreen(button.Position + distance * inward), 0.4f);
                fixture.Game.Seconds(0.6f);
                Assert.True(brush.HasItem);
                Assert.False(brush.m_Collider!.Bounds.Contains((button.Position + 30 * inward) with { Z = brush.Node.Position.Z }));
            }
        fixture.Tap(fixture.View.m_PlayButton!.Node.Position);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(Vorel.Flow.ViewStateId.Closing, fixture.View.State);
    }

    /// The meter at the top, or the horse's thought bubble.
    [Theory, InlineData(true), InlineData(false)]
    public void A_floating_brush_can_be_taken_in_front_of_the_meter_or_a_thought_bubble(bool isMeter)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var (brush, thoughts) = (fixture.View.m_BrushGameController!, fixture.View.m_StableBubbleHintManager!);
        var behind = isMeter ? fixture.View.HappinessController!.Node : thoughts.m_HintLocationZoom;
        fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), StableFixture.ToScreen(behind.Position - brush.m_DraggedVisualOffset), 0.4f);
        fixture.Game.Until(() => thoughts.m_BubbleHint.IsShowing);
        fixture.Game.Seconds(1.5f);
        var horse = new Vector3(-60, 20, 0);
        fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), StableFixture.ToScreen(horse), 0.4f);
        Assert.InRange(Vector3.Distance(brush.Node.Position with { Z = 0 }, horse), 0, 50);
    }

    [Fact]
    public void A_held_item_is_put_away_before_a_page_opens()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.FOOD);
        fixture.TapItem(eFoodId.APPLE);
        Assert.True(fixture.View.m_FoodGameController!.HasItem);
        var stable = fixture.View;
        fixture.TapItem(eFoodId.CARROT);
        fixture.Game.Until(() => Vorel.Flow.FlowManager.Instance.CurrentView is ItemPurchasePopupView, 20);
        Assert.False(stable.m_FoodGameController!.HasItem);
    }

    [Fact]
    public void Putting_the_first_brush_back_repeats_its_hint()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.BrushFtuxComplete = false;
        fixture.RideAndReturn();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var brush = fixture.View.m_BrushGameController!;
        fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), StableFixture.ToScreen(new(0, -300, 0)), 0.6f);
        Assert.False(brush.HasItem);
        fixture.Game.Seconds(2);
        Assert.Contains(Node.FindEverywhere<ActivityTapTrayItemState>(), it => it.m_PulseTapHint.Node.Active);
    }

    [Fact]
    public void The_wheel_stops_with_the_finger()
    {
        using var fixture = new StableFixture();
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var center = wheel.Node.Position;
        Headless.Finger(0, true, StableFixture.ToScreen(center + new Vector3(-60, 90, 0)));
        for (int x = -60; x <= 60; x += 20)
        {
            Headless.MoveFinger(0, StableFixture.ToScreen(center + new Vector3(x, 90, 0)));
            fixture.Game.Frame();
        }
        fixture.Game.Seconds(0.3f);
        float rotationAtRelease = wheel.CurrentRotation;
        Headless.Finger(0, false, StableFixture.ToScreen(center + new Vector3(60, 90, 0)));
        fixture.Game.Seconds(3);                                            // the next petal snaps into place
        Assert.InRange(Math.Abs(Math.IEEERemainder(wheel.CurrentRotation - rotationAtRelease, 360)), 0, 45);
    }

    /// Otherwise the fairy would talk about the next shelf during the ride.
    [Fact]
    public void Riding_off_while_the_wheel_turns_cancels_its_voice_line()
    {
        using var fixture = new StableFixture();
        var tray = fixture.Tray;
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR).Node.Position);
        fixture.Game.Seconds(0.3f);
        fixture.View.PlayGame();
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView, 60);
        Assert.Equal(eActivity.NONE, tray.CurrentActivity);
    }

    /// Otherwise they would stand in the bare room while everything around them fades.
    [Fact]
    public void No_items_appear_once_the_player_rides_off()
    {
        using var fixture = new StableFixture();
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node.Position);
        fixture.Game.Seconds(1);
        fixture.View.PlayGame();
        fixture.Game.Frame(2);
        float[] positions = GetPositions();
        fixture.Game.Seconds(0.8f);
        Assert.Equal(positions, GetPositions());

        float[] GetPositions() => [.. fixture.Tray.ItemContainers.Select(it => it.LocalPosition.X)];
    }

    /// A player who does nothing for a while. The shelf may have been scrolled away from the free items.
    [Theory]
    [InlineData(eActivity.BRUSH, false), InlineData(eActivity.BRUSH, true), InlineData(eActivity.FOOD, false), InlineData(eActivity.FOOD, true)]
    [InlineData(eActivity.BRUSH, true, 12)]
    public void Idle_players_are_shown_an_available_item(eActivity activity, bool isScrolled, int frameRate = 60)
    {
        using var fixture = new StableFixture(frameRate: frameRate);
        fixture.Choose(activity);
        if (isScrolled) fixture.Tray.ScrollTo(2000, 3, true, false);
        fixture.Game.Seconds(17);
        var ring = Node.FindEverywhere<StableHintManager>().Single().m_PulseTapHint;
        var shown = fixture.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Where(fixture.Tray.IsItemVisible)
            .MinBy(it => (it.ToBeDisplayed!.Position - ring.Node.Position).Length())!;
        Assert.True(ring.Node.ActiveInTree && ring.OnDone != null);
        Assert.True(shown.Purchased, shown.ItemID);
        Assert.InRange((shown.ToBeDisplayed!.Position - ring.Node.Position).Length(), 0, 40);
    }

    /// A player who cannot afford anything there has nothing to learn there yet, and gets the same help as an experienced one.
    [Theory]
    [InlineData(3, eActivity.NONE), InlineData(25, eActivity.DECOR)]
    public void The_fairy_opens_no_shelf_that_the_player_cannot_afford(int embers, eActivity opened)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.ArmorFtuxComplete = false;
        fixture.RideAndReturn();
        EmberManager.Instance.SetTotalEmbers(embers);
        fixture.Game.Seconds(12);
        Assert.Equal(opened, fixture.Tray.CurrentActivity);
        fixture.Choose(eActivity.ARMOR);
        Assert.False(Node.FindEverywhere<ActivityArmorFtuxContext>().Single().isActive);
        fixture.Game.Seconds(15);
        Assert.Equal(eActivity.ARMOR, fixture.Tray.CurrentActivity);          // nor does she close one that the player is looking at
    }

    /// "Rub here": the fairy stops as soon as the player rubs, and does not start again while the brush is held still.
    [Fact]
    public void The_brushing_hint_stops_once_the_player_rubs()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var lesson = Node.FindEverywhere<ActivityBrushFtuxState>().Single();
        fixture.Game.Until(() => lesson.IsRunning, 12);
        Headless.Finger(2, true, StableFixture.ToScreen(fixture.View.m_BrushGameController!.Node.Position));
        fixture.Game.Frame(3);
        Assert.False(lesson.IsRunning);
        fixture.Game.Seconds(15);
        Assert.True(fixture.View.m_BrushGameController.IsHeld);
        Assert.Null(Node.FindEverywhere<ActivityBrushFtuxContext>().Single().CurrentState);
    }

    /// The player may fetch the floating brush, or it comes to the finger that strokes the horse.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Rubbing_cleans_the_horse(bool isFetched)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        float before = StableDataManager.Instance.GetCleanliness(fixture.Horse);
        fixture.TapItem(eBrushId.DEFAULT);
        Vector2 held = StableFixture.ToScreen(fixture.View.m_BrushGameController!.Node.Position),
            back = StableFixture.ToScreen(new(-60, 20, 0)), neck = StableFixture.ToScreen(new(90, 60, 0));
        if (isFetched) fixture.Game.Drag(held, back, 0.5f);
        fixture.Game.Drag(back, neck, 0.8f);
        fixture.Game.Drag(neck, back, 0.8f);
        Assert.True(StableDataManager.Instance.GetCleanliness(fixture.Horse) > before);
    }

    [Fact]
    public void Items_still_work_after_a_quick_look_at_another_petal()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.Tray.OnActivityChanged(eActivity.FOOD);
        fixture.Game.Frame(3);
        fixture.Tray.OnActivityChanged(eActivity.BRUSH);
        fixture.Game.Seconds(4);
        fixture.TapItem(eBrushId.DEFAULT);
        Assert.True(fixture.View.m_BrushGameController!.HasItem);
    }

    /// As when a screen opens by itself while a finger is carrying something from the shelf.
    [Fact]
    public void An_interrupted_drag_leaves_no_item_behind()
    {
        using var fixture = new StableFixture();
        string id = fixture.Horse.Value + "_07";
        StableDataManager.Instance.BuyItem(id, eActivity.DECOR, 1);
        fixture.Choose(eActivity.DECOR);
        fixture.View.RefreshItems(true);
        fixture.Tray.ScrollTo(10000, id, true, false);
        fixture.Game.Seconds(2);
        var touches = TouchManager.Instance;
        touches.OnTouchMoved += _ => touches.IsHandlingTouches = Node.FindByName("TempStickerContainer") == null;
        for (int i = 0; i < 2; i++)
        {
            touches.IsHandlingTouches = true;
            var from = StableFixture.ToScreen(fixture.Tray.ScrollData!.GetScrollDataItemItemByItemID(id)!.ToBeDisplayed!.Position);
            fixture.Game.Drag(from, from + WholeGame.ToPixels(0, 300), 0.5f);
            Assert.False(touches.IsHandlingTouches);
            Assert.Null(Node.FindByName("TempStickerContainer"));
        }
    }

    /// Nobody asks for something that has just been done.
    [Fact]
    public void No_feeding_hint_follows_a_feeding()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.FoodFtuxComplete = false;
        fixture.RideAndReturn();
        fixture.Choose(eActivity.FOOD);
        fixture.TapItem(eFoodId.APPLE);
        var food = fixture.View.m_FoodGameController!;
        List<string?> said = [];
        Vorel.Audio.Voiceovers.VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource?.AudioClip?.Name);
        fixture.Game.Drag(StableFixture.ToScreen(food.Node.Position), StableFixture.ToScreen(food.Mouth!.Value), 0.5f);
        fixture.Game.Seconds(9);
        Assert.False(food.HasItem);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_09_FEEDING_HINT, said);
    }

    /// The lesson in resizing ends when its item is removed.
    [Theory]
    [InlineData(0.2f), InlineData(2)]
    public void The_resize_hint_ends_when_its_decoration_is_removed(float seconds)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        fixture.Choose(eActivity.DECOR);
        var lesson = Node.FindEverywhere<ActivityDecorFtuxState>().Single();
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName);
        fixture.Game.Seconds(seconds);
        Assert.Equal(seconds > 1, IsHintVisible());
        StickerOnStageManager.Instance.RemoveSticker(Node.FindEverywhere<DecorationTransformableController>().Single().Node);
        for (int i = 0; i < 8; i++)
        {
            fixture.Game.Seconds(0.5f);
            Assert.False(IsHintVisible());
        }

        bool IsHintVisible() => lesson.m_PinchBubbles.Exists(it => it.Node.ActiveInTree);
    }

    /// A rug is half hidden by the shelf.
    [Fact]
    public void Tapping_the_resize_hint_keeps_the_decoration()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        string rug = fixture.Horse.Value + "_01";
        StableDataManager.Instance.BuyItem(rug, eActivity.DECOR, 1);
        fixture.Choose(eActivity.DECOR);
        fixture.TapItem(rug);
        var fingers = Node.FindEverywhere<ActivityDecorFtuxState>().Single().m_PinchBubbles;
        fixture.Game.Until(() => fingers.TrueForAll(it => it.Node.ActiveInTree));
        fixture.Game.Seconds(1.6f);                                       // the two fingers have come together
        fixture.Tap(fingers[1].Node.Position);
        fixture.Game.Seconds(1);
        Assert.Single(StickerOnStageManager.Instance.StickersOnStage);
        Assert.Same(fixture.View, Vorel.Flow.FlowManager.Instance.CurrentView);
    }

    /// A room that nobody touched must not shift from visit to visit.
    [Theory]
    [InlineData(true), InlineData(false)]
    public void Decorations_keep_their_position_and_size(bool isHeld)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_07", StickerOnStageManager.DefaultSheetName);
        fixture.Game.Seconds(0.5f);
        var (position, size) = GetPositionAndSize();
        var held = StableFixture.ToScreen(position);
        if (isHeld) Headless.Finger(0, true, held);
        fixture.Game.Frame();
        Headless.Wheel(held, 3);
        fixture.Game.Frame();
        if (isHeld) Headless.Finger(0, false, held);
        fixture.Game.Seconds(0.5f);
        Assert.True(GetPositionAndSize().Item2 > 1.2f * size);
        (position, size) = GetPositionAndSize();
        for (int i = 0; i < 3; i++)
        {
            fixture.RideAndReturn();
            fixture.Choose(eActivity.DECOR);
        }
        var (later, grown) = GetPositionAndSize();
        Assert.Equal(position.X, later.X, 0.5f);
        Assert.Equal(position.Y, later.Y, 0.5f);
        Assert.Equal(position.Z, later.Z, 0.5f);
        Assert.Equal(size, grown, 0.01f);

        static (Vector3, float) GetPositionAndSize() => Node.FindEverywhere<DecorationTransformableController>().Single().Node is { } node
            ? (node.Position, node.WorldScale.X) : default;
    }

    /// Positions relative to the wheel's center: on it, in the corner behind it, and beside it but held by the right edge.
    /// Above it, the item is visible and stays.
    [Theory]
    [InlineData(0, 0, 0, false), InlineData(-135, 0, 0, false), InlineData(-135, -135, 0, false), InlineData(128, -20, 65, false), InlineData(0, 190, 0, true)]
    public void Decorations_cannot_get_lost_behind_the_wheel(float x, float y, float heldAt, bool isKept)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        fixture.Game.Seconds(0.5f);
        var decoration = Node.FindEverywhere<DecorationTransformableController>().Single().Node;
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single().Node.Position;
        fixture.Game.Drag(StableFixture.ToScreen(decoration.Position + new Vector3(heldAt, 0, 0)), StableFixture.ToScreen(wheel + new Vector3(x, y, 0)), 0.5f);
        fixture.Game.Seconds(0.5f);
        Assert.Equal(isKept, decoration.Exists);
    }

    /// Small fingers do this all the time: as they lift, or throughout.
    [Theory, InlineData(11, 1), InlineData(4, 10), InlineData(30, 12)]
    public void A_sliding_tap_still_turns_the_wheel(float distance, int frames)
    {
        using var fixture = new StableFixture();
        fixture.SlidingTap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.FOOD).Node.Position, distance, frames);
        fixture.Game.Seconds(4);
        Assert.Equal(eActivity.FOOD, fixture.Tray.CurrentActivity);
    }

    /// Up at its left edge, down at its right edge: both turn it clockwise.
    [Theory, InlineData(-90), InlineData(90)]
    public void The_wheel_follows_the_finger(float edge)
    {
        using var fixture = new StableFixture();
        var wheel = Node.FindEverywhere<ActivityRotationScroller>().Single();
        var (center, before) = (wheel.Node.Position, wheel.CurrentRotation);
        fixture.Game.Drag(StableFixture.ToScreen(center + new Vector3(edge, edge / 4, 0)), StableFixture.ToScreen(center + new Vector3(edge, -edge / 4, 0)), 0.2f);
        Assert.InRange(Math.IEEERemainder(wheel.CurrentRotation - before, 360), -40, -25);
    }

    [Theory, InlineData(eActivity.FOOD, 0.25f), InlineData(eActivity.ARMOR, 0.25f), InlineData(eActivity.FOOD, 0.12f), InlineData(eActivity.ARMOR, 0.12f)]
    public void A_petal_dragged_to_the_top_quickly_stays_there(eActivity petal, float seconds)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        Vector3 PositionOf(eActivity of) => Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == of).Node.Position;
        fixture.Game.Drag(StableFixture.ToScreen(PositionOf(petal)), StableFixture.ToScreen(PositionOf(eActivity.BRUSH)), seconds);
        fixture.Game.Seconds(4);
        Assert.Equal(petal, fixture.Tray.CurrentActivity);
    }

    [Theory, InlineData(0.5f), InlineData(1.1f)]
    public void A_petal_that_moves_away_from_under_the_finger_still_gets_the_tap(float delay)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.Game.Seconds(2);
        var petal = Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.DECOR);
        var position = petal.Node.Position;
        Node.FindEverywhere<ActivityRotationScroller>().Single().Select(petal);
        fixture.Game.Seconds(delay);
        fixture.Tap(position);
        fixture.Game.Seconds(4);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
    }

    [Theory, InlineData(eActivity.FOOD), InlineData(eActivity.ARMOR)]
    public void A_horse_turns_its_side_to_the_brush_and_back(eActivity next)
    {
        using var fixture = new StableFixture();
        var horse = fixture.View.m_CharacterRotation!.m_RotationAnchor!;
        float initialAngle = horse.LocalAngles.Y;
        fixture.Choose(eActivity.BRUSH);
        fixture.Game.Seconds(2);
        Assert.InRange(Math.Abs(Math.IEEERemainder(horse.LocalAngles.Y - initialAngle, 360)), 20, 60);
        fixture.Choose(next);
        fixture.Game.Seconds(2);
        Assert.Equal(0, Math.IEEERemainder(horse.LocalAngles.Y - initialAngle, 360), 0.5);
    }

    [Fact]
    public void A_horse_that_was_turned_round_shows_its_new_armour()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.ARMOR);
        var horse = fixture.View.m_CharacterRotation!.m_RotationAnchor!;
        float initialAngle = horse.LocalAngles.Y;
        Vector2 start = WholeGame.At(-100, 0);
        fixture.Game.Drag(start, start + new Vector2(250, 0), 0.5f);                         // it turns per pixel, whatever the window size
        Assert.InRange(Math.Abs(Math.IEEERemainder(horse.LocalAngles.Y - initialAngle, 360)), 60, 180);
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(fixture.Horse)[0], eActivity.ARMOR, fixture.Horse);
        fixture.Game.Seconds(0.3f);
        fixture.Game.Drag(WholeGame.At(0, 0), WholeGame.At(3, 0), 0.05f);
        fixture.Game.Seconds(3);
        Assert.Equal(0, Math.IEEERemainder(horse.LocalAngles.Y - initialAngle, 360), 0.5);
    }

    /// A large rug extends behind the wheel.
    [Fact]
    public void The_wheel_can_be_turned_whatever_is_behind_it()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.DECOR);
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_01", StickerOnStageManager.DefaultSheetName);
        var rug = Node.FindEverywhere<DecorationTransformableController>().Single().Node.Parent!;
        var petal = Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.ARMOR).Node;
        rug.Position = petal.Position with { Z = rug.Position.Z };
        fixture.Game.Seconds(0.5f);
        fixture.Choose(eActivity.ARMOR);
        Assert.Equal(eActivity.ARMOR, fixture.Tray.CurrentActivity);
        Assert.True(rug.Exists);
    }

    /// Items that have yet to roll in wait beneath it, invisible, and the horse's friend sits behind it.
    [Theory]
    [InlineData(-0.3f), InlineData(0.3f)]
    public void The_play_button_works_wherever_it_is_touched(float offset)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.DECOR);
        var button = fixture.View.m_PlayButton!;
        StickerOnStageManager.Instance.AddStickerFromTap(fixture.Horse.Value + "_03", StickerOnStageManager.DefaultSheetName);
        var friend = Node.FindEverywhere<DecorationTransformableController>().Single().Node.Parent!;
        friend.Position = button.Node.Position with { Z = friend.Position.Z };
        fixture.Game.Seconds(0.5f);
        bool hasFired = false;
        button.ButtonFiredResponse += () => hasFired = true;
        fixture.Tap(button.Node.Position + new Vector3(offset * button.Node.Get<Collider>()!.Bounds.Size.X, 0, 0));
        fixture.Game.Frame(2);
        Assert.True(hasFired);
    }

    /// The camera is still moving, but a player who changes their mind need not wait for it.
    [Theory]
    [InlineData(0.25f), InlineData(0.5f), InlineData(0.9f)]
    public void Navigation_buttons_respond_at_once(float delay)
    {
        using var fixture = new StableFixture();
        var petals = Node.FindEverywhere<ActivityScrollableObject>();
        foreach (var first in petals)
        {
            var position = first.Node.Position;
            fixture.Tap(position);
            fixture.Game.Seconds(delay);
            var other = petals.Where(it => it != first).MaxBy(it => Vector3.Distance(it.Node.Position, position))!;     // not the one that moves under the finger
            fixture.Tap(other.Node.Position);
            fixture.Game.Seconds(4);
            Assert.Equal((other.ActivityName, other.ActivityName, true),
                (fixture.Tray.CurrentActivity, ((StableScrollData)fixture.Tray.ScrollData!).Activity, fixture.Tray.IsIdle));
        }
        fixture.Tap(petals.First(it => it.ActivityName != fixture.Tray.CurrentActivity).Node.Position);
        fixture.Game.Seconds(delay);
        fixture.Tap(fixture.View.m_PlayButton!.Node.Position);
        fixture.Game.Until(() => FlowManager.Instance.CurrentView is GameSceneView, 10);
    }

    /// She is faded in again for each new place, though she never left.
    [Fact]
    public void The_fairys_light_never_outshines_her()
    {
        using var fixture = new StableFixture();
        var fairy = Node.FindEverywhere<StableFairyGuideBehaviour>().Single();
        var light = fairy.Node.Find<FairyGuideGlow>()!.Node.Get<MeshRenderer>()!;
        for (int i = 0; i < 2; i++)
        {
            fairy.PlayPointAt(default, FairyGuideContext.ePointDirection.LEFT, true, null);
            fixture.Game.Seconds(1);
            Assert.InRange(light.SharedMaterial!.Tint.A, 0.1f, 0.4f);
        }
        fairy.FairyGuideFadeOut(null, false);
        fixture.Game.Seconds(1);
        Assert.Equal(0, light.SharedMaterial!.Tint.A, 2);
    }
}
