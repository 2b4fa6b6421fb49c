namespace Velmora;

/// <summary>The one instance of a kind of prop. It is never seen: it knows the mesh and answers where copies of it stand in a cell of the ground.</summary>
public class PropAssetManager : Component, ITieredOptimization
{
    public const float EPSILON = 0.01f;
    const float RoadSide = 3.5f, SideCamera = 6, BehindCamera = 15;           // to the right of the road's middle
    const float LowBeforeRoad = 1.6f, LowBeforeCamera = 1.15f, Margin = 6;

    /// <summary>Shares of the half cell that chance may move a copy by.</summary>
    [Stored] public float m_HorizontalOffsetRange = 1, m_DepthOffsetRange = 1;

    /// <summary>Stands on the road, not on the ground.</summary>
    [Stored] public bool m_IsPathProp;

    /// <summary>Share of the ground's greatest height that a cell may climb under this prop.</summary>
    [Stored] public float m_SteepnessThreshold = 1;

    /// <summary>Radius of the shade that it throws on the ground; 0 = none.</summary>
    [Stored] public float m_ShadeRadius;

    /// <summary>How far a tree keeps from the next trunk, at most as far as that one's shade; 0 = crowns may meet.</summary>
    [Stored] public float m_Apart;

    /// <summary>A simpler form for the distance.</summary>
    [Stored] public Mesh? m_FarMesh;

