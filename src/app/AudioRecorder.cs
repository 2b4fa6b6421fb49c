using Vorel.Audio;
using Vorel.Audio.Voiceovers;
using Vorel.Flow;

namespace Velmora.App;

/// <summary>Records the sound of a run: a WAV file for each bus, and a list of timed events beside them.</summary>
sealed class AudioRecorder : IDisposable
{
    readonly BinaryWriter[] tracks;
    readonly StreamWriter cues;
    string view = "";
    int hooves = -1;
    bool drives;
    long samples;

    public AudioRecorder(string folder)
    {
        Directory.CreateDirectory(folder);
        tracks = [.. Enum.GetNames<Bus>()
            .Select(bus => new BinaryWriter(File.Create(Path.Combine(folder, bus.ToLowerInvariant() + ".wav"))))];
        foreach (var track in tracks) WriteHeader(track, 0);
        cues = new(Path.Combine(folder, "cues.tsv"));
        AudioOutput.OnBusesMixed = Write;
        VoiceoverManager.VoiceoverStarted += OnLine;
    }

    void Write(float[][] blocks)
    {
        for (int bus = 0; bus < blocks.Length; bus++)
            foreach (float value in blocks[bus]) tracks[bus].Write((short)(Math.Clamp(value, -1, 1) * short.MaxValue));
        samples += blocks[0].Length;
    }

    static void WriteHeader(BinaryWriter to, int size) => SoundEncoder.WriteWaveHeader(to, 2, AudioOutput.SampleRate, size);

    void OnLine(ManagedVoiceover line)
    {
        if (VoiceoverManager.Instance.IsCurrent(line) && line.Resource?.AudioClip is { } said) Note("line", said.Name);
    }

    void Note(string what, object value) =>
        cues.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{samples / 2.0 / AudioOutput.SampleRate:0.00}\t{what}\t{value}"));

    /// <summary>Call after each frame. The cue "hooves" tells how many milliseconds the hoofbeats are off the beat of the music.</summary>
    public void Watch()
    {
        if (AudioManager.Current is not { } audio || FlowManager.Current is not { } flow) return;
        if (flow.CurrentView?.Key is { } here && here != view) Note("view", view = here);
        var music = audio.PlayingMusicAudioSource;
        int off = -1;
        foreach (var (tag, loop) in audio.LoopingSFXs)
            if (tag.StartsWith("Gallop", StringComparison.Ordinal) && music is { IsPlaying: true }
                && loop.LoopAudioSource is { IsPlaying: true } steps)
                off = (int)MathF.Round(MathF.Abs(MathF.IEEERemainder(steps.Position - music.Position, PlayerSFXController.StrideTime)) * 1000);
        if (off >= 0 && off != hooves) Note("hooves", off);
        hooves = off;
        bool drums = Node.FindByName("DynHigh")?.Get<SoundSource>() is { IsPlaying: true, Volume: > 0.1f };
        if (drums != drives) Note("drums", drums ? "on" : "off");
        drives = drums;
    }

    public void Dispose()
    {
        VoiceoverManager.VoiceoverStarted -= OnLine;
        AudioOutput.OnBusesMixed = null;
        cues.Dispose();
        foreach (var track in tracks)
        {
            track.Flush();
            track.BaseStream.Position = 0;
            WriteHeader(track, (int)samples * 2);
            track.Dispose();
        }
    }
}
