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
    int lastHoofOffset = -1;
    bool hadDrums;
    long sampleCount;

    public AudioRecorder(string folder)
    {
        Directory.CreateDirectory(folder);
        tracks = [.. Enum.GetNames<Bus>()
            .Select(bus => new BinaryWriter(File.Create(Path.Combine(folder, bus.ToLowerInvariant() + ".wav"))))];
        foreach (var track in tracks) WriteHeader(track, 0);
        cues = new(Path.Combine(folder, "cues.tsv"));
        AudioOutput.OnBusesMixed = Write;
        VoiceoverManager.VoiceoverStarted += OnVoiceoverStarted;
    }

    void Write(float[][] blocks)
    {
        for (int bus = 0; bus < blocks.Length; bus++)
            foreach (float value in blocks[bus]) tracks[bus].Write((short)(Math.Clamp(value, -1, 1) * short.MaxValue));
        sampleCount += blocks[0].Length;
    }

    // The header of a wave file with this many bytes of samples.
    static void WriteHeader(BinaryWriter writer, int size)
    {
        writer.Write("RIFF"u8);
        writer.Write(36 + size);
        writer.Write("WAVEfmt "u8);
        writer.Write(16);
        writer.Write((short)1);
        writer.Write((short)2);                          // channels
        writer.Write(AudioOutput.SampleRate);
        writer.Write(AudioOutput.SampleRate * 4);
        writer.Write((short)4);
        writer.Write((short)16);
        writer.Write("data"u8);
        writer.Write(size);
    }

    void OnVoiceoverStarted(ManagedVoiceover line)
    {
        if (VoiceoverManager.Instance.IsCurrent(line) && line.Resource?.AudioClip is { } clip) WriteCue("line", clip.Name);
    }

    void WriteCue(string kind, object value) =>
        cues.WriteLine(string.Create(CultureInfo.InvariantCulture, $"{sampleCount / 2.0 / AudioOutput.SampleRate:0.00}\t{kind}\t{value}"));

    /// <summary>Call after each frame. The cue "hooves" tells how many milliseconds the hoofbeats are off the beat of the music.</summary>
    public void Watch()
    {
        if (AudioManager.Current is not { } audio || FlowManager.Current is not { } flow) return;
        if (flow.CurrentView?.Key is { } key && key != view) WriteCue("view", view = key);
        var music = audio.PlayingMusicAudioSource;
        int hoofOffset = -1;
        foreach (var (tag, loop) in audio.LoopingSFXs)
            if (tag.StartsWith("Gallop", StringComparison.Ordinal) && music is { IsPlaying: true }
                && loop.LoopAudioSource is { IsPlaying: true } gallop)
                hoofOffset = (int)MathF.Round(MathF.Abs(MathF.IEEERemainder(gallop.Position - music.Position, PlayerSFXController.StrideTime)) * 1000);
        if (hoofOffset >= 0 && hoofOffset != lastHoofOffset) WriteCue("hooves", hoofOffset);
        lastHoofOffset = hoofOffset;
        bool hasDrums = Node.FindByName("DynHigh")?.Get<SoundSource>() is { IsPlaying: true, Volume: > 0.1f };
        if (hasDrums != hadDrums) WriteCue("drums", hasDrums ? "on" : "off");
        hadDrums = hasDrums;
    }

    public void Dispose()
    {
        VoiceoverManager.VoiceoverStarted -= OnVoiceoverStarted;
        AudioOutput.OnBusesMixed = null;
        cues.Dispose();
        foreach (var track in tracks)
        {
            track.Flush();
            track.BaseStream.Position = 0;
            WriteHeader(track, (int)sampleCount * 2);
            track.Dispose();
        }
    }
}
