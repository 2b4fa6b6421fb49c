using Engine;
using VelMora.Extensions;
using Vorel.Analytics.Services;
using Vorel.Configurations;
using Vorel.Saving;
using static Velmora.ActivityScrollableObject;

namespace Velmora.Tests.Game.Progress;

/// Whatever a child has earned, bought and done is still there the next time.
public sealed class ProgressTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("progress").FullName;
    public void Dispose() => Directory.Delete(folder, true);

    static eCharacterId Lily => eCharacterId.LILY;
    static StableDataManager Stable => StableDataManager.Instance;
    static CustomSaveManager Progress => CustomSaveManager.Instance;

    /// Starts the managers in the same order as the game.
    Headless Start(Action? before = null)
    {
        var game = Headless.Start(o => o.SaveFolder = folder);
        before?.Invoke();
        ConfigurationManager.Instance.Initialize();
        CustomSaveManager.PrewarmInstance();
        StoreExtensions.InitializeCharacterEmberPacks();
        EmberManager.PrewarmInstance();
        Stable.Initialize();
        return game;
    }

    static void Quit(Headless game)
    {
        Host.Quit();
        game.Frame();
    }

    [Fact]
    public void Everything_that_a_new_player_does_is_saved()
    {
        using (var game = Start())
        {
            Assert.Equal(0, EmberManager.Instance.CurrentEmbers);
            EmberManager.Instance.GiveEmbers("CompletedRun", 1000);
            foreach (string piece in (string[])["LILY_PETAL_HEAD", "LILY_HEART_BODY"])
            {
                EmberManager.Instance.SpendEmbers(piece, Stable.GetPrice(piece), 1);
                Stable.BuyItem(piece, eActivity.ARMOR, 1);
                Stable.SelectItem(piece, eActivity.ARMOR, Lily);
            }
            Stable.BuyItem("APPLE", eActivity.FOOD, 2);
            Stable.SelectItem("PINK", eActivity.BRUSH, Lily);
            EmberManager.Instance.SpendEmbers("MINT", StoreExtensions.GetEmberCost("MINT"), 1);
            StoreExtensions.PurchaseCharacterWithEmbers("MINT");
            Progress.CompleteFirstGameLoop();
            Progress.RunNumber++;
            Stable.PostRun(Lily);
            Quit(game);
        }
        using (var game = Start())
        {
            Assert.Equal(1000 - 60 - 110 - 600, EmberManager.Instance.CurrentEmbers);
            Assert.Equal([eArmourId.LILY_PETAL_HEAD, eArmourId.LILY_HEART_BODY], Stable.GetEquippedArmours(Lily));
            Assert.Equal((2, eBrushId.PINK, false),
                (Stable.FoodItemQuantityOwned("APPLE"), Stable.GetSelectedBrush(Lily), StoreExtensions.IsItemLocked("MINT")));
            Assert.Equal((1, true, false), (Progress.RunNumber, Progress.HasCompletedNewFtux, TimeHelper.IsTodayNewDay()));
            Assert.Equal(0.45f, Stable.GetAppetite(Lily), 4);
            Assert.Equal(0.25f, Stable.GetCleanliness(Lily), 4);
            var horse = new CharacterData(Lily);
            Assert.Equal([eArmourId.eEnhancement.PETAL, eArmourId.eEnhancement.HEART], horse.Enhancements);
            Assert.Equal((eBrushId.PINK, 0.45f), (horse.BrushId, MathF.Round(horse.Happiness, 4)));
        }
    }

    [Fact]
    public void Invalid_entries_are_logged_and_skipped()
    {
        var lines = new List<string>();
        using var game = Start(() =>
        {
            Log.Written += (level, text) => lines.Add(text);
            var store = SaveManager.Instance;
            store.Save("ArmorData", "{\"Purchased\":[\"LILY_PETAL_HEAD\"], \"LILY_Selected\":[\"LILY_RAINBOW_HEAD\", \"LILY_PETAL_HEAD\"]}");
            store.Save("BrushData", "{\"Purchased\":[], \"LILY_Selected\":[\"COMB\"], \"NOBODY_Selected\":[\"PINK\"]}");
            store.Save("FoodData", "{\"APPLE\":\"many\", \"BANANA\":3, \"PIE\":4}");
            store.Save("NEXT_DAILY_REWARD_TIME", "tomorrow");
            store.Save("DEVICE_TIME_TO_GMT_DIFFERENCE", "late");
            store.Save("PreviousDaysPlayed", ";never;05/31/2026 00:00:00");
            store.Save("RUN_NUMBER", 8);
            store.Save("NUMBER_OF_RUNS_COMPLETED", -5);
        });
        Assert.Equal([eArmourId.LILY_PETAL_HEAD], Stable.GetEquippedArmours(Lily));
        Assert.Equal((eBrushId.DEFAULT, 0, 3), (Stable.GetSelectedBrush(Lily), Stable.FoodItemQuantityOwned("APPLE"), Stable.FoodItemQuantityOwned("BANANA")));
        Assert.Equal((8, Time.Local.Date, TimeSpan.Zero), (Progress.RunNumber, Progress.NextDailyRewardTime.Date, Progress.DeviceTimeToGMTDifference));
        Assert.Equal(0, Progress.NumRunsCompleted);
        foreach (var planned in (DateTime[])[DateTime.MinValue, DateTime.MaxValue])
            Assert.True(DailyRewardSchedule.GetUnlockTime(planned, Time.Local) <= Time.Local);
        foreach (string word in (string[])["LILY_RAINBOW_HEAD", "COMB", "APPLE", "tomorrow", "late"]) Assert.Contains(lines, it => it.Contains(word));
        TimeHelper.SetTodayAsPlayed();
        Assert.Equal("05/31/2026 00:00:00;06/01/2026 00:00:00", SaveManager.Instance.Load("PreviousDaysPlayed", ""));
    }

    /// Two computers that share saved games may have different versions.
    [Fact]
    public void Data_of_a_later_version_is_preserved()
    {
        (string key, string value)[] later =
        [
            ("ArmorData", """{"Purchased":["SKY_PETAL_HEAD"], "SKY_Selected":["SKY_PETAL_HEAD"]}"""), ("FoodData", """{"MANGO":3}"""), ("HighScores", """{"SKY":70}"""),
            ("GameStatistics", """{"Stat_Runs":{"SKY":{"Stat_CompletedTotal":6}}}"""),
        ];
        using (Start(() => Array.ForEach(later, it => SaveManager.Instance.Save(it.key, it.value))))
        {
            Vorel.Achievements.CustomAchievementManager.Instance.LoadHighScores();
            Stable.BuyItem("LILY_PETAL_HEAD", eActivity.ARMOR, 1);
            Stable.BuyItem("APPLE", eActivity.FOOD, 2);
            Vorel.Achievements.CustomAchievementManager.Instance.SaveHighScores();
            TrophySystem.GameStatistics.Instance.Save();
        }
        using (Start(TrophySystem.GameStatistics.PrewarmInstance))
            foreach (var (key, value) in later)
                foreach (string word in value.Split('"', '{', '}', ':', '[', ']', ',', ' ')) Assert.Contains(word, SaveManager.Instance.Load(key, ""));
    }

    sealed class Prices : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset("Configs/Configurations_GooglePlay", () => new TextAsset("""
            { "BRUSH_Prices_Low": 50, "BRUSH_Prices_Low_Brushes": ["RED", "BLUE"], "BRUSH_Prices_High_Brushes": ["RED", "STAR"],
              "FOOD_ItemPrices": ["APPLE:5", "APPLE:9", "PIE", "CARROT:x", null, "BANANA: 12 "],
              "LILY_ARMOR": ["LILY:PETAL:1:2:3", "PETAL:100:120:140"], "EmberPurchase_MINT": true, "EmberPurchase_ROSE": true, "EmberPurchaseAmount_ROSE": 0 }
            """));
    }

    [Fact]
    public void A_duplicate_in_a_price_list_is_ignored()
    {
        using var game = Headless.Start(o => o.Stage = [new Prices()]);
        ConfigurationManager.Instance.Initialize();
        Stable.Initialize();
        Assert.Equal((50, 1, 5, 12, 0, 120), (Stable.GetPrice("RED"), Stable.GetPrice("star"), Stable.GetPrice("APPLE"),
            Stable.GetPrice("BANANA"), Stable.GetPrice("CARROT"), Stable.GetPrice("LILY_PETAL_BODY")));
        Assert.Equal((true, false, false), (Stable.IsPurchased(eBrushId.GOLD), Stable.IsPurchased(eBrushId.RED), Stable.CanAffordCheapestBrush(0)));
        Assert.Equal([eCharacterId.MINT], StoreExtensions.GetLockedCharacters());
        Assert.Equal(3000, StoreExtensions.GetEmberCost("MINT"));
        StoreExtensions.PurchaseCharacterWithEmbers("MINT");
        Assert.True(StoreExtensions.IsItemLocked("MINT"));
        StoreExtensions.UpdateLockedItemCache();
        Assert.False(StoreExtensions.IsItemLocked("MINT"));
    }

    [Fact]
    public void Selections_follow_the_rules_of_each_activity()
    {
        using var game = Start();
        var updates = new List<(eActivity, string)>();
        Stable.OnDataUpdated += (activity, horse) => updates.Add((activity, horse));
        foreach (string piece in (string[])["LILY_PETAL_HEAD", "LILY_PETAL_BODY", "LILY_HEART_HEAD", "LILY_HEART_HEAD"])
            Stable.SelectItem(piece, eActivity.ARMOR, Lily);
        Assert.Equal([eArmourId.LILY_PETAL_BODY, eArmourId.LILY_HEART_HEAD], Stable.GetEquippedArmours(Lily));
        Stable.SelectItem("PINK", eActivity.BRUSH, Lily);
        Stable.SelectItem("STAR", eActivity.BRUSH, Lily);
        Assert.Equal((eBrushId.STAR, false), (Stable.GetSelectedBrush(Lily), Stable.IsSelected(eBrushId.PINK, Lily)));
        Stable.SelectItem("", eActivity.BRUSH, Lily);
        Assert.Equal(eBrushId.DEFAULT, Stable.GetSelectedBrush(Lily));
        Stable.SelectItem("APPLE", eActivity.FOOD, Lily);
        Assert.Equal((8, (eActivity.FOOD, "LILY")), (updates.Count, updates[^1]));

        Stable.BuyItem("APPLE", eActivity.FOOD, 4);
        Stable.UseFoodItem("APPLE", 4);
        Stable.UseFoodItem("APPLE", 1);
        Assert.Equal("APPLE is not in the food owned list", Assert.Single(game.Errors));
    }

    [Fact]
    public void The_care_values_of_a_horse_are_clamped()
    {
        using var game = Start();
        Assert.Equal(0.6f, Stable.GetAppetite(Lily));
        Stable.IncreaseAppetite(Lily, 0.3f);
        Assert.Equal(0.6f, Stable.GetAppetite(Lily));            // shown only after the first game loop
        Progress.CompleteFirstGameLoop();
        Assert.Equal(0.9f, Stable.GetAppetite(Lily), 4);
        Stable.DecreaseAppetite(Lily, 5);
        Assert.Equal(0.15f, Stable.GetAppetite(Lily));
        Stable.IncreaseCleanliness(Lily, eBodyPartId.HEAD, 0.51f);
        Stable.DecreaseCleanliness(Lily, eBodyPartId.BODY, 2);
        Assert.Equal((1f, 0f, 0.4f),
            (Stable.GetCleanliness(Lily, eBodyPartId.HEAD), Stable.GetCleanliness(Lily, eBodyPartId.BODY), Stable.GetCleanliness(Lily, eBodyPartId.LEGS)));
    }

    [Fact]
    public void The_number_of_embers_is_clamped()
    {
        using var game = Start();
        var purse = EmberManager.Instance;
        int changes = 0;
        purse.EmbersChanged += _ => changes++;
        purse.GiveEmbers("DailyBonus", 100);
        purse.SpendEmbers("APPLE", 12, 3);
        Assert.Equal(64, purse.CurrentEmbers);
        purse.SpendEmbers("HOUSE", 1e6f, 1);
        Assert.Equal(0, purse.CurrentEmbers);
        purse.GiveEmbers("Trophy", 2e9f);
        Assert.Equal((1_000_000_000, 4), (purse.CurrentEmbers, changes));
        Assert.Equal("1000012", TelemetryServiceManager.UserProperties["TOTAL_NB_EMBERS_SPENT"]);
    }

    [Fact]
    public void The_daily_reward_starts_with_the_first_internet_time_and_reads_the_same_in_every_language()
    {
        DateTime next;
        using (var game = Start())
        {
            Progress.DeviceTimeToGMTDifference = TimeSpan.FromHours(2);
            next = Progress.NextDailyRewardTime;
            Assert.Equal(Time.Local.AddHours(14), next, TimeSpan.FromSeconds(1));
            Progress.DeviceTimeToGMTDifference = TimeSpan.FromHours(9);
            Assert.Equal(next, Progress.NextDailyRewardTime);
        }
        using (Start(() => System.Globalization.CultureInfo.CurrentCulture = new("de-DE")))
            Assert.Equal((next, TimeSpan.FromHours(9), true),
                (Progress.NextDailyRewardTime, Progress.DeviceTimeToGMTDifference, Progress.HasReceivedInternetTime));
    }

    [Fact]
    public void A_reset_clears_the_progress_and_keeps_purchases()
    {
        using (var game = Start())
        {
            Progress.RunNumber = 5;
            Progress.UserType = "1.0.0";
            Progress.HasViewedStable = true;
            (StableSaveManager.Instance.BrushFtuxComplete, StableSaveManager.Instance.PlayButtonFtuxComplete) = (true, true);
            Stable.BuyItem("LILY_PETAL_HEAD", eActivity.ARMOR, 1);
            Stable.SelectItem("LILY_PETAL_HEAD", eActivity.ARMOR, Lily);
            Progress.ResetGame();
            StableSaveManager.Instance.ResetStable();
            Assert.Equal((0, "1.0.0", false), (Progress.RunNumber, Progress.UserType, SaveManager.Instance.ContainsKey("HAS_VIEWED_STABLE")));
            Quit(game);
        }
        using (Start())
        {
            Assert.Equal((0, false, true),
                (Progress.RunNumber, StableSaveManager.Instance.BrushFtuxComplete, StableSaveManager.Instance.PlayButtonFtuxComplete));
            Assert.Equal((true, 0), (Stable.IsPurchased(eArmourId.LILY_PETAL_HEAD), Stable.GetEquippedArmours(Lily).Count));
        }
    }

    [Fact]
    public void A_full_reset_keeps_purchases()
    {
        using var game = Start();
        Progress.RunNumber = 5;
        Stable.BuyItem("APPLE", eActivity.FOOD, 1);
        GenericFunctions.ResetGame();
        Assert.Equal((0, 1), (Progress.RunNumber, Stable.FoodItemQuantityOwned("APPLE")));
        _ = game.Errors;                                             // no flow is running here to show its message
    }

    [Fact]
    public void Ids_contain_their_horse_and_slot()
    {
        Assert.Equal((Lily, eCharacterId.ORCHID, 10), (eCharacterId.ALL[0], eCharacterId.ALL[^1], eCharacterId.ALL.Count));
        Assert.Equal(eDecorationId.STAR_FLOWER_07, eDecorationId.GetCharacterDecorations("STAR_FLOWER")[6]);
        Assert.Equal((eArmourId.eEnhancement.EMBER, eBodyPartId.LEGS),
            (eArmourId.GetArmourEnhancement("STAR_FLOWER_EMBER_LEGS"), eArmourId.GetBodyPart("STAR_FLOWER_EMBER_LEGS")));
        Assert.Equal([eArmourId.MINT_HEART_HEAD, eArmourId.MINT_HEART_BODY, eArmourId.MINT_HEART_LEGS],
            eArmourId.GetCharacterArmours("MINT", eArmourId.eEnhancement.HEART));
        Assert.Equal((12, eArmourId.MINT_EMBER_LEGS), (eArmourId.GetCharacterArmours("MINT").Count, eArmourId.GetCharacterArmours("MINT")[^1]));
        Assert.Equal((80, 120), (eDecorationId.LILY_01.Values.Count, eArmourId.LILY_EMBER_BODY.Values.Count));
        Assert.Throws<InvalidCastException>(() => (eCharacterId)"lily");
    }
}
