using Engine;
using System.Text.Json.Nodes;
using TrophySystem;
using Velmora.Tests.Framework;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Core;
using Vorel.Localization.Locales;
using Vorel.Localization.Services;
using Vorel.Saving;
using Vorel.Saving.Cloud;
using static Velmora.ActivityScrollableObject.eActivity;

namespace Velmora.Tests.Game.Progress;

/// The whole game on machines that are wiped or replaced, and an account server that remembers the player.
public sealed class TwoMachinesTests : StageModule, IDisposable
{
    const string Ada = "\"VOREL_UNIQUE_USER_ID\": \"Ada\"";

    readonly FakeAccountServer accounts = new();
    readonly string root = Directory.CreateTempSubdirectory("machines").FullName;
    int machineCount;

    public override void Register(AssetRegistry registry) =>
        registry.AddAsset("Configs/CloudSaving",
            () => new TextAsset($$"""{"Enabled":true,"DistributeNewIDs":true,"BatchTime":1,"Url":"{{accounts.Address}}live/login"}"""));

    public void Dispose()
    {
        accounts.Dispose();
        Directory.Delete(root, true);
    }

    /// A machine on which the player has signed in.
    string Machine(string preferences = Ada)
    {
        string folder = Path.Combine(root, $"{machineCount++}");
        Directory.CreateDirectory(folder);
        File.WriteAllText(Path.Combine(folder, "preferences.json"), "{" + preferences + "}");
        return folder;
    }

    Headless Start(string folder, bool isOnline = true)
    {
        var game = WholeGame.Start(options => options.SaveFolder = folder, this);
        Web.IsReachable = isOnline;
        game.Until(() => !EmberManager.IsInstanceNull && !StableDataManager.IsInstanceNull && !TrophyManager.IsInstanceNull, 60);
        if (isOnline) game.Until(() => CloudSaving.IsReadComplete, 60);
        return game;
    }

    void Quit(Headless game, bool isSent = true)
    {
        game.Seconds(1);
        if (isSent) game.Until(IsAllSent, 60);
        Host.Quit();
        game.Frame();
    }

    // Keys that match a wildcard are listed per table.
    static bool IsAllSent() => Resources.Load<CloudKeys>("CloudSaving/CloudSaveKeys")!.Keys.SelectMany(it => it.SaveKeys).Select(it => it.KeyName)
        .Concat(SaveManager.Instance.Load("com.vorel.saving.cloud.WildcardKeys", "").Split('*', '~')).All(it => SaveManager.Instance.Load(it + "IsSent", true));

    /// What a player has won and bought with one horse.
    sealed record Winnings(int Embers, string Horse, int Flowers, string Trophy, string Armour);

    static readonly Winnings Mint = new(400, "MINT", 3, "FIRST_RIDE", "LILY_PETAL_HEAD"), Rose = new(250, "ROSE", 2, "FIRST_HOPS", "LILY_HEART_BODY");

    static void Play(Winnings winnings)
    {
        var (embers, horse, flowers, trophy, armour) = winnings;
        EmberManager.Instance.GiveEmbers("test", embers);
        StoreExtensions.PurchaseCharacterWithEmbers(horse);
        foreach (var flower in CustomAchievementManager.Instance.GetAllAchievementsForCharacter(horse).Take(flowers)) flower.IsCompleted = true;
        var cup = TrophyManager.Instance.GetEarnedTrophies(false).Single(it => it.Id == trophy);
        (cup.IsEarned, cup.IsCollected) = (true, true);
        StableDataManager.Instance.BuyItem(armour, ActivityScrollableObject.eActivity.ARMOR, 1);
        CustomSaveManager.Instance.RunNumber += flowers;
    }

