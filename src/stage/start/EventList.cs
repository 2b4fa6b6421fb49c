using Vorel.Analytics.Debugging;

namespace Velmora.Stage;

/// <summary>The window that lists everything the game reports: `velmora --events`.</summary>
sealed class EventList : StageModule
{
    public override void Register(Catalogue catalogue) =>
        catalogue.Template("Prefabs/TelemetryConsole", () => new Node("TelemetryConsole").Add<TelemetryConsole>().Node);
}
