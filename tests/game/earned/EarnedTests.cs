using Xunit.Abstractions;

namespace Velmora.Tests.Game.Earned;

/// Whatever a child has earned stays, whatever it does next. Combines moments with actions, always followed by the same checks.
public abstract class EarnedTests
{
    protected static TheoryData<string, string> ToTheoryData(params (string Moment, string[] Actions)[] rows)
    {
        TheoryData<string, string> table = [];
        foreach (var (moment, actions) in rows)
            foreach (string action in actions) table.Add(moment, action);
        return table;
    }

    protected static void Check(string moment, string action) => Assert.Equal("", string.Join("\n", FindFaults(moment, action) ?? []));

    /// Returns null if the action is not possible there.
    internal static List<string>? FindFaults(string name, string action)
    {
        if (Moments.OneTime.ContainsKey(name)) return SeenRecorder.FindMissing(name, action);
        List<string> faults = [];
        using var session = new PlaySession();
        try
        {
            var moment = Moments.All[name];
            int owed = moment.Reach(session);
            bool isKill = action == "kill";
            var before = ProgressSnapshot.Take(withRide: !action.EndsWith("kill"));
            if (!session.Do(action)) return null;
            if (session.GoHome() is { } problem) faults.Add(problem);
            // after leaving the game, the current ride earns nothing more (hence the remainder) and nothing is spent
            int maxExtra = isKill || action == "close" ? moment.MaxExtra % Moments.RideEmbers : moment.MaxExtra + moment.MaxSpent;
            faults.AddRange(before.Compare(ProgressSnapshot.Take(withRide: true), isKill || action == "close" ? owed : owed - moment.MaxSpent, maxExtra));
        }
        catch (Exception error) when (error is TimeoutException or InvalidOperationException or NullReferenceException or InvalidCastException)
        {
            faults.Add(error.GetType().Name + ": " + error.Message.Split('\n')[0] + error.StackTrace?.Split('\n').FirstOrDefault(it => it.Contains("Earned.")));
        }
        return [.. faults, .. SeenRecorder.Errors.Distinct(), .. session.Errors.Distinct()];
    }
}

public sealed class EarnedOnTheRoadTests : EarnedTests
{
    public static TheoryData<string, string> Cases => ToTheoryData(
        ("galloping", ["close", "kill", "escape"]), ("paused", ["home", "close"]), ("best of all", ["escape"]), ("last heart lost", ["escape", "close"]), ("last heart falls", ["close"]),
        ("last heart lost on a slope", ["escape", "close"]),
        ("offer", ["close", "escape"]), ("hearts paid", ["close", "kill"]), ("riding on bought hearts", ["escape"]), ("video offer", ["rest 0", "rest 1"]));

    [Theory, MemberData(nameof(Cases))]
    public void Nothing_earned_is_lost(string moment, string action) => Check(moment, action);
}

public sealed class EarnedAfterTheRideTests : EarnedTests
{
    public static TheoryData<string, string> Cases => ToTheoryData(
        ("won: the show", ["kill", "taps"]), ("won once more", ["skip + skip"]), ("flower opens", ["close", "escape"]), ("doubling offered", ["close", "rest 0", "rest 2"]), ("embers doubled", ["kill"]));

    [Theory, MemberData(nameof(Cases))]
    public void Nothing_earned_is_lost(string moment, string action) => Check(moment, action);
}

public sealed class EarnedAtHomeTests : EarnedTests
{
    public static TheoryData<string, string> Cases => ToTheoryData(
        ("present", ["escape"]), ("present taken", ["kill"]), ("trophy taken", ["escape"]), ("trophy burns", ["kill"]), ("horse bought", ["escape", "kill"]), ("feast for a horse", ["shelf"]),
        ("embers in the air", ["home", "kill", "close"]), ("armour paid", ["close", "kill"]), ("decoration drops", ["kill"]), ("decoration dragged", ["kill"]));

    [Theory, MemberData(nameof(Cases))]
    public void Nothing_earned_is_lost(string moment, string action) => Check(moment, action);
}

/// A great moment that is interrupted by something harmless comes again.
public sealed class InterruptedMomentTests : EarnedTests
{
    public static TheoryData<string, string> Cases => ToTheoryData(
        ("gold medal", ["tap 0", "parents"]), ("tree grows", ["close"]), ("full branch and growing tree", ["close"]), ("two full branches", ["close"]),
        ("full branch and new horse", ["close"]), ("second new horse", ["swipe"]), ("last feast", ["tap 0"]), ("last flower of all after another one", ["home"]), ("last trophy", ["home"]), ("flower at home", ["parents", "tap 0 & close"]),
        ("record at home", ["close", "arrows"]), ("horse comes home", ["arrows"]),
        ("great ride", ["skip", "close + close", "see Medal:LILY & tap 1 & escape"]), ("first burst of speed", ["close"]), ("first full of energy", ["home", "tap 0"]), ("first armour", ["escape"]),
        ("first lesson", ["escape"]), ("first way home", ["wait 3 & shelf"]), ("first present", ["close"]), ("first visit", ["escape"]), ("brush: rub", ["price", "rest 13"]), ("feed: pull", ["price"]));

    [Theory, MemberData(nameof(Cases))]
    public void Comes_again(string moment, string action) => Check(moment, action);
}

/// The whole table takes hours. EARNED selects a part: "galloping/close,kill" or "*/*"; several parts are separated by ";".
public sealed class EarnedEverywhereTests(ITestOutputHelper output) : EarnedTests
{
    static readonly string? requested = Environment.GetEnvironmentVariable("EARNED");

    sealed class OnRequestAttribute : FactAttribute
    {
        public OnRequestAttribute() => Skip = string.IsNullOrEmpty(requested) ? "EARNED names no part of the table" : null;
    }

    [OnRequest]
    public void Whole_table()
    {
        List<string> faults = [];
        foreach (string part in requested!.Split(';', StringSplitOptions.RemoveEmptyEntries))
        {
            int tried = 0;
            var (moments, actions) = (part.Split('/')[0].Split(','), part.Split('/')[1].Split(','));
            foreach (string moment in Moments.All.Keys.Concat(Moments.OneTime.Keys).Where(it => moments.Contains("*") || moments.Contains(it)))
                foreach (string action in PlaySession.Actions.Where(it => actions.Contains("*") || actions.Contains(it)).Concat(actions.Except([.. PlaySession.Actions, "*"])))
                    for (int i = 0; i < (action.Contains('*') ? 40 : 1); i++)
                    {
                        string numberedAction = action.Replace("*", i.ToString());
                        if (FindFaults(moment, numberedAction) is not { } found) break;
                        tried++;
                        if (found.Exists(it => it.Contains("Moments"))) i = 99;              // the moment cannot be reached
                        faults.AddRange(found.Select(it => $"{moment} / {numberedAction}: {it}"));
                        File.AppendAllText(Environment.GetEnvironmentVariable("EARNED_LOG") ?? "/dev/null", $"{moment} / {numberedAction}: {(found.Count == 0 ? "good" : string.Join(" | ", found))}\n");
                    }
            if (tried == 0) faults.Add($"{part}: there is no such moment, or nobody can do that there");
        }
        output.WriteLine(string.Join("\n", faults));
        Assert.Empty(faults);
    }
}
