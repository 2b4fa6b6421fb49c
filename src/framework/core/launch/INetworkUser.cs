namespace Vorel.Initialization.Launch;

/// <summary>The parts of the player's network record that startup and test groups need.
/// The network registers it as a service once the record is loaded.</summary>
public interface INetworkUser
{
    int TotalNbInstall { get; }
    void BuildUserProperties();
    void LogInitEvents();
}
