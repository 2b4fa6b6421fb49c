namespace Vorel.Analytics.GooglePlay;

/// <summary>Reports once per run where the installation came from.</summary>
public class GooglePlayTelemetry(GooglePlayInstallReferrerClient? client = null)
{
    readonly GooglePlayInstallReferrerClient _installReferrerClient = client ?? new();

    public void LogInstallReferrerDetails()
    {
        _installReferrerClient.DetailsReceived -= OnInstallReferrerDetailsReceived;
        _installReferrerClient.DetailsReceived += OnInstallReferrerDetailsReceived;
        _installReferrerClient.RequestDetails();
    }

    public static void OnInstallReferrerDetailsReceived(GooglePlayInstallReferrerDetails details)
    {
        ArgumentNullException.ThrowIfNull(details);
        VorelTelemetry.LogEvent("InstallReferral", new()
        {
            ["InstallBeginTimestampSeconds"] = details.InstallBeginTimestampSeconds.ToString(CultureInfo.InvariantCulture),
            ["InstallReferrer"] = details.InstallReferrer ?? "",
            ["ReferrerClickTimestampSeconds"] = details.ReferrerClickTimestampSeconds.ToString(CultureInfo.InvariantCulture),
        }, false);
    }
}
