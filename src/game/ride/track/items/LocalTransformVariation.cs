namespace Velmora;

/// <summary>Varies an item's transform slightly at random, so that no two look alike.</summary>
public sealed class LocalTransformVariation : Component
{
    [Stored] public Vector3 m_LocalPositionChangeLimit, m_LocalRotationChangeLimit, m_LocalScaleChangeLimit;
    [Stored] public Vector3 m_LocalPositionOffset = new(0, -0.2f, 0);

    public void ApplyRandomChanges(Node targetTransform, bool applyOffset)
    {
        Vector3 position = RandomWithin(m_LocalPositionChangeLimit), rotation = RandomWithin(m_LocalRotationChangeLimit),
            scale = RandomWithin(m_LocalScaleChangeLimit);
        if (applyOffset) position += m_LocalPositionOffset;
        targetTransform.LocalPosition += position;
        targetTransform.Rotate(rotation);
        targetTransform.LocalScale += scale;
    }

    static Vector3 RandomWithin(Vector3 limit) => new(Rng.Range(-limit.X, limit.X), Rng.Range(-limit.Y, limit.Y), Rng.Range(-limit.Z, limit.Z));
}
