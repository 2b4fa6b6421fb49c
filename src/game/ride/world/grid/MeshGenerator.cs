namespace Velmora;

/// <summary>A flat grid of vertices, one mesh unit apart, which its owner then deforms; the base of terrain and road.
/// Rows are counted along the ride (z), columns across it (x). The node's rotation is ignored.</summary>
[Requires(typeof(MeshRenderer))]
public class MeshGenerator : Component
{
    public const byte BYTE = 255;
    public const byte HALF_BYTE = 127;
    public static readonly Color32 DEFAULT_VERTEX_COLOR = new(HALF_BYTE, HALF_BYTE, HALF_BYTE, BYTE);

    [Stored] public string m_MeshName = "Mesh";
    [Stored] public bool m_Is2D;

    protected internal Vector3[] m_Vertices = [];
    protected internal Color32[] m_Colours = [];
    protected internal Vector2[] m_UVs = [], m_UVs2 = [];
    protected internal int[] m_Triangles = [];
    protected internal Coord2 m_MeshCenter;
    protected internal Vector2 m_TextureScale = Vector2.One, m_TextureOffset;
    protected internal Mesh? m_SharedMesh;
    protected MeshRenderer? m_Renderer;
    protected Vector3 m_ScaleFactor = Vector3.One;
    protected int m_NbCols = 1, m_NbRows = 1;
    protected Coord2[]? m_ToCoord, m_ToCenteredCoord;
    protected int[,]? m_ToIndex;

    public int MeshWidth => NbCols - 1;
    public int MeshDepth => NbRows - 1;
    public Coord2 MeshCenter => m_MeshCenter;
    public int NbCols => m_NbCols;
    public int NbRows => m_NbRows;
    public Vector3 ScaleFactor => m_ScaleFactor;

    protected override void OnDestroyed() => Clean();

    FlatGrid Flat => FlatGrid.GetOrCreate(NbCols, NbRows, MeshCenter, m_Is2D);

    public void CreateMesh(int nbCols, int nbRows, bool isDynamic)
    {
        m_NbCols = nbCols;
        m_NbRows = nbRows;
        var flat = Flat;
        CreateIndexedCoordinateLookup();
        m_Vertices = [.. flat.Vertices];
        m_Colours = new Color32[m_Vertices.Length];
        Array.Fill(m_Colours, DEFAULT_VERTEX_COLOR);
        m_UVs = [.. flat.UVs];
        m_UVs2 = [.. flat.UVs];
        GetMeshComponents();
        if (m_SharedMesh == null) m_SharedMesh = new Mesh();
        else m_SharedMesh.Clear();
        if (m_Renderer != null) m_Renderer.Mesh = m_SharedMesh;
        m_SharedMesh.Name = m_MeshName;
        m_SharedMesh.IsDynamic = isDynamic;
        m_SharedMesh.Positions = m_Vertices;
        m_SharedMesh.Colors = m_Colours;
        m_SharedMesh.SetUv(0, m_UVs);
        m_SharedMesh.SetUv(1, m_UVs2);
        m_SharedMesh.Indices = flat.Mesh.Indices;
        m_SharedMesh.Normals = [.. flat.Mesh.Normals!];
        m_SharedMesh.MarkDirty(MeshAttributes.All);
    }

    public void CreateIndexedCoordinateLookup()
    {
        var flat = Flat;
        m_Triangles = flat.Indices;
        m_ToIndex = flat.ToIndex;
        m_ToCoord = flat.ToCoord;
        m_ToCenteredCoord = flat.ToCenteredCoord;
    }

    public void GetMeshComponents() => m_Renderer = Node.Get<MeshRenderer>();

    /// <summary>With forceCalculate, coordinates outside the grid wrap around.</summary>
    public int ToIndex(Coord2 vertex, bool forceCalculate = false) => m_ToIndex != null && !forceCalculate
        ? m_ToIndex[vertex.x, vertex.y]
        : Coord2.Modulo(vertex.x, NbCols) + Coord2.Modulo(vertex.y, NbRows) * NbCols;

    public Coord2 ToCoord(int index, bool forceCalculate = false)
    {
        if (m_ToCoord != null && !forceCalculate) return m_ToCoord[index];
        int i = Coord2.Modulo(index, m_Vertices.Length);
        return new(i % NbCols, i / NbCols);
    }

    public Coord2 ToCenteredCoord(int index, bool forceCalculate = false) =>
        m_ToCenteredCoord != null && !forceCalculate ? m_ToCenteredCoord[index] : ToCoord(index, true) - MeshCenter;

