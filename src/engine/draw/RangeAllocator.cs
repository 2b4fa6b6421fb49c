namespace Engine;

/// <summary>Tracks the free ranges of a buffer.</summary>
sealed class RangeAllocator
{
    readonly List<(int at, int count)> free = [];

    internal int Size { get; private set; }

    internal void Grow(int size)
    {
        int oldSize = Size;
        Size = size;
        Free(oldSize, size - oldSize);
    }

    internal bool HasRoom(int count) => free.Exists(it => it.count >= count);

    /// <summary>Returns the start of the first free range that is long enough, or -1.</summary>
    internal int Allocate(int count)
    {
        for (int i = 0; i < free.Count; i++)
        {
            var (at, available) = free[i];
            if (available < count) continue;
            if (available == count) free.RemoveAt(i);
            else free[i] = (at + count, available - count);
            return at;
        }
        return -1;
    }

    internal void Free(int at, int count)
    {
        if (count == 0) return;
        int i = 0;
        while (i < free.Count && free[i].at < at) i++;
        if (i < free.Count && at + count == free[i].at)
        {
            count += free[i].count;
            free.RemoveAt(i);
        }
        if (i > 0 && free[i - 1].at + free[i - 1].count == at) free[i - 1] = (free[i - 1].at, free[i - 1].count + count);
        else free.Insert(i, (at, count));
    }
}
