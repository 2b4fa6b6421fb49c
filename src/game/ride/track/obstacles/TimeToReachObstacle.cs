namespace Velmora;

/// <summary>Triggers just before the rider arrives. It is timed by the ride's movement, so it waits while the rider stands still.</summary>
public class TimeToReachObstacle : LethalObstacle
{
    [Stored] public float m_MinSpeedMultiplier = 1, m_MaxSpeedMultiplier = 1;

    protected float m_TimeToReachObstacle, m_TimeThreshold = 1.5f, m_CurrentDistance;
    protected bool m_HasTriggered = true;             // inactive until it has been placed

    public override void Initialize()
    {
        base.Initialize();
        FrameUpdateVariables.OnMovementUpdated -= OnPlayerDisplacement;
        FrameUpdateVariables.OnMovementUpdated += OnPlayerDisplacement;
    }

    /// <summary>Unsubscribes here too: an obstacle that was never on the road gets no OnDestroyed.</summary>
    public override void Clean()
    {
        base.Clean();
        FrameUpdateVariables.OnMovementUpdated -= OnPlayerDisplacement;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        FrameUpdateVariables.OnMovementUpdated -= OnPlayerDisplacement;
    }

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        base.Reposition(worldPosition, direction, laneOffset);
        m_CurrentDistance = FrameUpdateVariables.FindDistanceFromCentre(Node.Position);
        m_HasTriggered = false;
    }

    /// <summary>Nothing more starts to fall during the celebration.</summary>
    protected internal override void FireDespawnEvents()
    {
        base.FireDespawnEvents();
        m_HasTriggered = true;
    }

    public virtual void OnPlayerDisplacement(Vector3 movementVector)
    {
        m_CurrentDistance -= FrameUpdateVariables.DeltaMovement.Length();
        if (m_HasTriggered || m_IsHit) return;        // nothing left to do once it is destroyed
        UpdateTimeValues();
        LerpTimeThresholdOnSpeed();
        TryTriggerObstacle();
    }

    protected virtual void UpdateTimeValues() => m_TimeToReachObstacle = m_CurrentDistance / FrameUpdateVariables.Speed;

    protected virtual void LerpTimeThresholdOnSpeed() =>
        m_TimeThreshold *= Maths.Lerp(m_MinSpeedMultiplier, m_MaxSpeedMultiplier, FrameUpdateVariables.Speed / FrameUpdateVariables.MaxSpeed);

    protected virtual void TryTriggerObstacle()
    {
        if (m_TimeToReachObstacle < m_TimeThreshold) TriggerObstacle();
    }

    protected virtual void TriggerObstacle() => m_HasTriggered = true;
}
