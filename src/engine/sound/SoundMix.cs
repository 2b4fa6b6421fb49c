namespace Engine;

public sealed partial class Sound
{
    const int FadeFrames = 48000;                                                         // at the end

    /// <summary>Several sounds laid over each other, each from a moment on: the sound of a film. A worker does the work.</summary>
    public static Sound Mix(string name, float seconds, params (Sound sound, float at, float volume)[] parts)
    {
        var it = new Sound { Name = name, Rate = Mixer.Rate, Channels = 2, Samples = (int)(seconds * Mixer.Rate) };
        it.decoding = Workers.Watch(System.Threading.Tasks.Task.Run(() =>
        {
            it.pcm = Lay(it.Samples, parts);
            it.decoding = null;
        }));
        return it;
    }

    static short[] Lay(int frames, (Sound sound, float at, float volume)[] parts)
    {
        var sum = new float[frames * 2];
        foreach (var (sound, at, volume) in parts)
        {
            sound.WaitUntilReady();
            int first = Math.Clamp((int)(at * Mixer.Rate), 0, frames);
            double step = sound.Rate / (double)Mixer.Rate;
            int needed = (int)Math.Min(sound.Samples, (frames - first) * step);
            var samples = sound.Head(needed);
            for (int i = first; i < frames && (int)((i - first) * step) < needed; i++)
            {
                int from = (int)((i - first) * step) * sound.Channels;
                sum[i * 2] += samples[from] * volume;
                sum[i * 2 + 1] += samples[from + sound.Channels - 1] * volume;
            }
        }
        var pcm = new short[sum.Length];
        for (int i = 0; i < sum.Length; i++)
            pcm[i] = (short)(Math.Clamp(sum[i] * Math.Min(1f, (frames - i / 2) / (float)FadeFrames), -1, 1) * short.MaxValue);
        return pcm;
    }

    // The first samples of a short sound or of a packed piece.
    float[] Head(int frames)
    {
        var samples = new float[frames * Channels];
        if (pcm is { } whole)
        {
            for (int i = 0; i < samples.Length; i++) samples[i] = whole[i] / (float)short.MaxValue;
            return samples;
        }
        if (packed == null && path == null) return samples;
        using var reader = Open();
        int at = 0, read;
        while (at < samples.Length && (read = reader.ReadSamples(samples, at, Math.Min(8192, samples.Length - at))) > 0) at += read;
        return samples;
    }
}
