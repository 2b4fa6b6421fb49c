namespace Engine;

/// <summary>What is small in the picture needs few triangles.</summary>
public sealed partial class Mesh
{
    /// <summary>Other triangles between the same points, fewer and fewer, each for where a pixel covers at least this length of the mesh.
    /// Nobody can tell them from the whole there.</summary>
    public (float pixel, ushort[] triangles)[] Simpler { get; set; } = [];

    int AllCorners
    {
        get
        {
            int all = Triangles.Length;
            foreach (var simpler in Simpler) all += simpler.triangles.Length;
            return all;
        }
    }

    /// <summary>In the graphics memory the simpler forms lie behind the whole, one after the other.</summary>
    internal int CornerAt(int i)
    {
        if (i < Triangles.Length) return Triangles[i];
        i -= Triangles.Length;
        int form = 0;
        while (i >= Simpler[form].triangles.Length) i -= Simpler[form++].triangles.Length;
        return Simpler[form].triangles[i];
    }

    /// <summary>Which corners to draw where a pixel covers this length.</summary>
    internal (int first, int count) FormFor(float pixel)
    {
        var (first, count) = (0, Triangles.Length);
        foreach (var simpler in Simpler)
        {
            if (simpler.pixel > pixel) break;
            (first, count) = (first + count, simpler.triangles.Length);
        }
        return (first, count);
    }
}
