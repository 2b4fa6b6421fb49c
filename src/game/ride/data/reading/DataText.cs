using System.Collections;
using System.Globalization;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Reads the loosely typed values of ride data: a number may come as a text, and any value may be of a wrong kind.</summary>
static class DataText
{
    public const string KeyNotFound = "({0}) Config key {1} not found. Using default value.";
    const string HashPrefix = ":hash";

    public static string NotFound(string type, string key) => string.Format(KeyNotFound, type, key);

    /// <summary>The data server adds the version of a file under such a key.</summary>
    public static bool IsHash(string key) => key.StartsWith(HashPrefix, StringComparison.Ordinal);

    public static string Of(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    public static bool TryInt(object? value, out int number) =>
        int.TryParse(Of(value), NumberStyles.Any, CultureInfo.InvariantCulture, out number);

    public static int Int(object? value) => TryInt(value, out int number) ? number : 0;

    /// <summary>Infinite values and those that are no number count as unreadable: they would spread through a whole ride.</summary>
    public static bool TryFloat(object? value, out float number)
    {
        if (float.TryParse(Of(value), NumberStyles.Any, CultureInfo.InvariantCulture, out number) && float.IsFinite(number)) return true;
        number = 0;
        return false;
    }

    public static float Float(object? value) => TryFloat(value, out float number) ? number : 0;

    /// <summary>A number of the general configuration: a speed, a length, a time, a part.</summary>
    public static float Setting(string key, float otherwise) => Sensible(key, ConfigurationManager.Instance.GetFloatValue(key, otherwise), otherwise);

    /// <summary>A whole number there: a price, a count.</summary>
    public static int Count(string key, int otherwise) => Sensible(key, ConfigurationManager.Instance.GetIntValue(key, otherwise), otherwise);

    static readonly HashSet<string> named = [];
    static DataText() => Statics.OnReset(named.Clear);

    // A slip of the finger must not end the game. Where less than nothing means "never", as with how often something comes, the plain number is read.
    static T Sensible<T>(string key, T value, T otherwise) where T : INumber<T>
    {
        if (value == otherwise || value >= T.Zero && value <= T.CreateChecked(ProgressElsewhere.Most)) return value;
        if (named.Add(key)) Log.Warning($"{ConfigurationManagerConfiguration.ConfigFilename}.json: {key} cannot be {value}. {otherwise} is taken.");
        return otherwise;
    }

    /// <summary>To the nearest whole number, halves to the even neighbour.</summary>
    public static bool TryRounded(object? value, out int number)
    {
        number = 0;
        if (!double.TryParse(Of(value), NumberStyles.Any, CultureInfo.InvariantCulture, out double exact)) return false;
        exact = Math.Round(exact);
        if (!(exact >= int.MinValue && exact <= int.MaxValue)) return false;
        number = (int)exact;
        return true;
    }

    public static IEnumerable<string> Texts(object? list)
    {
        foreach (object? entry in list as ArrayList ?? [])
            if (entry is not null) yield return Of(entry);
    }
}
