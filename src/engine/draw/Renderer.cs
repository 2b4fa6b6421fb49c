namespace Engine;

/// <summary>Whatever can be seen. Reading Material makes an own copy, reading SharedMaterial does not.</summary>
public abstract class Renderer : Component
{
    internal static readonly LiveList<Renderer> Shown = new();
    Material?[] materials = [null];
    Material?[] copies = [];                         // own ones, beside what they were made from
    Material?[] origins = [];

    /// <summary>In the world, on demand, also while inactive.</summary>
    public Bounds Bounds => Spread();
    private protected virtual Bounds Spread() => new(Node.Position, default);

    public Material? SharedMaterial { get => materials.Length > 0 ? materials[0].IfExists() : null; set => Put(0, value); }

    /// <summary>The list itself: what is written into it is drawn.</summary>
    public Material?[] SharedMaterials { get => materials; set => (materials, copies, origins) = (value, [], []); }

    public Material Material { get => Own(0); set => Put(0, value); }
    public Material[] Materials
    {
        get
        {
            for (int i = 0; i < materials.Length; i++) Own(i);
            return materials!;
        }
        set => SharedMaterials = value;
    }

    public int Order { get; set; }                   // decides between equal depths

    // What it is drawn with when nobody chose a material.
    private protected virtual Material? Usual => null;

    /// <summary>All that it is drawn with.</summary>
    internal IEnumerable<Material> Looks => materials.Select(it => it.IfExists() ?? Usual).OfType<Material>();

    void Put(int index, Material? value)
    {
        if (materials.Length <= index) Array.Resize(ref materials, index + 1);
        materials[index] = value;
        if (index < copies.Length && !ReferenceEquals(value, origins[index])) copies[index] = origins[index] = null;
    }

    Material Own(int index)
    {
        if (materials.Length <= index) Array.Resize(ref materials, index + 1);
        if (copies.Length < materials.Length)
        {
            Array.Resize(ref copies, materials.Length);
            Array.Resize(ref origins, materials.Length);
        }
        var now = materials[index];
        if (now is not null && ReferenceEquals(now, copies[index])) return now;
        if (now.IfExists() is { } origin && ReferenceEquals(now, origins[index]) && copies[index].IfExists() is { } rested)      // things fade again and again
        {
            rested.Take(origin);
            return materials[index] = rested;
        }
        origins[index] = now;
        return materials[index] = copies[index] = new Material(now.IfExists() ?? Usual ?? Material.Missing);
    }

    /// <summary>A copy never takes over own materials, but what they were made from.</summary>
    internal override void CopyFrom(Component source, Func<object, object> counterpart)
    {
        var from = (Renderer)source;
        materials = (Material?[])from.materials.Clone();
        for (int i = 0; i < materials.Length && i < from.copies.Length; i++)
            if (materials[i] is not null && ReferenceEquals(materials[i], from.copies[i])) materials[i] = from.origins[i];
    }

    internal override void WentLive() => Shown.Add(this);
    internal override void WentStill() => Shown.Remove(this);

    /// <summary>Whose depth counts for flat cameras.</summary>
    internal virtual Node Plane => Node;

    /// <summary>Puts what is to be drawn on the camera's list.</summary>
    internal virtual void Collect(DrawList list) { }

    /// <summary>For things whose corners are made anew for each camera.</summary>
    internal virtual void Write(Soup soup, View view, int part) { }

    internal static Bounds Moved(Bounds box, in Matrix4x4 m)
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

    /// <summary>It seldom moves, and sways so little that nobody sees it do so in steps: see StillPicture.</summary>
    public bool IsStill { get; set; }

    private protected override Bounds Spread() => Mesh.IfExists() is { } mesh ? Moved(mesh.Bounds, Node.ToWorldMatrix) : new(Node.Position, default);

