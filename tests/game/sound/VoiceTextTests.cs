using System.Reflection;
using System.Text.RegularExpressions;
using System.Xml.Linq;
using Engine;

namespace Velmora.Tests.Game;

/// The text on a page is what the voice says there.
public partial class VoiceTextTests
{
    [GeneratedRegex(@"[^\p{L}]")]
    private static partial Regex NonLetters { get; }

    static readonly string[] horses = ["LILY", "CRIMSON", "MAPLE", "OAKHEART", "ROSE", "STAR_FLOWER", "THORN", "VIOLET", "MINT", "ORCHID"];

    [Theory]
    [InlineData("EN", "voices.tsv", 3)]
    [InlineData("DE", "voices-de.tsv", 1)]
    [InlineData("ES", "voices-es.tsv", 1)]
    [InlineData("FR", "voices-fr.tsv", 1)]
    public void Page_texts_match_the_recorded_lines(string language, string table, int column)
    {
        using var game = Headless.Start();
        var written = XDocument.Load(Path.Combine(Host.ContentFolder, "XML/LocalizedStrings", language, "strings.xml"))
            .Descendants("LocalizedString").ToDictionary(it => it.Element("Key")!.Value, it => it.Element("Value")!.Value);
        using var reader = new StreamReader(Assembly.Load("Velmora.Stage").GetManifestResourceStream(table)!);
        var said = reader.ReadToEnd().Split('\n', StringSplitOptions.RemoveEmptyEntries).Select(row => row.Split('\t')).ToDictionary(row => row[0], row => row[column]);

        string[] decorKeys = [.. written.Keys.Where(key => key.StartsWith("DECOR_", StringComparison.Ordinal) && key.EndsWith("_DESC", StringComparison.Ordinal))];
        Assert.Equal(80, decorKeys.Length);
        foreach (string key in decorKeys) Assert.Equal(Normalize(written[key]), Normalize(said[key]));
        foreach (string kind in (string[])["PETAL", "POWERUP", "HEART", "EMBER"])
            Assert.EndsWith(Normalize(written[$"ARMOR_{kind}_DESC"]), Normalize(said[$"ARMOR_{kind}"]));

        // Undoes special spellings that make the voice read a word correctly: the names, and the French "plus" that means "more".
        string Normalize(string text)
        {
            foreach (string horse in horses) text = text.Replace(said["CHARACTER_NAME_" + horse.Replace("_", "")].TrimEnd('.'), written[horse + "_NAME"]);
            return NonLetters.Replace(text.ToLowerInvariant().Replace("plusse", "plus"), "");
        }
    }
}
