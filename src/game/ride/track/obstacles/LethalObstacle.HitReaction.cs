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
    protected override float GetFadeOutAlpha(float part) => 1;                // stays opaque to the end

    // The part that moves up and rotates; the shadow below it stays on the ground.
    protected virtual Node Body => m_Skin?.Node ?? m_Item;

    /// <summary>Whether it can be jumped over.</summary>
    public bool IsLow => m_Skin?.m_IsLow ?? false;

    /// <summary>Called when the horse lands on it and jumps again from there; counts as jumped over.</summary>
    public void StepOn(eCharacterId characterId)
    {
        OnJumped(characterId);
        EnableCollider(false);
        PlayDebris(m_OnCollisionSystem);
    }

    void StartHitReaction()
    {
        float lane = LaneOffset;
        (isReacting, timeSinceHit) = (true, 0);
        isPushed = MathF.Abs(m_Item.Position.Z - FrameUpdateVariables.CenteredPosition.Z) < PushRange;
        bool isLeft = FrameUpdateVariables.IsSideScrolling || (MathF.Abs(lane) > 0.1f ? lane < 0 : Id % 2 == 0);
        sideShift = (isLeft ? -1 : 1) * (RoadEdge + (m_Skin?.m_HalfWidth ?? 1)) - lane;
    }

    protected override void OnFadeOutUpdate(float part)
    {
        if (movedNode is null) restPosition = (movedNode = Body).LocalPosition;
        if (!isReacting) movedNode.LocalScale = new(1 - part);
        else if (m_Skin?.m_HitReaction == eHitReaction.DUCK) Duck();
        else UpdateKnockback(m_Skin?.m_HitReaction ?? eHitReaction.HOP, m_Skin?.m_PivotHeight ?? 0);
    }

    void UpdateKnockback(eHitReaction way, float center)
    {
        if (timeSinceHit == 0) SetFadeProperty(AwakeProperty, 1);
        float before = timeSinceHit, now = timeSinceHit += Time.Delta, calm = MathF.Exp(-WobbleDamping * now), side = MathF.Sign(sideShift);
        float ahead = isPushed && now < KnockbackTime ? FrameUpdateVariables.DeltaMovement.Length() * PushSpeedFactor + PushImpulse * (SmoothStep(now, 0.08f) - SmoothStep(before, 0.08f)) : 0;
        m_Item.LocalPosition += new Vector3(sideShift * (SmoothStep(now, KnockbackTime) - SmoothStep(before, KnockbackTime)), 0, ahead);

        (float height, Quaternion rotation) = way switch
        {
            eHitReaction.ROLL =>
                (0.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * 0.7f * SmoothStep(now, KnockbackTime))
                    * Quaternion.CreateFromAxisAngle(Vector3.UnitX, 9 * (1 - calm))),
            eHitReaction.SPIN => (0.7f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * 13 * (1 - calm))),
            _ => (1.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, side * -0.32f * calm * MathF.Sin(now * 17))),
        };
        float hop = now < KnockbackTime ? MathF.Sin(MathF.PI * now / KnockbackTime) : 0.16f * calm * MathF.Abs(MathF.Sin(now * 9));
        var pivot = new Vector3(0, center, 0);
        movedNode!.LocalPosition = restPosition + new Vector3(0, height * hop, 0) + pivot - Vector3.Transform(pivot, rotation);
        movedNode.LocalRotation = rotation;
        m_Skin?.DropLoosePart(now);
    }

    static float SmoothStep(float seconds, float of)
    {
        float t = Math.Clamp(seconds / of, 0, 1);
        return t * t * (3 - 2 * t);
    }

    // Flattens at once and springs back when the horse has passed.
    void Duck()
    {
        float t = timeSinceHit += Time.Delta, after = t - DuckTime;
        float down = after < 0 ? MathF.Min(1, t / 0.07f) : MathF.Exp(-5 * after) * MathF.Cos(14 * after);
        movedNode!.LocalScale = new(1 + 0.04f * down, 1 - 0.72f * down, 1 + 0.3f * down);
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
