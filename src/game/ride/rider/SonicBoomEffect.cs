using Vorel.Audio;
using Vorel.Utilities;

namespace Velmora;

/// <summary>A happy horse that reaches top speed sends out a ring that sweeps obstacles away.</summary>
public sealed class SonicBoomEffect : Component, ITieredOptimization
{
    [Stored] public PlayerController? m_Player;
    [Stored] public Particles? m_ParticleRing;
    [Stored] public SphereCollider m_SphereCollider = null!;
    [Stored] public Sound? m_SonicBoomSFX;
    [Stored] public float m_RippleTime = 1.5f;

    readonly Timer m_Timer = new();
    bool m_ParticlesEnabled = true;

    protected override void OnCreated()
    {
        m_SphereCollider.Enabled = false;
        TieredOptimizationHelper.Optimize(this);
        m_Timer.OnUpdate = () => m_SphereCollider.Radius += Time.Delta * (m_ParticleRing?.StartSpeed.Max ?? 0);
        m_Timer.OnDone = () => m_SphereCollider.Enabled = false;
    }

    public void PlayEffect()
    {
        AudioManager.Current?.PlaySFX(m_SonicBoomSFX);
        if (m_ParticlesEnabled) m_ParticleRing?.Play();
        m_Timer.Start(m_RippleTime);
        m_SphereCollider.Radius = m_ParticleRing?.Radius ?? 1;
        m_SphereCollider.Enabled = true;
    }

    [Pausable] protected override void OnLateFrame() => m_Timer.Update();

    public void HighEndOptimization() { }
    public void MidEndOptimization() { }
    public void LowEndOptimization() => m_ParticlesEnabled = false;
    public void LowEndAndroidOptimization() => m_ParticlesEnabled = false;
}

/// <summary>Destroys the obstacles that the ring touches. Sits beside its sphere collider.</summary>
[Requires(typeof(KinematicBody))]
public sealed class SonicBoomCollider : Component
{
    protected override void OnContact(Collider mine, Collider other)
    {
        if (other.IsTrigger && other.Node.Tag == PathItemCollision.Tag && other.Node.Get<PathItemCollision>()?.PathItem is LethalObstacle obstacle)
            obstacle.DestroyObstacle(false);
    }
}

/// <summary>Follows a jumping horse on the ground and notifies the items there that they were jumped over.</summary>
[Requires(typeof(KinematicBody), typeof(BoxCollider))]
public sealed class JumpDetectionCollider : Component
{
    eCharacterId m_CharacterId = eCharacterId.LILY;
    BoxCollider? box;

    BoxCollider Box => box ??= Node.Get<BoxCollider>()!;

    public void Initialize(eCharacterId characterId)
    {
        m_CharacterId = characterId;
        SetEnabled(false);
    }

    public void SetEnabled(bool isEnabled) => Box.Enabled = isEnabled;
    public void UpdatePosition(System.Numerics.Vector3 position) => Node.Position = position;

    protected override void OnContact(Collider mine, Collider other)
    {
        if (other.IsTrigger && other.Node.Tag == PathItemCollision.Tag) other.Node.Get<PathItemCollision>()?.PathItem?.OnJumped(m_CharacterId);
    }
}
