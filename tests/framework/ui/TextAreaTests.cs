using Engine;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Framework.Ui;

public class TextAreaTests
{
    sealed class TextAreaFixture : WidgetFixture
    {
        public override void Register(AssetRegistry registry)
        {
            base.Register(registry);
            registry.AddTemplate("Word", () =>
            {
                var label = new Node("Word").Add<WorldText>();
                label.Alignment = Alignment.TopLeft;
                label.FontSize = 10;
                label.Scale = 20;
                return label.Node;
            });
            registry.AddAsset("XML/Credits/EN/Some", () => new TextAsset("""
                <credits><text>unseen</text><section><text type="heading">Horses</text><text>Lily</text><other/></section>
                <section><text type="image">7</text><text type="image">x</text><text type="copyright">Us</text></section></credits>
                """));
        }

        public static Node WordTemplate => Resources.Load<Node>("Word")!;
    }

    static TextArea CreateTextArea(string text) => WidgetFixture.Create<TextArea>(width: 500, configure: it =>
    {
        it.DefaultText = text;
        it.NormalTextPrefab = TextAreaFixture.WordTemplate;
        it.BoldTextPrefab = TextAreaFixture.WordTemplate;
        it.BoldTextOffset = new(0, 3, 0);
        it.TextBounds = it.Node.Get<BoxCollider>()!;
        it.TextObjects = [new Node("Picture", it.Node)];
    });

    [Theory]
    [InlineData("one two /x three", "one two three", 2)]
    [InlineData("one @two #0 ^three", "one two three", 1)]
    [InlineData("a paragraph that is much too long for one single line of this width, so it must go on below",
        "a paragraph that is much too long for one single line of this width, so it must go on below", 2)]
    public void A_paragraph_is_laid_out_word_by_word(string text, string expected, int lines)
    {
        using var fixture = new TextAreaFixture();
        var area = CreateTextArea(text);
        for (int pass = 0; pass < 2; pass++)
        {
            Assert.Equal(expected, string.Join(" ", area.TextMeshes.Select(word => word.Get<WorldText>()!.Text)));
            Assert.Equal((lines, 50f * (lines + 1)), (area.LineCount, area.GetFlowTextHeight()));
            Assert.Equal(lines, area.TextMeshes.Select(word => MathF.Round(word.Position.Y / 50)).Distinct().Count());
            Assert.All(area.TextMeshes, word => Assert.InRange(word.Get<WorldText>()!.Bounds.Max.X, -250, 250.1f));
            area.SetText(text);                                     // setting it again must not make it longer
        }
    }

    [Fact]
    public void Credits_scroll_and_report_their_end()
    {
        using var fixture = new TextAreaFixture();
        var credits = WidgetFixture.Create<Credits>(configure: it =>
        {
            it.FileName = "Some";
            it.CreditsTextLineObj = TextAreaFixture.WordTemplate;
            it.IsAutoScroll = true;
            it.ScrollSpeed = 200;
            it.TopLimitTransform = new Node("Top") { LocalPosition = new(0, 100, 0) };
            it.BottomLimitTransform = new Node("Bottom") { LocalPosition = new(0, -100, 0) };
        });
        int endCount = 0;
        credits.StartCredits(() => endCount++);
        Assert.Equal("Horses Lily Us", string.Join(" ", credits.Node.FindAll<WorldText>().Select(line => line.Text)));
        fixture.Game.Seconds(0.5f);
        Assert.Equal(0, endCount);
        fixture.Game.Seconds(3);
        Assert.Equal(1, endCount);
        Assert.Empty(credits.Node.FindAll<WorldText>());

        credits.FileName = "None";
        credits.StartCredits(() => endCount++);
        fixture.Game.Frame(100);
        Assert.True(endCount >= 2);
    }
}
