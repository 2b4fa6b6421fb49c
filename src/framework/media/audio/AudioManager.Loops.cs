// Long sounds that are started and stopped by a tag of the caller's own choosing.
using System.Collections;
using Vorel.Types.Coroutines;

namespace Vorel.Audio;

public sealed partial class AudioManager
{
    readonly Dictionary<string, LoopingSFX> _loopingSfXs = [];
    readonly Dictionary<string, StoppableCoroutine> _loopingSFXCoroutines = [];
    readonly List<string> _fadingSfXs = [];
    readonly Stack<LoopingSFX> _restingLoops = [];                                        // hooves fall silent at every leap and begin again
    readonly Stack<Source> _restingSources = [];

    public Dictionary<string, LoopingSFX> LoopingSFXs => _loopingSfXs;

    public void PlayLoopingSFX(string sfxTag, string path, float volume) => PlayLoopingSFX(sfxTag, path, volume, true);
    public void PlayLoopingSFX(string sfxTag, string path, float volume, bool fadeIn) => PlayLoopingSFX(sfxTag, FindSFX(path), volume, fadeIn);
    public void PlayLoopingSFX(string sfxTag, Sound? loopClip, float volume, bool fadeIn) => PlayLoopingSFX(sfxTag, null, loopClip, null, volume, fadeIn);

    public void PlayLoopingSFX(string sfxTag, string? beginPath, string? loopPath, string? endPath, float volume, bool fadeIn) =>
        PlayLoopingSFX(sfxTag, FindSFX(beginPath), FindSFX(loopPath), FindSFX(endPath), volume, fadeIn);

    /// <summary>Faded in, only the loop is heard: begin and end belong to a sound that starts by itself.</summary>
    public void PlayLoopingSFX(string sfxTag, Sound? beginClip, Sound? loopClip, Sound? endClip, float volume, bool fadeIn)
    {
        if (loopClip == null) return;
        if (_loopingSfXs.TryGetValue(sfxTag, out var loop))
        {
            if (!_fadingSfXs.Contains(sfxTag)) Log.Warning($"Can't play the looping SFX, \"{sfxTag}\" already exists in the AudioManager.");      // on its way out it may come back
            if (_isPausedLoopingSFX) return;
            loop.Kill();
        }
        else
        {
            float heard = _isSFXMuted ? 0 : volume;
            if (!_restingLoops.TryPop(out loop)) loop = new();
            loop.Tag = sfxTag;
            loop.Volume = volume;
            (loop.BeginAudioSource, loop.LoopAudioSource, loop.EndAudioSource) = (fadeIn ? null : Part(beginClip, heard), Part(loopClip, heard), fadeIn ? null : Part(endClip, heard));
            loop.LoopAudioSource!.Loops = true;
            _loopingSfXs.Add(sfxTag, loop);
            if (_isPausedLoopingSFX) return;
        }
        if (fadeIn && !_isSFXMuted)
        {
            StartLoopingSFXCoroutine(sfxTag, FadeIn(new() { Tag = sfxTag, Source = loop.LoopAudioSource, EndVolume = volume }));
            return;
        }
        StopLoopingSFXCoroutine(sfxTag);
        loop.Play();
    }

    Source? Part(Sound? clip, float volume)
    {
        if (clip == null) return null;
        if (!_restingSources.TryPop(out var source)) source = Node.Add<Source>();
        source.Bus = BusOf(clip);
        source.Volume = volume;
        source.Pitch = 1;
        source.Loops = false;
        source.Sound = clip;
        return source;
    }

    public void StopLoopingSFX(string sfxTag, bool fadeOut)
    {
        if (!_loopingSfXs.TryGetValue(sfxTag, out var loop) || _fadingSfXs.Contains(sfxTag)) return;
        if (fadeOut && !_isSFXMuted)
        {
            StartLoopingSFXCoroutine(sfxTag, FadeOut(new() { Tag = sfxTag, Source = loop.LoopAudioSource, InitialVolume = loop.Volume, StopOnEnd = true }));
            return;
        }
        loop.Stop();
        if (!loop.IsBusy) RemoveLoopingSFX(sfxTag);
        else StartLoopingSFXCoroutine(sfxTag, RemoveLoopingSFXObject([sfxTag]));
    }

