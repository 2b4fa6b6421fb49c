// The polygon's mesh and its collider.

namespace Vorel.Mathematics;

public partial class Polygon
{
    public void CreateMesh()
    {
        if (_triangulationIndices is null || Vertices.Count < 3) return;
        var renderer = Node.Get<MeshRenderer>();
        var mesh = Reuse(renderer?.Mesh, Id.ToString(CultureInfo.InvariantCulture));
        mesh.Positions = [.. Vertices];
        mesh.SetUv(0, ComputeUv());
        mesh.Indices = [.. _triangulationIndices];
        mesh.ComputeNormals();
        mesh.MarkDirty(MeshAttributes.All);
        renderer?.Mesh = mesh;
        CreateCollider(mesh);
        renderer?.Enabled = _render;
    }

    Vector2[] ComputeUv()
    {
        var points = Vertices.Take(VerticesCount).Select(static it => new Vector2(it.X, it.Y)).ToArray();
        var min = points.Aggregate(Vector2.Min);
        var size = points.Aggregate(Vector2.Max) - min;
        if (!StretchUV) size = new Vector2(Math.Min(size.X, size.Y));                     // the shorter side spans 0 to 1
        var uv = new Vector2[Vertices.Count];
        for (int i = 0; i < points.Length; i++)
        {
            var position = (points[i] - min) / size;
            uv[i] = new Vector2(InvertU ? 1 - position.X : position.X, InvertV ? 1 - position.Y : position.Y);
        }
        return uv;
    }

    public void CreateCollider(Mesh mesh)
    {
        if (Node.Get<MeshCollider>() is not { } collider) return;
        collider.Mesh = UseColliderDepth ? Extrude(collider.Mesh) : mesh;
    }

    Mesh Extrude(Mesh? current)
    {
        int n = Vertices.Count;
        var depth = new Vector3(0, 0, ColliderDepth / 2);
        int[] front = _triangulationIndices!;
        List<int> triangles = [.. front, .. front.Reverse().Select(i => i + n)];
        for (int i = 0; i < n; i++)
        {
            int next = (i + 1) % n;
            triangles.AddRange([i, n + i, n + next, i, n + next, next]);
        }
        var mesh = Reuse(current, GetMeshColliderName());
        mesh.Positions = [.. Vertices.Select(it => it - depth), .. Vertices.Select(it => it + depth)];
        mesh.Indices = [.. triangles];
        mesh.ComputeNormals();
        mesh.MarkDirty(MeshAttributes.All);
        return mesh;
    }

    static Mesh Reuse(Mesh? mesh, string name)
    {
        if (mesh == null || mesh.Name != name) return new Mesh { Name = name };
        mesh.Clear();
        return mesh;
    }
}
