namespace Engine;

/// <summary>Large meshes are seen in parts.</summary>
public sealed partial class Mesh
{
    /// <summary>Corners of triangles that are looked at together: a mesh of several runs is drawn only as far as it can be seen.</summary>
    internal const int Run = 3 * 64;
    Bounds[] runs = [];
    bool areRunsKnown;

    /// <summary>The box around each run of triangles; there may be room for more.</summary>
    internal Bounds[] Runs()
    {
        if (areRunsKnown) return runs;
        areRunsKnown = true;
        int all = AllCorners, n = (all + Run - 1) / Run;
        if (runs.Length < n) runs = new Bounds[n + n / 2];
        for (int r = 0; r < n; r++)
        {
            Vector3 low = new(float.MaxValue), high = new(float.MinValue);
            for (int i = r * Run; i < Math.Min(all, (r + 1) * Run); i++)
            {
                var point = Points[CornerAt(i)];
                low = Vector3.Min(low, point);
                high = Vector3.Max(high, point);
            }
            runs[r] = new((low + high) / 2, (high - low) * 1.04f + bounds.Size * 0.004f);        // shaders may bend it a little
        }
        return runs;
    }

    /// <summary>Brings neighbouring triangles together, so that each run is a compact piece. For wide meshes that seldom change their triangles.</summary>
    public void Gather()
    {
        int n = Triangles.Length / 3;
        int[] order = new int[n];
        for (int i = 0; i < n; i++) order[i] = i;
        Halve(order);
        int[] old = Triangles;
        Triangles = new int[n * 3];
        for (int i = 0; i < n; i++) old.AsSpan(order[i] * 3, 3).CopyTo(Triangles.AsSpan(i * 3));
        Changed(MeshPart.Triangles);

        void Halve(Span<int> part)
        {
            int count = (part.Length + Run / 3 - 1) / (Run / 3);
            if (count < 2)
            {
                part.Sort();
                return;
            }
            Vector3 low = new(float.MaxValue), high = new(float.MinValue);
            foreach (int i in part) (low, high) = (Vector3.Min(low, Middle(i)), Vector3.Max(high, Middle(i)));
            var size = high - low;
            int axis = size.X >= size.Y && size.X >= size.Z ? 0 : size.Y >= size.Z ? 1 : 2;
            float[] keys = new float[part.Length];
            for (int i = 0; i < keys.Length; i++) keys[i] = Middle(part[i])[axis];
            keys.AsSpan().Sort(part);
            int half = count / 2 * (Run / 3);
            Halve(part[..half]);
            Halve(part[half..]);
        }

        Vector3 Middle(int i) => (Points[Triangles[i * 3]] + Points[Triangles[i * 3 + 1]] + Points[Triangles[i * 3 + 2]]) / 3;
    }
}
