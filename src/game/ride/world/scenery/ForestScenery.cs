using System.Collections.ObjectModel;
using Vorel.ResourceLoader;
using Vorel.Types;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Trees that are turned in opposite directions on the two sides of the path. Those on the right are also mirrored.</summary>
public class ForestScenery : PropSceneryManager
{
    public static readonly Vector3 FLIPPED_VECTOR = new(-1, 1, 1);
    public static readonly Vector3 ROTATION_AXIS = Vector3.UnitY;
    public const float DEFAULT_ROTATION_ANGLE = 10;

    const float DEGREES_TO_RADIANS = 0.017453292f;

    [Stored] public Vector3 m_PropScaling = Vector3.One;
    [Stored] public float m_RotationAngle = DEFAULT_ROTATION_ANGLE;

    Vector3 m_LeftSideScaling, m_RightSideScaling;
    Quaternion m_LeftSideRotation = Quaternion.Identity, m_RightSideRotation = Quaternion.Identity;
    bool m_IsOnLeftSide = true;

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        m_PropAssetParameters.m_ApplyRotation = m_PropAssetParameters.m_ApplyScaling = true;
        m_LeftSideScaling = m_PropScaling;
        m_RightSideScaling = FLIPPED_VECTOR * m_PropScaling;
        m_LeftSideRotation = Quaternion.CreateFromAxisAngle(ROTATION_AXIS, -m_RotationAngle * DEGREES_TO_RADIANS);
        m_RightSideRotation = Quaternion.CreateFromAxisAngle(ROTATION_AXIS, m_RotationAngle * DEGREES_TO_RADIANS);
    }

    protected override void OnSpawnSceneryLoopStarted(int colIndex, Coord2 pathVertex) => m_IsOnLeftSide = pathVertex.x >= colIndex;

    protected override PropAssetParameters SetPropAssetParamsForVertex(PropAssetParameters defaultParams)
    {
        defaultParams.SetScaling(false, m_IsOnLeftSide ? m_LeftSideScaling : m_RightSideScaling);
        defaultParams.SetRotation(false, m_IsOnLeftSide ? m_LeftSideRotation : m_RightSideRotation);
        return defaultParams;
    }
}

/// <summary>A forest with undergrowth.</summary>
public sealed class ExtendedForestScenery : ForestScenery
{
    [Stored] public Loader m_SmallPropLoader = null!;
    [Stored] public PropAssetParameters m_SmallPropParameters;
    [Stored] public TieredOptimizationDictionaries.OptimizedFrequencies m_SmallPropFrequencies = new();

    FrequencyCalculator m_SmallPropFrequency = null!;
    ReadOnlyCollection<string>? m_SmallPropKeys;
    bool m_IsSmallProp;
    Coord2 currentCoord;

    public MinMaxInt SmallPropOffsetRange { get; private set; }

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        m_SmallPropParameters.Initialize();
        SmallPropOffsetRange = new((int)MathF.Floor(m_SmallPropParameters.MinOffset.Distance / terrain.MeshUnitLength),
            (int)MathF.Floor(m_SmallPropParameters.MaxOffset.Distance / terrain.MeshUnitLength));
    }

    protected override void CreateBatchAnchors()
    {
        base.CreateBatchAnchors();
        CreateBatchAnchors(m_SmallPropLoader, m_DefaultDrawingLimit);
        m_SmallPropKeys = new([.. m_SmallPropLoader.AssetPathList.Select(asset => asset.Key)]);
    }

    public override PropAssetManager? FetchProp() => m_IsSmallProp && m_SmallPropKeys is { Count: > 0 } ? PickRandom(m_SmallPropKeys) : base.FetchProp();

    protected override PropAssetManager? FetchProp(string propId, ref Coord2 coordOffset)
    {
        if (!m_IsSmallProp) return base.FetchProp(propId, ref coordOffset);
        return RollSpawn(m_SmallPropFrequency, ref coordOffset) ? FetchProp(propId) : null;
    }

    protected override void CreateAdditionalProps(Coord2 pathVertex, Coord2 nextPathVertex, Coord2 lastPropVertex)
    {
        int margin = m_PropMarginUnits, near = SmallPropOffsetRange.Min, far = SmallPropOffsetRange.Max;
        if (pathVertex.y < margin || pathVertex.y >= m_Terrain.MeshDepth - margin) return;
        m_IsSmallProp = true;
        var parameters = SetPropAssetParamsForRow(m_SmallPropParameters, pathVertex, nextPathVertex);
        currentCoord = new(0, pathVertex.y);
        int end = Math.Min(m_Terrain.MeshWidth - margin, pathVertex.x + far);
        for (currentCoord.x = Math.Max(margin, pathVertex.x - far); currentCoord.x < end; currentCoord.x++)
        {
            parameters = SetPropAssetParamsForVertex(parameters);
            if (currentCoord.x >= pathVertex.x - near && currentCoord.x < pathVertex.x + near) continue;
            AssignPropToPosition(parameters, currentCoord, "", false);
            m_HasSpawnedScenery = true;
        }
        m_IsSmallProp = false;
    }

    void SetSmallPropTier(eDeviceClass deviceClass) => m_SmallPropFrequency = CreatePropFrequencyCalculator(m_SmallPropFrequencies, deviceClass);

    public override void HighEndOptimization()
    {
        base.HighEndOptimization();
        SetSmallPropTier(eDeviceClass.HIGH_END);
    }

    public override void MidEndOptimization()
    {
        base.MidEndOptimization();
        SetSmallPropTier(eDeviceClass.MID_END);
    }

    public override void LowEndOptimization()
    {
        base.LowEndOptimization();
        SetSmallPropTier(eDeviceClass.LOW_END);
    }

    public override void LowEndAndroidOptimization()
    {
        base.LowEndAndroidOptimization();
        SetSmallPropTier(eDeviceClass.LOW_END_ANDROID);
    }
}
