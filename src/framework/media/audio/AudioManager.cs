// Effects played once, and long sounds that are started and stopped by a tag of the caller's own choosing.
using System.Collections;
using Engine;
using Vorel.Patterns.Singleton;
using Vorel.Types.Coroutines;

namespace Vorel.Audio;

public partial class AudioManager : SingletonComponent<AudioManager>
{
    const float FadeTime = 1;

    readonly Dictionary<string, LoopingSFX> _loopingSfXs = [];
    readonly Dictionary<string, StoppableCoroutine> _loopingSFXCoroutines = [];
    readonly HashSet<string> _fadingSfXs = [];
    Source? effects;

    public void PlaySFX(Sound? clip, float volume = 1)
    {
        if (clip == null) return;
        if (effects == null) effects = Node.Add<Source>();
        effects.PlayOver(clip, volume);
    }

    public bool IsLoopingSFXPlaying(string sfxName) => _loopingSfXs.ContainsKey(sfxName);

    // Faded in, only the loop is heard: begin and end belong to a sound that starts by itself.
    public void PlayLoopingSFX(string sfxTag, Sound? beginClip, Sound? loopClip, Sound? endClip, float volume, bool fadeIn)
    {
        if (loopClip == null) return;
        if (_loopingSfXs.TryGetValue(sfxTag, out var playing))
        {
            Log.Warning($"Can't play the looping SFX, \"{sfxTag}\" already exists in the AudioManager.");
            playing.Kill();
        }
        else
        {
            playing = new(sfxTag, fadeIn ? null : Part(beginClip, volume), Part(loopClip, volume)!, fadeIn ? null : Part(endClip, volume), volume);
            playing.LoopAudioSource.Loops = true;
            _loopingSfXs.Add(sfxTag, playing);
        }
        StopLoopingSFXCoroutine(sfxTag);
        if (fadeIn) StartLoopingSFXCoroutine(sfxTag, Fade(playing, 0, volume, false));
        else playing.Play();
    }

    Source? Part(Sound? clip, float volume)
    {
        if (clip == null) return null;
        var source = Node.Add<Source>();
        source.Sound = clip;
        source.Volume = volume;
        return source;
    }

    public void StopLoopingSFX(string sfxTag, bool fadeOut)
    {
        if (!_loopingSfXs.TryGetValue(sfxTag, out var playing) || _fadingSfXs.Contains(sfxTag)) return;
        if (fadeOut)
        {
            _fadingSfXs.Add(sfxTag);
            StartLoopingSFXCoroutine(sfxTag, Fade(playing, playing.Volume, 0, true));
            return;
        }
        playing.Stop();
        StartLoopingSFXCoroutine(sfxTag, RemoveWhenSilent(playing));
    }

    public void RemoveLoopingSFX(string sfxTag)
    {
        if (!_loopingSfXs.Remove(sfxTag, out var playing)) return;
        StopLoopingSFXCoroutine(sfxTag);
        playing.Kill();
        Destroy(playing.BeginAudioSource);
        Destroy(playing.LoopAudioSource);
        Destroy(playing.EndAudioSource);
    }

    IEnumerator Fade(LoopingSFX playing, float from, float to, bool removes)
    {
        var source = playing.LoopAudioSource;
        source.Volume = from;
        if (!source.IsPlaying) source.Play();
        for (float t = 0; t < 1; t += Time.Delta / FadeTime)
        {
            source.Volume = Maths.Lerp(from, to, t);
            yield return null;
        }
        source.Volume = to;
        if (removes) RemoveLoopingSFX(playing.Tag);
    }

    IEnumerator RemoveWhenSilent(LoopingSFX playing)
    {
        while (playing.IsPlaying) yield return null;
        RemoveLoopingSFX(playing.Tag);
    }

    void StartLoopingSFXCoroutine(string sfxTag, IEnumerator routine)
    {
        StopLoopingSFXCoroutine(sfxTag);
        _loopingSFXCoroutines[sfxTag] = this.StartStoppableCoroutine(routine, true);
    }

    // Stopped half way, a fade no longer counts as running.
    void StopLoopingSFXCoroutine(string sfxTag)
    {
        _fadingSfXs.Remove(sfxTag);
        if (_loopingSFXCoroutines.Remove(sfxTag, out var routine)) routine.Stop();
    }
}

// One long sound: a beginning, a loop, an end.
public class LoopingSFX(string tag, Source? begin, Source loop, Source? end, float volume)
{
    public string Tag { get; set; } = tag;
    public Source? BeginAudioSource { get; set; } = begin;
    public Source LoopAudioSource { get; set; } = loop;
    public Source? EndAudioSource { get; set; } = end;
    public float Volume { get; set; } = volume;

    public bool IsPlaying => LoopAudioSource.IsPlaying || BeginAudioSource is { IsPlaying: true } || EndAudioSource is { IsPlaying: true };

    public void Play()
    {
        if (BeginAudioSource == null) LoopAudioSource.Play();
        else if (!BeginAudioSource.IsPlaying && !LoopAudioSource.IsPlaying)
        {
            BeginAudioSource.Play();
            LoopAudioSource.PlayIn(BeginAudioSource.Sound!.Length);
        }
    }

    public void Stop()
    {
        BeginAudioSource?.Stop();
        LoopAudioSource.Stop();
        if (EndAudioSource is { IsPlaying: false }) EndAudioSource.Play();
    }

    public void Kill()
    {
        BeginAudioSource?.Stop();
        LoopAudioSource.Stop();
        EndAudioSource?.Stop();
    }
}
