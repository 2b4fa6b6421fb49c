namespace Engine;

public sealed partial class Sound
{
    internal (Sound sound, float at, float volume)[] Parts { get; private init; } = [];

    /// <summary>Several sounds laid over each other, each from a moment on, and faded out at the end: the sound of a film.</summary>
    public static Sound Mix(string name, float seconds, params (Sound sound, float at, float volume)[] parts) =>
        new() { Name = name, Rate = Mixer.Rate, Channels = 2, Samples = (int)(seconds * Mixer.Rate), Parts = parts };
}

/// <summary>Lays them over each other while they play.</summary>
internal sealed class MixReader(Sound mix) : IDisposable
{
    const int Portion = 256, Quickest = 4, FadeFrames = 48000;                            // frames; source frames for each mixed one
    static readonly float[] scratch = new float[(Portion * Quickest + 4) * 2];

    readonly SampleReader[] readers = Array.ConvertAll(mix.Parts, part =>
    {
        var reader = new SampleReader();
        reader.Open(part.sound);
        return reader;
    });

    public int Read(long at, Span<float> into)
    {
        into = into[..Math.Min(into.Length, Portion * 2)];
        into.Clear();
        for (int p = 0; p < readers.Length; p++)
        {
            var (sound, start, volume) = mix.Parts[p];
            double step = Math.Min(Quickest, sound.Rate / (double)mix.Rate);
            double place = (at - (int)(start * mix.Rate)) * step;
            long first = (long)Math.Floor(place);
            int count = (int)(into.Length / 2 * step) + 4;
            if (first + count <= 0 || first >= sound.Samples) continue;
            readers[p].Read(first, count, scratch, loops: false);
            for (int i = 0; i < into.Length; i++) into[i] += scratch[(int)(place - first + i / 2 * step) * 2 + (i & 1)] * volume;
        }
        for (int i = 0; i < into.Length; i++)
            into[i] *= Math.Min(Math.Min(1, (at + i / 2) / (float)Portion), (mix.Samples - at - i / 2) / (float)FadeFrames);   // a tune may begin in its middle
        return into.Length / 2;
    }

    public void Dispose()
    {
        foreach (var reader in readers) reader.Dispose();
    }
}
