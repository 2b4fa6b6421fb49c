namespace Velmora;

/// <summary>A mesh that a generator merges others into, and its renderer.</summary>
public class MergedMesh : Component
{
    [Stored] public MeshRenderer? m_MeshRenderer;

    static readonly List<(Mesh, System.Numerics.Matrix4x4, System.Numerics.Vector2)> nothing = [];

    Mesh? m_SharedMesh;

    public Mesh? Mesh => m_SharedMesh;

    public virtual void Initialize()
    {
        m_SharedMesh = new Mesh();
        if (m_MeshRenderer == null) m_MeshRenderer = Node.GetOrAdd<MeshRenderer>();
        m_MeshRenderer.Mesh = m_SharedMesh;
    }

    public void SetMaterial(Material? sharedMaterial) => m_MeshRenderer?.SharedMaterial = sharedMaterial;

    /// <summary>Empties the mesh and returns its arrays to the pool.</summary>
    public void Reset() => m_SharedMesh?.Merge(nothing);

    public virtual void Clean()
    {
        if (m_SharedMesh != null) Destroy(m_SharedMesh);
        m_SharedMesh = null;
    }
}
