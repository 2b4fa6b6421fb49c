using Vorel.Audio;

namespace Velmora;

/// <summary>A music box in the stable plays along with the stable's music: two tunes that know nothing of each other are noise.</summary>
public sealed partial class CustomAudioManager
{
    const string MusicBox = "Decor_MusicBox";
    const float Exact = 0.015f, Lost = 0.1f;                                              // seconds beside the beat, when it comes in and while it plays

    // It is moved only while nobody hears it, and not before it is wound up. A jingle has the stage to itself.
    void KeepBoxesInTime()
    {
        if (AudioManager.Current is not { } audio) return;
        var music = audio.PlayingMusicAudioSource;
        bool isAlone = m_JingleIsPlaying || music is not { IsPlaying: true, Sound.Name: STABLE_PATH };
        foreach (var loop in audio.LoopingSFXs.Values)
        {
            if (loop.LoopAudioSource is not { Sound: { } tune } box || !tune.Name.StartsWith(MusicBox, StringComparison.Ordinal)) continue;
            bool isBeside = !isAlone && MathF.Abs(MathF.IEEERemainder(music!.Position - box.Position, tune.Length)) > (box.IsMute ? Exact : Lost);
            if (isBeside && box.IsMute) box.Position = music!.Position % tune.Length;
            box.IsMute = isAlone || isBeside || loop.BeginAudioSource is { IsPlaying: true };
        }
    }
}
