using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>Lays the world, drawn in fewer pixels, under the interface: in a third of the time that a software renderer takes for it, and that one goes on
/// with the next picture meanwhile. Optimized from the first picture on: the runtime's first try would take a hundred times as long.</summary>
sealed unsafe class Underlay
{
    const int Many = 8;                              // pixels at once
    static readonly Vector256<uint> bytes = Vector256.Create(0x00FF00FFu);

    int from, to;                                    // widths that the columns were found for
    int[] columns = [];                              // of the narrow row: the one left of each pixel,
    uint[] parts = [];                               // and how much of the next one it has, of 256, twice
    uint[] upper = [], lower = [];                   // two rows, as wide as the picture
    int upperAt, lowerAt;                            // which ones

    /// <summary>The picture's colours are multiplied by opacity.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal void Lay(uint* world, int w, int h, uint* picture, int width, int height)
    {
        if ((from, to) != (w, width)) Measure(w, width);
        upperAt = lowerAt = -1;
        for (int y = 0; y < height; y++)
        {
            float at = Math.Clamp((y + 0.5f) * h / height - 0.5f, 0, h - 1);
            int row = (int)at, next = Math.Min(row + 1, h - 1);
            if (row == lowerAt) (upper, lower, upperAt, lowerAt) = (lower, upper, lowerAt, upperAt);
            if (row != upperAt) Widen(world + row * w, upper);
            if (next != lowerAt) Widen(world + next * w, lower);
            (upperAt, lowerAt) = (row, next);
            Join(picture + y * width, width, (uint)((at - row) * 256));
        }
    }

    void Measure(int w, int width)
    {
        (from, to) = (w, width);
        int room = (width + Many - 1) / Many * Many;
        (columns, parts, upper, lower) = (new int[room], new uint[room], new uint[room], new uint[room]);
        for (int x = 0; x < room; x++)
        {
            float at = Math.Clamp((x + 0.5f) * w / width - 0.5f, 0, w - 1);
            columns[x] = Math.Min((int)at, w - 2);
            parts[x] = (uint)((at - columns[x]) * 256) * 0x10001;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Widen(uint* row, uint[] into)
    {
        fixed (int* c = columns)
        fixed (uint* p = parts, o = into)
            for (int x = 0; x < into.Length; x += Many)
            {
                uint* a = row + c[x], b = row + c[x + 1], d = row + c[x + 2], e = row + c[x + 3];
                uint* f = row + c[x + 4], g = row + c[x + 5], i = row + c[x + 6], j = row + c[x + 7];
                Mix(Vector256.Create(*a, *b, *d, *e, *f, *g, *i, *j), Vector256.Create(a[1], b[1], d[1], e[1], f[1], g[1], i[1], j[1]),
                    Vector256.Load(p + x)).Store(o + x);
            }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void Join(uint* picture, int width, uint part)
    {
        var share = Vector256.Create(part * 0x10001);
        fixed (uint* a = upper, b = lower)
        {
            int x = 0;
            for (; x + Many <= width; x += Many)
            {
                var top = Vector256.Load(picture + x);
                var low = Mix(Vector256.Load(a + x), Vector256.Load(b + x), share);
                (top == Vector256<uint>.Zero ? low : Over(top, low)).Store(picture + x);
            }
            if (x == width) return;
            uint* rest = stackalloc uint[Many];
            for (int i = x; i < width; i++) rest[i - x] = picture[i];
            Over(Vector256.Load(rest), Mix(Vector256.Load(a + x), Vector256.Load(b + x), share)).Store(rest);
            for (int i = x; i < width; i++) picture[i] = rest[i - x];
        }
    }

    // Two of the four bytes at a time, each with room for eight more bits.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<uint> Mix(Vector256<uint> a, Vector256<uint> b, Vector256<uint> parts)
    {
        Vector256<ushort> much = parts.AsUInt16(), rest = Vector256.Create((ushort)256) - much;
        var even = ((a & bytes).AsUInt16() * rest + (b & bytes).AsUInt16() * much).AsUInt32() >>> 8 & bytes;
        var odd = ((a >>> 8 & bytes).AsUInt16() * rest + (b >>> 8 & bytes).AsUInt16() * much).AsUInt32() & ~bytes;
        return even | odd;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<uint> Over(Vector256<uint> top, Vector256<uint> low)
    {
        var seen = Vector256.Create(255u) - (top >>> 24);
        seen += seen >>> 7;                          // 256: all of it
        return Vector256.AddSaturate(top.AsByte(), Mix(Vector256<uint>.Zero, low, seen | seen << 16).AsByte()).AsUInt32();       // lights add theirs
    }
}
