namespace Velmora;

/// Lists of whole numbers in the general configuration. What is no number is left out.
static class ConfigurationNumbers
{
    public static List<int> List(string key)
    {
        List<int> numbers = [];
        foreach (object? entry in GenericFunctions.GetConfigurationArrayList(key, null) ?? [])
            if (DataText.TryRounded(entry, out int number)) numbers.Add(number);
        return numbers;
    }
}
