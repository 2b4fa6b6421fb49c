using Vorel.Cameras;

namespace Velmora;

/// <summary>A glowing orb that faces the camera, with sparks orbiting it.</summary>
public class Ember : PathItem, ITieredOptimization
{
    const string RideCameraName = "PerspectiveCamera";
    const float MaxStartDelay = 2;

    [Stored] public SegmentLaneCell.eType m_EmberType = SegmentLaneCell.eType.EMBER;
    [Stored] public Node? m_OrbAnchor;
    [Stored] public Particles? m_OrbitingParticle, m_PlacedParticles;
    [Stored] public EmberParticle? m_LowEndParticleSystem;

    Camera? m_Camera;

    public SegmentLaneCell.eType EmberType => m_EmberType;
    public override float FadeOutTime => 0;

    public void Initialize(SegmentLaneCell.eType emberType) => m_EmberType = emberType;
    public void PlayVFX() => m_PlacedParticles?.Play();

    protected override void OnCreated()
    {
        TieredOptimizationHelper.Optimize(this);
        if (m_OrbitingParticle != null) m_OrbitingParticle.StartDelay = Rng.Range(0f, MaxStartDelay);     // keeps embers out of step
    }

    protected override void OnLateFrame()
    {
        if (m_Camera == null) m_Camera = CameraManager.Current?[RideCameraName];
        if (m_Camera != null && m_OrbAnchor != null) m_OrbAnchor.Forward = -m_Camera.Node.Forward;
    }

    public override void OnHit(bool gameOver)
    {
        base.OnHit(gameOver);
        m_OrbitingParticle?.Stop(clear: true);
    }

    public void LowEndOptimization() => ShowSparks(useParticleSystem: true);
    public void MidEndOptimization() => ShowSparks(useParticleSystem: true);
    public void HighEndOptimization() => ShowSparks(useParticleSystem: true);
    public void LowEndAndroidOptimization() => ShowSparks(useParticleSystem: false);

    void ShowSparks(bool useParticleSystem)
    {
        if (m_OrbitingParticle != null) m_OrbitingParticle.Node.Active = useParticleSystem;
        if (m_LowEndParticleSystem != null) m_LowEndParticleSystem.Node.Active = !useParticleSystem;
    }
}
