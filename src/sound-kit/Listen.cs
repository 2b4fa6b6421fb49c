using System.Numerics;

namespace SoundKit;

/// <summary>Measures what an ear would notice in finished sounds, and names whatever stands out.</summary>
static class Listen
{
    /// <summary>Returns a line about a sound: length, loudness, peak, silence at both ends, brightness, and seam or pitch; then what is wrong with it.</summary>
    public static string Report(string name, float[][] sound, string kind, double seconds, double expectedLoudness)
    {
        float[] mono = sound.Length == 1 ? sound[0] : [.. sound[0].Zip(sound[1], (l, r) => (l + r) / 2)];
        double length = mono.Length / (double)Dsp.SampleRate, loudness = Dsp.Loudness(sound), peak = 20 * Math.Log10(sound.Max(c => c.Max(MathF.Abs)) + 1e-9);
        int clippedCount = sound.Sum(CountClipped);
        float floor = mono.Max(MathF.Abs) * 0.004f;
        double head = Math.Max(0, Array.FindIndex(mono, v => MathF.Abs(v) > floor)) / (double)Dsp.SampleRate;
        double tail = (mono.Length - 1 - Array.FindLastIndex(mono, v => MathF.Abs(v) > floor)) / (double)Dsp.SampleRate;
        double seam = kind == "loop" ? sound.Max(Seam) : 0, swing = kind == "loop" ? Swing(mono) : 0, bright = Brightness(mono);
        var (pitch, span, rate) = kind == "voice" ? Speech(mono) : default;

        var problems = new List<string>();
        if (clippedCount > 0) problems.Add($"{clippedCount} clipped samples");
        if (peak > -0.2) problems.Add("peak too high");
        if (kind != "voice" && seconds > 0 && Math.Abs(length - seconds) > Math.Max(0.02, seconds * 0.03)) problems.Add($"length, expected {seconds}");
        if (expectedLoudness < 0 && Math.Abs(loudness - expectedLoudness) > 1.5) problems.Add($"loudness, expected {expectedLoudness}");
        if (kind != "loop" && head > 0.06) problems.Add("silence at the start");
        if (kind != "loop" && tail > Math.Max(0.35, length * 0.2)) problems.Add("silence at the end");      // a long chord may ring out
        if (kind is "once" or "voice" && MathF.Abs(mono[^1]) > 0.003f) problems.Add("ends abruptly");
        if (seam > 1.5) problems.Add("audible seam");
        if (kind == "voice" && length > 1 && (rate is < 2 or > 6.5 || span < 3)) problems.Add("speech rate or pitch range");
        return $"{name,-44} {length,6:0.00} s {loudness,6:0.0} LUFS {peak,5:0.0} dB  head {head,4:0.00} tail {tail,4:0.00}  {bright,5:0} Hz"
            + (kind == "loop" ? $"  seam {seam:0.0} swing {swing:0.0}" : "") + (kind == "voice" ? $"  pitch {pitch:0} span {span:0.0} rate {rate:0.0}" : "")
            + (problems.Count > 0 ? "  << " + string.Join(", ", problems) : "");
    }

    /// <summary>Counts clipped samples: three or more in a row at the ceiling.</summary>
    static int CountClipped(float[] x)
    {
        int count = 0;
        for (int i = 2; i < x.Length; i++)
            if (MathF.Abs(x[i]) > 0.985f && MathF.Abs(x[i - 1]) > 0.985f && MathF.Abs(x[i - 2]) > 0.985f) count++;
        return count;
    }

    /// <summary>Compares the bend at the loop point with the sharpest bends nearby. Well above 1, the seam is audible.</summary>
    public static double Seam(float[] x)
    {
        float At(int i) => x[(i + x.Length) % x.Length];
        float Bend(int i) => MathF.Abs(At(i - 1) - 2 * At(i) + At(i + 1));
        float seam = MathF.Max(Bend(-1), Bend(0)), around = 1e-5f;
        for (int i = 8; i < 4800; i++) around = MathF.Max(around, MathF.Max(Bend(i), Bend(-i)));
        return seam / around;
    }

