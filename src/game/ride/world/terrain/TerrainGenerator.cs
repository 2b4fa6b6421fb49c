namespace Velmora;

/// <summary>The terrain of a ride: a single grid that always surrounds the rider. It follows in steps of
/// whole units, and its window into the height map moves along, so the steps are invisible.</summary>
public sealed partial class TerrainGenerator : ExtendedMeshGenerator
{
    public static readonly Vector3 DEFAULT_VECTOR = Vector3.Zero;
    public const float DEFAULT_SCALE = 200.0f;
    public static readonly Coord2 DEFAULT_DIMENSIONS = new(20, 20);
    public const float RECENTERING_THRESHOLD = 20.0f;

    const float MAX_SLOPE = 0.96f;

    [Stored] public Coord2 m_MeshDimensions = DEFAULT_DIMENSIONS;
    [Stored] public float m_HorizontalOffsetFromCenter = 0.5f, m_ForwardOffsetFromCenter = 0.5f;
    [Stored] public Node? m_BufferAnchor;
    [Stored] public BufferGenerator? m_LeftBuffer, m_RightBuffer;
    [Stored] public Vector2 m_BufferTextureOffset;
    [Stored] public Node? m_LeftSpawnPoint, m_RightSpawnPoint;
    [Stored] public HeightMapping? m_HeightMap;

    bool m_IsInitialized;
    Action? m_OnDepthMappingComplete;
    Vector3[] m_OriginalVertices = [];
    readonly List<int> m_AdjustedTerrainVertices = [];
    int m_BufferOffset, m_BufferedRows, m_BufferedIndexIncrement = 1;
    GroundShadows? shadows;
    bool[] isBed = [];      // shaped by the path in this pass

    public Action? OnDepthMappingComplete { get => m_OnDepthMappingComplete; set => m_OnDepthMappingComplete = value; }
    public Node? LeftSpawnPoint => m_LeftSpawnPoint;
    public Node? RightSpawnPoint => m_RightSpawnPoint;
    public float MeshUnitLength => Node.LocalScale.Z;
    public float MaxElevationPerVertex => MeshUnitLength * MAX_SLOPE;
    public float AspectRatio => m_MeshDimensions.y / (float)m_MeshDimensions.x;
    public float MeshWorldDepth => AspectRatio * DEFAULT_SCALE;
    public float MeshUnitRatio => MeshDepth / (AspectRatio * DEFAULT_DIMENSIONS.y);
    public float MaxElevationChange => m_HeightMap?.MaxElevationChange ?? 0;

    public void Initialize(Topography topography, Material terrainMaterial, Vector3 maxHeightPerChannel, Vector3 maxDepthPerChannel)
    {
        Initialize(topography, terrainMaterial);
        m_MaxHeightPerChannel = maxHeightPerChannel;
        m_MaxDepthPerChannel = maxDepthPerChannel;
    }

    public void Initialize(Topography topography, Material terrainMaterial)
    {
        if (m_HeightMap == null) m_HeightMap = Node.Get<HeightMapping>();
        m_HeightMap?.Initialize(topography, AspectRatio);
        Node.Position = Vector3.Zero;
        if (m_BufferAnchor != null) m_BufferAnchor.Position = Vector3.Zero;
        if (m_IsInitialized)
        {
            ResetBuffers();
            shadows!.Clear();
        }
        else Build();
        AssignMaterial(new Material(terrainMaterial) { Name = terrainMaterial.Name });
        m_TextureScale.X /= AspectRatio;
        UpdateTextureScale();
        UpdateBufferMaterials(new Material(terrainMaterial) { Name = terrainMaterial.Name });
        UpdateMeshFilter();
    }

    void Build()
    {
        m_IsInitialized = true;
        int columns = m_MeshDimensions.x | 1, rows = m_MeshDimensions.y | 1;      // odd, so that there is a center
        m_MeshCenter = new((int)MathF.Floor(m_HorizontalOffsetFromCenter * columns), (int)MathF.Floor(m_ForwardOffsetFromCenter * rows));
        CreateMesh(columns, rows, true);
        float scale = DEFAULT_SCALE / MeshDepth * AspectRatio;
        Node.LocalScale = new(scale, 1, scale);
        RefreshScaleFactor();
        m_OriginalVertices = [.. m_Vertices];
        isBed = new bool[m_Vertices.Length];
        shadows = new(columns, rows);
        InitializeBuffers(scale);
    }

    public void PostInitialize() => UpdateMeshFilter();

