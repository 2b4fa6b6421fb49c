namespace Velmora;

/// <summary>A flat disc around its node.</summary>
[Requires(typeof(MeshRenderer))]
public sealed class RadialMeshGenerator : Component
{
    const int MIN_CORNERS = 3;
    const float DEGREES_TO_RADIANS = 0.017453292f;

    [Stored] public string m_MeshName = "Mesh";
    [Stored] public int m_Precision = MIN_CORNERS;

    Vector3[] m_Vertices = [];
    Vector2[] m_UVs = [];
    int[] m_Triangles = [];

    protected override void OnCreated() => CreateMesh();

    public void CreateMesh()
    {
        int n = Math.Max(m_Precision, MIN_CORNERS);
        m_Vertices = new Vector3[n + 1];
        m_UVs = new Vector2[n + 1];
        m_Triangles = new int[n * 3];
        for (int i = 1; i <= n; i++)
        {
            var (sin, cos) = MathF.SinCos(360f / n * i * DEGREES_TO_RADIANS);
            m_Vertices[i] = new(cos, 0, sin);
            m_UVs[i] = new(0, 1);
            m_Triangles[i * 3 - 2] = i < n ? i + 1 : 1;
            m_Triangles[i * 3 - 1] = i;
        }
        var mesh = new Mesh { Name = m_MeshName, Positions = m_Vertices, Indices = m_Triangles };
        mesh.SetUv(0, m_UVs);
        mesh.ComputeNormals();
        mesh.MarkDirty(MeshAttributes.All);
        Node.Get<MeshRenderer>()!.Mesh = mesh;
    }
}
