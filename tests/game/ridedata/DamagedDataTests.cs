using System.Collections;
using System.Text;
using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// Updates of the ride's files come over the network. Whatever they contain, there must be a road to ride on.
public sealed class DamagedDataTests : IDisposable
{
    const int Seed = 4711;
    static readonly string[] Fragments =
    [
        ".", ".99999999", ".-5", "^1e38", "^NaN", "-1e9", "+", "^", "p-a",
        "e-a1", "pp1", "p1,p1,p1", ",,,,", "#", "~,~", "LOG", "HEDGE", "CHASM", "BIG_TREE", "?",
        "\"", "\\", "{", "}", "[", "]", ":", ",", "null", "true", "1e999", "-1", "0", "", " ", "\0", "é", "&#34;", "\\u0000",
    ];

    readonly Headless game = Headless.Start();
    readonly Random random = new(Seed);

    public DamagedDataTests()
    {
        ShippedData.Load();
    }

    public void Dispose()
    {
        _ = game.Errors;                                          // the loaders report the damage as errors
        game.Dispose();
    }

    string Damage(string text, int times)
    {
        StringBuilder damaged = new(text);
        for (; times > 0 && damaged.Length > 0; times--)
        {
            int position = random.Next(damaged.Length), length = Math.Min(random.Next(12), damaged.Length - position);
            string fragment = random.Next(3) == 0 ? damaged.ToString(position, length) : Fragments[random.Next(Fragments.Length)];
            if (random.Next(3) > 0) damaged.Remove(position, length);
            damaged.Insert(random.Next(damaged.Length + 1), fragment);
        }
        return damaged.ToString();
    }

    [Fact]
    public void A_damaged_segment_is_read_as_far_as_it_goes()
    {
        Hashtable all = RemoteFile.LoadBuiltIn("Segments").Values;
        string[][] lanes = [.. all.Values.Cast<Hashtable>().Select(segment => DataParser.ReadStrings(segment["lanes"]).ToArray())];
        for (int i = 0; i < 20_000; i++)
        {
            string[] damaged = [.. lanes[random.Next(lanes.Length)].Select(lane => Damage(lane, random.Next(4)))];
            try { ReadAll(TestSegments.Segment(damaged)); }
            catch (Exception error) { Assert.Fail($"{string.Join(" | ", damaged)}\n{error}"); }
        }
    }

    static void ReadAll(Segment segment)
    {
        Assert.InRange(segment.Length, 0, 200);
        for (int row = 0; row < segment.Length; row++)
        {
            float height = segment.GetWorldElevationOffset(row) + segment.GetLaneHeights(row).GetTotalHeight(1);
            foreach (ItemCellCache item in segment.GetRowPetalCells(row)) height += item.HeightOffset + item.LaneIndex;
            foreach (ItemCellCache item in segment.GetRowEmberCells(row)) height += item.HeightOffset + item.LaneIndex;
            foreach (ObstacleAnchorCache anchor in segment.GetRowObstacleAnchors(row)) Assert.InRange(anchor.LaneIndex, 0, 2);
            Assert.True(float.IsFinite(height));
        }
    }

    [Fact]
    public void A_damaged_file_never_leaves_the_road_bare()
    {
        (string key, Action<DataServerRequest> callback)[] files =
        [
            ("Segments", SegmentManager.Instance.DataServerCallback),
            ("SegmentSequencer", SegmentSequencerManager.Instance.DataServerCallback),
            ("Biomes", BiomeManager.Instance.DataServerCallback),
        ];
        string[] texts = [.. files.Select(file => RemoteFile.LoadBuiltIn(file.key).ToJson())];
        Biome biome = new Node("Biome").Add<Biome>();
        BiomeSegmentManager segments = new(new Node("Weather").Add<WeatherController>());
        for (int i = 0; i < 500; i++)
        {
            int file = random.Next(files.Length);
            string damaged = Damage(texts[file], 1 + random.Next(20));
            files[file].callback(new(files[file].key) { Data = damaged });
            _ = SegmentManager.Instance.ValidationInfo;
            foreach (eBiomeId id in eBiomeId.ALL)
            {
                biome.m_BiomeId = id;
                Assert.InRange(BiomeManager.Instance.GetBiomeData(id).DeviationValues.MaxForwardDeviation, -1000, 1000);
                segments.Initialize(biome, SegmentSequencerManager.Instance.GetSegmentFrequencies(eCharacterId.LILY, i % 9), null);
                Assert.True(IsRoadFilled(segments), $"{files[file].key}: {damaged}");
            }
        }
    }

    static BiomeSegmentManager CreateBiomeSegments()
    {
        Biome biome = new Node("Biome").Add<Biome>();
        biome.m_BiomeId = eBiomeId.ALL[0];
        BiomeSegmentManager segments = new(new Node("Weather").Add<WeatherController>());
        segments.Initialize(biome, SegmentSequencerManager.Instance.GetSegmentFrequencies(eCharacterId.LILY, 0), null);
        return segments;
    }

    [Fact]
    public void Without_any_segment_a_ride_can_still_be_won()
    {
        SegmentManager.Instance.m_Segments.Clear();
        using BiomeSegmentManager segments = CreateBiomeSegments();
        Assert.True(IsRoadFilled(segments));
    }

    [Theory]
    [InlineData("-5")]
    [InlineData("2000000000")]
    [InlineData("\"six\"")]
    public void An_invalid_number_is_replaced_by_its_default(string number)
    {
        ConfigurationManager.Instance.UpdateCustomFile($$"""{"InsertCoinsEmberCost": {{number}}, "InsertCoinsTime": 15, "CharacterCarouselOrder": ["PEGASUS", "LILY"]}""");
        Assert.Equal((20, 15f), (DataParser.GetIntSetting("InsertCoinsEmberCost", 20), DataParser.GetSetting("InsertCoinsTime", 1)));
        Assert.Equal([eCharacterId.LILY], ConfigurationLists.ReadEnums<eCharacterId>("CharacterCarouselOrder"));
    }

    [Fact]
    public void A_misspelled_tag_is_logged_once_and_the_ride_continues()
    {
        using BiomeSegmentManager segments = CreateBiomeSegments();
        for (int i = 0; i < 3; i++) Assert.NotEmpty(segments.GetNextAvailableSegments("EASSY", null));
        Assert.Contains("'EASSY'", Assert.Single(game.Errors));
    }

    [Theory]
    [InlineData(200_000, "[")]
    [InlineData(200_000, "{\"a\":")]
    public void Deep_nesting_does_not_crash_the_program(int times, string fragment)
    {
        int before = SegmentManager.Instance.Segments.Count;
        SegmentManager.Instance.DataServerCallback(new("Segments") { Data = string.Concat(Enumerable.Repeat(fragment, times)) });
        Assert.Equal(before, SegmentManager.Instance.Segments.Count);
    }

    static bool IsRoadFilled(BiomeSegmentManager segments)
    {
        Segment? segment = null;
        int count = 0;
        for (int i = 0; i < 20; i++)
        {
            string tag = i == 0 ? segments.FirstSegmentTag : FrequencyCalculator.ChooseNext(segments.TagFrequencies);
            List<Segment> next = segments.GetNextAvailableSegments(tag, segment);
            segment = next[Rng.Range(0, next.Count)];
            if (segment.Length == 0) return false;
            for (int row = 0; row < segment.Length; row++)
                count += segment.GetRowPetalCells(row).Count + segment.GetRowEmberCells(row).Count + segment.GetRowObstacleAnchors(row).Count;
        }
        return count > 20;
    }
}
