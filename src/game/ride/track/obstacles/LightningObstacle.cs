using Vorel.Patterns.GameEvents;
using Vorel.Types;
using Vorel.Utilities;

namespace Velmora;

/// <summary>Struck by lightning shortly before the rider arrives, and gone a moment later.</summary>
public class LightningObstacle : TimeToReachObstacle
{
    [Stored] public MinMaxFloat m_StrikeBuffer;
    [Stored] public LightningBolt? m_LightningBolt;
    [Stored] public Vector3 m_LightningEndOffset;
    [Stored] public float m_DestructionDelay = 0.2f;
    [Stored] public Node? m_LightningEnd;
    [Stored] public List<Sound> m_LightningSFXs = [];

    readonly Timer m_DestructionTimer = new();

    public override void Reposition(Vector3 worldPosition, Vector3 direction, Vector3 laneOffset)
    {
        m_DestructionTimer.Stop();
        base.Reposition(worldPosition, direction, laneOffset);
        if (m_LightningEnd != null) m_LightningEnd.LocalPosition = new Vector3(laneOffset.X, m_Item.LocalPosition.Y, laneOffset.Z) + m_LightningEndOffset;
    }

    protected override void UpdateTimeValues()
    {
        base.UpdateTimeValues();
        m_TimeThreshold = m_StrikeBuffer.GetRandomValue();
    }

    protected override void TriggerObstacle()
    {
        base.TriggerObstacle();
        if (m_LightningBolt != null)
        {
            m_LightningBolt.Duration = m_DestructionDelay;
            m_LightningBolt.Strike();
        }
        GameEvents.Fire(CustomGameEvent.OnLightningObstacleStruck, this);
        m_DestructionTimer.OnDone = OnDestructionTimerDone;
        m_DestructionTimer.Start(m_DestructionDelay);
    }

    public override void OnPlayerDisplacement(Vector3 movementVector)
    {
        base.OnPlayerDisplacement(movementVector);
        m_DestructionTimer.Update();
    }

    public void OnDestructionTimerDone()
    {
        GameEvents.Fire(CustomGameEvent.OnDynamicObstacleTriggered, this);
        PlaySound(m_LightningSFXs);
        DestroyObstacle(false);
    }

    /// <summary>Also cancels the destruction that a strike has scheduled.</summary>
    public override void DestroyObstacle(bool immediate)
    {
        base.DestroyObstacle(immediate);
        m_DestructionTimer.OnDone = null;
    }
}
