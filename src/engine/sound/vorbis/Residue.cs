namespace Engine;

/// <summary>The fine shape of a block's frequencies. They are cut into parts, each of some kind, and passes with the kind's books refine them.</summary>
internal sealed class Residue
{
    const int Passes = 8;
    readonly int layout, begin, end, size, kinds;                                         // 0: the values of an entry lie apart; 2: both channels take turns
    readonly Codebook words;                                                              // name the kinds of a few parts at once
    readonly Codebook?[] books;                                                           // of each pass, by kind

    public bool IsJoint => layout == 2;

    public Residue(ref Bits bits, Codebook[] all)
    {
        layout = bits.Read(16);
        (begin, end, size) = (bits.Read(24), bits.Read(24), bits.Read(24) + 1);
        kinds = bits.Read(6) + 1;
        words = all[bits.Read(8)];
        int[] used = new int[kinds];
        for (int i = 0; i < kinds; i++) used[i] = bits.Read(3) | (bits.ReadFlag() ? bits.Read(5) << 3 : 0);
        books = new Codebook?[Passes * kinds];
        for (int i = 0; i < kinds; i++)
            for (int pass = 0; pass < Passes; pass++)
                if ((used[i] >> pass & 1) != 0) books[pass * kinds + i] = all[bits.Read(8)];
        if (layout > 2 || Array.Exists(books, book => book != null && (!book.HasValues || size % book.Dimensions != 0)))
            throw new InvalidDataException("its residues are damaged");
    }

    /// <summary>How many kinds of parts `Read` must remember for so many values.</summary>
    public int Room(int values) => values / size + words.Dimensions;

    /// <summary>Adds to one vector, or to the two halves of `to`. Where the packet ends early, the rest stays as it is.</summary>
    public void Read(ref Bits bits, Span<float> to, int vectors, ReadOnlySpan<bool> isSilent, Span<int> kindOf)
    {
        int length = to.Length / vectors, from = Math.Min(begin, length), parts = (Math.Min(end, length) - from) / size, room = kindOf.Length / vectors;
        for (int pass = 0; pass < Passes; pass++)
        {
            var own = books.AsSpan(pass * kinds, kinds);
            if (pass > 0 && own.IndexOfAnyExcept((Codebook?)null) < 0) continue;
            for (int first = 0; first < parts; first += words.Dimensions)
            {
                for (int v = 0; v < vectors && pass == 0; v++)
                {
                    if (isSilent[v]) continue;
                    int word = words.Read(ref bits);
                    if (word < 0) return;
                    for (int i = words.Dimensions - 1; i >= 0; i--, word /= kinds) kindOf[v * room + first + i] = word % kinds;
                }
                for (int part = first; part < Math.Min(parts, first + words.Dimensions); part++)
                    for (int v = 0; v < vectors; v++)
                        if (!isSilent[v] && own[kindOf[v * room + part]] is { } book
                            && !book.Add(ref bits, to.Slice(v * length + from + part * size, size), layout == 0)) return;
            }
        }
    }
}
