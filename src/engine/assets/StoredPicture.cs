using System.IO.Compression;
using System.Runtime.InteropServices;

namespace Engine;

/// A picture that stays in its file until it is drawn. Its colours never enter the managed memory, which would grow with
/// every load and stay large. Who knows early that it will be needed lets a worker unpack it.
sealed unsafe class StoredPicture(string file, int width, int height, Func<Texture> remake)
{
    /// Colours outside the managed memory.
    internal sealed class Colors(int count)
    {
        internal readonly Color32* Start = (Color32*)NativeMemory.Alloc((nuint)count, (nuint)sizeof(Color32));
        internal Span<Color32> All => new(Start, count);
        internal void Free()
        {
            GC.SuppressFinalize(this);
            NativeMemory.Free(Start);
        }
        ~Colors() => NativeMemory.Free(Start);
    }

    System.Threading.Tasks.Task<Colors?>? work;

    /// A worker unpacks it now.
    internal void Fetch() => work ??= System.Threading.Tasks.Task.Run(Unpack);
    internal bool IsHere => work is { IsCompleted: true };

    /// The colours, multiplied by their opacity, bottom row first. Whoever takes them frees them.
    internal Colors Take()
    {
        var colors = work is { } begun ? begun.Result : Unpack();
        work = null;
        if (colors != null) return colors;
        Log.Warning("A stored picture of the game cannot be read and is made again");
        colors = new(width * height);
        remake().Multiplied().CopyTo(colors.All);
        return colors;
    }

    /// Writes the picture at half its size over its own beginning: each colour is the mean of four.
    internal static void Halve(Span<uint> colors, int width, int height)
    {
        const uint bytes = 0x00FF00FF, round = 0x00020002;
        int to = 0;
        for (int y = 0; y + 1 < height; y += 2)
        {
            var low = colors.Slice(y * width, width);
            var high = colors.Slice((y + 1) * width, width);
            for (int x = 0; x + 1 < width; x += 2)
            {
                uint a = low[x], b = low[x + 1], c = high[x], d = high[x + 1];
                uint even = (a & bytes) + (b & bytes) + (c & bytes) + (d & bytes) + round;
                uint odd = (a >> 8 & bytes) + (b >> 8 & bytes) + (c >> 8 & bytes) + (d >> 8 & bytes) + round;
                colors[to++] = even >> 2 & bytes | (odd >> 2 & bytes) << 8;
            }
        }
    }

    Colors? Unpack()
    {
        Colors? colors = null;
        try
        {
            using var packed = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 1 << 16);
            Span<int> head = stackalloc int[3];                  // length; width and height
            packed.ReadExactly(MemoryMarshal.AsBytes(head[..1]));
            using var reader = new ZLibStream(packed, CompressionMode.Decompress);
            reader.ReadExactly(MemoryMarshal.AsBytes(head[1..]));
            if ((head[1], head[2]) != (width, height)) return null;
            colors = new(width * height);
            reader.ReadExactly(MemoryMarshal.AsBytes(colors.All));
            Sum(MemoryMarshal.Cast<Color32, uint>(colors.All));
            return colors;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException or InvalidDataException)
        {
            colors?.Free();
            return null;
        }
    }

    /// Each colour is stored as the difference to its neighbour: soft pictures become small files.
    internal static void Differ(Span<uint> colors)
    {
        for (int i = colors.Length - 1; i > 0; i--)
        {
            uint a = colors[i], b = colors[i - 1];               // four bytes at once, none borrows from the next
            colors[i] = ((a | 0x80808080) - (b & 0x7F7F7F7F)) ^ ((a ^ ~b) & 0x80808080);
        }
    }

    static void Sum(Span<uint> colors)
    {
        uint before = 0;
        foreach (ref uint color in colors)
        {
            uint sum = ((color & 0x7F7F7F7F) + (before & 0x7F7F7F7F)) ^ ((color ^ before) & 0x80808080);
            color = before = sum;
        }
    }
}
