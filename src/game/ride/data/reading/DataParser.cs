using System.Collections;
using System.Globalization;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Reads the loosely typed values of ride data: a number may be stored as text, and any value may have the wrong type.</summary>
static class DataParser
{
    public const string KeyNotFound = "({0}) Config key {1} not found. Using default value.";
    const string HashPrefix = ":hash";

    public static string NotFound(string type, string key) => string.Format(KeyNotFound, type, key);

    /// <summary>True for the keys under which the data server adds the version of a file.</summary>
    public static bool IsHash(string key) => key.StartsWith(HashPrefix, StringComparison.Ordinal);

    public static string ToInvariantString(object? value) => Convert.ToString(value, CultureInfo.InvariantCulture) ?? "";

    public static bool TryParseInt(object? value, out int number) =>
        int.TryParse(ToInvariantString(value), NumberStyles.Any, CultureInfo.InvariantCulture, out number);

    public static int ToInt(object? value) => TryParseInt(value, out int number) ? number : 0;

    /// <summary>Rejects infinity and NaN, which would spread through a whole ride.</summary>
    public static bool TryParseFloat(object? value, out float number)
    {
        if (float.TryParse(ToInvariantString(value), NumberStyles.Any, CultureInfo.InvariantCulture, out number) && float.IsFinite(number)) return true;
        number = 0;
        return false;
    }

    public static float ToFloat(object? value) => TryParseFloat(value, out float number) ? number : 0;

    /// <summary>Reads a number from the general configuration, such as a speed, a length, a time or a ratio.</summary>
    public static float GetSetting(string key, float defaultValue) => Validate(key, ConfigurationManager.Instance.GetFloatValue(key, defaultValue), defaultValue);

    /// <summary>Reads an integer, such as a price or a count.</summary>
    public static int GetIntSetting(string key, int defaultValue) => Validate(key, ConfigurationManager.Instance.GetIntValue(key, defaultValue), defaultValue);

    static readonly HashSet<string> reportedKeys = [];
    static DataParser() => Statics.OnReset(reportedKeys.Clear);

    // Replaces impossible values, as a typing error must not break the game. Where a negative number means "never", as for frequencies,
    // the setting is read without this check.
    static T Validate<T>(string key, T value, T defaultValue) where T : INumber<T>
    {
        if (value == defaultValue || value >= T.Zero && value <= T.CreateChecked(CloudProgress.MaxCount)) return value;
        if (reportedKeys.Add(key)) Log.Warning($"{ConfigurationManagerConfiguration.ConfigFilename}.json: {key} cannot be {value}. {defaultValue} is taken.");
        return defaultValue;
    }

    /// <summary>Rounds to the nearest integer, halves to even.</summary>
    public static bool TryParseRounded(object? value, out int number)
    {
        number = 0;
        if (!double.TryParse(ToInvariantString(value), NumberStyles.Any, CultureInfo.InvariantCulture, out double exact)) return false;
        exact = Math.Round(exact);
        if (!(exact >= int.MinValue && exact <= int.MaxValue)) return false;
        number = (int)exact;
        return true;
    }

    public static IEnumerable<string> ReadStrings(object? list)
    {
        foreach (object? entry in list as ArrayList ?? [])
            if (entry is not null) yield return ToInvariantString(entry);
    }
}
