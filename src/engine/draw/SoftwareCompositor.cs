using System.Runtime.CompilerServices;
using System.Runtime.Intrinsics;

namespace Engine;

/// <summary>Composites the world, rendered in fewer pixels, under the interface. This takes a third of
/// the time that a software renderer needs, which goes on with the next frame meanwhile. Compiled with
/// full optimization at once: the runtime's first tier would take a hundred times as long.</summary>
sealed unsafe class SoftwareCompositor
{
    const int Lanes = 8;                             // pixels per vector
    static readonly Vector256<uint> bytes = Vector256.Create(0x00FF00FFu);

    int sourceWidth, targetWidth;                    // the widths that columns and weights were computed for
    int[] columns = [];                              // for each target pixel, the source pixel to its left,
    uint[] weights = [];                             // and the weight of the next one, of 256, in both halves
    uint[] upper = [], lower = [];                   // two source rows, scaled to the target width
    int upperRow, lowerRow;                          // their numbers

    /// <summary>The overlay has premultiplied alpha, and receives the result.</summary>
    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    internal void Composite(uint* world, int w, int h, uint* overlay, int width, int height)
    {
        if ((sourceWidth, targetWidth) != (w, width)) PrepareColumns(w, width);
        upperRow = lowerRow = -1;
        for (int y = 0; y < height; y++)
        {
            float at = Math.Clamp((y + 0.5f) * h / height - 0.5f, 0, h - 1);
            int row = (int)at, next = Math.Min(row + 1, h - 1);
            if (row == lowerRow) (upper, lower, upperRow, lowerRow) = (lower, upper, lowerRow, upperRow);
            if (row != upperRow) ScaleRow(world + row * w, upper);
            if (next != lowerRow) ScaleRow(world + next * w, lower);
            (upperRow, lowerRow) = (row, next);
            CompositeRow(overlay + y * width, width, (uint)((at - row) * 256));
        }
    }

    void PrepareColumns(int w, int width)
    {
        (sourceWidth, targetWidth) = (w, width);
        int paddedWidth = (width + Lanes - 1) / Lanes * Lanes;
        (columns, weights, upper, lower) = (new int[paddedWidth], new uint[paddedWidth], new uint[paddedWidth], new uint[paddedWidth]);
        for (int x = 0; x < paddedWidth; x++)
        {
            float at = Math.Clamp((x + 0.5f) * w / width - 0.5f, 0, w - 1);
            columns[x] = Math.Min((int)at, w - 2);
            weights[x] = (uint)((at - columns[x]) * 256) * 0x10001;
        }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void ScaleRow(uint* row, uint[] into)
    {
        fixed (int* c = columns)
        fixed (uint* p = weights, o = into)
            for (int x = 0; x < into.Length; x += Lanes)
            {
                uint* a = row + c[x], b = row + c[x + 1], d = row + c[x + 2], e = row + c[x + 3];
                uint* f = row + c[x + 4], g = row + c[x + 5], i = row + c[x + 6], j = row + c[x + 7];
                Lerp(Vector256.Create(*a, *b, *d, *e, *f, *g, *i, *j), Vector256.Create(a[1], b[1], d[1], e[1], f[1], g[1], i[1], j[1]),
                    Vector256.Load(p + x)).Store(o + x);
            }
    }

    [MethodImpl(MethodImplOptions.AggressiveOptimization)]
    void CompositeRow(uint* overlay, int width, uint lowerWeight)
    {
        var weightVector = Vector256.Create(lowerWeight * 0x10001);
        fixed (uint* a = upper, b = lower)
        {
            int x = 0;
            for (; x + Lanes <= width; x += Lanes)
            {
                var top = Vector256.Load(overlay + x);
                var low = Lerp(Vector256.Load(a + x), Vector256.Load(b + x), weightVector);
                (top == Vector256<uint>.Zero ? low : Over(top, low)).Store(overlay + x);
            }
            if (x == width) return;
            uint* rest = stackalloc uint[Lanes];
            for (int i = x; i < width; i++) rest[i - x] = overlay[i];
            Over(Vector256.Load(rest), Lerp(Vector256.Load(a + x), Vector256.Load(b + x), weightVector)).Store(rest);
            for (int i = x; i < width; i++) overlay[i] = rest[i - x];
        }
    }

    // Works on two of the four bytes at a time, each with room for eight more bits.
    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<uint> Lerp(Vector256<uint> a, Vector256<uint> b, Vector256<uint> weightVector)
    {
        Vector256<ushort> weight = weightVector.AsUInt16(), inverse = Vector256.Create((ushort)256) - weight;
        var even = ((a & bytes).AsUInt16() * inverse + (b & bytes).AsUInt16() * weight).AsUInt32() >>> 8 & bytes;
        var odd = ((a >>> 8 & bytes).AsUInt16() * inverse + (b >>> 8 & bytes).AsUInt16() * weight).AsUInt32() & ~bytes;
        return even | odd;
    }

    [MethodImpl(MethodImplOptions.AggressiveInlining)]
    static Vector256<uint> Over(Vector256<uint> top, Vector256<uint> low)
    {
        var transmittance = Vector256.Create(255u) - (top >>> 24);
        transmittance += transmittance >>> 7;        // 255 becomes 256, the full weight
        return Vector256.AddSaturate(top.AsByte(), Lerp(Vector256<uint>.Zero, low, transmittance | transmittance << 16).AsByte()).AsUInt32();  // for additive light
    }
}
