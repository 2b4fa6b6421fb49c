using Engine;
using Vorel.Patterns.States;

namespace Velmora;

/// The rider's run state: speed, hearts, hits, and what the horse touches.
public sealed partial class PlayerContext : Context
{
    public event Action<string>? OnSegmentStarted;

    public RideDefinition RideDefinition { get; private set; } = null!;
    public PlayerSFXController PlayerSFXController => null!;
    public InGameEmberUI EmberUI => null!;
    public PetalUIController PetalUI => null!;
    public PowerupContext? PowerupContext => null;
    public float CurrentTime { get; private set; }
    public float CurrentSpeedRatio { get; set; }
    public float RatioForTopSpeed { get; set; } = 1;
    public int PlayerHealth => 3;
    public int ExtraHealth => 0;
    public bool IsUpdatingHealth { get; set; }
    public int PetalsCollected { get; set; }
    public int EmbersCollected => 0;
    public string CurrentSegmentName { get; private set; } = "";
    public bool IsInvincible => false;
    public bool IsRespawning { get; set; }
    public bool IsEndOfRunState => false;
    public bool IsPowerupActive => true;
    public bool IsInTopSpeedState => false;

    public void OnPathItemCollision(PathItem item) => OnSegmentStarted?.Invoke("");
    public void SetInvincibility() { }
    public void ToggleInvincibility(bool isInvincible) { }
    public float GetMaxSpeedScale(string key) => 1;
    public void SetMaxSpeedScale(string key, float scale) { }
    public void RefreshPowerupDisplay(float fillRatio) { }
    public void TriggerPowerup() { }
}
