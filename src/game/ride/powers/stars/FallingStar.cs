using VelMora.Extensions;
using Vorel.Audio;
using Vorel.Types.Coroutines;

namespace Velmora;

/// <summary>Falls from high above onto a lane ahead of the rider and leaves a super petal there.</summary>
public class FallingStar : Projectile
{
    const float FADE_IN_TIME = 0.4f, IMPACT_TIME = 1.4f, FADE_SHARE = 0.6f, SHRINK_SHARE = 0.2f;
    static readonly Vector3 RING_END_SCALE = new(12, 0, 12);

    [Stored] public Vector3 m_StartingPosition = new(0, 100, 500);
    [Stored] public float m_MaxHorizontalOffset = 100;
    [Stored] public Node m_Star = null!, m_Ring = null!;
    [Stored] public Sound? m_LandingSFX;

    Particles? m_Trail, m_Explosion;
    PetalGenerator? m_PetalGenerator;
    Vector3 m_TargetPosition;
    bool m_HasReachedTarget;
    Action<FallingStar>? m_OnImpactDone;
    Renderer[]? m_Renderers;

    /// <summary>Both effects are borrowed from the power.</summary>
    public Particles? TrailEffect { get => m_Trail; set => m_Trail = value; }
    public Particles? ExplosionEffect { get => m_Explosion; set => m_Explosion = value; }
    public Renderer[] Renderers => m_Renderers ??= Node.FindAll<Renderer>(true);
    public float ApproximateFallTime => EffectiveSpeed > 0 ? Vector3.Distance(Node.Position, FrameUpdateVariables.CenteredPosition) / EffectiveSpeed : 0;

    public void Initialize(PlayerContext owner, PetalGenerator? petalGenerator, Action<FallingStar>? onImpactDone)
    {
        Initialize(owner);
        (m_PetalGenerator, m_OnImpactDone) = (petalGenerator, onImpactDone);
        Node.Position = FrameUpdateVariables.CenteredPosition + m_StartingPosition
            + new Vector3(Rng.Range(-m_MaxHorizontalOffset, m_MaxHorizontalOffset), 0, 0);
    }

    public void StartMoving(Vector3 startPosition, float startOffset)
    {
        m_LaneOffset = PathMeshGenerator.LANE_TO_LANE_DISTANCE * Rng.Range(-1, 2);
        m_TargetPosition = GetPosition(FrameUpdateVariables.PathPointIndexAheadOf(startPosition, ref startOffset, 0));
        m_Ring.Active = false;
        StartMoving();
        m_Trail?.Play();
        this.StartStoppableCoroutine(FadeExtensions.FadeInRenderer(Renderers, FADE_IN_TIME), true);
    }

    protected override void OnMovementUpdated(Vector3 displacement)
    {
        if (m_HasReachedTarget) return;
        float step = EffectiveSpeed * Time.Delta;
        Vector3 offset = m_TargetPosition - Node.Position;
        if (offset.Length() <= step) Land();
        else Node.Position += offset.Normalized() * step;
    }

    void Land()
    {
        Node.Position = m_TargetPosition;
        m_HasReachedTarget = true;
        m_PetalGenerator?.SpawnPetal(m_TargetPosition, SegmentLaneCell.eType.PETAL_SUPER);
        m_Trail?.Stop();
        m_Explosion?.Play();
        AudioManager.Current?.PlaySFX(m_LandingSFX);
        m_Ring.Active = true;
        this.StartStoppableCoroutine(FadeExtensions.FadeRenderer(Renderers, 0, IMPACT_TIME * FADE_SHARE), true);
        Tween.Scale(m_Star, Vector3.Zero, IMPACT_TIME * SHRINK_SHARE).With(Ease.OutCirc);
        Tween.Scale(m_Ring, RING_END_SCALE, IMPACT_TIME).With(Ease.OutQuint).OnComplete(OnImpactDone);
    }

    void OnImpactDone()
    {
        m_OnImpactDone?.Invoke(this);
        DestroyProjectile(true);
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Tween.KillAll(m_Star);
        Tween.KillAll(m_Ring);
    }
}
