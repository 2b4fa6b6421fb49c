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

    public Residue(ref BitReader bits, Codebook[] allBooks)
    {
        type = bits.Read(16);
        (begin, end, partitionSize) = (bits.Read(24), bits.Read(24), bits.Read(24) + 1);
        classCount = bits.Read(6) + 1;
        classBook = allBooks[bits.Read(8)];
        int[] passMasks = new int[classCount];
        for (int i = 0; i < classCount; i++) passMasks[i] = bits.Read(3) | (bits.ReadFlag() ? bits.Read(5) << 3 : 0);
        books = new Codebook?[Passes * classCount];
        for (int i = 0; i < classCount; i++)
            for (int pass = 0; pass < Passes; pass++)
                if ((passMasks[i] >> pass & 1) != 0) books[pass * classCount + i] = allBooks[bits.Read(8)];
        if (type > 2 || Array.Exists(books, book => book != null && (!book.HasValues || partitionSize % book.Dimensions != 0)))
            throw new InvalidDataException("damaged residue");
    }

    /// <summary>How many partition classes `Read` has to store for this many values.</summary>
    public int CountPartitions(int values) => values / partitionSize + classBook.Dimensions;

    /// <summary>Adds to one vector, or to the two halves of `to`. If the packet ends early, the rest stays unchanged.</summary>
    public void Read(ref BitReader bits, Span<float> to, int vectors, ReadOnlySpan<bool> isSilent, Span<int> classes)
    {
        int length = to.Length / vectors, from = Math.Min(begin, length), partitionCount = (Math.Min(end, length) - from) / partitionSize,
            classStride = classes.Length / vectors;
        for (int pass = 0; pass < Passes; pass++)
        {
            var passBooks = books.AsSpan(pass * classCount, classCount);
            if (pass > 0 && passBooks.IndexOfAnyExcept((Codebook?)null) < 0) continue;
            for (int first = 0; first < partitionCount; first += classBook.Dimensions)
            {
                for (int v = 0; v < vectors && pass == 0; v++)
                {
                    if (isSilent[v]) continue;
                    int codeword = classBook.Read(ref bits);
                    if (codeword < 0) return;
                    for (int i = classBook.Dimensions - 1; i >= 0; i--, codeword /= classCount) classes[v * classStride + first + i] = codeword % classCount;
                }
                for (int partition = first; partition < Math.Min(partitionCount, first + classBook.Dimensions); partition++)
                    for (int v = 0; v < vectors; v++)
                        if (!isSilent[v] && passBooks[classes[v * classStride + partition]] is { } book
                            && !book.DecodeVectors(ref bits, to.Slice(v * length + from + partition * partitionSize, partitionSize), type == 0)) return;
            }
        }
    }
}
