using System.Reflection;
using Engine;
using Vorel.Audio.Voiceovers;
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Configurations;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Patterns.Observer;

namespace Velmora.Tests.Game;

/// Voice lines triggered by the screens' events.
public sealed class CueTests : IDisposable
{
    readonly Headless game = Headless.Start(options =>
        options.Stage = [.. StageModule.Of(Assembly.Load("Velmora.Stage")).Where(module => module.GetType().Name == "Voices")]);
    readonly List<string> said = [];
    int endCount;

    public CueTests()
    {
        DataServerClient.IsOffline = true;
        CoreServices.Set<ILocalizationService>(new LocalizationService(null) { Locale = Locale.Parse("en")! });
        ConfigurationManager.Instance.Initialize();
        Vorel.Achievements.CustomAchievementManager.Instance.Initialize();
        VoiceoverManager.PrewarmInstance();
        Vorel.Audio.AudioManager.Instance.Initialize();
        VoiceoverManager.VoiceoverStarted += line => said.Add(line.Resource!.Name);
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Every_line_is_recorded()
    {
        using var table = new StreamReader(System.Reflection.Assembly.Load("Velmora.Stage").GetManifestResourceStream("voices.tsv")!);
        string[][] rows = [.. table.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(row => row.Split('\t'))];
        Assert.Empty(typeof(VoiceoverResourcesData).GetFields().Select(field => field.Name).Except(rows.Select(row => row[0])));
        foreach (string[] row in rows) Assert.Equal(row[0], VoiceoverEventHandler.GetVoiceoverResource(row[0])?.Name);
        string[] singleLines = [.. rows.Where(row => row[1] == "single").Select(row => row[0])];
        foreach (string language in (string[])["en", "de", "es", "fr"])
        {
            foreach (string key in singleLines) Assert.True(Resources.Load<Sound>($"Audio/VO/{language}/{key}") != null, $"{language} {key}");
            Assert.Empty(Directory.GetFiles(Path.Combine(Host.ContentFolder, "Audio/VO", language)).Select(Path.GetFileNameWithoutExtension).Except(singleLines));
        }
    }

    /// Also after a change of the language in the middle of the game.
    [Fact]
    public void The_voices_speak_the_players_language()
    {
        var line = (Voiceover)VoiceoverEventHandler.GetVoiceoverResource("FTUX_SWIPE_UP")!;
        foreach (string language in (string[])["en", "de", "fr"])
        {
            CoreServices.Get<ILocalizationService>()!.Locale = Locale.Parse(language)!;
            var clip = Resources.Load<Sound>($"Audio/VO/{language}/FTUX_SWIPE_UP")!;
            Assert.Equal(clip.Length, line.PlaybackDuration);               // otherwise the next line would cut off its last word
            Assert.Same(clip, line.GetAudioClip());
        }
    }

    /// The tree grows in a flare with its own sound. A voice over it would duck that sound.
    [Fact]
    public void Nobody_speaks_until_the_tree_has_grown()
    {
        foreach (string key in (string[])["EVOLUTION_1", "EVOLUTION_2", "EVOLUTION_3", "EVOLUTION_4"])
            Assert.True(VoiceoverEventHandler.GetVoiceoverResource(key)!.DelayDuration > TreetopEvolution.DEFAULT_FLARE_FADE_TIME, key);
    }

    static readonly Dictionary<string, object> failed = new() { ["NOTIFICATION_STATE"] = "NO_ENERGY", ["FAILED_RUN_CHARACTER"] = eCharacterId.STAR_FLOWER };

    public static TheoryData<Type, string, object?, string> Cues => new()
    {
        { typeof(CarouselVoiceoverEventHandler), "EventReachedCarousel", null, "SELECT_HORSE_SWIPE" },
        { typeof(CarouselVoiceoverEventHandler), "EventCharacterSelected", eCharacterId.STAR_FLOWER, "CHARACTER_NAME_STARFLOWER" },
        { typeof(CarouselVoiceoverEventHandler), "EventCarouselInactivity", eCharacterId.LILY, "LILY_BIO" },
        { typeof(CarouselVoiceoverEventHandler), "EventEndlessModeUnlocked", eCharacterId.MINT, "ENDLESS_MODE_M" },
        { typeof(CarouselVoiceoverEventHandler), "EventCharacterSelected", "nobody", "" },
        { typeof(TreetopVoiceoverEventHandler), "TreetopEvolutionStarted", 0, "EVOLUTION_1" },
        { typeof(TreetopVoiceoverEventHandler), "TreetopEvolutionStarted", 4, "" },
        { typeof(PopupVoiceoverEventHandler), "DAILY_BONUS_VIEW_EVENT", 3, "" },
        { typeof(StoreVoiceoverEventHandler), "STORE_OPEN_VO_EVENT", eCharacterId.STAR_FLOWER, "STAR_FLOWER_STORE" },
        { typeof(BudBloomVoiceoverEventHandler), "EventPayoffStartred", eCharacterId.LILY, "FLOWER_AWARDED_RANDOM" },
        { typeof(GameSceneVoiceoverEventHandler), "FailedRunNotification", failed, "FAILED_RUN_NO_ENERGY" },
        { typeof(GameSceneVoiceoverEventHandler), "EventRunFailed", failed, "NORMAL_MODE_FAILED_STARFLOWER" },
        { typeof(GameSceneVoiceoverEventHandler), "EventEndlessRunFail", failed, "ENDLESS_MODE_FAILED" },
        { typeof(StableVoiceoverEventHandler), "ACTIVITY_CHANGED_EVENT", ActivityScrollableObject.eActivity.ARMOR, "FTUX_13_ARMOR" },
        { typeof(StableVoiceoverEventHandler), "DECORATIVE_ITEM_DESCRIPTION_VO", "LILY_01", "DECOR_LILY_01_DESC" },
        { typeof(StableVoiceoverEventHandler), "POINT_AT_OBJECT_STATE_VO", "FTUX_08_FEEDING", "FTUX_08_FEEDING" },
        { typeof(ItemPurchaseVoiceoverEventHandler), "ARMOR_PURCHASED_EVENT", eArmourId.eEnhancement.HEART, "ARMOR_HEART" },
        { typeof(StoreVoiceoverEventHandler), "TOO_DEAR_EVENT", null, "TOO_FEW_EMBERS" },
    };

    [Theory, MemberData(nameof(Cues))]
    public void Every_event_reports_its_end_exactly_once(Type handler, string eventKey, object? eventObject, string line)
    {
        Notify(handler, eventKey, eventObject);
        game.Seconds(12);
        Assert.Equal(line, string.Join(",", said));
        Assert.Equal(1, endCount);
        Notify(handler, "unknown", eventObject);
        game.Frame(3);
        Assert.Equal(1, endCount);
    }

    void OnEachRide(int rides, string eventKey, object? eventObject)
    {
        for (int i = 0; i < rides; i++)
        {
            CustomSaveManager.Instance.RunNumber = i;
            Notify(typeof(GameSceneVoiceoverEventHandler), eventKey, eventObject);
            game.Seconds(8);
        }
    }

    VoiceoverEventHandler Notify(Type handler, string eventKey, object? eventObject) =>
        Notify((VoiceoverEventHandler)new Node("Voices").Add(handler), eventKey, eventObject);

    VoiceoverEventHandler Notify(VoiceoverEventHandler handler, string eventKey, object? eventObject)
    {
        handler.OnNotify(new Node("Screen").Add<Subject>(), VoiceoverEventHandler.BuildParameters(eventKey, eventObject, null, _ => endCount++));
        return handler;
    }

    [Fact]
    public void Reminders_for_idle_players_get_rarer()
    {
        Reminder.PrewarmInstance();
        Notify(typeof(StableVoiceoverEventHandler), "FIRST_TIME_GROOMING_EVENT", null);
        game.Seconds(60);
        Assert.Equal("FTUX_04_GROOMING,FTUX_04_GROOMING,FTUX_04_GROOMING", string.Join(",", said));
        Notify(typeof(StableVoiceoverEventHandler), "FIRST_TIME_HAPPY_VO_EVENT", null);
        game.Seconds(120);
        Assert.Equal("FTUX_10_FULL_ENERGY", string.Join(",", said.Skip(3)));
    }

    [Fact]
    public void A_horse_repeats_its_invitation_to_an_idle_player()
    {
        Reminder.PrewarmInstance();
        Notify(typeof(StoreVoiceoverEventHandler), "STORE_OPEN_VO_EVENT", eCharacterId.ROSE);
        game.Seconds(35);
        Assert.Equal(["ROSE_STORE", "ROSE_STORE"], said);
    }

    [Fact]
    public void Players_who_use_keys_are_not_idle()
    {
        Reminder.PrewarmInstance();
        Notify(typeof(StableVoiceoverEventHandler), "FIRST_TIME_GROOMING_EVENT", null);
        for (int i = 0; i < 6; i++)
        {
            game.Seconds(10);
            game.Press(Keys.Right);
        }
        Assert.Equal("FTUX_04_GROOMING", string.Join(",", said));
    }

    [Theory]
    [InlineData(0f, "ENERGY_EMPTY")]
    [InlineData(0.05f, "ENERGY_LOW")]
    [InlineData(0.111f, "")]
    [InlineData(1f, "ENERGY_FULL")]
    public void The_horse_says_how_it_feels(float happiness, string line)
    {
        Notify(typeof(StableVoiceoverEventHandler), "HAPPINESS_VO_EVENT", happiness);
        game.Frame(3);
        Assert.Equal(line, string.Join(",", said));
    }

    /// A player who has saved enough for a horse need not wait for "one day".
    [Theory]
    [InlineData(0, "CAROUSEL_IDLE_RANDOM_LOCKED")]
    [InlineData(9000, "MINT_STORE")]
    public void An_affordable_horse_is_not_announced_for_later(int embers, string line)
    {
        EmberManager.Instance.SetTotalEmbers(embers);
        var carousel = typeof(CarouselVoiceoverEventHandler);
        for (int i = 0; i < 3; i++)
        {
            Notify(carousel, "EventCarouselInactivity", eCharacterId.MINT);
            game.Seconds(12);
        }
        Assert.Contains(line, said);
    }

    [Fact]
    public void The_page_of_a_horse_does_not_repeat_its_line_from_the_carousel()
    {
        EmberManager.Instance.SetTotalEmbers(9000);
        for (int i = 0; i < 2; i++)
        {
            Notify(typeof(CarouselVoiceoverEventHandler), "EventCarouselInactivity", eCharacterId.ROSE);
            game.Seconds(12);
        }
        Notify(typeof(StoreVoiceoverEventHandler), "STORE_OPEN_VO_EVENT", eCharacterId.ROSE);
        game.Frame(3);
        Assert.Equal(["ROSE_BIO", "ROSE_STORE", "ROSE_STORE_2"], said);
    }

    [Fact]
    public void The_reminder_of_the_stable_button_gets_rarer()
    {
        var menu = Notify(typeof(CarouselVoiceoverEventHandler), "EventCarouselInactivity", eCharacterId.LILY);
        game.Seconds(20);
        said.Clear();
        string heard = "";
        for (int i = 0; i < 9; i++)
        {
            Notify(menu, "EventCarouselInactivity", eCharacterId.LILY);
            game.Seconds(8);
            heard += said.Remove("SELECT_HORSE_TAP") ? "!" : "-";
        }
        Assert.Equal("!!-!---!-", heard);
    }

    [Fact]
    public void A_locked_horse_calls_less_often_when_it_is_ignored()
    {
        var menu = new Node("Voices").Add<CarouselVoiceoverEventHandler>();
        string heard = "";
        for (int i = 0; i < 9; i++)
        {
            Notify(menu, "EventCarouselInactivity", eCharacterId.THORN);
            game.Seconds(12);
            heard += said.Count > 0 ? "!" : "-";
            said.Clear();
        }
        Assert.Equal("!!-!---!-", heard);
        Notify(menu, "EventCharacterArrived", eCharacterId.THORN);
        Notify(menu, "EventCarouselInactivity", eCharacterId.THORN);
        game.Seconds(12);
        Assert.Single(said);                                                                // the player is back
    }

    /// "Shall we put some on?" makes no sense to a horse in armor.
    [Theory]
    [InlineData(false, "FAILED_RUN_NEW_ITEMS_ALT")]
    [InlineData(true, "NORMAL_MODE_FAILED_STARFLOWER")]
    public void Armor_is_offered_to_a_horse_without_any(bool wearsArmor, string line)
    {
        if (wearsArmor) StableDataManager.Instance.EquipArmour(eArmourId.GetCharacterArmours(eCharacterId.STAR_FLOWER)[0].Value, eCharacterId.STAR_FLOWER);
        Notify(typeof(GameSceneVoiceoverEventHandler), "FailedRunNotification",
            new Dictionary<string, object>(failed) { ["NOTIFICATION_STATE"] = "EQUIP_ARMOUR" });
        game.Frame(3);
        Assert.Equal([line], said);
    }

    [Fact]
    public void The_reminder_to_leave_the_tree_gets_rarer()
    {
        var tree = new Node("Voices").Add<TreetopVoiceoverEventHandler>();
        string heard = "";
        for (int i = 0; i < 15; i++)
        {
            Notify(tree, "EventTapFairyGuide", null);
            game.Seconds(8);
            heard += said.Remove("TREE_EXIT") ? "!" : "-";
        }
        Assert.Equal("!-!---!-------!", heard);
    }

    [Fact]
    public void Praise_for_armor_gets_rarer()
    {
        StableDataManager.Instance.EquipArmour(eArmourId.GetCharacterArmours(eCharacterId.LILY)[0].Value, eCharacterId.LILY);
        foreach (var flower in Vorel.Achievements.CustomAchievementManager.Instance.GetAllAchievementsForCharacter(eCharacterId.LILY)) flower.IsCompleted = true;
        CustomSaveManager.Instance.HasCompletedNewFtux = true;
        var ride = RideDefinition.CreateRide(eCharacterId.LILY, new(eCharacterId.LILY));
        string heard = "";
        for (int i = 0; i < 9; i++)
        {
            Notify(typeof(GameSceneVoiceoverEventHandler), "EventRunStart", ride);
            game.Seconds(8);
            heard += said.Remove("STARTOFRUN_ENHANCEMENTS") ? "!" : "-";
        }
        Assert.Equal("!!-!---!-", heard);
    }

    [Fact]
    public void Hints_are_only_given_to_idle_players()
    {
        var stable = Notify(typeof(StableVoiceoverEventHandler), "INACTIVITY_IN_ACTIVITY", Idle(false));
        game.Seconds(4);
        Notify(stable, "INACTIVITY_IN_ACTIVITY", Idle(true));
        game.Seconds(4);
        Assert.Empty(said);
        Notify(stable, "INACTIVITY_IN_ACTIVITY", Idle(false));
        game.Seconds(5.1f);
        Assert.Equal(["FTUX_05_GROOMING_HINT"], said);

        static Dictionary<string, object> Idle(bool isTouched) =>
            new() { ["INACTIVITY_VO_EVENT"] = ActivityScrollableObject.eActivity.BRUSH, ["CANCEL_VO_EVENT"] = isTouched };
    }

    [Fact]
    public void A_hungry_horse_says_so_now_and_then_and_in_varying_words()
    {
        OnEachRide(7, "LowEnergy", null);
        Assert.Equal(["ENERGY_LOW_INGAME", "ENERGY_LOW_INGAME_2", "ENERGY_LOW_INGAME_3"], said);
        said.Clear();
        OnEachRide(4, "FailedRunNotification", failed);
        Assert.Equal(["FAILED_RUN_NO_ENERGY", "NORMAL_MODE_FAILED_STARFLOWER", "ENDLESS_MODE_FAILED_3", "FAILED_RUN_NO_ENERGY_2"], said);
        Assert.Equal(11, endCount);
    }

    [Fact]
    public void Lines_after_rides_on_the_same_horse_are_evenly_distributed()
    {
        OnEachRide(12, "EventEndlessRunFail", failed);
        Assert.Equal(12, said.Count);
        Assert.All(said.CountBy(it => it), it => Assert.Equal(2, it.Value));
    }

    [Fact]
    public void Praise_in_the_stable_varies()
    {
        CustomSaveManager.Instance.RunNumber = 1;
        var stable = Notify(typeof(StableVoiceoverEventHandler), "BRUSH_GAME_DONE_VO_EVENT", "FTUX_06_GROOMING_DONE");
        game.Seconds(8);
        Notify(stable, "HAPPINESS_VO_EVENT", 1f);
        game.Seconds(8);
        Notify(stable, "BRUSH_GAME_DONE_VO_EVENT", "FTUX_06_GROOMING_DONE");                // the next horse
        game.Frame(3);
        Assert.Equal(["FTUX_06_GROOMING_DONE_2", "ENERGY_FULL_2", "FTUX_06_GROOMING_DONE_3"], said);
    }

    [Fact]
    public void Each_swipe_is_explained_once_in_a_ride()
    {
        var ride = Notify(typeof(GameSceneVoiceoverEventHandler), "EventPauseForInput", SwipeDetector.eSwipeDirection.UP);
        game.Seconds(6);
        Notify(ride, "EventPauseForInput", SwipeDetector.eSwipeDirection.UP);
        Notify(ride, "EventPauseForInput", SwipeDetector.eSwipeDirection.RIGHT);
        game.Seconds(6);
        Assert.Equal(["FTUX_SWIPE_UP", "FTUX_SWIPE_RIGHT"], said);
    }
}
