namespace Engine;

/// <summary>Levels of detail: what is small on the screen needs few triangles.</summary>
public sealed partial class Mesh
{
    /// <summary>Ever simpler triangle lists over the same vertices, each for where a pixel covers at least this length of the mesh.
    /// They cannot be told from the full mesh there.</summary>
    public (float unitsPerPixel, ushort[] indices)[] Lods { get; set; } = [];

    int TotalIndexCount
    {
        get
        {
            int count = Indices.Length;
            foreach (var lod in Lods) count += lod.indices.Length;
            return count;
        }
    }

    /// <summary>In GPU memory, the LODs follow the full mesh, one after the other.</summary>
    internal int IndexAt(int i)
    {
        if (i < Indices.Length) return Indices[i];
        i -= Indices.Length;
        int lod = 0;
        while (i >= Lods[lod].indices.Length) i -= Lods[lod++].indices.Length;
        return Lods[lod].indices[i];
    }

    /// <summary>Returns the indices to draw where a pixel covers this length.</summary>
    internal (int first, int count) SelectLod(float unitsPerPixel)
    {
        var (first, count) = (0, Indices.Length);
        foreach (var lod in Lods)
        {
            if (lod.unitsPerPixel > unitsPerPixel) break;
            (first, count) = (first + count, lod.indices.Length);
        }
        return (first, count);
    }
}