    /// <summary>Follows the rider once far enough away. If forceUpdateMesh is set, the mesh is updated even without a move.</summary>
    public void RecenterTerrain(bool forceUpdateMesh)
    {
        var offset = Node.Position - FrameUpdateVariables.CenteredPosition;
        if (MathF.Abs(offset.X) > RECENTERING_THRESHOLD) FrameUpdateVariables.m_HorizontalUnitMovement = (int)(offset.X / MeshUnitLength);
        if (MathF.Abs(offset.Z) > RECENTERING_THRESHOLD)
        {
            FrameUpdateVariables.m_ForwardUnitMovement = (int)(offset.Z / MeshUnitLength);
            m_BufferOffset += FrameUpdateVariables.m_ForwardUnitMovement;
        }
        int h = FrameUpdateVariables.m_HorizontalUnitMovement, f = FrameUpdateVariables.m_ForwardUnitMovement;
        if (h != 0 || f != 0)
        {
            if (m_HeightMap != null) m_HeightMap.CurrentMapFocus -= new Coord2(h, f);
            Node.Position -= new Vector3(h, 0, f) * MeshUnitLength;
            if (m_BufferAnchor != null) m_BufferAnchor.Position -= new Vector3(h * MeshUnitLength, 0, 0);
        }
        else if (!forceUpdateMesh) return;
        Node.Position = Node.Position with { Y = FrameUpdateVariables.AccumulatedWorldElevation };
        UpdateMeshFilter();

        float textureShift = m_TextureScale.X * h / (NbCols - 1);
        m_TextureOffset = WrapOffset(m_TextureOffset - new Vector2(textureShift, m_TextureScale.Y * f / MeshDepth));
        UpdateTextureOffset();
        m_BufferTextureOffset.X = (m_BufferTextureOffset.X - textureShift) % 1;
        UpdateBufferTextures();
    }

    // Whole texture repetitions are dropped: small numbers stay exact after hours of riding.
    static Vector2 WrapOffset(Vector2 offset) => new(offset.X % 1, offset.Y % 1);

    public override void UpdateMeshFilter()
    {
        MapDepthToTerrain();
        m_OnDepthMappingComplete?.Invoke();
        AdjustTerrainEdgesToBuffer();
        UpdateLightAndSlopes();
        base.UpdateMeshFilter();
    }

    void MapDepthToTerrain()
    {
        if (m_HeightMap == null) return;
        m_OriginalVertices.CopyTo(m_Vertices, 0);
        Array.Fill(m_Colours, DEFAULT_VERTEX_COLOR);
        Array.Clear(isBed);
        for (int row = 0, i = 0; row < NbRows; row++, i += NbCols)
            for (int c = 1; c < MeshWidth; c++) m_Vertices[i + c].Y = m_HeightMap.GetTextureMapHeight(m_ToCenteredCoord![i + c]);
    }

    const float BED_MARK = 8, MinGapDepth = 4;

    // Color alpha = light between the trees; second texture coordinates = slope, as the deformed mesh has no normals of its own.
    // Next to the path the first slope is 8 too high, which marks the place for the shader.
    // The bottom of a gap lies in its own shadow.
    void UpdateLightAndSlopes()
    {
        if (shadows == null || m_HeightMap == null) return;
        float run = 2 * MeshUnitLength;
        for (int row = 0, i = 0; row < NbRows; row++)
            for (int c = 0; c < NbCols; c++, i++)
            {
                int left = c > 0 ? i - 1 : i, right = c < MeshWidth ? i + 1 : i, near = row > 0 ? i - NbCols : i, far = row < MeshDepth ? i + NbCols : i;
                float depth = MathF.Max(m_Vertices[near].Y, m_Vertices[far].Y) - m_Vertices[i].Y;
                byte light = shadows.GetLight(m_ToCenteredCoord![i] + m_HeightMap.CurrentMapFocus);
                m_Colours[i].A = depth > MinGapDepth ? (byte)(light * 0.45f) : light;
                m_UVs2[i] = new((m_Vertices[right].Y - m_Vertices[left].Y) / run + (isBed[i] ? BED_MARK : 0), (m_Vertices[far].Y - m_Vertices[near].Y) / run);
            }
    }

    /// <summary>Casts a shadow on the terrain around a world position, from the next update on.</summary>
    public void AddShadow(Vector3 at, float radius)
    {
        if (shadows != null && m_HeightMap != null) shadows.Add(ToMapPosition(at), radius / MeshUnitLength);
    }

    /// <summary>Whether something that casts a shadow stands near a world position.</summary>
    public bool HasTrunk(Vector3 at, float reach) => shadows != null && m_HeightMap != null && shadows.HasTrunk(ToMapPosition(at), reach / MeshUnitLength);

    Vector2 ToMapPosition(Vector3 at)
    {
        var position = VertexMeshPosition(at);
        return new Vector2(position.X, position.Z) + (Vector2)m_HeightMap!.CurrentMapFocus;
    }

    public override void Clean()
    {
        base.Clean();
        m_LeftBuffer?.Clean();
        m_RightBuffer?.Clean();
    }

    public override void CleanMaterial()
    {
        base.CleanMaterial();
        m_LeftBuffer?.CleanMaterial();
        m_RightBuffer?.CleanMaterial();
    }
}
