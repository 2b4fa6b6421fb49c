using Vorel.Audio;

namespace Velmora;

/// <summary>A music box in the room plays along with the room's music: two tunes that know nothing of each other are noise.</summary>
public sealed partial class CustomAudioManager
{
    const string MusicBox = "Decor_MusicBox";
    const float Exact = 0.015f, Lost = 0.1f;                                              // seconds beside the beat, when it comes in and while it plays

    // It is moved only while nobody hears it, and not before it is wound up. A jingle has the stage to itself.
    void KeepBoxesInTime()
    {
        if (AudioManager.IsInstanceNull) return;
        var music = AudioManager.Instance.PlayingMusicAudioSource;
        foreach (var loop in AudioManager.Instance.LoopingSFXs.Values)
        {
            if (loop.LoopAudioSource is not { Sound: { } tune } box || !tune.Name.StartsWith(MusicBox, StringComparison.Ordinal)) continue;
            float late = music is { IsPlaying: true } ? MathF.IEEERemainder(music.Position - box.Position, tune.Length) : 0;
            bool isBeside = MathF.Abs(late) > (box.IsMute ? Exact : Lost);
            if (isBeside && box.IsMute) box.Position = music!.Position % tune.Length;
            box.IsMute = isBeside || m_JingleIsPlaying || loop.BeginAudioSource is { IsPlaying: true };
        }
    }
}
