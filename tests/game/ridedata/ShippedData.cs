using Vorel.Configurations;

namespace Velmora.Tests.Game;

/// What a ride reads, as it comes with the game.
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
