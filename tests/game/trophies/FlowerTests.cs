using Engine;
using Vorel.Achievements;
using Vorel.Configurations;
using Vorel.Saving;

namespace Velmora.Tests.Game;

/// The horses' flowers, their high scores, and the rides that earn them.
public sealed class FlowerTests : IDisposable
{
    static readonly eCharacterId Lily = eCharacterId.LILY;

    readonly Headless game = Headless.Start();
    CustomAchievementManager Flowers => CustomAchievementManager.Instance;

    public FlowerTests()
    {
        DataServerClient.IsOffline = true;
        ConfigurationManager.Instance.Initialize();
        Flowers.Initialize();
        CustomSaveManager.Instance.HasCompletedNewFtux = true;
    }

    public void Dispose() => game.Dispose();

    void Finish(int petals, int embers = 0, bool wins = true, bool isFirst = false, bool goesHome = false) => Flowers.CompleteAchievement(
        wins ? Flowers.FindNextIncompleteAchievement(Lily) : null, Lily, petals, embers, wins, [], false, isFirst, goesHome);

    [Fact]
    public void Every_horse_has_twelve_flowers_in_order()
    {
        Assert.Equal(120, Flowers.GetTotalNbRewards());
        HashSet<string> names = [];
        foreach (eCharacterId horse in eCharacterId.ALL)
        {
            string previousName = "";
            Assert.Equal(CustomAchievementManager.MaxAchievements, Flowers.GetTotalNbRewards(horse));
            foreach (Achievement flower in Flowers.GetAllAchievementsForCharacter(horse))
            {
                Assert.True(names.Add(flower.Name) && flower.UnlockedBy == previousName, flower.Name);
                previousName = flower.Name;
            }
        }
    }

    [Fact]
    public void Twelve_won_rides_bring_twelve_flowers_that_last()
    {
        for (int ride = 0; ride < 12; ride++)
        {
            Assert.False(Flowers.AreAllAchievementsEarned(Lily));
            Finish(petals: 10 + ride);
        }
        Assert.True(RideDefinition.CreateRide(Lily, new(), null, true, true, true, true) is
            { IsEndless: true, Achievement: null, PetalGoal: 21, StartHighScore: 21 });
        Assert.Equal((12, 0.1f, 21, 20),
            (Flowers.GetNbRewardsEarned(), Flowers.GetCompletionRatio(), Flowers.GetHighScore(Lily), Flowers.GetPreviousHighScore(Lily)));
        Assert.Equal(1, Flowers.GetProgressionState());

        Flowers.Clear();
        Flowers.Initialize();
        Assert.Equal((12, 21), (Flowers.GetNbRewardsEarned(Lily), Flowers.GetHighScore(Lily)));
        Flowers.Reset();
        Assert.Equal((0, 0, "LilyBloom01"), (Flowers.GetNbRewardsEarned(), Flowers.GetHighScore(Lily), Flowers.FindNextIncompleteAchievement(Lily)!.Name));
    }

    /// Petal armor raises the goal. Without it, the next flower must still be a new record.
    [Fact]
    public void A_flower_won_in_armor_leaves_the_record_that_it_asks_for_without()
    {
        int goal = RideDefinition.GetPetalGoal(0);
        Finish(petals: goal * 2);
        Assert.Equal(goal, Flowers.GetHighScore(Lily));
    }

    [Theory]
    [InlineData("", 0)]
    [InlineData("[", 0)]
    [InlineData("""{ "LILY": "many", "MINT": 3 }""", 0)]
    [InlineData("""{ "LILY": 12.5 }""", 12)]
    public void Broken_high_scores_are_read_as_far_as_possible(string saved, int score)
    {
        SaveManager.Instance.Save(CustomAchievementManager.HIGH_SCORE_KEY, saved);
        Flowers.LoadHighScores();
        Assert.Equal(score, Flowers.GetHighScore(Lily));
    }

