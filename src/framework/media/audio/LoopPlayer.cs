using Vorel.Types.Coroutines;

namespace Vorel.Audio;

/// <summary>Plays long sounds that are started and stopped by a tag chosen by the caller.</summary>
sealed class LoopPlayer(AudioManager manager)
{
    readonly Dictionary<string, StoppableCoroutine> coroutines = [];
    readonly List<string> stopping = [];                                                  // being stopped: fading out, or playing their end
    readonly Stack<LoopingSFX> loopPool = [];                                             // hoofbeats stop at every jump and start again
    readonly Stack<SoundSource> sourcePool = [];

    public readonly Dictionary<string, LoopingSFX> All = [];
    public bool IsPaused;

    /// <summary>With fadeIn only the loop is heard: the begin and end clips belong to a sound that starts without a fade.</summary>
    public void Play(string tag, Sound? beginClip, Sound loopClip, Sound? endClip, float volume, bool fadeIn)
    {
        if (All.TryGetValue(tag, out var loop))
        {
            // a loop that is being stopped may be restarted without a warning
            if (!stopping.Contains(tag)) Log.Warning($"Can't play the looping SFX, \"{tag}\" already exists in the AudioManager.");
            if (IsPaused) return;
            loop.Kill();
        }
        else
        {
            loop = CreateLoop(tag, fadeIn ? null : beginClip, loopClip, fadeIn ? null : endClip, volume);
            All.Add(tag, loop);
            if (IsPaused) return;
        }
        if (fadeIn && !manager.IsSFXMuted)
        {
            StartCoroutine(tag, manager.FadeIn(new() { Tag = tag, Source = loop.LoopAudioSource, EndVolume = volume }));
            return;
        }
        StopCoroutine(tag);
        if (!manager.IsSFXMuted) loop.RestoreVolume();                                    // a fade may have left it quiet
        loop.Play();
    }

    LoopingSFX CreateLoop(string tag, Sound? begin, Sound loop, Sound? end, float volume)
    {
        float audibleVolume = manager.IsSFXMuted ? 0 : volume;
        if (!loopPool.TryPop(out var loopingSFX)) loopingSFX = new();
        loopingSFX.Tag = tag;
        loopingSFX.Volume = volume;
        loopingSFX.BeginAudioSource = RentSource(begin, audibleVolume);
        loopingSFX.LoopAudioSource = RentSource(loop, audibleVolume);
        loopingSFX.EndAudioSource = RentSource(end, audibleVolume);
        loopingSFX.LoopAudioSource!.Loops = true;
        return loopingSFX;
    }

    SoundSource? RentSource(Sound? clip, float volume)
    {
        if (clip == null) return null;
        if (!sourcePool.TryPop(out var source)) source = manager.Node.Add<SoundSource>();
        source.Bus = AudioManager.BusOf(clip);
        source.Volume = volume;
        source.Pitch = 1;
        source.IsMute = source.Loops = false;
        source.Sound = clip;
        return source;
    }

    public void Stop(string tag, bool fadeOut)
    {
        if (!All.TryGetValue(tag, out var loop) || stopping.Contains(tag)) return;
        if (fadeOut && !manager.IsSFXMuted)
        {
            StartCoroutine(tag, manager.FadeOut(new() { Tag = tag, Source = loop.LoopAudioSource, InitialVolume = loop.Volume, StopOnEnd = true }));
            return;
        }
        if (loop.IsBusy) loop.Stop();                                                     // otherwise its end was already played
        if (!loop.IsBusy) Remove(tag);
        else StartCoroutine(tag, RemoveWhenOver(tag));
    }

    public IEnumerator RemoveWhenOver(string tag)
    {
        MarkStopping(tag);
        while (All.TryGetValue(tag, out var loop) && loop.IsBusy) yield return null;
        Remove(tag);
        UnmarkStopping(tag);
        RemoveCoroutine(tag);
    }

    public void Remove(string tag)
    {
        if (!All.Remove(tag, out var loop)) return;
        StopCoroutine(tag);
        Return(loop);
    }

    public void RemoveAll()
    {
        StopCoroutines();
        foreach (var loop in All.Values) Return(loop);
        All.Clear();
    }

    void Return(LoopingSFX loop)
    {
        loop.Kill();
        Return(loop.BeginAudioSource);
        Return(loop.LoopAudioSource);
        Return(loop.EndAudioSource);
        loop.BeginAudioSource = null;
        loop.LoopAudioSource = null;
        loop.EndAudioSource = null;
        loopPool.Push(loop);
    }

    void Return(SoundSource? source)
    {
        if (source == null) return;
        source.Sound = null;
        sourcePool.Push(source);
    }

    public void PauseAll()
    {
        if (IsPaused) return;
        IsPaused = true;
        foreach (var loop in All.Values) loop.Pause();
    }

    public void ResumeAll()
    {
        if (!IsPaused) return;
        IsPaused = false;
        foreach (var (tag, loop) in All)
        {
            // A loop that is fading keeps its current volume.
            if (!manager.IsSFXMuted && !coroutines.ContainsKey(tag)) loop.RestoreVolume();
            loop.Resume();
        }
    }

    public void Mute(bool mute)
    {
        foreach (var loop in All.Values)
        {
            if (mute) loop.Mute();
            else loop.RestoreVolume();
        }
    }

    public void StartCoroutine(string tag, IEnumerator steps)
    {
        StopCoroutine(tag);
        var started = manager.StartStoppableCoroutine(steps, true);
        // If it has already finished, there is nothing left to stop.
        if (All.ContainsKey(tag)) coroutines[tag] = started;
    }

    /// <summary>An interrupted fade no longer counts as running, so the next stop takes effect.</summary>
    public void StopCoroutine(string tag)
    {
        stopping.Remove(tag);
        if (coroutines.Remove(tag, out var routine)) routine.Stop();
    }

    public void StopCoroutines()
    {
        foreach (var routine in coroutines.Values) routine.Stop();
        coroutines.Clear();
        stopping.Clear();
    }

    /// <summary>Forgets a coroutine that has finished by itself.</summary>
    public void RemoveCoroutine(string tag) => coroutines.Remove(tag);

    public bool IsOn(string tag) => All.ContainsKey(tag) && !stopping.Contains(tag);
    public void MarkStopping(string tag) => stopping.Add(tag);
    public void UnmarkStopping(string tag) => stopping.Remove(tag);
}
