namespace Velmora.Stage;

/// <summary>Wooden shapes: boxes and boards.</summary>
public sealed partial class MeshBuilder
{
    /// <summary>A plain box, twelve triangles, for planks and posts.</summary>
    public MeshBuilder Box(Vector3 at, Vector3 halfSize, Vector3 color, Quaternion? rotation = null)
    {
        var q = rotation ?? Quaternion.Identity;
        for (int axis = 0; axis < 3; axis++)
            for (int s = -1; s <= 1; s += 2)
            {
                Vector3 n = default, u = default, v = default;
                n[axis] = s;
                u[(axis + 1) % 3] = 1;
                v[(axis + 2) % 3] = s;
                int Corner(float x, float y) =>
                    AddVertex(at + Vector3.Transform((n + u * x + v * y) * halfSize, q), Vector3.Transform(n, q), color * (1 + 0.05f * y));
                AddQuad(Corner(-1, -1), Corner(1, -1), Corner(1, 1), Corner(-1, 1));
            }
        return this;
    }

    /// <summary>Boards side by side over any surface. surface: point for (across, up), each 0 to 1. isHole(board, up): for doors and windows.</summary>
    public MeshBuilder Boards(int count, int rows, Vector3 color, Func<float, float, Vector3> surface, Func<int, float, bool>? isHole = null, float gap = 0.06f)
    {
        const float step = 0.01f;
        for (int i = 0; i < count; i++)
        {
            int first = Vertices.Count;
            for (int r = 0; r <= rows; r++)
                for (int k = 0; k < 4; k++)
                {
                    float across = (i + (k switch
                    {
                        0 => gap * 0.5f,
                        1 => gap * 1.6f,
                        2 => 1 - gap * 1.6f,
                        _ => 1 - gap * 0.5f
                    })) / count, up = r / (float)rows;
                    var normal = Vector3.Cross(surface(across, up + step) - surface(across, up - step), surface(across + step, up) - surface(across - step, up));
                    AddVertex(surface(across, up), Vector3.Normalize(normal), Grain(color, i, up * 3) * (k is 0 or 3 ? 0.55f : 1));
                }
            for (int r = 0; r < rows; r++)
                if (isHole == null || !isHole(i, (r + 0.5f) / rows))
                    for (int k = 0; k < 3; k++)
                    {
                        int a = first + r * 4 + k;
                        AddQuad(a, a + 4, a + 5, a + 1);
                    }
        }
        return this;
    }

    /// <summary>Color of one board at a height: each board a little lighter or darker, with soft streaks.</summary>
    public static Vector3 Grain(Vector3 color, int board, float height) => color * (0.80f + 0.28f * Hash(board * 7) + 0.08f * MathF.Sin(height * 5 + board * 2));
}
