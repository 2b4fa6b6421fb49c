using System.Globalization;

namespace Velmora;

/// <summary>Formats times and lists.</summary>
public static partial class GenericFunctions
{
    public const int MIN_TO_SEC_CONVERSION = 60, HOUR_TO_SEC_CONVERSION = 3600, DAY_TO_SEC_CONVERSION = 86400;

    /// <summary>"2 d", "1:05" (hours and minutes, or "1:05:09" with alwaysShowSeconds), "4:07" (minutes and seconds).</summary>
    public static string GetFormattedTime(float timeInSeconds, bool forceDoubleDigit = false, bool alwaysShowSeconds = false)
    {
        int time = (int)MathF.Floor(timeInSeconds);
        int hours = time / HOUR_TO_SEC_CONVERSION, minutes = time % HOUR_TO_SEC_CONVERSION / MIN_TO_SEC_CONVERSION, seconds = time % MIN_TO_SEC_CONVERSION;
        var culture = CultureInfo.InvariantCulture;
        if (time >= DAY_TO_SEC_CONVERSION) return string.Create(culture, $"{time / DAY_TO_SEC_CONVERSION} d");
        if (hours < 1) return forceDoubleDigit ? string.Create(culture, $"{minutes:00}:{seconds:00}") : string.Create(culture, $"{minutes}:{seconds:00}");
        return alwaysShowSeconds ? string.Create(culture, $"{hours}:{minutes:00}:{seconds:00}") : string.Create(culture, $"{hours}:{minutes:00}");
    }

    public static string ConvertStringArrayToString(string[]? stringArray) => string.Concat((stringArray ?? []).Select(it => it + ","));
    public static string[] ConvertStringToStringArray(string stringValue) => stringValue.Split(',', StringSplitOptions.RemoveEmptyEntries);
}
