namespace Engine;

/// <summary>Base of everything visible. Reading Material makes a copy for this renderer, reading SharedMaterial does not.</summary>
public abstract class Renderer : Component
{
    internal static readonly LiveList<Renderer> LiveRenderers = new();
    Material?[] materials = [null];
    Material?[] copies = [];                         // materials of its own; `origins` holds what they were copied from
    Material?[] origins = [];

    /// <summary>In world space, computed on demand, also while inactive.</summary>
    public Bounds Bounds => ComputeBounds();
    private protected virtual Bounds ComputeBounds() => new(Node.Position, default);

    public Material? SharedMaterial { get => materials.Length > 0 ? materials[0].IfExists() : null; set => SetMaterial(0, value); }

    /// <summary>The array itself, not a copy: what is written into it is drawn.</summary>
    public Material?[] SharedMaterials { get => materials; set => (materials, copies, origins) = (value, [], []); }

    public Material Material { get => GetOwnMaterial(0); set => SetMaterial(0, value); }
    public Material[] Materials
    {
        get
        {
            for (int i = 0; i < materials.Length; i++) GetOwnMaterial(i);
            return materials!;
        }
        set => SharedMaterials = value;
    }

    public int Order { get; set; }                   // among transparent objects of equal depth: higher is drawn later

    // Used where no material is set.
    private protected virtual Material? FallbackMaterial => null;

    /// <summary>All materials that it is drawn with, including the fallback.</summary>
    internal IEnumerable<Material> UsedMaterials => materials.Select(it => it.IfExists() ?? FallbackMaterial).OfType<Material>();

    void SetMaterial(int index, Material? value)
    {
        if (materials.Length <= index) Array.Resize(ref materials, index + 1);
        materials[index] = value;
        if (index < copies.Length && !ReferenceEquals(value, origins[index])) copies[index] = origins[index] = null;
    }

    Material GetOwnMaterial(int index)
    {
        if (materials.Length <= index) Array.Resize(ref materials, index + 1);
        if (copies.Length < materials.Length)
        {
            Array.Resize(ref copies, materials.Length);
            Array.Resize(ref origins, materials.Length);
        }
        var current = materials[index];
        if (current is not null && ReferenceEquals(current, copies[index])) return current;
        if (current.IfExists() is { } original && ReferenceEquals(current, origins[index]) && copies[index].IfExists() is { } copy)  // reused: things fade often
        {
            copy.CopyFrom(original);
            return materials[index] = copy;
        }
        origins[index] = current;
        return materials[index] = copies[index] = new Material(current.IfExists() ?? FallbackMaterial ?? Material.Missing);
    }

    /// <summary>Takes over the original materials, never the source's own copies of them.</summary>
    internal override void CopyFrom(Component source, Func<object, object> counterpart)
    {
        var from = (Renderer)source;
        materials = (Material?[])from.materials.Clone();
        for (int i = 0; i < materials.Length && i < from.copies.Length; i++)
            if (materials[i] is not null && ReferenceEquals(materials[i], from.copies[i])) materials[i] = from.origins[i];
    }

    internal override void Activate() => LiveRenderers.Add(this);
    internal override void Deactivate() => LiveRenderers.Remove(this);

    /// <summary>The node whose depth counts for orthographic cameras.</summary>
    internal virtual Node DepthNode => Node;

    /// <summary>Adds its draw calls to the camera's list.</summary>
    internal virtual void Collect(DrawList list) { }

    /// <summary>For renderers that build their vertices anew for each camera.</summary>
    internal virtual void WriteVertices(DynamicBatch batch, View view, int part) { }

    internal static Bounds TransformBounds(Bounds box, in Matrix4x4 m)
    {
        var center = Vector3.Transform(box.Center, m);
        var s = box.Size;
        return new(center, new(
            MathF.Abs(m.M11) * s.X + MathF.Abs(m.M21) * s.Y + MathF.Abs(m.M31) * s.Z,
            MathF.Abs(m.M12) * s.X + MathF.Abs(m.M22) * s.Y + MathF.Abs(m.M32) * s.Z,
            MathF.Abs(m.M13) * s.X + MathF.Abs(m.M23) * s.Y + MathF.Abs(m.M33) * s.Z));
    }
}

public class MeshRenderer : Renderer
{
    public Mesh? Mesh { get; set; }

    /// <summary>Seldom moves, and sways so little that nobody notices if it does so in steps: see BackgroundCache.</summary>
    public bool IsStatic { get; set; }

    private protected override Bounds ComputeBounds() =>
        Mesh.IfExists() is { } mesh ? TransformBounds(mesh.Bounds, Node.ToWorldMatrix) : new(Node.Position, default);

