using System.IO.Compression;
using System.Runtime.InteropServices;
using SkiaSharp;

namespace Engine;

/// <summary>An image that is not decoded, or not even painted, until its pixels are needed. They are in native memory, because the managed heap would
/// grow with every load and stay large. If it is known early that the image will be drawn, BeginDecode lets a worker decode it.</summary>
sealed unsafe class LazyImage(int width, int height, Func<bool, LazyImage.Pixels?>? unpack, Func<Color32[]> remake)
{
    /// <summary>Pixels in native memory, with room for mipmaps behind them: what is never written takes no memory.</summary>
    internal sealed class Pixels(int count)
    {
        internal readonly Color32* Start = (Color32*)NativeMemory.Alloc((nuint)count * 2, (nuint)sizeof(Color32));
        internal Span<Color32> All => new(Start, count);
        internal bool IsHalf, HasMipmaps;
        internal void Free()
        {
            GC.SuppressFinalize(this);
            NativeMemory.Free(Start);
        }
        ~Pixels() => NativeMemory.Free(Start);
    }

    System.Threading.Tasks.Task<Pixels?>? decodeTask;

    /// <summary>Lets a worker decode the image now, in the format in which it will be taken. Only while the worker is busy, IsDecoded is false.</summary>
    internal void BeginDecode(bool half, bool mipmaps) =>
        decodeTask ??= unpack == null ? null : BackgroundTasks.Track(System.Threading.Tasks.Task.Run(() => Resample(unpack(half), half, mipmaps)));
    internal bool IsDecoded => decodeTask is not { IsCompleted: false };

    /// <summary>Returns the pixels with premultiplied alpha, bottom row first; if requested, at half size and followed by all mipmaps.
    /// The caller frees them.</summary>
    internal Pixels Take(bool half = false, bool mipmaps = false)
    {
        var colors = decodeTask?.Result;
        decodeTask = null;
        if (colors != null && (colors.IsHalf, colors.HasMipmaps) != (half, mipmaps))     // the window was resized meanwhile
        {
            colors.Free();
            colors = null;
        }
        colors ??= Resample(unpack?.Invoke(half), half, mipmaps);
        if (colors != null) return colors;
        if (unpack != null) Log.Warning("An image cannot be decoded");
        colors = new(width * height);
        try { remake().CopyTo(colors.All); }
        catch (Exception error)
        {
            Log.Error(error);                                                             // else the whole frame would fail here, again and again
            colors.All.Clear();
        }
        return Resample(colors, half, mipmaps)!;
    }

    Pixels? Resample(Pixels? it, bool half, bool mipmaps)
    {
        if (it == null) return null;
        uint* at = (uint*)it.Start;
        if (half && !it.IsHalf) Downsample(at, at, width, height);
        (it.IsHalf, it.HasMipmaps) = (half, mipmaps);
        var (w, h) = half ? (width / 2, height / 2) : (width, height);
        while (mipmaps && (w > 1 || h > 1))
        {
            Downsample(at, at + w * h, w, h);
            at += w * h;
            (w, h) = (Math.Max(w / 2, 1), Math.Max(h / 2, 1));
        }
        return it;
    }

    /// <summary>Halves the size of the image, possibly in place: each pixel is the mean of four.</summary>
    internal static void Downsample(uint* from, uint* to, int width, int height)
    {
        const uint mask = 0x00FF00FF, round = 0x00020002;
        int right = width > 1 ? 1 : 0, up = height > 1 ? 1 : 0;                            // a single row or column stays one
        for (int y = 0; y + up < height; y += 2)
        {
            uint* low = from + y * width, high = low + up * width;
            for (int x = 0; x + right < width; x += 2)
            {
                uint a = low[x], b = low[x + right], c = high[x], d = high[x + right];
                uint even = (a & mask) + (b & mask) + (c & mask) + (d & mask) + round;
                uint odd = (a >> 8 & mask) + (b >> 8 & mask) + (c >> 8 & mask) + (d >> 8 & mask) + round;
                *to++ = even >> 2 & mask | (odd >> 2 & mask) << 8;
            }
        }
    }

    /// <summary>Reads a cache file. At half size, the full image is never in memory: it would take four times as much, for several at once.</summary>
    internal static Pixels? Load(string file, int width, int height, bool half = false)
    {
        Pixels? colors = null;
        try
        {
            using var packed = new FileStream(file, FileMode.Open, FileAccess.Read, FileShare.ReadWrite | FileShare.Delete, 0);
            Span<int> header = stackalloc int[3];                // length; width and height
            packed.ReadExactly(MemoryMarshal.AsBytes(header[..1]));
            using var reader = new ZLibStream(packed, CompressionMode.Decompress);
            reader.ReadExactly(MemoryMarshal.AsBytes(header[1..]));
            if ((header[1], header[2]) != (width, height)) return null;
            colors = new(half ? width / 2 * (height / 2) : width * height) { IsHalf = half };
            uint previous = 0;
            if (half)
            {
                uint[] rows = new uint[width * 2];
                uint* to = (uint*)colors.Start;
                fixed (uint* two = rows)
                    for (int y = 0; y < height; y += 2, to += width / 2)
                    {
                        ReadDeltas(reader, rows, ref previous);
                        Downsample(two, to, width, 2);
                    }
            }
            else ReadDeltas(reader, MemoryMarshal.Cast<Color32, uint>(colors.All), ref previous);
            AssetCache.ExpectEnd(reader);
            return colors;
        }
        catch (Exception error) when (FileErrors.Is(error) || error is InvalidDataException)
        {
            colors?.Free();
            return null;
        }
    }

    /// <summary>Decodes a PNG or JPEG file.</summary>
    internal static Pixels? Decode(byte[] file, int width, int height)
    {
        using var picture = SKBitmap.Decode(file);
        if (picture == null || (picture.Width, picture.Height) != (width, height)) return null;
        var colors = new Pixels(width * height);
        using var surface = SKSurface.Create(new SKImageInfo(width, height, SKColorType.Rgba8888, SKAlphaType.Premul), (nint)colors.Start, width * 4);
        surface.Canvas.Clear();
        surface.Canvas.Translate(0, height);
        surface.Canvas.Scale(1, -1);
        surface.Canvas.DrawBitmap(picture, 0, 0, SKSamplingOptions.Default);
        surface.Canvas.Flush();
        return colors;
    }

    /// <summary>Stores each pixel as the difference from its neighbor: smooth images become small files.</summary>
    internal static void DeltaEncode(Span<uint> colors)
    {
        for (int i = colors.Length - 1; i > 0; i--)
        {
            uint a = colors[i], b = colors[i - 1];               // subtracts four bytes at once, without borrowing
            colors[i] = ((a | 0x80808080) - (b & 0x7F7F7F7F)) ^ ((a ^ ~b) & 0x80808080);
        }
    }

    static void ReadDeltas(ZLibStream from, Span<uint> colors, ref uint previous)
    {
        from.ReadExactly(MemoryMarshal.AsBytes(colors));
        uint sum = previous;
        foreach (ref uint color in colors) color = sum = ((color & 0x7F7F7F7F) + (sum & 0x7F7F7F7F)) ^ ((color ^ sum) & 0x80808080);
        previous = sum;
    }
}
