using eType = Velmora.SegmentLaneCell.eType;

namespace Velmora;

/// <summary>A power that places rows of pickups on the road ahead and clears the way to them.</summary>
public abstract class PowerupItemBurstContext : TimeBasedPowerupContext
{
    const float MIN_SPEED_RATIO = 0.05f, MinInterval = 0.1f;
    const int MaxBursts = 100;

    float m_SpeedRatioAtPowerupStart;

    public float InitialDistance => GetFloatProperty("SpawnDistanceAheadOfCharacter", 30);
    public float DistanceBetweenBursts => GetFloatProperty("DistanceBetweenSpawnBursts", 18) * m_SpeedRatioAtPowerupStart;
    public int NbOfBursts => (int)MathF.Min(MathF.Round(PowerupDuration / MathF.Max(GetFloatProperty("TimeBetweenBursts", 2), MinInterval)), MaxBursts);
    public float TimeRatioBetweenBursts => NbOfBursts is > 1 and var bursts ? 1f / (bursts - 1) : 2;

    public override void StartPowerup()
    {
        m_SpeedRatioAtPowerupStart = MathF.Max(m_PlayerContext.CurrentSpeedRatio, MIN_SPEED_RATIO);
        base.StartPowerup();
    }

    public override void OnTransitionInitialize()
    {
        base.OnTransitionInitialize();
        (CurrentState as PowerupItemBurstLoopState)?.ContinueFromHorse();          // the last row was on the road before the portal
    }

    /// <summary>Breaks all obstacles up to this point.</summary>
    public virtual void GenerateBurst(Vector3 pathPoint, float[] laneHeights)
    {
        m_ObstacleGenerator.ClearObstaclesUpTo(pathPoint);
        PlayRandomSFX();
    }
}

/// <summary>PETAL_BURST</summary>
public class PowerupPetalBurstContext : PowerupItemBurstContext
{
    static readonly string PETAL_KEY = eType.PETAL_INDIVIDUAL.ToString();

    public override void GenerateBurst(Vector3 pathPoint, float[] laneHeights)
    {
        base.GenerateBurst(pathPoint, laneHeights);
        float maxDistanceSquared = pathPoint.LengthSquared();
        if (m_PetalGenerator.ItemsInUse.TryGetValue(PETAL_KEY, out var petals))
            for (int i = petals.Count - 1; i >= 0; i--)
                if (petals[i].IsColliderEnabled && petals[i].Node.Position.LengthSquared() <= maxDistanceSquared) m_PlayerContext.OnPathItemCollision(petals[i]);
        m_PetalGenerator.SpawnPetalRow(pathPoint, laneHeights, eType.PETAL_GROUP);
    }
}

/// <summary>EMBER_BURST</summary>
public class PowerupEmberBurstContext : PowerupItemBurstContext
{
    public override void GenerateBurst(Vector3 pathPoint, float[] laneHeights)
    {
        base.GenerateBurst(pathPoint, laneHeights);
        m_EmberGenerator.SpawnEmberRow(pathPoint, laneHeights, eType.EMBER_LARGE);
    }
}

public class PowerupItemBurstLoopState : TimeBasedPowerupLoopState
{
    float m_NextBurstRatio;
    Vector3 m_LastSpawnPoint;

    PowerupItemBurstContext Burst => (PowerupItemBurstContext)Power;

    public override void OnBegin()
    {
        base.OnBegin();
        ContinueFromHorse();
        SpawnAtPathPoint(IndexAheadOf(m_LastSpawnPoint, Burst.InitialDistance));
        m_NextBurstRatio = Burst.TimeRatioBetweenBursts;
    }

    public override void UpdateState()
    {
        base.UpdateState();
        if (m_NextBurstRatio >= 1 - Burst.GetRatio()) return;
        // the horse may outrun the rows: none may appear beside or behind it
        SpawnAtPathPoint(MathF.Max(IndexAheadOf(m_LastSpawnPoint, Burst.DistanceBetweenBursts),
            IndexAheadOf(FrameUpdateVariables.CenteredPosition, Burst.InitialDistance)));
        m_NextBurstRatio += Burst.TimeRatioBetweenBursts;
    }

    public void ContinueFromHorse() => m_LastSpawnPoint = FrameUpdateVariables.CenteredPosition;

    static float IndexAheadOf(Vector3 point, float distance) => FrameUpdateVariables.PathPointIndexAheadOf(point, ref distance, 0);

    public void SpawnAtPathPoint(float pathPointIndex)
    {
        var heights = FrameUpdateVariables.TotalLaneHeights;
        if (FrameUpdateVariables.PathPoints.Count == 0) return;
        m_LastSpawnPoint = FrameUpdateVariables.EvaluatePath(pathPointIndex, out int from, out int to, out float ratio);
        float[] laneHeights = to < heights.Count ? [.. heights[from].Zip(heights[to], (a, b) => Maths.Lerp(a, b, ratio))] : [];
        Burst.GenerateBurst(m_LastSpawnPoint, laneHeights);
    }
}