    public void RemoveLoopingSFX(string sfxTag)
    {
        if (!_loopingSfXs.Remove(sfxTag, out var loop)) return;
        StopLoopingSFXCoroutine(sfxTag);
        RemoveParts(loop);
    }

    void RemoveParts(LoopingSFX loop)
    {
        loop.Kill();
        Rest(loop.BeginAudioSource);
        Rest(loop.LoopAudioSource);
        Rest(loop.EndAudioSource);
        (loop.BeginAudioSource, loop.LoopAudioSource, loop.EndAudioSource) = (null, null, null);
        _restingLoops.Push(loop);
    }

    void Rest(Source? source)
    {
        if (source == null) return;
        source.Sound = null;
        _restingSources.Push(source);
    }

    public IEnumerator RemoveLoopingSFXObject(object[] arg)
    {
        string tag = (string)arg[0];
        while (_loopingSfXs.TryGetValue(tag, out var loop) && loop.IsBusy) yield return null;
        RemoveLoopingSFX(tag);
        RemoveLoopingSFXCoroutine(tag);
    }

    public bool IsLoopingSFXPlaying(string sfxName) => _loopingSfXs.ContainsKey(sfxName);
    public void PauseLoopingSFX(string sfxTag) => _loopingSfXs.GetValueOrDefault(sfxTag)?.Pause();
    public void ResumeLoopingSFX(string sfxTag) => _loopingSfXs.GetValueOrDefault(sfxTag)?.Resume();

    public void PauseAllLoopingSFX()
    {
        if (_isPausedLoopingSFX) return;
        _isPausedLoopingSFX = true;
        foreach (var loop in _loopingSfXs.Values) loop.Pause();
    }

    public void ResumeAllLoopingSFX()
    {
        if (!_isPausedLoopingSFX) return;
        _isPausedLoopingSFX = false;
        foreach (var (tag, loop) in _loopingSfXs)
        {
            // One that fades keeps its place on the way.
            if (!_isSFXMuted && !_loopingSFXCoroutines.ContainsKey(tag)) loop.RestoreVolume();
            loop.Resume();
        }
    }

    public void PlayAllLoopingSFX() => ResumeAllLoopingSFX();

    public void StopAllLoopingSFX() => RemoveAllLoopingSFX();

    public void RemoveAllLoopingSFX()
    {
        StopAllLoopingSFXCoroutines();
        foreach (var loop in _loopingSfXs.Values) RemoveParts(loop);
        _loopingSfXs.Clear();
    }

    public void StartLoopingSFXCoroutine(string sfxTag, IEnumerator routine)
    {
        StopLoopingSFXCoroutine(sfxTag);
        var started = this.StartStoppableCoroutine(routine, true);
        // One that was over at once has nothing left to stop.
        if (_loopingSfXs.ContainsKey(sfxTag)) _loopingSFXCoroutines[sfxTag] = started;
    }

    /// <summary>Stopped half way, a fade no longer counts as running: the next stop is heard.</summary>
    public void StopLoopingSFXCoroutine(string sfxTag)
    {
        _fadingSfXs.Remove(sfxTag);
        if (_loopingSFXCoroutines.Remove(sfxTag, out var routine)) routine.Stop();
    }

    public void RemoveLoopingSFXCoroutine(string sfxTag) => _loopingSFXCoroutines.Remove(sfxTag);

    public void RemoveLoopingSFXCoroutine(AudioFadeParams fadeParams)
    {
        if (!string.IsNullOrEmpty(fadeParams.Tag)) RemoveLoopingSFXCoroutine(fadeParams.Tag);
    }

    public void StopAllLoopingSFXCoroutines()
    {
        foreach (var routine in _loopingSFXCoroutines.Values) routine.Stop();
        _loopingSFXCoroutines.Clear();
        _fadingSfXs.Clear();
    }
}
