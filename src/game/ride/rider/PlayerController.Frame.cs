using Vorel.Types;

namespace Velmora;

/// <summary>The rider's two updates per frame: speed before the road moves, position and pose afterwards.</summary>
public sealed partial class PlayerController
{
    [Stored] public float m_LookAheadDistance = 1.6f, m_InclineSpeed = 1, m_TurningSpeed = 1;     // speeds in degrees per second
    [Stored] public Vector3 m_FlightBankRotation, m_JumpDetectionOffset;
    [Stored] public float m_BankRatioSplit = 0.75f;
    [Stored] public float m_HeightOffsetMultiplier, m_HeightToRatioFactor;
    [Stored] public MinMaxFloat m_ShadowScale, m_ShadowAlpha;
    [Stored] public CustomSerializableDictionary.StringMinMaxFloatDictionary m_ShadowAlphaDict = new();

    float m_TargetTurningAngle, m_TargetInclineAngle;
    Vector3 m_TargetTurningRotation, m_TargetInclineRotation, m_SpecializedAnchorPosition;

    public void UpdateSpeed()
    {
        bool isOnArc = IsJumping || IsFalling;
        FrameUpdateVariables.IgnoreHeightOnDisplacement = isOnArc;
        Context.UpdateContext(!isOnArc || Context.IsStarting, IsSliding);                 // else a player who keeps jumping would never get going
    }

    public void UpdatePlayer()
    {
        if (m_Behaviour == null) return;
        Slide();
        Fall();
        ExtendJump();
        m_TimeBetweenLaneChanges += Time.Delta;
        m_MovementAnchor.LocalPosition = m_MovementAnchor.LocalPosition with
        {
            X = m_LaneInterpolation.GetValue(), Y = m_Behaviour.FlightOffset,
        };
        SetTargetVerticalPosition();
        EaseHeight();
        CheckGround();

        m_PreviousPosition = Node.Position;
        Vector3 center = FrameUpdateVariables.CenteredPosition + m_CurrentLaneHeightOffset;
        Node.Position = GetPosition(center.X, center.Y, center.Z);
        OnLaneChange();
        UpdateGallopSFX();
        UpdateRotation();
        UpdateLaneChangeBanking();
        Animate();
        UpdateSpecializedAnchor();
        UpdateShadow();

        // one swipe per touch: the next one counts once this one's move has ended
        if (!m_SwipeDetector.ShouldHandleSwipe && !IsJumping && !m_LaneInterpolation.IsInterpolating) m_SwipeDetector.Reset();
        IsRespawning = false;
    }

    bool HasNoGround => IsJumping || IsFalling || isOverGap;

    void UpdateGallopSFX()
    {
        bool isStill = FrameUpdateVariables.Speed < m_Behaviour!.AnimatorData.m_NeutralGallop;
        if (isStill || HasNoGround || m_LaneInterpolation.IsInterpolating || IsSliding) m_PlayerSFXController.StopGallopSFX(false);
        else m_PlayerSFXController.PlayGallopSFX();
        m_Behaviour.HoofbeatPhase = m_PlayerSFXController.HoofbeatPhase;
    }

    // Turns and tilts the horse toward the road ahead.
    void UpdateRotation()
    {
        Vector3 ahead = FrameUpdateVariables.GetPointOnLaneAheadOfCenter(m_LookAheadDistance, TargetLaneIndex, true) + OFFSET_FROM_PATH;
        Vector3 direction = ahead - (IsRespawning ? FrameUpdateVariables.CenteredPosition : Node.Position);
        if (direction.X == 0) m_TargetTurningAngle = 0;
        else if (direction.Z > 0) m_TargetTurningAngle = float.RadiansToDegrees(MathF.Atan2(direction.X, direction.Z));
        m_TargetInclineAngle = direction.Y == 0 ? 0 : -float.RadiansToDegrees(MathF.Atan2(direction.Y, m_LookAheadDistance));

        float step = Time.Delta * Context.MaxSpeedScale;
        m_TargetTurningRotation.Y = IsRespawning
            ? m_TargetTurningAngle : Maths.TowardsAngle(m_TargetTurningRotation.Y, m_TargetTurningAngle, step * m_TurningSpeed);
        Node.LocalAngles = m_TargetTurningRotation;
        m_TargetInclineRotation.X = IsAirborne ? Maths.TowardsAngle(m_TargetInclineRotation.X, 0, step * m_InclineSpeed)
            : IsRespawning ? m_TargetInclineAngle
            : Maths.TowardsAngle(m_TargetInclineRotation.X, m_TargetInclineAngle, step * m_InclineSpeed);
        m_InclineAnchor.LocalAngles = m_TargetInclineRotation;
    }

