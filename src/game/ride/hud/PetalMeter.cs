using Engine;
using Vorel.Sprites;
using Vorel.Types;

namespace Velmora;

/// Counts the petals of this ride and knows when they are enough.
public class PetalUIController : Component
{
    [Stored] public PetalUIDisplay? m_PetalUIDisplay;
    [Stored] public Particles? m_PetalPickupEffect, m_PayoffPetalPickupEffect;
    [Stored] public MinMaxInt m_PetalEffectBurstRange = new(5, 10);

    public int PetalsCollected { get; set; }
    public int PetalGoal => RideDefinition.PetalGoal;
    public float PetalMultiplier { get; protected set; } = 1;
    public bool RequestRewardAdCache { get; set; }
    public RideDefinition RideDefinition { get; protected set; } = null!;
    public void Initialize(PlayerContext playerContext, Node? effectAnchor) { }
    public void OnPetalHit(Petal petalItem) { }
    public void PlayPayoffPetals() { }
}

public class PetalUIDisplay : Component
{
    [Stored] public PetalMeter? m_PetalMeter;
}

public class PetalMeter : Component
{
    [Record]
    public struct sFlowerRatio
    {
        [Stored] public float Ratio;
        [Stored] public VorelSprite? PreviousSprite, Sprite;
    }

    public void Initialize(int petalCount, int petalGoal, float petalMultiplier) { }
    public void UpdateMeter(int petalCount, int petalGoal) { }
    public void Show() { }
    public void Hide() { }
    public void RideIntro() { }
    public void EndRideIntro() { }
}
