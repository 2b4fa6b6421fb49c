using System.Xml.Linq;
using Engine;
using Vorel.UI.Components.Text;

namespace Velmora.Tests.Framework.Ui;

public class LineBreakTests
{
    static string BreakLines(string text, int width) => string.Join("|", LocalizedTextUtility.SplitLines(text, width, line => line.Length));

    [Theory]
    [InlineData("Oye, ¿me ves ya?", 9, "Oye,|¿me ves|ya?")]
    [InlineData("aaa (bb cc", 8, "aaa|(bb cc")]
    [InlineData("¡Genial!", 5, "¡Genial!")]
    [InlineData("Komm „her“ jetzt", 7, "Komm|„her“|jetzt")]
    [InlineData("Allez !", 7, "Allez !")]
    [InlineData("one two , three", 9, "one two ,|three")]
    public void Punctuation_stays_with_its_word(string text, int width, string lines) => Assert.Equal(lines, BreakLines(text, width));

    /// French punctuation is preceded by a narrow no-break space (U+202F), which also separates the groups of large numbers.
    [Theory]
    [InlineData("XML/LocalizedStrings/ES/strings.xml")]
    [InlineData("XML/LocalizedStrings/FR/strings.xml")]
    [InlineData("Configs/PrivacyPolicy.json")]
    [InlineData("Configs/UserAgreement.json")]
    [InlineData("Configs/HelpAndFaq.json")]
    public void Punctuation_and_numbers_use_narrow_no_break_spaces(string file)
    {
        using var game = Headless.Start();
        Assert.DoesNotMatch("[ \u00A0][!?:;»]|«[ \u00A0]|[0-9][ \u00A0][0-9]{3}", File.ReadAllText(Path.Combine(Host.ContentFolder, file)));
    }

    /// A text reads the same at any width: no words are joined, and no line-break marks remain.
    [Theory]
    [InlineData("EN")]
    [InlineData("DE")]
    [InlineData("ES")]
    [InlineData("FR")]
    public void Every_text_of_the_game_survives_line_breaking(string language)
    {
        using var game = Headless.Start();
        string[] texts = [.. XDocument.Load(Path.Combine(Host.ContentFolder, "XML/LocalizedStrings", language, "strings.xml"))
            .Descendants("Value").Select(it => it.Value)];
        Assert.NotEmpty(texts);
        foreach (string text in texts)
            for (int width = 1; width < 40; width += 3)
                foreach (string paragraph in text.Split('\n'))
                {
                    var lines = LocalizedTextUtility.SplitLines(paragraph, width, line => line.Length);
                    Assert.Equal(string.Join(' ', paragraph.Split(' ', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries)),
                        string.Join(' ', lines));
                    Assert.DoesNotContain(lines, line => line[0] is ',' or '.' or '!' or '?' or ')' or ':' or ';' || line[^1] is '¡' or '¿' or '(');
                }
    }
}
