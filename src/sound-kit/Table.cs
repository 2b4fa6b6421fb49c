using System.Globalization;

namespace SoundKit;

/// <summary>Reads what people write into the tables, and tells them where it cannot be read.</summary>
static class Table
{
    /// <summary>Makes something of one row or line; what goes wrong then bears its name.</summary>
    public static void At(string place, Action make)
    {
        try { make(); }
        catch (Exception fault) { throw new FormatException($"{place}: {fault.Message}", fault); }
    }

    /// <summary>Such as "step=0.1".</summary>
    public static (string Word, string Value) Pair(string text) =>
        text.Split('=') is [var word, var value] ? (word, value) : throw new FormatException($"\"{text}\" needs a = and its value");

    /// <summary>With a point: a comma parts two numbers.</summary>
    public static double Number(string text) =>
        double.TryParse(text, NumberStyles.Float, null, out double number) ? number : throw new FormatException($"\"{text}\" is no number");
}
