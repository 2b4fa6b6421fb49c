using System.Globalization;
using Engine;
using Vorel.Advertisements.PlayTime;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Promotion;

public sealed class PlayTimeTests : IDisposable
{
    readonly string folder = Directory.CreateTempSubdirectory("playtime").FullName;
    public void Dispose() => Directory.Delete(folder, true);

    /// Starts the game on that day and returns what is then on record.
    string Launch(string day, int minutes = 0)
    {
        using var game = Headless.Start(options => options.SaveFolder = folder);
        game.Now = DateTime.SpecifyKind(DateTime.Parse(day + " 12:00", CultureInfo.InvariantCulture), DateTimeKind.Local).ToUniversalTime();
        PlayTimeTrackerEvents.Initialize();
        for (int i = 0; i < minutes; i++) PlayTimeTrackerEvents.UpdatePlayTimeTelemetry();
        var tracking = PlayTimeTrackerEvents.PlayTimeTracking!;
        SaveManager.Instance.Save("FirstLaunch", 0);
        SaveManager.Instance.Save();
        return $"{tracking.TotalPlaytime} min, {tracking.ActiveDays} days, {tracking.ActiveCalendarMonths} months, {tracking.Active30DayMonths} periods, {tracking.SessionsCurrentInstall} sessions";
    }

    [Fact]
    public void Days_months_and_launches_are_counted()
    {
        Assert.Equal("5 min, 1 days, 1 months, 1 periods, 1 sessions", Launch("2027-01-31", 5));
        Assert.Equal("5 min, 1 days, 1 months, 1 periods, 2 sessions", Launch("2027-01-31"));
        Assert.Equal("6 min, 2 days, 2 months, 1 periods, 3 sessions", Launch("2027-02-01", 1));
        Assert.Equal("6 min, 3 days, 3 months, 1 periods, 4 sessions", Launch("2027-03-02"));
        Assert.Equal("6 min, 4 days, 3 months, 2 periods, 5 sessions", Launch("2027-03-03"));
    }

    [Fact]
    public void A_period_runs_on_over_the_end_of_a_leap_year()
    {
        Launch("2028-12-20");
        Assert.Contains("1 periods", Launch("2029-01-19"));
        Assert.Contains("2 periods", Launch("2029-01-20"));
    }
}
