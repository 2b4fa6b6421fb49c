namespace Velmora.Stage;

public sealed partial class SdfModel
{
    /// <summary>Meshes the surface on a grid: one vertex in each cell that it crosses, with color, baked occlusion and bone weights.
    /// occlusionStrength: how dark folds become; occlusionRadius: how far away surfaces still darken each other.</summary>
    public MeshBuilder Build(float cellSize, float occlusionStrength = 1, float occlusionRadius = 0.05f)
    {
        Vector3 low = new(1e3f), high = new(-1e3f);
        foreach (var primitive in primitives)
        {
            if (primitive.Subtracts) continue;
            low = Vector3.Min(low, primitive.Center - new Vector3(primitive.BoundingRadius + cellSize * 2));
            high = Vector3.Max(high, primitive.Center + new Vector3(primitive.BoundingRadius + cellSize * 2));
        }
        var grid = new SurfaceNets(Axis(0), Axis(1), Axis(2));
        System.Threading.Tasks.Parallel.For(0, grid.Z.Length, z =>
        {
            for (int y = 0; y < grid.Y.Length; y++)
                for (int x = 0; x < grid.X.Length; x++) grid.Values[grid.Index(x, y, z)] = Distance(grid.Position(x, y, z));
        });
        var points = grid.FindPoints();
        var mesh = new MeshBuilder();
        var vertices = new Vertex[points.Count];
        System.Threading.Tasks.Parallel.For(0, vertices.Length, i => vertices[i] = ProjectVertex(points[i], cellSize, occlusionStrength, occlusionRadius));
        mesh.Vertices.AddRange(vertices);
        grid.Connect(mesh);
        return mesh;

        float[] Axis(int axis)
        {
            var coordinates = new List<float>();
            for (float x = low[axis]; x < high[axis] + cellSize; x += cellSize * (CellScale?.Invoke(axis, x) ?? 1)) coordinates.Add(x);
            return [.. coordinates];
        }
    }

    /// <summary>Shrinks an even sphere onto the surface instead: smooth with few triangles. All of it must be visible from `center`.</summary>
    public MeshBuilder ShrinkWrap(Vector3 center, int sides, int rows, float occlusionStrength = 1, float occlusionRadius = 0.05f)
    {
        const float outside = 12;
        var mesh = new MeshBuilder();
        for (int row = 0; row <= rows; row++)
        {
            bool isPole = row == 0 || row == rows;
            var (up, round) = MathF.SinCos(MathF.PI * (row / (float)rows - 0.5f));
            for (int k = 0; k < (isPole ? 1 : sides); k++)
            {
                var (sin, cos) = MathF.SinCos((k + 0.5f * (row & 1)) * MathF.Tau / sides);
                var direction = V(sin * round, up, cos * round);
                mesh.Vertices.Add(ProjectVertex(RayCast(center + direction * outside, -direction).position, 0.01f, occlusionStrength, occlusionRadius));
            }
        }
        int IndexAt(int row, int k) => row == 0 ? 0 : row == rows ? mesh.Vertices.Count - 1 : 1 + (row - 1) * sides + k % sides;
        for (int row = 0; row < rows; row++)
            for (int k = 0; k < sides; k++)
            {
                int shift = row & 1;
                if (row < rows - 1) mesh.AddTriangle(IndexAt(row, k + 1 - shift), IndexAt(row + 1, k), IndexAt(row + 1, k + 1));
                if (row > 0) mesh.AddTriangle(IndexAt(row, k), IndexAt(row + 1, k + shift), IndexAt(row, k + 1));
            }
        return mesh;
    }

    Vertex ProjectVertex(Vector3 p, float cellSize, float occlusionStrength, float occlusionRadius)
    {
        p -= Normal(p) * Math.Clamp(Distance(p), -cellSize * 0.5f, cellSize * 0.5f);
        var n = Normal(p);
        float occlusion = 0;
        for (int k = 1; k <= 4; k++)
        {
            float t = occlusionRadius * k * (1 + k * 0.25f);
            occlusion += MathF.Max(0, t - Distance(p + n * t)) / t / (1 << k);
        }
        var (color, weights) = Sample(p);
        return new Vertex { Position = p, Normal = n, Color = color, Occlusion = 1 - occlusionStrength * occlusion, Gloss = Gloss, Glow = Glow,
            Sway = Sway, Skin = weights };
    }

    sealed class SurfaceNets(float[] x, float[] y, float[] z)
    {
        public readonly float[] X = x, Y = y, Z = z;
        public readonly float[] Values = new float[x.Length * y.Length * z.Length];
        readonly int[] vertexIndices = new int[x.Length * y.Length * z.Length];

        public int Index(int x, int y, int z) => (z * Y.Length + y) * X.Length + x;
        public Vector3 Position(int x, int y, int z) => new(X[x], Y[y], Z[z]);

        /// <summary>One point for each cell that the surface crosses: the average of its crossings with the cell's edges.</summary>
        public List<Vector3> FindPoints()
        {
            var points = new List<Vector3>();
            for (int z = 0; z < Z.Length - 1; z++)
                for (int y = 0; y < Y.Length - 1; y++)
                    for (int x = 0; x < X.Length - 1; x++)
                    {
                        int inside = 0;
                        for (int c = 0; c < 8; c++) if (Value(x, y, z, c) < 0) inside |= 1 << c;
                        if (inside is 0 or 255) continue;
                        vertexIndices[Index(x, y, z)] = points.Count;
                        points.Add(AverageCrossing(x, y, z, inside));
                    }
            return points;
        }

        float Value(int x, int y, int z, int c) => Values[Index(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))];

        Vector3 AverageCrossing(int x, int y, int z, int inside)
        {
            var sum = Vector3.Zero;
            int count = 0;
            for (int a = 0; a < 8; a++)
                for (int axis = 0; axis < 3; axis++)
                {
                    int b = a | 1 << axis;
                    if (b == a || (inside >> a & 1) == (inside >> b & 1)) continue;
                    float from = Value(x, y, z, a), to = Value(x, y, z, b);
                    sum += Vector3.Lerp(Corner(a), Corner(b), from / (from - to));
                    count++;
                }
            return sum / count;
            Vector3 Corner(int c) => Position(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2));
        }

        /// <summary>Adds an outward-facing quad around every grid edge that crosses the surface.</summary>
        public void Connect(MeshBuilder mesh)
        {
            for (int z = 1; z < Z.Length - 1; z++)
                for (int y = 1; y < Y.Length - 1; y++)
                    for (int x = 1; x < X.Length - 1; x++)
                    {
                        bool isInside = Values[Index(x, y, z)] < 0;
                        if (isInside != Values[Index(x + 1, y, z)] < 0)
                            AddFace(Index(x, y - 1, z - 1), Index(x, y, z - 1), Index(x, y, z), Index(x, y - 1, z), isInside);
                        if (isInside != Values[Index(x, y + 1, z)] < 0)
                            AddFace(Index(x - 1, y, z - 1), Index(x - 1, y, z), Index(x, y, z), Index(x, y, z - 1), isInside);
                        if (isInside != Values[Index(x, y, z + 1)] < 0)
                            AddFace(Index(x - 1, y - 1, z), Index(x, y - 1, z), Index(x, y, z), Index(x - 1, y, z), isInside);
                    }

            void AddFace(int a, int b, int c, int d, bool isInside)
            {
                if (isInside) mesh.AddQuad(vertexIndices[a], vertexIndices[b], vertexIndices[c], vertexIndices[d]);
                else mesh.AddQuad(vertexIndices[a], vertexIndices[d], vertexIndices[c], vertexIndices[b]);
            }
        }
    }
}