    static void Expect(int embers, Winnings winnings)
    {
        var (_, horse, flowers, trophy, armour) = winnings;
        Assert.Equal(embers, EmberManager.Instance.CurrentEmbers);
        Assert.False(StoreExtensions.IsItemLocked(horse), horse);
        Assert.Equal(flowers, CustomAchievementManager.Instance.GetNbRewardsEarned(horse));
        Assert.False(CustomAchievementManager.Instance.FindNextIncompleteAchievement(horse)!.IsLocked);
        Assert.Contains(TrophyManager.Instance.GetCollectedTrophies(), it => it.Id == trophy);
        Assert.True(StableDataManager.Instance.IsPurchased(armour, ActivityScrollableObject.eActivity.ARMOR));
    }

    void PlayElsewhere()
    {
        using var game = Start(Machine());
        Play(Mint);
        Quit(game);
    }

    static ILocalizationService Texts => CoreServices.Get<ILocalizationService>()!;

    [Fact]
    public void A_new_machine_restores_everything()
    {
        using (var game = Start(Machine()))
        {
            Play(Mint);
            (Texts.PreferredLocale, Texts.Locale) = (Locale.Parse("fr"), Locale.Parse("fr"));
            Quit(game);
        }
        string second = Machine();
        for (int start = 0; start < 2; start++)
        {
            using var game = Start(second);
            Expect(400, Mint);
            Assert.Equal((3, "fr"), (CustomSaveManager.Instance.RunNumber, Texts.Locale!.ID));
            Quit(game);
        }
    }

    [Fact]
    public void Two_machines_that_both_played_lose_nothing()
    {
        PlayElsewhere();
        string second = Machine();
        using (var game = Start(second, isOnline: false))
        {
            Play(Rose);
            Quit(game, isSent: false);
        }
        foreach (string machine in (string[])[second, Machine()])
        {
            using var game = Start(machine);
            Expect(650, Mint);
            Expect(650, Rose);
            Quit(game);
        }
    }

    /// Each machine has read its copy long before the other one buys something.
    [Fact]
    public void A_new_machine_gets_the_purchases_of_two_others()
    {
        (ActivityScrollableObject.eActivity Activity, string ItemId)[] items =
            [(ARMOR, "LILY_EMBER_HEAD"), (ARMOR, "LILY_HEART_BODY"), (BRUSH, "RED"), (BRUSH, "BLUE")];
        string[] machines = [Machine(), Machine()];
        foreach (string machine in machines)
            using (var game = Start(machine)) Quit(game);
        for (int i = 0; i < items.Length; i++)
            using (var game = Start(machines[i % 2]))
            {
                StableDataManager.Instance.BuyItem(items[i].ItemId, items[i].Activity, 1);
                Quit(game);
            }
        using (var game = Start(Machine()))
        {
            Assert.All(items, it => Assert.True(StableDataManager.Instance.IsPurchased(it.ItemId, it.Activity), it.ItemId));
            Quit(game);
        }
    }

    /// Data sent by this machine before its first read would replace what was earned on the other one.
    [Theory]
    [InlineData(404)]
    [InlineData(503)]
    public void A_failed_first_download_loses_nothing(int code)
    {
        PlayElsewhere();
        string second = Machine();
        using (var game = Start(second, isOnline: false))
        {
            Play(Rose);
            accounts.TakeRequests();
            accounts.StatusCode = code;
            Web.IsReachable = true;
            game.Until(() => accounts.Requests.Exists(it => it.StartsWith("read", StringComparison.Ordinal)), 60);
            game.Seconds(0.5f);
            accounts.StatusCode = 200;
            EmberManager.Instance.GiveEmbers("test", 10);
            game.Seconds(3);
            Quit(game, isSent: false);
        }
        using (var game = Start(second))
        {
            Expect(660, Mint);
            Expect(660, Rose);
        }
    }

