using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Layers of props along both edges of the road, such as fences, stones and roots, and a piece that marks where they begin.</summary>
public sealed class PathEdgeSceneryManager : PathSceneryManager
{
    static readonly Vector3 FLIPPED_VECTOR = new(-1, 1, 1);
    static readonly Vector3 ROTATION_AXIS = Vector3.UnitY;
    const float EDGE_SPACING_PADDING = 0.1f, LEAN_RATIO = 0.4f;
    const float RADIANS_TO_DEGREES = 57.29578f;
    const float DEGREES_TO_RADIANS = 0.017453292f;

    [Record]
    public sealed class PropLayer
    {
        [Stored] public List<string> m_PropIds = [];
        [Stored] public float m_LayerOffset;
        [Stored] public bool m_FollowPathAngle;
        [Stored] public float m_RotationAngle = 90;
        [Stored] public TieredOptimizationDictionaries.OptimizedFrequencies m_Frequency = new();

        FrequencyCalculator m_Calculator = null!;

        public string PropId => m_PropIds.Count > 0 ? m_PropIds[Rng.Range(0, m_PropIds.Count)] : "";
        public float LayerOffset => m_LayerOffset;
        public bool FollowPathAngle => m_FollowPathAngle;
        public Quaternion LeftSideRotation { get; private set; } = Quaternion.Identity;
        public Quaternion RightSideRotation { get; private set; } = Quaternion.Identity;
        public TieredOptimizationDictionaries.OptimizedFrequencies FrequencyDictionary => m_Frequency;

        public void Initialize(FrequencyCalculator frequencyCalculator)
        {
            m_Calculator = frequencyCalculator;
            LeftSideRotation = CreateYaw(-m_RotationAngle);
            RightSideRotation = CreateYaw(m_RotationAngle);
        }

        public bool ShouldSpawn()
        {
            float r = Rng.Value;
            if (m_Calculator.IsForced || (r != 0 && r <= m_Calculator.CurrentProbability))
            {
                m_Calculator.Reset();
                return true;
            }
            m_Calculator.IncrementCycle();
            return false;
        }
    }

