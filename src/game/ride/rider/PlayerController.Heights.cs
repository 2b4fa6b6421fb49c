using Vorel.Types;

namespace Velmora;

/// <summary>Height of the horse: on its lane, in a jump or a fall, or sliding down a hill.</summary>
public sealed partial class PlayerController
{
    const float DEFAULT_GRAVITY = -15, FALLING_GRAVITY = -60, FLYING_GRAVITY = -20;       // half the acceleration, as heights use gravity * t²
    const float HILL_SLIDE_DEPTH_RATIO = 0.96f;           // steeper ground is a drop
    public const float MIN_DROP = 0.01f;                  // ignores rounding errors, which would let a standing horse sink into the road
    const float Idle = -1, PathOffset = 0.1f, HopGraceTime = 0.15f, HopVelocity = 6;
    const float MinGapDepth = 3, GapLookAhead = 3, MaxGapLength = 40, LandingMargin = 2, ClimbableDepth = 1, LandingTolerance = 0.2f;
    const float JumpReactionTime = 0.4f;                  // seconds a player needs after a landing to jump again

    [Stored] public float m_LaneHeightChangeSpeed = 10;

    MinMaxFloat m_JumpVelocityRange = new(8, 11);
    float m_TotalJumpTime = Idle, m_TotalFallTime = Idle, m_UpwardsVelocity = 11, m_StartHeight, timeSinceJump = 1, m_FallingGravity = FALLING_GRAVITY;
    bool m_IsLandingTriggered, m_CanPlayLandingSFX, m_WasJumping, m_IsSliding, isOverGap;
    float m_DepthChange, m_MaxDepthChange, m_PreviousWorldDepth;
    Vector3 m_CurrentLaneHeightOffset;

    public float CurrentHeightAboveGround
    {
        get
        {
            float[] heights = FrameUpdateVariables.CenteredPositionLaneHeights;
            int lane = TargetLaneIndex;
            return MovementAnchorPosition.Y - (FrameUpdateVariables.CenteredPosition.Y + (lane >= 0 && lane < heights.Length ? heights[lane] : 0));
        }
    }

    public void Jump()
    {
        if (IsSliding)
        {
            if (!m_LaneInterpolation.IsInterpolating) m_Behaviour?.TriggerJumpStart();
            return;
        }
        if (IsAirborne)
        {
            m_SwipeDetector.Reset();
            return;
        }
        float speed = FrameUpdateVariables.Speed, max = FrameUpdateVariables.MaxSpeed;
        StartJump(m_JumpVelocityRange.Lerp(max > 0 ? speed / max : 0));
    }

    void StartJump(float velocity)
    {
        m_UpwardsVelocity = velocity;
        // a gap is not a slope: the jump at its edge is a normal one
        if (m_TargetInclineAngle != 0 && !IsGap(GapLookAhead))
            m_UpwardsVelocity += FrameUpdateVariables.Speed * MathF.Sin(float.DegreesToRadians(-m_TargetInclineAngle));
        m_CanPlayLandingSFX = true;
        m_PlayerSFXController.PlayJumpSFX();
        m_IsLandingTriggered = false;
        m_TotalJumpTime = 0;
        m_StartHeight = Node.Position.Y - PathOffset;
        m_Behaviour?.TriggerJumpStart();
        m_JumpDetection?.SetEnabled(true);
    }

    /// <summary>Forgives early jumps, the usual mistake of children: a horse that lands on a low obstacle, or right before it, hops on from there.
    /// Returns false otherwise.</summary>
    public bool TryHop()
    {
        if (!IsComingDown && (IsAirborne || timeSinceJump > HopGraceTime)) return false;
        StartJump(HopVelocity);
        return true;
    }

    bool IsComingDown => IsJumping && m_UpwardsVelocity + 2 * DEFAULT_GRAVITY * m_TotalJumpTime < 0;

