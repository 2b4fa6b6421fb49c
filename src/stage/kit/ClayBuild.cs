namespace Velmora.Stage;

public sealed partial class Clay
{
    /// <summary>Lays a grid over the clay: one corner in each cell that the surface crosses, pulled onto it, with colour, baked shade and bones.
    /// shade: how dark folds become, radius: how far they look around.</summary>
    public Shape Build(float cell, float shade = 1, float radius = 0.05f)
    {
        Vector3 low = new(1e3f), high = new(-1e3f);
        foreach (var lump in lumps)
        {
            if (lump.Cut) continue;
            low = Vector3.Min(low, lump.Middle - new Vector3(lump.Reach + cell * 2));
            high = Vector3.Max(high, lump.Middle + new Vector3(lump.Reach + cell * 2));
        }
        var grid = new Grid(Axis(0), Axis(1), Axis(2));
        System.Threading.Tasks.Parallel.For(0, grid.Z.Length, z =>
        {
            for (int y = 0; y < grid.Y.Length; y++)
                for (int x = 0; x < grid.X.Length; x++) grid.Values[grid.At(x, y, z)] = Distance(grid.Place(x, y, z));
        });
        var points = grid.Cross();
        var shape = new Shape();
        var corners = new Corner[points.Count];
        System.Threading.Tasks.Parallel.For(0, corners.Length, i => corners[i] = OnSurface(points[i], cell, shade, radius));
        shape.Corners.AddRange(corners);
        grid.Connect(shape);
        return shape;

        float[] Axis(int axis)
        {
            var steps = new List<float>();
            for (float x = low[axis]; x < high[axis] + cell; x += cell * (Fine?.Invoke(axis, x) ?? 1)) steps.Add(x);
            return [.. steps];
        }
    }

    /// <summary>Or pulls a round net over it, whose meshes are alike: few triangles make a smooth heap. All of it must be seen from its middle.</summary>
    public Shape Wrap(Vector3 middle, int sides, int rows, float shade = 1, float radius = 0.05f)
    {
        const float outside = 12;
        var shape = new Shape();
        for (int row = 0; row <= rows; row++)
        {
            bool isPole = row == 0 || row == rows;
            var (up, round) = MathF.SinCos(MathF.PI * (row / (float)rows - 0.5f));
            for (int k = 0; k < (isPole ? 1 : sides); k++)
            {
                var (sin, cos) = MathF.SinCos((k + 0.5f * (row & 1)) * MathF.Tau / sides);
                var away = V(sin * round, up, cos * round);
                shape.Corners.Add(OnSurface(Meet(middle + away * outside, -away).place, 0.01f, shade, radius));
            }
        }
        int At(int row, int k) => row == 0 ? 0 : row == rows ? shape.Corners.Count - 1 : 1 + (row - 1) * sides + k % sides;
        for (int row = 0; row < rows; row++)
            for (int k = 0; k < sides; k++)
            {
                int shift = row & 1;
                if (row < rows - 1) shape.Triangle(At(row, k + 1 - shift), At(row + 1, k), At(row + 1, k + 1));
                if (row > 0) shape.Triangle(At(row, k), At(row + 1, k + shift), At(row, k + 1));
            }
        return shape;
    }

    Corner OnSurface(Vector3 p, float cell, float shade, float radius)
    {
        p -= Normal(p) * Math.Clamp(Distance(p), -cell * 0.5f, cell * 0.5f);
        var n = Normal(p);
        float closed = 0;
        for (int k = 1; k <= 4; k++)
        {
            float t = radius * k * (1 + k * 0.25f);
            closed += MathF.Max(0, t - Distance(p + n * t)) / t / (1 << k);
        }
        var (ink, hold) = Look(p);
        return new Corner { Place = p, Normal = n, Ink = ink, Open = 1 - shade * closed, Gloss = Gloss, Glow = Glow, Sway = Sway, Hold = hold };
    }

    sealed class Grid(float[] x, float[] y, float[] z)
    {
        public readonly float[] X = x, Y = y, Z = z;
        public readonly float[] Values = new float[x.Length * y.Length * z.Length];
        readonly int[] corners = new int[x.Length * y.Length * z.Length];

        public int At(int x, int y, int z) => (z * Y.Length + y) * X.Length + x;
        public Vector3 Place(int x, int y, int z) => new(X[x], Y[y], Z[z]);

        /// <summary>One point for every cell with ends inside and outside: the middle of its crossed edges.</summary>
        public List<Vector3> Cross()
        {
            var points = new List<Vector3>();
            for (int z = 0; z < Z.Length - 1; z++)
                for (int y = 0; y < Y.Length - 1; y++)
                    for (int x = 0; x < X.Length - 1; x++)
                    {
                        int inside = 0;
                        for (int c = 0; c < 8; c++) if (Value(x, y, z, c) < 0) inside |= 1 << c;
                        if (inside is 0 or 255) continue;
                        corners[At(x, y, z)] = points.Count;
                        points.Add(Middle(x, y, z, inside));
                    }
            return points;
        }

        float Value(int x, int y, int z, int c) => Values[At(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2))];

        Vector3 Middle(int x, int y, int z, int inside)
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
            Vector3 Corner(int c) => Place(x + (c & 1), y + (c >> 1 & 1), z + (c >> 2));
        }

        /// <summary>A quad round every grid edge that goes through the surface, looking outward.</summary>
        public void Connect(Shape shape)
        {
            for (int z = 1; z < Z.Length - 1; z++)
                for (int y = 1; y < Y.Length - 1; y++)
                    for (int x = 1; x < X.Length - 1; x++)
                    {
                        bool isIn = Values[At(x, y, z)] < 0;
                        if (isIn != Values[At(x + 1, y, z)] < 0) Face(At(x, y - 1, z - 1), At(x, y, z - 1), At(x, y, z), At(x, y - 1, z), isIn);
                        if (isIn != Values[At(x, y + 1, z)] < 0) Face(At(x - 1, y, z - 1), At(x - 1, y, z), At(x, y, z), At(x, y, z - 1), isIn);
                        if (isIn != Values[At(x, y, z + 1)] < 0) Face(At(x - 1, y - 1, z), At(x, y - 1, z), At(x, y, z), At(x - 1, y, z), isIn);
                    }

            void Face(int a, int b, int c, int d, bool isIn)
            {
                if (isIn) shape.Quad(corners[a], corners[b], corners[c], corners[d]);
                else shape.Quad(corners[a], corners[d], corners[c], corners[b]);
            }
        }
    }
}
