namespace Velmora;

/// <summary>One thing beside the road: not a node, but a few places in a batch's mesh.</summary>
public sealed class Prop : ITieredOptimization
{
    /// <summary>One copy of the mesh: its place as seen from the spawn position, its turn and size in the world.</summary>
    public struct sTransform
    {
        public Vector3 Position;
        public Quaternion Rotation;
        public Vector3 Scale;
        public float Rise;           // over a unit of its own length, without leaning
        public Vector2 UVs;          // how far its picture slides along

        public readonly Matrix4x4 Shape
        {
            get
            {
                var shape = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(Rotation);
                shape.M12 += Rise;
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

    /// <summary>Its places count from the unit's node.</summary>
    public void Initialize(Node unit, Mesh sourceMesh, Vector3 spawnPosition, sTransform[] propTransforms)
    {
        TieredOptimizationHelper.Optimize(this);
        m_LiveProps++;
        m_SourceMesh = sourceMesh;
        m_LocalPosition = spawnPosition - unit.Position;
        if (!m_DisableBillboarding) WriteOffsets(sourceMesh, propTransforms[0].Scale);
        foreach (ref readonly var t in propTransforms.AsSpan())
        {
            var place = t.Shape;
            place.Translation = m_LocalPosition + t.Position;
            m_MeshTransforms.Add(place);
            m_MeshUVs.Add(t.UVs);
        }
    }

    // Every vertex tells the shader how far it is from the prop's foot: leaves need it to sway and to be painted.
    static void WriteOffsets(Mesh mesh, Vector3 scale)
    {
        var offsets = mesh.Uv(1);
        if (offsets == null || offsets.Length != mesh.Points.Length) offsets = new Vector2[mesh.Points.Length];
        for (int i = 0; i < offsets.Length; i++) offsets[i] = new(mesh.Points[i].X * scale.X, mesh.Points[i].Y * scale.Y);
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
