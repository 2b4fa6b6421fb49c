using System.Collections;
using System.Globalization;

namespace Velmora;

/// <summary>Reads and writes the numbers of the hair file, which are stored as numbers or as text.</summary>
static class HairData
{
    public static bool TryGetFloat(Hashtable data, string key, out float value)
    {
        value = 0;
        return data[key] is { } given
            && float.TryParse(Convert.ToString(given, CultureInfo.InvariantCulture), NumberStyles.Any, CultureInfo.InvariantCulture, out value)
            && float.IsFinite(value);
    }

    public static float ToFloat(object? given) =>
        float.TryParse(Convert.ToString(given, CultureInfo.InvariantCulture), NumberStyles.Any, CultureInfo.InvariantCulture, out float value) ? value : 0;

    /// <summary>Leaves the value unchanged if the key is missing: entries inherit from those before them.</summary>
    public static void Read(Hashtable data, string key, ref float value)
    {
        if (TryGetFloat(data, key, out float given)) value = given;
    }

    /// <summary>Accepts only 0, 1 and 2.</summary>
    public static void ReadAxis(Hashtable data, string key, ref int value)
    {
        if (!TryGetFloat(data, key, out float given)) return;
        if (given is 0 or 1 or 2) value = (int)given;
        else Log.Error($"{CharacterHairManager.RESOURCES_FILE_PATH}.json: {key} cannot be {given}");
    }

    public static void Read(Hashtable data, string key, ref string value)
    {
        if (data[key] is { } given) value = given.ToString()!;
    }

    public static void Read(Hashtable data, string key, ref Vector3 value)
    {
        if (data[key] is IList { Count: >= 3 } given) value = new(ToFloat(given[0]), ToFloat(given[1]), ToFloat(given[2]));
    }

    public static string Text(float value) => value.ToString(CultureInfo.InvariantCulture);
    public static ArrayList Text(Vector3 value) => [Text(value.X), Text(value.Y), Text(value.Z)];
}
