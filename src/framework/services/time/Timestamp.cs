using Vorel.Extensions;
using Vorel.Ntp;

namespace Vorel.Downloads.Requests;

/// <summary>Unix timestamps come from the device clock, dates from <see cref="ValidatedTime"/>.</summary>
public static class Timestamp
{
    public static double GetUnixTimestamp() => Time.Utc.ToUnixTime();
    public static double GetUnixTimestampUnTruncated() => GetUnixTimestamp();
    public static double GetUnixTimestampMilliseconds() => (Time.Utc - DateTime.UnixEpoch).Ticks / TimeSpan.TicksPerMillisecond;

    public static DateTime GetDateTime() => ValidatedTime.UtcTime.Date;
    public static DateTime GetUTCDateTime() => ValidatedTime.UtcTime;
}
