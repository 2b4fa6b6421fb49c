namespace Velmora;

/// <summary>Where the path crosses a terrain row.</summary>
public readonly struct sPathPointInfo(Vector3 position, int pathMeshRow)
{
    readonly Vector3 m_Position = position;
    readonly int m_PathMeshRow = pathMeshRow;

    public Vector3 Position => m_Position;
    public int PathMeshRow => m_PathMeshRow;
}

/// <summary>Minimum or maximum distance of a prop from the path. 0 = no limit.</summary>
[Record]
public struct sOffsetLimit(float distance, bool isClamped, bool disableClampedProps)
{
    [Stored] public float m_Distance = distance;
    [Stored] public bool m_IsClamped = isClamped;
    [Stored] public bool m_DisableClampedProps = disableClampedProps;

    public readonly float Distance => m_Distance;
    public readonly bool IsClamped => m_IsClamped;                          // moves props beyond the limit to it
    public readonly bool DisableClampedProps => m_DisableClampedProps;      // or leaves them out
    public readonly bool IsEnabled => m_Distance > 0;
}

/// <summary>Everything needed to place a prop: its terrain cell, the path beside it, its limits, rotation and scale.</summary>
[Record]
public struct PropAssetParameters(Vector3 spawnPosition, float lowerRightVertex, float upperLeftVertex, float upperRightVertex,
    Vector3 currWorldRefPosition, Vector3 nextWorldRefPosition, sOffsetLimit minOffset, sOffsetLimit maxOffset,
    bool applyRotation, (bool isAbsolute, Quaternion rotation) rotationModifier, bool applyScaling, (bool isAbsolute, Vector3 scale) scalingModifier)
{
    public Vector3 m_SpawnPosition = spawnPosition;
    public float m_LowerRightVertex = lowerRightVertex, m_UpperLeftVertex = upperLeftVertex, m_UpperRightVertex = upperRightVertex;
    public Vector3 m_CurrWorldRefPosition = currWorldRefPosition, m_NextWorldRefPosition = nextWorldRefPosition;
    [Stored] public sOffsetLimit m_MinOffset = minOffset;
    [Stored] public sOffsetLimit m_MaxOffset = maxOffset;
    public bool m_ApplyRotation = applyRotation;
    public (bool isAbsolute, Quaternion rotation) m_RotationModifier = rotationModifier;
    public bool m_ApplyScaling = applyScaling;
    public (bool isAbsolute, Vector3 scale) m_ScalingModifier = scalingModifier;
    public float m_Slope;         // rise per unit of its length, for props that follow the road uphill

    public readonly Vector3 CurrRefPosition => m_CurrWorldRefPosition;
    public readonly Vector3 NextRefPosition => m_NextWorldRefPosition;
    public readonly sOffsetLimit MinOffset => m_MinOffset;
    public readonly sOffsetLimit MaxOffset => m_MaxOffset;
    public readonly (bool isAbsolute, Quaternion rotation) Rotation => m_RotationModifier;
    public readonly (bool isAbsolute, Vector3 scale) Scale => m_ScalingModifier;

    /// <summary>Resets everything except the limits.</summary>
    public void Initialize()
    {
        m_SpawnPosition = m_CurrWorldRefPosition = m_NextWorldRefPosition = Vector3.Zero;
        m_LowerRightVertex = m_UpperLeftVertex = m_UpperRightVertex = m_Slope = 0;
        m_ApplyRotation = m_ApplyScaling = false;
        SetRotation(true, Quaternion.Identity);
        SetScaling(true, Vector3.One);
    }

    public void SetReferencePoints(sPathPointInfo currPoint, sPathPointInfo nextPoint)
    {
        m_CurrWorldRefPosition = currPoint.Position;
        m_NextWorldRefPosition = nextPoint.Position;
    }

    public void SetRotation(bool isAbsolute, Quaternion rotation) => m_RotationModifier = (isAbsolute, rotation);
    public void SetScaling(bool isAbsolute, Vector3 scaleFactor) => m_ScalingModifier = (isAbsolute, scaleFactor);
}
