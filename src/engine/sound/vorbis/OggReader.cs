using System.Buffers.Binary;
using Microsoft.Win32.SafeHandles;

namespace Engine;

/// <summary>Reads a sound's packets from the pages of an Ogg file, and finds the packet for a given frame.</summary>
internal sealed class OggReader : IDisposable
{
    const int HeaderSize = 27, MaxHeaderSize = HeaderSize + 255, Padding = 9;             // bytes
    static readonly uint[] crcTable = [.. Enumerable.Range(0, 256).Select(Crc)];

    byte[]? data;
    SafeFileHandle? file;
    byte[] page = new byte[8192], packet = new byte[2048];
    long dataStart, nextPage;                                                             // file offsets: the first page with sound, the next page
    int segmentCount, segment, offset;                                                    // in the page; a packet's last segment has less than 255 bytes

    public BitReader Packet => new(packet, Length);
    public ReadOnlySpan<byte> Bytes => packet.AsSpan(0, Length);
    public int Length { get; private set; }

    /// <summary>Opens a file in memory, or one that is read piece by piece.</summary>
    public void Open(byte[]? bytes, string? path)
    {
        Dispose();
        data = bytes;
        if (bytes == null) file = File.OpenHandle(path!, share: FileShare.ReadWrite | FileShare.Delete);
        nextPage = segmentCount = segment = 0;
    }

    public void Dispose()
    {
        file?.Dispose();
        (file, data) = (null, null);
    }

    /// <summary>Call after all headers have been read.</summary>
    public void MarkDataStart() => dataStart = nextPage;

    public void ReadPacket()
    {
        Length = 0;
        int size;
        do
        {
            while (segment == segmentCount) ReadPage();
            size = page[HeaderSize + segment++];
            if (packet.Length < Length + size + Padding) Array.Resize(ref packet, packet.Length * 2);
            page.AsSpan(offset, size).CopyTo(packet.AsSpan(Length));
            Length += size;
            offset += size;
        }
        while (size == 255);
        packet.AsSpan(Length, Padding).Clear();
    }

    /// <summary>Makes the last packet that ends at or before this frame the next one to be read. Returns where it ends.</summary>
    public long Seek(long frame)
    {
        long found = dataStart, end = 0;
        for (nextPage = dataStart; ReadPageHeader() is { } size; nextPage += size)
        {
            long last = BinaryPrimitives.ReadInt64LittleEndian(page.AsSpan(6));            // frames up to the last packet that ends on this page
            if (last > frame) break;
            if (last > 0 && FindLastPacket() >= 0) (found, end) = (nextPage, last);
        }
        nextPage = found;
        ReadPage();
        for (int last = end > 0 ? FindLastPacket() : 0; segment < last; segment++) offset += page[HeaderSize + segment];
        return end;
    }

    // Returns the first segment of the last packet that ends on this page, or -1 if it begins on an earlier one.
    int FindLastPacket()
    {
        var sizes = page.AsSpan(HeaderSize, segmentCount);
        int end = sizes.LastIndexOfAnyExcept((byte)255);
        int before = end < 0 ? -1 : sizes[..end].LastIndexOfAnyExcept((byte)255);
        bool isContinued = (page[5] & 1) != 0;
        return end < 0 || before < 0 && isContinued ? -1 : before + 1;
    }

    void ReadPage()
    {
        if (ReadPageHeader() is not { } size) throw new InvalidDataException("the file is truncated");
        if (page.Length < size) Array.Resize(ref page, size);
        if (Read(page.AsSpan(0, size)) < size) throw new InvalidDataException("the file is truncated");
        nextPage += size;
        uint expected = BinaryPrimitives.ReadUInt32LittleEndian(page.AsSpan(22));
        page.AsSpan(22, 4).Clear();
        uint crc = 0;
        foreach (byte value in page.AsSpan(0, size)) crc = crc << 8 ^ crcTable[crc >> 24 ^ value];
        if (crc != expected) throw new InvalidDataException("the checksum of a page is wrong");
    }

    // Returns the length of the next page, or null at the end of the file.
    int? ReadPageHeader()
    {
        int available = Read(page.AsSpan(0, MaxHeaderSize));
        if (available < HeaderSize || available < HeaderSize + page[26]) return null;
        if (!page.AsSpan().StartsWith("OggS"u8)) throw new InvalidDataException("a page does not begin with \"OggS\"");
        (segmentCount, segment, offset) = (page[26], 0, HeaderSize + page[26]);
        int size = offset;
        foreach (byte part in page.AsSpan(HeaderSize, segmentCount)) size += part;
        return size;
    }

    int Read(Span<byte> into)
    {
        if (data == null) return RandomAccess.Read(file!, into, nextPage);
        var rest = data.AsSpan((int)Math.Min(nextPage, data.Length));
        rest = rest[..Math.Min(rest.Length, into.Length)];
        rest.CopyTo(into);
        return rest.Length;
    }

    static uint Crc(int value)
    {
        uint crc = (uint)value << 24;
        for (int i = 0; i < 8; i++) crc = crc << 1 ^ (crc >> 31) * 0x04c11db7;
        return crc;
    }
}
