using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

/// A page opens over a picture of the screen below.
public class BackdropTests
{
    /// There, bars belong to the window, but not to the picture.
    [Theory]
    [InlineData(1024, 768, 480, 854)]
    [InlineData(480, 854, 1024, 768)]
    public void What_lies_behind_a_page_stays_as_large_when_the_window_is_set_upright(int width, int height, int then, int high)
    {
        using var game = Headless.Start(it => (it.Screen, it.Width, it.Height, it.Stage) = (Screen.Offscreen, width, height, Trial.Stage));
        Trial.Begin();
        var picture = PopupBackdrop.Hang(new Node("Page")).anchor;
        picture.LocalScale = CameraScreenshot.GetScreenshotScale();
        game.Frame(3);
        var before = picture.LocalScale;
        Window.Resize(then, high);
        game.Frame(3);
        Assert.Equal(before.X, picture.LocalScale.X, 2f);
        Assert.Equal(before.Y, picture.LocalScale.Y, 2f);
    }
}
