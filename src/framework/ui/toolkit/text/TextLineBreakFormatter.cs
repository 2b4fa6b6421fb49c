using Engine.Canvases;

namespace Vorel.UI;

/// <summary>Keeps punctuation from starting a line, in languages written without spaces.</summary>
public static class TextLineBreakFormatter
{
    static readonly char[] s_avoidAtStartOfLine = ['，', ',', '。', '！', '？', '：', ';', '」', '』', '］', '｝', '＞', '》', '〉', '－', '⋯', '）', '（', '、'];
    static readonly List<char> s_leadingCharacters = [];
    static readonly List<int> s_leadingCharactersIndex = [];

    static bool IsAvoided(char character) => Array.IndexOf(s_avoidAtStartOfLine, character) >= 0;

    public static void FormatText(Label? text)
    {
        if (text == null)
        {
            Log.Warning("Cannot find text to reformat.");
            return;
        }
        Canvas.UpdateAll();
        // each pass moves at least one character to the next line, so the text length limits the number of passes
        for (int remainingPasses = text.Text.Length; remainingPasses > 0 && !GenerateText(text.LineStarts, text.Text, text); remainingPasses--) { }
    }

    /// <summary>Returns true if nothing had to be changed.</summary>
    public static bool GenerateText(IReadOnlyList<int> lines, string fullContent, Label text)
    {
        s_leadingCharacters.Clear();
        s_leadingCharactersIndex.Clear();
        foreach (int start in lines)
        {
            if (start >= fullContent.Length) continue;
            s_leadingCharactersIndex.Add(start);
            s_leadingCharacters.Add(fullContent[start]);
        }

        int shift = 0;
        bool isDone = true;
        string newContent = fullContent;
        for (int i = 0; i < s_leadingCharacters.Count; i++)
        {
            if (!IsAvoided(s_leadingCharacters[i])) continue;
            int searchStart = Math.Min(shift + s_leadingCharactersIndex[i] - 1, newContent.Length - 1);
            int breakIndex = FindNextMostValidIndex(searchStart, newContent);
            // at the start of a line there is no previous character to move along
            if (breakIndex <= 0 || IsAvoided(newContent[breakIndex]) || newContent[breakIndex] == '\n' || newContent[breakIndex - 1] == '\n') continue;
            newContent = newContent.Insert(breakIndex, "\n");
            shift += 1 + (searchStart - breakIndex);
            isDone = false;
        }
        text.Text = newContent;
        return isDone;
    }

    public static int FindNextMostValidIndex(int indexToSearchFrom, string fullContent)
    {
        for (int i = indexToSearchFrom; i >= 0; i--)
            if (!IsAvoided(fullContent[i])) return i;
        return indexToSearchFrom;
    }

    /// <summary>Logs the settings that a text is laid out with.</summary>
    public static void PrintTextGenerationSettings(Label settings) => Log.Info(string.Join('\n',
        "<color=yellow>===PRINTING TEXT GENERATOR SETTINGS INFO===</color>",
        $"Font: {settings.Font.Name}", $"Color: {settings.Color}", $"Font size: {settings.FontSize}",
        $"Line spacing: {settings.LineSpacing}", $"Rich text: {settings.IsRichText}", $"Font style: {(settings.IsBold ? "Bold" : "Normal")}",
        $"Text anchor: {settings.Alignment}", $"Resize for best fit: {settings.MaxFontSize > 0}",
        $"Resize min size: {settings.MinFontSize}", $"Resize max size: {settings.MaxFontSize}",
        $"Horizontal overflow: {!settings.Wraps}", $"Generation extents: {settings.Node.Rect!.Size}", $"Pivot: {settings.Node.Rect.Pivot}"));

    public static void PrintTextGenerator(Label generator) => Log.Info(string.Join('\n',
        "<color=yellow>===PRINTING TEXT GENERATOR INFO===</color>", $"Character Count: {generator.Text.Length}",
        $"Font size used for best fit: {generator.ActualFontSize}",
        $"Line count: {generator.LineStarts.Length}", $"Lines: A list with the count of {generator.LineStarts.Length}",
        $"Rect extents: {generator.Node.Rect!.LocalBounds}"));
}
