namespace Velmora;

/// <summary>An object beside the road. Not a node, but one or more copies of a mesh in a batch.</summary>
public sealed class Prop : ITieredOptimization
{
    /// <summary>One copy of the mesh: its position relative to the spawn position, and its rotation and scale in world space.</summary>
    public struct sTransform
    {
        public Vector3 Position;
        public Quaternion Rotation;
        public Vector3 Scale;
        public float Slope;          // rise per unit of its length, by shearing
        public Vector2 UVs;          // texture offset

        public readonly Matrix4x4 Shape
        {
            get
            {
                var shape = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation);
                shape.M12 += Slope;
                return shape;
            }
        }
    }

    static int m_LiveProps;

    Mesh? m_SourceMesh;
    Vector3 m_LocalPosition;
    readonly List<Matrix4x4> m_MeshTransforms = new(1);
    readonly List<Vector2> m_MeshUVs = new(1);
    bool m_DisableBillboarding;

    static Prop() => Statics.OnReset(ResetPropCount);

    public static int LivePropCount => m_LiveProps;
    public Mesh? SourceMesh => m_SourceMesh;
    public Vector3 LocalPosition => m_LocalPosition;
    public List<Matrix4x4> MeshTransforms => m_MeshTransforms;
    public List<Vector2> MeshUVs => m_MeshUVs;

    public static void ResetPropCount() => m_LiveProps = 0;

    /// <summary>spawnPosition is in world space; the resulting matrices are relative to the unit's node.</summary>
    public void Initialize(Node unit, Mesh sourceMesh, Vector3 spawnPosition, sTransform[] propTransforms)
    {
        TieredOptimizationHelper.Optimize(this);
        m_LiveProps++;
        m_SourceMesh = sourceMesh;
        m_LocalPosition = spawnPosition - unit.Position;
        if (!m_DisableBillboarding) WriteOffsets(sourceMesh, propTransforms[0].Scale);
        foreach (ref readonly var t in propTransforms.AsSpan())
        {
            var matrix = t.Shape;
            matrix.Translation = m_LocalPosition + t.Position;
            m_MeshTransforms.Add(matrix);
            m_MeshUVs.Add(t.UVs);
        }
    }

    // Stores each vertex's offset from the prop's base, which the shader needs to sway and paint leaves.
    static void WriteOffsets(Mesh mesh, Vector3 scale)
    {
        var offsets = mesh.GetUv(1);
        if (offsets == null || offsets.Length != mesh.Positions.Length) offsets = new Vector2[mesh.Positions.Length];
        for (int i = 0; i < offsets.Length; i++) offsets[i] = new(mesh.Positions[i].X * scale.X, mesh.Positions[i].Y * scale.Y);
        mesh.SetUv(1, offsets);
    }

    public void Clean()
    {
        m_LiveProps--;
        m_SourceMesh = null;
        m_MeshTransforms.Clear();
        m_MeshUVs.Clear();
    }

    public void HighEndOptimization() { }
    public void MidEndOptimization() { }
    public void LowEndOptimization() { }
    public void LowEndAndroidOptimization() => m_DisableBillboarding = true;
}
