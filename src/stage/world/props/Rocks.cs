namespace Velmora.Stage;

/// <summary>Stones, crystals, table mountains, old carved heads.</summary>
static class Rocks
{
    /// <summary>Rounded blocks melted together, with moss, snow or sand on everything that faces up.</summary>
    public static MeshBuilder Rock(int seed, int color, int topColor, float height = 0.7f)
    {
        float R(int i) => Hash(seed * 57 + i) - 0.5f;
        Vector3 stone = Hex(color), cover = Hex(topColor);
        var model = new SdfModel { Blend = 0.25f, Gloss = 0, Color = stone };
        for (int i = 0; i < 4; i++)
            model.Box(V(R(i) * 1.1f, 0.25f + R(i + 5) * 0.3f + height * 0.2f * i, R(i + 9) * 0.9f),
                V(0.7f + R(i + 20) * 0.4f, 0.45f + height * 0.35f, 0.6f + R(i + 30) * 0.3f) * (1 - i * 0.13f),
                0.18f, Euler(R(i + 40) * 0.7f, R(i + 50) * 3, R(i + 60) * 0.7f));
        return model.Build(0.6f, 0.9f, 0.2f).ForEach((ref Vertex vertex) =>
            vertex.Color = Mix(stone * (0.62f + 0.48f * SmoothStep(-0.3f, 1.3f, vertex.Position.Y)), cover, SmoothStep(0.45f, 0.8f, vertex.Normal.Y)));
    }

    /// <summary>A round boulder and a pebble under caps of moss.</summary>
    public static MeshBuilder Mossy(int color, int mossColor)
    {
        Vector3 stone = Hex(color), cap = Hex(mossColor);
        var mesh = new MeshBuilder { Gloss = 0 };
        Stone(default, 0.95f, 9);
        Stone(V(0.95f, 0, -0.50f), 0.48f, 6);
        return mesh;

        void Stone(Vector3 at, float size, int sides) => mesh.Lathe(at,
            [(size * 0.92f, -0.15f, stone * 0.62f), (size * 1.05f, size * 0.30f, stone), (size * 0.80f, size * 0.74f, stone * 1.12f),
                (size * 0.76f, size * 0.78f, cap * 0.9f), (0, size * 1.05f, cap * 1.15f)], sides, 0.05f, 0.86f);
    }

    public static MeshBuilder Crystal(int seed, int rootColor, int tipColor)
    {
        var mesh = new MeshBuilder { Gloss = 0, Glow = 0.35f };
        for (int i = 0; i < 5; i++)
        {
            float length = (i == 0 ? 2.1f : 1) * (0.8f + 0.5f * Hash(seed + i)), r = i == 0 ? 0.34f : 0.2f, lean = 0.5f * MathF.Min(1, i);
            var (sin, cos) = MathF.SinCos(i * 1.9f + seed);
            var up = Vector3.Normalize(V(sin * lean, 1, cos * lean));
            var at = V(up.X, 0, up.Z) * 0.7f;
            mesh.Loft([at - up * 0.2f, at + up * length * 0.4f, at + up * length * 0.75f, at + up * length],
                t => r * (t < 0.76f ? 0.8f + 0.3f * t : (1 - t) * 4.1f),
                t => Mix(Hex(rootColor), Hex(tipColor), t), 4, 5, rootOcclusion: 0.7f);
        }
        return mesh;
    }

    /// <summary>A table mountain in colored layers, with soft rims.</summary>
    public static MeshBuilder Mesa(int seed)
    {
        int[] colors = [0xC8573A, 0xE88A54, 0xB84A38, 0xF4B078, 0xD0653F, 0xE2885A, 0xFFC98C];
        var rows = new List<(float, float, Vector3)>();
        float r = 6.4f, y = -1;
        for (int i = 0; i < colors.Length; i++)
        {
            rows.Add((r, y, Hex(colors[i]) * 0.82f));
            y += 1.0f + 1.5f * Hash(seed + i);
            r -= 0.22f;
            rows.Add((r, y, Hex(colors[i])));
            r -= 0.55f * Hash(seed * 3 + i);
        }
        rows.AddRange([(r, y, Hex(0xFFD09A)), (r * 0.5f, y + 0.35f, Hex(0xFFD8A4)), (0, y + 0.4f, Hex(0xFFD8A4))]);
        return new MeshBuilder { Gloss = 0 }.Lathe(default, [.. rows], 11, 0.11f, 0.8f);
    }

