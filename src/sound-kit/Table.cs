using System.Globalization;

namespace SoundKit;

/// <summary>Parses values in the tables, with error messages for the people who write them.</summary>
static class Table
{
    /// <summary>Runs an action for one row or line. If it fails, the message names this place.</summary>
    public static void RunAt(string place, Action action)
    {
        try { action(); }
        catch (Exception error) { throw new FormatException($"{place}: {error.Message}", error); }
    }

    /// <summary>Splits a pair such as "step=0.1".</summary>
    public static (string Name, string Value) ParsePair(string text) =>
        text.Split('=') is [var name, var value] ? (name, value) : throw new FormatException($"expected NAME=VALUE, not \"{text}\"");

    /// <summary>Parses a number with a decimal point; commas separate numbers.</summary>
    public static double ParseNumber(string text) =>
        double.TryParse(text, NumberStyles.Float, null, out double number) ? number : throw new FormatException($"\"{text}\" is not a number");
}
