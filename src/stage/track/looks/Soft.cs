using static Velmora.Stage.Trim;

namespace Velmora.Stage;

/// <summary>Things that hurt nobody: soft, flat or on wings. They burst with joy when someone runs into them.</summary>
static class Soft
{
    /// <summary>What slows a horse: low growth of the country, one row of a lane long.</summary>
    public static Shape Bush(Dress d)
    {
        var shape = new Shape { Gloss = 0 };
        if (d == Dress.Tundra)
        {
            var clay = new Clay { Blend = 0.18f, Gloss = 0, Ink = Vector3.One };
            for (int i = 0; i < 6; i++) clay.Egg(V((Hash(i) - 0.5f) * 1.1f, 0.01f, -1.2f + i * 0.48f), V(0.66f, 0.26f + 0.08f * Hash(i + 4), 0.46f));
            return clay.Build(0.27f, 0.8f, 0.2f).Each((ref Corner c) => c.Ink = Mix(Hex(0xB4C6F6), Hex(0xFFFFFF), Smooth(-0.1f, 0.9f, c.Normal.Y)));
        }
        for (int i = 0; i < 8; i++)
        {
            float x = (i % 2 * 2 - 1) * (0.28f + 0.42f * Hash(i)), z = -1.3f + i * 0.37f, size = 0.42f + 0.16f * Hash(i + 9);
            if (d == Dress.Desert) shape.Join(Plants.Grass(i * 5, 0xB88A3E, 0xFFE08A, 0.50f, 9, 0.05f), At(x, 0, z, 1, i));
            else shape.Join(Plants.Fern(i + 3, d.Low, d.Top, d == Dress.Jungle ? size * 1.15f : size, 6, 0.22f), At(x, 0, z, 1, i));
        }
        for (int i = 0; i < 5; i++) shape.Blossom(V((Hash(i * 3) - 0.5f) * 1.5f, 0.30f, -1.2f + i * 0.55f), 0.12f, i % 2 == 0 ? d.Petal : 0xFFF6EE, d.Heart);
        return shape.Skyward(0.5f);
    }

    public static Shape LeafPile(Dress d)
    {
        var clay = new Clay { Blend = 0.16f, Gloss = 0, Ink = Hex(0xF09A3A) };
        clay.Egg(V(0, -0.10f, 0), V(1.0f, 0.52f, 0.58f)).Egg(V(-0.25f, 0.18f, 0), V(0.46f, 0.30f, 0.34f)).Egg(V(0.35f, 0.12f, 0.05f), V(0.40f, 0.24f, 0.3f));
        var shape = clay.Build(0.24f, 0.8f, 0.2f);
        shape.Each((ref Corner c) => c.Ink = Mix(Hex(0xB8501A), Hex(0xFF9A2C), Smooth(0, 0.5f, c.Place.Y)));
        var roots = new List<Corner>();
        foreach (var c in shape.Corners.Where(c => c.Place.Y > 0.10f && c.Normal.Z < 0.6f).OrderByDescending(c => c.Place.Y))      // none where nobody looks
            if (roots.TrueForAll(other => Vector3.Distance(other.Place, c.Place) > 0.125f)) roots.Add(c);
        for (int i = 0; i < roots.Count; i++)             // their tips look down, so one lies on the other and none cuts through it
        {
            var (at, up) = (roots[i].Place, roots[i].Normal);
            var ink = Hex(new[] { 0xFF7A1C, 0xFFA02C, 0xFF8A2C, 0xFFC83C, 0xE8602A }[(int)(Hash(i * 7) * 5)]);
            var along = V(at.X + 0.5f * Hash(i) - 0.25f, -0.2f, at.Z * 1.7f + 0.4f * Hash(i + 50) - 0.3f);
            along = Vector3.Normalize(along - up * Vector3.Dot(along, up));
            shape.Leaf([at - along * 0.10f + up * 0.01f, at + along * 0.06f + up * 0.07f, at + along * 0.24f + up * 0.08f],
                Vector3.Cross(up, along), t => 0.115f * MathF.Sin(MathF.PI * (0.12f + 0.85f * t)), t => ink * (0.80f + 0.3f * t), 4, 0.12f, 0, 0.2f);
        }
        return shape;
    }

    public static Shape SnowPile(Dress d)
    {
        var clay = new Clay { Blend = 0.03f, Gloss = 0.1f, Ink = Vector3.One };
        foreach (var (x, y, z, r) in ((float, float, float, float)[])[(-0.64f, 0.18f, 0, 0.34f), (0, 0.20f, -0.12f, 0.36f), (0.64f, 0.18f, 0, 0.34f),
            (-0.31f, 0.60f, 0.04f, 0.30f), (0.32f, 0.58f, 0.04f, 0.29f)])
            clay.Egg(V(x, y, z), new(r));
        return clay.Build(0.13f, 0.9f, 0.15f)         // blue below, or snow would hide them
            .Each((ref Corner c) => c.Ink = Mix(Hex(0x7E9CFA), Vector3.One, Smooth(-0.5f, 0.55f, c.Normal.Y) * (0.4f + 0.6f * c.Open)));
    }