    /// <summary>Leaps to the far side of a gap that is close ahead, or in which a jump would end. Used after a win and for early jumps.</summary>
    public bool TryLeapOverGap(float lookAhead = GapLookAhead)
    {
        float distance = 0;
        if (IsFlying || IsFalling || IsJumping && !(IsComingDown && IsLandingSoon)) return false;
        while (distance < lookAhead && !IsGap(distance)) distance++;
        if (!IsGap(distance)) return false;
        while (distance < MaxGapLength && IsGap(distance)) distance++;
        distance += LandingMargin;
        FrameUpdateVariables.SpeedUp(MathF.Max(0, distance - FrameUpdateVariables.Speed));    // no leap takes longer than a second
        StartJump(0);
        m_UpwardsVelocity = MathF.Max(m_JumpVelocityRange.Min, -DEFAULT_GRAVITY * distance / FrameUpdateVariables.Speed);
        return true;
    }

    // True if the lane lies below the road beside it. On a slope or a cliff all lanes sink, so there is no far side.
    bool IsGap(float distance, float depth = MinGapDepth) =>
        FrameUpdateVariables.GetPointOnLaneAheadOfCenter(distance, TargetLaneIndex, true).Y < FrameUpdateVariables.GetPointOnPath(distance, 0).Y - depth;

    /// <summary>True if the horse's lane has no gap for this many seconds.</summary>
    public bool HasGroundAhead(float seconds)
    {
        float maxDistance = seconds * FrameUpdateVariables.Speed, distance = 0;
        while (distance < maxDistance && !IsGap(distance)) distance++;
        return distance >= maxDistance;
    }

    // Over a gap, the height of the road beside it. Not the height where the jump began, as roads rise and sink.
    float RoadHeight => MathF.Max(FrameUpdateVariables.GetPointOnPath(0, 0).Y, FrameUpdateVariables.GetPointOnLaneAheadOfCenter(0, TargetLaneIndex, true).Y);

    // True just before the frame in which the horse would land.
    bool IsLandingSoon => GetJumpHeight(m_TotalJumpTime + 2 * Time.Delta) < RoadHeight + LandingTolerance;

    // Extends an early jump that would end in a gap, or too close to one for another jump.
    // Slightly below the far edge, the horse can still climb up.
    void ExtendJump()
    {
        if (!IsComingDown) return;
        float speed = FrameUpdateVariables.Speed, distance = speed * (GetLandingTime(RoadHeight - ClimbableDepth) - m_TotalJumpTime - Time.Delta),
            reactionDistance = speed * JumpReactionTime;
        bool isShort = IsGap(distance, ClimbableDepth);
        for (float end = distance + reactionDistance; distance < end && !isShort; distance++) isShort = IsGap(distance);
        if (isShort) TryLeapOverGap(GapLookAhead + reactionDistance);
    }

    float GetJumpHeight(float time) => m_StartHeight + m_UpwardsVelocity * time + DEFAULT_GRAVITY * time * time;

    // Returns the time at which the jump comes down to this height.
    float GetLandingTime(float height) =>
        (m_UpwardsVelocity + MathF.Sqrt(MathF.Max(0, m_UpwardsVelocity * m_UpwardsVelocity + 4 * DEFAULT_GRAVITY * (height - m_StartHeight)))) / (-2 * DEFAULT_GRAVITY);

    // Called in every frame: starts and ends sliding, which happens on gentle slopes.
    void Slide()
    {
        m_MaxDepthChange = HILL_SLIDE_DEPTH_RATIO * FrameUpdateVariables.DeltaMovement.Z;
        m_DepthChange = m_PreviousWorldDepth - FrameUpdateVariables.CenteredWorldElevation;
        m_PreviousWorldDepth = FrameUpdateVariables.CenteredWorldElevation;

        bool isSliding = m_DepthChange > 0 && m_DepthChange < m_MaxDepthChange && !IsAirborne;
        if (m_IsSliding == isSliding) return;
        m_IsSliding = isSliding;
        m_Behaviour?.ClearJumpTrigger();
        if (isSliding) m_PlayerSFXController.PlayButtSlideSFX();
        else m_PlayerSFXController.StopButtSlideSFX(false);
    }

    /// <summary>Returns how far a falling horse falls in the next seconds.</summary>
    public float GetDrop(float seconds) => IsFalling ? -m_FallingGravity * seconds * (2 * m_TotalFallTime + seconds) : 0;

