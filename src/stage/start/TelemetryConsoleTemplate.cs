using Vorel.Analytics.Debugging;

namespace Velmora.Stage;

/// <summary>The window that lists everything the game reports: `velmora --events`.</summary>
sealed class TelemetryConsoleTemplate : StageModule
{
    public override void Register(AssetRegistry registry) =>
        registry.AddTemplate("Prefabs/TelemetryConsole", () => new Node("TelemetryConsole").Add<TelemetryConsole>().Node);
}
