namespace Velmora;

/// <summary>Changes an item a little by chance, so that no two look alike.</summary>
public sealed class LocalTransformVariation : Component
{
    [Stored] public Vector3 m_LocalPositionChangeLimit, m_LocalRotationChangeLimit, m_LocalScaleChangeLimit;
    [Stored] public Vector3 m_LocalPositionOffset = new(0, -0.2f, 0);

    public void ApplyRandomChanges(Node targetTransform, bool applyOffset)
    {
        Vector3 position = Within(m_LocalPositionChangeLimit), rotation = Within(m_LocalRotationChangeLimit), scale = Within(m_LocalScaleChangeLimit);
        if (applyOffset) position += m_LocalPositionOffset;
        targetTransform.LocalPosition += position;
        targetTransform.Turn(rotation);
        targetTransform.LocalScale += scale;
    }

    static Vector3 Within(Vector3 limit) => new(Dice.Range(-limit.X, limit.X), Dice.Range(-limit.Y, limit.Y), Dice.Range(-limit.Z, limit.Z));
}
