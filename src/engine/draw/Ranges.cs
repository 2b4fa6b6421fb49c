namespace Engine;

/// <summary>Which parts of a long row are free.</summary>
sealed class Ranges
{
    readonly List<(int at, int count)> free = [];

    internal int Size { get; private set; }

    internal void Grow(int size)
    {
        int before = Size;
        Size = size;
        Give(before, size - before);
    }

    internal bool HasRoom(int count) => free.Exists(it => it.count >= count);

    /// <summary>The first place with room for so many, or -1.</summary>
    internal int Take(int count)
    {
        for (int i = 0; i < free.Count; i++)
        {
            var (at, room) = free[i];
            if (room < count) continue;
            if (room == count) free.RemoveAt(i);
            else free[i] = (at + count, room - count);
            return at;
        }
        return -1;
    }

    internal void Give(int at, int count)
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
