using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// Loads the shipped data that a ride reads.
static class ShippedData
{
    public static void Load()
    {
        DataServerClient.IsOffline = true;
        ConfigurationManager.Instance.Initialize();
        ObstacleManager.Instance.Initialize();
        SegmentManager.Instance.Initialize();
        SegmentSequencerManager.Instance.Initialize();
        BiomeManager.Instance.Initialize();
    }
}
