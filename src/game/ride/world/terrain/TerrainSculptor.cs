namespace Velmora;

/// <summary>Carves the path's bed into the terrain row by row, each time the terrain has taken new heights, and lays the road into it.</summary>
public partial class TerrainSculptor : Component
{
    public const int NORMALIZATION_UNIT_RADIUS = 4;
    public static readonly Vector3 OFFSET = new(3.9f, 0, 0);
    public const float FORCED_TERRAIN_OFFSET_FROM_PATH = 0.1f;

    const float USED_PATH_RATIO = 0.95f;

    protected TerrainGenerator m_Terrain = null!;
    PathMeshGenerator? m_PathMesh;
    readonly List<Coord2> m_PathVertices = [];
    readonly Dictionary<Coord2, sPathPointInfo> m_CoordToPathPoint = [];
    Action<List<Coord2>, Dictionary<Coord2, sPathPointInfo>>? m_OnTerrainSculptingComplete;

    /// <summary>Receives the sculpted rows: their grid coordinates and the path points they belong to.</summary>
    public Action<List<Coord2>, Dictionary<Coord2, sPathPointInfo>>? OnTerrainSculptingComplete
    {
        get => m_OnTerrainSculptingComplete;
        set => m_OnTerrainSculptingComplete = value;
    }

    public PathMeshGenerator? PathMesh => m_PathMesh ??= Node.Get<PathMeshGenerator>();
    static IReadOnlyList<Vector3> PathPoints => FrameUpdateVariables.PathPoints;

    public void Initialize(TerrainGenerator terrain)
    {
        m_Terrain = terrain;
        terrain.OnDepthMappingComplete += OnDepthMappingComplete;
        m_PathVertices.EnsureCapacity(terrain.NbRows);
        m_CoordToPathPoint.EnsureCapacity(terrain.NbRows);
        PathMesh?.Initialize(terrain.MeshDepth, terrain.Node.LocalScale, terrain.MeshCenter);
    }

    public void Kill()
    {
        if (m_Terrain != null) m_Terrain.OnDepthMappingComplete -= OnDepthMappingComplete;
        PathMesh?.Clean();
    }

    public void OnDepthMappingComplete()
    {
        if (PathPoints != null) Normalize();
    }

    public void Normalize()
    {
        if (PathPoints.Count == 0) return;
        m_PathVertices.Clear();
        m_CoordToPathPoint.Clear();
        int end = (int)MathF.Floor(PathPoints.Count * USED_PATH_RATIO);
        float first = RowDepth(0);
        int next = PathPoints[0].Z >= first ? 0 : FirstPathPointGreaterThan(first, PathPoints, 0, end);
        int row = first <= PathPoints[next].Z ? FirstVertexGreaterThan(PathPoints[next].Z, 0, m_Terrain.MeshDepth) : 0;
        float depth = RowDepth(row);
        if (row > 0 && next > 0) SetVertexAndPathHeight(row - 1, RowDepth(row - 1), next - 1, next);
        else
        {
            SetVertexAndPathHeight(row, depth, Math.Max(next - 1, 0), next);
            if (++row <= m_Terrain.MeshDepth) depth = RowDepth(row);
        }
        while (next < end - 1 && row <= m_Terrain.MeshDepth)
        {
            next = FirstPathPointGreaterThan(depth, PathPoints, next, end);
            SetVertexAndPathHeight(row, depth, next - 1, next);
            if (++row <= m_Terrain.MeshDepth) depth = RowDepth(row);
        }
        PathMesh?.UpdatePathMesh();
        m_Terrain.OnVertexAdjustmentDone();
        m_OnTerrainSculptingComplete?.Invoke(m_PathVertices, m_CoordToPathPoint);
    }

    float RowDepth(int row) => m_Terrain.GetMeshVertexPosition(new(0, row)).Z;

    /// <summary>Returns the first point at or beyond a depth, or end.</summary>
    public static int FirstPathPointGreaterThan(float targetZ, IReadOnlyList<Vector3> points, int begin, int end)
    {
        while (end - begin > 1)
        {
            int center = (begin + end) / 2;
            if (targetZ <= points[center].Z) end = center;
            else begin = center;
        }
        return targetZ <= points[begin].Z ? begin : end;
    }

    /// <summary>Same as FirstPathPointGreaterThan, for the terrain's rows.</summary>
    public int FirstVertexGreaterThan(float targetZ, int begin, int end)
    {
        while (end - begin > 1)
        {
            int center = (begin + end) / 2;
            if (targetZ <= RowDepth(center)) end = center;
            else begin = center;
        }
        return targetZ <= RowDepth(begin) ? begin : end;
    }

    /// <summary>Raises or lowers the rest of the row to the world elevation.</summary>
    public virtual void AdjustTerrainAwayFromPath(Coord2 pathVertex, float startingHeight, float worldElevation) =>
        AdjustTerrainAwayFromPath(pathVertex, startingHeight, worldElevation, 0, m_Terrain.MeshWidth);

    public void AdjustTerrainAwayFromPath(Coord2 pathVertex, float startingHeight, float worldElevation, int minLimit, int maxLimit)
    {
        AdjustToElevation(pathVertex.y, worldElevation, minLimit, pathVertex.x - NORMALIZATION_UNIT_RADIUS - 1);
        AdjustToElevation(pathVertex.y, worldElevation, pathVertex.x + NORMALIZATION_UNIT_RADIUS + 1, maxLimit);
    }

    protected void AdjustToElevation(int row, float worldElevation, int firstColumn, int lastColumn)
    {
        float rise = worldElevation - m_Terrain.Node.Position.Y;
        for (int c = firstColumn; c <= lastColumn; c++) m_Terrain.AdjustMeshVertexHeight(new(c, row), rise);
    }
}
