using Vorel.Types;

namespace Velmora;

/// <summary>Runs, turns, falls and lands as the rider does.</summary>
public sealed partial class ExtraGuardianController
{
    const float Idle = -1, MAX_SLOPE = 0.96f, PathOffset = 0.1f, LeapLookAhead = 4, LeapLength = 15, MinLeapHeight = 2.2f, MaxLeapHeight = 3.5f,
        MinGapDepth = 3, RayHeight = 0.25f;

    [Stored] public float m_LookAheadDistance = 1.6f, m_InclineSpeed = 1, m_TurningSpeed = 1, m_FallingGravity = -60;
    [Stored] public Node? m_ShadowTransform;
    [Stored] public Renderer? m_ShadowRenderer;
    [Stored] public float m_HeightOffsetMultiplier, m_HeightToRatioFactor;
    [Stored] public MinMaxFloat m_ShadowScale, m_ShadowAlpha;
    [Stored] public CustomSerializableDictionary.StringMinMaxFloatDictionary m_ShadowAlphaDict = new();

    int m_CurrentPathIndex;
    float leapDistance = Idle, leapHeight;                                // distance covered so far; height of the arc
    readonly List<Hit> hits = [];
    float m_TotalFallTime = Idle, m_MaxDepthChange, m_StartHeight, m_TargetInclineAngle, m_TargetTurningAngle, m_FrameForwardDistance;
    bool m_IsLandingTriggered;
    Vector3 m_TargetInclineRotation, m_TargetTurningRotation, m_FrameForwardPos, m_ForwardPos, m_ForwardVector;

    public bool IsFalling => m_TotalFallTime >= 0;
    public bool IsJumpingOrFalling => IsFalling || leapDistance >= 0;
    float IRunner.Height => IsJumpingOrFalling ? CurrentHeightAboveGround : 0;
    Node IRunner.InclineAnchor => m_InclineAnchor;
    public float CurrentHeightAboveGround => Node.Position.Y - GroundHeight;

    float GroundHeight
    {
        get
        {
            var points = FrameUpdateVariables.PathPoints;
            var heights = FrameUpdateVariables.TotalLaneHeights;
            int i = m_CurrentPathIndex;
            if (i < 0 || i >= points.Count) return Node.Position.Y;
            return points[i].Y + (i < heights.Count && m_TargetLaneIndex < heights[i].Length ? heights[i][m_TargetLaneIndex] : 0);
        }
    }

    public void UpdatePosition()
    {
        if (m_Behaviour == null || m_Context.CurrentState == null) return;
        m_CurrentPathIndex = FrameUpdateVariables.FindClosestPathPointIndex(Node.Position);
        m_MaxDepthChange = MAX_SLOPE * FrameUpdateVariables.DeltaMovement.Z;
        float distance = m_Context.Speed * Time.Delta;
        if (!UpdateLeap(distance))
        {
            Fall();
            Node.Position = GetPosition(AheadOf(Node.Position, distance));
        }
        UpdateTurningAngle();
        float step = Time.Delta * m_Context.Speed;
        UpdateYaw(step * m_TurningSpeed);
        UpdatePitch(step * m_InclineSpeed);
        m_Behaviour.UpdateBehaviour(m_TargetLaneIndex, false, IsFalling);
        UpdateShadow();
    }

    Vector3 AheadOf(Vector3 position, float distance) => FrameUpdateVariables.GetPointOnLaneAheadOfPosition(position, distance, m_TargetLaneIndex, true);

    // Companions leap by themselves: over gaps, and over obstacles in their lane when they run away.
    bool UpdateLeap(float distance)
    {
        if (leapDistance < 0)
        {
            if (IsFalling) return false;
            float obstacleHeight = GetObstacleHeightAhead();
            if (obstacleHeight == 0 && AheadOf(Node.Position, 0).Y - AheadOf(Node.Position, LeapLookAhead).Y < MinGapDepth) return false;
            leapHeight = Math.Clamp(obstacleHeight, MinLeapHeight, MaxLeapHeight);
            leapDistance = 0;
            m_StartHeight = Node.Position.Y;
            m_Behaviour!.TriggerJumpStart();
        }
        leapDistance += distance;
        float progress = leapDistance / LeapLength;
        Vector3 position = AheadOf(Node.Position, distance);
        Node.Position = position with { Y = m_StartHeight + 4 * leapHeight * progress * (1 - progress) };
        if (progress < 1) return true;
        leapDistance = Idle;
        m_Behaviour!.TriggerJumpLand();
        return true;
    }

