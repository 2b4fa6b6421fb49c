using System.Buffers.Binary;

namespace Velmora.App;

/// <summary>Writes the program's icon in the format of each system: PNG files of several sizes in one.</summary>
static class IconFile
{
    public static byte[] ForWindows(IReadOnlyDictionary<int, byte[]> pictures)
    {
        using var file = new MemoryStream();
        using var to = new BinaryWriter(file);
        foreach (int value in (int[])[0, 1, pictures.Count]) to.Write((ushort)value);
        int at = 6 + 16 * pictures.Count;
        foreach (var (size, picture) in pictures)
        {
            foreach (int value in (int[])[size, size, 0, 0]) to.Write((byte)value);              // 256 is stored as 0
            foreach (int value in (int[])[1, 32]) to.Write((ushort)value);
            foreach (int value in (int[])[picture.Length, at]) to.Write(value);
            at += picture.Length;
        }
        foreach (byte[] picture in pictures.Values) to.Write(picture);
        return file.ToArray();
    }

    public static byte[] ForMac(IReadOnlyDictionary<int, byte[]> pictures)
    {
        (string kind, int size)[] parts = [("icp4", 16), ("icp5", 32), ("ic12", 64), ("ic07", 128), ("ic08", 256), ("ic09", 512)];
        using var file = new MemoryStream();
        Write("icns", 8 + parts.Sum(part => 8 + pictures[part.size].Length));
        foreach (var (kind, size) in parts)
        {
            Write(kind, 8 + pictures[size].Length);
            file.Write(pictures[size]);
        }
        return file.ToArray();

        void Write(string kind, int length)
        {
            Span<byte> number = stackalloc byte[4];
            BinaryPrimitives.WriteInt32BigEndian(number, length);
            file.Write(System.Text.Encoding.ASCII.GetBytes(kind));
            file.Write(number);
        }
    }
}
