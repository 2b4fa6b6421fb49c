namespace Engine;

/// <summary>Live components, in the order in which they became live. May change during iteration:
/// removed items leave a hole (null), new ones are appended. Iterate from 0 to the Count read at the start.</summary>
internal sealed class LiveList<T> : ICompactable where T : Component
{
    T?[] items = new T?[16];
    long[] stamps = new long[16];
    int holes;

    public LiveList() => Compaction.Lists.Add(this);

    public int Count { get; private set; }
    public int LiveCount => Count - holes;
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

    // Runs only at the end of a frame, when nothing iterates over the list.
    void ICompactable.Compact()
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

internal interface ICompactable { void Compact(); }

internal static class Compaction
{
    public static readonly List<ICompactable> Lists = [];
    public static void Run() { foreach (var list in Lists) list.Compact(); }
}
