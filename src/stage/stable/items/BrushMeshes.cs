namespace Velmora.Stage;

/// <summary>A body brush: a rounded back with a golden strap, and soft bristles.</summary>
static class BrushMeshes
{
    /// <summary>In the order of the shelf, from cheap to expensive.</summary>
    public static readonly (string id, int color)[] All =
    [
        (eBrushId.DEFAULT, 0xC98B54), (eBrushId.PINK, 0xFF8FBE), (eBrushId.YELLOW, 0xFFD84A), (eBrushId.BLUE, 0x5A9AF0),
        (eBrushId.RED, 0xF0505A), (eBrushId.GREEN, 0x6CC85A), (eBrushId.ORANGE, 0xFF9A3A), (eBrushId.WHITE, 0xF6F0FF),
        (eBrushId.STAR, 0x5A5AC8), (eBrushId.SOAPY, 0x8AD8F0), (eBrushId.FLOWER, 0x8AD07A), (eBrushId.SNOWFLAKE, 0x7AB8E8),
        (eBrushId.MUSIC, 0xB48AE8), (eBrushId.HEART, 0xFFB0C8), (eBrushId.RAINBOW, 0xFF7AA8), (eBrushId.FLAME, 0xE8583A),
        (eBrushId.GOLD, 0xFFC02E), (eBrushId.CONFETTI, 0x4FC8B4), (eBrushId.WING, 0xE8E0FF), (eBrushId.CANDY, 0xFF9AD8),
    ];

    static readonly Vector3 gold = Hex(Paints.Gold);

    public static MeshBuilder Make(string id, int color)
    {
        var model = new SdfModel { Gloss = 0.45f, Color = Hex(color), Blend = 0.05f };
        model.Ellipsoid(V(0, 0.10f, 0), V(0.50f, 0.17f, 0.30f));
        model.Subtracts = true;
        model.Box(V(0, -0.12f, 0), V(1, 0.17f, 1), 0.01f);
        model.Subtracts = false;
        bool isRainbow = id == eBrushId.RAINBOW;
        model.Paint((p, old) =>
        {
            if (isRainbow) old = Rainbow(p.X * 1.1f + 0.5f);
            return Mix(old * 0.75f, Mix(old, Vector3.One, 0.18f), SmoothStep(0, 0.26f, p.Y));
        });
        var it = model.Build(0.025f, 0.8f, 0.04f);
        it.Gloss = 0;
        for (int row = 0; row < 5; row++)
            for (int i = 0; i < 15; i++)
            {
                float x = (i - 7) * 0.060f, z = (row - 2) * 0.095f;
                if (x * x / 0.21f + z * z / 0.07f > 1) continue;
                it.Loft([V(x, 0.06f, z), V(x * 1.08f, -0.13f - 0.02f * Hash(i + row * 20), z * 1.10f)],
                    t => 0.036f - 0.010f * t, t => Mix(Hex(0xE8C088), Hex(0xFFF4DC), t), 2, 5, rootOcclusion: 0.7f);
            }
        it.Gloss = 0.7f;
        it.Loft([V(-0.07f, 0.02f, -0.33f), V(-0.07f, 0.25f, -0.16f), V(-0.07f, 0.30f, 0), V(-0.07f, 0.25f, 0.16f), V(-0.07f, 0.02f, 0.33f)],
            _ => 0.05f, _ => gold, 12, 6, 0.3f, V(1, 0, 0));
        return it;
    }

    static Vector3 Rainbow(float t) =>
        Mix(Vector3.One, V(0.5f + 0.5f * MathF.Cos(t * 5), 0.5f + 0.5f * MathF.Cos(t * 5 - 2.1f), 0.5f + 0.5f * MathF.Cos(t * 5 - 4.2f)), 0.7f);
}
