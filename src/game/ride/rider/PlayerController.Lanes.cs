namespace Velmora;

/// <summary>Three lanes side by side. A lane is identified by the offset of its center from the center of the road.</summary>
public sealed partial class PlayerController
{
    const float LaneDistance = PathMeshGenerator.LANE_TO_LANE_DISTANCE, HalfLane = PathMeshGenerator.LANE_EXTENT;
    const float MAX_ALLOWABLE_ELEVATION_FOR_LANE_CHANGE = 1.2f, LANE_CHANGE_COOL_DOWN = 0.4f;

    [Stored] public InterpolateValue.EaseType m_LaneEaseType = InterpolateValue.EaseType.QuadOut;

    readonly InterpolateValue m_LaneInterpolation = new();
    System.Numerics.Vector3 m_TargetPosition;             // X: offset of the target lane, Y: height of its ground
    float m_TimeBetweenLaneChanges = LANE_CHANGE_COOL_DOWN * 2;

    public float LanePositionOffset => m_TargetPosition.X;
    public int TargetLaneIndex => PathItemGenerator.GetLane(m_LaneInterpolation.IsInterpolating ? m_LaneInterpolation.TargetValue : m_TargetPosition.X);
    public int StartingLaneIndex => PathItemGenerator.GetLane(m_LaneInterpolation.StartValue);

    /// <summary>Lies between two lanes during a lane change.</summary>
    public float CurrentLaneIndex
    {
        get
        {
            if (!m_LaneInterpolation.IsInterpolating) return TargetLaneIndex;
            int start = StartingLaneIndex, target = TargetLaneIndex;
            return start + Math.Sign(target - start) * ClimbRatio(m_TargetPosition.Y >= m_CurrentLaneHeightOffset.Y);
        }
    }

    // Rises early and descends late, so that the horse never sinks into the higher lane.
    float ClimbRatio(bool isUp) => Math.Clamp(InterpolateValue.GetValue(isUp
        ? InterpolateValue.EaseType.CircOut : InterpolateValue.EaseType.CircIn, m_LaneInterpolation.CurrentRatio, 1, 0), 0, 1);

    public void GoRight() => ChangeLane(LaneDistance);
    public void GoLeft() => ChangeLane(-LaneDistance);

    void ChangeLane(float offset)
    {
        if (MathF.Abs(m_TargetPosition.X + offset) <= LaneDistance + 0.01f) UpdateTargetPosition(offset);
        else RejectLaneChange(offset);
        OnLaneChange();
    }

    void UpdateTargetPosition(float offset)
    {
        float[] heights = FrameUpdateVariables.CenteredPositionLaneHeights;
        int lane = PathItemGenerator.GetLane(m_TargetPosition.X + offset);
        float ground = lane >= 0 && lane < heights.Length ? heights[lane] : 0;
        float ownHeight = Node.Position.Y - FrameUpdateVariables.CenteredPosition.Y;
        if (ground <= ownHeight || ground - ownHeight <= MAX_ALLOWABLE_ELEVATION_FOR_LANE_CHANGE) m_TargetPosition.X += offset;
        else RejectLaneChange(offset);
    }

    // The horse bumps against the higher lane, or shies away from the edge of the road, to show that the swipe was noticed. The cooldown applies only to this.
    void RejectLaneChange(float offset)
    {
        m_SwipeDetector.Reset();
        if (m_TimeBetweenLaneChanges <= LANE_CHANGE_COOL_DOWN) return;
        m_TimeBetweenLaneChanges = 0;
        m_Behaviour?.TriggerLaneChange(offset);
    }

    // A swipe during a lane change waits: the next change begins when the current one has ended.
    void OnLaneChange()
    {
        float from = m_MovementAnchor.LocalPosition.X;
        if (!m_LaneInterpolation.IsInterpolating && !IsFalling && m_TargetPosition.X != from && m_Behaviour != null)
        {
            m_LaneInterpolation.StartDurationInterpolation(from, m_TargetPosition.X, m_Behaviour.LaneChangeTime, m_LaneEaseType);
            if (!IsFlying)
            {
                m_Behaviour.TriggerLaneChange(m_TargetPosition.X - from);
                m_PlayerSFXController.PlayLaneChangeSFX();
            }
        }
        if (m_Behaviour != null) m_Behaviour.IsChangingLanes = m_LaneInterpolation.IsInterpolating;
    }
}
