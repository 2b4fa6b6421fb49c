namespace Vorel.Analytics.Services.Properties;

/// <summary>Fixed values, and producers that are called on each read. If a key has both, the fixed value wins.</summary>
public class UserProperties
{
    public const string NullValue = "null";

    readonly OrderedDictionary<string, string> fixedValues = [];
    readonly OrderedDictionary<string, Func<string>> producers = [];

    public Dictionary<string, string> KeyValuePairs => GetUserProperties();

    public void Set(string key, string? value)
    {
        if (!string.IsNullOrEmpty(key)) fixedValues[key] = value ?? NullValue;
    }

    public void Set(string key, Func<string>? value)
    {
        if (!string.IsNullOrEmpty(key)) producers[key] = value ?? GetNullString;
    }

    public string? Get(string key) =>
        string.IsNullOrEmpty(key) ? null : fixedValues.TryGetValue(key, out string? value) ? value : producers.GetValueOrDefault(key)?.Invoke();

    public void Remove(string key)
    {
        if (string.IsNullOrEmpty(key)) return;
        fixedValues.Remove(key);
        producers.Remove(key);
    }

    public Dictionary<string, string> GetUserProperties()
    {
        var all = new Dictionary<string, string>(producers.Count + fixedValues.Count);
        Fill(all);
        return all;
    }

    public void Fill(Dictionary<string, string> destination)
    {
        destination.Clear();
        foreach (var (key, value) in producers) destination[key] = fixedValues.GetValueOrDefault(key) ?? value() ?? NullValue;
        foreach (var (key, value) in fixedValues) destination[key] = value;
    }

    public void ClearAll()
    {
        ClearDynamic();
        ClearStatic();
    }

    public void ClearDynamic() => producers.Clear();
    public void ClearStatic() => fixedValues.Clear();
    public static string GetNullString() => NullValue;

    public override string ToString() =>
        $"{nameof(UserProperties)} {{m_Properties=\"{string.Join(", ", GetUserProperties().Select(it => $"{it.Key}: '{it.Value}'"))}\"}}";
}
