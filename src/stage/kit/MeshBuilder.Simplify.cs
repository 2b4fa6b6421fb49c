namespace Velmora.Stage;

/// <summary>Removes triangles that nobody would miss.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>Keeps the shape, with as few triangles as it needs where a pixel covers this length.</summary>
    public MeshBuilder Simplify(float pixel)
    {
        var sparing = new MeshSimplifier(this);
        sparing.Run(pixel);
        Indices.Clear();
        Indices.AddRange(sparing.Indices);
        return KeepTriangles((_, _, _) => true);
    }

    /// <summary>Index lists for growing pixel sizes, for a mesh that is seen from near and far.</summary>
    public (float pixel, ushort[] triangles)[] GenerateLods()
    {
        const int few = 3 * 24;
        var forms = new List<(float, ushort[])>();
        var sparing = new MeshSimplifier(this);
        int latest = Indices.Count;
        for (float pixel = 0.0025f; pixel < 0.5f && latest > few; pixel *= 1.2f)
        {
            sparing.Run(pixel);
            if (sparing.Indices is not { Length: > 0 } left || left.Length > latest * 0.82f) continue;
            forms.Add((pixel, [.. left.Select(corner => (ushort)corner)]));
            latest = left.Length;
        }
        return [.. forms];
    }
}
