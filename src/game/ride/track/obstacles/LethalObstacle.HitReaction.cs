namespace Velmora;

/// <summary>How an obstacle gets out of the way of a horse that runs into it.</summary>
public enum eHitReaction { HOP, ROLL, SPIN, DUCK }

/// <summary>The horse never rides through an obstacle: when hit, the obstacle wakes up and gets off the road ahead of the horse, or ducks if too wide.</summary>
public partial class LethalObstacle
{
    const float ReactionFadeTime = 1000, RoadEdge = PathMeshGenerator.LANE_TO_LANE_DISTANCE * 1.5f;
    const float PushRange = 5, PushImpulse = 1.1f, PushSpeedFactor = 1.3f;   // distance to the horse; initial push; factor on the horse's movement
    const float KnockbackTime = 0.5f, DuckTime = 0.55f, WobbleDamping = 2.6f;  // seconds; decay rate of the wobble
    const string AwakeProperty = "_Awake";

    Node? movedNode;
    Vector3 restPosition;
    bool isReacting, isPushed;
    float timeSinceHit, sideShift;

    public override float FadeOutTime => isReacting ? ReactionFadeTime : base.FadeOutTime;
    protected override float GetFadeOutAlpha(float progress) => 1;            // stays opaque to the end

    // The part that moves up and rotates; the shadow below it stays on the ground.
    protected virtual Node Body => m_Skin?.Node ?? m_Item;

    /// <summary>Whether it can be jumped over.</summary>
    public bool IsLow => m_Skin?.m_IsLow ?? false;

    /// <summary>Called when the horse lands on it and jumps again from there; counts as jumped over.</summary>
    public void OnSteppedOn(eCharacterId characterId)
    {
        OnJumped(characterId);
        EnableCollider(false);
        PlayDebris(m_OnCollisionSystem);
    }

    void StartHitReaction()
    {
        float laneOffset = LaneOffset;
        (isReacting, timeSinceHit) = (true, 0);
        isPushed = MathF.Abs(m_Item.Position.Z - FrameUpdateVariables.CenteredPosition.Z) < PushRange;
        bool isLeft = FrameUpdateVariables.IsSideScrolling || (MathF.Abs(laneOffset) > 0.1f ? laneOffset < 0 : Id % 2 == 0);
        sideShift = (isLeft ? -1 : 1) * (RoadEdge + (m_Skin?.m_HalfWidth ?? 1)) - laneOffset;
    }

    protected override void OnFadeOutUpdate(float progress)
    {
        if (movedNode is null) restPosition = (movedNode = Body).LocalPosition;
        if (!isReacting) movedNode.LocalScale = new(1 - progress);
        else if (m_Skin?.m_HitReaction == eHitReaction.DUCK) Duck();
        else UpdateKnockback(m_Skin?.m_HitReaction ?? eHitReaction.HOP, m_Skin?.m_PivotHeight ?? 0);
    }

    void UpdateKnockback(eHitReaction reaction, float pivotHeight)
    {
        if (timeSinceHit == 0) SetFadeProperty(AwakeProperty, 1);
        float previousTime = timeSinceHit, time = timeSinceHit += Time.Delta, decay = MathF.Exp(-WobbleDamping * time), direction = MathF.Sign(sideShift);
        float forward = isPushed && time < KnockbackTime
            ? FrameUpdateVariables.DeltaMovement.Length() * PushSpeedFactor + PushImpulse * (SmoothStep(time, 0.08f) - SmoothStep(previousTime, 0.08f)) : 0;
        m_Item.LocalPosition += new Vector3(sideShift * (SmoothStep(time, KnockbackTime) - SmoothStep(previousTime, KnockbackTime)), 0, forward);

        (float height, Quaternion rotation) = reaction switch
        {
            eHitReaction.ROLL =>
                (0.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, direction * 0.7f * SmoothStep(time, KnockbackTime))
                    * Quaternion.CreateFromAxisAngle(Vector3.UnitX, 9 * (1 - decay))),
            eHitReaction.SPIN => (0.7f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, direction * 13 * (1 - decay))),
            _ => (1.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, direction * -0.32f * decay * MathF.Sin(time * 17))),
        };
        float hop = time < KnockbackTime ? MathF.Sin(MathF.PI * time / KnockbackTime) : 0.16f * decay * MathF.Abs(MathF.Sin(time * 9));
        var pivot = new Vector3(0, pivotHeight, 0);
        movedNode!.LocalPosition = restPosition + new Vector3(0, height * hop, 0) + pivot - Vector3.Transform(pivot, rotation);
        movedNode.LocalRotation = rotation;
        m_Skin?.DropLoosePart(time);
    }

    static float SmoothStep(float seconds, float duration)
    {
        float t = Math.Clamp(seconds / duration, 0, 1);
        return t * t * (3 - 2 * t);
    }

    // Flattens at once and springs back when the horse has passed.
    void Duck()
    {
        float t = timeSinceHit += Time.Delta, recoveryTime = t - DuckTime;
        float squash = recoveryTime < 0 ? MathF.Min(1, t / 0.07f) : MathF.Exp(-5 * recoveryTime) * MathF.Cos(14 * recoveryTime);
        movedNode!.LocalScale = new(1 + 0.04f * squash, 1 - 0.72f * squash, 1 + 0.3f * squash);
    }

    void ResetPose()
    {
        isReacting = false;
        if (movedNode is not { } body) return;
        (body.LocalPosition, body.LocalRotation, body.LocalScale) = (restPosition, Quaternion.Identity, Vector3.One);
        m_Skin?.DropLoosePart(0);
        movedNode = null;
    }
}
