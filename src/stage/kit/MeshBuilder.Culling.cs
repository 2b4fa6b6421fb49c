namespace Velmora.Stage;

/// <summary>Drops triangles that nobody sees, for objects that are only viewed from one side.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>Drops what faces away from all eyes, and therefore from every point between them.</summary>
    public MeshBuilder CullBackfaces(params Vector3[] eyes) => KeepTriangles((a, b, vertex) =>
    {
        var ahead = Vector3.Cross(b.Position - a.Position, vertex.Position - a.Position);
        if (Vector3.Dot(ahead, a.Normal + b.Normal + vertex.Normal) < 0) ahead = -ahead;
        return Array.Exists(eyes, eye => Vector3.Dot(ahead, eye - a.Position) > 0);
    });

    /// <summary>Drops triangles that lie entirely in the ground or within another object.</summary>
    public MeshBuilder CullWhere(Func<Vector3, bool> isHidden) => KeepTriangles((a, b, vertex) => !isHidden(a.Position) || !isHidden(b.Position) || !isHidden(vertex.Position));

    /// <summary>Keeps the triangles for which shouldKeep is true, and the vertices that they use.</summary>
    public MeshBuilder KeepTriangles(Func<Vertex, Vertex, Vertex, bool> isSeen)
    {
        var triangles = new List<int>();
        for (int i = 0; i < Indices.Count; i += 3)
            if (isSeen(Vertices[Indices[i]], Vertices[Indices[i + 1]], Vertices[Indices[i + 2]])) triangles.AddRange(Indices[i..(i + 3)]);
        int[] places = new int[Vertices.Count];
        var corners = new List<Vertex>();
        for (int i = 0; i < triangles.Count; i++)
        {
            ref int place = ref places[triangles[i]];
            if (place == 0)
            {
                corners.Add(Vertices[triangles[i]]);
                place = corners.Count;
            }
            triangles[i] = place - 1;
        }
        Vertices.Clear();
        Vertices.AddRange(corners);
        Indices.Clear();
        Indices.AddRange(triangles);
        return this;
    }
}