    // Returns the height that clears the next obstacle, or 0 if none is near. Only horses that run away look for obstacles.
    float GetObstacleHeightAhead()
    {
        if (m_Context.CurrentState is not ExtraGuardianTakeOffState) return 0;
        Vector3 center = Vector3.Lerp(Node.Position, m_CharacterAnchor.Position, 1 / LaneOffsetScale);  // of the lane: the horse runs beside it
        CollisionWorld.RayCast(new(center + Vector3.UnitY * RayHeight, m_ForwardVector), ~0, hits);
        foreach (var hit in hits)
        {
            if (hit.Distance > LeapLength / 2) break;
            if (hit.Collider.Node.Get<PathItemCollision>()?.PathItem is LethalObstacle)
                return hit.Collider.Bounds.Center.Y + hit.Collider.Bounds.Size.Y / 2 - Node.Position.Y + RayHeight;
        }
        return 0;
    }

    void Fall()
    {
        float drop = FrameUpdateVariables.DeltaMovement.Y;
        if (IsFalling || MathF.Abs(drop) < MathF.Max(m_MaxDepthChange, PlayerController.MIN_DROP)) return;
        m_IsLandingTriggered = false;
        m_TotalFallTime = 0;
        m_StartHeight = Node.Position.Y - PathOffset;
        m_Behaviour!.TriggerFallStart();
    }

    Vector3 GetPosition(Vector3 target)
    {
        m_FrameForwardDistance = FrameUpdateVariables.Displacement;
        m_FrameForwardPos = AheadOf(target, m_FrameForwardDistance);
        if (IsFalling)
        {
            m_TotalFallTime += Time.Delta;
            float next = m_TotalFallTime + Time.Delta, ground = MathF.Max(target.Y, m_FrameForwardPos.Y);
            target.Y = m_StartHeight + m_FallingGravity * m_TotalFallTime * m_TotalFallTime;
            if (m_StartHeight + m_FallingGravity * next * next <= ground)
            {
                m_TotalFallTime = Idle;
                if (!m_IsLandingTriggered) m_Behaviour!.TriggerJumpLand();
                m_IsLandingTriggered = true;
            }
        }
        return target + PlayerController.OFFSET_FROM_PATH;
    }

    void UpdateTurningAngle()
    {
        m_ForwardPos = AheadOf(Node.Position, m_LookAheadDistance);
        m_ForwardVector = m_ForwardPos + PlayerController.OFFSET_FROM_PATH - Node.Position;
        if (m_ForwardVector.X == 0) m_TargetTurningAngle = 0;
        else if (m_ForwardVector.Z > 0) m_TargetTurningAngle = float.RadiansToDegrees(MathF.Atan2(m_ForwardVector.X, m_ForwardVector.Z));
        m_TargetInclineAngle = m_ForwardVector.Y == 0 ? 0 : -float.RadiansToDegrees(MathF.Atan2(m_ForwardVector.Y, m_LookAheadDistance));
    }

    void UpdateYaw(float step)
    {
        m_TargetTurningRotation.Y = Maths.TowardsAngle(m_TargetTurningRotation.Y, m_TargetTurningAngle, step);
        Node.LocalAngles = m_TargetTurningRotation;
    }

    void UpdatePitch(float step)
    {
        m_TargetInclineRotation.X = Maths.TowardsAngle(m_TargetInclineRotation.X, IsJumpingOrFalling ? 0 : m_TargetInclineAngle, step);
        m_InclineAnchor.LocalAngles = m_TargetInclineRotation;
    }

    // For a template with a flat shadow. The horses of this game have none: see HorseShadow.
    void UpdateShadow()
    {
        if (m_ShadowTransform == null || m_ShadowRenderer == null) return;
        m_ShadowTransform.Position = m_InclineAnchor.Position with { Y = GroundHeight + m_HeightOffsetMultiplier * PathOffset };
        float ratio = m_HeightToRatioFactor > 0 ? Math.Clamp(CurrentHeightAboveGround / m_HeightToRatioFactor, 0, 1) : 0;
        Material material = m_ShadowRenderer.Material;
        material.Tint = material.Tint with { A = m_ShadowAlpha.Lerp(ratio) };
        m_ShadowTransform.LocalScale = Vector3.One * m_ShadowScale.Lerp(ratio);
    }
}
