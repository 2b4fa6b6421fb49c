using TrophySystem;

namespace Velmora.App;

/// <summary>One ride: what was seen on the road and what it brought.</summary>
sealed class Page(string horse, int flowers, int goal)
{
    public readonly string Horse = horse;
    public readonly int Flowers = flowers;
    public readonly List<string> Lands = [], Hours = [], Weathers = [], Pieces = [], Powers = [], Sights = [], News = [], Events = [];
    public readonly Dictionary<string, double> Time = [];                 // seconds in each land and weather
    readonly List<int> speeds = [];
    double next;
    bool power;

    public bool IsWon { get; private set; }
    public bool IsEndless { get; private set; }
    public int Embers { get; private set; }
    public double Seconds { get; private set; }
    public int Purse { get; set; }
    string petals = "";

    /// <summary>Two rides are alike in one of these when it held just the same; in pieces, when more than half of them came again.</summary>
    public int Likeness(Page other)
    {
        static bool Same(List<string> a, List<string> b) => a.SequenceEqual(b);
        int shared = Pieces.Intersect(other.Pieces).Count();
        return (Same(Lands, other.Lands) ? 1 : 0) + (Same(Hours, other.Hours) ? 1 : 0) + (Same(Weathers, other.Weathers) ? 1 : 0)
            + (shared * 2 > Math.Min(Pieces.Count, other.Pieces.Count) ? 1 : 0) + (Same(Powers, other.Powers) ? 1 : 0) + (Same(Sights, other.Sights) ? 1 : 0);
    }

    public void Look(GameSceneView ride)
    {
        var state = ride.PlayerContext;
        string land = FrameUpdateVariables.CurrentBiomeId.Value, piece = state.CurrentSegmentName, weather = ride.Weather.CurrentWeatherId.Value;
        Then(Lands, land);
        Then(Hours, ride.Weather.TimeOfDay.ToString());
        if (weather != "NONE") Then(Weathers, weather);
        if (piece.Length > 0 && !piece.StartsWith("Empty") && !piece.StartsWith("Portal")) Then(Pieces, piece);
        Time[land] = Time.GetValueOrDefault(land) + Engine.Time.Delta;
        Time[weather] = Time.GetValueOrDefault(weather) + Engine.Time.Delta;
        if (state.IsPowerupActive != power && (power = !power)) Powers.Add(land);
        if (FrameUpdateVariables.IsSideScrolling) Once(Sights, "side");
        if (ride.m_ExtraGuardianSpawner is { m_ExtraGuardianLeft.IsInMatchingState: true }) Once(Sights, "friends");
        if (ride.Biome is { IsTunnelMonumentActive: true } ) Once(Sights, "grove " + land);
        if (Engine.Time.Now < next) return;
        next = Engine.Time.Now + 10;
        speeds.Add((int)FrameUpdateVariables.Speed);
    }

    static void Once(List<string> list, string what)
    {
        if (!list.Contains(what)) list.Add(what);
    }

    static void Then(List<string> list, string what)
    {
        if (list.Count == 0 || list[^1] != what) list.Add(what);
    }

    public void End(double seconds, int collected, bool isEndless, int embers)
    {
        (Seconds, IsEndless, Embers, IsWon) = (seconds, isEndless, embers, !isEndless && collected >= goal);
        petals = $"{collected}/{goal}";
    }

    public void Happened(string kind, string what) => Events.Add($"{kind} {what}");

    public override string ToString() => string.Join('\t', Horse, Flowers, IsEndless ? "endless" : IsWon ? "won" : "lost", $"{Seconds:0}", petals, Embers, Purse,
        string.Join(' ', speeds), string.Join(' ', Lands), string.Join(' ', Hours), string.Join(' ', Weathers), Powers.Count, string.Join(", ", Sights), Pieces.Count,
        string.Join(' ', News), string.Join(", ", Events));
}

/// <summary>All rides of a child, and what they come to.</summary>
sealed class Diary
{
    public const string Heading = "horse\tflowers\tend\tseconds\tpetals\tembers\tpurse\tspeed every 10 s\tlands\thours\tweathers\tmagic\tsights\tpieces\tnever met before\tearned and bought";

    readonly List<Page> pages = [];
    readonly HashSet<string> met = [];

