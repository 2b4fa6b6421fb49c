namespace Velmora.Stage;

/// <summary>What is seen through the stable's door: a meadow in the sun, trees in bloom.</summary>
static class StableGarden
{
    static float Hill(float z) => z < 4.6f ? -0.6f : 0.05f * (z - 4.6f) - 0.05f;

    public static Shape Make()
    {
        var it = new Shape { Gloss = 0 };
        const int steps = 24;
        for (int j = 0; j <= steps; j++)
            for (int i = 0; i <= steps; i++)
            {
                float x = (i * 2f / steps - 1) * 26, z = 4.4f + 36f * j * j / steps / steps;
                it.Add(V(x, Hill(MathF.Max(z, 4.6f)), z), Vector3.UnitY, Mix(Hex(0x62A446), Hex(0x93C45C), Noise(x * 0.4f, z * 0.4f)));
            }
        for (int j = 0; j < steps; j++)
            for (int i = 0; i < steps; i++)
            {
                int a = j * (steps + 1) + i;
                it.Quad(a, a + 1, a + steps + 2, a + steps + 1);
            }
        foreach (var (x, z, size, isPink) in ((float, float, float, bool)[])
            [(-3.6f, 15, 0.62f, true), (5.0f, 19, 0.8f, true), (-9, 24, 1, true),
                (2.9f, 14, 0.5f, false), (-6.5f, 20, 0.85f, false), (0.4f, 27, 0.9f, false), (9, 26, 1, false)])
            it.Join(isPink ? Trees.Leafy(1, 0xFFB9D4, 0xD070AE, trunk: 0xA87A58) : Trees.Leafy(2, 0xB4DC66, 0x4FA060, trunk: 0xA87A58),
                Matrix4x4.CreateScale(size) * Matrix4x4.CreateRotationY(x) * Matrix4x4.CreateTranslation(x, Hill(z) - 0.05f, z));
        var flowers = Plants.Flowers(1, 0xF27FB4, 0xFFD35A, 7, 0.42f, 0.24f);
        for (int i = 0; i < 46; i++)
        {
            float z = 5 + 8 * Hash(i + 50);
            it.Join(flowers,
                Matrix4x4.CreateScale(0.7f + 0.4f * Hash(i + 9)) * Matrix4x4.CreateRotationY(i)
                    * Matrix4x4.CreateTranslation((Hash(i) - 0.5f) * 9, Hill(z), z));
        }
        return it;
    }
}