    /// <summary>How much the loudness varies from second to second, in decibels: music should breathe.</summary>
    static double Swing(float[] x)
    {
        double[] levels = x.Chunk(Dsp.SampleRate).Where(part => part.Length == Dsp.SampleRate)
            .Select(part => 10 * Math.Log10(part.Average(v => (double)v * v) + 1e-9)).ToArray();
        return levels.Length < 2 ? 0 : Math.Sqrt(levels.Average(v => (v - levels.Average()) * (v - levels.Average())));
    }

    /// <summary>Spectral centroid, in Hz.</summary>
    public static double Brightness(float[] x)
    {
        const int size = 4096;
        double sum = 0, weight = 0;
        for (int start = 0; start == 0 || start + size <= x.Length; start += Math.Max(size, x.Length / 24))
        {
            var part = new Complex[size];
            for (int i = 0; i < size && start + i < x.Length; i++) part[i] = x[start + i] * (0.5 - 0.5 * Math.Cos(2 * Math.PI * i / size));
            Dsp.Fft(part);
            for (int k = 1; k < size / 2; k++)
            {
                double power = part[k].Magnitude * part[k].Magnitude;
                sum += power * k * Dsp.SampleRate / size;
                weight += power;
            }
        }
        return sum / Math.Max(weight, 1e-12);
    }

    /// <summary>Median pitch of the voice, its range in semitones (without outliers), and syllables per second while it speaks.</summary>
    static (double Pitch, double Span, double Rate) Speech(float[] x)
    {
        const int step = 480, window = 1600;
        float[] low = Biquad.LowPass(900).Run(x);
        var pitches = new List<double>();
        for (int start = 0; start + window * 2 < low.Length; start += step * 2)
        {
            double power = 0, best = 0;
            int bestLag = 0;
            for (int i = 0; i < window; i++) power += low[start + i] * low[start + i];
            if (power / window < 0.0004) continue;
            for (int lag = Dsp.SampleRate / 480; lag < Dsp.SampleRate / 90; lag += 2)
            {
                double correlation = 0, laggedPower = 0;
                for (int i = 0; i < window; i += 3)
                {
                    correlation += low[start + i] * low[start + i + lag];
                    laggedPower += low[start + i + lag] * low[start + i + lag];
                }
                correlation /= Math.Sqrt(power / 3 * laggedPower + 1e-12);
                if (correlation > best * 1.04) (best, bestLag) = (correlation, lag);
            }
            if (best > 0.8) pitches.Add((double)Dsp.SampleRate / bestLag);
        }
        if (pitches.Count < 4) return default;
        pitches.Sort();
        double span = 12 * Math.Log2(pitches[(int)(pitches.Count * 0.92)] / pitches[(int)(pitches.Count * 0.08)]);

        // syllables are peaks of loudness between 300 and 3000 Hz
        float[] band = Biquad.LowPass(3000).Run(Biquad.HighPass(300).Run(x));
        double[] levels = band.Chunk(step).Select(part => Math.Sqrt(part.Average(v => (double)v * v))).ToArray();
        double[] smoothed = levels.Select((_, i) => levels[Math.Max(0, i - 3)..Math.Min(levels.Length, i + 4)].Average()).ToArray();
        double loudest = smoothed.Max();
        int syllables = 0, speakingSteps = smoothed.Count(v => v > loudest * 0.06);
        double valley = 0, peak = 0;
        foreach (double v in smoothed)
        {
            if (v > peak) peak = v;
            else if (v < peak * 0.72 && peak > loudest * 0.12 && peak > valley * 1.35) { syllables++; valley = peak = v; }
            if (v < valley) valley = peak = v;
        }
        return (pitches[pitches.Count / 2], span, syllables / (speakingSteps / 100.0));
    }
}
