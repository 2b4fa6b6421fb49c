namespace Velmora;

/// <summary>A power that fires projectiles at even intervals while it lasts.</summary>
public abstract class PowerupProjectileContext : TimeBasedPowerupContext
{
    const float MinInterval = 0.1f;
    const int MaxProjectiles = 100;

    [Stored] public Projectile? m_SourceProjectile;

    protected int m_NbFiredProjectiles;
    float m_DelayBetweenProjectiles;

    public float ProjectileSpeed => GetFloatProperty("ProjectileSpeed", 60);
    public float DistanceCoveredByProjectile => GetFloatProperty("DistanceCoveredByProjectile", 200);
    public int NbOfProjectiles =>
        (int)MathF.Min(MathF.Round(PowerupDuration / MathF.Max(GetFloatProperty("TimeBetweenProjectiles", 3.33f), MinInterval)), MaxProjectiles);
    public float DelayBetweenProjectiles => m_DelayBetweenProjectiles;
    public bool HasFiredAllProjectiles => m_NbFiredProjectiles >= NbOfProjectiles;

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        if (m_SourceProjectile != null) m_SourceProjectile.Node.Active = false;
        m_DelayBetweenProjectiles = PowerupDuration / NbOfProjectiles;               // infinite for none: no second shot
    }

    public override void OnTransitionInitialize()
    {
        base.OnTransitionInitialize();
        DestroyProjectiles(true);
    }

    public override void StartPowerup()
    {
        base.StartPowerup();
        m_NbFiredProjectiles = 0;
    }

    public override void StopPowerup()
    {
        base.StopPowerup();
        DestroyProjectiles(false);
    }

    public virtual void GenerateProjectile()
    {
        m_NbFiredProjectiles++;
        PlayRandomSFX();
    }

    public T? CreateProjectile<T>() where T : Projectile
    {
        if (m_SourceProjectile == null) return null;
        Node copy = Copy(m_SourceProjectile.Node, Node);
        if (copy.Get<T>() is { } shot) return shot;
        Destroy(copy);
        return null;
    }

    public void DestroyProjectiles(bool immediate)
    {
        foreach (Projectile shot in Node.FindAll<Projectile>(true))
            if (shot != m_SourceProjectile) shot.DestroyProjectile(immediate);
    }
}

public class PowerupProjectileLoopState : TimeBasedPowerupLoopState
{
    PowerupProjectileContext? m_ProjectileContext;
    float m_CurrentTime;

    PowerupProjectileContext ProjectileContext => m_ProjectileContext ??= (PowerupProjectileContext)Power;

    public override void OnBegin()
    {
        base.OnBegin();
        m_CurrentTime = 0;
        ProjectileContext.GenerateProjectile();
    }

    public override void UpdateState()
    {
        base.UpdateState();
        m_CurrentTime += Time.Delta;
        if (m_CurrentTime < ProjectileContext.DelayBetweenProjectiles) return;
        ProjectileContext.GenerateProjectile();
        m_CurrentTime -= ProjectileContext.DelayBetweenProjectiles;
    }

    public override void OnEnd()
    {
        base.OnEnd();
        if (!ProjectileContext.HasFiredAllProjectiles) ProjectileContext.GenerateProjectile();
    }
}

/// <summary>FIRE: fireballs roll down the horse's lane and break what lies there.</summary>
public class PowerupFireProjectileContext : PowerupProjectileContext
{
    const float START_OFFSET = 2;

    public override void GenerateProjectile()
    {
        base.GenerateProjectile();
        var shot = CreateProjectile<PathProjectile>();
        shot?.Initialize(m_PlayerContext);
        PlayRandomSFX();
        shot?.StartMoving(FrameUpdateVariables.CenteredPosition, START_OFFSET,
            m_CharacterBehaviour.CurrentLaneOffset, DistanceCoveredByProjectile, ProjectileSpeed);
    }
}
