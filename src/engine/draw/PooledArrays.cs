namespace Engine;

/// <summary>Pools arrays of merged meshes and particles: on a long ride, new land reuses the arrays of the old.</summary>
static class PooledArrays<T>
{
    static readonly List<T[]> pool = [];
    static int idle;                                 // how many arrays, from the first, have not been rented since the last trim

    static PooledArrays()
    {
        Statics.OnReset(() => { pool.Clear(); idle = 0; });
        Resources.Trimming += () => { pool.RemoveRange(0, idle); idle = pool.Count; };
    }

    /// <summary>Returns an array of at least this length; its contents are undefined.</summary>
    internal static T[] Rent(int count)
    {
        int best = -1;
        for (int i = 0; i < pool.Count; i++)
        {
            int length = pool[i].Length;
            if (length >= count && length <= count * 4 + 64 && (best < 0 || length < pool[best].Length)) best = i;
        }
        if (best < 0) return new T[RoundUp(count)];
        var it = pool[best];
        pool.RemoveAt(best);
        if (best < idle) idle--;
        return it;
    }

    internal static void Return(T[]? array)
    {
        if (array is { Length: > 0 }) pool.Add(array);
    }

    /// <summary>Replaces the array with a longer one that has the same contents.</summary>
    internal static void Grow(ref T[] array, int count)
    {
        var larger = Rent(count);
        array.CopyTo(larger, 0);
        Return(array);
        array = larger;
    }

    // Rounds up to a power of two or one of three steps between, so that others can reuse the array and a small excess does not double it.
    static int RoundUp(int count)
    {
        count = Math.Max(16, count);
        int step = (int)BitOperations.RoundUpToPowerOf2((uint)count) / 8;
        return (count + step - 1) / step * step;
    }
}
