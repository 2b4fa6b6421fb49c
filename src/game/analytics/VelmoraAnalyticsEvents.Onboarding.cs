namespace Velmora.Analytics;

/// <summary>Events for the steps of the first ride, each with its duration.</summary>
public static partial class VelmoraAnalyticsEvents
{
    static readonly List<int> _ftuxStepDuration = [];

    public static void StartFtuxEvent(string? ftuxType) => LogEvent("StartFTUX", new() { ["ftux_name"] = ftuxType ?? "" });

    public static void CompleteFTUXStepEvent(string? ftuxType, string stepName)
    {
        int sinceStart = ElapsedSeconds, stepDuration = sinceStart - _ftuxStepDuration.Sum();
        _ftuxStepDuration.Add(stepDuration);
        LogEvent("CompleteFTUXStep", new()
        {
            ["ftux_name"] = ftuxType ?? "",
            ["step_detail"] = stepName,
            ["duration_from_previous_step"] = Text(stepDuration),
            ["duration_from_ftux_start"] = Text(sinceStart),
        });
    }

    public static void CompleteFTUXEvent(string? ftuxType) =>
        LogEvent("CompleteFTUX", new() { ["ftux_name"] = ftuxType ?? "", ["duration"] = Text(ElapsedSeconds) });
}
