using Engine;
using Velmora.Stage;

namespace Velmora.Tests.Pictures;

/// A page opens over an image of the screen below.
public class BackdropTests
{
    /// In a portrait window, letterbox bars are part of the window but not of the image.
    [Theory]
    [InlineData(1024, 768, 480, 854)]
    [InlineData(480, 854, 1024, 768)]
    public void A_backdrop_keeps_its_size_when_the_window_changes_its_orientation(int width, int height, int newWidth, int newHeight)
    {
        using var game = Headless.Start(it => (it.WindowMode, it.Width, it.Height, it.Stage) = (WindowMode.Offscreen, width, height, Trial.Stage));
        Trial.Begin();
        var picture = PopupBackdrop.AddTo(new Node("Page")).anchor;
        picture.LocalScale = CameraScreenshot.GetScreenshotScale();
        game.Frame(3);
        var before = picture.LocalScale;
        Window.Resize(newWidth, newHeight);
        game.Frame(3);
        Assert.Equal(before.X, picture.LocalScale.X, 2f);
        Assert.Equal(before.Y, picture.LocalScale.Y, 2f);
    }
}
