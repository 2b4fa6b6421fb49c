using Engine;
using TrophySystem;
using Vorel.Configurations;
using Vorel.Json;
using Vorel.Patterns.GameEvents;

namespace Velmora.Tests.Game;

public sealed class TrophyTests : IDisposable
{
    readonly Headless game = Headless.Start();

    public TrophyTests()
    {
        DataServerClient.IsOffline = true;
        ConfigurationManager.Instance.Initialize();
        TrophyManager.PrewarmInstance();
        GameStatistics.PrewarmInstance();
    }

    public void Dispose() => game.Dispose();

    static void Collect(eCollectibleId id, int amount) =>
        GameEvents.Fire(CustomGameEvent.OnItemCollected, null, id, eCharacterId.LILY, amount);

    static Trophy CreateTrophy(string requirement) =>
        new(0, $$"""{ "TrophyId": "T", "Requirements": [{ "RequirementType": "TrophySystem.{{requirement}} }] }""".HashtableFromJson());

    [Theory]
    [InlineData("""CollectibleRequirement", "TargetCounter": 10""", 7, 1f)]
    [InlineData("""CollectibleRequirement", "TargetCounter": "10", "IsSingleRun": "true" """, 0, 0.5f)]
    [InlineData("""CollectibleRequirement", "TargetCounter": 24, "CollectibleIds": ["HEART"]""", 7, 0.5f)]
    [InlineData("""CollectibleRequirement", "TargetCounter": 10, "CharacterIds": ["MINT"]""", 0, 0f)]
    [InlineData("""RunHighScoreRequirement", "TargetCounter": 300""", 0, 0f)]
    [InlineData("""RunHighScoreRequirement", "TargetCounter": 80""", 80, 1f)]
    [InlineData("""RunCompletionRequirement", "TargetCounter": 2, "OnlySuccesses": true, "IsSingleRun": true""", 1, 0.5f)]
    [InlineData("""BiomeStatisticRequirement", "TargetCounter": 4, "IsIgnoringHits": false""", 0, 0.25f)]
    [InlineData("""ObstacleJumpedRequirement", "TargetCounter": 2, "ObstacleIds": ["LOG_DESERT"]""", 0, 0.5f)]
    [InlineData("""SegmentRequirement", "TargetCounter": 2, "SegmentIds": ["A"]""", 0, 0.5f)]
    [InlineData("""SpeedBurstRequirement", "TargetCounter": 2, "BrushIds": ["PINK"]""", 0, 0f)]
    public void Every_requirement_reports_its_progress(string requirement, int total, float ratio)
    {
        Collect(eCollectibleId.HEART, 7);
        GameEvents.Fire(CustomGameEvent.OnRunCompleted, null, eCharacterId.LILY, false, true, 80);
        GameEvents.Fire(CustomGameEvent.OnRunCompleted, null, eCharacterId.MINT, false, false, 30);
        GameStatistics.Instance.Save();
        Trophy trophy = CreateTrophy(requirement);
        Collect(eCollectibleId.HEART, 5);
        GameEvents.Fire(CustomGameEvent.OnBiomeCompleted, null, eBiomeId.DESERT, eCharacterId.LILY);
        GameEvents.Fire(CustomGameEvent.OnObstacleJumped, null, "LOG", eBiomeId.DESERT, eCharacterId.LILY);
        GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, null, "A");
        GameEvents.Fire(CustomGameEvent.OnSpeedBurstTriggered, null, eBrushId.STAR);

