// Helpers for versions, dates, time spans and URLs.
namespace Vorel.Extensions;

public static class VersionExtensions
{
    public static Version NextMajor(this Version self, int step = 1) => Next(self, step, 0);
    public static Version NextMinor(this Version self, int step = 1) => Next(self, step, 1);
    public static Version NextBuild(this Version self, int step = 1) => Next(self, step, 2);
    public static Version NextRevision(this Version self, int step = 1) => Next(self, step, 3);

    /// <summary>Missing components count as -1.</summary>
    public static Version WithStep(this Version self, int major, int minor, int build, int revision)
    {
        ArgumentNullException.ThrowIfNull(self);
        major += self.Major;
        minor += self.Minor;
        build += self.Build;
        revision += self.Revision;
        ArgumentOutOfRangeException.ThrowIfNegative(major);
        ArgumentOutOfRangeException.ThrowIfNegative(minor);
        if (revision >= 0) return new Version(major, minor, build, revision);
        return build >= 0 ? new Version(major, minor, build) : new Version(major, minor);
    }

    // Resets the components after the incremented one to 0.
    static Version Next(Version self, int step, int part)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentOutOfRangeException.ThrowIfNegative(step);
        int[] parts = [self.Major, self.Minor, Math.Max(self.Build, 0), Math.Max(self.Revision, 0)];
        parts[part] += step;
        Array.Clear(parts, part + 1, 3 - part);
        int count = Math.Max(part + 1, self.Revision >= 0 ? 4 : self.Build >= 0 ? 3 : 2);
        return count switch
        {
            2 => new Version(parts[0], parts[1]),
            3 => new Version(parts[0], parts[1], parts[2]),
            _ => new Version(parts[0], parts[1], parts[2], parts[3]),
        };
    }
}

public static class DateTimeExtensions
{
    static readonly DateTime s_epoch = DateTime.UnixEpoch;

    public static DateTime FromUnixTimeInSeconds(this long seconds) => s_epoch.AddSeconds(seconds);
    public static DateTime FromUnixTimeInMilliseconds(this long milliseconds) => s_epoch.AddMilliseconds(milliseconds);

    /// <summary>Takes the clock value as it is, whether local or UTC.</summary>
    public static long ToUnixTime(this DateTime dateTime) => (dateTime.Ticks - s_epoch.Ticks) / TimeSpan.TicksPerSecond;
}

public static class TimeSpanExtensions
{
    public const float AverageDaysPerMonth = 30.436875f;
    public const float AverageDaysPerYear = 365.2425f;

    public static int GetTotalMonths(this TimeSpan timeSpan) => (int)(timeSpan.TotalDays / AverageDaysPerMonth);
    public static int GetTotalYears(this TimeSpan timeSpan) => (int)(timeSpan.TotalDays / AverageDaysPerYear);
}

public static class UriExtensions
{
    public static Uri Combine(this Uri self, params Uri?[]? relativeUris)
    {
        ArgumentNullException.ThrowIfNull(self);
        var result = new Uri(self.ToString());
        foreach (var relative in relativeUris ?? [])
            if (relative is not null) result = new Uri(result, relative);
        return result;
    }

    public static Uri Combine(this Uri self, params string?[]? relativePaths) =>
        self.Combine(relativePaths?.Select(static it => it is null ? null : new Uri(it, UriKind.Relative)).ToArray());
}
