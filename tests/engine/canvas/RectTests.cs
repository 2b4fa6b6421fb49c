using Engine.Canvases;

namespace Velmora.Tests.Engine;

public class RectTests
{
    [Fact]
    public void Rectangles_follow_their_parent_by_their_anchors()
    {
        using var fixture = new CanvasFixture();
        var panel = CanvasFixture.Box(fixture.Root, "Panel", 100, 100, 400, 200);
        var filling = new Node("Filling", panel, rect: true);
        filling.Rect!.Fill(10, 20, 30, 40);
        var corner = new Node("Corner", panel, rect: true);
        (corner.Rect!.AnchorMin, corner.Rect.AnchorMax, corner.Rect.Pivot) = (Vector2.One, Vector2.One, Vector2.One);
        (corner.Rect.ExtraSize, corner.Rect.AnchorOffset) = (new(50), new(-5, -5));
        int resized = 0;
        filling.Rect.Resized += () => resized++;

        Assert.Equal([new(110, 120, 0), new(110, 260, 0), new(470, 260, 0), new(470, 120, 0)], filling.Rect.Corners());
        panel.Rect!.SetSize(0, 600);
        Assert.Equal(new(560, 140), filling.Rect.Size);
        Assert.Equal(new Vector3(695, 295, 0), corner.Rect.Corners()[2]);
        Assert.Equal(new(-5, -5), corner.Rect.AnchorOffset);
        Assert.Equal(1, resized);
    }

    [Fact]
    public void A_copy_keeps_its_anchors_below_another_parent()
    {
        using var fixture = new CanvasFixture();
        Node small = CanvasFixture.Box(fixture.Root, "Small", 0, 0, 200, 100), large = CanvasFixture.Box(fixture.Root, "Large", 0, 200, 600, 300);
        var half = new Node("Half", small, rect: true);
        (half.Rect!.AnchorMin, half.Rect.AnchorMax) = (default, new(0.5f, 1));
        (half.Rect.ExtraSize, half.Rect.AnchorOffset) = (default, new(7, 0));

        var copy = EngineObject.Copy(half, large);
        Assert.Equal(new(300, 300), copy.Rect!.Size);
        Assert.Equal(new(7, 0), copy.Rect.AnchorOffset);
        half.SetParent(large, keepWorld: false);
        Assert.Equal(copy.Rect.Corners(), half.Rect.Corners());
    }

    [Theory]
    [InlineData(1024, 768, 1, 1024, 768)]
    [InlineData(1280, 720, 1, 1365.33f, 768)]
    [InlineData(1680, 720, 1, 1792, 768)]
    [InlineData(1280, 720, 0, 1024, 576)]
    public void A_canvas_keeps_its_design_size_along_one_axis(int width, int height, float fitHeight, float canvasWidth, float canvasHeight)
    {
        using var fixture = new CanvasFixture(options: it => (it.Width, it.Height) = (width, height));
        fixture.Root.Get<Canvas>()!.FitHeight = fitHeight;
        fixture.Game.Frame();
        Assert.Equal(canvasWidth, fixture.Root.Rect!.Size.X, 1);
        Assert.Equal(canvasHeight, fixture.Root.Rect.Size.Y, 1);
        Assert.Equal(width, fixture.Root.Rect.Corners()[2].X, 1);
    }

    [Fact]
    public void A_camera_canvas_fills_the_view()
    {
        using var fixture = new CanvasFixture(CanvasKind.Camera);
        var camera = new Node("Eye") { LocalPosition = new(50, 20, -200) }.Add<Camera>();
        camera.IsOrthographic = true;
        camera.Size = 384;
        fixture.Root.LocalPosition = new(0, 0, 7);
        fixture.Game.Frame();
        Assert.Equal(new Vector3(50 - 512, 20 - 384, 7), fixture.Root.Rect!.Corners()[0]);
        Assert.Equal(new Vector3(50 + 512, 20 + 384, 7), fixture.Root.Rect.Corners()[2]);
    }
}
