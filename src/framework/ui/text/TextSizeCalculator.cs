using System.Text;

namespace Vorel.UI.Components.Text;

/// <summary>Measures texts as a label would draw them, in world units.</summary>
public sealed class TextSizeCalculator
{
    readonly WorldText worldText;
    internal readonly Func<string, float> WidthCalculator;
    float spaceWidth;

    public TextSizeCalculator(WorldText label)
    {
        worldText = label;
        WidthCalculator = GetTextWidth;
        Reset();
    }

    public float Width => GetTextWidth(worldText.Text);
    public float Height => worldText.Bounds.Size.Y;

    /// <summary>Call this after a change of the character size.</summary>
    public void Reset() => spaceWidth = Measure("a a") - 2 * Measure("a");

    /// <summary>Width of the longest line. Tags are ignored.</summary>
    public float GetTextWidth(string text)
    {
        if (!worldText.IsRichText && text.AsSpan().IndexOfAny(' ', '\n') < 0) return text == "" ? 0 : Measure(text);
        float widest = 0;
        foreach (string line in (worldText.IsRichText ? WithoutTags(text) : text).Split('\n'))
        {
            // the mesh ends at its last glyph, so spaces around the text are added separately
            string words = line.Trim(' ');
            widest = Math.Max(widest, (line.Length - words.Length) * spaceWidth + (words == "" ? 0 : Measure(words)));
        }
        return widest;
    }

    float Measure(string text)
    {
        string previousText = worldText.Text;
        worldText.Text = text;
        float width = worldText.Bounds.Size.X;
        worldText.Text = previousText;
        return width;
    }

    // An unclosed "<" is an ordinary character.
    static string WithoutTags(string text)
    {
        if (!text.Contains('<')) return text;
        StringBuilder plain = new();
        for (int i = 0; i < text.Length; i++)
        {
            int end = text[i] == '<' ? text.IndexOf('>', i) : -1;
            if (end > 0) i = end;
            else plain.Append(text[i]);
        }
        return plain.ToString();
    }
}