    // Starts a fall where the ground drops away.
    void Fall()
    {
        float drop = FrameUpdateVariables.DeltaMovement.Y;
        if (MathF.Abs(drop) < MathF.Max(m_MaxDepthChange, MIN_DROP) || IsFalling) return;
        bool isFlying = IsFlying;
        if (!isFlying && IsJumping) return;
        m_CanPlayLandingSFX = !isFlying && FrameUpdateVariables.IsDisplacing;              // not when the horse is only put on the road
        m_IsLandingTriggered = isFlying;
        m_FallingGravity = isFlying ? FLYING_GRAVITY : FALLING_GRAVITY;
        m_TotalFallTime = 0;
        m_StartHeight = Node.Position.Y - PathOffset;
        if (!isFlying) m_Behaviour?.TriggerFallStart();
    }

    void SetTargetVerticalPosition()
    {
        float[] heights = FrameUpdateVariables.CenteredPositionLaneHeights;
        int target = TargetLaneIndex;
        if (target < 0 || target >= heights.Length) return;
        int start = StartingLaneIndex;
        m_TargetPosition.Y = heights[target];
        if (m_LaneInterpolation.IsInterpolating && start >= 0 && start < heights.Length)
            m_TargetPosition.Y = heights[start] + (heights[target] - heights[start]) * ClimbRatio(heights[target] >= heights[start]);
        if (IsFlying) m_TargetPosition.Y = MathF.Max(0, m_TargetPosition.Y - m_Behaviour!.FlightOffset);
    }

    void EaseHeight()
    {
        if (IsAirborne || IsRespawning) m_CurrentLaneHeightOffset.Y = m_TargetPosition.Y;
        else m_CurrentLaneHeightOffset.Y = Maths.Towards(m_CurrentLaneHeightOffset.Y, m_TargetPosition.Y,
            Time.Delta * m_LaneHeightChangeSpeed * Context.MaxSpeedScale);
    }

    // Stops the gallop while there is no ground below, until the horse is back on the road.
    void CheckGround()
    {
        bool isAboveGap = !IsAirborne && m_CurrentLaneHeightOffset.Y - m_TargetPosition.Y > MinGapDepth;
        if (isOverGap == isAboveGap) return;
        isOverGap = isAboveGap;
        if (isAboveGap) m_Behaviour?.TriggerFallStart();
        else if (!IsAirborne && FrameUpdateVariables.Speed > 0) m_Behaviour?.TriggerJumpLand();
    }

    // Advances a jump or a fall by one frame, and returns the position at its height or on the ground.
    Vector3 GetPosition(float x, float y, float z)
    {
        float ground = MathF.Max(y, FrameUpdateVariables.GetPointOnLaneAheadOfCenter(FrameUpdateVariables.Displacement, CurrentLaneIndex, true).Y);
        if (IsJumping)
        {
            timeSinceJump = 0;
            if (UpdateTrajectory(ref m_TotalJumpTime, m_UpwardsVelocity, DEFAULT_GRAVITY, ground, ref y)) m_JumpDetection?.SetEnabled(false);
        }
        else if (IsFalling) UpdateTrajectory(ref m_TotalFallTime, 0, m_FallingGravity, ground, ref y);
        else m_WasJumping = false;
        if (!IsJumping) timeSinceJump += Time.Delta;
        return new Vector3(x, y, z) + OFFSET_FROM_PATH;
    }

    bool UpdateTrajectory(ref float time, float velocity, float gravity, float ground, ref float y)
    {
        m_WasJumping = true;
        time += Time.Delta;
        float Height(float t) => m_StartHeight + velocity * t + gravity * t * t;
        float height = Height(time);
        bool lands = ground >= Height(time + Time.Delta) || IsRespawning;
        if (!lands || !IsRespawning) y = height;
        if (!lands) return false;
        time = Idle;
        m_CurrentLaneHeightOffset.Y = ground - FrameUpdateVariables.CenteredPosition.Y;       // from here it may still sink into a gap
        Land();
        return true;
    }

    void Land()
    {
        if (!m_IsLandingTriggered)
        {
            m_IsLandingTriggered = true;
            m_Behaviour?.TriggerJumpLand();
        }
        if (!m_CanPlayLandingSFX) return;
        m_CanPlayLandingSFX = false;
        m_PlayerSFXController.PlayLandingSFX();
    }
}