        Assert.Equal((total, ratio, ratio == 1), (trophy.CurrentTotal, trophy.CompletionRatio, trophy.IsRequirementMet()));
        Trophy copy = new(1, trophy.Serialize().ToJson().HashtableFromJson());
        Assert.Equal(ratio, copy.CompletionRatio);
    }

    [Fact]
    public void Flags_are_kept_under_the_trophys_id()
    {
        Trophy trophy = new("FRIENDS") { IsEarned = true, IsRevealed = true };
        Trophy again = new("FRIENDS");
        Assert.Equal((true, true, false), (again.IsEarned, again.IsRevealed, again.IsCollected));
        trophy.Reset();
        Assert.False(new Trophy("FRIENDS").IsEarned);
    }

    /// An updated list of trophies may arrive while a page with the old ones is open.
    [Fact]
    public void A_trophy_collected_on_an_outdated_page_counts()
    {
        Trophy shown = new("FRIENDS") { IsEarned = true }, newer = new("FRIENDS");
        shown.IsCollected = true;
        Assert.True(newer.IsCollected);
    }

    /// The account's counts arrive after the trophies have been loaded.
    [Fact]
    public void Progress_restored_from_an_account_shows_at_once()
    {
        Trophy trophy = TrophyManager.Instance.GetEarnedTrophies(false).Single(it => it.Id == "EMBERS_500");
        Collect(eCollectibleId.EMBERS_TOTAL, 300);
        GameStatistics.Instance.Save();
        TrophyManager.Instance.LoadProgress();
        Assert.Equal(300, trophy.CurrentTotal);
    }

    /// Saved games use these names to record what was collected.
    [Fact]
    public void A_collected_trophy_stays_collected_in_later_versions() => Assert.Empty((
        "FIRST_RIDE FIRST_HOPS EMBERS_500 PETALS_1000 HEARTS_5 MAGIC_5 BURST_1 VISIT_EVERBLOOM_WOODS VISIT_FLOWER_FIELDS VISIT_TUNDRA_FOREST VISIT_DESERT VISIT_JUNGLE "
        + "SLIDE_5 FRIENDS_3 RIDES_10 HOPS_150 EMBERS_3000 PETALS_6000 MAGIC_40 BURST_15 CAREFUL_3 SIDE_5 SUPER_25 ONE_RIDE_EMBERS FRIENDS_6 RIDES_50 EMBERS_15000 "
        + "PETALS_20000 CAREFUL_30 LEAP_15 LONG_RIDE FRIENDS_10 RIDES_120 BESTS_10").Split(' ').Except(TrophyManager.LoadImmediate().Select(it => it.Id)));

    [Fact]
    public void The_shipped_trophies_can_be_earned()
    {
        Assert.Empty(game.Errors);
        List<Trophy>? unearned = null, toCollect = null, collected = null;
        TrophyManager.Instance.PopulateTrophyLists(ref unearned, ref toCollect, ref collected);
        Assert.Equal(unearned!.Count, unearned.Select(t => t.Id).Distinct().Count());
        Assert.All(unearned, trophy => Assert.True(trophy.Requirements.Count > 0 && trophy.GetEmberValue() > 0 && trophy.CompletionRatio == 0, trophy.Id));
        HashSet<string> countable = [.. SegmentManager.LoadIdsImmediate(""),
            .. ObstacleManager.LoadIdsImmediate("").SelectMany(_ => eBiomeId.ALL, (obstacle, biome) => $"{obstacle}_{biome}")];
        foreach (var requirement in unearned.SelectMany(trophy => trophy.Requirements).Select(it => it.Serialize()))
            foreach (string key in (string[])["ObstacleIds", "SegmentIds"])
                Assert.All(DataParser.ReadStrings(requirement[key]), id => Assert.Contains(id, countable));

        Collect(eCollectibleId.PETALS_TOTAL, 1_000_000);
        List<Trophy> completed = [];
        TrophyManager.Instance.GetCompletedUnearnedTrophies(completed);
        Assert.NotEmpty(completed);
        foreach (Trophy trophy in completed) trophy.IsEarned = true;
        TrophyManager.Instance.OnRunCompleted();
        Assert.Equal(completed, TrophyManager.Instance.GetEarnedUncollectedTrophies());
    }

    [Theory]
    [InlineData("EN")]
    [InlineData("FR")]
    [InlineData("ES")]
    [InlineData("DE")]
    public void Every_trophy_has_its_texts(string language)
    {
        string xml = Resources.Load<TextAsset>($"XML/LocalizedStrings/{language}/strings")!.Text;
        Assert.All(TrophyManager.LoadImmediate(), trophy =>
        {
            Assert.Equal(($"TROPHY_{trophy.Id}_TITLE", $"TROPHY_{trophy.Id}_INFO"), (trophy.LocalizationKey_Title, trophy.LocalizationKey_Info));
            Assert.Contains($"<Key>{trophy.LocalizationKey_Title}</Key>", xml);
            Assert.Contains($"<Key>{trophy.LocalizationKey_Info}</Key>", xml);
        });
    }

    [Fact]
    public void A_newer_list_may_contain_unknown_entries()
    {
        DataServerClient.IsOffline = false;
        JsonFile file = DataAsset.Make<JsonFile>();
        file.ParseFromString("""
            { "ORDERED_LIST": [ null, 3, { "TrophyId": "A", "Tier": "2", "Requirements": [{ "RequirementType": "System.IO.File" }] },
              { "TrophyId": "B", "Requirements": [{ "RequirementType": "TrophySystem.CollectibleRequirement", "TargetCounter": 1, "CharacterIds": ["PEGASUS"] }] },
              { "TrophyId": "C", "Tier": "GOLD", "Requirements": [{ "RequirementType": "TrophySystem.SegmentRequirement" }] },
              { "TrophyId": "D", "Requirements": [{ "RequirementType": "TrophySystem.RunCompletionRequirement", "TargetCounter": -5 }] } ] }
            """);
        Assert.Equal([(0, "A", TrophySystem.Trophy.eTier.BRONZE), (1, "C", TrophySystem.Trophy.eTier.GOLD), (2, "D", TrophySystem.Trophy.eTier.BRONZE)],
            TrophyManager.Load(file).Select(t => (t.Index, t.Id, t.Tier)));
        Assert.Equal(
        [
            "Unknown tier 2 of trophy A. Using bronze", "No trophy requirement of type System.IO.File exists in this project!",
            "No requirements defined for Trophy! (A)",
            "Trophy B has an unknown requirement and is ignored: there is no eCharacterId \"PEGASUS\"", "A trophy's requirement target cannot be 0.",
            "A trophy's requirement target cannot be -5.",
        ], game.Errors);
    }
}
