namespace Velmora.Tests.Engine;

/// Places a world rendered at lower resolution beneath the interface.
public unsafe class SoftwareCompositorTests
{
    [Theory]
    [InlineData(7, 5, 9, 6)]
    [InlineData(21, 11, 35, 19)]
    [InlineData(1093, 3, 1366, 4)]
    public void Scales_the_world_but_not_the_interface(int w, int h, int width, int height)
    {
        uint[] world = new uint[w * h], overlay = new uint[width * height];
        for (int i = 0; i < world.Length; i++) world[i] = 0xFF000000 | (uint)(i % w * 255 / (w - 1)) << 16 | (uint)(i / w * 255 / (h - 1));
        overlay[width + 2] = 0xFF102030;
        overlay[width + 3] = 0x80800000;                         // half transparent
        overlay[width + 4] = 0x00FFFFFF;                         // additive light
        fixed (uint* from = world, to = overlay) new SoftwareCompositor().Composite(from, w, h, to, width, height);
        Assert.Equal(0xFF102030, overlay[width + 2]);
        Assert.InRange(overlay[width + 3] >> 16 & 255, 0x80u, 0xFFu);
        Assert.Equal(0xFFFFFFu, overlay[width + 4] & 0xFFFFFF);
        for (int y = 0; y < height; y++)
            for (int x = 0; x < width; x++)
            {
                if (y == 1 && x is 2 or 3 or 4) continue;
                uint pixel = overlay[y * width + x];
                float right = Math.Clamp((x + 0.5f) * w / width - 0.5f, 0, w - 1) / (w - 1), up = Math.Clamp((y + 0.5f) * h / height - 0.5f, 0, h - 1) / (h - 1);
                Assert.InRange((pixel >> 16 & 255) - right * 255, -3, 3);
                Assert.InRange((pixel & 255) - up * 255, -3, 3);
                Assert.InRange(pixel >> 24, 250u, 255u);
            }
    }
}
