using System.Numerics;
using Engine;

namespace Velmora;

/// One thing beside the road: not a node, but a few places in a batch's mesh.
public sealed class Prop(Node transform) : ITieredOptimization
{
    /// One copy of the mesh: its place as seen from the spawn position, its turn and size in the world.
    public struct sTransform
    {
        public Vector3 Position;
        public Quaternion Rotation;
        public Vector3 Scale;
        public Vector2[]? UVs;
    }

    static int m_LiveProps;

    readonly Node m_RefTransform = transform;
    Mesh? m_SourceMesh;
    Vector3 m_LocalPosition;
    Matrix4x4[] m_MeshTransforms = [];
    Vector2[]?[] m_MeshUVs = [];
    bool m_DisableBillboarding;

    static Prop() => Statics.OnReset(ResetPropCount);

    public static int LivePropCount => m_LiveProps;
    public Mesh? SourceMesh => m_SourceMesh;
    public Vector3 LocalPosition => m_LocalPosition;
    public Matrix4x4[] MeshTransforms => m_MeshTransforms;
    public Vector2[]?[] MeshUVs => m_MeshUVs;

    public static void ResetPropCount() => m_LiveProps = 0;

    public void Initialize(Mesh sourceMesh, Vector3 spawnPosition, sTransform[] propTransforms)
    {
        TieredOptimizationHelper.Optimize(this);
        m_LiveProps++;
        m_SourceMesh = sourceMesh;
        if (m_MeshTransforms.Length != propTransforms.Length)
        {
            m_MeshTransforms = new Matrix4x4[propTransforms.Length];
            m_MeshUVs = new Vector2[propTransforms.Length][];
        }
        m_LocalPosition = spawnPosition - m_RefTransform.Position;
        if (!m_DisableBillboarding) WriteOffsets(sourceMesh, propTransforms[0].Scale);
        for (int i = 0; i < propTransforms.Length; i++)
        {
            ref readonly var t = ref propTransforms[i];
            var place = Matrix4x4.CreateScale(t.Scale) * Matrix4x4.CreateFromQuaternion(t.Rotation);
            place.Translation = m_LocalPosition + t.Position;
            m_MeshTransforms[i] = place;
            m_MeshUVs[i] = t.UVs;
        }
    }

    /// Every vertex tells the shader how far it is from the prop's foot: leaves need it to sway and to be painted.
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
        Array.Clear(m_MeshUVs);
    }

    public void HighEndOptimization() { }
    public void MidEndOptimization() { }
    public void LowEndOptimization() { }
    public void LowEndAndroidOptimization() => m_DisableBillboarding = true;
}
