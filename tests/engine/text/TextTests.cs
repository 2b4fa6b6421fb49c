namespace Velmora.Tests.Engine;

public class TextTests
{
    static Font Plain => Resources.Load<Font>("Fonts/VelmoraRound-Regular")!;

    static WorldText Words(string text, float wrap = 0, bool tags = false)
    {
        var it = new Node("Words").Add<WorldText>();
        it.Text = text;
        it.WrapWidth = wrap;
        it.HasTags = tags;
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
        var setting = new Setting();
        setting.Set(text, Plain, 1, width, 1, tags: false);
        int[] starts = [.. setting.Lines.Select(line => line.start)];
        Assert.Equal(expected, string.Join("|", starts.Select((start, i) => text[start..(i + 1 < starts.Length ? starts[i + 1] : text.Length)])));
    }

    [Fact]
    public void A_line_is_as_high_as_its_size_says_and_lies_where_it_is_anchored()
    {
        using var game = Headless.Start();
        var words = Words("Home\nagain");
        Assert.Equal(2, words.Bounds.Size.Y, 4);
        Assert.Equal(0, words.Bounds.Max.Y, 4);
        Assert.Equal(0, words.Bounds.Min.X, 4);
        words.Anchor = Anchor.Bottom;
        Assert.Equal(0, words.Bounds.Min.Y, 4);
        Assert.Equal(0, words.Bounds.Center.X, 4);
    }

    [Fact]
    public void Tags_have_no_width_and_unknown_ones_are_words()
    {
        using var game = Headless.Start();
        float plain = Words("red rose").Bounds.Size.X;
        Assert.Equal(plain, Words("<color=#FF0000>red</color> rose", tags: true).Bounds.Size.X, 4);
        Assert.True(Words("<b>red</b> rose", tags: true).Bounds.Size.X > plain);
        Assert.True(Words("<red> rose", tags: true).Bounds.Size.X > plain);
    }

    [Fact]
    public void Fitting_a_text_hundreds_of_times_makes_nothing_new()
    {
        using var game = Headless.Start();
        var words = Words("A long name for a small button");
        _ = words.Bounds;
        long before = GC.GetAllocatedBytesForCurrentThread();
        for (int i = 0; i < 500; i++)
        {
            words.Size = 1 - i * 0.001f;
            Assert.True(words.Bounds.Size.X > 0);
        }
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - before, 0, 500 * 20);        // less than one object each
    }

    /// Each screen lets go of its fonts: what they hold outside the managed memory would stay behind, and so would their drawn letters.
    [Fact]
    public void A_font_that_is_loaded_again_has_the_same_face()
    {
        using var game = Headless.Start();
        string file = Path.Combine(Host.ContentFolder, "Fonts", "VelmoraRound-Regular.ttf");
        Assert.Same(new Font(file).FaceFor('a'), new Font(file).FaceFor('a'));
    }
}
