namespace Engine;

/// <summary>The decoder setup from a file's headers. Files from one encoder have the same setup, so they share it.</summary>
internal sealed class VorbisSetup
{
    const int MaxCached = 8;
    static readonly List<VorbisSetup> cache = [];

    /// <summary>Which channels are coupled, and the floor and residue of each.</summary>
    public sealed record Mapping((int Magnitude, int Angle)[] Couplings, int[] SubmapOf, Floor[] Floors, Residue[] Residues);

    public readonly record struct Mode(bool IsLong, Mapping Mapping);

    readonly byte[] header;
    readonly int blockSizes;
    public int Channels { get; }
    public Mode[] Modes { get; }
    public Mdct Short { get; }
    public Mdct Long { get; }
    public int PartitionCount { get; }                                                    // the most that any residue needs

    /// <summary>Reads the three header packets.</summary>
    public static VorbisSetup Read(OggReader packets)
    {
        packets.ReadPacket();
        if (packets.Length < 30 || !packets.Bytes.StartsWith("\u0001vorbis"u8)) throw new InvalidDataException("not a Vorbis stream");
        int channels = packets.Bytes[11], sizes = packets.Bytes[28];
        packets.ReadPacket();
        packets.ReadPacket();
        if (!packets.Bytes.StartsWith("\u0005vorbis"u8)) throw new InvalidDataException("damaged header");
        lock (cache)
        {
            foreach (var cached in cache)
                if ((cached.Channels, cached.blockSizes) == (channels, sizes) && packets.Bytes.SequenceEqual(cached.header)) return cached;
            var it = new VorbisSetup(packets, channels, sizes);
            if (cache.Count == MaxCached) cache.RemoveAt(0);
            cache.Add(it);
            return it;
        }
    }

    VorbisSetup(OggReader packets, int channels, int sizes)
    {
        int min = sizes & 15, max = sizes >> 4;
        if (channels is not (1 or 2) || min < 6 || min > max || max > 13) throw new InvalidDataException("neither mono nor stereo, or a damaged header");
        header = packets.Bytes.ToArray();
        (Channels, this.blockSizes) = (channels, sizes);
        (Short, Long) = (new(1 << min - 1), new(1 << max - 1));
        var bits = packets.Packet;
        bits.Skip(7 * 8);
        var books = new Codebook[bits.Read(8) + 1];
        for (int i = 0; i < books.Length; i++) books[i] = new(ref bits);
        for (int i = bits.Read(6); i >= 0; i--) bits.Skip(16);                            // reserved by the format, never used
        var floors = new Floor[bits.Read(6) + 1];
        for (int i = 0; i < floors.Length; i++) floors[i] = new(ref bits, books);
        var residues = new Residue[bits.Read(6) + 1];
        for (int i = 0; i < residues.Length; i++) residues[i] = new(ref bits, books);
        var mappings = new Mapping[bits.Read(6) + 1];
        for (int i = 0; i < mappings.Length; i++) mappings[i] = ReadMapping(ref bits, floors, residues);
        Modes = new Mode[bits.Read(6) + 1];
        for (int i = 0; i < Modes.Length; i++)
        {
            bool isLong = bits.ReadFlag();
            bits.Skip(32);
            Modes[i] = new(isLong, mappings[bits.Read(8)]);
        }
        if (!bits.ReadFlag() || bits.IsPastEnd) throw new InvalidDataException("damaged header");
        PartitionCount = residues.Max(residue => residue.CountPartitions(Long.Size * channels)) * channels;
    }

    Mapping ReadMapping(ref BitReader bits, Floor[] floors, Residue[] residues)
    {
        bits.Skip(16);
        int submapCount = bits.ReadFlag() ? bits.Read(4) + 1 : 1;
        var couplings = new (int magnitude, int angle)[bits.ReadFlag() ? bits.Read(8) + 1 : 0];
        int width = BitReader.BitsFor(Channels - 1);
        for (int i = 0; i < couplings.Length; i++)
        {
            couplings[i] = (bits.Read(width), bits.Read(width));
            if (couplings[i].magnitude == couplings[i].angle) throw new InvalidDataException("damaged header");
        }
        bits.Skip(2);
        int[] submapOf = new int[Channels];
        for (int i = 0; i < Channels && submapCount > 1; i++) submapOf[i] = bits.Read(4);
        var (submapFloors, submapResidues) = (new Floor[submapCount], new Residue[submapCount]);
        for (int i = 0; i < submapCount; i++)
        {
            bits.Skip(8);
            (submapFloors[i], submapResidues[i]) = (floors[bits.Read(8)], residues[bits.Read(8)]);
        }
        return new(couplings, submapOf, submapFloors, submapResidues);
    }
}
