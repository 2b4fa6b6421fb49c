using Vorel.Audio;

namespace Velmora;

/// <summary>Keeps a music box in the stable in sync with the stable's music: two unrelated tunes would be noise.</summary>
public sealed partial class CustomAudioManager
{
    const string MusicBoxPrefix = "Decor_MusicBox";
    const float StartTolerance = 0.015f, MaxDrift = 0.1f;                                 // seconds out of sync, at the start and while it plays

    // Repositioned only while muted. Also muted while it is being wound up, and whenever the stable's music is not playing.
    void SyncMusicBoxes()
    {
        if (AudioManager.Current is not { } audio) return;
        var music = audio.PlayingMusicAudioSource;
        bool isStableMusicOff = m_JingleIsPlaying || music is not { IsPlaying: true, Sound.Name: STABLE_PATH };
        foreach (var (tag, loop) in audio.LoopingSFXs)
        {
            if (!audio.IsLoopingSFXOn(tag)) continue;                                       // a new position would keep it from ending
            if (loop.LoopAudioSource is not { Sound: { } tune } box || !tune.Name.StartsWith(MusicBoxPrefix, StringComparison.Ordinal)) continue;
            bool isOutOfSync = !isStableMusicOff
                && MathF.Abs(MathF.IEEERemainder(music!.Position - box.Position, tune.Length)) > (box.IsMute ? StartTolerance : MaxDrift);
            if (isOutOfSync && box.IsMute) box.Position = music!.Position % tune.Length;
            box.IsMute = isStableMusicOff || isOutOfSync || loop.BeginAudioSource is { IsPlaying: true };
        }
    }
}
