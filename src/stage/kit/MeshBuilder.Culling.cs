namespace Velmora.Stage;

/// <summary>Drops triangles that nobody sees, for objects that are only viewed from one side.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>Drops what faces away from all eyes, and therefore from every point between them.</summary>
    public MeshBuilder CullBackfaces(params Vector3[] eyes) => KeepTriangles((a, b, c) =>
    {
        var normal = Vector3.Cross(b.Position - a.Position, c.Position - a.Position);
        if (Vector3.Dot(normal, a.Normal + b.Normal + c.Normal) < 0) normal = -normal;
        return Array.Exists(eyes, eye => Vector3.Dot(normal, eye - a.Position) > 0);
    });

    /// <summary>Drops triangles that lie entirely in the ground or within another object.</summary>
    public MeshBuilder CullWhere(Func<Vector3, bool> isHidden) =>
        KeepTriangles((a, b, c) => !isHidden(a.Position) || !isHidden(b.Position) || !isHidden(c.Position));

    /// <summary>Keeps the triangles for which shouldKeep is true, and the vertices that they use.</summary>
    public MeshBuilder KeepTriangles(Func<Vertex, Vertex, Vertex, bool> shouldKeep)
    {
        var triangles = new List<int>();
        for (int i = 0; i < Indices.Count; i += 3)
            if (shouldKeep(Vertices[Indices[i]], Vertices[Indices[i + 1]], Vertices[Indices[i + 2]])) triangles.AddRange(Indices[i..(i + 3)]);
        int[] newIndices = new int[Vertices.Count];
        var keptVertices = new List<Vertex>();
        for (int i = 0; i < triangles.Count; i++)
        {
            ref int newIndex = ref newIndices[triangles[i]];
            if (newIndex == 0)
            {
                keptVertices.Add(Vertices[triangles[i]]);
                newIndex = keptVertices.Count;
            }
            triangles[i] = newIndex - 1;
        }
        Vertices.Clear();
        Vertices.AddRange(keptVertices);
        Indices.Clear();
        Indices.AddRange(triangles);
        return this;
    }
}
