using System.Text;

namespace Vorel.UI.Components.Text;

/// <summary>Measures texts as a label would draw them, in world units.</summary>
public sealed class TextSizeCalculator
{
    readonly WorldText mesh;
    internal readonly Func<string, float> Measurer;
    float space;

    public TextSizeCalculator(WorldText textMesh)
    {
        mesh = textMesh;
        Measurer = GetTextWidth;
        Reset();
    }

    public float Width => GetTextWidth(mesh.Text);
    public float Height => mesh.Bounds.Size.Y;

    /// <summary>Call this after a change of the character size.</summary>
    public void Reset() => space = Measure("a a") - 2 * Measure("a");

    /// <summary>Width of the longest line. Tags are ignored.</summary>
    public float GetTextWidth(string text)
    {
        if (!mesh.IsRichText && text.AsSpan().IndexOfAny(' ', '\n') < 0) return text == "" ? 0 : Measure(text);
        float widest = 0;
        foreach (string line in (mesh.IsRichText ? WithoutTags(text) : text).Split('\n'))
        {
            // the mesh ends at its last glyph, so spaces around the text are added separately
            string words = line.Trim(' ');
            widest = Math.Max(widest, (line.Length - words.Length) * space + (words == "" ? 0 : Measure(words)));
        }
        return widest;
    }

    float Measure(string text)
    {
        string shown = mesh.Text;
        mesh.Text = text;
        float width = mesh.Bounds.Size.X;
        mesh.Text = shown;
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
