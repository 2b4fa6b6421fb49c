using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Events of a ride. A listener has a method with the event's name, which takes the sender and the arguments listed here.</summary>
public sealed class CustomGameEvent : GameEvent
{
    public static readonly CustomGameEvent OnLightningObstacleStruck = new();
    public static readonly CustomGameEvent OnDynamicObstacleTriggered = new();
    public static readonly CustomGameEvent GenerateHiddenEmber = new();        // position, direction of the road
    public static readonly CustomGameEvent OnEndOfBiomeInitiated = new();       // depth at which its road ends; without it, the rider is there
    public static readonly CustomGameEvent OnPortalCollision = new();
    public static readonly CustomGameEvent OnRespawnRequired = new();          // depth to respawn at
    public static readonly CustomGameEvent OnRespawned = new();
    public static readonly CustomGameEvent OnBreakAwayInitiated = new();
    public static readonly CustomGameEvent OnCameraObstacleHit = new();        // the obstacle
    public static readonly CustomGameEvent TriggerHeavyLanding = new();
    public static readonly CustomGameEvent OnHeavyLanding = new();
    public static readonly CustomGameEvent OnHillSlideFailed = new();
    public static readonly CustomGameEvent OnSpeedBurstTriggered = new();      // brush
    public static readonly CustomGameEvent OnItemCollected = new();            // collectible, horse, amount (petals, embers)
    public static readonly CustomGameEvent OnObstacleJumped = new();           // obstacle, biome, horse; same for the next three
    public static readonly CustomGameEvent OnObstacleHit = new();
    public static readonly CustomGameEvent OnChasmHit = new();
    public static readonly CustomGameEvent OnObstacleDestroyed = new();
    public static readonly CustomGameEvent OnSegmentCompleted = new();         // segment name
    public static readonly CustomGameEvent OnBiomeCompleted = new();           // biome, horse
    public static readonly CustomGameEvent OnRunCompleted = new();             // horse, success, endless, petals

    static CustomGameEvent() { }
}
