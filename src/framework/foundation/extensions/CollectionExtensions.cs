// Helpers for untyped lists and tables, sets, sequences and callbacks.
using System.Text;

namespace Vorel.Extensions;

public static class ArrayListExtensions
{
    const int s_csvStringBuilderCapacity = 1024;

    public static List<T?> ToList<T>(this ArrayList arrayList) where T : class
    {
        var list = new List<T?>(arrayList.Count);
        foreach (object? item in arrayList) list.Add((T?)item);
        return list;
    }

    /// <summary>Values are not quoted.</summary>
    public static string ToCsv(this IList list)
    {
        var text = new StringBuilder(s_csvStringBuilderCapacity);
        for (int i = 0; i < list.Count; i++)
        {
            if (i > 0) text.Append(',');
            text.Append(list[i]);
        }
        return text.ToString();
    }
}

public static class HashtableExtensions
{
    public static Dictionary<TKey, TValue> ToDictionary<TKey, TValue>(this Hashtable hashtable, Func<object?, TValue> valueConverter) where TKey : notnull
    {
        ArgumentNullException.ThrowIfNull(hashtable, null);
        var dictionary = new Dictionary<TKey, TValue>(hashtable.Count);
        foreach (DictionaryEntry entry in hashtable) dictionary.Add((TKey)entry.Key, valueConverter(entry.Value));
        return dictionary;
    }
}

public static class HashSetExtensions
{
    public static void AddRange<T>(this HashSet<T> self, IEnumerable<T> items) => self.UnionWith(items);

    public static T[] ToArray<T>(this HashSet<T> self)
    {
        ArgumentNullException.ThrowIfNull(self);
        var array = new T[self.Count];
        self.CopyTo(array);
        return array;
    }
}

public static class EnumerableExtensions
{
    public static void ForEach<T>(this IEnumerable<T> ie, Action<T> action)
    {
        foreach (var item in ie) action(item);
    }
}

public static class DelegateExtensions
{
    public static void SafeInvoke(this Action? callback) => callback?.Invoke();
    public static void SafeInvoke<T>(this Action<T>? callback, T argument) => callback?.Invoke(argument);
    public static void SafeInvoke<T1, T2>(this Action<T1, T2>? callback, T1 first, T2 second) => callback?.Invoke(first, second);
}
