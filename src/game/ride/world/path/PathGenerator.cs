using System.Globalization;
using System.Text;
using Vorel.Curves;

namespace Velmora;

/// <summary>Keeps the ride's path endless: adds bends as far as the terrain reaches, drops
/// what lies behind, and reports a position for track items every three units.</summary>
[Requires(typeof(ExtendedBezierPath))]
public sealed class PathGenerator : Component
{
    public const float EXTEND_PATH_THRESHOLD = 0.3f;
    public const float PATH_ITEM_SEPARATION = 3.0f;
    public const float LINE_WIDTH = 4.0f;
    public const float NODE_WIDTH = 0.1f;

    /// <summary>A second path that simulates the next stretch before it is built.</summary>
    [Stored] public ExtendedBezierPath? m_SimulatedPath;
    [Stored] public bool m_DrawGeneratedPaths, m_DrawPathLanes, m_DrawPathElevation;

    TerrainGenerator m_Terrain = null!;
    ExtendedBezierPath m_Path = null!;
    PathDeviation m_DeviationValues = null!;
    float m_CurrentGenerationRatio;
    Coord2 m_GenerationCoord, m_GenerationDeviation;
    readonly List<List<Vector3>> m_PathLaneNodes = [];
    readonly List<Vector3>[] pointBuffers = [[], []];   // readers keep the previous list while the next one is filled
    int bufferIndex;
    Action<Vector3, bool>? extend;

    /// <summary>(simulated path, ratio where item generation resumes, extend). The listener must extend the real path before returning.</summary>
    public event Action<ExtendedBezierPath, float, Action<Vector3, bool>>? OnPathReadyForExtension;
    public event Action<Vector3>? OnItemGenerationPointReached;
    public event Action? OnPathItemGenerationDone;

    public PathDeviation DeviationValues => m_DeviationValues;
    internal ExtendedBezierPath Path => m_Path;

    /// <summary>Creates the first path, from the terrain's first row to its center. Returns the rider's start position.</summary>
    public Vector3 Initialize(TerrainGenerator terrain, PathDeviation? deviationValues)
    {
        m_Terrain = terrain;
        m_Path = Node.Get<ExtendedBezierPath>()!;
        m_DeviationValues = deviationValues ?? new PathDeviation();
        Node.Position = Vector3.Zero;
        var c = terrain.MeshCenter;
        m_Path.GenerateInitialPath(terrain.GetMeshVertexPosition(new(c.x, 0)), terrain.GetMeshVertexPosition(new(c.x, c.y / 2)),
            terrain.GetMeshVertexPosition(c), Space.World);
        m_Path.PreCalculatePoints();
        PublishPoints();
        FrameUpdateVariables.ConsolidatePathModifiers();
        FrameUpdateVariables.CurrentPathRatio = m_CurrentGenerationRatio = 1;
        return FrameUpdateVariables.PathPoints[^1];
    }

    public void PostInitialize() => ModifyPath();

    public void MoveAlongPath() => FrameUpdateVariables.SetFrameMovement();

    public bool ExtendPath() => FrameUpdateVariables.CurrentPathRatio >= EXTEND_PATH_THRESHOLD && ModifyPath();

    public void ExtendPath(Vector3 controlPoint, bool forceTangentsToZero) => m_Path.Extend(controlPoint, forceTangentsToZero);

    /// <summary>Trims and extends the path as far as the terrain allows. Returns true if it changed.</summary>
    public bool ModifyPath()
    {
        bool hasChanged = false;
        while (true)
        {
            float length = m_Path.Length, generationDistance = length * m_CurrentGenerationRatio, riderDistance = length * FrameUpdateVariables.CurrentPathRatio;
            bool isTrimmed = m_Path.Points.Count >= 7 && m_Path.Points[3].Z < m_Terrain.GetMeshVertexPosition(Coord2.zero).Z;
            if (isTrimmed)
            {
                m_Path.RemoveOldestPoint();
                generationDistance -= length - m_Path.Length;
                riderDistance -= length - m_Path.Length;
            }
            m_GenerationCoord = m_Terrain.GetClosestTerrainCoordinateAheadOf(m_Path.Points[^1], true);
            m_GenerationDeviation = GenerateDeviation();
            if (m_GenerationCoord.y + m_GenerationDeviation.y < m_Terrain.MeshDepth) AddBend(generationDistance);
            else if (!isTrimmed) return hasChanged;
            if (!isTrimmed && m_Path.Length <= length) return hasChanged;      // no listener extended it: asking again would never end
            hasChanged = true;

            FrameUpdateVariables.CurrentPathRatio = riderDistance / m_Path.Length;
            m_CurrentGenerationRatio = generationDistance / m_Path.Length;
            m_Path.PreCalculatePoints();
            PublishPoints();
            GeneratePathItems(generationDistance);
            FrameUpdateVariables.ConsolidatePathModifiers();
        }
    }

