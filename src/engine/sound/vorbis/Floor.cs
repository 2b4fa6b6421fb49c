namespace Engine;

/// <summary>The spectral envelope of a block: straight lines between a few points, in steps of about half a decibel.</summary>
internal sealed class Floor
{
    public const int MaxPoints = 2 + 31 * 8;
    static readonly float[] inverseDbTable = [.. Enumerable.Range(0, 256).Select(step => (float)Math.Pow(10, (step - 255) * 7 / 256.0))];

    sealed record PartitionClass(int Dimensions, int SubclassBits, Codebook? MasterBook, Codebook?[] SubclassBooks);

    readonly PartitionClass[] partitions;
    readonly int multiplier, range;
    readonly int[] x, order;                                                              // positions of the points; the points from left to right
    readonly int[] below, above;                                                          // nearest neighbors among the earlier points

    public Floor(ref BitReader bits, Codebook[] books)
    {
        if (bits.Read(16) != 1) throw new InvalidDataException("only floor type 1 is supported: encode the file again");
        int[] classOf = new int[bits.Read(5)];
        for (int i = 0; i < classOf.Length; i++) classOf[i] = bits.Read(4);
        var classes = new PartitionClass[classOf.Length == 0 ? 0 : classOf.Max() + 1];
        for (int i = 0; i < classes.Length; i++)
        {
            int dimensions = bits.Read(3) + 1, subclassBits = bits.Read(2);
            var masterBook = subclassBits > 0 ? books[bits.Read(8)] : null;
            var subclassBooks = new Codebook?[1 << subclassBits];
            for (int k = 0; k < subclassBooks.Length; k++) subclassBooks[k] = bits.Read(8) is > 0 and var book ? books[book - 1] : null;
            classes[i] = new(dimensions, subclassBits, masterBook, subclassBooks);
        }
        partitions = [.. classOf.Select(index => classes[index])];
        multiplier = bits.Read(2) + 1;
        range = 255 / multiplier + 1;
        int positionBits = bits.Read(4);
        List<int> positions = [0, 1 << positionBits];
        foreach (var partition in partitions)
            for (int i = 0; i < partition.Dimensions; i++) positions.Add(bits.Read(positionBits));
        x = [.. positions];
        if (x.Distinct().Count() < x.Length) throw new InvalidDataException("damaged floor");
        order = [.. Enumerable.Range(0, x.Length).OrderBy(i => x[i])];
        below = [.. x.Select((position, i) => order.LastOrDefault(other => other < i && x[other] < position))];
        above = [.. x.Select((position, i) => order.FirstOrDefault(other => other < i && x[other] > position))];
    }

    /// <summary>False when the block is silent. Points on the line between their neighbors are marked with -1.</summary>
    public bool Read(ref BitReader bits, Span<int> y)
    {
        if (!bits.ReadFlag()) return false;
        int valueBits = BitReader.BitsFor(range - 1);
        y[0] = Math.Min(bits.Read(valueBits), range - 1);
        y[1] = Math.Min(bits.Read(valueBits), range - 1);
        int at = 2;
        foreach (var partition in partitions)
        {
            int subclasses = partition.MasterBook?.Read(ref bits) ?? 0;
            for (int i = 0; i < partition.Dimensions; i++, subclasses >>= partition.SubclassBits)
                y[at++] = partition.SubclassBooks[subclasses & partition.SubclassBooks.Length - 1]?.Read(ref bits) ?? 0;
        }
        if (bits.IsPastEnd) return false;
        UnwrapPoints(y);
        return true;
    }

    // Each point is stored as its distance from the line between its neighbors: up and down alternate as long as there is room for both.
    void UnwrapPoints(Span<int> y)
    {
        Span<bool> isBend = stackalloc bool[MaxPoints];
        isBend.Clear();
        isBend[0] = isBend[1] = true;
        for (int i = 2; i < x.Length; i++)
        {
            int left = below[i], right = above[i], delta = y[i];
            int predicted = y[left] + (y[right] - y[left]) * (x[i] - x[left]) / (x[right] - x[left]);
            int up = range - predicted, room = 2 * Math.Min(up, predicted);
            if (delta >= room) delta = up > predicted ? delta - predicted : up - 1 - delta;
            else delta = (delta & 1) != 0 ? -(delta + 1) / 2 : delta / 2;
            if (y[i] != 0) isBend[left] = isBend[right] = isBend[i] = true;
            y[i] = Math.Clamp(predicted + (y[i] != 0 ? delta : 0), 0, range - 1);
        }
        for (int i = 2; i < x.Length; i++)
            if (!isBend[i]) y[i] = -1;
    }

    public void Apply(ReadOnlySpan<int> y, Span<float> spectrum)
    {
        int from = 0, height = y[0] * multiplier;
        foreach (int point in order.AsSpan(1))
        {
            if (y[point] < 0) continue;
            int next = y[point] * multiplier;
            RenderLine(spectrum, from, x[point], height, next);
            (from, height) = (x[point], next);
        }
        RenderLine(spectrum, from, Math.Max(from, spectrum.Length), height, height);
    }

    static void RenderLine(Span<float> spectrum, int from, int to, int height, int nextHeight)
    {
        int width = to - from, rise = Math.Abs(nextHeight - height), direction = nextHeight < height ? -1 : 1, error = 0;
        for (int i = from; i < Math.Min(to, spectrum.Length); i++)
        {
            spectrum[i] *= inverseDbTable[height];
            for (error += rise; error >= width; error -= width) height += direction;
        }
    }
}
