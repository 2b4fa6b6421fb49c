using System.Collections.Concurrent;
using Engine;
using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// Checks the shipped segments: a child of four must be able to get through each, and to reach everything on it.
public sealed class ContentTests : IDisposable
{
    readonly Headless game = Headless.Start();
    readonly ConfigurationManager configuration = ConfigurationManager.Instance;

    public ContentTests()
    {
        ShippedData.Load();
    }

    public void Dispose() => game.Dispose();

    [Fact]
    public void The_shipped_data_has_no_warnings() => AssertNone(
        ObstacleManager.Instance.ValidationInfo.Messages().Concat(SegmentManager.Instance.ValidationInfo.Messages())
            .Concat(SegmentSequencerManager.Instance.ValidationInfo.Messages()).Concat(BiomeManager.Instance.ValidationInfo.Messages()));

    /// Shows the authors of the data each fault as a full sentence.
    static void AssertNone(IEnumerable<string> faults) => Assert.True(!faults.Any(), string.Join("\n", faults.Distinct()));

    [Fact]
    public void Every_segment_can_be_ridden()
    {
        float maxSpeed = configuration.GetFloatValue("MaxSpeed", 0) * (1 + configuration.GetFloatValue("SpeedGain", 0)),
            slideFactor = configuration.GetFloatValue("HillSlide_MaxSpeedMultiplier", 0);
        ConcurrentBag<string> faults = [];
        Parallel.ForEach(SegmentManager.Instance.Segments.Select(s => new Course(s)).ToArray(), course =>
        {
            foreach (string fault in FaultsOf(course, maxSpeed, slideFactor)) faults.Add(course.Segment.SegmentId + ": " + fault);
        });
        AssertNone(faults);
    }

    const string Rocks = "ROCK ROCK ROCK ROCK ROCK ROCK ROCK ";

    [Theory]
    [InlineData("no way through", ".15 ROCK .15", ".15 ROCK .15", ".15 ROCK .15")]
    [InlineData("a dead end", ".30 ROCK .15", ".10 " + Rocks + Rocks + Rocks + ".15", ".46")]
    [InlineData("nobody can reach", ".15 ROCK,e .15", ".31", ".31")]
    public void The_solver_finds_faults(string fault, params string[] lanes) =>
        Assert.Contains(FaultsOf(new(TestSegments.Segment(lanes)), 28, 1), found => found.Contains(fault));

    static IEnumerable<string> FaultsOf(Course course, float maxSpeed, float slideFactor)
    {
        Segment segment = course.Segment;
        float pauseSeconds = segment.Tags.Contains("HILL") ? 0.8f : segment.Tags.Contains("MEDIUM") ? 0.75f : segment.Tags.Contains("HARD") ? 0.55f : 0.9f;
        // nobody arrives at a gap more slowly, as twelve free rows precede it
        float minSpeedRatio = course.HasGapAcross || course.SideView.Near < float.MaxValue ? 0.6f : 0.45f;
        HashSet<Course.Item> reached = [];
        foreach (float ratio in new[] { minSpeedRatio, 0.75f, 1 })
        {
            CourseSolver solver = new(course, maxSpeed, ratio, slideFactor, pauseSeconds);
            foreach (int lane in solver.BlockedLanes) yield return $"no way through from lane {lane} at {ratio} of the top speed";
            if (solver.FindDeadEnd() is { } end) yield return $"lane {end.lane} is a dead end from row {end.row} at {ratio} of the top speed";
            if (ratio > 0.7f) reached.UnionWith(solver.Reached);
        }
        foreach (Course.Item item in course.Items.Except(reached).Take(1)) yield return $"nobody can reach the {item}";
        if (course.Items.GroupBy(item => (item.Row, item.Lane, item.Height)).Any(place => place.Count() > 1)) yield return "two items in one place";
        foreach (Course.Box box in course.Boxes)
            if (course.VisibleDistance(box) < 1.2f * maxSpeed * (course.HasJustSlid(box.Near) ? slideFactor : 1))
                yield return $"a hill hides the obstacle in row {box.Near / Course.RowLength:0} for too long";
        if (course.Boxes.Any(it => it.CanBeJumped && Enumerable.Range(1, 8).Any(rows => course.IsSliding(it.Near - rows * Course.RowLength))))
            yield return "a sliding horse cannot jump: keep eight rows free between the slide and whatever must be jumped";
        if (segment.Tags.Count == 0) yield return "no tag: it is never used";
        if (!segment.Tags.Contains("ONBOARDING") && course.LastObstacle >= 0 && (course.FirstObstacle < 8 || course.LastObstacle > segment.Length - 4))
            yield return "keep eight rows before and three after the obstacles free";
    }

