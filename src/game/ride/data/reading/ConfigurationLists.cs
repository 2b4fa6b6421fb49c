using System.Collections;
using Vorel.Configurations;
using Vorel.Types;

namespace Velmora;

/// <summary>Lists of the general configuration. What cannot be read is left out.</summary>
static class ConfigurationLists
{
    public static IEnumerable<string> Texts(string key) => DataText.Texts(ConfigurationManager.Instance.GetValue<ArrayList?>(key, null));

    /// <summary>Horses, lands and whatever else has a name in the code.</summary>
    public static List<T> Named<T>(string key) where T : TypeSafeEnum
    {
        List<T> all = [];
        foreach (string name in Texts(key))
            if (TypeSafeEnum.TryGetCastedValue(name, out T? it)) all.Add(it);
            else Log.Warning($"{ConfigurationManagerConfiguration.ConfigFilename}.json: {key} names \"{name}\", and there is no such {typeof(T).Name}");
        return all;
    }

    public static List<int> Numbers(string key)
    {
        List<int> numbers = [];
        foreach (string text in Texts(key))
            if (DataText.TryRounded(text, out int number)) numbers.Add(number);
        return numbers;
    }
}
