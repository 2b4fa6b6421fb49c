using TrophySystem;

namespace Velmora.App;

/// <summary>One ride: what appeared on the road and what the ride earned.</summary>
sealed class RideRecord(string horse, int flowers, int goal)
{
    public readonly string Horse = horse;
    public readonly int Flowers = flowers;
    public readonly List<string> Biomes = [], Hours = [], Weathers = [], Segments = [], Powers = [], Sights = [], FirstSeen = [], Events = [];
    public readonly Dictionary<string, double> SecondsIn = [];            // seconds in each biome and weather
    readonly List<int> speeds = [];
    double nextSpeedTime;
    bool wasPowerActive;

    public bool IsWon { get; private set; }
    public bool IsEndless { get; private set; }
    public int Embers { get; private set; }
    public double Seconds { get; private set; }
    public int Balance { get; set; }
    string petals = "";

    /// <summary>Counts in how many respects two rides are alike. Road segments count if more than half are shared, all others if identical.</summary>
    public int Similarity(RideRecord other)
    {
        static bool IsSame(List<string> a, List<string> b) => a.SequenceEqual(b);
        int shared = Segments.Intersect(other.Segments).Count();
        return (IsSame(Biomes, other.Biomes) ? 1 : 0) + (IsSame(Hours, other.Hours) ? 1 : 0) + (IsSame(Weathers, other.Weathers) ? 1 : 0)
            + (shared * 2 > Math.Min(Segments.Count, other.Segments.Count) ? 1 : 0) + (IsSame(Powers, other.Powers) ? 1 : 0)
            + (IsSame(Sights, other.Sights) ? 1 : 0);
    }

    public void Update(GameSceneView ride)
    {
        var state = ride.PlayerContext;
        string biome = FrameUpdateVariables.CurrentBiomeId.Value, segment = state.CurrentSegmentName, weather = ride.Weather.CurrentWeatherId.Value;
        AddIfChanged(Biomes, biome);
        AddIfChanged(Hours, ride.Weather.TimeOfDay.ToString());
        if (weather != "NONE") AddIfChanged(Weathers, weather);
        if (segment.Length > 0 && !segment.StartsWith("Empty") && !segment.StartsWith("Portal")) AddIfChanged(Segments, segment);
        SecondsIn[biome] = SecondsIn.GetValueOrDefault(biome) + Engine.Time.Delta;
        SecondsIn[weather] = SecondsIn.GetValueOrDefault(weather) + Engine.Time.Delta;
        if (state.IsPowerupActive != wasPowerActive && (wasPowerActive = !wasPowerActive)) Powers.Add(biome);
        if (FrameUpdateVariables.IsSideScrolling) AddUnique(Sights, "side");
        if (ride.m_ExtraGuardianSpawner is { m_ExtraGuardianLeft.IsInMatchingState: true }) AddUnique(Sights, "friends");
        if (ride.Biome is { IsTunnelMonumentActive: true }) AddUnique(Sights, "grove " + biome);
        if (Engine.Time.Now < nextSpeedTime) return;
        nextSpeedTime = Engine.Time.Now + 10;
        speeds.Add((int)FrameUpdateVariables.Speed);
    }

    static void AddUnique(List<string> list, string item)
    {
        if (!list.Contains(item)) list.Add(item);
    }

    static void AddIfChanged(List<string> list, string item)
    {
        if (list.Count == 0 || list[^1] != item) list.Add(item);
    }

    public void End(double seconds, int collected, bool isEndless, int embers)
    {
        (Seconds, IsEndless, Embers, IsWon) = (seconds, isEndless, embers, !isEndless && collected >= goal);
        petals = $"{collected}/{goal}";
    }

    public void AddEvent(string kind, string item) => Events.Add($"{kind} {item}");

    public override string ToString() => string.Join('\t', Horse, Flowers, IsEndless ? "endless" : IsWon ? "won" : "lost", $"{Seconds:0}", petals, Embers, Balance,
        string.Join(' ', speeds), string.Join(' ', Biomes), string.Join(' ', Hours), string.Join(' ', Weathers), Powers.Count,
        string.Join(", ", Sights), Segments.Count,
        string.Join(' ', FirstSeen), string.Join(", ", Events));
}

/// <summary>All rides of a simulated child, and their totals.</summary>
sealed class RideLog
{
    public const string Header = "horse\tflowers\tresult\tseconds\tpetals\tembers\tbalance\tspeed every 10 s\tbiomes\thours\tweathers\tpowers\tsights\tsegments\tseen for the first time\tearned and bought";

    readonly List<RideRecord> records = [];
    readonly HashSet<string> encountered = [];

