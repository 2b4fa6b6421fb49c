using Vorel.Patterns.GameEvents;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Shakes when the rider comes near. Half of them then fall across the lane.</summary>
public class FallingObstacle : TimeToReachObstacle
{
    public enum eFallingType { FALL, SHAKE }

    const string ShakeClip = "Shake", FallClipFormat = "ShakeAndFall{0}";
    const float FallTimeAdjustment = -0.2f;           // it lands slightly before its clip ends

    [Stored] public AnimationPlayer? m_Animation;
    [Stored] public Particles? m_FallParticles;
    [Stored] public Node? m_Parent, m_PositionAnchor, m_RotationAnchor;
    [Stored] public string m_SideIdentifier = "";
    [Stored] public float m_FallingOffset = 1, m_NoMoveOffset;
    [Stored] public Vector3 m_StartRotation;
    [Stored] public List<Sound> m_ShakeSFXs = [];
    [Stored] public Sound? m_ImpactSFX;

    protected eFallingType m_State;
    protected override Node Body => m_PositionAnchor ?? base.Body;              // stays upright when the skin falls over
    readonly Timer m_FallTimer = new();
    string m_FallClip = "";
    float fallDuration;

    public override void Initialize()
    {
        base.Initialize();
        m_FallTimer.OnDone = OnObstacleFallen;
        m_FallClip = string.Format(FallClipFormat, m_SideIdentifier);
        fallDuration = m_Animation?.LengthOf(m_FallClip) ?? 0;
    }

    public override void LoadSkin(Node parent)
    {
        base.LoadSkin(m_Parent ?? parent);
        if (m_Skin is FallingObstacleSkin { m_FallParticles: { } particles }) m_FallParticles = particles;
    }

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        m_State = (eFallingType)Rng.Range(0, 2);
        m_FallTimer.Stop();
        m_Animation?.Stop();
        if (m_PositionAnchor != null)
            m_PositionAnchor.LocalPosition = m_PositionAnchor.LocalPosition with { X = m_State == eFallingType.FALL ? m_FallingOffset : m_NoMoveOffset };
        if (m_RotationAnchor != null) m_RotationAnchor.Angles = m_StartRotation;
        base.Reposition(worldPosition, direction, laneOffset);
    }

    protected override void UpdateTimeValues()
    {
        base.UpdateTimeValues();
        if (fallDuration > 0) m_TimeThreshold = fallDuration;
    }

    protected override void TriggerObstacle()
    {
        base.TriggerObstacle();
        PlaySound(m_ShakeSFXs);
        if (m_Animation == null || fallDuration <= 0) return;
        if (m_State == eFallingType.SHAKE)
        {
            m_Animation.Play(ShakeClip);
            return;
        }
        m_Animation.Play(m_FallClip);
        m_FallTimer.Start(fallDuration + FallTimeAdjustment);
    }

    public override void OnPlayerDisplacement(Vector3 movementVector)
    {
        base.OnPlayerDisplacement(movementVector);
        m_FallTimer.Update();
    }

    public void OnObstacleFallen()
    {
        GameEvents.Fire(CustomGameEvent.OnDynamicObstacleTriggered, this);
        PlaySound(m_ImpactSFX);
        PlayDebris(m_FallParticles);
    }
}

public class FallingObstacleSkin : LethalObstacleSkin
{
    [Stored] public Particles? m_FallParticles;
}
