using System.Reflection;
using Engine;

namespace Velmora.Tests.Game.Track;

/// The shipped items of the road, without a ride around them.
sealed class TrackFixture : IDisposable
{
    static readonly string[] modules = ["ObstacleTemplates", "HarmlessTemplates", "PickupTemplates", "TrackMaterials", "Cameras"];

    public readonly Headless Game = Headless.Start(options => options.Stage =
        [new EmptyStage(), .. StageModule.Of(Assembly.Load("Velmora.Stage")).Where(module => modules.Contains(module.GetType().Name))]);

    public TrackFixture()
    {
        ObstacleManager.Instance.Initialize();
        FrameUpdateVariables.CurrentBiomeId = eBiomeId.EVERBLOOM_WOODS;
        FrameUpdateVariables.InitializeSpeeds(20, 20);
    }

    public void Dispose() => Game.Dispose();

    public static T CreateGenerator<T>() where T : PathItemGenerator, new()
    {
        var it = new Node(typeof(T).Name).Add<T>();
        it.m_ItemAnchor = new Node("Items");
        return it;
    }

    /// A rider's context with nothing but hearts.
    public static PlayerContext CreateRider()
    {
        var rider = new Node("Rider").Add<PlayerContext>();
        rider.m_HealthUI = new Node("Hearts").Add<HealthUIController>();
        return rider;
    }

    public static void Advance(float distance)
    {
        FrameUpdateVariables.DeltaMovement = new(0, 0, distance);
        FrameUpdateVariables.TransversalMovement = new(0, 0, distance);
        FrameUpdateVariables.UpdateMovementListeners();
    }
}
