namespace Velmora;

/// <summary>How an obstacle makes room for the horse that runs into it.</summary>
public enum eWayOut { HOP, ROLL, SPIN, DUCK }

/// <summary>Nothing is ridden through: what is hit wakes up and leaves the road before the horse; what is too wide for that ducks under it.</summary>
public partial class LethalObstacle
{
    const float UntilItIsPassed = 1000, RoadEdge = PathMeshGenerator.LANE_TO_LANE_DISTANCE * 1.5f;
    const float Reach = 5, Shove = 1.1f, Carried = 1.3f;                     // from where the horse pushes it; at once; of the horse's own way
    const float WayTime = 0.5f, DuckTime = 0.55f, Calm = 2.6f;               // seconds; how soon it stops wobbling
    const string Awake = "_Awake";

    Node? moved;
    Vector3 rest;
    bool makesRoom, isPushed;
    float sinceHit, shift;

    public override float FadeOutTime => makesRoom ? UntilItIsPassed : base.FadeOutTime;
    protected override float OpacityWhileHiding(float part) => 1;             // it is seen to the end

    // Moves up and turns; the shade below it stays on the ground.
    protected virtual Node Body => m_Skin?.Node ?? m_Item;

    /// <summary>It can be jumped over.</summary>
    public bool IsLow => m_Skin?.m_IsLow ?? false;

    /// <summary>The horse has come down on it and hops on: as good as jumped.</summary>
    public void StepOn(eCharacterId characterId)
    {
        OnJumped(characterId);
        EnableCollider(false);
        Scatter(m_OnCollisionSystem);
    }

    void MakeRoom()
    {
        float lane = LaneOffset;
        (makesRoom, sinceHit) = (true, 0);
        isPushed = MathF.Abs(m_Item.Position.Z - FrameUpdateVariables.CenteredPosition.Z) < Reach;
        bool isLeft = FrameUpdateVariables.IsSideScrolling || (MathF.Abs(lane) > 0.1f ? lane < 0 : Id % 2 == 0);
        shift = (isLeft ? -1 : 1) * (RoadEdge + (m_Skin?.m_HalfWidth ?? 1)) - lane;
    }

    protected override void OnHiding(float part)
    {
        if (moved is null) rest = (moved = Body).LocalPosition;
        if (!makesRoom) moved.LocalScale = new(1 - part);
        else if (m_Skin?.m_WayOut == eWayOut.DUCK) Duck();
        else LeaveTheRoad(m_Skin?.m_WayOut ?? eWayOut.HOP, m_Skin?.m_Middle ?? 0);
    }

    void LeaveTheRoad(eWayOut way, float middle)
    {
        if (sinceHit == 0) SetOwn(Awake, 1);
        float before = sinceHit, now = sinceHit += Time.Delta, calm = MathF.Exp(-Calm * now), side = MathF.Sign(shift);
        float ahead = isPushed && now < WayTime ? FrameUpdateVariables.DeltaMovement.Length() * Carried + Shove * (Part(now, 0.08f) - Part(before, 0.08f)) : 0;
        m_Item.LocalPosition += new Vector3(shift * (Part(now, WayTime) - Part(before, WayTime)), 0, ahead);

        (float height, Quaternion turn) = way switch
        {
            eWayOut.ROLL =>
                (0.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * 0.7f * Part(now, WayTime))
                    * Quaternion.CreateFromAxisAngle(Vector3.UnitX, 9 * (1 - calm))),
            eWayOut.SPIN => (0.7f, Quaternion.CreateFromAxisAngle(Vector3.UnitY, side * 13 * (1 - calm))),
            _ => (1.5f, Quaternion.CreateFromAxisAngle(Vector3.UnitZ, side * -0.32f * calm * MathF.Sin(now * 17))),
        };
        float hop = now < WayTime ? MathF.Sin(MathF.PI * now / WayTime) : 0.16f * calm * MathF.Abs(MathF.Sin(now * 9));
        var pivot = new Vector3(0, middle, 0);
        moved!.LocalPosition = rest + new Vector3(0, height * hop, 0) + pivot - Vector3.Transform(pivot, turn);
        moved.LocalRotation = turn;
        m_Skin?.DropLoosePart(now);
    }

    static float Part(float seconds, float of)
    {
        float t = Math.Clamp(seconds / of, 0, 1);
        return t * t * (3 - 2 * t);
    }

    // Flat at once, up again behind the horse.
    void Duck()
    {
        float t = sinceHit += Time.Delta, after = t - DuckTime;
        float down = after < 0 ? MathF.Min(1, t / 0.07f) : MathF.Exp(-5 * after) * MathF.Cos(14 * after);
        moved!.LocalScale = new(1 + 0.04f * down, 1 - 0.72f * down, 1 + 0.3f * down);
    }

    void StandAsBefore()
    {
        makesRoom = false;
        if (moved is not { } body) return;
        (body.LocalPosition, body.LocalRotation, body.LocalScale) = (rest, Quaternion.Identity, Vector3.One);
        m_Skin?.DropLoosePart(0);
        moved = null;
    }
}
