using Engine;

namespace Velmora;

/// Shows how much is left of the running power-up.
public class PowerupUIController : Component
{
    [Stored] public PowerupUI? m_PowerupUI;
    [Stored] public Particles? m_PowerupPickupEffect;

    public RideDefinition RideDefinition { get; protected set; } = null!;
    public void Initialize(PlayerContext playerContext, Node? effectAnchor, int numArmors) { }
    public void OnPowerupItemHit(PowerupItem? item) { }
    public void RefreshDisplay(float fillRatio) { }
}

public class PowerupUI : Component
{
    [Record]
    public struct sPowerUpLayout
    {
        [Stored] public Node? ParentObject;
        [Stored] public float MaxRatio, WarningRatio;
    }

    public void ShowPanel() { }
    public void HidePanel() { }
    public void RideIntro() { }
    public void EndRideIntro() { }
}

public class UIMeterTransitionner : Component
{
    public void AddMaterial(Material mat) { }
    public void UpdateRenderers(Color color) { }
}
