namespace Velmora.Stage;

/// <summary>Removes triangles that nobody would miss.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>Keeps the shape, with as few triangles as it needs where a pixel covers this length.</summary>
    public MeshBuilder Simplify(float unitsPerPixel)
    {
        var simplifier = new MeshSimplifier(this);
        simplifier.Run(unitsPerPixel);
        Indices.Clear();
        Indices.AddRange(simplifier.Indices);
        return KeepTriangles((_, _, _) => true);
    }

    /// <summary>Index lists for growing pixel sizes, for a mesh that is seen from near and far.</summary>
    public (float unitsPerPixel, ushort[] indices)[] GenerateLods()
    {
        const int minIndexCount = 3 * 24;
        var lods = new List<(float, ushort[])>();
        var simplifier = new MeshSimplifier(this);
        int lastCount = Indices.Count;
        for (float unitsPerPixel = 0.0025f; unitsPerPixel < 0.5f && lastCount > minIndexCount; unitsPerPixel *= 1.2f)
        {
            simplifier.Run(unitsPerPixel);
            if (simplifier.Indices is not { Length: > 0 } remaining || remaining.Length > lastCount * 0.82f) continue;
            lods.Add((unitsPerPixel, [.. remaining.Select(index => (ushort)index)]));
            lastCount = remaining.Length;
        }
        return [.. lods];
    }
}
