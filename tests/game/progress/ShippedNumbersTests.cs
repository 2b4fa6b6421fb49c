using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// The numbers that ship: nothing is free by mistake, and nobody gets stuck.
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
    [InlineData("TreetopProgressionThresholds", 4)]                          // each has its row in TreeStage
    [InlineData("SegmentDifficultyIncrease", 3)]
    public void Steps_rise(string key, int count)
    {
        float[] steps = [.. ConfigurationLists.Texts(key).Select(step => DataText.Float(step))];
        Assert.Equal(count, steps.Length);
        Assert.All(steps.Zip(steps.Skip(1)), pair => Assert.True(pair.First < pair.Second));
    }

    [Theory]
    [InlineData("HillSlide_MaxSpeedMultiplier", 1)]                          // below, a slide would stop the horse
    [InlineData("MinimumAppetiteValue", 0.01f)]                              // a hungry horse can always ride for its food
    [InlineData("RunCompleteBonus", 1)]
    [InlineData("FtuxPetalGoal", 1)]
    [InlineData("MaxSpeed", 10)]
    public void Some_numbers_have_a_floor(string key, float least) => Assert.True(configuration.GetFloatValue(key, -1) >= least, key);

    /// A trophy asks for five hearts, and once all flowers are won no ride brings any: who never stumbles must have met them before.
    [Fact]
    public void Hearts_come_also_to_who_has_lost_none()
    {
        var chances = new Node("Hearts").Add<HeartGenerator>().SpawningProbabilitiesPerLifeCount;
        Assert.True(chances[chances.Keys.Max()] > 0);
    }
}
