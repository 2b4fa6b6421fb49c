using Engine;
using Vorel.Json;

namespace Velmora.Tests.Game;

/// Biomes, their probabilities, and obstacles: what is read, and what is reported about the rest.
public sealed class BiomeTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    static BiomeData Biome(string json) => new(eBiomeId.DESERT, json.HashtableFromJson());

    [Fact]
    public void A_biome_without_values_uses_defaults_and_reports_it()
    {
        BiomeData biome = Biome("{}");
        Assert.Equal((15f, 2, 14, 28), (biome.TopographyValues.AltitudeScale, biome.DeviationValues.MaxHorizontalDeviation,
            biome.DeviationValues.MinForwardDeviation, biome.DeviationValues.MaxForwardDeviation));
        Assert.Equal("(Topography) Config key ElevationThreshold not found. Using default value.", biome.ValidationInfo.WarningMessages[0]);
        Assert.Equal(6, biome.ValidationInfo.Messages().Count());
        Assert.Empty(new BiomeData(eBiomeId.DESERT, null).ValidationInfo.Messages());
    }

    [Fact]
    public void Values_of_a_wrong_type_are_replaced()
    {
        BiomeData biome = Biome("""
            { "MaxHorizontalPathDeviation": "2", "MinForwardPathDeviation": 12.9,
              "WeatherFrequencies": { "FINE": { "DurationRange": [12] }, "MIST": { "DurationRange": 12 }, "RAIN": 3 },
              "TunnelMonumentFrequencies": { "Off": 5, "MaxRepetition": "2.5" } }
            """);
        Assert.Equal((2, 12), (biome.DeviationValues.MaxHorizontalDeviation, biome.DeviationValues.MinForwardDeviation));
        Assert.Equal([new(12, 12), new(0, 0)], biome.WeatherValues.Values.Select(w => w.DurationRange));
        Assert.Equal((0, 20f, 5), (biome.TunnelMonument.MaxRepetition,
            biome.TunnelMonument.Frequency_Off.DurationRange.Y, biome.TunnelMonument.Frequency_Off.Probability.NbCyclesUntilForced));
        Assert.Equal(
        [
            "(PathDeviation) Config key MaxHorizontalPathDeviation expects value of type int. Using default value.",
            "(WeatherFrequency) Config key DurationRange expects an array list of floats of 2 values. Using default value.",
            "(MonumentFrequency) Config key Off not found. Using default value.",
        ], biome.ValidationInfo.ErrorMessages);
        Assert.Contains("Weather entry in table expects a hash for RAIN in DESERT", biome.ValidationInfo.WarningMessages);
    }

    [Fact]
    public void Serialized_values_survive_a_round_trip()
    {
        BiomeData biome =
            Biome("""{ "TunnelMonumentFrequencies": { "EncounterFrequency": 3, "On": { "DurationRange": [4, 5], "StartingProbability": 0.25, "NbCyclesUntilForced": 7 } } }""");
        MonumentFrequency copy = new(biome.TunnelMonument.Serialize().ToJson().HashtableFromJson());
        Assert.Equal((3, 5f, 0.25f, 7),
            (copy.EncounterFreq, copy.Frequency_On.DurationRange.Y, copy.Frequency_On.Probability.StartingProbability,
                copy.Frequency_On.Probability.NbCyclesUntilForced));
    }

    [Theory]
    [InlineData("""{ "StartingProbability": "x", "NbCyclesUntilForced": "4.0" }""", 0f, 4)]
    [InlineData("""{ "StartingProbability": "(0.5)", "NbCyclesUntilForced": 2.5 }""", -0.5f, 2)]
    [InlineData("""{ "StartingProbability": 1e999, "NbCyclesUntilForced": "many" }""", 0f, 3)]
    public void Frequencies_are_read_leniently(string json, float probability, int cycles)
    {
        FrequencyCalculator calculator = new(json.HashtableFromJson());
        Assert.Equal((probability, cycles), (calculator.StartingProbability, calculator.NbCyclesUntilForced));
    }

    [Fact]
    public void A_skipped_option_gets_more_likely_until_it_is_forced()
    {
        OrderedDictionary<string, FrequencyCalculator> options = new() { ["A"] = new(0.1f, 3), ["B"] = new(0.1f, 3) };
        int skippedCount = 0;
        for (int i = 0; i < 1000; i++)
        {
            skippedCount = FrequencyCalculator.ChooseNext(options) == "A" ? 0 : skippedCount + 1;
            Assert.InRange(skippedCount, 0, 3);
        }
    }

    [Fact]
    public void Without_probabilities_all_options_are_equally_likely()
    {
        OrderedDictionary<string, FrequencyCalculator> options = new() { ["A"] = new(0, 0), ["B"] = new(0, 0) };
        Assert.Equal(["A", "B"], Enumerable.Range(0, 50).Select(_ => FrequencyCalculator.ChooseNext(options)).Distinct().Order());
        Assert.Equal("", FrequencyCalculator.ChooseNext([]));
    }

    [Fact]
    public void Obstacles_keep_what_can_be_read()
    {
        TestSegments.UseObstacles("""
            { "A": { "lanes": [["JUMP", "DUCK,abc"], ["Duck", null], 4], "type": "Static", "biomes": ["DESERT", "DESSERT"], "isEvent": "yes" },
              "B": { "lanes": [["AVOID,6"]], "type": "DYNAMIC" }, "C": 3 }
            """);
        ObstacleData a = ObstacleManager.Instance.GetObstacle("A")!;
        Assert.Equal((2, 2, ObstacleData.eType.STATIC, false), (a.NbRows, a.NbLanes, a.ObstacleType, a.IsEventTrigger));
        Assert.Equal((ObstacleData.eAction.JUMP, 0f), (a.GetCellAction(0, 0)!.Value.Action, a.GetCellAction(0, 0)!.Value.HeightOffset));
        Assert.Null(a.GetCellAction(0, 2));
        Assert.Equal(
        [
            "Obstacles: Unknown type of obstacle action 'Duck' for obstacle 'A'.",
            "Obstacles: Unknown type of obstacle action '' for obstacle 'A'.",
            "Obstacles: 'A' has an unknown eBiomeId: 'DESSERT'.",
            "Obstacles: Unknown type of obstacle type 'Static' for obstacle 'A'",
            "No height offset is defined for obstacle action 'DUCK,abc' for obstacle 'A'.",
        ], a.ValidationInfo.Messages());
        Assert.Equal(["B"], ObstacleManager.Instance.FilterBiomeObstacles("JUNGLE", ObstacleData.eType.DYNAMIC).Select(o => o.ObstacleId));
    }
}