    void AddBend(float generationDistance)
    {
        int column = m_GenerationCoord.x + m_GenerationDeviation.x;
        if (column < 1 || column >= m_Terrain.MeshWidth) m_GenerationDeviation.x = -m_GenerationDeviation.x;
        var target = m_Terrain.GetMeshVertexPosition(m_GenerationCoord + m_GenerationDeviation);
        if (m_SimulatedPath == null || OnPathReadyForExtension == null)
        {
            m_Path.Extend(target, false);
            return;
        }
        m_SimulatedPath.Node.Position = Vector3.Zero;
        m_SimulatedPath.Points.Clear();
        m_SimulatedPath.Points.AddRange(m_Path.Points);
        target.Y += FrameUpdateVariables.AccumulatedWorldElevation - m_Terrain.Node.Position.Y;
        m_SimulatedPath.Extend(target, false);
        m_SimulatedPath.PreCalculatePoints();
        OnPathReadyForExtension(m_SimulatedPath, generationDistance / m_SimulatedPath.Length, extend ??= ExtendPath);
    }

    /// <summary>Always at least one row ahead: data that says otherwise would place the same bend forever.</summary>
    public Coord2 GenerateDeviation()
    {
        int side = m_DeviationValues.MaxHorizontalDeviation;
        int near = Math.Max(1, m_DeviationValues.MinForwardDeviation), far = Math.Max(near, m_DeviationValues.MaxForwardDeviation);
        return new(Rng.Range(-side, side + 1), Rng.Range(near, far + 1));
    }

    public void GeneratePathItems(float startDistance)
    {
        if (OnItemGenerationPointReached == null) return;
        int expected = (int)MathF.Round((m_Path.Length - startDistance) / PATH_ITEM_SEPARATION);
        m_CurrentGenerationRatio =
            m_Path.IncrementToPathRatio(PATH_ITEM_SEPARATION / m_Path.Length, expected, OnItemGenerationPointReached, m_CurrentGenerationRatio, 1);
        OnPathItemGenerationDone?.Invoke();
    }

    void PublishPoints()
    {
        var points = pointBuffers[bufferIndex ^= 1];
        m_Path.GetPathWorldPoints(points);
        FrameUpdateVariables.UpdatePathPoints(points, m_Path.Length);
    }

    public void UpdateLaneNodes()
    {
        m_PathLaneNodes.Clear();
        for (int lane = 0; lane < 3; lane++)
        {
            var nodes = new List<Vector3>();
            for (int i = 0; i < FrameUpdateVariables.PathPoints.Count; i++)
                nodes.Add(FrameUpdateVariables.PathPoints[i] + PathMeshGenerator.DEFAULT_POSITION_OFFSET
                    + new Vector3((lane - 1) * PathMeshGenerator.LANE_TO_LANE_DISTANCE, FrameUpdateVariables.TotalLaneHeights[i][lane], 0));
            m_PathLaneNodes.Add(nodes);
        }
    }

    public override string ToString()
    {
        var text = new StringBuilder();
        for (int i = 0; i < FrameUpdateVariables.PathPoints.Count; i++)
        {
            float[] heights = FrameUpdateVariables.PathLaneHeights[i];
            text.Append(CultureInfo.InvariantCulture,
                $"{i + 1:D3}. {FrameUpdateVariables.PathPoints[i]} - {heights[0]:F2} / {heights[1]:F2} / {heights[2]:F2}").Append('\n');
        }
        return text.ToString();
    }
}
