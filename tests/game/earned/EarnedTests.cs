using Engine;
using Xunit.Abstractions;

namespace Velmora.Tests.Game.Earned;

/// Whatever a child has earned stays, whatever it does next. Combines moments with actions, always followed by the same checks.
public abstract class EarnedTests
{
    protected static TheoryData<string, string> Table(params (string Moment, string[] Deeds)[] rows)
    {
        TheoryData<string, string> table = [];
        foreach (var (moment, deeds) in rows)
            foreach (string deed in deeds) table.Add(moment, deed);
        return table;
    }

    protected static void Check(string moment, string deed) => Assert.Equal("", string.Join("\n", Faults(moment, deed) ?? []));

    /// Returns null if the action is not possible there.
    internal static List<string>? Faults(string name, string deed)
    {
        if (Moments.Onces.ContainsKey(name)) return SeenRecorder.Missed(name, deed);
        List<string> faults = [];
        using var session = new PlaySession();
        try
        {
            var moment = Moments.All[name];
            int owed = moment.Reach(session);
            bool isKill = deed == "kill";
            var before = Earned.Now(withRide: !deed.EndsWith("kill"));
            if (!session.Do(deed)) return null;
            if (session.FindWayHome() is { } trouble) faults.Add(trouble);
            // after leaving the game, the current ride earns nothing more (hence the remainder) and nothing is spent
            int hoped = isKill || deed == "close" ? moment.Hoped % Moments.Ride : moment.Hoped + moment.Price;
            faults.AddRange(before.Compare(Earned.Now(withRide: true), isKill || deed == "close" ? owed : owed - moment.Price, hoped));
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
    public static TheoryData<string, string> Cases => Table(
        ("galloping", ["close", "kill", "escape"]), ("paused", ["home", "close"]), ("best of all", ["escape"]), ("last heart lost", ["escape", "close"]), ("last heart falls", ["close"]),
        ("last heart lost on a slope", ["escape", "close"]),
        ("offer", ["close", "escape"]), ("hearts paid", ["close", "kill"]), ("riding on bought hearts", ["escape"]), ("film offer", ["rest 0", "rest 1"]));

    [Theory, MemberData(nameof(Cases))]
    public void Stays(string moment, string deed) => Check(moment, deed);
}

public sealed class EarnedAfterTheRideTests : EarnedTests
{
    public static TheoryData<string, string> Cases => Table(
        ("won: the show", ["kill", "taps"]), ("won once more", ["skip + skip"]), ("flower opens", ["close", "escape"]), ("doubling offered", ["close", "rest 0", "rest 2"]), ("embers doubled", ["kill"]));

    [Theory, MemberData(nameof(Cases))]
    public void Stays(string moment, string deed) => Check(moment, deed);
}

public sealed class EarnedAtHomeTests : EarnedTests
{
    public static TheoryData<string, string> Cases => Table(
        ("present", ["escape"]), ("present taken", ["kill"]), ("trophy taken", ["escape"]), ("trophy burns", ["kill"]), ("horse bought", ["escape", "kill"]), ("feast for a horse", ["shelf"]),
        ("embers in the air", ["home", "kill", "close"]), ("armour paid", ["close", "kill"]), ("decoration drops", ["kill"]), ("decoration dragged", ["kill"]));

    [Theory, MemberData(nameof(Cases))]
    public void Stays(string moment, string deed) => Check(moment, deed);
}

/// A great moment that is interrupted by something harmless comes again.
public sealed class SeenTests : EarnedTests
{
    public static TheoryData<string, string> Cases => Table(
        ("gold medal", ["tap 0", "parents"]), ("tree grows", ["close"]), ("full branch and growing tree", ["close"]), ("two full branches", ["close"]),
        ("full branch and new horse", ["close"]), ("second new horse", ["swipe"]), ("last feast", ["tap 0"]), ("last flower of all after another one", ["home"]), ("last trophy", ["home"]), ("flower at home", ["parents", "tap 0 & close"]),
        ("record at home", ["close", "arrows"]), ("horse comes home", ["arrows"]),
        ("great ride", ["skip", "close + close", "see Medal:LILY & tap 1 & escape"]), ("first burst of speed", ["close"]), ("first full of energy", ["home", "tap 0"]), ("first armour", ["escape"]),
        ("first lesson", ["escape"]), ("first way home", ["wait 3 & shelf"]), ("first present", ["close"]), ("first visit", ["escape"]), ("brush: rub", ["price", "rest 13"]), ("feed: pull", ["price"]));

    [Theory, MemberData(nameof(Cases))]
    public void Comes_again(string moment, string deed) => Check(moment, deed);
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
            var (moments, deeds) = (part.Split('/')[0].Split(','), part.Split('/')[1].Split(','));
            foreach (string moment in Moments.All.Keys.Concat(Moments.Onces.Keys).Where(it => moments.Contains("*") || moments.Contains(it)))
                foreach (string deed in PlaySession.Deeds.Where(it => deeds.Contains("*") || deeds.Contains(it)).Concat(deeds.Except([.. PlaySession.Deeds, "*"])))
                    for (int i = 0; i < (deed.Contains('*') ? 40 : 1); i++)
                    {
                        string one = deed.Replace("*", i.ToString());
                        if (Faults(moment, one) is not { } found) break;
                        tried++;
                        if (found.Exists(it => it.Contains("Moments"))) i = 99;              // the moment cannot be reached
                        faults.AddRange(found.Select(it => $"{moment} / {one}: {it}"));
                        File.AppendAllText(Environment.GetEnvironmentVariable("EARNED_LOG") ?? "/dev/null", $"{moment} / {one}: {(found.Count == 0 ? "good" : string.Join(" | ", found))}\n");
                    }
            if (tried == 0) faults.Add($"{part}: there is no such moment, or nobody can do that there");
        }
        output.WriteLine(string.Join("\n", faults));
        Assert.Empty(faults);
    }
}
