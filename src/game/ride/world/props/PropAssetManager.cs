namespace Velmora;

/// <summary>The single, invisible instance of a kind of prop. Holds the mesh and computes where its copies stand in a terrain cell.</summary>
public class PropAssetManager : Component, ITieredOptimization
{
    public const float EPSILON = 0.01f;
    const float RoadEdge = 3.5f, CameraOffset = 6, BehindCameraOffset = 15;   // to the right of the road's center
    const float MaxHeightNearRoad = 1.6f, MaxHeightNearCamera = 1.15f, SideViewMargin = 6;

    /// <summary>Maximum random offset of a copy, as a fraction of half a cell.</summary>
    [Stored] public float m_HorizontalOffsetRange = 1, m_DepthOffsetRange = 1;

    /// <summary>Placed on the road instead of the terrain.</summary>
    [Stored] public bool m_IsPathProp;

    /// <summary>Maximum height difference in this prop's cell, as a fraction of the terrain's MaxElevationChange.</summary>
    [Stored] public float m_SteepnessThreshold = 1;

    /// <summary>Radius of the shadow cast on the ground; 0 = none.</summary>
    [Stored] public float m_ShadowRadius;

    /// <summary>Minimum distance from a tree to other trunks, but only as far as their shadows reach; 0 = crowns may overlap.</summary>
    [Stored] public float m_Spacing;

    [Stored] public Mesh? m_LodMesh;

    protected float m_MaxElevationChange;
    protected Vector2 m_UnitDimension, m_HalfUnit, m_OffsetRange;
    protected MeshRenderer? m_MeshRenderer;
    Mesh? m_SharedMesh;
    float height;
    Vector3 m_MeshOffset, m_MeshLossyScale = Vector3.One;
    Quaternion m_MeshRotation = Quaternion.Identity;
    protected readonly List<Vector3> m_MeshPositions = [];
    readonly List<Prop.sTransform> propTransforms = [];
    readonly List<Prop.sTransform[]> resultBuffers = [];  // indexed by length

    public Mesh? Mesh => m_SharedMesh;
    public Material? SharedMaterial => m_MeshRenderer?.SharedMaterial;
    public Vector3 MeshOffset => m_MeshOffset;
    public float MaxAllowedSteepness => m_SteepnessThreshold * m_MaxElevationChange;

    public virtual void Initialize(TerrainGenerator terrain)
    {
        TieredOptimizationHelper.Optimize(this);
        float unit = terrain.MeshUnitLength;
        m_UnitDimension = m_IsPathProp ? new(PathMeshGenerator.LANE_TO_LANE_DISTANCE, unit / PathMeshGenerator.ROW_MULTIPLIER) : new(unit, unit);
        m_HalfUnit = m_UnitDimension * 0.5f;
        m_MaxElevationChange = terrain.MaxElevationChange;
        GetMeshFilterData();
        PopulateMeshPositions(SetOffsetRanges());
    }

    void GetMeshFilterData()
    {
        m_MeshRenderer = Node.Find<MeshRenderer>(includeInactive: true);
        if (m_MeshRenderer?.Mesh is not { } mesh) return;
        // A copy, because placing props writes the second texture coordinates and the template must keep its own.
        m_SharedMesh = m_MeshRenderer.Mesh = new() { Name = mesh.Name, Positions = mesh.Positions, Normals = mesh.Normals, Colors = mesh.Colors,
            Indices = mesh.Indices, Submeshes = mesh.Submeshes };
        if (mesh.GetUv() is { } uvs) m_SharedMesh.SetUv(0, uvs);
        m_SharedMesh.MarkDirty(MeshAttributes.All);
        m_MeshOffset = m_MeshRenderer.Node.Position - Node.Position;
        m_MeshRotation = m_MeshRenderer.Node.Rotation;
        m_MeshLossyScale = m_MeshRenderer.Node.WorldScale;
        height = m_SharedMesh.Bounds.Max.Y * m_MeshLossyScale.Y;
    }

    /// <summary>Returns what PopulateMeshPositions needs: the center of the cell, or the size of a part if there are several copies.</summary>
    protected virtual Vector3 SetOffsetRanges()
    {
        m_OffsetRange = (m_HalfUnit - new Vector2(EPSILON)) * new Vector2(Math.Clamp(m_HorizontalOffsetRange, 0, 1), Math.Clamp(m_DepthOffsetRange, 0, 1));
        return new(m_HalfUnit.X, 0, m_HalfUnit.Y);
    }

    protected virtual void PopulateMeshPositions(Vector3 point) => AddToMeshPositions(point);

    protected void AddToMeshPositions(Vector3 localPosition) => m_MeshPositions.Add(localPosition);

    protected virtual Vector3 CreateOffset() => new(Rng.Range(-m_OffsetRange.X, m_OffsetRange.X), 0, Rng.Range(-m_OffsetRange.Y, m_OffsetRange.Y));

    protected virtual Prop.sTransform AdjustTransform(in PropAssetParameters propParams, Prop.sTransform transform) => transform;

