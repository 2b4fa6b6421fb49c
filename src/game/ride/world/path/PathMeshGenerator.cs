using Vorel.Types;

namespace Velmora;

/// <summary>The road: a strip of ten columns along the path whose cross-section follows the three lanes, with one row per terrain row.
/// Vertex colors encode heights and drops, alpha the kind of road, and the second texture coordinates how far down a bank
/// between two lanes (x) and how far down a cliff (y) a point lies.</summary>
public partial class PathMeshGenerator : ExtendedMeshGenerator
{
    public static readonly Vector3 DEFAULT_POSITION_OFFSET = new(0, 0.08f, 0);
    public const int NB_COLS = 10;
    public static readonly int ROW_MULTIPLIER = 1;
    public static readonly int[] COLS_FOR_SPAWN = [0, 1, 4, 7, 8];
    public const float ANGLE_LIMIT = 75;
    public const float CLIFF_TEXTURE_HEIGHT = 6.0f;
    public static readonly int[] COLS_TO_IGNORE_FOR_DROPOFF_COLOUR = [0, 1, 8, 9];
    public static readonly float[] DROP_OFF_GRADIENT = [1.0f, 0.66f, 0.33f];
    const float MinRaisedHeight = 0.1f, MaxRaisedHeight = 0.8f;
    public const byte NORMAL_PATH = 96;
    public const byte ALTERNATE_PATH = 160;

    [Stored] public float m_VertexRepositioningRatio;
    [Stored] public Vector3 m_MaxExtrusionPerChannel, m_MaxIntrusionPerChannel;
    [Stored] public Color32 m_DropOffColor = new(BYTE, BYTE, BYTE);

    /// <summary>Raised lanes are lighter, so that they can be seen from afar.</summary>
    [Stored] public bool m_TintsRaisedLanes;
    [Stored] public Color32 m_RaisedColor = new(BYTE, BYTE, BYTE);

    bool[] m_VertexRowOnPath = [];
    bool m_IsFirstPoint = true;
    float m_LastPointRatio;
    static readonly List<MinMaxFloat> sideViews = [];                     // depth ranges
    static PathMeshGenerator() => Statics.OnReset(sideViews.Clear);
    byte m_AlphaValue = HALF_BYTE;
    readonly Vector3[] m_LerpedLaneOffsetAlloc = new Vector3[NB_COLS];

    public static bool IsSimplePath => ROW_MULTIPLIER == 1;
    public static IReadOnlyList<Vector3> PathPoints => FrameUpdateVariables.PathPoints;
    public static IReadOnlyList<Vector3[]> PathLaneOffsets => FrameUpdateVariables.PathLaneOffsets;
    public static IReadOnlyList<float> WorldElevations => FrameUpdateVariables.WorldElevations;
    public float MeshUnitLength => Node.LocalScale.Z;

    public void Initialize(int terrainUnits, Vector3 terrainScale, Coord2 centeredMeshCoordinates)
    {
        m_MeshCenter.y = centeredMeshCoordinates.y;
        CreateMesh(NB_COLS, terrainUnits * ROW_MULTIPLIER + 1, true);
        foreach (ref var uv in m_UVs.AsSpan()) uv.Y = 0;
        SortRimsFirst();
        AssignMaterial();
        m_VertexRowOnPath = new bool[terrainUnits + 1];
        Node.LocalScale = terrainScale;
        RefreshScaleFactor();
        UpdateMeshFilter();
        sideViews.Clear();
    }

    // Only the outermost columns have a soft rim, which is drawn in a second pass.
    void SortRimsFirst()
    {
        var (mesh, rims, others) = (m_SharedMesh!, new List<int>(), new List<int>());
        for (int i = 0; i < mesh.Indices.Length; i += 3)
        {
            var indices = mesh.Indices.AsSpan(i, 3);
            int left = NB_COLS, right = 0;
            foreach (int corner in indices) (left, right) = (Math.Min(left, corner % NB_COLS), Math.Max(right, corner % NB_COLS));
            (right < 2 || left >= NB_COLS - 2 ? rims : others).AddRange(indices);
        }
        mesh.Indices = [.. rims, .. others];
        mesh.SecondPassCount = rims.Count;
    }

