using TrophySystem;

namespace Velmora.App;

/// <summary>One ride: what appeared on the road and what the ride earned.</summary>
sealed class RideRecord(string horse, int flowers, int goal)
{
    public readonly string Horse = horse;
    public readonly int Flowers = flowers;
    public readonly List<string> Lands = [], Hours = [], Weathers = [], Pieces = [], Powers = [], Sights = [], Firsts = [], Events = [];
    public readonly Dictionary<string, double> Time = [];                 // seconds in each biome and weather
    readonly List<int> speeds = [];
    double next;
    bool power;

    public bool IsWon { get; private set; }
    public bool IsEndless { get; private set; }
    public int Embers { get; private set; }
    public double Seconds { get; private set; }
    public int Balance { get; set; }
    string petals = "";

    /// <summary>Counts in how many respects two rides are alike. Road segments count if more than half are shared, all others if identical.</summary>
    public int Similarity(RideRecord other)
    {
        static bool Same(List<string> a, List<string> b) => a.SequenceEqual(b);
        int shared = Pieces.Intersect(other.Pieces).Count();
        return (Same(Lands, other.Lands) ? 1 : 0) + (Same(Hours, other.Hours) ? 1 : 0) + (Same(Weathers, other.Weathers) ? 1 : 0)
            + (shared * 2 > Math.Min(Pieces.Count, other.Pieces.Count) ? 1 : 0) + (Same(Powers, other.Powers) ? 1 : 0) + (Same(Sights, other.Sights) ? 1 : 0);
    }

    public void Update(GameSceneView ride)
    {
        var state = ride.PlayerContext;
        string land = FrameUpdateVariables.CurrentBiomeId.Value, piece = state.CurrentSegmentName, weather = ride.Weather.CurrentWeatherId.Value;
        AddIfChanged(Lands, land);
        AddIfChanged(Hours, ride.Weather.TimeOfDay.ToString());
        if (weather != "NONE") AddIfChanged(Weathers, weather);
        if (piece.Length > 0 && !piece.StartsWith("Empty") && !piece.StartsWith("Portal")) AddIfChanged(Pieces, piece);
        Time[land] = Time.GetValueOrDefault(land) + Engine.Time.Delta;
        Time[weather] = Time.GetValueOrDefault(weather) + Engine.Time.Delta;
        if (state.IsPowerupActive != power && (power = !power)) Powers.Add(land);
        if (FrameUpdateVariables.IsSideScrolling) AddUnique(Sights, "side");
        if (ride.m_ExtraGuardianSpawner is { m_ExtraGuardianLeft.IsInMatchingState: true }) AddUnique(Sights, "friends");
        if (ride.Biome is { IsTunnelMonumentActive: true } ) AddUnique(Sights, "grove " + land);
        if (Engine.Time.Now < next) return;
        next = Engine.Time.Now + 10;
        speeds.Add((int)FrameUpdateVariables.Speed);
    }

    static void AddUnique(List<string> list, string what)
    {
        if (!list.Contains(what)) list.Add(what);
    }

    static void AddIfChanged(List<string> list, string what)
    {
        if (list.Count == 0 || list[^1] != what) list.Add(what);
    }

    public void End(double seconds, int collected, bool isEndless, int embers)
    {
        (Seconds, IsEndless, Embers, IsWon) = (seconds, isEndless, embers, !isEndless && collected >= goal);
        petals = $"{collected}/{goal}";
    }

    public void AddEvent(string kind, string what) => Events.Add($"{kind} {what}");

    public override string ToString() => string.Join('\t', Horse, Flowers, IsEndless ? "endless" : IsWon ? "won" : "lost", $"{Seconds:0}", petals, Embers, Balance,
        string.Join(' ', speeds), string.Join(' ', Lands), string.Join(' ', Hours), string.Join(' ', Weathers), Powers.Count, string.Join(", ", Sights), Pieces.Count,
        string.Join(' ', Firsts), string.Join(", ", Events));
}

/// <summary>All rides of a simulated child, and their totals.</summary>
sealed class RideLog
{
    public const string Header = "horse\tflowers\tresult\tseconds\tpetals\tembers\tbalance\tspeed every 10 s\tbiomes\thours\tweathers\tpowers\tsights\tsegments\tseen for the first time\tearned and bought";

    readonly List<RideRecord> records = [];
    readonly HashSet<string> met = [];