    /// <summary>Returns the copies for one cell, or null if it is too steep or they would be in the way. The next call may reuse the array.</summary>
    public Prop.sTransform[]? GetLocalTransforms(in PropAssetParameters propParams)
    {
        float spawnHeight = propParams.m_SpawnPosition.Y, maxSteepness = MaxAllowedSteepness;
        if (MathF.Abs(spawnHeight - propParams.m_LowerRightVertex) >= maxSteepness || MathF.Abs(spawnHeight - propParams.m_UpperLeftVertex) >= maxSteepness
            || MathF.Abs(spawnHeight - propParams.m_UpperRightVertex) >= maxSteepness) return null;
        propTransforms.Clear();
        var rotation = GetWorldMeshRotation(propParams);
        var scale = GetLossyMeshScale(propParams);
        var offsetScale = propParams is { m_ApplyScaling: true, m_ScalingModifier.isAbsolute: false } ? propParams.m_ScalingModifier.scale : Vector3.One;
        foreach (var position in m_MeshPositions)
        {
            var localPosition = position + CreateOffset();
            if (!TryClampOffset(propParams, ref localPosition) || OccludesPlayer(propParams.m_SpawnPosition + localPosition)) continue;
            localPosition = GetLocalMeshPosition(localPosition, propParams.m_SpawnPosition, propParams.m_LowerRightVertex, propParams.m_UpperLeftVertex,
                propParams.m_UpperRightVertex);
            propTransforms.Add(AdjustTransform(propParams,
                new() { Position = localPosition + m_MeshOffset * offsetScale, Rotation = rotation, Scale = scale, Slope = propParams.m_Slope }));
        }
        if (propTransforms.Count == 0) return null;
        while (resultBuffers.Count <= propTransforms.Count) resultBuffers.Add(new Prop.sTransform[resultBuffers.Count]);
        propTransforms.CopyTo(resultBuffers[propTransforms.Count]);
        return resultBuffers[propTransforms.Count];
    }

    // Only low props may stand between the road and the side-view camera.
    bool OccludesPlayer(Vector3 position)
    {
        if (height < MaxHeightNearCamera
            || !(PathMeshGenerator.IsInSideView(position.Z - SideViewMargin) || PathMeshGenerator.IsInSideView(position.Z + SideViewMargin)))
            return false;
        float offset = position.X - FrameUpdateVariables.FindPathPointAtDepth(position.Z).X;
        return offset is > RoadEdge and < BehindCameraOffset && (offset > CameraOffset || height > MaxHeightNearRoad);
    }

    // Distances are measured along x only. Returns false if this copy must be left out.
    static bool TryClampOffset(in PropAssetParameters limits, ref Vector3 position)
    {
        if (!limits.MinOffset.IsClamped && !limits.MaxOffset.IsClamped) return true;
        Vector3 current = limits.CurrRefPosition, next = limits.NextRefPosition;
        float x = position.X + limits.m_SpawnPosition.X, toCurrent = MathF.Abs(x - current.X), toNext = MathF.Abs(x - next.X);
        if (limits.MinOffset.IsClamped && (toCurrent < limits.MinOffset.Distance || toNext < limits.MinOffset.Distance))
        {
            if (limits.MinOffset.DisableClampedProps) return false;
            position.X += GetClampedOffset(limits.MinOffset.Distance, position + limits.m_SpawnPosition, toCurrent <= toNext ? current : next);
        }
        if (limits.MaxOffset.IsClamped && (toCurrent > limits.MaxOffset.Distance || toNext > limits.MaxOffset.Distance))
        {
            if (limits.MaxOffset.DisableClampedProps) return false;
            position.X += GetClampedOffset(limits.MaxOffset.Distance, position + limits.m_SpawnPosition, toCurrent >= toNext ? current : next);
        }
        return true;
    }

    /// <summary>Returns the x offset that moves the mesh to exactly the given distance from the reference, on the side where it is.</summary>
    public static float GetClampedOffset(float distance, Vector3 meshPosition, Vector3 refPosition)
    {
        float offset = meshPosition.X - refPosition.X;
        return offset > 0 ? distance - offset : -(distance + offset);
    }

    /// <summary>Raises a position to the sloped surface between the cell's four vertices.</summary>
    public Vector3 GetLocalMeshPosition(Vector3 position, Vector3 spawnPosition, float lowerRight, float upperLeft, float upperRight)
    {
        float a = Math.Clamp(position.X / m_UnitDimension.X, 0, 1), b = Math.Clamp(position.Z / m_UnitDimension.Y, 0, 1);
        float ground = spawnPosition.Y * (1 - a) * (1 - b) + lowerRight * a * (1 - b) + upperLeft * (1 - a) * b + upperRight * a * b;
        return position with { Y = position.Y + ground - spawnPosition.Y };
    }

    Quaternion GetWorldMeshRotation(in PropAssetParameters p)
    {
        if (!p.m_ApplyRotation) return m_MeshRotation;
        var (isAbsolute, rotation) = p.m_RotationModifier;
        return isAbsolute ? rotation : m_MeshRenderer!.Node.Rotation * rotation;
    }

    Vector3 GetLossyMeshScale(in PropAssetParameters p)
    {
        if (!p.m_ApplyScaling) return m_MeshLossyScale;
        var (isAbsolute, scale) = p.m_ScalingModifier;
        return isAbsolute ? scale : m_MeshRenderer!.Node.WorldScale * scale;
    }

    public virtual void Clean()
    {
        if (m_SharedMesh != null) Destroy(m_SharedMesh);
        m_SharedMesh = null;
    }

    public virtual void HighEndOptimization() { }
    public virtual void MidEndOptimization() { }
    public virtual void LowEndOptimization() { }
    public virtual void LowEndAndroidOptimization() => LowEndOptimization();
}
