using VelMora.Extensions;

namespace Velmora;

/// <summary>Animates an ember reward: it bounces, moves to the center, grows, shakes and bursts into sparks that fly to the counter.</summary>
public class EmberScaleAndBounce : Component
{
    const int ShakeCount = 10;
    const float ShakeRandomness = 90;
    static readonly Vector3 FX_OFFSET = new(0, 0, -5);

    [Stored] public Node? m_CenteredTransform, m_GlowShine;
    [Stored] public Particles? m_EmberParticles, m_ExplosionParticles;
    [Stored] public SteeredParticles? m_ParticleSteering;
    [Stored] public float m_GlowTime, m_GrowShakeTime, m_ExplodeTime;
    [Stored] public Vector3 m_GlowScale, m_GrowScale, m_Shake, m_ExplodeScale;

    BouncyScale? m_Bounce;
    float m_MoveTime, m_FadeTime = 0.4f;
    Node? m_SteeringTarget;
    Action? m_OnExplode, m_OnFirstparticleReached, m_OnLastParticleReached, m_OnScaleAndShake;

    protected override void OnCreated() => m_GlowShine?.LocalScale = Vector3.Zero;

    public void StartBouncyScale(BouncyScale bounce, float moveTime, float fadeTime, Node? steeringTarget,
        Action? onExplode, Action? onFirstParticleReached, Action? onLastParticleReached, Action? onScaleAndShake)
    {
        m_Bounce = bounce;
        m_MoveTime = moveTime;
        m_FadeTime = fadeTime;
        m_SteeringTarget = steeringTarget;
        m_OnExplode = onExplode;
        m_OnFirstparticleReached = onFirstParticleReached;
        m_OnLastParticleReached = onLastParticleReached;
        m_OnScaleAndShake = onScaleAndShake;
        bounce.StartBounce(OnBounceDone);
    }

    void OnBounceDone()
    {
        if (m_Bounce == null) return;
        Node reward = m_Bounce.Node;
        Vector3 angles = reward.LocalAngles;
        Tween.Rotate(reward, new(DeltaAngleToZero(angles.X), DeltaAngleToZero(angles.Y), DeltaAngleToZero(angles.Z)), m_MoveTime).With(Ease.Linear);
        MoveToPosition(reward, m_CenteredTransform?.Position ?? reward.Position, m_MoveTime, GrowAndShake);
    }

    static float DeltaAngleToZero(float angle) => angle > 180 ? 360 - angle : -angle;

    public void MoveToPosition(Node obj, Vector3 position, float time, Action? onComplete) =>
        Tween.Move(obj, position with { Z = obj.Position.Z }, time).With(Ease.Linear).OnComplete(() => onComplete?.Invoke());

    void GrowAndShake()
    {
        if (m_Bounce == null) return;
        Node reward = m_Bounce.Node;
        Tween.Scale(reward, m_GrowScale, m_GrowShakeTime).With(Ease.Linear).OnComplete(Explode);
        Tween.Shake(reward, MathF.Max(m_Shake.X, MathF.Max(m_Shake.Y, m_Shake.Z)), m_GrowShakeTime, ShakeCount, ShakeRandomness);
        Pending.Take(ref m_OnScaleAndShake)?.Invoke();
    }

    void Explode()
    {
        m_OnExplode?.Invoke();
        if (m_Bounce != null) Tween.Scale(m_Bounce.Node, m_ExplodeScale, m_ExplodeTime).With(Ease.OutQuad);
        Vector3 position = Node.Position + FX_OFFSET;
        if (m_GlowShine != null)
        {
            m_GlowShine.Position = position;
            Tween.Scale(m_GlowShine, m_GlowScale, m_GlowTime).With(Ease.OutQuad);
            Run(FadeExtensions.FadeRenderer(m_GlowShine.Find<Renderer>(), 0, m_FadeTime));
        }
        if (m_ExplosionParticles != null)
        {
            m_ExplosionParticles.Node.Position = position;
            m_ExplosionParticles.Play();
        }
        m_EmberParticles?.Play();
        m_ParticleSteering?.Initialize(m_SteeringTarget?.Position ?? Vector3.Zero, false, _ => Pending.Take(ref m_OnFirstparticleReached)?.Invoke(),
            _ => Pending.Take(ref m_OnLastParticleReached)?.Invoke(), null);
    }
}