    protected float m_MaxElevationChange;
    protected Vector2 m_UnitDimension, m_HalfUnit, m_OffsetRange;
    protected MeshRenderer? m_MeshRenderer;
    Mesh? m_SharedMesh;
    float height;
    Vector3 m_MeshOffset, m_MeshLossyScale = Vector3.One;
    Quaternion m_MeshRotation = Quaternion.Identity;
    protected readonly List<Vector3> m_MeshPositions = [];
    readonly List<Prop.sTransform> propTransforms = [];
    readonly List<Prop.sTransform[]> answers = [];       // by their length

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
        m_MeshRenderer = Node.Find<MeshRenderer>(inactive: true);
        if (m_MeshRenderer?.Mesh is not { } mesh) return;
        // Placing copies writes the second texture coordinates: those of the template stay as they are.
        m_SharedMesh = m_MeshRenderer.Mesh = new() { Name = mesh.Name, Points = mesh.Points, Normals = mesh.Normals, Colors = mesh.Colors,
            Triangles = mesh.Triangles, Parts = mesh.Parts };
        if (mesh.Uv() is { } uvs) m_SharedMesh.SetUv(0, uvs);
        m_SharedMesh.Changed(MeshPart.All);
        m_MeshOffset = m_MeshRenderer.Node.Position - Node.Position;
        m_MeshRotation = m_MeshRenderer.Node.Rotation;
        m_MeshLossyScale = m_MeshRenderer.Node.WorldScale;
        height = m_SharedMesh.Bounds.Max.Y * m_MeshLossyScale.Y;
    }

    /// <summary>Answers the middle of the cell.</summary>
    protected virtual Vector3 SetOffsetRanges()
    {
        m_OffsetRange = (m_HalfUnit - new Vector2(EPSILON)) * new Vector2(Math.Clamp(m_HorizontalOffsetRange, 0, 1), Math.Clamp(m_DepthOffsetRange, 0, 1));
        return new(m_HalfUnit.X, 0, m_HalfUnit.Y);
    }

    protected virtual void PopulateMeshPositions(Vector3 point) => AddToMeshPositions(point);

    protected void AddToMeshPositions(Vector3 localPosition) => m_MeshPositions.Add(localPosition);

    protected virtual Vector3 CreateOffset() => new(Dice.Range(-m_OffsetRange.X, m_OffsetRange.X), 0, Dice.Range(-m_OffsetRange.Y, m_OffsetRange.Y));

    protected virtual Prop.sTransform AdjustTransform(in PropAssetParameters propParams, Prop.sTransform transform) => transform;

    /// <summary>The copies for one cell, or none where it is too steep or they would stand in the way. The next call may use the same array again.</summary>
    public Prop.sTransform[]? GetLocalTransforms(in PropAssetParameters propParams)
    {
        float spawn = propParams.m_SpawnPosition.Y, steepest = MaxAllowedSteepness;
        if (MathF.Abs(spawn - propParams.m_LowerRightVertex) >= steepest || MathF.Abs(spawn - propParams.m_UpperLeftVertex) >= steepest
            || MathF.Abs(spawn - propParams.m_UpperRightVertex) >= steepest) return null;
        propTransforms.Clear();
        var rotation = GetWorldMeshRotation(propParams);
        var scale = GetLossyMeshScale(propParams);
        var reach = propParams is { m_ApplyScaling: true, m_ScalingModifier.isAbsolute: false } ? propParams.m_ScalingModifier.scale : Vector3.One;
        foreach (var position in m_MeshPositions)
        {
            var place = position + CreateOffset();
            if (!KeepWithinLimits(propParams, ref place) || HidesTheRider(propParams.m_SpawnPosition + place)) continue;
            place = GetLocalMeshPosition(place, propParams.m_SpawnPosition, propParams.m_LowerRightVertex, propParams.m_UpperLeftVertex,
                propParams.m_UpperRightVertex);
            propTransforms.Add(AdjustTransform(propParams, new() { Position = place + m_MeshOffset * reach, Rotation = rotation, Scale = scale, Rise = propParams.m_Rise }));
        }
        if (propTransforms.Count == 0) return null;
        while (answers.Count <= propTransforms.Count) answers.Add(new Prop.sTransform[answers.Count]);
        propTransforms.CopyTo(answers[propTransforms.Count]);
        return answers[propTransforms.Count];
    }

    // Between the road and the camera that watches it from the side only low things grow.
    bool HidesTheRider(Vector3 place)
    {
        if (height < LowBeforeCamera || !(PathMeshGenerator.IsSeenFromTheSide(place.Z - Margin) || PathMeshGenerator.IsSeenFromTheSide(place.Z + Margin)))
            return false;
        float aside = place.X - FrameUpdateVariables.FindPathPointAtDepth(place.Z).X;
        return aside is > RoadSide and < BehindCamera && (aside > SideCamera || height > LowBeforeRoad);
    }

    // Distances count along x only. False: this copy is left out.
    static bool KeepWithinLimits(in PropAssetParameters limits, ref Vector3 place)
    {
        if (!limits.MinOffset.IsClamped && !limits.MaxOffset.IsClamped) return true;
        Vector3 curr = limits.CurrRefPosition, next = limits.NextRefPosition;
        float x = place.X + limits.m_SpawnPosition.X, toCurr = MathF.Abs(x - curr.X), toNext = MathF.Abs(x - next.X);
        if (limits.MinOffset.IsClamped && (toCurr < limits.MinOffset.Distance || toNext < limits.MinOffset.Distance))
        {
            if (limits.MinOffset.DisableClampedProps) return false;
            place.X += GetClampedOffset(limits.MinOffset.Distance, place + limits.m_SpawnPosition, toCurr <= toNext ? curr : next);
        }
        if (limits.MaxOffset.IsClamped && (toCurr > limits.MaxOffset.Distance || toNext > limits.MaxOffset.Distance))
        {
            if (limits.MaxOffset.DisableClampedProps) return false;
            place.X += GetClampedOffset(limits.MaxOffset.Distance, place + limits.m_SpawnPosition, toCurr >= toNext ? curr : next);
        }
        return true;
    }

    /// <summary>The way to the place exactly so far from the reference, on the side where the mesh is.</summary>
    public static float GetClampedOffset(float minDistance, Vector3 meshPosition, Vector3 refPosition)
    {
        float away = meshPosition.X - refPosition.X;
        return away > 0 ? minDistance - away : -(minDistance + away);
    }

    /// <summary>On the slanted surface between the cell's four corners.</summary>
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