    public static Shape Tumbleweed(Dress d)
    {
        var shape = new Shape { Gloss = 0 };
        for (int i = 0; i < 15; i++)
        {
            var axis = Vector3.Normalize(V(Hash(i) - 0.5f, Hash(i + 20) - 0.5f, Hash(i + 40) - 0.5f));
            var u = Vector3.Normalize(Vector3.Cross(axis, V(0.3f, 1, 0.2f)));
            var w = Vector3.Cross(axis, u);
            float r = 0.60f + 0.09f * Hash(i + 3);
            var path = new Vector3[7];
            for (int k = 0; k < 7; k++)
            {
                var (sin, cos) = MathF.SinCos(k * 0.85f);
                path[k] = V(0, 0.67f, 0) + (u * cos + w * sin) * r * (1 - 0.03f * k);
            }
            var ink = Mix(Hex(0xB8803E), Hex(0xFFDC94), Hash(i + 7));
            shape.Loft(path, t => 0.036f * (1.2f - t), t => ink * (0.8f + 0.3f * t), 9, 3, open0: 1);
        }
        return shape.Blossom(V(0.15f, 0.92f, -0.62f), 0.19f, d.Petal, d.Heart, 6);
    }

    /// <summary>One butterfly or bird: its wings reach along x, so that a beat is a change of width.</summary>
    public static Shape Butterfly(int ink, int edge)
    {
        var shape = new Shape { Gloss = 0.1f, Glow = 0.35f };
        Vector3 wing = Hex(ink), rim = Hex(edge);
        shape.Loft([V(0, -0.10f, 0), V(0, 0, -0.01f), V(0, 0.12f, 0)], t => 0.022f * (1.2f - t * 0.5f), _ => Hex(0x4A2A4A), 3, 5);
        foreach (int side in (int[])[-1, 1])
        {
            shape.Leaf([V(0, 0.02f, 0), V(side * 0.15f, 0.15f, -0.05f), V(side * 0.27f, 0.19f, -0.04f)],
                V(0.2f * side, 1, 0), t => 0.11f * MathF.Sin(0.5f + t * 2.1f), t => Mix(wing, rim, Smooth(0.5f, 1, t)), 3, 0.05f);
            shape.Leaf([V(0, -0.01f, 0), V(side * 0.11f, -0.09f, -0.04f), V(side * 0.17f, -0.16f, -0.03f)],
                V(1, 0.4f * side, 0), t => 0.075f * MathF.Sin(0.5f + t * 2.2f), t => Mix(wing * 0.92f, rim, Smooth(0.4f, 1, t)), 3, 0.05f);
        }
        return shape;
    }

    public static Shape Macaw(int body, int wing)
    {
        Vector3 red = Hex(body), blue = Hex(wing), gold = Hex(0xFFD23C);
        var shape = new Shape { Gloss = 0.12f, Glow = 0.12f };
        shape.Loft([V(0, 0.12f, -0.22f), V(0, 0.08f, -0.05f), V(0, 0, 0.16f), V(0, -0.06f, 0.52f)],
            t => 0.10f * MathF.Sin(0.7f + t * 2.3f) + 0.012f, t => Mix(red, t > 0.7f ? blue : red * 0.9f, Smooth(0.6f, 0.9f, t)), 7, 8);
        shape.Loft([V(0, 0.13f, -0.26f), V(0, 0.12f, -0.33f), V(0, 0.06f, -0.35f)], t => 0.045f * (1.1f - t), _ => Hex(0x4A3A48), 3, 5);
        foreach (int side in (int[])[-1, 1])
        {
            shape.Dome(V(side * 0.062f, 0.15f, -0.24f), V(0, 0, -side * 0.035f),
                V(0, 0.035f, 0), 0.015f, [(0.5f, Hex(0x3A2048), Hex(0x3A2048)), (1, Vector3.One, Vector3.One)], 8);
            for (int k = 0; k < 3; k++)
                shape.Leaf([V(side * 0.05f, 0.08f, -0.08f + k * 0.07f), V(side * (0.32f - k * 0.04f), 0.14f, -0.06f + k * 0.10f),
                    V(side * (0.60f - k * 0.10f), 0.08f, 0.02f + k * 0.13f)], Vector3.UnitZ,
                    t => 0.085f * MathF.Sin(0.6f + t * 2.1f),
                    t => t < 0.45f ? Mix(red, gold, Smooth(0.2f, 0.42f, t)) : Mix(gold, blue, Smooth(0.5f, 0.7f, t)), 4, 0.1f);
        }
        return shape;
    }

