using Engine;
using Engine.Canvases;

namespace Velmora.Tests.Pictures;

public class CanvasPictureTests
{
    static readonly Color Red = new(1, 0, 0), Green = new(0, 1, 0), Blue = new(0, 0, 1);

    /// One unit is one pixel, from the middle, as in Photo.At.
    static Node Sheet(CanvasKind kind = CanvasKind.Camera)
    {
        var node = new Node("Sheet", rect: true);
        node.Add<Canvas>().Kind = kind;
        return node;
    }

    static Picture Plain(Node parent, Color color, float x = 0, float y = 0, float width = 60, float height = 60)
    {
        var node = new Node("Picture", parent, rect: true);
        (node.Rect!.SizeDelta, node.Rect.AnchoredPosition) = (new(width, height), new(x, y));
        var it = node.Add<Picture>();
        it.Color = color;
        return it;
    }

    [Fact]
    public void What_comes_later_lies_on_top_and_overlays_lie_above_all()
    {
        using var photo = new Photo();
        var sheet = Sheet();
        Plain(sheet, Red);
        var green = Plain(sheet, Green, 20);
        var picture = photo.Take();
        Assert.Equal((new Color32(255, 0, 0), new Color32(0, 255, 0)), (Photo.At(picture, -20, 0), Photo.At(picture, 20, 0)));
        green.Node.SiblingIndex = 0;
        Assert.Equal(new(255, 0, 0), Photo.At(photo.Take(), 20, 0));

        Photo.Quad("sprite", Blue, z: -5);                          // nearer than the sheet
        Assert.Equal(new(0, 0, 255), Photo.At(photo.Take(), 0, 0));
        Plain(Sheet(CanvasKind.Overlay), Green);
        Assert.Equal(new(0, 255, 0), Photo.At(photo.Take(), 0, 0));
    }

    [Fact]
    public void Groups_and_tints_fade_what_is_below()
    {
        using var photo = new Photo();
        var sheet = Sheet();
        var red = Plain(sheet, Red);
        sheet.Add<Group>().Alpha = 0.5f;
        Assert.InRange(Photo.At(photo.Take(), 0, 0).R, 126, 129);
        red.FadeTint(new(0.5f, 1, 1), 0);
        Assert.InRange(Photo.At(photo.Take(), 0, 0).R, 62, 66);
    }

    [Theory]
    [InlineData(false, 255)]
    [InlineData(true, 0)]
    public void Only_what_is_behind_the_window_is_seen(bool isRounded, int corner)
    {
        using var photo = new Photo();
        var hole = new Node("Hole", Sheet(), rect: true);
        (hole.Rect!.SizeDelta, hole.Rect.AnchoredPosition) = (new(80, 80), new(10, 0));
        var window = hole.Add<Engine.Canvases.Window>();
        window.IsRounded = isRounded;
        window.Radius = 30;
        Plain(hole, Red, 0, 0, 300, 300);
        var picture = photo.Take();
        Assert.Equal((255, 255, 0, 0), (Photo.At(picture, 10, 38).R, Photo.At(picture, 47, 0).R, Photo.At(picture, 10, 42).R, Photo.At(picture, -33, 0).R));
        Assert.Equal(corner, Photo.At(picture, 47, 37).R);
        hole.LocalAngles = new(0, 0, 45);
        picture = photo.Take();
        Assert.Equal((255, 0), (Photo.At(picture, 10, 38).R, Photo.At(picture, 46, 36).R));
    }

    /// Both triangles of a picture end at the same two points of their seam, or light shines through.
    [Fact]
    public void A_round_window_cuts_both_halves_of_a_picture_alike()
    {
        using var photo = new Photo();
        var hole = new Node("Hole", rect: true);
        hole.Rect!.SizeDelta = new(172, 150);
        var window = hole.Add<Engine.Canvases.Window>();
        window.IsRounded = true;
        var whole = new Mesh { Points = [new(-86, -75, 0), new(86, -75, 0), new(-86, 75, 0), new(86, 75, 0)], Triangles = [0, 2, 3, 0, 3, 1] };
        for (int x = -250; x <= 250; x += 25)
        {
            hole.Position = new(x, -174, 0);
            var soup = new Soup();
            Sheets.Write(soup, whole, hole.ToWorldMatrix, Red, window.Outline(null));
            var seam = soup.Corners.Take(soup.CornerCount).Select(it => it.Point)
                .Where(it => MathF.Abs((it.X - x) / 86 - (it.Y + 174) / 75) < 1e-4f).Distinct();
            Assert.True(seam.Count() == 2, $"{x}: {string.Join(", ", seam)}");
        }
    }

    [Fact]
    public void Corners_keep_their_size_when_a_picture_is_stretched()
    {
        using var photo = new Photo();
        var texture = new Texture(30, 30) { IsSmooth = false };
        for (int i = 0; i < 900; i++) texture.Pixels[i] = i % 30 is >= 10 and < 20 && i / 30 is >= 10 and < 20 ? new(0, 255, 0) : new(255, 0, 0);
        texture.Changed();
        var it = Plain(Sheet(), new(1, 1, 1), 0, 0, 120, 80);
        it.Sprite = new(texture, new(0, 0, 30, 30), new(10));
        var picture = photo.Take();
        Assert.Equal((255, 255, 255), (Photo.At(picture, -53, 0).R, Photo.At(picture, -47, 0).G, Photo.At(picture, 0, 28).G));
        Assert.Equal(255, Photo.At(picture, 0, 33).R);
        it.Filled = 0.5f;
        picture = photo.Take();
        Assert.Equal((255, 0), (Photo.At(picture, -5, 0).G, Photo.At(picture, 5, 0).G));
    }

    [Fact]
    public void Words_stay_in_their_box()
    {
        using var photo = new Photo();
        var node = new Node("Words", Sheet(), rect: true);
        node.Rect!.SizeDelta = new(120, 40);
        var words = node.Add<Words>();
        words.Text = "Many words that shrink";
        words.BestMin = 4;
        words.BestMax = 60;
        words.Anchor = Anchor.Middle;
        var picture = photo.Take();
        int inside = 0, outside = 0;
        for (int y = -99; y < 99; y++)
            for (int x = -159; x < 159; x++)
                if (Photo.At(picture, x, y).R > 60)
                    if (MathF.Abs(x) <= 61 && MathF.Abs(y) <= 21) inside++;
                    else outside++;
        Assert.InRange(inside, 300, 3000);
        Assert.Equal(0, outside);
    }
}