    internal override void Collect(DrawList list)
    {
        if (Mesh.IfExists() is not { Triangles.Length: > 0 } mesh) return;
        var place = Node.ToWorldMatrix;
        var box = Moved(mesh.Bounds, place);
        bool isShrunk = box.Size == default && mesh.Bounds.Size != default;          // a mesh that is one point is spread by its shader
        if (isShrunk || !list.Sees(box)) return;
        Collect(list, mesh, place, box, null);
    }

    private protected void Collect(DrawList list, Mesh mesh, in Matrix4x4 place, Bounds box, SkinRenderer? skin)
    {
        var materials = SharedMaterials;
        if (mesh.Parts is not { } parts)
        {
            var (first, count) = mesh.Simpler.Length == 0 ? (0, mesh.Triangles.Length)
                : mesh.FormFor(list.View.PixelAt(box) / ScaleOf(skin?.RootBone?.ToWorldMatrix ?? place));
            for (int i = 0; i < Math.Max(materials.Length, 1); i++)
                AddSeen(list, mesh, first, count, i < materials.Length ? materials[i] : null, place, box.Center, skin);
            return;
        }
        for (int i = 0; i < parts.Length; i++)
            if (parts[i].count > 0 && materials.Length > 0)
                AddSeen(list, mesh, parts[i].first, parts[i].count, materials[Math.Min(i, materials.Length - 1)], place, box.Center, skin);
    }

    static float ScaleOf(in Matrix4x4 place) => MathF.Cbrt(MathF.Abs(place.GetDeterminant()));

    // Of a large mesh, only the runs of triangles that the camera can see. What bends with each frame would be measured anew with each frame.
    void AddSeen(DrawList list, Mesh mesh, int first, int count, Material? material, in Matrix4x4 place, Vector3 center, SkinRenderer? skin)
    {
        if (this is SkinRenderer || count < Mesh.Run * 2)
        {
            list.Add(this, mesh, first, count, material, place, center, skin);
            return;
        }
        var runs = mesh.Runs();
        int end = first + count, from = -1;
        for (int r = first / Mesh.Run; r * Mesh.Run < end; r++)
        {
            bool isSeen = list.Sees(Moved(runs[r], place));
            if (isSeen && from < 0) from = Math.Max(first, r * Mesh.Run);
            if (isSeen || from < 0) continue;
            list.Add(this, mesh, from, r * Mesh.Run - from, material, place, center);
            from = -1;
        }
        if (from >= 0) list.Add(this, mesh, from, end - from, material, place, center);
    }
}

/// <summary>A mesh that follows its bones.</summary>
public sealed class SkinRenderer : MeshRenderer
{
    public Node[] Bones { get; set; } = [];
    public Node? RootBone { get; set; }

    internal Hair? Hair;                             // a live one draws its own swinging shape
    internal bool IsBent => Mesh.IfExists() is { Skin: not null, Rest: not null } && Bones.Length > 0;

    private protected override Bounds Spread()
    {
        if (!IsBent) return base.Spread();
        var reaches = Mesh!.Reaches();
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        for (int i = 0; i < reaches.Length && i < Bones.Length; i++)
        {
            if (reaches[i].Size.X < 0 || Bones[i].IfExists() is not { } bone) continue;
            var box = Moved(reaches[i], bone.ToWorldMatrix);
            low = Vector3.Min(low, box.Center - box.Size / 2);
            high = Vector3.Max(high, box.Center + box.Size / 2);
        }
        return low.X > high.X ? new(Node.Position, default) : new((low + high) / 2, high - low);
    }

    internal override void Collect(DrawList list)
    {
        if (Hair?.Shape is { } swinging)
        {
            var place = Hair.Root.ToWorldMatrix;
            var around = Moved(swinging.Bounds, place);
            if (!list.Sees(around)) return;
            Hair.SeenAt = Time.Frame;
            Collect(list, swinging, place, around, null);
            return;
        }
        if (!IsBent) { base.Collect(list); return; }
        if (Mesh!.Triangles.Length == 0) return;
        var box = Spread();
        if (list.Sees(box)) Collect(list, Mesh, Node.ToWorldMatrix, box, this);
    }
}
