namespace Engine;

/// <summary>Clusters: large meshes are culled in parts.</summary>
public sealed partial class Mesh
{
    /// <summary>Indices per cluster. Of a mesh with several clusters, only the visible part is drawn.</summary>
    internal const int ClusterSize = 3 * 64;
    Bounds[] clusterBounds = [];
    bool hasClusterBounds;

    /// <summary>The bounding box of each cluster; the array may be longer.</summary>
    internal Bounds[] GetClusterBounds()
    {
        if (hasClusterBounds) return clusterBounds;
        hasClusterBounds = true;
        int all = TotalIndexCount, n = (all + ClusterSize - 1) / ClusterSize;
        if (clusterBounds.Length < n) clusterBounds = new Bounds[n + n / 2];
        for (int r = 0; r < n; r++)
        {
            Vector3 low = new(float.MaxValue), high = new(float.MinValue);
            for (int i = r * ClusterSize; i < Math.Min(all, (r + 1) * ClusterSize); i++)
            {
                var point = Positions[IndexAt(i)];
                low = Vector3.Min(low, point);
                high = Vector3.Max(high, point);
            }
            clusterBounds[r] = new((low + high) / 2, (high - low) * 1.04f + bounds.Size * 0.004f);  // shaders may deform it a little
        }
        return clusterBounds;
    }

    /// <summary>Sorts the triangles so that each cluster is compact. For wide meshes whose triangles seldom change.</summary>
    public void BuildClusters()
    {
        int n = Indices.Length / 3;
        int[] order = new int[n];
        for (int i = 0; i < n; i++) order[i] = i;
        Halve(order);
        int[] old = Indices;
        Indices = new int[n * 3];
        for (int i = 0; i < n; i++) old.AsSpan(order[i] * 3, 3).CopyTo(Indices.AsSpan(i * 3));
        MarkDirty(MeshAttributes.Indices);

        void Halve(Span<int> part)
        {
            int count = (part.Length + ClusterSize / 3 - 1) / (ClusterSize / 3);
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
            int half = count / 2 * (ClusterSize / 3);
            Halve(part[..half]);
            Halve(part[half..]);
        }

        Vector3 Middle(int i) => (Positions[Indices[i * 3]] + Positions[Indices[i * 3 + 1]] + Positions[Indices[i * 3 + 2]]) / 3;
    }
}
