using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Ntp;

public class ValidatedTimeConfiguration : FilterableConfiguration
{
    public override string Key => "ValidatedTime";

    public TimeSpan ErrorMargin { get; private set; } = TimeSpan.FromHours(6);
    public int RefreshInterval { get; private set; } = 300;                               // in seconds

    public override void LoadFromJsonFile(JsonFile file)
    {
        if (file.Values.GetValue<Hashtable>("ErrorMargin") is { } margin)
            ErrorMargin = new TimeSpan(margin.GetValue("Days", 0), margin.GetValue("Hours", 0), margin.GetValue("Minutes", 0), margin.GetValue("Seconds", 0));
        RefreshInterval = file.Values.GetValue("RefreshInterval", RefreshInterval);
        NtpClient.HostName = file.Values.GetValue("Host", "") ?? "";
    }
}