    public Vector3 VertexWorldPosition(Vector3 meshPosition) => meshPosition * Node.WorldScale + Node.Position;
    public Vector3 VertexWorldPosition(int index) => VertexWorldPosition(m_Vertices[index]);
    public Vector3 GetMeshVertexPosition(Coord2 vertex) => VertexWorldPosition(ToIndex(vertex));
    public Vector3 VertexMeshPosition(Vector3 worldPosition) => (worldPosition - Node.Position) * ScaleFactor;

    /// <summary>Call this after scaling the node.</summary>
    public void RefreshScaleFactor() => m_ScaleFactor = Vector3.One / Node.WorldScale;

    /// <summary>Encodes a height as a color for the shader; 127 = none.</summary>
    public static Color32 GetVertexColor(Vector3 maxPerChannel, float vertexOffset)
    {
        return new(Channel(maxPerChannel.X), Channel(maxPerChannel.Y), Channel(maxPerChannel.Z), BYTE);
        byte Channel(float max) => max > 0 ? (byte)(Math.Clamp(vertexOffset / max, -1, 1) * HALF_BYTE + HALF_BYTE) : HALF_BYTE;
    }

    /// <summary>Returns the fractional row at a world position; 0 beyond the grid.</summary>
    public float GetTerrainRow(Vector3 target, int colIndex)
    {
        float z = (target.Z - Node.Position.Z) * ScaleFactor.Z;
        for (int row = 0; row + 1 < NbRows; row++)
        {
            float here = m_Vertices[colIndex + row * NbCols].Z, next = m_Vertices[colIndex + (row + 1) * NbCols].Z;
            if (next > z) return row + MathF.Abs(z - here) / MathF.Abs(next - here);
        }
        return 0;
    }

    public float GetTerrainCol(Vector3 target, int rowIndex)
    {
        float x = (target.X - Node.Position.X) * ScaleFactor.X;
        for (int col = 0; col + 1 < NbCols; col++)
        {
            float here = m_Vertices[col + rowIndex * NbCols].X, next = m_Vertices[col + 1 + rowIndex * NbCols].X;
            if (next > x) return col + MathF.Abs(x - here) / MathF.Abs(next - here);
        }
        return 0;
    }

    /// <summary>Returns the mesh's world height at a position.</summary>
    public float GetMeshVertexHeight(Vector3 position)
    {
        float r = GetTerrainRow(position, 0);
        int row = (int)MathF.Floor(r);
        float c = GetTerrainCol(position, row);
        int i = (int)MathF.Floor(c) + row * NbCols;
        float rowFraction = r % 1, columnFraction = c % 1;
        return (1 - rowFraction) * (1 - columnFraction) * m_Vertices[i].Y + (1 - rowFraction) * columnFraction * m_Vertices[i + 1].Y
            + rowFraction * (1 - columnFraction) * m_Vertices[i + NbCols].Y + rowFraction * columnFraction * m_Vertices[i + NbCols + 1].Y + Node.Position.Y;
    }

    /// <summary>Switches to a copy of the current material, so that scrolling its texture affects nothing else.</summary>
    public void AssignMaterial()
    {
        if (m_Renderer?.SharedMaterial is { } material) AssignMaterial(new Material(material) { Name = material.Name });
    }

    public void AssignMaterial(Material material)
    {
        if (m_Renderer == null) return;
        m_Renderer.SharedMaterial = material;
        m_Renderer.Enabled = true;
        m_TextureScale = material.TextureScale;
        m_TextureOffset = material.TextureOffset;
    }

    public void UpdateTextureScale() => m_Renderer?.SharedMaterial?.TextureScale = m_TextureScale;
    public void UpdateTextureOffset() => m_Renderer?.SharedMaterial?.TextureOffset = m_TextureOffset;

    /// <summary>Uploads positions, texture coordinates and colors. Normals are left out, as the shader computes its own.</summary>
    public virtual void UpdateMeshFilter() => m_SharedMesh?.MarkDirty(MeshAttributes.Positions | MeshAttributes.Uv | MeshAttributes.Colors);

    public virtual void Clean()
    {
        if (m_SharedMesh != null) Destroy(m_SharedMesh);
        m_SharedMesh = null;
        CleanMaterial();
    }

    /// <summary>Hides the mesh until the next biome's material arrives, which takes a while.</summary>
    public virtual void CleanMaterial()
    {
        if (m_Renderer is null) return;
        if (m_Renderer.SharedMaterial is { } material) Destroy(material);
        m_Renderer.SharedMaterial = null;
        m_Renderer.Enabled = false;
    }
}
