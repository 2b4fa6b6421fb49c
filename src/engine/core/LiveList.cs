namespace Engine;

/// <summary>Components that are live, in the order they became so. It may change while it is walked:
/// what goes leaves a hole (null), what comes is appended. Walk from 0 to the Count read at the start.</summary>
internal sealed class LiveList<T> : ITidy where T : Component
{
    T?[] items = new T?[16];
    long[] stamps = new long[16];
    int holes;

    public LiveList() => Tidying.Lists.Add(this);

    public int Count { get; private set; }
    public int Living => Count - holes;
    public T? this[int index] => items[index];
    public ReadOnlySpan<T?> Items => items.AsSpan(0, Count);

    public void Add(T item)
    {
        if (Count == items.Length)
        {
            Array.Resize(ref items, Count * 2);
            Array.Resize(ref stamps, Count * 2);
        }
        items[Count] = item;
        stamps[Count++] = item.LiveSince;
    }

    public void Remove(T item)
    {
        int index = Array.BinarySearch(stamps, 0, Count, item.LiveSince);
        if (index < 0 || !ReferenceEquals(items[index], item)) return;
        items[index] = null;
        holes++;
    }

    // Between frames only: nobody walks the list then.
    void ITidy.Tidy()
    {
        if (holes == 0 || holes * 4 < Count) return;
        int kept = 0;
        for (int i = 0; i < Count; i++)
        {
            if (items[i] is not { } item) continue;
            items[kept] = item;
            stamps[kept++] = stamps[i];
        }
        Array.Clear(items, kept, Count - kept);
        Count = kept;
        holes = 0;
    }
}

internal interface ITidy { void Tidy(); }

internal static class Tidying
{
    public static readonly List<ITidy> Lists = [];
    public static void All() { foreach (var list in Lists) list.Tidy(); }
}
