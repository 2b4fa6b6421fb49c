using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

public sealed class BlurTests
{
    /// A page may be closed while it still comes, and opened again while it still goes.
    [Fact]
    public void A_picture_that_turns_soft_and_sharp_never_leaps()
    {
        using var photo = new Photo();
        Photo.Quad("unlit", new(1, 1, 1));
        var blur = TrophyScene.Soften(photo.Eye);
        blur.Enabled = false;
        int Beside() => Photo.At(photo.Take(), 34, 0).R;             // dark while the picture is sharp
        int before = Beside(), most = 0, leap = 0;
        Assert.Equal(0, before);
        foreach (var turn in (Action<float>[])[blur.Blur, blur.UnBlur, blur.Blur, blur.UnBlur])
        {
            turn(0.25f);
            for (int i = 0; i < 8; i++)
            {
                int now = Beside();
                (most, leap, before) = (Math.Max(most, now), Math.Max(leap, Math.Abs(now - before)), now);
            }
        }
        Assert.InRange(most, 20, 255);
        Assert.InRange(leap, 1, most / 5);
    }

    /// Behind a page, half as many pictures a second will do; the latest one never stays.
    [Fact]
    public void A_soft_picture_follows_the_world_at_every_second_frame()
    {
        using var photo = new Photo();
        var quad = Photo.Quad("unlit", new(1, 1, 1));
        TrophyScene.Soften(photo.Eye);
        int Middle() => Photo.At(photo.Take(), 0, 0).R;
        int bright = Middle();
        quad.Node.Active = false;
        int[] later = [Middle(), Middle(), Middle()];
        Assert.InRange(bright, 100, 255);
        Assert.Equal([0, 0], later[1..]);
    }
}
