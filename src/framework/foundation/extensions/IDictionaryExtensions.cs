// Typed readers for parsed tables. A missing or unsuitable value gives the caller's default.
using Vorel.Json;

namespace Vorel.Extensions;

public static class IDictionaryExtensions
{
    /// <summary>A stored null is returned as null for strings, tables and lists.</summary>
    public static T? GetValue<T>(this IDictionary self, object key, T? defaultValue = default) =>
        TryConvert<T>(self, key, out var value) ? value : defaultValue;

    public static bool TryGetValue<T>(this IDictionary self, object key, ref T? value)
    {
        if (!TryConvert<T>(self, key, out var found)) return false;
        value = found;
        return true;
    }

    public static T?[]? GetArray<T>(this IDictionary self, object key, T?[]? defaultValue = null) where T : class
    {
        ArgumentNullException.ThrowIfNull(self, null);
        var list = self.GetValue<ArrayList>(key);
        if (list is null) return defaultValue;
        var array = new T?[list.Count];
        for (int i = 0; i < array.Length; i++) array[i] = (T?)list[i];
        return array;
    }

    public static T? GetOrNull<T>(this IDictionary<string, object?> dictionary, string key) where T : class =>
        dictionary.TryGetValue(key, out object? value) ? value as T : null;

    public static bool ValueEquals(this IDictionary self, object key, object? testValue) =>
        self.Contains(key) && self[key] is { } value && value.Equals(testValue);

    public static TValue? GetValue<TKey, TValue>(this IDictionary<TKey, TValue> self, TKey key, TValue? defaultValue = default) where TKey : notnull =>
        self.TryGetValue(key, out var value) ? value : defaultValue;

    public static void AddRange<TKey,
        TValue>(this IDictionary<TKey, TValue> self, IDictionary<TKey, TValue> values, bool overwriteExisting = false) where TKey : notnull
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(values);
        foreach (var (key, value) in values)
        {
            if (key is null) continue;
            if (!overwriteExisting && self.ContainsKey(key))
                throw new ArgumentException($"An element with the same key already exists in the Dictionary<TKey, TValue>: {key}");
            self[key] = value;
        }
    }

    static bool TryConvert<T>(IDictionary self, object key, out T? result)
    {
        ArgumentNullException.ThrowIfNull(self);
        ArgumentNullException.ThrowIfNull(key);
        result = default;
        if (!self.Contains(key)) return false;
        if (TryConvert(self[key], out result)) return true;
        (self as JsonTable)?.WarnUnreadable(key);
        return false;
    }

    static bool TryConvert<T>(object? value, out T? result)
    {
        result = default;
        if (value is T fits)
        {
            result = fits;
            return true;
        }
        if (value is null) return !typeof(T).IsValueType;
        try
        {
            result = (T)(typeof(T).IsEnum ? ToEnum(typeof(T), value) : Convert.ChangeType(value, typeof(T), CultureInfo.CurrentCulture));
            return true;
        }
        catch (Exception error) when (error is InvalidCastException or FormatException or OverflowException or ArgumentException or IndexOutOfRangeException)
        {
            return false;
        }
    }

    // A string is a name, a number is an index into the values.
    static object ToEnum(Type type, object value) =>
        value is string name ? Enum.Parse(type, name) : Enum.GetValues(type).GetValue(Convert.ToInt32(value, CultureInfo.CurrentCulture))!;
}
