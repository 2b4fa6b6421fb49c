using System.Runtime.InteropServices;

namespace Engine;

/// <summary>Turns a block's frequencies into samples, and holds the window slope on which blocks of this size overlap.</summary>
internal sealed class Mdct
{
    readonly int half;
    readonly Vector2[] twiddles, fftTwiddles;

    public int Size { get; }                                                              // frequencies
    public float[] WindowSlope { get; }

    public Mdct(int size)
    {
        (Size, half) = (size, size / 2);
        twiddles = [.. Enumerable.Range(0, half).Select(i => GetUnitVector((i + 0.125) / size / 2))];
        fftTwiddles = [.. Enumerable.Range(0, half).Select(i => GetUnitVector(i / (double)half))];
        WindowSlope = [.. Enumerable.Range(0, size).Select(i => (float)Math.Sin(Math.PI / 2 * Math.Pow(Math.Sin((i + 0.5) / size * Math.PI / 2), 2)))];

        static Vector2 GetUnitVector(double circles) => new((float)Math.Cos(Math.Tau * circles), (float)Math.Sin(Math.Tau * circles));
    }

    /// <summary>Sums one cosine per frequency. Writes the middle half of the block's
    /// samples, which the rest mirrors. `from` is used as scratch space.</summary>
    public void Inverse(Span<float> from, Span<float> to)
    {
        // An FFT of half as many complex numbers, real parts first, between two rotations. Each vector holds four neighbors.
        for (int i = 0; i < half; i++)
        {
            var (real, imaginary, twiddle) = (from[i * 2], from[^(i * 2 + 1)], twiddles[i]);
            to[i] = real * twiddle.X + imaginary * twiddle.Y;
            to[half + i] = imaginary * twiddle.X - real * twiddle.Y;
        }
        Span<Vector4> current = MemoryMarshal.Cast<float, Vector4>(to), next = MemoryMarshal.Cast<float, Vector4>(from);
        int count = half / 4;
        int stride = 1;
        for (; stride * 4 <= count; stride *= 4)
        {
            Radix4(current, next, stride);
            var swap = current;
            current = next;
            next = swap;
        }
        if (stride < count)
        {
            for (int i = 0; i < current.Length; i++)
                next[i] = (i & stride) == 0 ? current[i] + current[i + stride] : current[i - stride] - current[i];
            current = next;
        }
        if (current == MemoryMarshal.Cast<float, Vector4>(to))
        {
            to.CopyTo(from);
            current = MemoryMarshal.Cast<float, Vector4>(from);
        }
        for (int i = 0; i < count; i++)
        {
            Vector4 a = current[i], b = current[count + i];
            Vector2 once = fftTwiddles[i], twice = fftTwiddles[i * 2], thrice = fftTwiddles[i * 3];
            float r0 = a.X, i0 = b.X;
            float r1 = a.Y * once.X + b.Y * once.Y, i1 = b.Y * once.X - a.Y * once.Y;
            float r2 = a.Z * twice.X + b.Z * twice.Y, i2 = b.Z * twice.X - a.Z * twice.Y;
            float r3 = a.W * thrice.X + b.W * thrice.Y, i3 = b.W * thrice.X - a.W * thrice.Y;
            Put(to, i, r0 + r2 + (r1 + r3), i0 + i2 + (i1 + i3));
            Put(to, i + count, r0 - r2 + (i1 - i3), i0 - i2 - (r1 - r3));
            Put(to, i + count * 2, r0 + r2 - (r1 + r3), i0 + i2 - (i1 + i3));
            Put(to, i + count * 3, r0 - r2 - (i1 - i3), i0 - i2 + (r1 - r3));
        }
    }

    void Put(Span<float> to, int at, float real, float imaginary)
    {
        var twiddle = twiddles[at];
        to[at * 2] = real * twiddle.X + imaginary * twiddle.Y;
        to[^(at * 2 + 1)] = real * twiddle.Y - imaginary * twiddle.X;
    }

    // One radix-4 stage: reads four numbers that lie a quarter of the whole apart, and stores them `stride` from each other.
    void Radix4(ReadOnlySpan<Vector4> from, Span<Vector4> to, int stride)
    {
        int quarter = half / 16;
        ReadOnlySpan<Vector4> real = from[..(quarter * 4)], imaginary = from[(quarter * 4)..];
        Span<Vector4> toReal = to[..(quarter * 4)], toImaginary = to[(quarter * 4)..];
        for (int twiddle = 0, i = 0, k = 0; i < quarter; twiddle += stride * 4, k += stride * 3)
        {
            Vector2 once = fftTwiddles[twiddle], twice = fftTwiddles[twiddle * 2], thrice = fftTwiddles[twiddle * 3];
            for (int end = i + stride; i < end; i++, k++)
            {
                Vector4 a = real[i], b = real[i + quarter], c = real[i + quarter * 2], d = real[i + quarter * 3];
                Vector4 e = imaginary[i], f = imaginary[i + quarter], g = imaginary[i + quarter * 2], h = imaginary[i + quarter * 3];
                toReal[k] = a + c + (b + d);
                toImaginary[k] = e + g + (f + h);
                Put(toReal, toImaginary, k + stride, a - c + (f - h), e - g - (b - d), once);
                Put(toReal, toImaginary, k + stride * 2, a + c - (b + d), e + g - (f + h), twice);
                Put(toReal, toImaginary, k + stride * 3, a - c - (f - h), e - g + (b - d), thrice);
            }
        }

        static void Put(Span<Vector4> toReal, Span<Vector4> toImaginary, int at, Vector4 real, Vector4 imaginary, Vector2 twiddle)
        {
            toReal[at] = real * twiddle.X + imaginary * twiddle.Y;
            toImaginary[at] = imaginary * twiddle.X - real * twiddle.Y;
        }
    }
}