    [Stored] public string m_FirstPropLeft = "", m_FirstPropRight = "";
    [Stored] public PropAssetParameters m_DefaultParameters;
    [Stored] public List<PropLayer> m_PropLayers = [];

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        m_DefaultParameters.m_ApplyRotation = m_DefaultParameters.m_ApplyScaling = true;
    }

    public override void SpawnScenery(Coord2 pathVertex, Coord2 nextPathVertex)
    {
        base.SpawnScenery(pathVertex, nextPathVertex);
        if (VisibilityProbability <= 0 || !FindRows(pathVertex, nextPathVertex, out int row, out int nextRow)) return;
        var left = CreateEdgeParameters(0, 1, out var leftEdge);
        var right = CreateEdgeParameters(m_PathMesh.MeshWidth, -1, out var rightEdge);
        foreach (var layer in m_PropLayers)
        {
            if (layer.ShouldSpawn()) Place(layer, left, PathMeshGenerator.MESH_EXTENTS - left.MaxOffset.Distance + layer.LayerOffset, leftEdge, 1);
            if (layer.ShouldSpawn())
                Place(layer, right,
                    -(PathMeshGenerator.MESH_EXTENTS - right.MaxOffset.Distance
                        + layer.LayerOffset + (layer.FollowPathAngle ? 0 : PathMeshGenerator.LANE_TO_LANE_DISTANCE)), rightEdge, -1);
        }

        PropAssetParameters CreateEdgeParameters(int column, int side, out Vector3 direction)
        {
            var parameters = SetPropAssetParamsForRow(m_DefaultParameters, pathVertex, nextPathVertex);
            Vector3 current = m_PathMesh.GetMeshVertexPosition(new(column, row)), next = m_PathMesh.GetMeshVertexPosition(new(column, nextRow));
            parameters.m_SpawnPosition = current;
            parameters.m_LowerRightVertex = current.Y;
            parameters.m_UpperLeftVertex = parameters.m_UpperRightVertex = next.Y;
            direction = next - current;
            parameters.SetScaling(false, side > 0 ? Vector3.One : FLIPPED_VECTOR);
            return parameters;
        }
    }

    void Place(PropLayer layer, PropAssetParameters parameters, float offsetX, Vector3 edge, int side)
    {
        if (FetchProp(layer.PropId) is not { } prop) return;
        parameters.m_SpawnPosition.X += offsetX;
        if (layer.FollowPathAngle) FollowEdge(ref parameters, edge, side, m_Terrain.MeshUnitLength);
        else parameters.SetRotation(false, side > 0 ? layer.LeftSideRotation : layer.RightSideRotation);
        PlaceProp(prop, parameters);
    }

    // Stretches each piece slightly past the next row, to leave no gap in bends. Uphill, posts lean less than the road, so that the rails meet.
    // Pieces on the right are mirrored.
    internal static void FollowEdge(ref PropAssetParameters parameters, Vector3 edge, int side, float length)
    {
        float horizontalLength = (edge with { Y = 0 }).Length();
        if (horizontalLength <= 0) return;
        float lean = LEAN_RATIO * MathF.Atan2(edge.Y, horizontalLength), stretch = (horizontalLength + EDGE_SPACING_PADDING) / length;
        parameters.SetScaling(false, new(side * stretch / MathF.Cos(lean), 1, 1));
        var yaw = CreateYaw(-MathF.Atan2(edge.Z, edge.X) * RADIANS_TO_DEGREES + (side < 0 ? 180 : 0));
        parameters.SetRotation(false, yaw * Quaternion.CreateFromAxisAngle(Vector3.UnitZ, side * lean));
        parameters.m_Slope = stretch * (edge.Y / horizontalLength - MathF.Tan(lean));
    }

    bool FindRows(Coord2 pathVertex, Coord2 nextPathVertex, out int row, out int nextRow)
    {
        row = nextRow = 0;
        if (m_PathPositionCoordinates == null || !m_PathPositionCoordinates.TryGetValue(pathVertex, out var current)
            || !m_PathPositionCoordinates.TryGetValue(nextPathVertex, out var next)) return false;
        row = current.PathMeshRow;
        nextRow = next.PathMeshRow;
        return true;
    }

    protected override void OnFirstVisibleRow(Coord2 pathVertex, Coord2 nextPathVertex)
    {
        AddEndProp(m_FirstPropLeft, 0, pathVertex, nextPathVertex);
        AddEndProp(m_FirstPropRight, m_PathMesh.MeshWidth, pathVertex, nextPathVertex);
    }

    void AddEndProp(string propId, int xVertex, Coord2 pathVertex, Coord2 nextPathVertex)
    {
        if (string.IsNullOrEmpty(propId) || !FindRows(pathVertex, nextPathVertex, out int row, out int nextRow) || FetchProp(propId) is not { } prop) return;
        Vector3 current = m_PathMesh.GetMeshVertexPosition(new(xVertex, row)), next = m_PathMesh.GetMeshVertexPosition(new(xVertex, nextRow));
        var parameters = SetPropAssetParamsForRow(m_DefaultParameters, pathVertex, nextPathVertex);
        parameters.SetScaling(false, Vector3.One);
        parameters.SetRotation(false, Quaternion.Identity);
        parameters.m_SpawnPosition = current;
        parameters.m_LowerRightVertex = current.Y;
        parameters.m_UpperLeftVertex = parameters.m_UpperRightVertex = next.Y;
        PlaceProp(prop, parameters);
    }

    static Quaternion CreateYaw(float degrees) => Quaternion.CreateFromAxisAngle(ROTATION_AXIS, degrees * DEGREES_TO_RADIANS);

    void SetLayerFrequencies(eDeviceClass deviceClass)
    {
        foreach (var layer in m_PropLayers) layer.Initialize(CreatePropFrequencyCalculator(layer.FrequencyDictionary, deviceClass));
    }

    public override void HighEndOptimization() => SetLayerFrequencies(eDeviceClass.HIGH_END);
    public override void MidEndOptimization() => SetLayerFrequencies(eDeviceClass.MID_END);
    public override void LowEndOptimization() => SetLayerFrequencies(eDeviceClass.LOW_END);
}
