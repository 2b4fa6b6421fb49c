namespace Velmora.Tests.Engine;

public class TextTests
{
    static Font RegularFont => Resources.Load<Font>("Fonts/VelmoraRound-Regular")!;

    static WorldText CreateText(string text, bool tags = false)
    {
        var it = new Node("Words").Add<WorldText>();
        it.Text = text;
        it.IsRichText = tags;
        it.FontSize = 10;
        return it;
    }

    [Theory]
    [InlineData("one two three", 3.2f, "one |two |three")]
    [InlineData("one\ntwo", 100, "one\n|two")]
    [InlineData("aaa\u200Bbbb", 2, "aaa\u200B|bbb")]
    [InlineData("unbreakable", 1, "unbreakable")]
    [InlineData("星星星", 0.9f, "星|星|星")]
    [InlineData("ici : « a »", 1.6f, "ici : |« a »")]
    [InlineData("/home/kim/games", 3, "/home/|kim/|games")]
    [InlineData(@"C:\Users\Kim", 3, @"C:\|Users\|Kim")]
    [InlineData("", 1, "")]
    public void Lines_break_where_they_may(string text, float width, string expected)
    {
        using var game = Headless.Start();
        var layout = new TextLayout();
        layout.Update(text, RegularFont, 1, width, 1, tags: false);
        int[] starts = [.. layout.Lines.Select(line => line.start)];
        Assert.Equal(expected, string.Join("|", starts.Select((start, i) => text[start..(i + 1 < starts.Length ? starts[i + 1] : text.Length)])));
    }

    [Fact]
    public void A_line_is_as_high_as_its_size_says_and_lies_where_it_is_anchored()
    {
        using var game = Headless.Start();
        var label = CreateText("Home\nagain");
        Assert.Equal(2, label.Bounds.Size.Y, 4);
        Assert.Equal(0, label.Bounds.Max.Y, 4);
        Assert.Equal(0, label.Bounds.Min.X, 4);
        label.Alignment = Alignment.Bottom;
        Assert.Equal(0, label.Bounds.Min.Y, 4);
        Assert.Equal(0, label.Bounds.Center.X, 4);
    }

    [Fact]
    public void Tags_have_no_width_and_unknown_ones_are_shown_as_text()
    {
        using var game = Headless.Start();
        float plain = CreateText("red rose").Bounds.Size.X;
        Assert.Equal(plain, CreateText("<color=#FF0000>red</color> rose", tags: true).Bounds.Size.X, 4);
        Assert.True(CreateText("<b>red</b> rose", tags: true).Bounds.Size.X > plain);
        Assert.True(CreateText("<red> rose", tags: true).Bounds.Size.X > plain);
    }

    [Fact]
    public void Refitting_a_text_allocates_next_to_nothing()
    {
        using var game = Headless.Start();
        var label = CreateText("A long name for a small button");
        _ = label.Bounds;
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 500; i++)
        {
            label.Scale = 1 - i * 0.001f;
            Assert.True(label.Bounds.Size.X > 0);
        }
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 500 * 20);        // less than one object each
    }

    /// Each screen releases its fonts. Their native memory would leak otherwise, and so would their cached glyphs.
    [Fact]
    public void A_reloaded_font_reuses_its_typeface()
    {
        using var game = Headless.Start();
        string file = Path.Combine(Host.ContentFolder, "Fonts", "VelmoraRound-Regular.ttf");
        Assert.Same(new Font(file).FaceFor('a'), new Font(file).FaceFor('a'));
    }
}
