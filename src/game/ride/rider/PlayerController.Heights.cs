using Vorel.Types;

namespace Velmora;

/// <summary>How high the horse stands: on its lane, on the arc of a jump or a fall, or sliding down a hill.</summary>
public sealed partial class PlayerController
{
    const float DEFAULT_GRAVITY = -15, FALLING_GRAVITY = -60, FLYING_GRAVITY = -20;
    const float HILL_SLIDE_DEPTH_RATIO = 0.96f;           // steeper ground is a drop
    public const float LEAST_DROP = 0.01f;                // a horse that stands is moved by rounding alone: it must not sink into the road
    const float Idle = -1, TakeOff = 0.1f, JustLanded = 0.15f, HopVelocity = 6;
    const float Deep = 3, GapAhead = 3, Widest = 40, Beyond = 2, Shallow = 1, Low = 0.2f;
    const float TimeToJump = 0.4f;                        // again, after a landing

    [Stored] public float m_LaneHeightChangeSpeed = 10;

    MinMaxFloat m_JumpVelocityRange = new(8, 11);
    float m_TotalJumpTime = Idle, m_TotalFallTime = Idle, m_UpwardsVelocity = 11, m_StartHeight, sinceJump = 1, m_FallingGravity = FALLING_GRAVITY;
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
        float speed = FrameUpdateVariables.Speed, most = FrameUpdateVariables.MaxSpeed;
        Leave(m_JumpVelocityRange.Lerp(most > 0 ? speed / most : 0));
    }

    void Leave(float velocity)
    {
        m_UpwardsVelocity = velocity;
        // a gap is no hill: at its very edge one jumps as anywhere
        if (m_TargetInclineAngle != 0 && !IsGap(GapAhead)) m_UpwardsVelocity += FrameUpdateVariables.Speed * MathF.Sin(float.DegreesToRadians(-m_TargetInclineAngle));
        m_CanPlayLandingSFX = true;
        m_PlayerSFXController.PlayJumpSFX();
        m_IsLandingTriggered = false;
        m_TotalJumpTime = 0;
        m_StartHeight = Node.Position.Y - TakeOff;
        m_Behaviour?.TriggerJumpStart();
        m_JumpDetection?.SetEnabled(true);
    }

    /// <summary>A child jumps too early rather than too late: who comes down on a low thing, or right before it, hops
    /// on from there. False for all others.</summary>
    public bool HopOff()
    {
        if (!IsComingDown && (IsAirborne || sinceJump > JustLanded)) return false;
        Leave(HopVelocity);
        return true;
    }

    bool IsComingDown => IsJumping && m_UpwardsVelocity + 2 * DEFAULT_GRAVITY * m_TotalJumpTime < 0;

    /// <summary>Right before a gap, or where a jump would end in one, the winner leaps to the far side; so does who jumped too early.</summary>
    public bool LeapOverGap(float ahead = GapAhead)
    {
        float way = 0;
        if (IsFlying || IsFalling || IsJumping && !(IsComingDown && IsLandingSoon)) return false;
        while (way < ahead && !IsGap(way)) way++;
        if (!IsGap(way)) return false;
        while (way < Widest && IsGap(way)) way++;
        way += Beyond;
        FrameUpdateVariables.SpeedUp(MathF.Max(0, way - FrameUpdateVariables.Speed));         // no leap takes longer than a second
        Leave(0);
        m_UpwardsVelocity = MathF.Max(m_JumpVelocityRange.Min, -DEFAULT_GRAVITY * way / FrameUpdateVariables.Speed);
        return true;
    }

    // Below the road beside it: a slope or a cliff, where all lanes sink, has no far side.
    bool IsGap(float way, float depth = Deep) =>
        FrameUpdateVariables.GetPointOnLaneAheadOfCenter(way, TargetLaneIndex, true).Y < FrameUpdateVariables.GetPointOnPath(way, 0).Y - depth;

    /// <summary>Whether the horse finds firm ground in its lane for so many seconds.</summary>
    public bool HasGround(float seconds)
    {
        float reach = seconds * FrameUpdateVariables.Speed, way = 0;
        while (way < reach && !IsGap(way)) way++;
        return way >= reach;
    }

    // Over a gap, that beside it. Not where the jump began: roads rise and sink.
    float Road => MathF.Max(FrameUpdateVariables.GetPointOnPath(0, 0).Y, FrameUpdateVariables.GetPointOnLaneAheadOfCenter(0, TargetLaneIndex, true).Y);

    // Before the frame that would set it down.
    bool IsLandingSoon => HeightOfJump(m_TotalJumpTime + 2 * Time.Delta) < Road + Low;

    // Who jumped too early comes down in a gap, or so near to it that nobody could jump again. A little below its far edge the horse still gets up there.
    void LeapOn()
    {
        if (!IsComingDown) return;
        float speed = FrameUpdateVariables.Speed, way = speed * (TimeOfJump(Road - Shallow) - m_TotalJumpTime - Time.Delta), sight = speed * TimeToJump;
        bool isShort = IsGap(way, Shallow);
        for (float end = way + sight; way < end && !isShort; way++) isShort = IsGap(way);
        if (isShort) LeapOverGap(GapAhead + sight);
    }

    float HeightOfJump(float time) => m_StartHeight + m_UpwardsVelocity * time + DEFAULT_GRAVITY * time * time;

    // When it comes down to this height.
    float TimeOfJump(float height) =>
        (m_UpwardsVelocity + MathF.Sqrt(MathF.Max(0, m_UpwardsVelocity * m_UpwardsVelocity + 4 * DEFAULT_GRAVITY * (height - m_StartHeight)))) / (-2 * DEFAULT_GRAVITY);

    // Gentle slopes down are slid.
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

    // Where the ground drops away, the horse goes on for a while.
    void Fall()
    {
        float drop = FrameUpdateVariables.DeltaMovement.Y;
        if (MathF.Abs(drop) < MathF.Max(m_MaxDepthChange, LEAST_DROP) || IsFalling) return;
        bool isFlying = IsFlying;
        if (!isFlying && IsJumping) return;
        m_CanPlayLandingSFX = !isFlying && FrameUpdateVariables.IsDisplacing;              // not while it is only put on the road
        m_IsLandingTriggered = isFlying;
        m_FallingGravity = isFlying ? FLYING_GRAVITY : FALLING_GRAVITY;
        m_TotalFallTime = 0;
        m_StartHeight = Node.Position.Y - TakeOff;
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

    // Legs that no longer find ground gallop no more, until the horse is back on the road.
    void FeelGround()
    {
        bool isDeep = !IsAirborne && m_CurrentLaneHeightOffset.Y - m_TargetPosition.Y > Deep;
        if (isOverGap == isDeep) return;
        isOverGap = isDeep;
        if (isDeep) m_Behaviour?.TriggerFallStart();
        else if (!IsAirborne && FrameUpdateVariables.Speed > 0) m_Behaviour?.TriggerJumpLand();
    }

    // Jump, fall, or ground.
    Vector3 GetPosition(float x, float y, float z)
    {
        float ground = MathF.Max(y, FrameUpdateVariables.GetPointOnLaneAheadOfCenter(FrameUpdateVariables.Displacement, CurrentLaneIndex, true).Y);
        if (IsJumping)
        {
            sinceJump = 0;
            if (Arc(ref m_TotalJumpTime, m_UpwardsVelocity, DEFAULT_GRAVITY, ground, ref y)) m_JumpDetection?.SetEnabled(false);
        }
        else if (IsFalling) Arc(ref m_TotalFallTime, 0, m_FallingGravity, ground, ref y);
        else m_WasJumping = false;
        if (!IsJumping) sinceJump += Time.Delta;
        return new Vector3(x, y, z) + OFFSET_FROM_PATH;
    }

    bool Arc(ref float time, float velocity, float gravity, float ground, ref float y)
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
