namespace Velmora;

/// <summary>Follows its lane, falls where the ground drops, and may float over gaps.</summary>
public class PathProjectile : Projectile
{
    const float FALLING_GRAVITY = -40, FALL_HEIGHT_TRIGGER = 3, CHASM_COLLIDER_BUFFER = 1.5f, Idle = -1;

    [Stored] public float m_OffsetFromGround;
    [Stored] public bool m_ChasmFloater, m_LimitFallHeight = true;
    [Stored] public Vector3 m_Rotation;

    float m_DistanceMoved, m_MaxDistance, m_FallTime = Idle, m_StartHeight;
    Vector3 m_PreviousPosition, m_DeltaMovement;
    readonly List<Collider> m_RespawnColliders = [];      // of the gaps below it

    public virtual void StartMoving(Vector3 startPosition, float startOffset, float xOffset, float maxDistance, float speed)
    {
        (m_MaxDistance, m_DistanceMoved, m_Speed) = (maxDistance, 0, speed);
        (m_OnPathPosition, m_LaneOffset, m_FallTime) = (startPosition, xOffset, Idle);
        Vector3 position = GetPosition(FrameUpdateVariables.PathPointIndexAheadOf(startPosition, ref startOffset, 0));
        m_PreviousPosition = position;
        UpdatePosition(position, false);
        StartMoving();
    }

    protected override void OnMovementUpdated(Vector3 displacement) => MoveProjectile();

    protected virtual void MoveProjectile()
    {
        float step = EffectiveSpeed * Time.Delta, remaining = step;
        Vector3 previousPosition = Node.Position;
        float index = FrameUpdateVariables.PathPointIndexAheadOf(m_OnPathPosition, ref remaining, 0);
        UpdatePosition(GetPosition(index), m_LimitFallHeight);
        m_DeltaMovement = Node.Position - previousPosition;
        UpdateRotation();
        m_DistanceMoved += step - remaining;
        if (m_DistanceMoved >= m_MaxDistance) DestroyProjectile(false);
    }

    protected virtual void UpdatePosition(Vector3 pathPosition, bool limitFallHeight)
    {
        float y = pathPosition.Y;
        for (int i = m_RespawnColliders.Count - 1; i >= 0; i--)
        {
            if (!m_RespawnColliders[i].Exists) m_RespawnColliders.RemoveAt(i);
            else y = MathF.Max(y, m_RespawnColliders[i].Bounds.Max.Y + CHASM_COLLIDER_BUFFER);
        }
        y += m_OffsetFromGround;
        if (m_FallTime < 0 && limitFallHeight && m_PreviousPosition.Y - y > FALL_HEIGHT_TRIGGER * m_Owner.MaxSpeedScale)
            (m_FallTime, m_StartHeight) = (0, m_PreviousPosition.Y);
        if (m_FallTime >= 0)
        {
            float height = m_StartHeight + FALLING_GRAVITY * m_FallTime * m_FallTime;
            if (height > y)
            {
                m_FallTime += Time.Delta;
                y = height;
            }
            else m_FallTime = Idle;
        }
        Node.Position = m_PreviousPosition = pathPosition with { Y = y };
    }

    void UpdateRotation() =>
        Node.LocalAngles = m_Rotation with { Y = m_DeltaMovement.Z > 0 ? float.RadiansToDegrees(MathF.Atan2(m_DeltaMovement.X, m_DeltaMovement.Z)) : 0 };

    protected override void OnContact(Collider mine, Collider other)
    {
        if (m_ChasmFloater && IsChasm(other))
        {
            if (!m_RespawnColliders.Contains(other)) m_RespawnColliders.Add(other);
        }
        else base.OnContact(mine, other);
    }

    protected override void OnContactEnd(Collider mine, Collider other) => m_RespawnColliders.Remove(other);

    static bool IsChasm(Collider other) => other.Node.Tag == PathItemCollision.Tag && other.Node.Get<PathItemCollision>()?.PathItem is RespawnObstacle;
}

/// <summary>A fireball with a trail. At the end of its range it stops glowing, and is removed once the trail has died out.</summary>
public class FireProjectile : PathProjectile
{
    [Stored] public Particles? m_ParticleSystem;

    protected bool m_IsMarkedForDestruction;

    public override void StartMoving(Vector3 startPosition, float startOffset, float xOffset, float maxDistance, float speed)
    {
        base.StartMoving(startPosition, startOffset, xOffset, maxDistance, speed);
        m_ParticleSystem?.Play();
    }

    public override void DestroyProjectile(bool immediate)
    {
        if (immediate || m_ParticleSystem == null) base.DestroyProjectile(true);
        else if (!m_IsMarkedForDestruction)
        {
            m_ParticleSystem.Stop();
            m_IsMarkedForDestruction = true;
        }
    }

    protected override void OnMovementUpdated(Vector3 displacement)
    {
        base.OnMovementUpdated(displacement);
        if (m_IsMarkedForDestruction && m_ParticleSystem?.Count is null or 0) DestroyProjectile(true);
    }
}