    /// <summary>A bubble with a window of light in it.</summary>
    public static Shape Bubble(int ink)
    {
        Vector3 c = Hex(ink), light = Vector3.One;
        var shape = new Shape { Gloss = 1, Glow = 0.4f };
        shape.Lathe(V(0, -0.5f, 0), [(0, 0, c * 0.8f), (0.25f, 0.067f, c * 0.85f), (0.433f, 0.25f, c), (0.5f, 0.5f, Mix(c, light, 0.2f)),
            (0.433f, 0.75f, Mix(c, light, 0.4f)), (0.25f, 0.933f, Mix(c, light, 0.6f)), (0, 1, light)], 18);
        shape.Glow = 1;
        return shape.Dome(V(-0.17f, 0.19f, -0.44f), V(0.10f, 0.03f, 0), V(-0.02f, 0.13f, 0.04f), 0.01f, [(1, light, light)], 8);
    }

    /// <summary>A bed of cloud in the depth of a gap: who falls, falls softly.</summary>
    public static Shape Cloud()
    {
        var clay = new Clay { Blend = 0.3f, Gloss = 0, Ink = Vector3.One };
        for (int i = 0; i < 7; i++)
            clay.Egg(V(-1.05f + i * 0.35f, 0.1f + 0.16f * Hash(i), (i % 3 - 1) * 0.85f), V(0.62f + 0.2f * Hash(i + 3), 0.40f + 0.12f * Hash(i), 0.85f));
        return clay.Build(0.32f, 0.8f, 0.3f).Each((ref Corner c) =>
        {
            c.Ink = Mix(Hex(0xA088E0), Hex(0xFFE4F2), Smooth(-0.3f, 0.95f, c.Normal.Y) * (0.6f + 0.4f * c.Open));
            c.Glow = 0.12f;
        });
    }

    /// <summary>A lantern on a bent post, leaning over the edge: a jump comes.</summary>
    public static Shape Warning(int side)
    {
        var shape = new Shape { Gloss = 0.1f };
        float x = side * 1.02f;
        shape.Loft([V(x, -0.2f, 0), V(x * 1.04f, 0.8f, 0), V(x * 0.98f, 1.5f, 0), V(x * 0.62f, 1.72f, 0)],
            t => 0.085f * (1.1f - 0.45f * t), t => Hex(0x8A5A3C) * (0.8f + 0.4f * t), 8, 6);
        var at = V(x * 0.62f, 1.35f, 0);
        Vector3 gold = Hex(0xFFCF69), frame = Hex(0xB8702E);
        shape.Lathe(at - V(0, 0.22f, 0), [(0.08f, -0.02f, frame), (0.17f, 0.02f, frame), (0.17f, 0.05f, gold)], 8);
        shape.Lathe(at + V(0, 0.12f, 0), [(0.20f, 0, frame), (0.19f, 0.04f, gold), (0.07f, 0.14f, frame), (0.02f, 0.22f, gold)], 8);
        shape.Glow = 1;
        shape.Lathe(at - V(0, 0.17f, 0),
            [(0.12f, 0, Hex(0xFFB03C)), (0.16f, 0.10f, Hex(0xFFE88A)), (0.15f, 0.22f, Hex(0xFFF6C0)), (0.1f, 0.30f, Hex(0xFFC85A))], 8);
        // an arrow of light that says: up
        for (int k = 0; k < 2; k++)
        {
            float y = 0.46f + k * 0.26f, z = -0.10f;
            int a = shape.Add(V(x, y + 0.26f, z), -Vector3.UnitZ, Hex(0xFFF6C8)),
                b = shape.Add(V(x - 0.24f, y + 0.02f, z), -Vector3.UnitZ, Hex(0xFFC04A)),
                c = shape.Add(V(x - 0.24f, y - 0.13f, z), -Vector3.UnitZ, Hex(0xFFA83C));
            int d = shape.Add(V(x, y + 0.11f, z), -Vector3.UnitZ, Hex(0xFFE08A)),
                e = shape.Add(V(x + 0.24f, y - 0.13f, z), -Vector3.UnitZ, Hex(0xFFA83C)),
                f = shape.Add(V(x + 0.24f, y + 0.02f, z), -Vector3.UnitZ, Hex(0xFFC04A));
            shape.Quad(a, b, c, d);
            shape.Quad(a, d, e, f);
        }
        shape.Glow = 0;
        return shape;
    }
}
