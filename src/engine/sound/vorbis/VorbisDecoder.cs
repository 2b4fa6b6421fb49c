namespace Engine;

/// <summary>Unpacks a sound block by block, from any frame on. Once it is open it allocates nothing: a ready-made one left 2 MB of garbage a second.</summary>
internal sealed class VorbisDecoder : IDisposable
{
    const int Near = 48000;                                                               // frames that are sooner read through than looked up
    readonly OggPackets packets = new();
    readonly int[][] floors = [new int[Floor.Most], new int[Floor.Most]];
    readonly bool[] isSilent = new bool[2], isEmpty = new bool[2];
    VorbisSetup setup = null!;
    Transform? last;                                                                      // null: nothing yet that the next block could fade into
    float[] spectrum = [], joint = [];
    float[][] waves = [[], []], before = [[], []], block = [[], []];                      // by channel
    int[] kinds = [];

    public long First { get; private set; }                                               // frame of the sound
    public int Count { get; private set; }
    public ReadOnlySpan<float> Left => block[0].AsSpan(0, Count);
    public ReadOnlySpan<float> Right => block[setup.Channels - 1].AsSpan(0, Count);

    /// <summary>A file in memory, or one that is read while it plays.</summary>
    public void Open(byte[]? file, string? path)
    {
        packets.Open(file, path);
        setup = VorbisSetup.Of(packets);
        packets.Begin();
        (First, Count, last) = (0, 0, null);
        int size = setup.Long.Size, both = size * 2;
        if (kinds.Length < setup.Room) kinds = new int[setup.Room];
        if (spectrum.Length >= both) return;
        (spectrum, joint) = (new float[both], new float[both]);
        (waves, before, block) = ([new float[size], new float[size]], [new float[size], new float[size]], [new float[size], new float[size]]);
    }

    public void Dispose() => packets.Dispose();

    /// <summary>Unpacks the block with this frame.</summary>
    public void GoTo(long frame)
    {
        if (frame < First || frame > First + Count + Near) (First, Count, last) = (packets.GoTo(frame), 0, null);
        while (frame >= First + Count) Next();
    }

    void Next()
    {
        First += Count;
        Count = 0;
        packets.Next();
        var bits = packets.Packet;
        if (packets.Length == 0 || bits.ReadFlag()) return;                               // no sound
        var mode = setup.Modes[bits.Read(Bits.For(setup.Modes.Length - 1))];
        var shape = mode.IsLong ? setup.Long : setup.Short;
        if (mode.IsLong) bits.Skip(2);                                                    // how long its neighbours are is seen from themselves
        int size = shape.Size;
        ReadSpectrum(ref bits, mode.Mapping, size);
        for (int i = 0; i < setup.Channels; i++)
        {
            var wave = waves[i].AsSpan(0, size);
            if (isSilent[i]) wave.Clear();
            else shape.Run(spectrum.AsSpan(i * size, size), wave);
            if (last != null) Join(before[i].AsSpan(0, last.Size), wave, last.Size < size ? last.Slope : shape.Slope, block[i]);
        }
        if (last != null) Count = (last.Size + size) / 2;
        last = shape;
        (waves, before) = (before, waves);
    }

    void ReadSpectrum(ref Bits bits, VorbisSetup.Mapping mapping, int size)
    {
        int channels = setup.Channels;
        for (int i = 0; i < channels; i++) isEmpty[i] = isSilent[i] = !mapping.Floors[mapping.PartOf[i]].Read(ref bits, floors[i]);
        foreach (var (strength, side) in mapping.Pairs) isEmpty[strength] = isEmpty[side] = isEmpty[strength] && isEmpty[side];

        var all = spectrum.AsSpan(0, size * channels);
        all.Clear();
        for (int part = 0; part < mapping.Residues.Length; part++)
        {
            int first = Array.IndexOf(mapping.PartOf, part), end = Array.LastIndexOf(mapping.PartOf, part) + 1;
            if (first < 0 || isEmpty.AsSpan(first, end - first).IndexOf(false) < 0) continue;
            var residue = mapping.Residues[part];
            var own = all[(first * size)..(end * size)];
            if (residue.IsJoint && end - first == 2) ReadJoint(ref bits, residue, own);
            else residue.Read(ref bits, own, end - first, isEmpty.AsSpan(first), kinds);
        }
        for (int i = mapping.Pairs.Length - 1; i >= 0; i--)
            Part(all.Slice(mapping.Pairs[i].Strength * size, size), all.Slice(mapping.Pairs[i].Side * size, size));
        for (int i = 0; i < channels; i++)
            if (!isSilent[i]) mapping.Floors[mapping.PartOf[i]].Apply(floors[i], all.Slice(i * size, size));
    }

    void ReadJoint(ref Bits bits, Residue residue, Span<float> both)
    {
        var mixed = joint.AsSpan(0, both.Length);
        mixed.Clear();
        residue.Read(ref bits, mixed, 1, [false], kinds);
        for (int i = 0; i < mixed.Length; i++) both[(i & 1) * (both.Length / 2) + i / 2] = mixed[i];
    }

    // One channel comes as the stronger of both, the other as what is missing to it.
    static void Part(Span<float> strength, Span<float> side)
    {
        for (int i = 0; i < strength.Length; i++)
        {
            float most = strength[i], least = most > 0 ? most - Math.Abs(side[i]) : most + Math.Abs(side[i]);
            (strength[i], side[i]) = side[i] > 0 ? (most, least) : (least, most);
        }
    }

    // Two blocks fade into each other from the middle of one to the middle of the other. Of both only half a wave is kept, the rest mirrors it.
    static void Join(ReadOnlySpan<float> from, ReadOnlySpan<float> to, ReadOnlySpan<float> slope, Span<float> into)
    {
        int half = slope.Length / 2, alone = from.Length / 2 - half, last = alone + slope.Length - 1, other = to.Length - half;
        for (int i = 0; i < alone; i++) into[i] = -from[from.Length / 2 - 1 - i];
        for (int i = 0; i < half; i++)
        {
            float a = to[other + i], b = from[half - 1 - i], rise = slope[i], fall = slope[^(i + 1)];
            into[alone + i] = a * rise - b * fall;
            into[last - i] = -a * fall - b * rise;
        }
        for (int i = 0; i < to.Length / 2 - half; i++) into[last + 1 + i] = -to[other - 1 - i];
    }
}
