namespace Engine;

public sealed partial class Sound
{
    internal (Sound sound, float start, float volume)[] Parts { get; private init; } = [];

    /// <summary>Combines several sounds, each with its own start time, and fades out at the end: the soundtrack of a video.</summary>
    public static Sound Mix(string name, float seconds, params (Sound sound, float start, float volume)[] parts) =>
        new() { Name = name, SampleRate = Mixer.SampleRate, Channels = 2, SampleCount = (int)(seconds * Mixer.SampleRate), Parts = parts };
}

/// <summary>Mixes the parts while they play.</summary>
internal sealed class MixReader(Sound mix) : IDisposable
{
    const int BlockSize = 256, MaxStep = 4, FadeFrames = 48000;                           // frames; source frames per mixed one; frames
    static readonly float[] scratch = new float[(BlockSize * MaxStep + 4) * 2];

    readonly SampleReader[] readers = Array.ConvertAll(mix.Parts, part =>
    {
        var reader = new SampleReader();
        reader.Open(part.sound);
        return reader;
    });

    public int Read(long at, Span<float> into)
    {
        into = into[..Math.Min(into.Length, BlockSize * 2)];
        into.Clear();
        for (int p = 0; p < readers.Length; p++)
        {
            var (sound, start, volume) = mix.Parts[p];
            double step = Math.Min(MaxStep, sound.SampleRate / (double)mix.SampleRate);
            double position = (at - (int)(start * mix.SampleRate)) * step;
            long first = (long)Math.Floor(position);
            int count = (int)(into.Length / 2 * step) + 4;
            if (first + count <= 0 || first >= sound.SampleCount) continue;
            readers[p].Read(first, count, scratch, loops: false);
            for (int i = 0; i < into.Length; i++) into[i] += scratch[(int)(position - first + i / 2 * step) * 2 + (i & 1)] * volume;
        }
        for (int i = 0; i < into.Length; i++)
            // fades in, too: a tune may start in its middle
            into[i] *= Math.Min(Math.Min(1, (at + i / 2) / (float)BlockSize), (mix.SampleCount - at - i / 2) / (float)FadeFrames);
        return into.Length / 2;
    }

    public void Dispose()
    {
        foreach (var reader in readers) reader.Dispose();
    }
}
