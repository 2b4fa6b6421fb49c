namespace Engine;

/// <summary>Levels of detail: what is small on the screen needs few triangles.</summary>
public sealed partial class Mesh
{
    /// <summary>Ever simpler triangle lists over the same vertices, each for where a pixel covers at least this length of the mesh.
    /// They cannot be told from the full mesh there.</summary>
    public (float pixel, ushort[] triangles)[] Lods { get; set; } = [];

    int TotalIndexCount
    {
        get
        {
            int all = Indices.Length;
            foreach (var simpler in Lods) all += simpler.triangles.Length;
            return all;
        }
    }

    /// <summary>In GPU memory, the LODs follow the full mesh, one after the other.</summary>
    internal int IndexAt(int i)
    {
        if (i < Indices.Length) return Indices[i];
        i -= Indices.Length;
        int form = 0;
        while (i >= Lods[form].triangles.Length) i -= Lods[form++].triangles.Length;
        return Lods[form].triangles[i];
    }

    /// <summary>Returns the indices to draw where a pixel covers this length.</summary>
    internal (int first, int count) SelectLod(float pixel)
    {
        var (first, count) = (0, Indices.Length);
        foreach (var simpler in Lods)
        {
            if (simpler.pixel > pixel) break;
            (first, count) = (first + count, simpler.triangles.Length);
        }
        return (first, count);
    }
}
