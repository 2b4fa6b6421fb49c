namespace Vorel.Initialization.Launch;

/// <summary>What start-up and test groups ask of the player's record in the house network.
/// The network registers it as a service once it has loaded the record.</summary>
public interface INetworkUser
{
    int TotalNbInstall { get; }
    void BuildUserProperties();
    void LogInitEvents();
}
