using System.Buffers.Binary;

namespace Velmora.App;

/// <summary>Writes the program's icon in the format of each system: PNG files of several sizes in one.</summary>
static class IconFile
{
    public static byte[] ForWindows(IReadOnlyDictionary<int, byte[]> pictures)
    {
        using var file = new MemoryStream();
        using var writer = new BinaryWriter(file);
        foreach (int value in (int[])[0, 1, pictures.Count]) writer.Write((ushort)value);
        int offset = 6 + 16 * pictures.Count;
        foreach (var (size, picture) in pictures)
        {
            foreach (int value in (int[])[size, size, 0, 0]) writer.Write((byte)value);          // 256 is stored as 0
            foreach (int value in (int[])[1, 32]) writer.Write((ushort)value);
            foreach (int value in (int[])[picture.Length, offset]) writer.Write(value);
            offset += picture.Length;
        }
        foreach (byte[] picture in pictures.Values) writer.Write(picture);
        return file.ToArray();
    }

    public static byte[] ForMac(IReadOnlyDictionary<int, byte[]> pictures)
    {
        (string type, int size)[] entries = [("icp4", 16), ("icp5", 32), ("ic12", 64), ("ic07", 128), ("ic08", 256), ("ic09", 512)];
        using var file = new MemoryStream();
        Write("icns", 8 + entries.Sum(entry => 8 + pictures[entry.size].Length));
        foreach (var (type, size) in entries)
        {
            Write(type, 8 + pictures[size].Length);
            file.Write(pictures[size]);
        }
        return file.ToArray();

        void Write(string type, int length)
        {
            Span<byte> number = stackalloc byte[4];
            BinaryPrimitives.WriteInt32BigEndian(number, length);
            file.Write(System.Text.Encoding.ASCII.GetBytes(type));
            file.Write(number);
        }
    }
}
