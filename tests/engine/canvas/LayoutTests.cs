using Engine.Canvases;

namespace Velmora.Tests.Engine;

public class LayoutTests
{
    static Node Item(Node parent, float width, float height)
    {
        var node = new Node("Item", parent, rect: true);
        node.Rect!.SizeDelta = new(width, height);
        return node;
    }

    static Vector2 TopLeft(Node it) => new(it.Rect!.Corners()[1].X, it.Rect.Corners()[1].Y);

    [Fact]
    public void A_row_places_what_is_active_and_grows_with_its_contents()
    {
        using var board = new Board();
        var list = Board.Box(board.Root, "List", 100, 100, 300, 0);
        var row = list.Add<Row>();
        row.IsVertical = true;
        row.Spacing = 10;
        row.Padding = new(5, 6, 7, 8);
        row.Fills = true;
        list.Add<Fit>().Height = true;
        Node first = Item(list, 50, 40), second = Item(list, 50, 20), third = Item(list, 50, 30);
        third.Add<Wish>().Height = 60;
        second.Active = false;

        board.Game.Frame();
        Assert.Equal(8 + 40 + 10 + 60 + 6, list.Rect!.Size.Y, 3);
        Assert.Equal(new(105, 100 + 124 - 8), TopLeft(first));
        Assert.Equal(new(105, 100 + 124 - 58), TopLeft(third));
        Assert.Equal(new(288, 60), third.Rect!.Size);

        second.Active = true;
        board.Game.Frame();
        Assert.Equal(154, list.Rect.Size.Y, 3);
    }

    [Theory]
    [InlineData(Anchor.TopLeft, 100, 200)]
    [InlineData(Anchor.Middle, 195, 170)]
    [InlineData(Anchor.BottomRight, 290, 140)]
    public void A_row_is_aligned_as_a_whole(Anchor align, float x, float y)
    {
        using var board = new Board();
        var line = Board.Box(board.Root, "Line", 100, 100, 300, 100);
        var row = line.Add<Row>();
        (row.Align, row.Spacing) = (align, 10);
        var first = Item(line, 50, 40);
        Item(line, 50, 40);
        board.Game.Frame();
        Assert.Equal(new(x, y), TopLeft(first));
    }

    [Fact]
    public void A_grid_breaks_after_its_columns()
    {
        using var board = new Board();
        var node = Board.Box(board.Root, "Grid", 0, 0, 320, 200);
        var grid = node.Add<Grid>();
        (grid.Cell, grid.Spacing) = (new(100, 50), new(10, 5));
        Node[] items = [.. Enumerable.Range(0, 4).Select(_ => Item(node, 1, 1))];
        board.Game.Frame();
        Assert.Equal(new(0, 145), TopLeft(items[3]));
        grid.Columns = 2;
        board.Game.Frame();
        Assert.Equal(new(110, 145), TopLeft(items[3]));
    }

    [Fact]
    public void A_shape_is_kept_inside_the_parent()
    {
        using var board = new Board();
        var frame = Board.Box(board.Root, "Frame", 0, 0, 300, 100);
        var film = Item(frame, 1, 1);
        film.Add<Fit>().Shape = 2;
        board.Game.Frame();
        Assert.Equal(new(200, 100), film.Rect!.Size);
    }

    [Fact]
    public void Words_shrink_to_their_box_and_a_fitted_box_grows_with_its_words()
    {
        using var board = new Board();
        var tight = Board.Box(board.Root, "Tight", 0, 0, 120, 40).Add<Words>();
        tight.Text = "Good morning";
        tight.BestMin = 8;
        tight.BestMax = 60;
        float small = tight.ShownSize;
        tight.Node.Rect!.SetSize(0, 400);
        Assert.InRange(small, 8, 25);
        Assert.True(tight.ShownSize > small);
        tight.Text = string.Join(" ", Enumerable.Repeat("Good morning", 50));
        Assert.Equal(8, tight.ShownSize);

        var paragraph = Board.Box(board.Root, "Paragraph", 0, 0, 200, 0).Add<Words>();
        paragraph.Text = "one";
        paragraph.Size = 20;
        paragraph.Node.Add<Fit>().Height = true;
        board.Game.Frame();
        float line = paragraph.Node.Rect!.Size.Y;
        paragraph.Text = "many words that need more room than one line of this box has";
        board.Game.Frame();
        Assert.InRange(line, 18, 32);
        Assert.InRange(paragraph.Node.Rect.Size.Y, line * 2, line * 6);
    }

    sealed class Diary : ILaidOut
    {
        public readonly List<string> Lines = [];
        public void OnRebuild() => Lines.Add("rebuild");
        public void OnLayoutComplete() => Lines.Add("laid out");
        public void OnGraphicsComplete() => Lines.Add("drawn");
    }

    [Fact]
    public void Who_registers_hears_of_one_layout()
    {
        using var board = new Board();
        var diary = new Diary();
        Layout.Register(diary);
        board.Game.Frame(3);
        Assert.Equal(["rebuild", "rebuild", "rebuild", "laid out", "drawn"], diary.Lines);
    }

    [Fact]
    public void A_canvas_at_rest_allocates_nothing()
    {
        using var board = new Board();
        var list = Board.Box(board.Root, "List", 0, 0, 300, 300);
        list.Add<Row>().IsVertical = true;
        list.Add<global::Engine.Canvases.Window>().IsRounded = true;
        for (int i = 0; i < 20; i++) Item(list, 100, 20).Add<Words>().Text = "Words";
        board.Game.Frame(5);
        long before = GC.GetAllocatedBytesForCurrentThread();
        board.Game.Frame(100);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 2000);
    }
}
