using System.Collections;
using Vorel.Configurations;

namespace Velmora;

/// <summary>Lists of the general configuration. What cannot be read is left out.</summary>
static class ConfigurationLists
{
    public static IEnumerable<string> Texts(string key) => DataText.Texts(ConfigurationManager.Instance.GetValue<ArrayList?>(key, null));

    public static List<int> Numbers(string key)
    {
        List<int> numbers = [];
        foreach (string text in Texts(key))
            if (DataText.TryRounded(text, out int number)) numbers.Add(number);
        return numbers;
    }
}
