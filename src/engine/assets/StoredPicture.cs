using System.IO.Compression;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>A picture that stays in its file, or is not even painted, until somebody needs its colours. Then they lie outside the
/// managed memory, which would grow with every load and stay large. Who knows early that it will be drawn lets a worker unpack it.</summary>
sealed unsafe class StoredPicture(int width, int height, Func<bool, StoredPicture.Colors?>? unpack, Func<Color32[]> remake)
{
    /// <summary>Colours outside the managed memory, with room for smaller copies behind them: where nothing is written, it takes no memory.</summary>
    internal sealed class Colors(int count)
    {
        internal readonly Color32* Start = (Color32*)NativeMemory.Alloc((nuint)count * 2, (nuint)sizeof(Color32));
        internal Span<Color32> All => new(Start, count);
        internal bool IsHalf, HasCopies;
        internal void Free()
        {
            GC.SuppressFinalize(this);
            NativeMemory.Free(Start);
        }
        ~Colors() => NativeMemory.Free(Start);
    }

    System.Threading.Tasks.Task<Colors?>? work;

    /// <summary>A worker unpacks it now, in the form in which it will be taken.</summary>
    internal void Fetch(bool half, bool copies) =>
        work ??= unpack == null ? null : Workers.Watch(System.Threading.Tasks.Task.Run(() => Shape(unpack(half), half, copies)));
    internal bool IsHere => work is not { IsCompleted: false };

    /// <summary>The colours, multiplied by their opacity, bottom row first; at half their size, and with all smaller copies behind them, if wanted.
    /// Whoever takes them frees them.</summary>
    internal Colors Take(bool half = false, bool copies = false)
    {
        var colors = work?.Result;
        work = null;
        if (colors != null && (colors.IsHalf, colors.HasCopies) != (half, copies))       // the window has changed meanwhile
        {
            colors.Free();
            colors = null;
        }
        colors ??= Shape(unpack?.Invoke(half), half, copies);
        if (colors != null) return colors;
        if (unpack != null) Log.Warning("A stored picture cannot be read");
        colors = new(width * height);
        try { remake().CopyTo(colors.All); }
        catch (Exception error)
        {
            Log.Error(error);                                                             // else the whole frame would end here, again and again
            colors.All.Clear();
        }
        return Shape(colors, half, copies)!;
    }

    Colors? Shape(Colors? it, bool half, bool copies)
    {
        if (it == null) return null;
        uint* at = (uint*)it.Start;
        if (half && !it.IsHalf) Halve(at, at, width, height);
        (it.IsHalf, it.HasCopies) = (half, copies);
        var (w, h) = half ? (width / 2, height / 2) : (width, height);
        while (copies && (w > 1 || h > 1))
        {
            Halve(at, at + w * h, w, h);
            at += w * h;
            (w, h) = (Math.Max(w / 2, 1), Math.Max(h / 2, 1));
        }
        return it;
    }

    /// <summary>Writes the picture at half its size, maybe over its own beginning: each colour is the mean of four.</summary>
    internal static void Halve(uint* from, uint* to, int width, int height)
    {
        const uint bytes = 0x00FF00FF, round = 0x00020002;
        int right = width > 1 ? 1 : 0, up = height > 1 ? 1 : 0;                            // a single row or column stays one
        for (int y = 0; y + up < height; y += 2)
        {
            uint* low = from + y * width, high = low + up * width;
            for (int x = 0; x + right < width; x += 2)
            {
                uint a = low[x], b = low[x + right], c = high[x], d = high[x + right];
                uint even = (a & bytes) + (b & bytes) + (c & bytes) + (d & bytes) + round;
                uint odd = (a >> 8 & bytes) + (b >> 8 & bytes) + (c >> 8 & bytes) + (d >> 8 & bytes) + round;
                *to++ = even >> 2 & bytes | (odd >> 2 & bytes) << 8;
            }
        }
    }

    /// <summary>From a file that baking wrote. At half its size a picture is never whole in memory: that would be four times as much, for several at once.</summary>
    internal static Colors? Unpack(string file, int width, int height, bool half = false)
    {
        Colors? colors = null;
        try
        {
            using var packed = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 0);
            Span<int> head = stackalloc int[3];                  // length; width and height
            packed.ReadExactly(MemoryMarshal.AsBytes(head[..1]));
            using var reader = new ZLibStream(packed, CompressionMode.Decompress);
            reader.ReadExactly(MemoryMarshal.AsBytes(head[1..]));
            if ((head[1], head[2]) != (width, height)) return null;
            colors = new(half ? width / 2 * (height / 2) : width * height) { IsHalf = half };
            uint before = 0;
            if (half)
            {
                uint[] rows = new uint[width * 2];
                uint* to = (uint*)colors.Start;
                fixed (uint* two = rows)
                    for (int y = 0; y < height; y += 2, to += width / 2)
                    {
                        Read(reader, rows, ref before);
                        Halve(two, to, width, 2);
                    }
            }
            else Read(reader, MemoryMarshal.Cast<Color32, uint>(colors.All), ref before);
            Baked.End(reader);
            return colors;
        }
        catch (Exception error) when (Refusals.Is(error) || error is InvalidDataException)
        {
            colors?.Free();
            return null;
        }
    }

    /// <summary>From a PNG or JPEG file.</summary>
    internal static Colors? Decode(byte[] file, int width, int height)
    {
        using var picture = SKBitmap.Decode(file);
        if (picture == null || (picture.Width, picture.Height) != (width, height)) return null;
        var colors = new Colors(width * height);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)colors.Start, width * 4);
        surface.Canvas.Clear();
        surface.Canvas.Translate(0, height);
        surface.Canvas.Scale(1, -1);
        surface.Canvas.DrawBitmap(picture, 0, 0, SKSamplingOptions.Default);
        surface.Canvas.Flush();
        return colors;
    }

    /// <summary>Each colour is stored as the difference to its neighbour: soft pictures become small files.</summary>
    internal static void Differ(Span<uint> colors)
    {
        for (int i = colors.Length - 1; i > 0; i--)
        {
            uint a = colors[i], b = colors[i - 1];               // four bytes at once, none borrows from the next
            colors[i] = ((a | 0x80808080) - (b & 0x7F7F7F7F)) ^ ((a ^ ~b) & 0x80808080);
        }
    }

    static void Read(ZLibStream from, Span<uint> colors, ref uint before)
    {
        from.ReadExactly(MemoryMarshal.AsBytes(colors));
        uint sum = before;
        foreach (ref uint color in colors) color = sum = ((color & 0x7F7F7F7F) + (sum & 0x7F7F7F7F)) ^ ((color ^ sum) & 0x80808080);
        before = sum;
    }
}
