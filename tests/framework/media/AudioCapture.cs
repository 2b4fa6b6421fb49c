using Engine;

namespace Velmora.Tests;

/// Captures the left channel of the mixer's output. Create it after the game has started.
sealed class AudioCapture
{
    public const int Rate = 48000;
    readonly List<float> samples = [];

    public AudioCapture() => AudioOutput.OnMixed = block =>
    {
        for (int i = 0; i < block.Length; i += 2) samples.Add(block[i]);
    };

    public IReadOnlyList<float> Samples => samples;

    /// Seconds captured so far.
    public float Now => samples.Count / (float)Rate;

    /// Amplitude of a frequency (in Hz) between two times (in seconds).
    public float Level(double frequency, float from, float to)
    {
        int first = (int)(from * Rate), count = Math.Min((int)(to * Rate), samples.Count) - first;
        double sin = 0, cos = 0;
        for (int i = 0; i < count; i++)
        {
            double angle = Math.Tau * frequency * i / Rate;
            sin += samples[first + i] * Math.Sin(angle);
            cos += samples[first + i] * Math.Cos(angle);
        }
        return (float)(2 * Math.Sqrt(sin * sin + cos * cos) / count);
    }

    /// Total time that a frequency was audible since a given time, in steps of 20 ms.
    public float SecondsOf(double frequency, float since = 0, float above = 0.02f)
    {
        int steps = 0;
        for (float t = since; t + 0.02f <= Now; t += 0.02f)
            if (Level(frequency, t, t + 0.02f) > above) steps++;
        return steps * 0.02f;
    }

    public float LargestStep(float from, float to)
    {
        float largest = 0;
        for (int i = (int)(from * Rate) + 1; i < Math.Min((int)(to * Rate), samples.Count); i++)
            largest = Math.Max(largest, Math.Abs(samples[i] - samples[i - 1]));
        return largest;
    }
}
