using Engine;
using Vorel.Patterns.States;

namespace Velmora;

/// The power that a horse brings to the ride.
public partial class PowerupContext : Context
{
    [Stored] public string m_PowerupId = "";
    [Stored] public bool m_DisablesHillSlides;

    public InGameCharacterBehaviour? CharacterBehaviour { get; protected set; }
    public virtual float EnhancementMultiplier => 0;
    public bool CanHillSlide => !m_DisablesHillSlides;
    public virtual void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator) { }
    public virtual void OnTransitionInitialize() { }
    public virtual void StartPowerup() { }
    public virtual void UpdatePowerup() { }
    public virtual void StopPowerup() { }
}