    public void Add(RideRecord record)
    {
        records.Add(record);
        foreach (string item in (string[])[.. record.Biomes, .. record.Weathers, .. record.Segments, .. record.Sights,
            .. record.Hours.Select(it => it + " in " + record.Biomes[0])])
            if (encountered.Add(item)) record.FirstSeen.Add(item);
        if (record.Powers.Count > 0 && encountered.Add("power of " + record.Horse)) record.FirstSeen.Add("power of " + record.Horse);
    }

    static string Share(double part, double all) => string.Create(CultureInfo.InvariantCulture, $"{100 * part / Math.Max(all, 1):0} %");

    public override string ToString()
    {
        var ridesWithGoal = records.Where(it => !it.IsEndless).ToList();
        double totalSeconds = records.Sum(it => it.Seconds);
        double GetSeconds(string name) => records.Sum(it => it.SecondsIn.GetValueOrDefault(name));
        string GetShares(IEnumerable<string> names) =>
            string.Join(", ", names.Where(it => GetSeconds(it) > 0).OrderByDescending(GetSeconds).Select(it => $"{it} {Share(GetSeconds(it), totalSeconds)}"));
        string ListEvents(string kind) =>
            string.Join(", ", records.SelectMany((it, i) => it.Events.Where(e => e.StartsWith(kind + " ")).Select(e => $"{e[(kind.Length + 1)..]} {i + 1}")));
        string GetRunningTotals(Func<RideRecord, int> selector) => string.Join(", ",
            records.Select((it, i) => (i, sum: records.Take(i + 1).Sum(selector))).Where(it => it.i % 30 == 29).Select(it => $"{it.sum} after {it.i + 1}"));
        string DescribeWins(int from, int to)
        {
            var rides = ridesWithGoal.Where(it => it.Flowers >= from && it.Flowers <= to).ToList();
            return rides.Count == 0 ? "-" : string.Create(CultureInfo.InvariantCulture,
                $"{Share(rides.Count(it => it.IsWon), rides.Count)} in {rides.Average(it => it.Seconds):0} s");
        }
        int GetLongestStreak(Func<RideRecord, bool> condition)
        {
            int max = 0, streak = 0;
            foreach (var record in records) max = Math.Max(max, streak = condition(record) ? streak + 1 : 0);
            return max;
        }
        var similarities = records.SelectMany((it, i) => records.Skip(i + 1).Take(9).Where(next => next.Horse == it.Horse).Select(it.Similarity)).ToList();
        string[] unseen = [.. SegmentManager.Instance.Segments.Select(it => it.SegmentId).Where(id => !id.StartsWith("FTUX") && !encountered.Contains(id))];
        return string.Create(CultureInfo.InvariantCulture, $"""
            on the road      {totalSeconds / 3600:0.0} h
            horses at ride   {ListEvents("horse")}
            branches         {ListEvents("branch")}
            tree grows       {ListEvents("tree")}
            trophies         {ListEvents("trophy")}
            not earned       {string.Join(", ", TrophyManager.Instance.GetEarnedTrophies(false).Select(it => it.Id))}
            flowers          {GetRunningTotals(it => it.IsWon ? 1 : 0)}
            won              {Share(ridesWithGoal.Count(it => it.IsWon), ridesWithGoal.Count)}; flowers 1-3 {DescribeWins(0, 2)}, 4-6 {DescribeWins(3, 5)}, 7-9 {DescribeWins(6, 8)}, 10-12 {DescribeWins(9, 11)}
            losses in a row  {GetLongestStreak(it => it is { IsWon: false, IsEndless: false })}
            nothing new for  {GetLongestStreak(it => it.FirstSeen.Count + it.Events.Count == 0)} rides
            biomes           {GetShares(records.SelectMany(it => it.Biomes).Distinct())}
            weather          {GetShares(records.SelectMany(it => it.Weathers).Distinct())}
            powers per ride  {records.Average(it => it.Powers.Count):0.0}
            side views       {Share(records.Count(it => it.Sights.Contains("side")), records.Count)}, with friends {Share(records.Count(it => it.Sights.Contains("friends")), records.Count)}
            similarity       {(similarities.Count == 0 ? 0 : similarities.Average()):0.0} of 6 on average, at most {similarities.DefaultIfEmpty().Max()}, between rides of one horse at most nine apart
            never seen       {unseen.Length}: {string.Join(", ", unseen)}
            embers           {GetRunningTotals(it => it.Events.Count(e => e.StartsWith("decor ")))} decorations, armour {GetRunningTotals(it => it.Events.Count(e => e.StartsWith("armor ")))}, brushes {GetRunningTotals(it => it.Events.Count(e => e.StartsWith("brush ")))}; balance {string.Join(", ", records.Where((_, i) => i % 30 == 29).Select(it => it.Balance))}

            """);
    }
}
