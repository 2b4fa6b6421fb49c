using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public sealed class BlurTests
{
    /// A page may be closed while the blur is still fading in, and opened again while it is fading out.
    [Fact]
    public void The_blur_fades_in_and_out_without_jumps()
    {
        using var fixture = new RenderFixture();
        RenderFixture.Quad("unlit", new(1, 1, 1));
        var blur = TrophyScene.AddBlur(fixture.Camera);
        blur.Enabled = false;
        int PixelBeside() => RenderFixture.Pixel(fixture.Capture(), 34, 0).R;  // dark while the image is sharp
        int before = PixelBeside(), max = 0, maxStep = 0;
        Assert.Equal(0, before);
        foreach (var change in (Action<float>[])[blur.Blur, blur.UnBlur, blur.Blur, blur.UnBlur])
        {
            change(0.25f);
            for (int i = 0; i < 8; i++)
            {
                int now = PixelBeside();
                (max, maxStep, before) = (Math.Max(max, now), Math.Max(maxStep, Math.Abs(now - before)), now);
            }
        }
        Assert.InRange(max, 20, 255);
        Assert.InRange(maxStep, 1, max / 5);
    }

    /// Behind a page, half the frame rate is enough, but the last image must not stay forever.
    [Fact]
    public void A_blurred_view_is_updated_every_second_frame()
    {
        using var fixture = new RenderFixture();
        var quad = RenderFixture.Quad("unlit", new(1, 1, 1));
        TrophyScene.AddBlur(fixture.Camera);
        int Middle() => RenderFixture.Pixel(fixture.Capture(), 0, 0).R;
        int bright = Middle();
        quad.Node.Active = false;
        int[] later = [Middle(), Middle(), Middle()];
        Assert.InRange(bright, 100, 255);
        Assert.Equal([0, 0], later[1..]);
    }
}
