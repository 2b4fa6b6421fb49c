namespace Engine;

/// <summary>How loud each frequency of a block is: straight lines between a few points, in steps of about half a decibel.</summary>
internal sealed class Floor
{
    public const int Most = 2 + 31 * 8;                                                   // points
    static readonly float[] strengths = [.. Enumerable.Range(0, 256).Select(step => (float)Math.Pow(10, (step - 255) * 7 / 256.0))];

    sealed record Kind(int Count, int Bits, Codebook? Choice, Codebook?[] Books);

    readonly Kind[] parts;
    readonly int factor, range;
    readonly int[] x, order;                                                              // places of the points; the points from left to right
    readonly int[] below, above;                                                          // neighbours among the points before

    public Floor(ref Bits bits, Codebook[] books)
    {
        if (bits.Read(16) != 1) throw new InvalidDataException("it is packed in an old way that nobody reads any more");
        int[] kindOf = new int[bits.Read(5)];
        for (int i = 0; i < kindOf.Length; i++) kindOf[i] = bits.Read(4);
        var kinds = new Kind[kindOf.Length == 0 ? 0 : kindOf.Max() + 1];
        for (int i = 0; i < kinds.Length; i++)
        {
            int count = bits.Read(3) + 1, width = bits.Read(2);
            var choice = width > 0 ? books[bits.Read(8)] : null;
            var own = new Codebook?[1 << width];
            for (int k = 0; k < own.Length; k++) own[k] = bits.Read(8) is > 0 and var book ? books[book - 1] : null;
            kinds[i] = new(count, width, choice, own);
        }
        parts = [.. kindOf.Select(kind => kinds[kind])];
        factor = bits.Read(2) + 1;
        range = 255 / factor + 1;
        int size = bits.Read(4);
        List<int> places = [0, 1 << size];
        foreach (var part in parts)
            for (int i = 0; i < part.Count; i++) places.Add(bits.Read(size));
        x = [.. places];
        if (x.Distinct().Count() < x.Length) throw new InvalidDataException("its floors are damaged");
        order = [.. Enumerable.Range(0, x.Length).OrderBy(i => x[i])];
        below = [.. x.Select((place, i) => order.LastOrDefault(other => other < i && x[other] < place))];
        above = [.. x.Select((place, i) => order.FirstOrDefault(other => other < i && x[other] > place))];
    }

    /// <summary>False: this block is silent. Points that lie on the line between their neighbours are marked by -1.</summary>
    public bool Read(ref Bits bits, Span<int> y)
    {
        if (!bits.ReadFlag()) return false;
        int width = Bits.For(range - 1);
        y[0] = Math.Min(bits.Read(width), range - 1);
        y[1] = Math.Min(bits.Read(width), range - 1);
        int at = 2;
        foreach (var part in parts)
        {
            int choice = part.Choice?.Read(ref bits) ?? 0;
            for (int i = 0; i < part.Count; i++, choice >>= part.Bits)
                y[at++] = part.Books[choice & part.Books.Length - 1]?.Read(ref bits) ?? 0;
        }
        if (bits.IsOver) return false;
        Unfold(y);
        return true;
    }

    // Each point says how far it lies from the line between its neighbours: up and down in turn, as long as there is room for both.
    void Unfold(Span<int> y)
    {
        Span<bool> isBend = stackalloc bool[Most];
        isBend.Clear();
        isBend[0] = isBend[1] = true;
        for (int i = 2; i < x.Length; i++)
        {
            int left = below[i], right = above[i], off = y[i];
            int line = y[left] + (y[right] - y[left]) * (x[i] - x[left]) / (x[right] - x[left]);
            int up = range - line, room = 2 * Math.Min(up, line);
            if (off >= room) off = up > line ? off - line : up - 1 - off;
            else off = (off & 1) != 0 ? -(off + 1) / 2 : off / 2;
            if (y[i] != 0) isBend[left] = isBend[right] = isBend[i] = true;
            y[i] = Math.Clamp(line + (y[i] != 0 ? off : 0), 0, range - 1);
        }
        for (int i = 2; i < x.Length; i++)
            if (!isBend[i]) y[i] = -1;
    }

    public void Apply(ReadOnlySpan<int> y, Span<float> spectrum)
    {
        int from = 0, height = y[0] * factor;
        foreach (int point in order.AsSpan(1))
        {
            if (y[point] < 0) continue;
            int next = y[point] * factor;
            Line(spectrum, from, x[point], height, next);
            (from, height) = (x[point], next);
        }
        Line(spectrum, from, Math.Max(from, spectrum.Length), height, height);
    }

    static void Line(Span<float> spectrum, int from, int to, int height, int next)
    {
        int width = to - from, rise = Math.Abs(next - height), way = next < height ? -1 : 1, rest = 0;
        for (int i = from; i < Math.Min(to, spectrum.Length); i++)
        {
            spectrum[i] *= strengths[height];
            for (rest += rise; rest >= width; rest -= width) height += way;
        }
    }
}
