using System.Buffers;
using System.Text;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.UI.Components.Text;

/// <summary>Looks up localized texts and wraps texts to a given width.</summary>
public static class LocalizedTextUtility
{
    public const string Space = " ", ZeroWidthSpace = "\u200B";
    public static readonly string[] LanguagesThatDontUseSpaces = ["zh", "zh-Hant"];

    public static string GetLocalizedText(string key, string defaultValue) =>
        CoreServices.Get<ILocalizationService>()?.GetText(key, defaultValue) ?? defaultValue;

    static readonly SearchValues<char> WordSeparators = SearchValues.Create(" \t\r\n\u200B\u00A0\u3000");

    public static string FormatMultiline(string text, float lineWidth, Func<string, float> widthCalculator)
    {
        ArgumentNullException.ThrowIfNull(text);
        // keep a single word whole, such as a counter's number
        if (text.Length > 0 && !char.IsPunctuation(text[0]) && text.AsSpan().IndexOfAny(WordSeparators) < 0) return text;
        return WrapLines(text, lineWidth, widthCalculator);
    }

    static string WrapLines(string text, float lineWidth, Func<string, float> widthCalculator) =>
        string.Join('\n', text.Split('\n').Select(part => JoinLines(SplitLines(part, lineWidth, widthCalculator))));

    public static List<string> SplitLines(string text, float lineWidth, Func<string, float> widthCalculator)
    {
        ArgumentNullException.ThrowIfNull(text);
        ArgumentNullException.ThrowIfNull(widthCalculator);
        ArgumentOutOfRangeException.ThrowIfNegative(lineWidth);

        string afterWord = LanguagesThatDontUseSpaces.Contains(CoreServices.Get<ILocalizationService>()?.Locale?.ID) ? "" : Space, separator = Space;
        if (text.Contains(ZeroWidthSpace))
        {
            text = text.Replace(Space, ZeroWidthSpace);
            separator = ZeroWidthSpace;
        }

        List<string> lines = [];
        StringBuilder line = new();
        float width = 0;
        foreach (string piece in text.Split(separator, StringSplitOptions.TrimEntries | StringSplitOptions.RemoveEmptyEntries))
        {
            string word = piece + afterWord;
            float wordWidth = widthCalculator(word);
            width += wordWidth;
            if (width >= lineWidth)
            {
                // a line never starts with closing punctuation such as a full stop or comma
                int closingCount = line.Length == 0 ? 0 : piece.TakeWhile(IsClosing).Count();
                if (closingCount > 0)
                {
                    line.Append(piece, 0, closingCount);
                    word = closingCount < piece.Length ? piece[closingCount..] + afterWord : "";
                    wordWidth = word == "" ? 0 : widthCalculator(word);
                }
                FinishLine();
                width = wordWidth;
            }
            line.Append(word);
        }
        FinishLine();
        return lines;

        void FinishLine()
        {
            string finishedLine = line.ToString().Trim();
            if (finishedLine != "") lines.Add(finishedLine);
            line.Clear();
        }
    }

    // Opening marks and quotes stay with their word.
    static bool IsClosing(char character) => char.GetUnicodeCategory(character) switch
    {
        UnicodeCategory.ClosePunctuation or UnicodeCategory.FinalQuotePunctuation => true,
        UnicodeCategory.OtherPunctuation => character is not ('¡' or '¿' or '"' or '\'' or '#' or '@' or '&' or '*' or '/' or '\\'),
        _ => false,
    };

    public static string JoinLines(IEnumerable<string> lines)
    {
        ArgumentNullException.ThrowIfNull(lines);
        return string.Join('\n', lines).Trim();
    }
}
