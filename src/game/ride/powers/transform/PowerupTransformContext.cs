namespace Velmora;

/// <summary>TRANSFORM: obstacles turn into petals.</summary>
public class PowerupTransformContext : TimeBasedPowerupContext
{
    [Stored] public TransformPulse? m_Pulse;

    public float PowerupRadius => GetFloatProperty("Radius", 25);

    public override void Initialize(PlayerContext playerContext, InGameCharacterBehaviour characterBehaviour,
        PetalGenerator petalGenerator, EmberGenerator emberGenerator, ObstacleGenerator obstacleGenerator)
    {
        base.Initialize(playerContext, characterBehaviour, petalGenerator, emberGenerator, obstacleGenerator);
        m_Pulse?.Initialize(characterBehaviour);
    }

    public override void StartPowerup()
    {
        base.StartPowerup();
        PlayLoopingSFX();
        m_Pulse?.Activate();
    }

    public override void StopPowerup()
    {
        base.StopPowerup();
        StopPulse();
    }

    public void StopPulse()
    {
        StopLoopingSFX(false);
        m_Pulse?.Disable();
    }

    public void TransformObstacles()
    {
        float radiusSquared = PowerupRadius * PowerupRadius;
        Vector3 center = FrameUpdateVariables.CenteredPosition;
        var lists = m_ObstacleGenerator.AllInUse;
        for (int listIndex = 0; listIndex < lists.Count; listIndex++)
            for (int i = lists[listIndex].Count - 1; i >= 0; i--)
            {
                if (lists[listIndex][i] is not LethalObstacle { IsColliderEnabled: true } obstacle || obstacle is RespawnObstacle
                    || Vector3.DistanceSquared(obstacle.Node.Position, center) >= radiusSquared) continue;
                obstacle.DestroyObstacle(true);
                m_PetalGenerator.SpawnReplacePetal(obstacle, SegmentLaneCell.eType.PETAL_GROUP);
                PlayRandomSFX();
            }
    }
}

public class PowerupTransformLoopState : TimeBasedPowerupLoopState
{
    public override void UpdateState()
    {
        base.UpdateState();
        ((PowerupTransformContext)Power).TransformObstacles();
    }

    public override void OnEnd()
    {
        base.OnEnd();
        ((PowerupTransformContext)Power).StopPulse();
    }
}
