namespace Velmora.Stage;

/// <summary>A dandy brush: a rounded back with a golden strap, soft bristles, and the sign of its trail on top.</summary>
static class BrushThing
{
    public enum Sign { None, Star, Bubble, Flower, Snowflake, Flame, Note, Heart, Coin, Wing, Candy }

    /// <summary>The shelf's order: what it costs to begin with, then what it leaves behind it.</summary>
    public static readonly (string id, int ink, Sign sign)[] All =
    [
        (eBrushId.DEFAULT, 0xC98B54, Sign.None), (eBrushId.PINK, 0xFF8FBE, Sign.None),
        (eBrushId.YELLOW, 0xFFD84A, Sign.None), (eBrushId.BLUE, 0x5A9AF0, Sign.None),
        (eBrushId.RED, 0xF0505A, Sign.None), (eBrushId.GREEN, 0x6CC85A, Sign.None),
        (eBrushId.ORANGE, 0xFF9A3A, Sign.None), (eBrushId.WHITE, 0xF6F0FF, Sign.None),
        (eBrushId.STAR, 0x5A5AC8, Sign.Star), (eBrushId.SOAPY, 0x8AD8F0, Sign.Bubble),
        (eBrushId.FLOWER, 0x8AD07A, Sign.Flower), (eBrushId.SNOWFLAKE, 0x7AB8E8, Sign.Snowflake),
        (eBrushId.MUSIC, 0xB48AE8, Sign.Note), (eBrushId.HEART, 0xFFB0C8, Sign.Heart),
        (eBrushId.RAINBOW, 0xFF7AA8, Sign.Flower), (eBrushId.FLAME, 0xE8583A, Sign.Flame),
        (eBrushId.GOLD, 0xFFC02E, Sign.Coin), (eBrushId.CONFETTI, 0x4FC8B4, Sign.Candy),
        (eBrushId.WING, 0xE8E0FF, Sign.Wing), (eBrushId.CANDY, 0xFF9AD8, Sign.Candy),
    ];

    static readonly Vector3 gold = Hex(Brush.Gold);

    public static Shape Make(string id, int ink, Sign sign)
    {
        var clay = new Clay { Gloss = 0.45f, Ink = Hex(ink), Blend = 0.05f };
        clay.Egg(V(0, 0.10f, 0), V(0.50f, 0.17f, 0.30f));
        clay.Cut = true;
        clay.Box(V(0, -0.12f, 0), V(1, 0.17f, 1), 0.01f);
        clay.Cut = false;
        bool isRainbow = id == eBrushId.RAINBOW;
        clay.Paint((p, old) =>
        {
            if (isRainbow) old = Rainbow(p.X * 1.1f + 0.5f);
            return Mix(old * 0.75f, Mix(old, Vector3.One, 0.18f), Smooth(0, 0.26f, p.Y));
        });
        var it = clay.Build(0.025f, 0.8f, 0.04f);
        it.Gloss = 0;
        for (int row = 0; row < 5; row++)
            for (int i = 0; i < 15; i++)
            {
                float x = (i - 7) * 0.060f, z = (row - 2) * 0.095f;
                if (x * x / 0.21f + z * z / 0.07f > 1) continue;
                it.Loft([V(x, 0.06f, z), V(x * 1.08f, -0.13f - 0.02f * Hash(i + row * 20), z * 1.10f)],
                    t => 0.036f - 0.010f * t, t => Mix(Hex(0xE8C088), Hex(0xFFF4DC), t), 2, 5, open0: 0.7f);
            }
        it.Gloss = 0.7f;
        it.Loft([V(-0.07f, 0.02f, -0.33f), V(-0.07f, 0.25f, -0.16f), V(-0.07f, 0.30f, 0), V(-0.07f, 0.25f, 0.16f), V(-0.07f, 0.02f, 0.33f)],
            _ => 0.05f, _ => gold, 12, 6, 0.3f, V(1, 0, 0));
        if (sign != Sign.None) Put(it, sign, V(0.20f, 0.27f, -0.06f), V(0.12f, 1, -0.6f));
        return it;
    }

    static Vector3 Rainbow(float t) =>
        Mix(Vector3.One, V(0.5f + 0.5f * MathF.Cos(t * 5), 0.5f + 0.5f * MathF.Cos(t * 5 - 2.1f), 0.5f + 0.5f * MathF.Cos(t * 5 - 4.2f)), 0.7f);

    static void Put(Shape on, Sign sign, Vector3 at, Vector3 ahead)
    {
        on.Glow = 0.2f;
        var (petals, ink, edge, broad) = sign switch
        {
            Sign.Star => (5, 0xFFE06A, 0xFFF6C0, 0.22f), Sign.Bubble => (12, 0xE8FBFF, 0xBFEFFF, 0.5f), Sign.Snowflake => (6, 0xBFF0FF, 0xFFFFFF, 0.2f),
            Sign.Flame => (3, 0xFF9A2E, 0xFFE06A, 0.34f), Sign.Note => (2, 0x5A3A9A, 0x8A6AD0, 0.5f), Sign.Heart => (2, 0xFF5A7A, 0xFF8AA0, 0.6f),
            Sign.Coin => (14, 0xFFF0A0, 0xFFE070, 0.5f), Sign.Wing => (3, 0xFFFFFF, 0xD8D0FF, 0.3f),
                Sign.Candy => (4, 0xFF6AB8, 0xFFF0A0, 0.42f), _ => (6, 0xFF8FBE, 0xFFE0EE, 0.42f)
        };
        on.Blossom(at, ahead, 0.15f, petals, Hex(ink), Hex(edge), gold, 0.15f, broad);
        on.Glow = 0;
    }
}
