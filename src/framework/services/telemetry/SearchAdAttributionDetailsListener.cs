using Vorel.Analytics.Configurations;
using Vorel.Configurations;
using Vorel.Debugging;
using Vorel.Patterns.Singleton;

namespace Vorel.Analytics.iOS;

/// <summary>Receives an attribution token that the platform sends to this node as a message.</summary>
public class SearchAdAttributionDetailsListener : SingletonComponent<SearchAdAttributionDetailsListener>
{
    VorelTelemetryWrapperConfiguration? configuration;

    protected override void Initialize()
    {
        base.Initialize();
        configuration = VorelTelemetry.Configuration;
        if (configuration.DidReceiveDataFromServer) OnServerResponseReceived(configuration);
        configuration.ServerResponseReceived += OnServerResponseReceived;
    }

    public override void Clear()
    {
        base.Clear();
        configuration?.ServerResponseReceived -= OnServerResponseReceived;
    }

    // Desktops cannot be asked for a token: it arrives by message or not at all.
    void OnServerResponseReceived(DynamicConfiguration updatedConfiguration)
    {
        if (VorelTelemetry.IsSearchAdAttributesEnabled) Devorel.Log(nameof(SearchAdAttributionDetailsListener), "Waiting for a token.");
    }

    public void AttributionTokenReceived(string token) => VorelTelemetry.AttributionTokenReceived(token);
}
