namespace Velmora.Stage;

/// <summary>Triangles that one would not miss.</summary>
public sealed partial class Shape
{
    /// <summary>The same shape with as few triangles as it takes where a pixel covers this length.</summary>
    public Shape Spare(float pixel)
    {
        var sparing = new Sparing(this);
        sparing.Run(pixel);
        Triangles.Clear();
        Triangles.AddRange(sparing.Left);
        return Keep((_, _, _) => true);
    }

    /// <summary>For a mesh that is seen from near and far.</summary>
    public (float pixel, ushort[] triangles)[] Simpler()
    {
        const int few = 3 * 24;
        var forms = new List<(float, ushort[])>();
        var sparing = new Sparing(this);
        int latest = Triangles.Count;
        for (float pixel = 0.0025f; pixel < 0.5f && latest > few; pixel *= 1.2f)
        {
            sparing.Run(pixel);
            if (sparing.Left is not { Length: > 0 } left || left.Length > latest * 0.82f) continue;
            forms.Add((pixel, [.. left.Select(corner => (ushort)corner)]));
            latest = left.Length;
        }
        return [.. forms];
    }
}
