namespace Velmora;

/// <summary>FREEZE: cold runs down all three lanes and turns obstacles into thin ice.</summary>
public class PowerupFreezeContext : PowerupProjectileContext
{
    const float START_OFFSET = 4;

    [Stored] public PowerupObstacleEffect? m_PowerupEffect;

    public override void GenerateProjectile()
    {
        base.GenerateProjectile();
        for (int lane = 0; lane < 3; lane++)
        {
            var shot = CreateProjectile<EffectProjectile>();
            shot?.Initialize(m_PlayerContext);
            PlayRandomSFX();
            if (shot == null) continue;
            if (m_PowerupEffect != null) shot.PowerupEffect = m_PowerupEffect;
            shot.StartMoving(FrameUpdateVariables.CenteredPosition, START_OFFSET,
                PathItemGenerator.GetLaneOffset(lane), DistanceCoveredByProjectile, ProjectileSpeed);
        }
    }
}

/// <summary>Breaks nothing, but applies its effect to what it touches.</summary>
public class EffectProjectile : FireProjectile
{
    [Stored] public bool m_StopMovingOnDestroy = true;
    [Stored] public PowerupObstacleEffect? m_PowerupEffect;

    public PowerupObstacleEffect? PowerupEffect { get => m_PowerupEffect; set => m_PowerupEffect = value; }

    protected override void HandleObstacleCollision(Obstacle obstacle)
    {
        if (obstacle is LethalObstacle { HasEffect: false } lethal and not RespawnObstacle && m_PowerupEffect != null)
            lethal.OnHitByEffect(m_PowerupEffect.GetEffect());
    }

    protected override void MoveProjectile()
    {
        if (!m_IsMarkedForDestruction || !m_StopMovingOnDestroy) base.MoveProjectile();
    }
}