    [Fact]
    public void Values_of_an_account_are_limited_to_what_can_be_earned()
    {
        Assert.Equal("1000250", Merge("EmbersSaveKey.Embers", "FLOAT", "3E+30", "250"));
        Assert.Equal("12", Merge("RUN_NUMBER", "INT", "-5", "12"));
        Assert.Equal("""{"ROSE":70, "MINT":9999}""", Merge("HighScores", "STRING", """{"MINT":2147483647,"ROSE":-9}""", """{"ROSE":70}"""));
        Assert.Equal("""{"Stat_Runs":{"MINT":{"Stat_HighScore":9999, "Stat_CompletedTotal":0}}}""",
            Merge("GameStatistics", "STRING", """{"Stat_Runs":{"MINT":{"Stat_HighScore":99999,"Stat_CompletedTotal":-2147483648}}}""", ""));

        static string Merge(string key, string type, string remote, string local) =>
            CloudProgress.Merge(new() { KeyName = key, Type = type, Value = remote }, local);
    }

    /// Earlier builds marked it as done within the first seconds, long before there was a cloud.
    [Fact]
    public void An_installation_that_skipped_its_first_download_catches_up()
    {
        PlayElsewhere();
        using (var game =
            Start(Machine(Ada
                + ", \"CloudSaveId\": \"player0\", \"CloudSaveReadHasOccurred\": 1, \"CloudSavingForceSyncRequested\": 1, \"RUN_NUMBERIsSent\": 0")))
        {
            game.Until(() => EmberManager.Instance.CurrentEmbers > 0, 60);
            Expect(400, Mint);
        }
    }

    static string ToBase64(string text) => $"\"{Convert.ToBase64String(System.Text.Encoding.UTF8.GetBytes(text))}\"";

    public static TheoryData<string> CorruptValues =>
        ["null", "-1000", "1e300", "{\"a\":1}", ToBase64("{-"), ToBase64(string.Concat(Enumerable.Repeat("{\"a\":", 100_000)))];

    /// A machine with progress of its own, and one without.
    [Theory]
    [MemberData(nameof(CorruptValues))]
    public void A_corrupt_account_loses_nothing(string value)
    {
        string own = Machine();
        using (var game = Start(own, isOnline: false))
        {
            Play(Rose);
            CustomAchievementManager.Instance.SaveHighScores();
            GameStatistics.Instance.Save();
            Quit(game, isSent: false);
        }
        string[] keys = [.. Resources.Load<CloudKeys>("CloudSaving/CloudSaveKeys")!.Keys[0].SaveKeys.Select(it => it.KeyName.Replace("*", "ROSE"))];
        foreach (string machine in (string[])[own, Machine()])
        {
            accounts.Records.Clear();
            foreach (string key in keys) accounts.Records[key] = new() { ["KeyName"] = key, ["Type"] = "UNKNOWN", ["Value"] = JsonNode.Parse(value) };
            for (int start = 0; start < 2; start++)
            {
                using var game = Start(machine);
                if (machine == own) Expect(Math.Max(250, EmberManager.Instance.CurrentEmbers), Rose);
                Quit(game);
                Assert.All(game.Errors, error => Assert.Equal("Object sent was not a hashtable", error));
            }
        }
    }

    [Fact]
    public void Every_declared_key_is_one_that_the_game_saves()
    {
        using var game = Start(Machine(), isOnline: false);
        Play(Mint);
        var (progress, stable) = (CustomSaveManager.Instance, StableDataManager.Instance);
        progress.NumRunsCompleted = 1;
        progress.HasCompletedNewFtux = true;
        progress.HasViewedStable = true;
        progress.HasVisitedAchievements = true;
        stable.BuyItem("APPLE", ActivityScrollableObject.eActivity.FOOD, 1);
        stable.Save();
        GameStatistics.Instance.Save();
        CustomAchievementManager.Instance.SaveHighScores();
        Texts.PreferredLocale = Locale.Parse("de");
        foreach (var it in Resources.Load<CloudKeys>("CloudSaving/CloudSaveKeys")!.Keys.SelectMany(table => table.SaveKeys).Where(it => !it.IsWildcard))
            Assert.True(it.IsEncrypted ? SaveManager.Instance.ContainsEncryptedKey(it.KeyName) : Prefs.Has(it.KeyName), it.KeyName);
    }
}
