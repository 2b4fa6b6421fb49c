using VelMora.Extensions;
using Vorel.Types;
using eDeviceClass = Velmora.TieredOptimizationHelper.eDeviceClass;

namespace Velmora;

/// <summary>STARFALL: stars fall onto the road ahead and bring super petals.</summary>
public class PowerupStarFallContext : PowerupProjectileContext
{
    const float MIN_SPEED_RATIO = 0.3f;

    [Stored] public MinMaxFloat m_MinSpawnRange = new(30, 45);
    [Stored] public Node? m_EffectIdleAnchor;
    [Stored] public TieredOptimizationDictionaries.OptimizedParticleSystems m_OptimizedTrails = [], m_OptimizedExplosions = [];

    readonly Stack<Particles> m_TrailPool = new(), m_ExplosionPool = new();

    public override void LowEndOptimization()
    {
        base.LowEndOptimization();
        AddToPools(eDeviceClass.LOW_END);
    }

    public override void MidEndOptimization()
    {
        base.MidEndOptimization();
        AddToPools(eDeviceClass.MID_END);
    }

    public override void HighEndOptimization()
    {
        base.HighEndOptimization();
        AddToPools(eDeviceClass.HIGH_END);
    }

    void AddToPools(eDeviceClass device)
    {
        if (m_OptimizedTrails.GetParticleSystem(device) is { } trail) m_TrailPool.Push(trail);
        if (m_OptimizedExplosions.GetParticleSystem(device) is { } explosion) m_ExplosionPool.Push(explosion);
    }

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_EffectIdleAnchor ??= Node;
        Fill(m_TrailPool);
        Fill(m_ExplosionPool);
    }

    void Fill(Stack<Particles> pool)
    {
        int stars = NbOfProjectiles;
        while (pool.Count > 0 && pool.Count <= stars / 2) pool.Push(CopyEffect(pool.Peek()));
    }

    static Particles CopyEffect(Particles effect) => Copy(effect.Node, effect.Node.Parent).Get<Particles>()!;

    // Never hands out the last one, which is the template for copies.
    static Particles? Rent(Stack<Particles> pool, Node star)
    {
        if (pool.Count == 0) return null;
        Particles effect = pool.Count > 1 ? pool.Pop() : CopyEffect(pool.Peek());
        effect.Node.SetParent(star, false);
        effect.Node.LocalPosition = Vector3.Zero;
        FadeExtensions.SetRendererAlpha(effect, 1, false);
        return effect;
    }

    void Return(Stack<Particles> pool, Particles? effect)
    {
        if (effect == null) return;
        effect.Node.SetParent(m_EffectIdleAnchor, false);
        pool.Push(effect);
    }

    public override void GenerateProjectile()
    {
        base.GenerateProjectile();
        if (CreateProjectile<FallingStar>() is not { } star) return;
        star.TrailEffect = Rent(m_TrailPool, star.Node);
        star.ExplosionEffect = Rent(m_ExplosionPool, star.Node);
        star.Initialize(m_PlayerContext, m_PetalGenerator, OnImpactDone);
        float speed = MathF.Max(FrameUpdateVariables.Speed, MIN_SPEED_RATIO * FrameUpdateVariables.MaxSpeed);
        float startOffset = Rng.Range(m_MinSpawnRange.Min, m_MinSpawnRange.Max) + star.ApproximateFallTime * speed;
        star.StartMoving(FrameUpdateVariables.CenteredPosition, startOffset);
    }

    void OnImpactDone(FallingStar star)
    {
        Return(m_TrailPool, star.TrailEffect);
        Return(m_ExplosionPool, star.ExplosionEffect);
        star.TrailEffect = star.ExplosionEffect = null;
    }
}
