namespace Engine;

/// <summary>What the head of a file says about its packing. Files from one encoder say the same, so they share it.</summary>
internal sealed class VorbisSetup
{
    const int MostKnown = 8;
    static readonly List<VorbisSetup> known = [];

    /// <summary>Which channels belong together, and what each uses.</summary>
    public sealed record Mapping((int Strength, int Side)[] Pairs, int[] PartOf, Floor[] Floors, Residue[] Residues);

    public readonly record struct Mode(bool IsLong, Mapping Mapping);

    readonly byte[] text;
    readonly int sizes;
    public int Channels { get; }
    public Mode[] Modes { get; }
    public Transform Short { get; }
    public Transform Long { get; }
    public int Room { get; }                                                              // for the kinds of parts of all residues

    /// <summary>Reads the first three packets.</summary>
    public static VorbisSetup Of(OggPackets packets)
    {
        packets.Next();
        if (packets.Length < 30 || !packets.Bytes.StartsWith("\u0001vorbis"u8)) throw new InvalidDataException("it is no packed sound");
        int channels = packets.Bytes[11], sizes = packets.Bytes[28];
        packets.Next();
        packets.Next();
        if (!packets.Bytes.StartsWith("\u0005vorbis"u8)) throw new InvalidDataException("its head is damaged");
        lock (known)
        {
            foreach (var one in known)
                if ((one.Channels, one.sizes) == (channels, sizes) && packets.Bytes.SequenceEqual(one.text)) return one;
            var it = new VorbisSetup(packets, channels, sizes);
            if (known.Count == MostKnown) known.RemoveAt(0);
            known.Add(it);
            return it;
        }
    }

    VorbisSetup(OggPackets packets, int channels, int sizes)
    {
        int least = sizes & 15, most = sizes >> 4;
        if (channels is not (1 or 2) || least < 6 || least > most || most > 13) throw new InvalidDataException("its head is damaged");
        text = packets.Bytes.ToArray();
        (Channels, this.sizes) = (channels, sizes);
        (Short, Long) = (new(1 << least - 1), new(1 << most - 1));
        var bits = packets.Packet;
        bits.Skip(7 * 8);
        var books = new Codebook[bits.Read(8) + 1];
        for (int i = 0; i < books.Length; i++) books[i] = new(ref bits);
        for (int i = bits.Read(6); i >= 0; i--) bits.Skip(16);                            // kept free for a future that never came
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
        if (!bits.ReadFlag() || bits.IsOver) throw new InvalidDataException("its head is damaged");
        Room = residues.Max(residue => residue.Room(Long.Size * channels)) * channels;
    }

    Mapping ReadMapping(ref Bits bits, Floor[] floors, Residue[] residues)
    {
        bits.Skip(16);
        int parts = bits.ReadFlag() ? bits.Read(4) + 1 : 1;
        var pairs = new (int strength, int side)[bits.ReadFlag() ? bits.Read(8) + 1 : 0];
        int width = Bits.For(Channels - 1);
        for (int i = 0; i < pairs.Length; i++)
        {
            pairs[i] = (bits.Read(width), bits.Read(width));
            if (pairs[i].strength == pairs[i].side) throw new InvalidDataException("its head is damaged");
        }
        bits.Skip(2);
        int[] partOf = new int[Channels];
        for (int i = 0; i < Channels && parts > 1; i++) partOf[i] = bits.Read(4);
        var (ownFloors, ownResidues) = (new Floor[parts], new Residue[parts]);
        for (int i = 0; i < parts; i++)
        {
            bits.Skip(8);
            (ownFloors[i], ownResidues[i]) = (floors[bits.Read(8)], residues[bits.Read(8)]);
        }
        return new(pairs, partOf, ownFloors, ownResidues);
    }
}