    [Theory]
    [InlineData(30, false, true, 30)]                                          // a lost ride pays what was found
    [InlineData(30, true, true, 30)]                                           // with the usual bonus, see below
    [InlineData(100, true, false, 245)]                                        // the first ride is topped up
    public void A_ride_pays_its_embers_and_bonuses(int found, bool wins, bool isExperienced, int paid)
    {
        CustomSaveManager.Instance.HasCompletedNewFtux = isExperienced;
        if (wins && isExperienced) paid += ConfigurationManager.Instance.GetIntValue("RunCompleteBonus", 0);
        if (!isExperienced) paid = ConfigurationManager.Instance.GetIntValue("FTUXRunEmberTallyAmount", 245);
        int before = EmberManager.Instance.CurrentEmbers;
        Finish(petals: 5, embers: found, wins, isFirst: !isExperienced);
        Assert.Equal(paid, EmberManager.Instance.CurrentEmbers - before);
    }

    [Fact]
    public void Leaving_with_the_home_button_keeps_the_score_but_not_the_embers()
    {
        int before = EmberManager.Instance.CurrentEmbers;
        Finish(petals: 40, embers: 30, wins: false, goesHome: true);
        Assert.Equal((40, 0), (Flowers.GetHighScore(Lily), EmberManager.Instance.CurrentEmbers - before));
    }

    [Fact]
    public void A_new_ride_has_its_route_goal_and_retry_count()
    {
        RideDefinition ride = RideDefinition.CreateRide(Lily, new(), null, true, true, true, true);
        // without the one where every ride starts
        Assert.Equal(eBiomeId.ALL.Where(it => it != RideDefinition.STARTING_BIOME).ToHashSet(), ride.BiomeEncounterOrder.ToHashSet());
        Assert.True(ride is { IsFTUX: false, IsEndless: false, StartHighScore: 200 });
        Assert.Equal(RideDefinition.GetPetalGoal(0), ride.PetalGoal);
        Assert.Equal((1, 2, 0), (RideDefinition.CreateRide(ride, true).RetryCounter,
            RideDefinition.CreateRide(RideDefinition.CreateRide(ride, true), true).RetryCounter, RideDefinition.CreateRide(ride, false).RetryCounter));

        CustomSaveManager.Instance.HasCompletedNewFtux = false;
        Assert.Equal(ConfigurationManager.Instance.GetIntValue("FtuxPetalGoal", 200),
            RideDefinition.CreateRide(Lily, new(), null, true, true, true, true).PetalGoal);
    }

    /// Each piece is worth its price, but no ride ends at once.
    [Fact]
    public void Armour_shortens_a_ride_by_a_little_with_each_piece()
    {
        float last = RideDefinition.CreateRide(Lily, new()).PetalGoal, plain = last;
        for (int pieces = 1; pieces <= 3; pieces++)
        {
            CharacterData horse = new(Lily);
            horse.Enhancements.AddRange(Enumerable.Repeat(eArmourId.eEnhancement.PETAL, pieces));
            RideDefinition ride = RideDefinition.CreateRide(Lily, horse);
            float petals = ride.PetalGoal / MeterHelper.GetMultiplier(ride, eArmourId.eEnhancement.PETAL, PetalUIController.CONFIG_KEY_ENHANCEMENT_MULTIPLIERS);
            Assert.InRange(petals, plain * 0.6f, last * 0.92f);
            last = petals;
        }
    }

    [Fact]
    public void Without_its_tables_a_ride_still_has_a_route_and_a_goal()
    {
        ConfigurationManager.Instance.UpdateCustomFile("""{ "LoopingBiomeEncounterOrder": ["MOON", 3], "CharacterStartingBiome": ["LILY:", "LILY:MOON", 4], "PetalGoalProgression": "none" }""");
        RideDefinition ride = RideDefinition.CreateRide(Lily, new(), null, true, true, true, true);
        Assert.Equal(eBiomeId.ALL, ride.BiomeEncounterOrder);
        Assert.NotEmpty(game.Errors);
    }
}