    public void Add(Page page)
    {
        pages.Add(page);
        foreach (string thing in (string[])[.. page.Lands, .. page.Weathers, .. page.Pieces, .. page.Sights, .. page.Hours.Select(it => it + " in " + page.Lands[0])])
            if (met.Add(thing)) page.News.Add(thing);
        if (page.Powers.Count > 0 && met.Add("magic of " + page.Horse)) page.News.Add("magic of " + page.Horse);
    }

    static string Share(double part, double all) => string.Create(CultureInfo.InvariantCulture, $"{100 * part / Math.Max(all, 1):0} %");

    public override string ToString()
    {
        var goals = pages.Where(it => !it.IsEndless).ToList();
        double all = pages.Sum(it => it.Seconds);
        double In(string place) => pages.Sum(it => it.Time.GetValueOrDefault(place));
        string Times(IEnumerable<string> places) => string.Join(", ", places.Where(it => In(it) > 0).OrderByDescending(In).Select(it => $"{it} {Share(In(it), all)}"));
        string When(string kind) => string.Join(", ", pages.SelectMany((it, i) => it.Events.Where(e => e.StartsWith(kind + " ")).Select(e => $"{e[(kind.Length + 1)..]} {i + 1}")));
        string Sum(Func<Page, int> of) => string.Join(", ", pages.Select((it, i) => (i, sum: pages.Take(i + 1).Sum(of))).Where(it => it.i % 30 == 29).Select(it => $"{it.sum} after {it.i + 1}"));
        string Wins(int from, int to)
        {
            var some = goals.Where(it => it.Flowers >= from && it.Flowers <= to).ToList();
            return some.Count == 0 ? "-" : string.Create(CultureInfo.InvariantCulture, $"{Share(some.Count(it => it.IsWon), some.Count)} in {some.Average(it => it.Seconds):0} s");
        }
        int Row(Func<Page, bool> what)
        {
            int most = 0, now = 0;
            foreach (var page in pages) most = Math.Max(most, now = what(page) ? now + 1 : 0);
            return most;
        }
        var pairs = pages.SelectMany((it, i) => pages.Skip(i + 1).Take(9).Where(next => next.Horse == it.Horse).Select(it.Likeness)).ToList();
        string[] never = [.. SegmentManager.Instance.Segments.Select(it => it.SegmentId).Where(id => !id.StartsWith("FTUX") && !met.Contains(id))];
        return string.Create(CultureInfo.InvariantCulture, $"""
            on the road      {all / 3600:0.0} h
            horses at ride   {When("horse")}
            branches         {When("branch")}
            tree grows       {When("tree")}
            trophies         {When("trophy")}
            not yet          {string.Join(", ", TrophyManager.Instance.GetEarnedTrophies(false).Select(it => it.Id))}
            flowers          {Sum(it => it.IsWon ? 1 : 0)}
            won              {Share(goals.Count(it => it.IsWon), goals.Count)}; flowers 1-3 {Wins(0, 2)}, 4-6 {Wins(3, 5)}, 7-9 {Wins(6, 8)}, 10-12 {Wins(9, 11)}
            lost in a row    {Row(it => it is { IsWon: false, IsEndless: false })}
            nothing new for  {Row(it => it.News.Count + it.Events.Count == 0)} rides
            lands            {Times(pages.SelectMany(it => it.Lands).Distinct())}
            weather          {Times(pages.SelectMany(it => it.Weathers).Distinct())}
            magic a ride     {pages.Average(it => it.Powers.Count):0.0}
            side views       {Share(pages.Count(it => it.Sights.Contains("side")), pages.Count)}, with friends {Share(pages.Count(it => it.Sights.Contains("friends")), pages.Count)}
            alike            of 6 things {(pairs.Count == 0 ? 0 : pairs.Average()):0.0}, at most {pairs.DefaultIfEmpty().Max()}, among rides of a horse at most nine apart
            never met        {never.Length}: {string.Join(", ", never)}
            embers           {Sum(it => it.Events.Count(e => e.StartsWith("decor ")))} decorations; armour {Sum(it => it.Events.Count(e => e.StartsWith("armor ")))}; brushes {Sum(it => it.Events.Count(e => e.StartsWith("brush ")))}; purse then {string.Join(", ", pages.Where((_, i) => i % 30 == 29).Select(it => it.Purse))}

            """);
    }
}
