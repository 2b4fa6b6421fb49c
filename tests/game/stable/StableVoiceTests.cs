using System.Numerics;
using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Settings.Configurations;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// What a child that cannot read hears in the stable.
public class StableVoiceTests
{
    static List<string> RecordLines()
    {
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line =>
        {
            if (FlowManager.Instance.CurrentView?.Key != "GAME_SCENE") said.Add(line.Resource!.Name);
        };
        return said;
    }

    [Theory, InlineData(true), InlineData(false)]
    public void A_horse_brushed_clean_is_praised_once_in_the_lesson_and_after_it(bool isLearned)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.BrushFtuxComplete = isLearned;
        StableDataManager.Instance.IncreaseCleanliness(fixture.Horse, eBodyPartId.BODY, 1);
        StableDataManager.Instance.IncreaseCleanliness(fixture.Horse, eBodyPartId.LEGS, 1);
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var brush = fixture.View.m_BrushGameController!;
        var head = fixture.View.m_CharacterAnchor!.FindAll<CharacterChannelDirtController>().First(it => it.BodyPart == eBodyPartId.HEAD);
        var said = RecordLines();
        for (int i = 0; i < 40 && brush.HasItem; i++)
        {
            var position = fixture.View.m_CharacterCamera!.WorldToScreen(head.Node.FindAll<BoxCollider>().Last(box => box.Node == head.Node).Bounds.Center);
            Vector2 target = new(position.X, position.Y);
            fixture.Game.Drag(StableFixture.ToScreen(brush.Node.Position), target, 0.1f);
            fixture.Game.Drag(target, target + WholeGame.ToPixels(-60, 20), 0.2f);
        }
        fixture.Game.Seconds(12);
        fixture.TapItem(eBrushId.DEFAULT);                                                  // returns by itself, as there is nothing to brush
        fixture.Game.Seconds(6);
        Assert.Single(said, it => it.StartsWith(VoiceoverResourcesData.FTUX_06_GROOMING_DONE, StringComparison.Ordinal));
    }

    /// An idle player who knows the stable is told one thing, not two, and not before there was time to look around.
    /// With "Tap here", the button glows.
    [Theory]
    [InlineData(0.3f, VoiceoverResourcesData.ENERGY_LOW, true), InlineData(0.9f, VoiceoverResourcesData.FTUX_16_RUN_BUTTON, true)]
    [InlineData(0.45f, VoiceoverResourcesData.FTUX_16_RUN_BUTTON, true), InlineData(0.3f, VoiceoverResourcesData.ENERGY_LOW, false)]
    public void An_idle_player_hears_what_the_horse_needs_or_that_it_is_ready(float appetite, string line, bool knowsPlayButton)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.PlayButtonFtuxComplete = knowsPlayButton;
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, appetite);
        var said = RecordLines();
        fixture.RideAndReturn();
        fixture.Game.Seconds(25);
        Assert.Equal([line], said);
        Assert.Equal(line is VoiceoverResourcesData.FTUX_16_RUN_BUTTON, fixture.View.m_PlayButton!.Node.Children.First(it => it.Name == "Halo").Active);
    }

    /// Both would start after ten seconds.
    [Fact]
    public void The_fairy_waits_for_a_thought_bubble_to_close()
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 1);
        foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.DecreaseCleanliness(fixture.Horse, part, 1);
        fixture.RideAndReturn();
        var said = RecordLines();
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        fixture.Game.Until(() => thought.IsShowing, 20);
        fixture.Game.Until(() => !thought.IsShowing, 20);
        Assert.Empty(said);
        fixture.Game.Seconds(3);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// With "Pick a brush", the glow belongs on the shelf. The play button glows only when no lesson is running.
    [Theory, InlineData(false), InlineData(true)]
    public void The_play_button_glows_for_a_fed_horse_but_not_during_a_lesson(bool isLearned)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.BrushFtuxComplete = isLearned;
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 1);
        fixture.Choose(eActivity.BRUSH);
        fixture.Game.Seconds(6);
        Assert.Equal(isLearned, fixture.View.m_PlayButton!.Node.Children.First(it => it.Name == "Halo").Active);
    }

    /// The new rug is in place, and choosing the next item takes time.
    [Fact]
    public void The_shelf_stays_open_while_a_new_player_chooses_what_to_buy()
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(400);
        StableSaveManager.Instance.BrushFtuxComplete = StableSaveManager.Instance.DecorFtuxComplete = false;
        fixture.Choose(eActivity.DECOR);
        fixture.TapItem(fixture.Tray.ScrollData!.ComponentList[0].ItemID!);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        fixture.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        fixture.Game.Until(() => StableSaveManager.Instance.DecorFtuxComplete, 20);
        var wheelLesson = (StableScrollWheelFtuxState)fixture.View.m_FtuxContext!.m_ScrollWheelState;
        fixture.Game.Until(() => wheelLesson.m_Particles!.Count > 0, 20);                   // the wheel sparkles: there is more to see
        fixture.Game.Seconds(12);
        Assert.Equal(eActivity.DECOR, fixture.Tray.CurrentActivity);
        fixture.Game.Until(() => fixture.Tray.CurrentActivity is eActivity.BRUSH, 30);
    }

    /// The last lesson, on how to ride, waits until the horse has been fed, even if the shelf of the previous lesson is still open.
    [Fact]
    public void The_lesson_on_riding_waits_until_the_horse_is_fed()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 0.3f);
        var said = RecordLines();
        fixture.Choose(eActivity.DECOR);
        fixture.Game.Seconds(30);
        Assert.Contains(VoiceoverResourcesData.ENERGY_LOW, said);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
    }

    /// "After the ride, let's find an apple." A child that only watches is led there, before anything else that is new.
    [Theory, InlineData(0.3f, eActivity.FOOD), InlineData(0.9f, eActivity.BRUSH)]
    public void A_new_player_with_a_hungry_horse_is_shown_the_food_first(float appetite, eActivity shelf)
    {
        using var fixture = new StableFixture();
        var stableSave = StableSaveManager.Instance;
        stableSave.BrushFtuxComplete = stableSave.FoodFtuxComplete = stableSave.ArmorFtuxComplete = stableSave.DecorFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, appetite);
        fixture.RideAndReturn();
        fixture.Game.Until(() => fixture.Tray.CurrentActivity != eActivity.NONE, 30);
        Assert.Equal(shelf, fixture.Tray.CurrentActivity);
    }

    /// The brush was tapped and is floating, so "Pick a brush" would be wrong now. Another shelf puts it away.
    [Theory, InlineData(false), InlineData(true)]
    public void The_brushing_hint_plays_only_while_the_brush_is_out(bool isPutAway)
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        var said = RecordLines();
        fixture.TapItem(eBrushId.DEFAULT);
        if (isPutAway) fixture.Choose(eActivity.ARMOR);
        fixture.Game.Seconds(7);
        Assert.Equal(isPutAway, !said.Contains(VoiceoverResourcesData.FTUX_05_GROOMING_HINT));
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_04_GROOMING, said);
    }

    /// The fairy keeps demonstrating it. A player who takes the fruit while the meter is being explained has not heard it before.
    [Theory, InlineData(eActivity.BRUSH, VoiceoverResourcesData.FTUX_05_GROOMING_HINT, 2), InlineData(eActivity.FOOD, VoiceoverResourcesData.FTUX_09_FEEDING_HINT, 1)]
    public void A_new_player_who_hesitates_is_told_again_how_to_use_an_item(eActivity lesson, string line, int minCount)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.BrushFtuxComplete = StableSaveManager.Instance.FoodFtuxComplete = false;
        fixture.RideAndReturn();
        fixture.Choose(lesson);
        var said = RecordLines();
        fixture.TapItem(lesson == eActivity.BRUSH ? eBrushId.DEFAULT : eFoodId.APPLE);
        fixture.Game.Seconds(60);
        Assert.True(said.Count(it => it == line) >= minCount, string.Join(", ", said));
    }

    /// Turned by hand, as the fairy shows it. Ending her hint must not stop a line that has started since.
    [Theory, InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR), InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR)]
    public void A_new_player_who_turns_the_wheel_hears_about_a_shelf_once(eActivity shelf, string line)
    {
        using var fixture = new StableFixture();
        var stableSave = StableSaveManager.Instance;
        stableSave.BrushFtuxComplete = stableSave.FoodFtuxComplete = stableSave.ArmorFtuxComplete = stableSave.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(300);
        fixture.RideAndReturn();
        var said = RecordLines();
        var center = StableFixture.ToScreen(Node.FindEverywhere<ActivityRotationScroller>().Single().m_CenterPoint!.Position);
        var petal = StableFixture.ToScreen(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == shelf).Node.Position);
        var top = center + new Vector2(0, Vector2.Distance(petal, center));
        Headless.Finger(0, true, petal);
        for (int i = 1; i <= 15; i++)
        {
            fixture.Game.Frame();
            Headless.MoveFinger(0, Vector2.Lerp(petal, top, i / 15f));
        }
        Headless.Finger(0, false, top);
        fixture.Game.Seconds(12);
        Assert.Equal(shelf, fixture.Tray.CurrentActivity);
        Assert.Single(said, line);
    }

    [Fact]
    public void The_meter_is_explained_once_but_feeding_on_each_visit()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.FoodFtuxComplete = false;
        fixture.RideAndReturn();
        var said = RecordLines();
        foreach (var shelf in (eActivity[])[eActivity.FOOD, eActivity.BRUSH, eActivity.FOOD]) fixture.Choose(shelf);
        fixture.Game.Seconds(5);
        Assert.Single(said, VoiceoverResourcesData.FTUX_07_ENERGY);
        Assert.Contains(VoiceoverResourcesData.FTUX_08_FEEDING, said);
        said.Clear();
        fixture.RideAndReturn();
        fixture.Choose(eActivity.FOOD);
        fixture.Game.Seconds(5);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_07_ENERGY, said);
        Assert.Contains(VoiceoverResourcesData.FTUX_08_FEEDING, said);
    }

    /// A muted line ends at once.
    [Fact]
    public void With_voices_off_the_fairy_still_waits_at_the_meter()
    {
        using var fixture = new StableFixture();
        UserPreferences.VoiceoversEnabled = StableSaveManager.Instance.FoodFtuxComplete = false;
        fixture.RideAndReturn();
        var lesson = Node.FindEverywhere<ActivityEnergyMeterFtuxState>().Single();
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().Single(it => it.ActivityName == eActivity.FOOD).Node.Position);
        fixture.Game.Until(() => lesson.IsRunning, 10);
        fixture.Game.Seconds(2);
        Assert.True(lesson.IsRunning);
        fixture.Game.Until(() => !lesson.IsRunning, 5);
    }

    [Fact]
    public void No_thought_bubble_appears_while_the_fairy_calls_the_horse_ready()
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 0.85f);
        fixture.RideAndReturn();
        var said = RecordLines();
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        fixture.Game.Until(() => said.Count > 0, 30);
        for (; VoiceoverManager.Instance.IsPlaying; fixture.Game.Frame()) Assert.False(thought.IsShowing);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
        fixture.Game.Until(() => thought.IsShowing, 30);
    }

    /// The player cannot afford the first armor yet, so nobody explains it. The next step is announced all the same.
    [Fact]
    public void After_all_affordable_lessons_the_ride_is_suggested()
    {
        using var fixture = BeforeRoomAndArmour(20);
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        fixture.RideAndReturn();
        EmberManager.Instance.SetTotalEmbers(20);
        fixture.Choose(eActivity.DECOR);
        fixture.TapItem("LILY_01");
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        fixture.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        fixture.Game.Until(() => StableSaveManager.Instance.DecorFtuxComplete, 20);
        var said = RecordLines();
        fixture.Game.Seconds(30);
        Assert.Contains(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
    }

    /// "Shall we look in the stable?" That shelf opened by itself, so the child must not be left alone with it.
    [Theory, InlineData(eActivity.ARMOR), InlineData(eActivity.DECOR)]
    public void An_idle_player_at_the_announced_shelf_is_told_to_ride(eActivity promised)
    {
        using var fixture = new StableFixture();
        CustomSaveManager.Instance.HasViewedArmour = CustomSaveManager.Instance.HasViewedRoom = true;
        FlowManager.Instance.TriggerAction("GO_TO_MAIN_MENU");
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 60);
        fixture.Game.Until(() => FlowManager.Instance.TriggerAction("GO_TO_STABLE", new() { [StableView.PROMISED_ACTIVITY] = promised }), 60);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 60);
        var said = RecordLines();
        fixture.Game.Seconds(20);
        Assert.Equal(promised, fixture.Tray.CurrentActivity);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// The embers do not pay for anything on the shelf, or only for food that a full horse does not need.
    [Theory, InlineData(eActivity.DECOR, 3), InlineData(eActivity.FOOD, 300)]
    public void A_ring_marks_the_play_button_when_nothing_else_is_left_to_do(eActivity shelf, int embers)
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.IncreaseAppetite(fixture.Horse, 1);
        fixture.RideAndReturn();
        EmberManager.Instance.SetTotalEmbers(embers);
        fixture.Choose(shelf);
        fixture.Game.Seconds(14);
        Assert.True(Node.FindEverywhere<PlayButtonHint>().Single().IsRunning);
    }

    /// It would not be heard, and she says it only once per visit.
    [Fact]
    public void The_fairy_does_not_call_the_horse_ready_while_somebody_speaks()
    {
        using var fixture = new StableFixture();
        fixture.RideAndReturn();
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => { if (VoiceoverManager.Instance.IsCurrent(line)) said.Add(line.Resource!.Name); };
        fixture.Game.Seconds(6);
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        fixture.Game.Seconds(34);
        Assert.Equal(["LILY_LEVEL2", VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    [Theory, InlineData(0, 2), InlineData(4, 1)]
    public void A_player_who_leaves_at_once_is_welcomed_again_but_not_forever(int rides, int welcomes)
    {
        using var fixture = new StableFixture();
        (CustomSaveManager.Instance.HasViewedStable, CustomSaveManager.Instance.RunNumber) = (false, rides);
        var said = RecordLines();
        for (int i = 0; i < 2; i++)
        {
            FlowManager.Instance.TriggerAction("GO_TO_MAIN_MENU");
            fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 60);
            fixture.Enter();
        }
        Assert.Equal(welcomes, said.Count(it => it is VoiceoverResourcesData.FTUX_03_WHEEL));
    }

    /// The petal was tapped while the fairy was still saying hello.
    [Fact]
    public void The_wheel_hint_is_skipped_once_the_wheel_was_turned()
    {
        using var fixture = new StableFixture();
        CustomSaveManager.Instance.HasViewedStable = false;
        var said = RecordLines();
        fixture.RideAndReturn();
        fixture.Choose(eActivity.DECOR);
        fixture.Game.Seconds(15);
        Assert.Contains(VoiceoverResourcesData.FTUX_03_WHEEL, said);
        Assert.DoesNotContain(VoiceoverResourcesData.WHEEL_HINT, said);
    }

    [Fact]
    public void The_voice_does_not_return_to_the_previous_shelf()
    {
        using var fixture = new StableFixture();
        CustomSaveManager.Instance.HasViewedRoom = false;
        var said = RecordLines();
        fixture.Choose(eActivity.DECOR);
        fixture.Choose(eActivity.FOOD);
        fixture.Game.Seconds(45);
        Assert.Single(said, VoiceoverResourcesData.FTUX_11_ROOM_DECOR);
    }

    /// While the fairy is still saying hello, a child looks at everything.
    [Theory, InlineData(false), InlineData(true)]
    public void Only_the_open_shelf_is_explained_and_the_others_on_return(bool isKnown)
    {
        using var fixture = new StableFixture();
        (CustomSaveManager.Instance.HasViewedRoom, CustomSaveManager.Instance.HasViewedArmour) = (isKnown, false);
        var said = RecordLines();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        fixture.Choose(eActivity.ARMOR);
        fixture.Choose(eActivity.DECOR);
        fixture.Game.Seconds(15);
        Assert.Equal(isKnown, !said.Contains(VoiceoverResourcesData.FTUX_11_ROOM_DECOR));
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_13_ARMOR, said);
        fixture.Choose(eActivity.ARMOR);
        fixture.Game.Seconds(3);
        Assert.Contains(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    [Fact]
    public void No_shelf_is_explained_while_the_wheel_turns_away_from_it()
    {
        using var fixture = new StableFixture();
        CustomSaveManager.Instance.HasViewedArmour = false;
        var said = RecordLines();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        fixture.Choose(eActivity.ARMOR);
        fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.FOOD).Node.Position);
        VoiceoverManager.Instance.StopCurrent();
        fixture.Game.Seconds(3);
        Assert.Equal(eActivity.FOOD, fixture.Tray.CurrentActivity);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    /// While the fairy is still saying hello, a child finds a price, and perhaps the way back.
    [Theory, InlineData(false), InlineData(true)]
    public void The_line_about_an_item_plays_only_on_its_page(bool isLeft)
    {
        using var fixture = new StableFixture();
        CustomSaveManager.Instance.HasViewedArmour = false;
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        fixture.Choose(eActivity.ARMOR);
        var said = RecordLines();
        fixture.TapItem(eArmourId.GetCharacterArmours(fixture.Horse).First().Value);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        if (isLeft)
        {
            fixture.Game.Press(Keys.Escape);
            fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        }
        VoiceoverManager.Instance.StopCurrent();
        fixture.Game.Seconds(6);
        Assert.Equal(isLeft ? [] : [VoiceoverResourcesData.ARMOR_PETAL], said);
    }

    /// An item's page talks about the item. Afterwards the lesson continues, with its own lines.
    [Theory, InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.BRUSH, VoiceoverResourcesData.FTUX_04_GROOMING)]
    public void A_lesson_continues_after_a_price_was_shown(eActivity lesson, string line)
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.BrushFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        fixture.Choose(lesson);
        fixture.Game.Seconds(4);
        fixture.TapItem(fixture.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => !it.Purchased && fixture.Tray.IsItemVisible(it)).ItemID!);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        fixture.Game.Seconds(4);
        fixture.Game.Press(Keys.Escape);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var said = RecordLines();
        fixture.Game.Seconds(30);
        Assert.Equal([line], said);
    }

    /// The first line waits until the fairy has said hello. Turning to another shelf cancels it.
    [Fact]
    public void A_shelf_is_explained_even_if_the_wheel_turned_back_halfway()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.ArmorFtuxComplete = CustomSaveManager.Instance.HasViewedArmour = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        var said = RecordLines();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        fixture.Choose(eActivity.ARMOR);
        foreach (var activity in (eActivity[])[eActivity.BRUSH, eActivity.ARMOR])
        {
            fixture.Tap(Node.FindEverywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node.Position);
            fixture.Game.Seconds(0.15f);
        }
        fixture.Game.Seconds(10);
        Assert.Equal(eActivity.ARMOR, fixture.Tray.CurrentActivity);
        Assert.Contains(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    static StableFixture BeforeRoomAndArmour(int embers)
    {
        var fixture = new StableFixture();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.ArmorFtuxComplete = false;
        CustomSaveManager.Instance.HasViewedRoom = CustomSaveManager.Instance.HasViewedArmour = false;
        EmberManager.Instance.SetTotalEmbers(embers);
        return fixture;
    }

    /// Both the first time, and after leaving in the middle and coming back.
    [Theory]
    [InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR)]
    public void An_unfinished_lesson_is_explained_once_per_visit(eActivity lesson, string line)
    {
        using var fixture = BeforeRoomAndArmour(500);
        for (int i = 0; i < 2; i++)
        {
            fixture.RideAndReturn();
            var said = RecordLines();
            fixture.Choose(lesson);
            fixture.Game.Seconds(8);
            Assert.Single(said, line);
        }
    }

    /// "What do you like?" is not repeated, because by then the fairy points at the way to a ride.
    [Theory]
    [InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR)]
    public void An_unaffordable_shelf_is_introduced_but_not_repeatedly(eActivity shelf, string line)
    {
        using var fixture = BeforeRoomAndArmour(3);
        fixture.RideAndReturn();
        var said = RecordLines();
        fixture.Choose(shelf);
        fixture.Game.Seconds(30);
        Assert.Single(said, line);
    }

    /// The horse never wishes for anything that the player cannot afford.
    [Theory]
    [InlineData(eActivity.FOOD, 500), InlineData(eActivity.BRUSH, 500), InlineData(eActivity.FOOD, 0), InlineData(eActivity.BRUSH, 0)]
    public void A_tap_on_a_thought_bubble_opens_its_shelf(eActivity wish, int embers)
    {
        using var fixture = new StableFixture();
        EmberManager.Instance.SetTotalEmbers(embers);
        var thoughts = fixture.View.m_StableBubbleHintManager!;
        fixture.Game.Until(() => thoughts.m_BubbleHint.IsShowing && thoughts.WishedActivity == wish, 60);
        fixture.Game.Seconds(2);
        var item = thoughts.WishedItem!;
        fixture.Tap(thoughts.m_BubbleHint.m_Bubbles[^1].Node.Position);
        fixture.Game.Seconds(6);
        Assert.Equal(wish, fixture.Tray.CurrentActivity);
        Assert.True(fixture.Tray.IsItemVisible(item) && item.IsAvailable);
    }

    [Fact]
    public void Rotating_the_horse_hides_its_thought_bubble()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.ARMOR);
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        fixture.Game.Until(() => thought.IsShowing, 60);
        fixture.Game.Seconds(1);
        fixture.Game.Drag(StableFixture.ToScreen(new(-60, 20, 0)), StableFixture.ToScreen(new(240, 20, 0)), 0.5f);
        Assert.False(thought.IsShowing);
    }

    [Fact]
    public void No_thought_bubble_appears_while_the_horse_is_brushed()
    {
        using var fixture = new StableFixture();
        fixture.Choose(eActivity.BRUSH);
        fixture.TapItem(eBrushId.DEFAULT);
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        for (int i = 0; i < 3; i++)
        {
            var position = StableFixture.ToScreen(fixture.View.m_BrushGameController!.Node.Position);
            fixture.Game.Drag(position, position - WholeGame.ToPixels(80, 0), 0.3f);
            fixture.Game.Seconds(2);
            Assert.False(thought.IsShowing);
        }
        fixture.Game.Seconds(3);
        Assert.True(thought.IsShowing);
    }

    [Fact]
    public void A_new_thought_bubble_is_not_closed_by_the_previous_one()
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 0.3f);                   // keeps the fairy from calling it ready
        var thought = fixture.View.m_StableBubbleHintManager!.m_BubbleHint;
        fixture.Game.Until(() => thought.IsShowing, 60);
        fixture.Game.Seconds(BubbleHint.SCALE_TIME * thought.m_Bubbles.Count + BubbleHint.DEFAULT_DURATION - 0.5f);
        thought.Show(null, thought.Node.Position, BubbleHint.DEFAULT_DURATION, "", 0, null);
        fixture.Game.Seconds(BubbleHint.DEFAULT_DURATION);
        Assert.True(thought.IsShowing);
        fixture.Game.Seconds(2);
        Assert.False(thought.IsShowing);
    }

    static StableFixture BeforeTheFirstArmour()
    {
        var fixture = new StableFixture();
        StableSaveManager.Instance.ArmorFtuxComplete = StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        fixture.RideAndReturn();
        fixture.Choose(eActivity.ARMOR);
        fixture.Game.Seconds(4);
        return fixture;
    }

    /// First what the armor does, even if the player buys it at once.
    /// After "Let's try it on a ride" nobody asks for anything else, and the horse is proud.
    [Theory, InlineData(0), InlineData(6)]
    public void After_the_first_armour_only_the_ride_is_suggested(float delay)
    {
        using var fixture = BeforeTheFirstArmour();
        var said = RecordLines();
        fixture.TapItem(eArmourId.GetCharacterArmours(fixture.Horse)[0]);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        fixture.Game.Seconds(delay);
        fixture.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var horse = fixture.View.m_CharacterAnchor!.Find<Animator>()!;
        fixture.Game.Until(() => horse.GetState().Is("Overjoyed"), 5);
        fixture.Game.Seconds(9);
        Assert.Equal([VoiceoverResourcesData.ARMOR_PETAL, VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// Who starts all over keeps the armour. Then there may be none left to buy.
    [Fact]
    public void Armour_of_the_child_before_teaches_as_well_as_new_one()
    {
        using var fixture = new StableFixture();
        var pieces = eArmourId.GetCharacterArmours(fixture.Horse);
        foreach (var piece in pieces) StableDataManager.Instance.BuyItem(piece, eActivity.ARMOR, 1);
        StableSaveManager.Instance.ArmorFtuxComplete = false;
        fixture.RideAndReturn();
        fixture.Choose(eActivity.ARMOR);
        var said = RecordLines();
        fixture.TapItem(pieces[0]);
        fixture.TapItem(pieces[1]);                                                         // whoever tries on more is not praised again
        fixture.Game.Seconds(8);
        Assert.Single(said, VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM);
        Assert.False(Node.FindEverywhere<ActivityArmorFtuxContext>().Single().isActive);
    }

    /// "Let's try it on a ride." Hunger waits until the fairy rests again.
    [Fact]
    public void After_the_first_armour_a_hungry_horse_does_not_ask_for_an_apple_at_once()
    {
        using var fixture = BeforeTheFirstArmour();
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 0.3f);
        fixture.TapItem(eArmourId.GetCharacterArmours(fixture.Horse)[0]);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        fixture.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var said = RecordLines();
        fixture.Game.Seconds(13);
        Assert.Equal([VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM], said);
        fixture.Game.Seconds(10);
        Assert.Equal([VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, VoiceoverResourcesData.ENERGY_LOW], said);
    }

    /// "Tap here to ride" applies until the child does something.
    [Fact]
    public void No_snack_is_suggested_for_a_horse_that_is_ready()
    {
        using var fixture = new StableFixture();
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(fixture.Horse, 0.2f);
        fixture.Choose(eActivity.FOOD);
        fixture.TapItem(eFoodId.APPLE);
        var said = RecordLines();
        fixture.Tap(fixture.View.m_FoodGameController!.Node.Position);
        fixture.Game.Seconds(40);
        Assert.Contains(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_08_FEEDING, said);
    }

    [Fact]
    public void Armour_bought_at_the_second_look_gets_the_same_lines()
    {
        using var fixture = BeforeTheFirstArmour();
        var said = RecordLines();
        for (int i = 0; i < 2; i++)
        {
            fixture.TapItem(eArmourId.GetCharacterArmours(fixture.Horse)[0]);
            fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
            fixture.Game.Seconds(6);
            if (i == 0) fixture.Game.Press(Keys.Escape);
            else fixture.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
            fixture.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
            fixture.Game.Seconds(3);
        }
        Assert.Contains(VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, said);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_enhancement_legend_speaks_and_closes_on_any_tap_or_the_back_key(bool isSignTapped)
    {
        using var fixture = new StableFixture();
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(fixture.Horse, eArmourId.eEnhancement.HEART)[0], eActivity.ARMOR, fixture.Horse);
        fixture.Choose(eActivity.ARMOR);
        var legend = fixture.View.m_EnhancementLegend!;
        var said = RecordLines();
        var icon = Node.FindEverywhere<ArmourEnhancementPanel>().Single().m_EnhancementSlots[0].Node;
        fixture.Tap(isSignTapped ? icon.Position : legend.Node.Position);
        fixture.Game.Seconds(1);
        fixture.Game.Until(() => said.Count > 0);                            // in other languages, her previous line takes longer
        Assert.Equal(1, legend.m_LegendPanel!.LocalScale.X);
        Assert.Equal([VoiceoverResourcesData.ENHANCEMENT_HEART], said);
        if (isSignTapped) fixture.Tap(new(0, 330, 0));
        else fixture.Game.Press(Keys.Escape);
        fixture.Game.Seconds(0.5f);
        Assert.Equal((0f, Vector3.One), (legend.m_LegendPanel.LocalScale.X, icon.LocalScale));   // the icon no longer pulses
        Assert.True(FlowManager.Instance is { IsBusy: false, CurrentView: StableView });
    }

    /// A new player has looked at the carrot's price and closed the page. Nothing has to be bought before the first bite.
    [Fact]
    public void After_a_price_was_shown_the_fairy_points_at_the_free_apple()
    {
        using var session = new Earned.PlaySession();
        Earned.Moments.OneTime["feed: take"].Reach(session);
        Assert.True(session.Do("price"));
        session.Wait(4);
        var hint = Node.FindEverywhere<StableHintManager>().First().m_PulseTapHint.Node;
        Assert.True(hint.ActiveInTree);
        var tray = ((StableView)FlowManager.Instance.CurrentView!).m_StableScrollItemController!;
        var shown = tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Where(tray.IsItemVisible)
            .MinBy(it => (it.ToBeDisplayed!.Position - hint.Position).Length())!;
        Assert.True(shown.Purchased, shown.ItemID);
    }
}