    internal override void Collect(DrawList list)
    {
        if (Mesh.IfExists() is not { Indices.Length: > 0 } mesh) return;
        var matrix = Node.ToWorldMatrix;
        var box = TransformBounds(mesh.Bounds, matrix);
        bool isShrunk = box.Size == default && mesh.Bounds.Size != default;          // single-point meshes are expanded by their shader
        if (isShrunk || !list.IsVisible(box)) return;
        Collect(list, mesh, matrix, box, null);
    }

    private protected void Collect(DrawList list, Mesh mesh, in Matrix4x4 matrix, Bounds box, SkinRenderer? skin)
    {
        var materials = SharedMaterials;
        if (mesh.Submeshes is not { } parts)
        {
            var (first, count) = mesh.Lods.Length == 0 ? (0, mesh.Indices.Length)
                : mesh.SelectLod(list.View.UnitsPerPixel(box) / ScaleOf(skin?.RootBone?.ToWorldMatrix ?? matrix));
            for (int i = 0; i < Math.Max(materials.Length, 1); i++)
                AddVisible(list, mesh, first, count, i < materials.Length ? materials[i] : null, matrix, box.Center, skin);
            return;
        }
        for (int i = 0; i < parts.Length; i++)
            if (parts[i].count > 0 && materials.Length > 0)
                AddVisible(list, mesh, parts[i].first, parts[i].count, materials[Math.Min(i, materials.Length - 1)], matrix, box.Center, skin);
    }

    static float ScaleOf(in Matrix4x4 matrix) => MathF.Cbrt(MathF.Abs(matrix.GetDeterminant()));

    // Adds only the visible runs of triangles of a large mesh. Skinned meshes are added whole: their bounds would have to be measured every frame.
    void AddVisible(DrawList list, Mesh mesh, int first, int count, Material? material, in Matrix4x4 matrix, Vector3 center, SkinRenderer? skin)
    {
        if (this is SkinRenderer || count < Mesh.ClusterSize * 2)
        {
            list.Add(this, mesh, first, count, material, matrix, center, skin);
            return;
        }
        var clusters = mesh.GetClusterBounds();
        int end = first + count, from = -1;
        for (int r = first / Mesh.ClusterSize; r * Mesh.ClusterSize < end; r++)
        {
            bool isVisible = list.IsVisible(TransformBounds(clusters[r], matrix));
            if (isVisible && from < 0) from = Math.Max(first, r * Mesh.ClusterSize);
            if (isVisible || from < 0) continue;
            list.Add(this, mesh, from, r * Mesh.ClusterSize - from, material, matrix, center);
            from = -1;
        }
        if (from >= 0) list.Add(this, mesh, from, end - from, material, matrix, center);
    }
}

/// <summary>A mesh deformed by bones.</summary>
public sealed class SkinRenderer : MeshRenderer
{
    public Node[] Bones { get; set; } = [];
    public Node? RootBone { get; set; }

    internal Hair? Hair;                             // set while the hair is live: its simulated mesh is drawn instead
    internal bool IsSkinned => Mesh.IfExists() is { Skin: not null, InverseBindPoses: not null } && Bones.Length > 0;

    private protected override Bounds ComputeBounds()
    {
        if (!IsSkinned) return base.ComputeBounds();
        var boneBounds = Mesh!.GetBoneBounds();
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        for (int i = 0; i < boneBounds.Length && i < Bones.Length; i++)
        {
            if (boneBounds[i].Size.X < 0 || Bones[i].IfExists() is not { } bone) continue;
            var box = TransformBounds(boneBounds[i], bone.ToWorldMatrix);
            low = Vector3.Min(low, box.Center - box.Size / 2);
            high = Vector3.Max(high, box.Center + box.Size / 2);
        }
        return low.X > high.X ? new(Node.Position, default) : new((low + high) / 2, high - low);
    }

    internal override void Collect(DrawList list)
    {
        if (Hair?.SimulatedMesh is { } hairMesh)
        {
            var matrix = Hair.Root.ToWorldMatrix;
            var hairBounds = TransformBounds(hairMesh.Bounds, matrix);
            if (!list.IsVisible(hairBounds)) return;
            Hair.LastSeenFrame = Time.Frame;
            Collect(list, hairMesh, matrix, hairBounds, null);
            return;
        }
        if (!IsSkinned) { base.Collect(list); return; }
        if (Mesh!.Indices.Length == 0) return;
        var box = ComputeBounds();
        if (list.IsVisible(box)) Collect(list, Mesh, Node.ToWorldMatrix, box, this);
    }
}
