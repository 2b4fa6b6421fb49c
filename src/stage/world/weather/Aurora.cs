namespace Velmora.Stage;

/// <summary>Curtains of light over the tundra, at night and, weaker, at dawn.</summary>
static class Aurora
{
    public static void AddTo(Node horizon) => TimeOfDayGlow.AddTo("Aurora", horizon, Vector3.One, 0, 0, 0, 0.55f, 0.25f);

    public static Mesh Curtains()
    {
        const int steps = 44;
        int[] colors = [0x5CF0C0, 0x7AD8FF, 0xC08AFF];
        var shape = new MeshBuilder();
        var uvs = new List<Vector2>();
        for (int k = 0; k < colors.Length; k++)
        {
            int first = shape.Vertices.Count;
            for (int i = 0; i <= steps; i++)
            {
                float x = (i / (float)steps - 0.5f) * 760, z = 400 + k * 40 - MathF.Abs(x) * 0.35f, foot = 62 + k * 26 + 16 * MathF.Sin(x * 0.012f + k * 2);
                foreach (float up in (float[])[0, 1])
                {
                    shape.AddVertex(V(x, foot + up * (88 + 26 * MathF.Sin(x * 0.02f + k)), z), -Vector3.UnitZ, Hex(colors[k]));
                    uvs.Add(new(k * 2, up));
                }
            }
            for (int i = 0; i < steps; i++)
            {
                int a = first + i * 2;
                shape.AddQuad(a, a + 1, a + 3, a + 2);
            }
        }
        var mesh = shape.ToMesh();
        mesh.SetUv(0, [.. uvs]);
        return mesh;
    }
}
