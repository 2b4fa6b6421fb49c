namespace Velmora.Stage;

static partial class Decorations
{
    static Shape WindChime(Vector3 ink, Vector3 pale)
    {
        var it = new Shape { Gloss = 0.25f };
        it.Loft([V(0, 0.52f, 0), V(0, 0.34f, 0)], _ => 0.012f, _ => wood, 2, 5);
        it.Lathe(V(0, 0.26f, 0), [(0.30f, 0, ink * 0.85f), (0.31f, 0.04f, ink), (0.14f, 0.13f, pale), (0, 0.15f, pale)], 20);
        it.Gloss = 0.9f;
        for (int i = 0; i < 5; i++)
        {
            float x = (i - 2) * 0.125f, length = 0.34f + 0.12f * (i % 2) + 0.05f * i;
            it.Loft([V(x, 0.26f, -0.02f), V(x, 0.20f, -0.02f)], _ => 0.006f, _ => cream, 2, 4);
            it.Loft([V(x, 0.21f, -0.02f), V(x, 0.20f - length, -0.02f)], _ => 0.036f, t => Mix(Vector3.One, pale, t), 3, 9, open0: 1);
        }
        return it.Blossom(V(0, 0.33f, -0.22f), V(0, 0.3f, -1), 0.13f, 5, ink, pale, gold);
    }

    static Shape Picture(Vector3 ink, Vector3 pale)
    {
        var clay = new Clay { Gloss = 0.2f, Ink = wood, Blend = 0.01f };
        clay.Box(V(0, 0, 0.03f), V(0.46f, 0.38f, 0.05f), 0.05f);
        clay.Cut = true;
        clay.Box(V(0, 0, -0.06f), V(0.35f, 0.27f, 0.07f), 0.01f);
        clay.Cut = false;
        var it = clay.Build(0.028f, 0.9f, 0.04f);
        it.Gloss = 0;
        it.Slab(V(0, 0.02f, 0.005f), V(0.35f, 0.27f, 0.004f), pale);
        it.Dome(V(0.12f, 0.13f, -0.004f), V(0.07f, 0, 0), V(0, 0.07f, 0), 0.004f, [(1, ember, Hex(0xFFC84A))], 16);
        it.Slab(V(0, -0.17f, -0.002f), V(0.34f, 0.07f, 0.002f), ink);
        it.Dome(V(-0.13f, -0.12f, -0.004f), V(0.17f, 0, 0), V(0, 0.11f, 0), 0.002f, [(1, ink, ink * 0.9f)]);
        return it.Dome(V(0.16f, -0.13f, -0.006f), V(0.15f, 0, 0), V(0, 0.08f, 0), 0.002f, [(1, ink * 0.9f, ink * 0.85f)]);
    }

    static Shape Flowerpot(Vector3 ink, Vector3 pale)
    {
        Vector3 earth = Hex(0x6A4430);
        var it = new Shape { Gloss = 0.25f };
        it.Lathe(V(0, -0.46f, 0),
        [
            (0, 0, ink * 0.7f), (0.20f, 0, ink * 0.7f), (0.27f, 0.28f, ink),
            (0.32f, 0.29f, pale), (0.33f, 0.38f, pale), (0.28f, 0.38f, pale * 0.8f), (0.25f, 0.33f, earth), (0, 0.34f, earth)
        ], 22);
        it.Gloss = 0;
        for (int i = 0; i < 9; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 2.4f);
            Fruits.Sprig(it, V(0, -0.12f, 0), Vector3.Normalize(V(sin * 0.8f, 1, cos * 0.8f)), 0.42f);
        }
        for (int i = 0; i < 7; i++)
        {
            var (sin, cos) = MathF.SinCos(i * 0.9f);
            it.Blossom(V(sin * 0.24f, 0.14f + 0.18f * Hash(i), -0.12f - 0.12f * MathF.Abs(cos)),
                V(sin * 0.4f, 0.35f, -1), 0.16f, 6, ink, Mix(pale, Vector3.One, 0.5f), gold);
        }
        return it;
    }

    static Shape Chest(Vector3 ink)
    {
        var clay = new Clay { Gloss = 0.3f, Ink = ink, Blend = 0.012f };
        clay.Box(V(0, -0.17f, 0), V(0.40f, 0.20f, 0.27f), 0.04f).Can(V(-0.40f, 0.06f, 0), V(0.40f, 0.06f, 0), 0.27f, 0.27f, 0.04f);
        var it = clay.Build(0.03f, 0.9f, 0.05f);
        it.Gloss = 0.8f;
        foreach (float x in (float[])[-0.25f, 0.25f])
        {
            var band = new Vector3[10];
            for (int i = 0; i < band.Length; i++)
            {
                var (sin, cos) = MathF.SinCos(i * MathF.PI / 9);
                band[i] = V(x, 0.06f + 0.285f * sin, -0.285f * cos);
            }
            band[0].Y = -0.36f;
            it.Loft(band, _ => 0.045f, _ => gold, 26, 6, 0.35f, V(1, 0, 0));
        }
        it.Slab(V(0, 0.04f, -0.28f), V(0.40f, 0.02f, 0.012f), gold * 0.8f);
        return it.Dome(V(0, 0.02f, -0.29f), V(0.085f, 0, 0), V(0, 0.10f, 0), 0.04f, [(0.35f, Hex(0x5A2A30), Hex(0x5A2A30)), (1, gold, gold * 0.8f)], 16);
    }
}
