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
        twiddles = [.. Enumerable.Range(0, half).Select(i => Turn((i + 0.125) / size / 2))];
        fftTwiddles = [.. Enumerable.Range(0, half).Select(i => Turn(i / (double)half))];
        WindowSlope = [.. Enumerable.Range(0, size).Select(i => (float)Math.Sin(Math.PI / 2 * Math.Pow(Math.Sin((i + 0.5) / size * Math.PI / 2), 2)))];

        static Vector2 Turn(double circles) => new((float)Math.Cos(Math.Tau * circles), (float)Math.Sin(Math.Tau * circles));
    }

    /// <summary>Sums one cosine per frequency. Writes the middle half of the block's
    /// samples, which the rest mirrors. `from` is used as scratch space.</summary>
    public void Inverse(Span<float> from, Span<float> to)
    {
        // An FFT of half as many complex numbers, real parts first, between two rotations. Each vector holds four neighbors.
        for (int i = 0; i < half; i++)
        {
            var (real, other, turn) = (from[i * 2], from[^(i * 2 + 1)], twiddles[i]);
            to[i] = real * turn.X + other * turn.Y;
            to[half + i] = other * turn.X - real * turn.Y;
        }
        Span<Vector4> done = MemoryMarshal.Cast<float, Vector4>(to), next = MemoryMarshal.Cast<float, Vector4>(from);
        int count = half / 4;
        int apart = 1;
        for (; apart * 4 <= count; apart *= 4)
        {
            Radix4(done, next, apart);
            var last = done;
            done = next;
            next = last;
        }
        if (apart < count)
        {
            for (int i = 0; i < done.Length; i++)
                next[i] = (i & apart) == 0 ? done[i] + done[i + apart] : done[i - apart] - done[i];
            done = next;
        }
        if (done == MemoryMarshal.Cast<float, Vector4>(to))
        {
            to.CopyTo(from);
            done = MemoryMarshal.Cast<float, Vector4>(from);
        }
        for (int i = 0; i < count; i++)
        {
            Vector4 a = done[i], b = done[count + i];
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

    void Put(Span<float> to, int at, float real, float other)
    {
        var turn = twiddles[at];
        to[at * 2] = real * turn.X + other * turn.Y;
        to[^(at * 2 + 1)] = real * turn.Y - other * turn.X;
    }

    // One radix-4 stage: reads four numbers that lie a quarter of the whole apart, and stores them `stride` from each other.
    void Radix4(ReadOnlySpan<Vector4> from, Span<Vector4> to, int apart)
    {
        int quarter = half / 16;
        ReadOnlySpan<Vector4> real = from[..(quarter * 4)], other = from[(quarter * 4)..];
        Span<Vector4> toReal = to[..(quarter * 4)], toOther = to[(quarter * 4)..];
        for (int turn = 0, i = 0, k = 0; i < quarter; turn += apart * 4, k += apart * 3)
        {
            Vector2 once = fftTwiddles[turn], twice = fftTwiddles[turn * 2], thrice = fftTwiddles[turn * 3];
            for (int end = i + apart; i < end; i++, k++)
            {
                Vector4 a = real[i], b = real[i + quarter], c = real[i + quarter * 2], d = real[i + quarter * 3];
                Vector4 e = other[i], f = other[i + quarter], g = other[i + quarter * 2], h = other[i + quarter * 3];
                toReal[k] = a + c + (b + d);
                toOther[k] = e + g + (f + h);
                Put(toReal, toOther, k + apart, a - c + (f - h), e - g - (b - d), once);
                Put(toReal, toOther, k + apart * 2, a + c - (b + d), e + g - (f + h), twice);
                Put(toReal, toOther, k + apart * 3, a - c - (f - h), e - g + (b - d), thrice);
            }
        }

        static void Put(Span<Vector4> toReal, Span<Vector4> toOther, int at, Vector4 real, Vector4 other, Vector2 turn)
        {
            toReal[at] = real * turn.X + other * turn.Y;
            toOther[at] = other * turn.X - real * turn.Y;
        }
    }
}
