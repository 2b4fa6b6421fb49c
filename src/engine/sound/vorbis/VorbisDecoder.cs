namespace Engine;

/// <summary>Decodes a sound block by block, from any frame on. It reuses its
/// buffers: an off-the-shelf decoder left 2 MB of garbage per second.</summary>
internal sealed class VorbisDecoder : IDisposable
{
    const int SeekThreshold = 48000;                                                      // frames; up to here, decoding is faster than seeking
    readonly OggReader packets = new();
    readonly int[][] floors = [new int[Floor.MaxPoints], new int[Floor.MaxPoints]];
    readonly bool[] isSilent = new bool[2], hasNoResidue = new bool[2];
    VorbisSetup setup = null!;
    Mdct? lastMdct;                                                                       // null: no block yet that the next one could overlap
    float[] spectrum = [], interleaved = [];
    float[][] current = [[], []], previous = [[], []], output = [[], []];                 // per channel
    int[] classes = [];

    public long FirstFrame { get; private set; }                                          // within the sound
    public int FrameCount { get; private set; }
    public ReadOnlySpan<float> Left => output[0].AsSpan(0, FrameCount);
    public ReadOnlySpan<float> Right => output[setup.Channels - 1].AsSpan(0, FrameCount);

    /// <summary>Opens a file in memory, or one that is read while it plays.</summary>
    public void Open(byte[]? file, string? path)
    {
        packets.Open(file, path);
        setup = VorbisSetup.Read(packets);
        packets.MarkDataStart();
        (FirstFrame, FrameCount, lastMdct) = (0, 0, null);
        int size = setup.Long.Size, both = size * 2;
        if (classes.Length < setup.PartitionCount) classes = new int[setup.PartitionCount];
        if (spectrum.Length >= both) return;
        (spectrum, interleaved) = (new float[both], new float[both]);
        (current, previous, output) = ([new float[size], new float[size]], [new float[size], new float[size]], [new float[size], new float[size]]);
    }

    public void Dispose() => packets.Dispose();

    /// <summary>Decodes the block that contains this frame.</summary>
    public void Seek(long frame)
    {
        if (frame < FirstFrame || frame > FirstFrame + FrameCount + SeekThreshold) (FirstFrame, FrameCount, lastMdct) = (packets.Seek(frame), 0, null);
        while (frame >= FirstFrame + FrameCount) DecodeBlock();
    }

    void DecodeBlock()
    {
        FirstFrame += FrameCount;
        FrameCount = 0;
        packets.ReadPacket();
        var bits = packets.Packet;
        if (packets.Length == 0 || bits.ReadFlag()) return;                               // not an audio packet
        var mode = setup.Modes[bits.Read(BitReader.BitsFor(setup.Modes.Length - 1))];
        var mdct = mode.IsLong ? setup.Long : setup.Short;
        if (mode.IsLong) bits.Skip(2);                                                    // the sizes of its neighbors, which are known anyway
        int size = mdct.Size;
        ReadSpectrum(ref bits, mode.Mapping, size);
        for (int i = 0; i < setup.Channels; i++)
        {
            var samples = current[i].AsSpan(0, size);
            if (isSilent[i]) samples.Clear();
            else mdct.Inverse(spectrum.AsSpan(i * size, size), samples);
            if (lastMdct != null) OverlapAdd(previous[i].AsSpan(0, lastMdct.Size), samples,
                lastMdct.Size < size ? lastMdct.WindowSlope : mdct.WindowSlope, output[i]);
        }
        if (lastMdct != null) FrameCount = (lastMdct.Size + size) / 2;
        lastMdct = mdct;
        (current, previous) = (previous, current);
    }

    void ReadSpectrum(ref BitReader bits, VorbisSetup.Mapping mapping, int size)
    {
        int channels = setup.Channels;
        for (int i = 0; i < channels; i++) hasNoResidue[i] = isSilent[i] = !mapping.Floors[mapping.SubmapOf[i]].Read(ref bits, floors[i]);
        foreach (var (magnitude, angle) in mapping.Couplings) hasNoResidue[magnitude] = hasNoResidue[angle] = hasNoResidue[magnitude] && hasNoResidue[angle];

        var all = spectrum.AsSpan(0, size * channels);
        all.Clear();
        for (int submap = 0; submap < mapping.Residues.Length; submap++)
        {
            int first = Array.IndexOf(mapping.SubmapOf, submap), end = Array.LastIndexOf(mapping.SubmapOf, submap) + 1;
            if (first < 0 || hasNoResidue.AsSpan(first, end - first).IndexOf(false) < 0) continue;
            var residue = mapping.Residues[submap];
            var submapSpectrum = all[(first * size)..(end * size)];
            if (residue.IsInterleaved && end - first == 2) ReadInterleaved(ref bits, residue, submapSpectrum);
            else residue.Read(ref bits, submapSpectrum, end - first, hasNoResidue.AsSpan(first), classes);
        }
        for (int i = mapping.Couplings.Length - 1; i >= 0; i--)
            Decouple(all.Slice(mapping.Couplings[i].Magnitude * size, size), all.Slice(mapping.Couplings[i].Angle * size, size));
        for (int i = 0; i < channels; i++)
            if (!isSilent[i]) mapping.Floors[mapping.SubmapOf[i]].Apply(floors[i], all.Slice(i * size, size));
    }

    void ReadInterleaved(ref BitReader bits, Residue residue, Span<float> both)
    {
        var mixed = interleaved.AsSpan(0, both.Length);
        mixed.Clear();
        residue.Read(ref bits, mixed, 1, [false], classes);
        for (int i = 0; i < mixed.Length; i++) both[(i & 1) * (both.Length / 2) + i / 2] = mixed[i];
    }

    // One channel holds the stronger of the two signals, the other the difference to it.
    static void Decouple(Span<float> magnitude, Span<float> angle)
    {
        for (int i = 0; i < magnitude.Length; i++)
        {
            float max = magnitude[i], min = max > 0 ? max - Math.Abs(angle[i]) : max + Math.Abs(angle[i]);
            (magnitude[i], angle[i]) = angle[i] > 0 ? (max, min) : (min, max);
        }
    }

    // Two blocks overlap from the middle of one to the middle of the other. Only half of each block's samples are stored, the rest mirrors them.
    static void OverlapAdd(ReadOnlySpan<float> from, ReadOnlySpan<float> to, ReadOnlySpan<float> slope, Span<float> into)
    {
        int half = slope.Length / 2, overlapStart = from.Length / 2 - half, last = overlapStart + slope.Length - 1, other = to.Length - half;
        for (int i = 0; i < overlapStart; i++) into[i] = -from[from.Length / 2 - 1 - i];
        for (int i = 0; i < half; i++)
        {
            float a = to[other + i], b = from[half - 1 - i], rise = slope[i], fall = slope[^(i + 1)];
            into[overlapStart + i] = a * rise - b * fall;
            into[last - i] = -a * fall - b * rise;
        }
        for (int i = 0; i < to.Length / 2 - half; i++) into[last + 1 + i] = -to[other - 1 - i];
    }
}