    public void SetRowPosition(int rowIndex, Vector3 pathPosition, Vector3[] laneOffsets)
    {
        m_VertexRowOnPath[rowIndex] = true;
        UpdateMeshRow(rowIndex * NB_COLS, pathPosition, laneOffsets);
    }

    /// <summary>For several road rows per terrain row: fills those since the last call. pathPointRatio is a fractional PathPoints index.</summary>
    public void SetRowPosition(int rowIndex, float pathPointRatio)
    {
        m_VertexRowOnPath[rowIndex] = true;
        if (!m_IsFirstPoint)
        {
            float r = m_LastPointRatio;
            for (int i = 0; i < ROW_MULTIPLIER; i++)
            {
                int k = (int)r, next = Math.Min(k + 1, PathPoints.Count - 1);
                Vector3[] from = PathLaneOffsets[k], to = PathLaneOffsets[next];
                for (int c = 0; c < Math.Min(from.Length, to.Length); c++) m_LerpedLaneOffsetAlloc[c] = Vector3.Lerp(from[c], to[c], r - k);
                UpdateMeshRow((ROW_MULTIPLIER * (rowIndex - 1) + i) * NB_COLS, Vector3.Lerp(PathPoints[k], PathPoints[next], Math.Clamp(r - k, 0, 1)),
                    m_LerpedLaneOffsetAlloc);
                r += (pathPointRatio - m_LastPointRatio) / ROW_MULTIPLIER;
            }
        }
        m_LastPointRatio = pathPointRatio;
        m_IsFirstPoint = false;
    }

    public void UpdateMeshRow(int rowStart, Vector3 pathPosition, Vector3[] laneOffsets)
    {
        m_AlphaValue = IsInSideView(pathPosition.Z) ? ALTERNATE_PATH : NORMAL_PATH;
        for (int c = 0; c < NB_COLS; c++)
        {
            m_Vertices[rowStart + c] = VertexMeshPosition(pathPosition + DEFAULT_POSITION_OFFSET + laneOffsets[c]);
            var color = c switch
            {
                6 => GetExtrudedVertexColor(laneOffsets[6].Y >= laneOffsets[7].Y ? laneOffsets[6].X - LANE_EXTENT : LANE_EXTENT - laneOffsets[6].X),
                3 => GetExtrudedVertexColor(laneOffsets[3].Y >= laneOffsets[2].Y ? -LANE_EXTENT - laneOffsets[3].X : laneOffsets[3].X + LANE_EXTENT),
                _ => GetVertexColor(laneOffsets[c].Y),
            };
            if (m_TintsRaisedLanes && laneOffsets[c].Y > MinRaisedHeight) color = GetRaisedColor(laneOffsets[c].Y);
            m_Colours[rowStart + c] = color with { A = m_AlphaValue };
        }
    }

    Color32 GetRaisedColor(float height)
    {
        float ratio = MathF.Min(1, height / MaxRaisedHeight);
        return new(Channel(m_RaisedColor.R), Channel(m_RaisedColor.G), Channel(m_RaisedColor.B));
        byte Channel(byte full) => (byte)(HALF_BYTE + (full - HALF_BYTE) * ratio);
    }

    public Color32 GetVertexColor(float laneHeightOffset) => GetVertexColor(laneHeightOffset >= 0 ? MaxHeightPerChannel : MaxDepthPerChannel, laneHeightOffset);

    public Color32 GetExtrudedVertexColor(float extrusionOffset) =>
        GetVertexColor(extrusionOffset >= 0 ? m_MaxExtrusionPerChannel : m_MaxIntrusionPerChannel, extrusionOffset);

    public static byte GetChasmAlpha(byte vertexAlpha) => vertexAlpha == NORMAL_PATH ? (byte)0 : BYTE;

    /// <summary>Whether the ride is seen from the road's right side at this depth.</summary>
    public static bool IsInSideView(float depth)
    {
        foreach (var range in sideViews)
            if (range.Min <= depth && depth < range.Max) return true;
        return false;
    }

    /// <summary>Gives a side-scrolling segment its own road surface.</summary>
    public void OnSegmentGenerationStarted(Segment segment, float startPos, float endPos)
    {
        if (segment.ContainsAtLeastOneObstacle(Segment.SIDE_SCROLLING_OBSTACLE)) sideViews.Add(new(startPos, endPos));
    }
}
