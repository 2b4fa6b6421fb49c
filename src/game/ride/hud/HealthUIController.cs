using Engine;
using Vorel.Sprites;
using Vorel.UI.Components;

namespace Velmora;

/// Counts the hearts of this ride.
public class HealthUIController : Component
{
    [Stored] public PlayerHealthDisplay? m_PlayerHealthDisplay;

    public int CurrentHealth { get; protected set; } = 3;
    public int ExtraHealth { get; protected set; }
    public bool IsUpdatingHealth { get; set; } = true;
    public void Initialize(PlayerContext playerContext) { }
    public void LoseHeart() { }
    public void OnHeartCollected(Heart heart) { }
    public void ReplenishHearts(List<VorelSprite> hearts) { }
    public void RefreshHealthDisplay() { }
    public void ShowHealthDisplay(bool immediate) { }
    public void RideIntro() { }
    public void EndRideIntro() { }
}

public class PlayerHealthDisplay : UIPanel
{
    [Stored] public PlayerHealthUIElement? m_PlayerHealthUIElement;
}

public class PlayerHealthUIElement : Component;