    [Fact]
    public void Every_stage_has_enough_segments_in_every_biome()
    {
        string[] looping = [.. SegmentSequencerManager.LoadImmediate().SelectMany(stage => stage.TagFrequencies.Keys).Distinct()];
        string[] tags = [.. looping.Union(SegmentSequencerManager.LoadImmediate().Select(stage => stage.FirstSegmentTag))];
        foreach (eBiomeId biome in eBiomeId.ALL)
        {
            string[] Ids(ObstacleData.eType type) => [.. ObstacleManager.Instance.FilterBiomeObstacles(biome, type).Select(o => o.ObstacleId)];
            string[] staticIds = Ids(ObstacleData.eType.STATIC), sideScrollingIds = Ids(ObstacleData.eType.SIDE_SCROLLING),
                dynamicIds = Ids(ObstacleData.eType.DYNAMIC);
            List<Segment> usable = SegmentManager.Instance.FilterSegmentsContainingObstacles(staticIds);
            Assert.All(tags, tag => Assert.True(usable.Count(s => s.Tags.Contains(tag)) >= 3, $"{biome}: fewer than three segments for {tag}"));

            usable = SegmentManager.Instance.FilterSegmentsContainingObstacles([.. staticIds, .. sideScrollingIds, .. dynamicIds]);
            if (ConfigurationLists.ReadStrings("SideScrollingEligibleBiomes").Contains(biome.Value))
                Assert.All(looping,
                    tag => Assert.True(SegmentManager.FilterSideScrollingSegments(usable, sideScrollingIds).Exists(s => s.Tags.Contains(tag)),
                        $"{biome}: no side view for {tag}"));

            var weathers = BiomeManager.Instance.GetBiomeData(biome).WeatherValues;
            Assert.Contains("FINE", weathers.Keys);
            Assert.All(weathers,
                weather => Assert.True(weather.Value.DurationRange.X > 0 && weather.Value.DurationRange.Y >= weather.Value.DurationRange.X,
                    $"{biome}: {weather.Key} has no duration"));
            Assert.Contains(dynamicIds, id => ObstacleManager.Instance.GetObstacle(id)!.WeatherIds.Any(weathers.ContainsKey));
        }
    }

    /// Gentle slopes are slid down, steeper ones are leapt.
    [Fact]
    public void Trophies_count_every_matching_road_segment()
    {
        static IEnumerable<string> CountedSegmentIds(string trophy) => ((System.Collections.ArrayList)TrophySystem.TrophyManager.LoadImmediate()
            .Single(it => it.Id == trophy).Requirements[0].Serialize()["SegmentIds"]!).Cast<string>().Order();
        static IEnumerable<string> MatchingSegmentIds(Func<Segment, bool> matches) =>
            SegmentManager.Instance.Segments.Where(matches).Select(it => it.SegmentId).Order();
        static bool Sinks(Segment it, float min, float max) =>
            Enumerable.Range(0, it.Length).Any(row => -it.GetWorldElevationOffset(row) is var step && step > min && step < max);
        Assert.Equal(MatchingSegmentIds(it => Sinks(it, 0, 2.9f)), CountedSegmentIds("SLIDE_5"));
        Assert.Equal(MatchingSegmentIds(it => Sinks(it, 2.9f, 99)), CountedSegmentIds("LEAP_15"));  // chasms do not count: a rider who falls in also gets past
        Assert.Equal(MatchingSegmentIds(it => it.GetFirstRowIndexOfObstacle("SIDE_START") >= 0), CountedSegmentIds("SIDE_5"));
    }

    [Fact]
    public void The_first_ride_teaches_one_thing_at_a_time() => Assert.All(["FTUX_RIGHT", "FTUX_LEFT", "FTUX_JUMP", "FTUX_PETALS", "FTUX_EMBERS"], id =>
    {
        Segment segment = SegmentManager.Instance.GetSegment(id)!;
        Assert.True(segment.Anchors().Count() <= 1 && new Course(segment).FirstObstacle >= 8, id);
    });
}
