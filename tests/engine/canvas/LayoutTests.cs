using Engine.Canvases;

namespace Velmora.Tests.Engine;

public class LayoutTests
{
    static Node Item(Node parent, float width, float height)
    {
        var node = new Node("Item", parent, rect: true);
        node.Rect!.ExtraSize = new(width, height);
        return node;
    }

    static Vector2 TopLeft(Node it) => new(it.Rect!.Corners()[1].X, it.Rect.Corners()[1].Y);

    [Fact]
    public void A_stack_arranges_active_children_and_grows_with_them()
    {
        using var fixture = new CanvasFixture();
        var list = CanvasFixture.Box(fixture.Root, "List", 100, 100, 300, 0);
        var stack = list.Add<StackLayout>();
        stack.IsVertical = true;
        stack.Spacing = 10;
        stack.Padding = new(5, 6, 7, 8);
        stack.Stretches = true;
        list.Add<AutoSize>().FitsHeight = true;
        Node first = Item(list, 50, 40), second = Item(list, 50, 20), third = Item(list, 50, 30);
        third.Add<PreferredSize>().Height = 60;
        second.Active = false;

        fixture.Game.Frame();
        Assert.Equal(8 + 40 + 10 + 60 + 6, list.Rect!.Size.Y, 3);
        Assert.Equal(new(105, 100 + 124 - 8), TopLeft(first));
        Assert.Equal(new(105, 100 + 124 - 58), TopLeft(third));
        Assert.Equal(new(288, 60), third.Rect!.Size);

        second.Active = true;
        fixture.Game.Frame();
        Assert.Equal(154, list.Rect.Size.Y, 3);
    }

    [Theory]
    [InlineData(Alignment.TopLeft, 100, 200)]
    [InlineData(Alignment.Center, 195, 170)]
    [InlineData(Alignment.BottomRight, 290, 140)]
    public void A_row_is_aligned_as_a_whole(Alignment align, float x, float y)
    {
        using var fixture = new CanvasFixture();
        var line = CanvasFixture.Box(fixture.Root, "Line", 100, 100, 300, 100);
        var row = line.Add<StackLayout>();
        (row.Alignment, row.Spacing) = (align, 10);
        var first = Item(line, 50, 40);
        Item(line, 50, 40);
        fixture.Game.Frame();
        Assert.Equal(new(x, y), TopLeft(first));
    }

    [Fact]
    public void A_grid_wraps_after_its_last_column()
    {
        using var fixture = new CanvasFixture();
        var node = CanvasFixture.Box(fixture.Root, "Grid", 0, 0, 320, 200);
        var grid = node.Add<Grid>();
        (grid.CellSize, grid.Spacing) = (new(100, 50), new(10, 5));
        Node[] items = [.. Enumerable.Range(0, 4).Select(_ => Item(node, 1, 1))];
        fixture.Game.Frame();
        Assert.Equal(new(0, 145), TopLeft(items[3]));
        grid.Columns = 2;
        fixture.Game.Frame();
        Assert.Equal(new(110, 145), TopLeft(items[3]));
    }

    [Fact]
    public void A_fixed_aspect_ratio_fits_inside_the_parent()
    {
        using var fixture = new CanvasFixture();
        var frame = CanvasFixture.Box(fixture.Root, "Frame", 0, 0, 300, 100);
        var film = Item(frame, 1, 1);
        film.Add<AutoSize>().AspectRatio = 2;
        fixture.Game.Frame();
        Assert.Equal(new(200, 100), film.Rect!.Size);
    }

    [Fact]
    public void Text_shrinks_to_fit_its_box_and_an_auto_sized_box_grows_with_its_text()
    {
        using var fixture = new CanvasFixture();
        var tight = CanvasFixture.Box(fixture.Root, "Tight", 0, 0, 120, 40).Add<Label>();
        tight.Text = "Good morning";
        tight.MinFontSize = 8;
        tight.MaxFontSize = 60;
        float small = tight.ActualFontSize;
        tight.Node.Rect!.SetSize(0, 400);
        Assert.InRange(small, 8, 25);
        Assert.True(tight.ActualFontSize > small);
        tight.Text = string.Join(" ", Enumerable.Repeat("Good morning", 50));
        Assert.Equal(8, tight.ActualFontSize);

        var paragraph = CanvasFixture.Box(fixture.Root, "Paragraph", 0, 0, 200, 0).Add<Label>();
        paragraph.Text = "one";
        paragraph.FontSize = 20;
        paragraph.Node.Add<AutoSize>().FitsHeight = true;
        fixture.Game.Frame();
        float line = paragraph.Node.Rect!.Size.Y;
        paragraph.Text = "many words that need more room than one line of this box has";
        fixture.Game.Frame();
        Assert.InRange(line, 18, 32);
        Assert.InRange(paragraph.Node.Rect.Size.Y, line * 2, line * 6);
    }

    sealed class LayoutLog : ILayoutListener
    {
        public readonly List<string> Lines = [];
        public void OnRebuild() => Lines.Add("rebuild");
        public void OnLayoutComplete() => Lines.Add("laid out");
        public void OnGraphicsComplete() => Lines.Add("drawn");
    }

    [Fact]
    public void A_listener_is_notified_of_one_layout_only()
    {
        using var fixture = new CanvasFixture();
        var log = new LayoutLog();
        Layout.Register(log);
        fixture.Game.Frame(3);
        Assert.Equal(["rebuild", "rebuild", "rebuild", "laid out", "drawn"], log.Lines);
    }

    [Fact]
    public void A_canvas_at_rest_allocates_nothing()
    {
        using var fixture = new CanvasFixture();
        var list = CanvasFixture.Box(fixture.Root, "List", 0, 0, 300, 300);
        list.Add<StackLayout>().IsVertical = true;
        list.Add<global::Engine.Canvases.ClipRect>().IsRounded = true;
        for (int i = 0; i < 20; i++) Item(list, 100, 20).Add<Label>().Text = "Words";
        fixture.Game.Frame(5);
        long before = GC.GetAllocatedBytesForCurrentThread();
        fixture.Game.Frame(100);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2000);
    }
}
