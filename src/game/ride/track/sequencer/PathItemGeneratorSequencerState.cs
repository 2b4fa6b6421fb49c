using Vorel.Patterns.States;

namespace Velmora;

/// <summary>Places all items in a row of a segment.</summary>
public class PathItemGeneratorSequencerState : SequencerState
{
    [Stored] public ObstacleGenerator m_ObstacleGenerator = null!;
    [Stored] public NonLethalObstacleGenerator m_NonLethalObstacleGenerator = null!;
    [Stored] public HeartGenerator m_HeartGenerator = null!;
    [Stored] public PetalGenerator m_PetalGenerator = null!;
    [Stored] public EmberGenerator m_EmberGenerator = null!;
    [Stored] public PowerupItemGenerator m_PowerupItemGenerator = null!;

    /// <summary>Forces a portal to the next biome, for developers.</summary>
    public static bool DEBUG_ForcePortal { get; set; }
    static PathItemGeneratorSequencerState() => Statics.OnReset(() => DEBUG_ForcePortal = false);

    public override void Initialize(Action<State> onStateBegin, Action<SequencerState, Segment> onSegmentGenerated)
    {
        base.Initialize(onStateBegin, onSegmentGenerated);
        m_ObstacleGenerator.Initialize(m_SegmentSequencerContext.BiomeSegments.AllObstacleIds);
        m_NonLethalObstacleGenerator.Initialize(m_SegmentSequencerContext.CurrentBiome);
        m_HeartGenerator.Initialize(m_SegmentSequencerContext.Player);
        m_PetalGenerator.Initialize();
        m_EmberGenerator.Initialize();
        m_PowerupItemGenerator.Initialize(m_SegmentSequencerContext.Player, m_SegmentSequencerContext.CharacterId);
    }

    public override void HandleSequencedSegmentRow(Segment currentSegment) =>
        m_SegmentSequencerContext.IncrementGenerationPointRatio(currentSegment.GetWorldElevationOffset(m_CurrentSegmentIndexForSequencing));

    public override bool GenerateAtPosition(Segment? currentSegment, Vector3 worldPosition)
    {
        if (currentSegment is null)
        {
            m_PreviousGenerationPoint = worldPosition;
            return false;
        }
        int row = m_CurrentSegmentIndexForGeneration;
        Vector3 direction = worldPosition - m_PreviousGenerationPoint;
        PathHeightCache.sRowHeights heights = currentSegment.GetLaneHeights(row);
        float[] laneHeights = heights.LaneHeights;
        FrameUpdateVariables.AddPathModifiers(worldPosition, laneHeights, heights.AdditionalOffsets, currentSegment.GetWorldElevationOffset(row));
        m_ObstacleGenerator.SpawnObstacle(worldPosition, direction, currentSegment.GetRowObstacleAnchors(row), laneHeights);
        m_NonLethalObstacleGenerator.SpawnObstacle(worldPosition, direction, currentSegment.GetNonLethalRowObstacleAnchors(row), laneHeights);
        m_PetalGenerator.SpawnPetal(worldPosition, direction, currentSegment.GetRowPetalCells(row), laneHeights);
        m_EmberGenerator.SpawnEmber(worldPosition, direction, currentSegment.GetRowEmberCells(row), laneHeights);
        m_HeartGenerator.SpawnLife(worldPosition, direction, currentSegment.GetRowHearts(row), m_SegmentSequencerContext.IsEndless, laneHeights);
        m_PowerupItemGenerator.SpawnPowerupItem(worldPosition, direction, currentSegment.GetRowPowerups(row), laneHeights);
        return base.GenerateAtPosition(currentSegment, worldPosition);
    }

    public override bool IsStateDone()
    {
        if (!DEBUG_ForcePortal) return false;
        DEBUG_ForcePortal = false;
        ForceNextState();
        return true;
    }

    public override string GetNextStateId() => eSegmentSequencerStateId.PORTAL_STATE;

    public override void ClearAllItems()
    {
        base.ClearAllItems();
        m_ObstacleGenerator.DestroyAllItems();
        m_NonLethalObstacleGenerator.DestroyAllItems();
        m_HeartGenerator.ClearAllItems();
        m_PetalGenerator.ClearAllItems();
        m_EmberGenerator.ClearAllItems();
        m_PowerupItemGenerator.ClearAllItems();
    }

    public override void Clean()
    {
        base.Clean();
        foreach (PathItemGenerator generator in Generators) generator.Clean();
    }

    public override void OnPathItemGenerationDone()
    {
        base.OnPathItemGenerationDone();
        foreach (PathItemGenerator generator in Generators) generator.OnPathItemGenerationDone();
    }

    PathItemGenerator[] Generators =>
        generators ??= [m_ObstacleGenerator, m_NonLethalObstacleGenerator, m_HeartGenerator, m_PetalGenerator, m_EmberGenerator, m_PowerupItemGenerator];
    PathItemGenerator[]? generators;
}
