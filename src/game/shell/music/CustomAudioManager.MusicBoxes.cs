using Vorel.Audio;

namespace Velmora;

/// <summary>Keeps a music box in the stable in sync with the stable's music: two unrelated tunes would be noise.</summary>
public sealed partial class CustomAudioManager
{
    const string MusicBox = "Decor_MusicBox";
    const float StartTolerance = 0.015f, MaxDrift = 0.1f;                                 // seconds off the beat, at the start and while it plays

    // Repositioned only while muted. Also muted while it is being wound up, and whenever the stable's music is not playing.
    void SyncMusicBoxes()
    {
        if (AudioManager.Current is not { } audio) return;
        var music = audio.PlayingMusicAudioSource;
        bool isAlone = m_JingleIsPlaying || music is not { IsPlaying: true, Sound.Name: STABLE_PATH };
        foreach (var loop in audio.LoopingSFXs.Values)
        {
            if (loop.LoopAudioSource is not { Sound: { } tune } box || !tune.Name.StartsWith(MusicBox, StringComparison.Ordinal)) continue;
            bool isBeside = !isAlone && MathF.Abs(MathF.IEEERemainder(music!.Position - box.Position, tune.Length)) > (box.IsMute ? StartTolerance : MaxDrift);
            if (isBeside && box.IsMute) box.Position = music!.Position % tune.Length;
            box.IsMute = isAlone || isBeside || loop.BeginAudioSource is { IsPlaying: true };
        }
    }
}
