using Engine;
using TrophySystem;
using Vorel.Achievements;
using Vorel.Patterns.GameEvents;
using Vorel.Saving;

namespace Velmora.Tests.Game;

/// What is counted in rides, and what is left of it after a restart.
public sealed class StatisticsTests : IDisposable
{
    static readonly eCharacterId Lily = eCharacterId.LILY, Mint = eCharacterId.MINT;

    readonly Headless game = Headless.Start();
    public StatisticsTests() => GameStatistics.PrewarmInstance();
    public void Dispose() => game.Dispose();

    static GameStatistics Restart()
    {
        GameStatistics.Kill();
        return GameStatistics.Instance;
    }

    [Fact]
    public void A_finished_ride_is_kept_and_an_abandoned_one_is_not()
    {
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.EMBER_SMALL, Lily, 2);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.PETAL_SMALL, Lily, 2f);
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.HEART, Mint);
        GameEvents.Fire(CustomGameEvent.OnObstacleJumped, this, "LOG", eBiomeId.DESERT, Lily);
        GameEvents.Fire(CustomGameEvent.OnObstacleJumped, this, "LOG", eBiomeId.JUNGLE, Lily);
        GameEvents.Fire(CustomGameEvent.OnSpeedBurstTriggered, this, eBrushId.STAR);
        GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, this, "EASY_LOG");
        GameStatistics.Instance.Save();
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.EMBER_SMALL, Lily, 50);
        GameStatistics.Instance.ResetRunValues();

        GameStatistics kept = Restart();
        Assert.Equal((2, 1, 1), (kept.Collectibles_Total[eCollectibleId.EMBER_SMALL][Lily].Counter,
            kept.Collectibles_Total[eCollectibleId.PETAL_SMALL][Lily].Counter, kept.Collectibles_Total[eCollectibleId.HEART][Mint].Counter));
        Assert.Equal(["LOG_DESERT", "LOG_JUNGLE"], kept.ObstacleStats_Total.Keys);
        Assert.Equal((1, 1), (kept.SpeedBursts_Total[eBrushId.STAR], kept.SegmentsCompleted_Total["EASY_LOG"]));
        Assert.Empty(kept.Collectibles_Run);
    }

    [Fact]
    public void A_hit_counts_only_for_the_biome_in_which_it_happened()
    {
        GameEvents.Fire(CustomGameEvent.OnChasmHit, this, "CHASM", eBiomeId.DESERT, Lily);
        for (int i = 0; i < 2; i++) GameEvents.Fire(CustomGameEvent.OnBiomeCompleted, this, eBiomeId.DESERT, Lily);
        BiomeStatistic desert = GameStatistics.Instance.BiomeStats_Run[eBiomeId.DESERT][Lily];
        Assert.Equal((2, 1), (desert.CompletedTotal, desert.CompletedNoHit));
    }

    [Fact]
    public void Endless_rides_succeed_and_beat_scores()
    {
        foreach (int petals in (int[])[40, 40, 30])
        {
            GameEvents.Fire(CustomGameEvent.OnRunCompleted, this, Lily, false, true, petals);
            RecordRide(petals, isEndless: true);
        }
        RunStatistic runs = GameStatistics.Instance.RunStats_Total[Lily];
        Assert.Equal((3, 3, 40, 1), (runs.CompletedTotal, runs.CompletedSuccessful, runs.HighScore, runs.EndlessScoresBeaten));
    }

    static void RecordRide(int petals, bool isEndless) => CustomAchievementManager.Instance.CompleteAchievement(null, Lily, petals, 0, endOfRunBonus: false,
        trophies: null, isEndless, isFTUX: false, comingFromHomeButton: true);

    /// Petal armor raises a flower's goal. The resulting record must not be one that the horse cannot beat without armor.
    [Fact]
    public void A_ride_for_a_flower_leaves_a_record_that_can_be_beaten()
    {
        RecordRide(600, isEndless: false);
        GameEvents.Fire(CustomGameEvent.OnRunCompleted, this, Lily, false, true, 250);
        Assert.Equal(1, GameStatistics.Instance.RunStats_Total[Lily].EndlessScoresBeaten);
    }

    [Fact]
    public void Events_without_their_arguments_count_nothing_but_notify_listeners()
    {
        int heard = 0;
        GameStatistics.Instance.OnEventRegistered += () => heard++;
        GameEvents.Fire(CustomGameEvent.OnItemCollected, this, eCollectibleId.HEART);
        GameEvents.Fire(CustomGameEvent.OnObstacleHit, this);
        Assert.Equal((2, 0), (heard, GameStatistics.Instance.Collectibles_Run.Count));
    }

    [Fact]
    public void After_a_restart_nothing_counts_twice()
    {
        GameStatistics fresh = Restart();
        GameEvents.Fire(CustomGameEvent.OnSegmentCompleted, this, "A");
        Assert.Equal(1, fresh.SegmentsCompleted_Run["A"]);
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData("[1, 2", 0)]
    [InlineData("""{ "Stat_Collectibles": 5, "Stat_Runs": { "LILY": 3, "PEGASUS": {} }, "Stat_Segments": { "A": "(7)", "B": "x" } }""", 0)]
    [InlineData("""{ "Stat_Collectibles": { "STARS": {}, "HEART": { "LILY": { "Stat_Counter": 3 } } }, "Stat_Segments": { "A": "4" } }""", 4)]
    public void Unknown_and_broken_entries_do_not_stop_the_start(string saved, int count)
    {
        SaveManager.Instance.Save(GameStatistics.SAVE_KEY_GAME_STATISTICS, saved);
        Assert.Equal(count, Restart().SegmentsCompleted_Total.GetValueOrDefault("A"));
    }
}
