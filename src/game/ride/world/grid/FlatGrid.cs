namespace Velmora;

/// <summary>An undeformed grid of one size. Every biome starts with the same one, so it is built once and then copied.</summary>
sealed class FlatGrid
{
    static readonly Dictionary<(int, int, Coord2, bool), FlatGrid> cache = [];

    static FlatGrid() => Statics.OnReset(cache.Clear);

    public readonly Vector3[] Vertices;
    public readonly Vector2[] UVs;
    public readonly int[] Indices;
    public readonly int[,] ToIndex;
    public readonly Coord2[] ToCoord, ToCenteredCoord;
    public readonly Mesh Mesh;                       // neighboring triangles are close in the index order

    public static FlatGrid GetOrCreate(int nbCols, int nbRows, Coord2 center, bool is2D) =>
        cache.TryGetValue((nbCols, nbRows, center, is2D), out var it) ? it : cache[(nbCols, nbRows, center, is2D)] = new(nbCols, nbRows, center, is2D);

    FlatGrid(int nbCols, int nbRows, Coord2 center, bool is2D)
    {
        int count = nbCols * nbRows;
        Vertices = new Vector3[count];
        UVs = new Vector2[count];
        ToIndex = new int[nbCols, nbRows];
        ToCoord = new Coord2[count];
        ToCenteredCoord = new Coord2[count];
        var triangles = new List<int>((nbCols - 1) * (nbRows - 1) * 6);
        for (int y = 0, i = 0; y < nbRows; y++)
            for (int x = 0; x < nbCols; x++, i++)
            {
                ToIndex[x, y] = i;
                ToCoord[i] = new(x, y);
                var c = ToCenteredCoord[i] = ToCoord[i] - center;
                Vertices[i] = is2D ? new(c.x, c.y, 0) : new(c.x, 0, c.y);
                UVs[i] = new(x / (float)(nbCols - 1), y / (float)(nbRows - 1));
                if (x < nbCols - 1 && y < nbRows - 1) triangles.AddRange([i, i + nbCols + 1, i + 1, i, i + nbCols, i + nbCols + 1]);
            }
        Indices = [.. triangles];
        Mesh = new() { Positions = Vertices, Indices = Indices };
        Mesh.BuildClusters();
        Mesh.ComputeNormals();
    }
}
