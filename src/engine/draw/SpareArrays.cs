namespace Engine;

/// <summary>Arrays that merged meshes and particles have given back: a long ride lays new land out of the old one's.</summary>
static class SpareArrays<T>
{
    static readonly List<T[]> resting = [];
    static int idle;                                 // so many, the first ones, nobody has taken since the last tidying

    static SpareArrays()
    {
        Statics.OnReset(() => { resting.Clear(); idle = 0; });
        Resources.Tidying += () => { resting.RemoveRange(0, idle); idle = resting.Count; };
    }

    /// <summary>At least this long; what it holds is undefined.</summary>
    internal static T[] Take(int count)
    {
        int best = -1;
        for (int i = 0; i < resting.Count; i++)
        {
            int length = resting[i].Length;
            if (length >= count && length <= count * 4 + 64 && (best < 0 || length < resting[best].Length)) best = i;
        }
        if (best < 0) return new T[RoundUp(count)];
        var it = resting[best];
        resting.RemoveAt(best);
        if (best < idle) idle--;
        return it;
    }

    internal static void Give(T[]? array)
    {
        if (array is { Length: > 0 }) resting.Add(array);
    }

    /// <summary>Gives more room to what is in it.</summary>
    internal static void Grow(ref T[] array, int count)
    {
        var more = Take(count);
        array.CopyTo(more, 0);
        Give(array);
        array = more;
    }

    // To a power of two or one of three steps between: others can use it later, and a little more does not take twice the room.
    static int RoundUp(int count)
    {
        count = Math.Max(16, count);
        int step = (int)BitOperations.RoundUpToPowerOf2((uint)count) / 8;
        return (count + step - 1) / step * step;
    }
}
