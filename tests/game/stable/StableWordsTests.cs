using System.Numerics;
using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;
using Vorel.Settings.Configurations;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game;

/// What a child hears in the stable that cannot read.
public class StableWordsTests
{
    static List<string> Listen()
    {
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line =>
        {
            if (FlowManager.Instance.CurrentView?.Key != "GAME_SCENE") said.Add(line.Resource!.Name);
        };
        return said;
    }

    /// Whoever knows the stable and does nothing is told one thing, not two, and not before there was time to look. "Tap here": there it glows.
    [Theory]
    [InlineData(0.3f, VoiceoverResourcesData.ENERGY_LOW, true), InlineData(0.9f, VoiceoverResourcesData.FTUX_16_RUN_BUTTON, true)]
    [InlineData(0.45f, VoiceoverResourcesData.FTUX_16_RUN_BUTTON, true), InlineData(0.3f, VoiceoverResourcesData.ENERGY_LOW, false)]
    public void A_visitor_who_waits_hears_what_the_horse_lacks_or_that_it_is_ready(float appetite, string line, bool knowsPlayButton)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.PlayButtonFtuxComplete = knowsPlayButton;
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, appetite);
        var said = Listen();
        visit.RideAndReturn();
        visit.Game.Seconds(25);
        Assert.Equal([line], said);
        Assert.Equal(line is VoiceoverResourcesData.FTUX_16_RUN_BUTTON, visit.View.m_PlayButton!.Node.Children.First(it => it.Name == "Halo").Active);
    }

    /// Both begin after ten seconds.
    [Fact]
    public void The_horse_thinks_to_the_end_before_the_fairy_calls_it_ready()
    {
        using var visit = new StableVisit();
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, 1);
        foreach (var part in eBodyPartId.DIRT_PARTS) StableDataManager.Instance.DecreaseCleanliness(visit.Horse, part, 1);
        visit.RideAndReturn();
        var said = Listen();
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => thought.IsShowing, 20);
        visit.Game.Until(() => !thought.IsShowing, 20);
        Assert.Empty(said);
        visit.Game.Seconds(3);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// "Pick a brush": what glows then is on the shelf. The way out glows when nothing is taught.
    [Theory, InlineData(false), InlineData(true)]
    public void The_way_to_the_ride_glows_for_a_fed_horse_but_not_during_a_lesson(bool isLearnt)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.BrushFtuxComplete = isLearnt;
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, 1);
        visit.Choose(eActivity.BRUSH);
        visit.Game.Seconds(6);
        Assert.Equal(isLearnt, visit.View.m_PlayButton!.Node.Children.First(it => it.Name == "Halo").Active);
    }

    /// The new rug lies there, and which thing comes next wants to be thought over.
    [Fact]
    public void A_newcomer_who_thinks_over_what_else_to_buy_keeps_the_shelf()
    {
        using var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(400);
        StableSaveManager.Instance.BrushFtuxComplete = StableSaveManager.Instance.DecorFtuxComplete = false;
        visit.Choose(eActivity.DECOR);
        visit.TapThing(visit.Tray.ScrollData!.ComponentList[0].ItemID!);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        visit.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        visit.Game.Until(() => StableSaveManager.Instance.DecorFtuxComplete, 20);
        visit.Game.Seconds(20);
        Assert.Equal(eActivity.DECOR, visit.Tray.CurrentActivity);
        visit.Game.Until(() => visit.Tray.CurrentActivity is eActivity.BRUSH, 30);
    }

    /// The last lesson, how to ride, waits for a fed horse, also when the shelf of the one before is still open.
    [Fact]
    public void Who_has_learnt_all_but_to_ride_hears_that_the_horse_is_hungry()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, 0.3f);
        var said = Listen();
        visit.Choose(eActivity.DECOR);
        visit.Game.Seconds(30);
        Assert.Contains(VoiceoverResourcesData.ENERGY_LOW, said);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
    }

    /// "After the ride, let's find an apple." A child that only looks on is led there, before all else that is new.
    [Theory, InlineData(0.3f, eActivity.FOOD), InlineData(0.9f, eActivity.BRUSH)]
    public void A_newcomer_with_a_hungry_horse_is_shown_the_food_first(float appetite, eActivity shelf)
    {
        using var visit = new StableVisit();
        var known = StableSaveManager.Instance;
        known.BrushFtuxComplete = known.FoodFtuxComplete = known.ArmorFtuxComplete = known.DecorFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, appetite);
        visit.RideAndReturn();
        visit.Game.Until(() => visit.Tray.CurrentActivity != eActivity.NONE, 30);
        Assert.Equal(shelf, visit.Tray.CurrentActivity);
    }

    /// It was tapped and waits in the air: "Pick a brush" would be wrong now. Another shelf puts it away.
    [Theory, InlineData(false), InlineData(true)]
    public void Who_took_a_brush_and_does_not_know_on_is_told_to_rub_while_it_is_there(bool isPutAway)
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        var said = Listen();
        visit.TapThing(eBrushId.DEFAULT);
        if (isPutAway) visit.Choose(eActivity.ARMOR);
        visit.Game.Seconds(7);
        Assert.Equal(isPutAway, !said.Contains(VoiceoverResourcesData.FTUX_05_GROOMING_HINT));
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_04_GROOMING, said);
    }

    /// The fairy shows it all the while. Who takes the fruit while the meter is explained has not heard of it before.
    [Theory, InlineData(eActivity.BRUSH, VoiceoverResourcesData.FTUX_05_GROOMING_HINT, 2), InlineData(eActivity.FOOD, VoiceoverResourcesData.FTUX_08_FEEDING, 1)]
    public void A_newcomer_who_has_taken_something_and_hesitates_is_told_again_what_to_do_with_it(eActivity lesson, string line, int times)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.BrushFtuxComplete = StableSaveManager.Instance.FoodFtuxComplete = false;
        visit.RideAndReturn();
        visit.Choose(lesson);
        var said = Listen();
        visit.TapThing(lesson == eActivity.BRUSH ? eBrushId.DEFAULT : eFoodId.APPLE);
        visit.Game.Seconds(60);
        Assert.True(said.Count(it => it == line) >= times, string.Join(", ", said));
    }

    /// Turned by hand, as the fairy shows it. She ends her own help, not what has been said since.
    [Theory, InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR), InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR)]
    public void A_newcomer_who_turns_the_wheel_hears_once_what_lies_there(eActivity shelf, string line)
    {
        using var visit = new StableVisit();
        var known = StableSaveManager.Instance;
        known.BrushFtuxComplete = known.FoodFtuxComplete = known.ArmorFtuxComplete = known.DecorFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(300);
        visit.RideAndReturn();
        var said = Listen();
        var middle = StableVisit.Seen(Node.Everywhere<ActivityRotationScroller>().Single().m_CenterPoint!.Position);
        var petal = StableVisit.Seen(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == shelf).Node.Position);
        var top = middle + new Vector2(0, Vector2.Distance(petal, middle));
        Headless.Finger(0, true, petal);
        for (int i = 1; i <= 15; i++)
        {
            visit.Game.Frame();
            Headless.Move(0, Vector2.Lerp(petal, top, i / 15f));
        }
        Headless.Finger(0, false, top);
        visit.Game.Seconds(12);
        Assert.Equal(shelf, visit.Tray.CurrentActivity);
        Assert.Single(said, line);
    }

    [Fact]
    public void The_meter_is_explained_once_in_a_visit()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.FoodFtuxComplete = false;
        visit.RideAndReturn();
        var said = Listen();
        foreach (var shelf in (eActivity[])[eActivity.FOOD, eActivity.BRUSH, eActivity.FOOD]) visit.Choose(shelf);
        visit.Game.Seconds(5);
        Assert.Single(said, VoiceoverResourcesData.FTUX_07_ENERGY);
        Assert.Contains(VoiceoverResourcesData.FTUX_08_FEEDING, said);
    }

    /// A line that nobody hears ends at once.
    [Fact]
    public void Without_voices_the_fairy_still_takes_her_time_at_the_meter()
    {
        using var visit = new StableVisit();
        UserPreferences.VoiceoversEnabled = StableSaveManager.Instance.FoodFtuxComplete = false;
        visit.RideAndReturn();
        var lesson = Node.Everywhere<ActivityEnergyMeterFtuxState>().Single();
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().Single(it => it.ActivityName == eActivity.FOOD).Node.Position);
        visit.Game.Until(() => lesson.IsRunning, 10);
        visit.Game.Seconds(2);
        Assert.True(lesson.IsRunning);
        visit.Game.Until(() => !lesson.IsRunning, 5);
    }

    [Fact]
    public void Nobody_dreams_of_a_carrot_while_the_fairy_says_that_it_is_ready()
    {
        using var visit = new StableVisit();
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 1);
        StableDataManager.Instance.IncreaseAppetite(visit.Horse, 0.85f);
        visit.RideAndReturn();
        var said = Listen();
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => said.Count > 0, 30);
        for (; VoiceoverManager.Instance.IsPlaying; visit.Game.Frame()) Assert.False(thought.IsShowing);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
        visit.Game.Until(() => thought.IsShowing, 30);
    }

    /// The purse cannot pay the first armour yet, so nobody shows that. The way on is told all the same.
    [Fact]
    public void Who_has_learnt_all_that_can_be_paid_is_told_to_ride()
    {
        using var visit = BeforeRoomAndArmour(20);
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        visit.RideAndReturn();
        EmberManager.Instance.SetTotalEmbers(20);
        visit.Choose(eActivity.DECOR);
        visit.TapThing("LILY_01");
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        visit.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        visit.Game.Until(() => StableSaveManager.Instance.DecorFtuxComplete, 20);
        var said = Listen();
        visit.Game.Seconds(30);
        Assert.Contains(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
    }

    /// "Shall we look in the stable?" That shelf opened by itself: nobody leaves the child alone with it.
    [Theory, InlineData(eActivity.ARMOR), InlineData(eActivity.DECOR)]
    public void Who_only_looks_at_what_was_promised_is_told_how_to_go_on(eActivity promised)
    {
        using var visit = new StableVisit();
        CustomSaveManager.Instance.HasViewedArmour = CustomSaveManager.Instance.HasViewedRoom = true;
        FlowManager.Instance.TriggerAction("GO_TO_MAIN_MENU");
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 60);
        visit.Game.Until(() => FlowManager.Instance.TriggerAction("GO_TO_STABLE", new() { [StableView.PROMISED_ACTIVITY] = promised }), 60);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 60);
        var said = Listen();
        visit.Game.Seconds(20);
        Assert.Equal(promised, visit.Tray.CurrentActivity);
        Assert.Equal([VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// It would not be heard, and she says it only once in a visit.
    [Fact]
    public void The_fairy_does_not_call_the_horse_ready_while_somebody_speaks()
    {
        using var visit = new StableVisit();
        visit.RideAndReturn();
        List<string> said = [];
        VoiceoverManager.VoiceoverStarted += line => { if (VoiceoverManager.Instance.Speaks(line)) said.Add(line.Resource!.Name); };
        visit.Game.Seconds(6);
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        visit.Game.Seconds(34);
        Assert.Equal(["LILY_LEVEL2", VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    [Theory, InlineData(0, 2), InlineData(4, 1)]
    public void Who_goes_home_at_once_is_welcomed_again_but_not_for_ever(int rides, int welcomes)
    {
        using var visit = new StableVisit();
        (CustomSaveManager.Instance.HasViewedStable, CustomSaveManager.Instance.RunNumber) = (false, rides);
        var said = Listen();
        for (int i = 0; i < 2; i++)
        {
            FlowManager.Instance.TriggerAction("GO_TO_MAIN_MENU");
            visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: MainMenuView }, 60);
            visit.Enter();
        }
        Assert.Equal(welcomes, said.Count(it => it is VoiceoverResourcesData.FTUX_03_WHEEL));
    }

    /// The petal was tapped while the fairy still said hello.
    [Fact]
    public void Who_has_found_the_wheel_is_not_told_to_turn_it()
    {
        using var visit = new StableVisit();
        CustomSaveManager.Instance.HasViewedStable = false;
        var said = Listen();
        visit.RideAndReturn();
        visit.Choose(eActivity.DECOR);
        visit.Game.Seconds(15);
        Assert.Contains(VoiceoverResourcesData.FTUX_03_WHEEL, said);
        Assert.DoesNotContain(VoiceoverResourcesData.WHEEL_HINT, said);
    }

    [Fact]
    public void Who_goes_on_to_another_shelf_is_not_asked_again_about_the_last_one()
    {
        using var visit = new StableVisit();
        CustomSaveManager.Instance.HasViewedRoom = false;
        var said = Listen();
        visit.Choose(eActivity.DECOR);
        visit.Choose(eActivity.FOOD);
        visit.Game.Seconds(45);
        Assert.Single(said, VoiceoverResourcesData.FTUX_11_ROOM_DECOR);
    }

    /// While the fairy still says hello, a child looks at everything.
    [Theory, InlineData(false), InlineData(true)]
    public void Only_the_shelf_that_is_open_is_explained_and_the_others_when_one_comes_back(bool isKnown)
    {
        using var visit = new StableVisit();
        (CustomSaveManager.Instance.HasViewedRoom, CustomSaveManager.Instance.HasViewedArmour) = (isKnown, false);
        var said = Listen();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        visit.Choose(eActivity.ARMOR);
        visit.Choose(eActivity.DECOR);
        visit.Game.Seconds(15);
        Assert.Equal(isKnown, !said.Contains(VoiceoverResourcesData.FTUX_11_ROOM_DECOR));
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_13_ARMOR, said);
        visit.Choose(eActivity.ARMOR);
        visit.Game.Seconds(3);
        Assert.Contains(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    [Fact]
    public void Nobody_begins_to_speak_of_a_shelf_while_the_wheel_turns_away_from_it()
    {
        using var visit = new StableVisit();
        CustomSaveManager.Instance.HasViewedArmour = false;
        var said = Listen();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        visit.Choose(eActivity.ARMOR);
        visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == eActivity.FOOD).Node.Position);
        VoiceoverManager.Instance.StopCurrent();
        visit.Game.Seconds(3);
        Assert.Equal(eActivity.FOOD, visit.Tray.CurrentActivity);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    /// While the fairy still says hello, a child finds a price, and perhaps the way back.
    [Theory, InlineData(false), InlineData(true)]
    public void A_page_speaks_of_its_thing_and_only_there(bool isLeft)
    {
        using var visit = new StableVisit();
        CustomSaveManager.Instance.HasViewedArmour = false;
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        visit.Choose(eActivity.ARMOR);
        var said = Listen();
        visit.TapThing(eArmourId.GetCharacterArmours(visit.Horse).First().Value);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        if (isLeft)
        {
            visit.Game.Press(Keys.Escape);
            visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        }
        VoiceoverManager.Instance.StopCurrent();
        visit.Game.Seconds(6);
        Assert.Equal(isLeft ? [] : [VoiceoverResourcesData.ARMOR_PETAL], said);
    }

    /// The page on a thing speaks of that: then the lesson goes on, with its words.
    [Theory, InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.BRUSH, VoiceoverResourcesData.FTUX_04_GROOMING)]
    public void Who_has_only_looked_at_a_price_is_told_again_what_to_do(eActivity lesson, string line)
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.BrushFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        visit.Choose(lesson);
        visit.Game.Seconds(4);
        visit.TapThing(visit.Tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().First(it => !it.Purchased && visit.Tray.ShowsNow(it)).ItemID!);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        visit.Game.Seconds(4);
        visit.Game.Press(Keys.Escape);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var said = Listen();
        visit.Game.Seconds(30);
        Assert.Equal([line], said);
    }

    /// The first words wait until the fairy has said hello; the way to another shelf takes them back.
    [Fact]
    public void A_wheel_that_turns_back_half_way_has_its_shelf_explained_after_all()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.ArmorFtuxComplete = CustomSaveManager.Instance.HasViewedArmour = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        var said = Listen();
        VoiceoverEventHandler.PlayVO(VoiceoverEventHandler.GetVoiceoverResource("LILY_LEVEL2"), null, null);
        visit.Choose(eActivity.ARMOR);
        foreach (var activity in (eActivity[])[eActivity.BRUSH, eActivity.ARMOR])
        {
            visit.Tap(Node.Everywhere<ActivityScrollableObject>().First(it => it.ActivityName == activity).Node.Position);
            visit.Game.Seconds(0.15f);
        }
        visit.Game.Seconds(10);
        Assert.Equal(eActivity.ARMOR, visit.Tray.CurrentActivity);
        Assert.Contains(VoiceoverResourcesData.FTUX_13_ARMOR, said);
    }

    static StableVisit BeforeRoomAndArmour(int embers)
    {
        var visit = new StableVisit();
        StableSaveManager.Instance.DecorFtuxComplete = StableSaveManager.Instance.ArmorFtuxComplete = false;
        CustomSaveManager.Instance.HasViewedRoom = CustomSaveManager.Instance.HasViewedArmour = false;
        EmberManager.Instance.SetTotalEmbers(embers);
        return visit;
    }

    /// The first time, and when somebody left in the middle and comes back.
    [Theory]
    [InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR)]
    public void A_lesson_that_was_not_finished_is_spoken_of_once_in_each_visit(eActivity lesson, string line)
    {
        using var visit = BeforeRoomAndArmour(500);
        for (int i = 0; i < 2; i++)
        {
            visit.RideAndReturn();
            var said = Listen();
            visit.Choose(lesson);
            visit.Game.Seconds(8);
            Assert.Single(said, line);
        }
    }

    /// "What do you like?" The fairy points at the way to a ride by then.
    [Theory]
    [InlineData(eActivity.DECOR, VoiceoverResourcesData.FTUX_11_ROOM_DECOR), InlineData(eActivity.ARMOR, VoiceoverResourcesData.FTUX_13_ARMOR)]
    public void A_shelf_that_the_purse_cannot_pay_is_introduced_but_not_again_and_again(eActivity shelf, string line)
    {
        using var visit = BeforeRoomAndArmour(3);
        visit.RideAndReturn();
        var said = Listen();
        visit.Choose(shelf);
        visit.Game.Seconds(30);
        Assert.Single(said, line);
    }

    /// It thinks of nothing that the purse cannot pay.
    [Theory]
    [InlineData(eActivity.FOOD, 500), InlineData(eActivity.BRUSH, 500), InlineData(eActivity.FOOD, 0), InlineData(eActivity.BRUSH, 0)]
    public void A_tap_on_what_the_horse_thinks_of_leads_there(eActivity wish, int embers)
    {
        using var visit = new StableVisit();
        EmberManager.Instance.SetTotalEmbers(embers);
        var thoughts = visit.View.m_StableBubbleHintManager!;
        visit.Game.Until(() => thoughts.m_BubbleHint.IsShowing && thoughts.Wish == wish, 60);
        visit.Game.Seconds(2);
        var thing = thoughts.WishedItem!;
        visit.Tap(thoughts.m_BubbleHint.m_Bubbles[^1].Node.Position);
        visit.Game.Seconds(6);
        Assert.Equal(wish, visit.Tray.CurrentActivity);
        Assert.True(visit.Tray.ShowsNow(thing) && thing.IsWithinReach);
    }

    [Fact]
    public void A_horse_that_is_turned_round_has_no_thought_before_its_face()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.ARMOR);
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => thought.IsShowing, 60);
        visit.Game.Seconds(1);
        visit.Game.Drag(StableVisit.Seen(new(-60, 20, 0)), StableVisit.Seen(new(240, 20, 0)), 0.5f);
        Assert.False(thought.IsShowing);
    }

    [Fact]
    public void Between_two_strokes_the_horse_does_not_think_of_a_brush()
    {
        using var visit = new StableVisit();
        visit.Choose(eActivity.BRUSH);
        visit.TapThing(eBrushId.DEFAULT);
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        for (int i = 0; i < 3; i++)
        {
            var at = StableVisit.Seen(visit.View.m_BrushGameController!.Node.Position);
            visit.Game.Drag(at, at - WholeGame.Way(80, 0), 0.3f);
            visit.Game.Seconds(2);
            Assert.False(thought.IsShowing);
        }
        visit.Game.Seconds(3);
        Assert.True(thought.IsShowing);
    }

    [Fact]
    public void A_new_thought_is_not_ended_by_the_one_before()
    {
        using var visit = new StableVisit();
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 0.3f);                     // nobody calls it ready
        var thought = visit.View.m_StableBubbleHintManager!.m_BubbleHint;
        visit.Game.Until(() => thought.IsShowing, 60);
        visit.Game.Seconds(BubbleHint.SCALE_TIME * thought.m_Bubbles.Count + BubbleHint.DEFAULT_DURATION - 0.5f);
        thought.Show(null, thought.Node.Position, BubbleHint.DEFAULT_DURATION, "", 0, null);
        visit.Game.Seconds(BubbleHint.DEFAULT_DURATION);
        Assert.True(thought.IsShowing);
        visit.Game.Seconds(2);
        Assert.False(thought.IsShowing);
    }

    static StableVisit BeforeTheFirstArmour()
    {
        var visit = new StableVisit();
        StableSaveManager.Instance.ArmorFtuxComplete = StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        EmberManager.Instance.SetTotalEmbers(500);
        visit.RideAndReturn();
        visit.Choose(eActivity.ARMOR);
        visit.Game.Seconds(4);
        return visit;
    }

    /// What it does first, also for who buys at once. "Let's try it on a ride": then nobody asks for anything else, and the horse is proud.
    [Theory, InlineData(0), InlineData(6)]
    public void After_the_first_armour_only_the_ride_is_spoken_of(float looks)
    {
        using var visit = BeforeTheFirstArmour();
        var said = Listen();
        visit.TapThing(eArmourId.GetCharacterArmours(visit.Horse)[0]);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        visit.Game.Seconds(looks);
        visit.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var horse = visit.View.m_CharacterAnchor!.Find<Animator>()!;
        visit.Game.Until(() => horse.Now().Is("Overjoyed"), 5);
        visit.Game.Seconds(9);
        Assert.Equal([VoiceoverResourcesData.ARMOR_PETAL, VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, VoiceoverResourcesData.FTUX_16_RUN_BUTTON], said);
    }

    /// "Let's try it on a ride." Hunger waits for the fairy's next rest.
    [Fact]
    public void After_the_first_armour_a_hungry_horse_does_not_ask_for_an_apple_at_once()
    {
        using var visit = BeforeTheFirstArmour();
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 0.3f);
        visit.TapThing(eArmourId.GetCharacterArmours(visit.Horse)[0]);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
        visit.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
        visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
        var said = Listen();
        visit.Game.Seconds(13);
        Assert.Equal([VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM], said);
        visit.Game.Seconds(10);
        Assert.Equal([VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, VoiceoverResourcesData.ENERGY_LOW], said);
    }

    /// "Tap here to ride": that holds until the child does something.
    [Fact]
    public void After_an_apple_that_made_it_ready_nobody_speaks_of_snacks()
    {
        using var visit = new StableVisit();
        StableSaveManager.Instance.PlayButtonFtuxComplete = false;
        StableDataManager.Instance.DecreaseAppetite(visit.Horse, 0.2f);
        visit.Choose(eActivity.FOOD);
        visit.TapThing(eFoodId.APPLE);
        var said = Listen();
        visit.Tap(visit.View.m_FoodGameController!.Node.Position);
        visit.Game.Seconds(40);
        Assert.Contains(VoiceoverResourcesData.FTUX_16_RUN_BUTTON, said);
        Assert.DoesNotContain(VoiceoverResourcesData.FTUX_08_FEEDING, said);
    }

    [Fact]
    public void Who_looks_at_the_first_armour_and_buys_it_later_hears_the_same()
    {
        using var visit = BeforeTheFirstArmour();
        var said = Listen();
        for (int i = 0; i < 2; i++)
        {
            visit.TapThing(eArmourId.GetCharacterArmours(visit.Horse)[0]);
            visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: ItemPurchasePopupView }, 20);
            visit.Game.Seconds(6);
            if (i == 0) visit.Game.Press(Keys.Escape);
            else visit.Tap(((ItemPurchasePopupView)FlowManager.Instance.CurrentView!).m_ItemPurchaseButton.Node.Position);
            visit.Game.Until(() => FlowManager.Instance is { IsBusy: false, CurrentView: StableView }, 20);
            visit.Game.Seconds(3);
        }
        Assert.Contains(VoiceoverResourcesData.FTUX_14_ARMOR_CONIFRM, said);
    }

    [Theory, InlineData(false), InlineData(true)]
    public void The_page_on_armour_speaks_and_a_tap_anywhere_or_the_back_key_puts_it_away(bool isSignTapped)
    {
        using var visit = new StableVisit();
        StableDataManager.Instance.SelectItem(eArmourId.GetCharacterArmours(visit.Horse, eArmourId.eEnhancement.HEART)[0], eActivity.ARMOR, visit.Horse);
        visit.Choose(eActivity.ARMOR);
        var legend = visit.View.m_EnhancementLegend!;
        var said = Listen();
        visit.Tap(isSignTapped ? Node.Everywhere<ArmourEnhancementPanel>().Single().m_EnhancementSlots[0].Node.Position : legend.Node.Position);
        visit.Game.Seconds(1);
        visit.Game.Until(() => said.Count > 0);                              // what she says before takes longer in other languages
        Assert.Equal(1, legend.m_LegendPanel!.LocalScale.X);
        Assert.Equal([VoiceoverResourcesData.ENHANCEMENT_HEART], said);
        if (isSignTapped) visit.Tap(new(0, 330, 0));
        else visit.Game.Press(Keys.Escape);
        visit.Game.Seconds(0.5f);
        Assert.Equal(0, legend.m_LegendPanel.LocalScale.X);
        Assert.True(FlowManager.Instance is { IsBusy: false, CurrentView: StableView });
    }

    /// A newcomer has looked at the carrot's price and closed the page: nothing is to be bought before the first bite.
    [Fact]
    public void After_a_look_at_a_price_she_points_at_the_free_apple()
    {
        using var play = new Earned.Play();
        Earned.Moments.Onces["feed: take"].Reach(play);
        Assert.True(play.Do("price"));
        play.Wait(4);
        var hint = Node.Everywhere<StableHintManager>().First().m_PulseTapHint.Node;
        Assert.True(hint.ActiveInTree);
        var tray = ((StableView)FlowManager.Instance.CurrentView!).m_StableScrollItemController!;
        var shown = tray.ScrollData!.ComponentList.OfType<StableBaseTrayItem>().Where(tray.ShowsNow).MinBy(it => (it.ToBeDisplayed!.Position - hint.Position).Length())!;
        Assert.True(shown.Purchased, shown.ItemID);
    }
}
