namespace Engine;

/// <summary>The fine structure of a block's spectrum. It is divided into partitions,
/// each of some class, and refined in passes with the codebooks of that class.</summary>
internal sealed class Residue
{
    const int Passes = 8;
    readonly int type, begin, end, partitionSize, classCount;                             // type 0: an entry's values lie apart; type 2: channels interleaved
    readonly Codebook classBook;                                                          // each entry gives the classes of several partitions
    readonly Codebook?[] books;                                                           // per pass, by class

    public bool IsInterleaved => type == 2;

    public Residue(ref BitReader bits, Codebook[] all)
    {
        type = bits.Read(16);
        (begin, end, partitionSize) = (bits.Read(24), bits.Read(24), bits.Read(24) + 1);
        classCount = bits.Read(6) + 1;
        classBook = all[bits.Read(8)];
        int[] used = new int[classCount];
        for (int i = 0; i < classCount; i++) used[i] = bits.Read(3) | (bits.ReadFlag() ? bits.Read(5) << 3 : 0);
        books = new Codebook?[Passes * classCount];
        for (int i = 0; i < classCount; i++)
            for (int pass = 0; pass < Passes; pass++)
                if ((used[i] >> pass & 1) != 0) books[pass * classCount + i] = all[bits.Read(8)];
        if (type > 2 || Array.Exists(books, book => book != null && (!book.HasValues || partitionSize % book.Dimensions != 0)))
            throw new InvalidDataException("damaged residue");
    }

    /// <summary>How many partition classes `Read` has to store for this many values.</summary>
    public int CountPartitions(int values) => values / partitionSize + classBook.Dimensions;

    /// <summary>Adds to one vector, or to the two halves of `to`. If the packet ends early, the rest stays unchanged.</summary>
    public void Read(ref BitReader bits, Span<float> to, int vectors, ReadOnlySpan<bool> isSilent, Span<int> kindOf)
    {
        int length = to.Length / vectors, from = Math.Min(begin, length), parts = (Math.Min(end, length) - from) / partitionSize, room = kindOf.Length / vectors;
        for (int pass = 0; pass < Passes; pass++)
        {
            var own = books.AsSpan(pass * classCount, classCount);
            if (pass > 0 && own.IndexOfAnyExcept((Codebook?)null) < 0) continue;
            for (int first = 0; first < parts; first += classBook.Dimensions)
            {
                for (int v = 0; v < vectors && pass == 0; v++)
                {
                    if (isSilent[v]) continue;
                    int word = classBook.Read(ref bits);
                    if (word < 0) return;
                    for (int i = classBook.Dimensions - 1; i >= 0; i--, word /= classCount) kindOf[v * room + first + i] = word % classCount;
                }
                for (int part = first; part < Math.Min(parts, first + classBook.Dimensions); part++)
                    for (int v = 0; v < vectors; v++)
                        if (!isSilent[v] && own[kindOf[v * room + part]] is { } book
                            && !book.DecodeVectors(ref bits, to.Slice(v * length + from + part * partitionSize, partitionSize), type == 0)) return;
            }
        }
    }
}
