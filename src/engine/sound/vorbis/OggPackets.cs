using System.Buffers.Binary;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>Takes a sound's packets out of the pages of its file, and finds the one where a moment lies.</summary>
internal sealed class OggPackets : IDisposable
{
    const int Head = 27, LongestHead = Head + 255, Spare = 9;                             // bytes
    static readonly uint[] sums = [.. Enumerable.Range(0, 256).Select(Sum)];

    byte[]? whole;
    SafeFileHandle? file;
    byte[] page = new byte[8192], packet = new byte[2048];
    long start, next;                                                                     // places in the file: the first page with sound, the next page
    int pieces, piece, at;                                                                // of the page: a packet's last piece is shorter than 255 bytes

    public Bits Packet => new(packet, Length);
    public ReadOnlySpan<byte> Bytes => packet.AsSpan(0, Length);
    public int Length { get; private set; }

    /// <summary>A file in memory, or one that is read bit by bit.</summary>
    public void Open(byte[]? bytes, string? path)
    {
        Dispose();
        whole = bytes;
        if (bytes == null) file = File.OpenHandle(path!, share: FileShare.ReadWrite | FileShare.Delete);
        next = pieces = piece = 0;
    }

    public void Dispose()
    {
        file?.Dispose();
        (file, whole) = (null, null);
    }

    /// <summary>To be called when all headers are read.</summary>
    public void Begin() => start = next;

    public void Next()
    {
        Length = 0;
        int size;
        do
        {
            while (piece == pieces) ReadPage();
            size = page[Head + piece++];
            if (packet.Length < Length + size + Spare) Array.Resize(ref packet, packet.Length * 2);
            page.AsSpan(at, size).CopyTo(packet.AsSpan(Length));
            Length += size;
            at += size;
        }
        while (size == 255);
        packet.AsSpan(Length, Spare).Clear();
    }

    /// <summary>The next packet will be the last one that ends before this frame or with it. Tells where it ends.</summary>
    public long GoTo(long frame)
    {
        long found = start, end = 0;
        for (next = start; ReadHead() is { } size; next += size)
        {
            long last = BinaryPrimitives.ReadInt64LittleEndian(page.AsSpan(6));            // frames up to the end of the last packet that ends here
            if (last > frame) break;
            if (last > 0 && LastPacket() >= 0) (found, end) = (next, last);
        }
        next = found;
        ReadPage();
        for (int last = end > 0 ? LastPacket() : 0; piece < last; piece++) at += page[Head + piece];
        return end;
    }

    // The first piece of the last packet that ends on this page, or -1 if it begins on an earlier one.
    int LastPacket()
    {
        var sizes = page.AsSpan(Head, pieces);
        int end = sizes.LastIndexOfAnyExcept((byte)255);
        int before = end < 0 ? -1 : sizes[..end].LastIndexOfAnyExcept((byte)255);
        bool isContinued = (page[5] & 1) != 0;
        return end < 0 || before < 0 && isContinued ? -1 : before + 1;
    }

    void ReadPage()
    {
        if (ReadHead() is not { } size) throw new InvalidDataException("the file is cut off");
        if (page.Length < size) Array.Resize(ref page, size);
        if (Read(page.AsSpan(0, size)) < size) throw new InvalidDataException("the file is cut off");
        next += size;
        uint given = BinaryPrimitives.ReadUInt32LittleEndian(page.AsSpan(22));
        page.AsSpan(22, 4).Clear();
        uint sum = 0;
        foreach (byte value in page.AsSpan(0, size)) sum = sum << 8 ^ sums[sum >> 24 ^ value];
        if (sum != given) throw new InvalidDataException("a part of the file is damaged");
    }

    // Tells how long the next page is.
    int? ReadHead()
    {
        int known = Read(page.AsSpan(0, LongestHead));
        if (known < Head || known < Head + page[26]) return null;
        if (!page.AsSpan().StartsWith("OggS"u8)) throw new InvalidDataException("the file is damaged");
        (pieces, piece, at) = (page[26], 0, Head + page[26]);
        int size = at;
        foreach (byte part in page.AsSpan(Head, pieces)) size += part;
        return size;
    }

    int Read(Span<byte> into)
    {
        if (whole == null) return RandomAccess.Read(file!, into, next);
        var rest = whole.AsSpan((int)Math.Min(next, whole.Length));
        rest = rest[..Math.Min(rest.Length, into.Length)];
        rest.CopyTo(into);
        return rest.Length;
    }

    static uint Sum(int value)
    {
        uint sum = (uint)value << 24;
        for (int i = 0; i < 8; i++) sum = sum << 1 ^ (sum >> 31) * 0x04c11db7;
        return sum;
    }
}
