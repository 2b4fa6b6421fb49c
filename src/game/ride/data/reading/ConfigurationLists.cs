using System.Collections;
using Vorel.Configurations;
using Vorel.Types;

namespace Velmora;

/// <summary>Reads lists from the general configuration. Unreadable entries are skipped.</summary>
static class ConfigurationLists
{
    public static IEnumerable<string> ReadStrings(string key) => DataParser.ReadStrings(ConfigurationManager.Instance.GetValue<ArrayList?>(key, null));

    /// <summary>Reads the names of horses, biomes and other values that are defined in code.</summary>
    public static List<T> ReadEnums<T>(string key) where T : TypeSafeEnum
    {
        List<T> all = [];
        foreach (string name in ReadStrings(key))
            if (TypeSafeEnum.TryGetCastedValue(name, out T? it)) all.Add(it);
            else Log.Warning($"{ConfigurationManagerConfiguration.ConfigFilename}.json: {key} has an unknown {typeof(T).Name}: \"{name}\"");
        return all;
    }

    public static List<int> ReadInts(string key)
    {
        List<int> numbers = [];
        foreach (string text in ReadStrings(key))
            if (DataParser.TryParseRounded(text, out int number)) numbers.Add(number);
        return numbers;
    }
}