    public static MeshBuilder Arch(int color, int topColor, float width = 9, float height = 9)
    {
        var model = new SdfModel { Blend = 1.6f, Gloss = 0, Color = Hex(color) };
        model.Capsule(V(-width, -1, 0), V(-width * 0.86f, height * 0.6f, 0.3f), 2.4f, 1.7f)
            .Capsule(V(-width * 0.86f, height * 0.6f, 0.3f), V(-width * 0.1f, height * 1.05f, 0), 1.7f, 1.3f)
            .Capsule(V(-width * 0.1f, height * 1.05f, 0), V(width * 0.8f, height * 0.75f, 0), 1.3f, 1.8f)
            .Capsule(V(width * 0.8f, height * 0.75f, 0), V(width * 1.05f, -1, 0), 1.8f, 2.9f);
        model.Displacement = p => 0.28f * MathF.Sin(p.Y * 1.9f + Noise(p.X * 0.3f, p.Z * 0.3f) * 3) + 0.5f * Noise(p.X * 0.5f, p.Y * 0.5f, p.Z * 0.5f);
        model.Paint((p, old) => Mix(old * (0.85f + 0.25f * MathF.Sin(p.Y * 1.9f + 0.8f)), Hex(topColor), SmoothStep(height * 0.5f, height * 1.1f, p.Y) * 0.5f));
        return model.Build(0.85f, 0.8f, 0.5f);
    }

    /// <summary>A slim tower of soft layers with a hat of harder stone.</summary>
    public static MeshBuilder Needle(int seed)
    {
        int[] colors = [0xC8573A, 0xE88A54, 0xC4523C, 0xF4B078, 0xD86A42, 0xFFC08A];
        var rows = new List<(float, float, Vector3)> { (1.7f, -0.6f, Hex(0xA8462E)) };
        float y = 0.5f, r = 1.35f;
        foreach (int color in colors)
        {
            rows.Add((r * 1.08f, y, Hex(color) * 0.84f));
            y += 0.75f + 0.5f * Hash(seed + color);
            r -= 0.10f + 0.06f * Hash(seed * 3 + color);
            rows.Add((r, y, Hex(color)));
        }
        rows.AddRange([(r * 1.9f, y + 0.12f, Hex(0xB44A32)), (r * 2.0f, y + 0.55f, Hex(0xD8704C)),
            (r * 1.3f, y + 1.05f, Hex(0xFFB982)), (0, y + 1.15f, Hex(0xFFC890))]);
        return new MeshBuilder { Gloss = 0 }.Lathe(default, [.. rows], 10, 0.12f, 0.8f);
    }

    /// <summary>An old, mossy stone head with wide eyes and a friendly smile.</summary>
    public static MeshBuilder Head()
    {
        var model = new SdfModel { Blend = 0.05f, Gloss = 0, Color = Hex(0xC2CDB4) };
        model.Box(V(0, 0.9f, 0), V(0.68f, 1.0f, 0.55f), 0.2f).Box(V(0, 1.5f, -0.48f), V(0.60f, 0.15f, 0.2f), 0.08f);
        model.Paint((p, old) => Mix(old, Hex(0x6FAE4A), SmoothStep(0.30f, 0.60f, Noise(p.X * 2.2f, p.Y * 2.2f, p.Z * 2.2f) - 0.45f + p.Y * 0.15f)));
        var mesh = model.Build(0.27f, 1.1f, 0.2f);
        mesh.Dome(V(0, 0.86f, -0.54f), V(0.17f, 0, 0), V(0, 0.24f, 0), 0.16f, [(1, Hex(0xC8D2BC), Hex(0x8E9C84))], 9);
        return mesh.Eyes(V(0, 1.17f, -0.55f), 0.32f, 0.18f).Smile(V(0, 0.42f, -0.57f), 0.30f)
            .Merge(Plants.Fern(2, 0x2F7A42, 0x8CCB4A, 0.6f, 6), Matrix4x4.CreateTranslation(0, 1.85f, 0));
    }
}
