using Engine;

namespace Velmora;

/// What a power-up does to an obstacle that it has touched. The obstacle tells it when it is hit and when it leaves play.
public partial class ObstacleEffect
{
    public virtual bool IsFragile => false;
    public virtual void Initialize(LethalObstacle obstacle, Node? comparableParticles) { }
    public virtual void OnHit() { }
    public virtual void ReleaseEffect() { }
}
