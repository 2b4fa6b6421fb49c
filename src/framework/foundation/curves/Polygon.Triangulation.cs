// Triangulates an outline by ear clipping.

namespace Vorel.Mathematics;

public partial class Polygon
{
    /// <summary>Returns null for fewer than 3 points and for outlines that cross themselves. The triangles are clockwise.</summary>
    public static int[]? Triangulate(IList<Vector2> vertices)
    {
        int n = vertices.Count;
        if (n < 3) return null;
        List<int> remaining = [.. Enumerable.Range(0, n)];
        if (ComputeArea(vertices) <= 0) remaining.Reverse();

        var indices = new List<int>();
        int v = n - 1;
        int tries = 2 * n;
        while (remaining.Count > 2)
        {
            if (tries-- <= 0) return null;
            int u = v < remaining.Count ? v : 0;
            v = u + 1 < remaining.Count ? u + 1 : 0;
            int w = v + 1 < remaining.Count ? v + 1 : 0;
            if (!Snip(vertices, u, v, w, remaining.Count, remaining)) continue;
            indices.AddRange([remaining[u], remaining[v], remaining[w]]);
            remaining.RemoveAt(v);
            tries = 2 * remaining.Count;
        }
        indices.Reverse();
        return [.. indices];
    }

    /// <summary>Positive if the outline is counter-clockwise.</summary>
    public static float ComputeArea(IList<Vector2> vertices)
    {
        float sum = 0;
        for (int p = 0, q = vertices.Count - 1; p < vertices.Count; q = p++) sum += Triangle.Cross(vertices[q], vertices[p]);
        return sum / 2;
    }

    /// <summary>Returns whether the triangle u, v, w is an ear that can be clipped.</summary>
    public static bool Snip(IList<Vector2> vertices, int u, int v, int w, int n, IList<int> vertexArray)
    {
        var (a, b, c) = (vertices[vertexArray[u]], vertices[vertexArray[v]], vertices[vertexArray[w]]);
        if (Triangle.Cross(b - a, c - a) < float.Epsilon) return false;
        for (int p = 0; p < n; p++)
            if (p != u && p != v && p != w && Triangle.IsInside(a, b, c, vertices[vertexArray[p]])) return false;
        return true;
    }

    public static Vector3[] GenerateUnitCircle(int verticesCount)
    {
        var circle = new Vector3[verticesCount];
        for (int i = 0; i < verticesCount; i++)
        {
            float angle = 6.2831855f * i / verticesCount;
            circle[i] = new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0);
        }
        return circle;
    }

    public static Vector2 GetRandomPoint(IList<Vector2>? vertices, int[]? triangulationIndices)
    {
        if (vertices is null || triangulationIndices is null || triangulationIndices.Length == 0) return new Vector2(float.NaN);
        int at = 3 * Rng.Range(0, triangulationIndices.Length / 3);
        return Triangle.GetRandomPoint(vertices[triangulationIndices[at]], vertices[triangulationIndices[at + 1]], vertices[triangulationIndices[at + 2]]);
    }
}
