using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// The shipped numbers: nothing is free by mistake, and nobody gets stuck.
public sealed class ShippedNumbersTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly ConfigurationManager configuration = ConfigurationManager.Instance;

    public ShippedNumbersTests()
    {
        DataServerClient.IsOffline = true;
        configuration.Initialize();
        StableDataManager.Instance.Initialize();
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void Everything_on_offer_has_a_price()
    {
        string[] gifts = ["APPLE", "DEFAULT", "PINK"];
        IEnumerable<string> items = eCharacterId.ALL.SelectMany(horse => eArmourId.GetCharacterArmours(horse)
            .Select(it => it.Value).Concat(eDecorationId.GetCharacterDecorations(horse).Select(it => it.Value)))
            .Concat(eFoodId.ALL.Select(it => it.Value)).Concat(eBrushId.ALL.Select(it => it.Value));
        Assert.Equal(gifts, items.Where(item => StableDataManager.Instance.GetPrice(item) <= 0));
    }

    [Theory]
    [InlineData("PetalGoalProgression", 12)]
    [InlineData("TimeOfDayThresholds", 4)]
    [InlineData("TreetopProgressionThresholds", 4)]                          // each has a row in TreeStage
    [InlineData("SegmentDifficultyIncrease", 3)]
    public void Steps_rise(string key, int count)
    {
        float[] steps = [.. ConfigurationLists.ReadStrings(key).Select(step => DataParser.ToFloat(step))];
        Assert.Equal(count, steps.Length);
        Assert.All(steps.Zip(steps.Skip(1)), pair => Assert.True(pair.First < pair.Second));
    }

    [Theory]
    [InlineData("HillSlide_MaxSpeedMultiplier", 1)]                          // lower values would let a slide stop the horse
    [InlineData("MinimumAppetiteValue", 0.01f)]                              // even a hungry horse can ride to earn its food
    [InlineData("RunCompleteBonus", 1)]
    [InlineData("FtuxPetalGoal", 1)]
    [InlineData("MaxSpeed", 10)]
    public void Some_numbers_have_a_floor(string key, float min) => Assert.True(configuration.GetFloatValue(key, -1) >= min, key);

    /// One trophy requires five hearts, and rides bring none once all flowers are won. Players who never stumble must have come across them before.
    [Fact]
    public void Hearts_also_appear_for_players_who_have_lost_none()
    {
        var chances = new Node("Hearts").Add<HeartGenerator>().SpawningProbabilitiesPerLifeCount;
        Assert.True(chances[chances.Keys.Max()] > 0);
    }
}
