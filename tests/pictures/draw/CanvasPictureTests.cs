using Engine;
using Engine.Canvases;

namespace Velmora.Tests.Pictures;

public class CanvasPictureTests
{
    static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    /// One unit is one pixel, measured from the center, as in RenderFixture.Pixel.
    static Node CreateCanvas(CanvasKind kind = CanvasKind.Camera)
    {
        var node = new Node("Sheet", rect: true);
        node.Add<Canvas>().Kind = kind;
        return node;
    }

    static Image AddImage(Node parent, Color color, float x = 0, float y = 0, float width = 60, float height = 60)
    {
        var node = new Node("Picture", parent, rect: true);
        (node.Rect!.ExtraSize, node.Rect.AnchorOffset) = (new(width, height), new(x, y));
        var it = node.Add<Image>();
        it.Color = color;
        return it;
    }

    [Fact]
    public void Later_siblings_are_drawn_on_top_and_overlays_above_everything()
    {
        using var fixture = new RenderFixture();
        var canvas = CreateCanvas();
        AddImage(canvas, Red);
        var green = AddImage(canvas, Green, 20);
        var pixels = fixture.Capture();
        Assert.Equal((new Color32(255, 0, 0), new Color32(0, 255, 0)), (RenderFixture.Pixel(pixels, -20, 0), RenderFixture.Pixel(pixels, 20, 0)));
        green.Node.SiblingIndex = 0;
        Assert.Equal(new(255, 0, 0), RenderFixture.Pixel(fixture.Capture(), 20, 0));

        RenderFixture.Quad("sprite", Blue, z: -5);                  // in front of the canvas
        Assert.Equal(new(0, 0, 255), RenderFixture.Pixel(fixture.Capture(), 0, 0));
        AddImage(CreateCanvas(CanvasKind.Overlay), Green);
        Assert.Equal(new(0, 255, 0), RenderFixture.Pixel(fixture.Capture(), 0, 0));
    }

    [Fact]
    public void Groups_and_tints_fade_what_is_below()
    {
        using var fixture = new RenderFixture();
        var canvas = CreateCanvas();
        var red = AddImage(canvas, Red);
        canvas.Add<CanvasGroup>().Alpha = 0.5f;
        Assert.InRange(RenderFixture.Pixel(fixture.Capture(), 0, 0).R, 126, 129);
        red.FadeTint(new(0.5f, 1, 1), 0);
        Assert.InRange(RenderFixture.Pixel(fixture.Capture(), 0, 0).R, 62, 66);
    }

    [Theory]
    [InlineData(false, 255)]
    [InlineData(true, 0)]
    public void Only_what_lies_inside_the_clip_rect_is_drawn(bool isRounded, int corner)
    {
        using var fixture = new RenderFixture();
        var clipNode = new Node("Hole", CreateCanvas(), rect: true);
        (clipNode.Rect!.ExtraSize, clipNode.Rect.AnchorOffset) = (new(80, 80), new(10, 0));
        var clipRect = clipNode.Add<Engine.Canvases.ClipRect>();
        clipRect.IsRounded = isRounded;
        clipRect.CornerRadius = 30;
        AddImage(clipNode, Red, 0, 0, 300, 300);
        var pixels = fixture.Capture();
        Assert.Equal((255, 255, 0, 0), (RenderFixture.Pixel(pixels, 10, 38).R, RenderFixture.Pixel(pixels, 47, 0).R, RenderFixture.Pixel(pixels, 10, 42).R,
            RenderFixture.Pixel(pixels, -33, 0).R));
        Assert.Equal(corner, RenderFixture.Pixel(pixels, 47, 37).R);
        clipNode.LocalAngles = new(0, 0, 45);
        pixels = fixture.Capture();
        Assert.Equal((255, 0), (RenderFixture.Pixel(pixels, 10, 38).R, RenderFixture.Pixel(pixels, 46, 36).R));
    }

    /// Both triangles of a quad must be clipped at the same two points of their shared edge, or light shines through.
    [Fact]
    public void A_rounded_clip_rect_cuts_both_triangles_of_a_quad_alike()
    {
        using var fixture = new RenderFixture();
        var clipNode = new Node("Hole", rect: true);
        clipNode.Rect!.ExtraSize = new(172, 150);
        var clipRect = clipNode.Add<Engine.Canvases.ClipRect>();
        clipRect.IsRounded = true;
        var mesh = new Mesh { Positions = [new(-86, -75, 0), new(86, -75, 0), new(-86, 75, 0), new(86, 75, 0)], Indices = [0, 2, 3, 0, 3, 1] };
        for (int x = -250; x <= 250; x += 25)
        {
            clipNode.Position = new(x, -174, 0);
            var batch = new DynamicBatch();
            MeshClipper.Write(batch, mesh, clipNode.ToWorldMatrix, Red, clipRect.GetClipPolygon(null));
            var seam = batch.Vertices.Take(batch.VertexCount).Select(it => it.Position)
                .Where(it => MathF.Abs((it.X - x) / 86 - (it.Y + 174) / 75) < 1e-4f).Distinct();
            Assert.True(seam.Count() == 2, $"{x}: {string.Join(", ", seam)}");
        }
    }

    [Fact]
    public void A_stretched_sprite_keeps_the_size_of_its_corners()
    {
        using var fixture = new RenderFixture();
        var texture = new Texture(30, 30) { IsFiltered = false };
        for (int i = 0; i < 900; i++) texture.Pixels[i] = i % 30 is >= 10 and < 20 && i / 30 is >= 10 and < 20 ? new(0, 255, 0) : new(255, 0, 0);
        texture.MarkDirty();
        var it = AddImage(CreateCanvas(), new(1, 1, 1), 0, 0, 120, 80);
        it.Sprite = new(texture, new(0, 0, 30, 30), new(10));
        var pixels = fixture.Capture();
        Assert.Equal((255, 255, 255), (RenderFixture.Pixel(pixels, -53, 0).R, RenderFixture.Pixel(pixels, -47, 0).G, RenderFixture.Pixel(pixels, 0, 28).G));
        Assert.Equal(255, RenderFixture.Pixel(pixels, 0, 33).R);
    }

    [Fact]
    public void Text_stays_in_its_box()
    {
        using var fixture = new RenderFixture();
        var node = new Node("Words", CreateCanvas(), rect: true);
        node.Rect!.ExtraSize = new(120, 40);
        var label = node.Add<Label>();
        label.Text = "Many words that shrink";
        label.MinFontSize = 4;
        label.MaxFontSize = 60;
        label.Alignment = Alignment.Center;
        var pixels = fixture.Capture();
        int inside = 0, outside = 0;
        for (int y = -99; y < 99; y++)
            for (int x = -159; x < 159; x++)
                if (RenderFixture.Pixel(pixels, x, y).R > 60)
                    if (MathF.Abs(x) <= 61 && MathF.Abs(y) <= 21) inside++;
                    else outside++;
        Assert.InRange(inside, 300, 3000);
        Assert.Equal(0, outside);
    }
}
