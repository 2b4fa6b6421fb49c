namespace Engine;

/// <summary>A Huffman codebook: frequent entries have short codes. An entry may stand for several values.</summary>
internal sealed class Codebook
{
    const int MaxValues = 1 << 20;
    readonly int fastBits;                                                                // bits looked up at once: few keep the tables in the cache
    readonly int[] fastTable;                                                             // (entry + 1) << 5 | code length, or ~node if the code is longer
    readonly int[] tree;                                                                  // two children per node: another node, or ~entry
    readonly float[]? values;

    public int Dimensions { get; }
    public bool HasValues => values != null;

    public Codebook(ref BitReader bits)
    {
        if (bits.Read(24) != 0x564342) throw new InvalidDataException("damaged codebook");
        Dimensions = bits.Read(16);
        int count = bits.Read(24);
        if (count * (long)Dimensions is <= 0 or > MaxValues) throw new InvalidDataException("empty or oversized codebook");
        byte[] lengths = new byte[count];
        if (bits.ReadFlag())
        {
            int length = bits.Read(5) + 1;
            for (int i = 0; i < count; length++)
            {
                int runLength = bits.Read(BitReader.BitsFor(count - i));
                if (runLength > count - i || length > 32) throw new InvalidDataException("damaged codebook");
                lengths.AsSpan(i, runLength).Fill((byte)length);
                i += runLength;
            }
        }
        else
        {
            bool isSparse = bits.ReadFlag();
            for (int i = 0; i < count; i++)
                if (!isSparse || bits.ReadFlag()) lengths[i] = (byte)(bits.Read(5) + 1);
        }
        tree = BuildTree(lengths);
        fastBits = Math.Min(7, (int)lengths.Max());
        fastTable = new int[1 << fastBits];
        for (int i = 0; i < fastTable.Length; i++)
        {
            int node = 0, length = 0;
            while (length < fastBits && (node > 0 || length == 0)) node = tree[node * 2 + (i >> length++ & 1)];
            fastTable[i] = node > 0 ? ~node : -node << 5 | length;
        }
        values = ReadValues(ref bits, count);
    }

    // Each entry takes the leftmost free place at its depth.
    static int[] BuildTree(byte[] lengths)
    {
        var tree = new List<int> { 0, 0 };
        Span<int> freeSlots = stackalloc int[33];                                         // one free node per depth at most; -1: none
        freeSlots.Fill(-1);
        int used = 0;
        for (int i = 0; i < lengths.Length; i++)
        {
            int length = lengths[i], depth = length, slot;
            if (length == 0) continue;
            if (used++ == 0) (slot, depth, freeSlots[1]) = (0, 1, 1);
            else
            {
                while (depth > 0 && freeSlots[depth] < 0) depth--;
                if (depth == 0) throw new InvalidDataException("damaged codebook");
                (slot, freeSlots[depth]) = (freeSlots[depth], -1);
            }
            while (depth++ < length)
            {
                tree[slot] = tree.Count / 2;
                slot = tree.Count;
                freeSlots[depth] = slot + 1;
                tree.AddRange([0, 0]);
            }
            tree[slot] = ~i;
        }
        if (used == 1) tree[1] = tree[0];
        return [.. tree];
    }

    float[]? ReadValues(ref BitReader bits, int count)
    {
        int lookupType = bits.Read(4);
        if (lookupType == 0) return null;
        if (lookupType > 2) throw new InvalidDataException("damaged codebook");
        float min = ReadFloat(ref bits), step = ReadFloat(ref bits);
        int width = bits.Read(4) + 1;
        bool isCumulative = bits.ReadFlag();
        int[] multiplicands = new int[lookupType == 1 ? CountLookupValues(count) : count * Dimensions];
        for (int i = 0; i < multiplicands.Length; i++) multiplicands[i] = bits.Read(width);

        float[] vectors = new float[count * Dimensions];
        for (int i = 0; i < count; i++)
        {
            float last = 0f;
            for (int k = 0, rest = i; k < Dimensions; k++, rest /= multiplicands.Length)
            {
                float value = multiplicands[lookupType == 1 ? rest % multiplicands.Length : i * Dimensions + k] * step + min + last;
                if (!(Math.Abs(value) < 1e9f)) throw new InvalidDataException("damaged codebook");
                if (isCumulative) last = value;
                vectors[i * Dimensions + k] = value;
            }
        }
        return vectors;
    }

    // Returns the largest number whose power of `Dimensions` does not exceed the count.
    int CountLookupValues(int count)
    {
        int root = 1;
        while (Math.Pow(root + 1, Dimensions) <= count) root++;
        return root;
    }

    static float ReadFloat(ref BitReader bits)
    {
        int it = bits.Read(32);
        return MathF.ScaleB(it & 0x1fffff, (it >> 21 & 0x3ff) - 788) * (it < 0 ? -1 : 1);
    }

    /// <summary>Returns the next entry, or -1 when the packet has ended.</summary>
    public int Read(ref BitReader bits)
    {
        uint next = bits.Peek;
        int match = fastTable[next & (fastTable.Length - 1)];
        if (match >= 0)
        {
            bits.Skip(match & 31);
            return bits.IsPastEnd ? -1 : (match >> 5) - 1;
        }
        int node = ~match, length = fastBits;
        while (node > 0) node = tree[node * 2 + (int)(next >> length++ & 1)];
        bits.Skip(length);
        return bits.IsPastEnd ? -1 : ~node;
    }

    /// <summary>Adds decoded entries to all values; isSpread spreads the values of
    /// each entry over the whole range. False when the packet has ended.</summary>
    public bool DecodeVectors(ref BitReader bits, Span<float> to, bool isSpread)
    {
        int valueStride = isSpread ? to.Length / Dimensions : 1, vectorStride = isSpread ? 1 : Dimensions, count = to.Length / Dimensions;
        for (int i = 0; i < count; i++)
        {
            int entry = Read(ref bits);
            if (entry < 0) return false;
            var vector = values.AsSpan(entry * Dimensions, Dimensions);
            for (int k = 0; k < vector.Length; k++) to[i * vectorStride + k * valueStride] += vector[k];
        }
        return true;
    }
}
