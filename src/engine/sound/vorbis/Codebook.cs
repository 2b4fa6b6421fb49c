namespace Engine;

/// <summary>Frequent entries have short codes. Each entry may stand for a few values at once.</summary>
internal sealed class Codebook
{
    const int Most = 1 << 20;                                                             // values
    readonly int atOnce;                                                                  // bits that are looked up together: few keep the tables in the cache
    readonly int[] quick;                                                                 // for each value entry + 1 and length, or ~node if the code is longer
    readonly int[] tree;                                                                  // two ways from each node: to another one or to ~entry
    readonly float[]? values;

    public int Dimensions { get; }
    public bool HasValues => values != null;

    public Codebook(ref Bits bits)
    {
        if (bits.Read(24) != 0x564342) throw new InvalidDataException("its codebooks are damaged");
        Dimensions = bits.Read(16);
        int count = bits.Read(24);
        if (count * (long)Dimensions is <= 0 or > Most) throw new InvalidDataException("its codebooks have no size for a sound");
        byte[] lengths = new byte[count];
        if (bits.ReadFlag())
        {
            int length = bits.Read(5) + 1;
            for (int i = 0; i < count; length++)
            {
                int same = bits.Read(Bits.For(count - i));
                if (same > count - i || length > 32) throw new InvalidDataException("its codebooks are damaged");
                lengths.AsSpan(i, same).Fill((byte)length);
                i += same;
            }
        }
        else
        {
            bool isSparse = bits.ReadFlag();
            for (int i = 0; i < count; i++)
                if (!isSparse || bits.ReadFlag()) lengths[i] = (byte)(bits.Read(5) + 1);
        }
        tree = Grow(lengths);
        atOnce = Math.Min(7, (int)lengths.Max());
        quick = new int[1 << atOnce];
        for (int i = 0; i < quick.Length; i++)
        {
            int node = 0, length = 0;
            while (length < atOnce && (node > 0 || length == 0)) node = tree[node * 2 + (i >> length++ & 1)];
            quick[i] = node > 0 ? ~node : -node << 5 | length;
        }
        values = ReadValues(ref bits, count);
    }

    // Each entry takes the leftmost place that is free at its depth.
    static int[] Grow(byte[] lengths)
    {
        var tree = new List<int> { 0, 0 };
        Span<int> free = stackalloc int[33];                                              // by depth; -1: none. There is never more than one
        free.Fill(-1);
        int used = 0;
        for (int i = 0; i < lengths.Length; i++)
        {
            int length = lengths[i], depth = length, place;
            if (length == 0) continue;
            if (used++ == 0) (place, depth, free[1]) = (0, 1, 1);
            else
            {
                while (depth > 0 && free[depth] < 0) depth--;
                if (depth == 0) throw new InvalidDataException("its codebooks are damaged");
                (place, free[depth]) = (free[depth], -1);
            }
            while (depth++ < length)
            {
                tree[place] = tree.Count / 2;
                place = tree.Count;
                free[depth] = place + 1;
                tree.AddRange([0, 0]);
            }
            tree[place] = ~i;
        }
        if (used == 1) tree[1] = tree[0];
        return [.. tree];
    }

    float[]? ReadValues(ref Bits bits, int count)
    {
        int kind = bits.Read(4);
        if (kind == 0) return null;
        if (kind > 2) throw new InvalidDataException("its codebooks are damaged");
        float least = ReadFloat(ref bits), step = ReadFloat(ref bits);
        int width = bits.Read(4) + 1;
        bool isSum = bits.ReadFlag();
        int[] steps = new int[kind == 1 ? Root(count) : count * Dimensions];
        for (int i = 0; i < steps.Length; i++) steps[i] = bits.Read(width);

        float[] all = new float[count * Dimensions];
        for (int i = 0; i < count; i++)
        {
            float last = 0f;
            for (int k = 0, rest = i; k < Dimensions; k++, rest /= steps.Length)
            {
                float value = steps[kind == 1 ? rest % steps.Length : i * Dimensions + k] * step + least + last;
                if (!(Math.Abs(value) < 1e9f)) throw new InvalidDataException("its codebooks are damaged");
                if (isSum) last = value;
                all[i * Dimensions + k] = value;
            }
        }
        return all;
    }

    // So many steps give each entry a combination of its own.
    int Root(int count)
    {
        int root = 1;
        while (Math.Pow(root + 1, Dimensions) <= count) root++;
        return root;
    }

    static float ReadFloat(ref Bits bits)
    {
        int it = bits.Read(32);
        return MathF.ScaleB(it & 0x1fffff, (it >> 21 & 0x3ff) - 788) * (it < 0 ? -1 : 1);
    }

    /// <summary>An entry, or -1 where the packet ends.</summary>
    public int Read(ref Bits bits)
    {
        uint next = bits.Next;
        int found = quick[next & (quick.Length - 1)];
        if (found >= 0)
        {
            bits.Skip(found & 31);
            return bits.IsOver ? -1 : (found >> 5) - 1;
        }
        int node = ~found, length = atOnce;
        while (node > 0) node = tree[node * 2 + (int)(next >> length++ & 1)];
        bits.Skip(length);
        return bits.IsOver ? -1 : ~node;
    }

    /// <summary>Adds entries to all values, the parts of each one `apart` from each other. False: the packet has ended.</summary>
    public bool Add(ref Bits bits, Span<float> to, bool isSpread)
    {
        int apart = isSpread ? to.Length / Dimensions : 1, next = isSpread ? 1 : Dimensions, count = to.Length / Dimensions;
        for (int i = 0; i < count; i++)
        {
            int entry = Read(ref bits);
            if (entry < 0) return false;
            var these = values.AsSpan(entry * Dimensions, Dimensions);
            for (int k = 0; k < these.Length; k++) to[i * next + k * apart] += these[k];
        }
        return true;
    }
}
