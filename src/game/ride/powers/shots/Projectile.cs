using Vorel.Patterns.GameEvents;

namespace Velmora;

/// <summary>Something that a power sends along the road. Moves only while the ride does, and breaks obstacles.</summary>
[Requires(typeof(KinematicBody))]
public abstract class Projectile : Component
{
    const float PathHeight = 0.08f;

    [Stored] public float m_Speed = 60;

    protected PlayerContext m_Owner = null!;
    protected Vector3 m_OnPathPosition;                   // position on the path, without lane and height
    protected float m_LaneOffset;
    bool isMoving;

    public float Speed { get => m_Speed; set => m_Speed = value; }

    /// <summary>A horse whose top speed is raised shoots faster by the same factor.</summary>
    protected float EffectiveSpeed => m_Speed * m_Owner.MaxSpeedScale;

    public virtual void Initialize(PlayerContext owner) => m_Owner = owner;

    public virtual void DestroyProjectile(bool immediate)
    {
        Stop();
        Destroy(Node);
    }

    public virtual void StartMoving()
    {
        Node.Active = true;
        if (isMoving) return;
        isMoving = true;
        FrameUpdateVariables.OnMovementUpdated += OnMovementUpdated;
    }

    void Stop()
    {
        isMoving = false;
        FrameUpdateVariables.OnMovementUpdated -= OnMovementUpdated;
    }

    protected virtual void OnMovementUpdated(Vector3 displacement) { }

    /// <summary>Moves m_OnPathPosition to a fractional path point index, and returns the position in the projectile's lane there.</summary>
    protected Vector3 GetPosition(float pathIndex)
    {
        if (FrameUpdateVariables.PathPoints.Count == 0) return Node.Position;
        m_OnPathPosition = FrameUpdateVariables.EvaluatePath(pathIndex, out int from, out int to, out float ratio);
        var heights = FrameUpdateVariables.TotalLaneHeights;
        float height = to < heights.Count ? FrameUpdateVariables.LaneHeight(heights[from], heights[to], ratio, PathItemGenerator.GetLane(m_LaneOffset)) : 0;
        return m_OnPathPosition + new Vector3(m_LaneOffset, height + PathHeight, 0);
    }

    protected override void OnContact(Collider mine, Collider other)
    {
        if (other.IsTrigger && other.Node.Tag == PathItemCollision.Tag
            && other.Node.Get<PathItemCollision>()?.PathItem is Obstacle obstacle)
            HandleObstacleCollision(obstacle);
    }

    protected virtual void HandleObstacleCollision(Obstacle obstacle)
    {
        if (obstacle is not LethalObstacle or RespawnObstacle) return;
        obstacle.DestroyObstacle(false);
        GameEvents.Fire(CustomGameEvent.OnObstacleDestroyed, this, obstacle.Data.ObstacleId,
            FrameUpdateVariables.CurrentBiomeId, m_Owner.RideDefinition.CharacterId);
    }

    protected override void OnDestroyed() => Stop();
}