    // Banks the horse during lane changes in flight.
    void UpdateLaneChangeBanking()
    {
        Vector3 bank = Vector3.Zero;
        if (m_LaneInterpolation.IsInterpolating && IsFlying)
        {
            bank = m_LaneInterpolation.TargetValue < m_MovementAnchor.Position.X ? -m_FlightBankRotation : m_FlightBankRotation;
            float ratio = m_LaneInterpolation.CurrentRatio, split = m_BankRatioSplit;
            bank *= ratio <= split ? ratio / Math.Max(split, 0.01f) : 1 - Math.Clamp((ratio - split) / Math.Max(1 - split, 0.01f), 0, 1);
        }
        m_MovementAnchor.LocalAngles = bank;
    }

    void Animate()
    {
        float lateralOffset = m_MovementAnchor.LocalPosition.X;
        m_Behaviour!.UpdateBehaviour(lateralOffset > HalfLane ? LaneDistance : lateralOffset < -HalfLane ? -LaneDistance : 0, IsSliding, HasNoGround);
        m_BrushTrail?.UpdateBrushEffect(Context.CurrentSpeedRatio, Context.IsInTopSpeedState);

        Vector3 center = FrameUpdateVariables.CenteredPosition;
        float[] heights = FrameUpdateVariables.CenteredPositionLaneHeights;
        int lane = Math.Clamp(TargetLaneIndex, 0, heights.Length - 1);
        m_JumpDetection?.UpdatePosition(new(center.X + lateralOffset, center.Y + heights[lane], center.Z + m_JumpDetectionOffset.Z));

        if (IsAirborne || m_WasJumping || IsSliding) return;
        // as if in frames of 1/60 s: squares of longer ones add up to more
        float distanceSquared = Time.Delta > 0 ? (Node.Position - m_PreviousPosition).LengthSquared() / (60 * Time.Delta) : 0;
        foreach (var dust in m_DustVFX) dust.Burst(distanceSquared);
    }

    void UpdateSpecializedAnchor()
    {
        if (m_SpecializedAnchor == null) return;
        m_SpecializedAnchorPosition = m_SpecializedAnchor.LocalPosition;
        float height = FrameUpdateVariables.GetPointOnLaneAheadOfCenter(m_SpecializedAnchorPosition.Z, CurrentLaneIndex,
            true).Y - m_SpecializedAnchor.Parent!.Position.Y;
        m_SpecializedAnchorPosition.Y = IsSliding ? height : MathF.Max(0, height);
        m_SpecializedAnchor.LocalPosition = m_SpecializedAnchorPosition;
    }

    // For a template with a flat shadow. The horses of this game have none: see HorseShadow.
    void UpdateShadow()
    {
        if (m_ShadowTransform == null || m_ShadowRenderer == null) return;
        Vector3 position = m_InclineAnchor.Position;
        m_ShadowTransform.Position = position with { Y = m_CurrentLaneHeightOffset.Y + FrameUpdateVariables.CenteredPosition.Y + m_HeightOffsetMultiplier * 0.1f };
        float heightRatio = m_HeightToRatioFactor > 0 ? Math.Clamp(CurrentHeightAboveGround / m_HeightToRatioFactor, 0, 1) : 0;
        Material material = m_ShadowRenderer.Material;
        material.Tint = material.Tint with { A = m_ShadowAlpha.Lerp(heightRatio) };
        m_ShadowTransform.LocalScale = Vector3.One * m_ShadowScale.Lerp(heightRatio);
    }
}