    public void Add(RideRecord record)
    {
        records.Add(record);
        foreach (string thing in (string[])[.. record.Lands, .. record.Weathers, .. record.Pieces, .. record.Sights, .. record.Hours.Select(it => it + " in " + record.Lands[0])])
            if (met.Add(thing)) record.Firsts.Add(thing);
        if (record.Powers.Count > 0 && met.Add("power of " + record.Horse)) record.Firsts.Add("power of " + record.Horse);
    }

    static string Share(double part, double all) => string.Create(CultureInfo.InvariantCulture, $"{100 * part / Math.Max(all, 1):0} %");

    public override string ToString()
    {
        var goals = records.Where(it => !it.IsEndless).ToList();
        double all = records.Sum(it => it.Seconds);
        double In(string place) => records.Sum(it => it.Time.GetValueOrDefault(place));
        string Times(IEnumerable<string> places) => string.Join(", ", places.Where(it => In(it) > 0).OrderByDescending(In).Select(it => $"{it} {Share(In(it), all)}"));
        string When(string kind) => string.Join(", ", records.SelectMany((it, i) => it.Events.Where(e => e.StartsWith(kind + " ")).Select(e => $"{e[(kind.Length + 1)..]} {i + 1}")));
        string Sum(Func<RideRecord, int> of) => string.Join(", ", records.Select((it, i) => (i, sum: records.Take(i + 1).Sum(of))).Where(it => it.i % 30 == 29).Select(it => $"{it.sum} after {it.i + 1}"));
        string Wins(int from, int to)
        {
            var some = goals.Where(it => it.Flowers >= from && it.Flowers <= to).ToList();
            return some.Count == 0 ? "-" : string.Create(CultureInfo.InvariantCulture, $"{Share(some.Count(it => it.IsWon), some.Count)} in {some.Average(it => it.Seconds):0} s");
        }
        int Row(Func<RideRecord, bool> what)
        {
            int max = 0, now = 0;
            foreach (var record in records) max = Math.Max(max, now = what(record) ? now + 1 : 0);
            return max;
        }
        var pairs = records.SelectMany((it, i) => records.Skip(i + 1).Take(9).Where(next => next.Horse == it.Horse).Select(it.Similarity)).ToList();
        string[] never = [.. SegmentManager.Instance.Segments.Select(it => it.SegmentId).Where(id => !id.StartsWith("FTUX") && !met.Contains(id))];
        return string.Create(CultureInfo.InvariantCulture, $"""
            on the road      {all / 3600:0.0} h
            horses at ride   {When("horse")}
            branches         {When("branch")}
            tree grows       {When("tree")}
            trophies         {When("trophy")}
            not earned       {string.Join(", ", TrophyManager.Instance.GetEarnedTrophies(false).Select(it => it.Id))}
            flowers          {Sum(it => it.IsWon ? 1 : 0)}
            won              {Share(goals.Count(it => it.IsWon), goals.Count)}; flowers 1-3 {Wins(0, 2)}, 4-6 {Wins(3, 5)}, 7-9 {Wins(6, 8)}, 10-12 {Wins(9, 11)}
            losses in a row  {Row(it => it is { IsWon: false, IsEndless: false })}
            nothing new for  {Row(it => it.Firsts.Count + it.Events.Count == 0)} rides
            biomes           {Times(records.SelectMany(it => it.Lands).Distinct())}
            weather          {Times(records.SelectMany(it => it.Weathers).Distinct())}
            powers per ride  {records.Average(it => it.Powers.Count):0.0}
            side views       {Share(records.Count(it => it.Sights.Contains("side")), records.Count)}, with friends {Share(records.Count(it => it.Sights.Contains("friends")), records.Count)}
            similarity       {(pairs.Count == 0 ? 0 : pairs.Average()):0.0} of 6 on average, at most {pairs.DefaultIfEmpty().Max()}, between rides of one horse at most nine apart
            never seen       {never.Length}: {string.Join(", ", never)}
            embers           {Sum(it => it.Events.Count(e => e.StartsWith("decor ")))} decorations, armour {Sum(it => it.Events.Count(e => e.StartsWith("armor ")))}, brushes {Sum(it => it.Events.Count(e => e.StartsWith("brush ")))}; balance {string.Join(", ", records.Where((_, i) => i % 30 == 29).Select(it => it.Balance))}

            """);
    }
}
