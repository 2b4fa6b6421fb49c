using Vorel.Patterns.GameEvents;
using Vorel.Types;

namespace Velmora;

/// <summary>A spot on the road that an asteroid is about to hit.</summary>
public class AsteroidObstacle : TimeToReachObstacle
{
    public const float ASTEROID_FLY_TIME = 2;

    [Stored] public MinMaxFloat m_FallingBuffer;
    [Stored] public Asteroid? m_Asteroid;
    [Stored] public List<Sound> m_AsteroidSFXs = [];

    public override void LoadSkin(Node parent) => base.LoadSkin(m_Asteroid?.Node ?? parent);

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        m_Asteroid?.StopFalling();
        base.Reposition(worldPosition, direction, laneOffset);
        if (m_Skin != null) m_Skin.Node.Active = false;
        EnableCollider(false);
    }

    protected override void UpdateTimeValues()
    {
        base.UpdateTimeValues();
        m_TimeThreshold = m_FallingBuffer.GetRandomValue() + ASTEROID_FLY_TIME;
    }

    protected override void TriggerObstacle()
    {
        base.TriggerObstacle();
        if (m_Skin != null) m_Skin.Node.Active = true;
        m_Asteroid?.StartFalling(m_Item.Position, OnAsteroidLanded);
    }

    public void OnAsteroidLanded()
    {
        if (m_IsHit) return;                          // destroyed before it landed
        (m_Skin as AsteroidObstacleSkin)?.ShakeObject();
        GameEvents.Fire(CustomGameEvent.OnDynamicObstacleTriggered, this);
        PlaySound(m_AsteroidSFXs);
        PlayDebris(m_OnCollisionSystem);
        EnableCollider(true);
    }

    public override void OnDespawnEvent()
    {
        m_Asteroid?.StopFalling();
        base.OnDespawnEvent();
    }
}

/// <summary>Flies from high ahead of the rider to its target.</summary>
public class Asteroid : Component
{
    [Stored] public Vector3 m_StartingPosition = new(0, 100, 500);
    [Stored] public float m_MaxHorizontalOffset = 100, m_Speed = 200;
    [Stored] public Particles? m_Trail;

    Vector3 m_TargetPosition;
    Action? m_OnImpact;

    public void StartFalling(Vector3 target, Action onImpact)
    {
        StopFalling();
        (m_TargetPosition, m_OnImpact) = (target, onImpact);
        Node.Position = FrameUpdateVariables.CenteredPosition + m_StartingPosition
            + new Vector3(Rng.Range(-m_MaxHorizontalOffset, m_MaxHorizontalOffset), 0, 0);
        FrameUpdateVariables.OnMovementUpdated += Fall;
        if (m_Trail == null) return;
        m_Trail.Enabled = true;
        m_Trail.Play();
    }

    /// <summary>Does nothing after the asteroid has landed.</summary>
    public void StopFalling()
    {
        FrameUpdateVariables.OnMovementUpdated -= Fall;
        m_Trail?.Stop();
    }

    void Fall(Vector3 movement)
    {
        Vector3 offset = m_TargetPosition - Node.Position;
        float step = m_Speed * Time.Delta;
        if (offset.Length() > step)
        {
            Node.Position += offset.Normalized() * step;
            return;
        }
        StopFalling();
        Node.Position = m_TargetPosition;
        m_OnImpact?.Invoke();
    }

    protected override void OnDestroyed() => FrameUpdateVariables.OnMovementUpdated -= Fall;
}

/// <summary>Shakes briefly after landing.</summary>
public class AsteroidObstacleSkin : LethalObstacleSkin
{
    [Stored] public Node? m_Item;
    [Stored] public MinMaxFloat m_ShakeInensity;
    [Stored] public float m_Time = 1;

    bool m_IsShaking;
    float m_CurrentTime;
    Vector3 m_StartLocalPosition;

    public void ShakeObject()
    {
        if (m_Item == null) return;
        m_CurrentTime = m_Time;
        if (!m_IsShaking) m_StartLocalPosition = m_Item.LocalPosition;
        m_IsShaking = true;
    }

    [Pausable] protected override void OnFrame()
    {
        if (!m_IsShaking || m_Item == null) return;
        m_CurrentTime -= Time.Delta;
        m_IsShaking = m_CurrentTime >= 0;
        m_Item.LocalPosition = m_StartLocalPosition;
        if (m_IsShaking)
            m_Item.LocalPosition += new Vector3(m_ShakeInensity.GetRandomValue(), m_ShakeInensity.GetRandomValue(), m_ShakeInensity.GetRandomValue());
    }
}
