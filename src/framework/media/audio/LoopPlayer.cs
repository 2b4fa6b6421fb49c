using Vorel.Types.Coroutines;

namespace Vorel.Audio;

/// <summary>Long sounds that are started and stopped by a tag of the caller's own choosing.</summary>
sealed class LoopPlayer(AudioManager home)
{
    readonly Dictionary<string, StoppableCoroutine> routines = [];
    readonly List<string> fading = [];                                                    // on their way out: fading, or ringing out
    readonly Stack<LoopingSFX> restingLoops = [];                                         // hooves fall silent at every leap and begin again
    readonly Stack<Source> restingSources = [];

    public readonly Dictionary<string, LoopingSFX> All = [];
    public bool IsPaused;

    /// <summary>Faded in, only the loop is heard: begin and end belong to a sound that starts by itself.</summary>
    public void Play(string tag, Sound? beginClip, Sound loopClip, Sound? endClip, float volume, bool fadeIn)
    {
        if (All.TryGetValue(tag, out var loop))
        {
            // on its way out it may come back
            if (!fading.Contains(tag)) Log.Warning($"Can't play the looping SFX, \"{tag}\" already exists in the AudioManager.");
            if (IsPaused) return;
            loop.Kill();
        }
        else
        {
            loop = Make(tag, fadeIn ? null : beginClip, loopClip, fadeIn ? null : endClip, volume);
            All.Add(tag, loop);
            if (IsPaused) return;
        }
        if (fadeIn && !home.IsSFXMuted)
        {
            Start(tag, home.FadeIn(new() { Tag = tag, Source = loop.LoopAudioSource, EndVolume = volume }));
            return;
        }
        StopRoutine(tag);
        if (!home.IsSFXMuted) loop.RestoreVolume();                                       // a fade may have left it quiet
        loop.Play();
    }

    LoopingSFX Make(string tag, Sound? begin, Sound loop, Sound? end, float volume)
    {
        float heard = home.IsSFXMuted ? 0 : volume;
        if (!restingLoops.TryPop(out var it)) it = new();
        it.Tag = tag;
        it.Volume = volume;
        it.BeginAudioSource = Part(begin, heard);
        it.LoopAudioSource = Part(loop, heard);
        it.EndAudioSource = Part(end, heard);
        it.LoopAudioSource!.Loops = true;
        return it;
    }

    Source? Part(Sound? clip, float volume)
    {
        if (clip == null) return null;
        if (!restingSources.TryPop(out var source)) source = home.Node.Add<Source>();
        source.Bus = AudioManager.BusOf(clip);
        source.Volume = volume;
        source.Pitch = 1;
        source.IsMute = source.Loops = false;
        source.Sound = clip;
        return source;
    }

    public void Stop(string tag, bool fadeOut)
    {
        if (!All.TryGetValue(tag, out var loop) || fading.Contains(tag)) return;
        if (fadeOut && !home.IsSFXMuted)
        {
            Start(tag, home.FadeOut(new() { Tag = tag, Source = loop.LoopAudioSource, InitialVolume = loop.Volume, StopOnEnd = true }));
            return;
        }
        if (loop.IsBusy) loop.Stop();                                                     // else its end was heard already
        if (!loop.IsBusy) Remove(tag);
        else Start(tag, RemoveWhenOver(tag));
    }

    public IEnumerator RemoveWhenOver(string tag)
    {
        BeginsToFade(tag);
        while (All.TryGetValue(tag, out var loop) && loop.IsBusy) yield return null;
        Remove(tag);
        HasFaded(tag);
        Forget(tag);
    }

    public void Remove(string tag)
    {
        if (!All.Remove(tag, out var loop)) return;
        StopRoutine(tag);
        Rest(loop);
    }

    public void RemoveAll()
    {
        StopRoutines();
        foreach (var loop in All.Values) Rest(loop);
        All.Clear();
    }

    void Rest(LoopingSFX loop)
    {
        loop.Kill();
        Rest(loop.BeginAudioSource);
        Rest(loop.LoopAudioSource);
        Rest(loop.EndAudioSource);
        loop.BeginAudioSource = null;
        loop.LoopAudioSource = null;
        loop.EndAudioSource = null;
        restingLoops.Push(loop);
    }

    void Rest(Source? source)
    {
        if (source == null) return;
        source.Sound = null;
        restingSources.Push(source);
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
            // One that fades keeps its place on the way.
            if (!home.IsSFXMuted && !routines.ContainsKey(tag)) loop.RestoreVolume();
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

    public void Start(string tag, IEnumerator steps)
    {
        StopRoutine(tag);
        var started = home.StartStoppableCoroutine(steps, true);
        // One that was over at once has nothing left to stop.
        if (All.ContainsKey(tag)) routines[tag] = started;
    }

    /// <summary>Stopped half way, a fade no longer counts as running: the next stop is heard.</summary>
    public void StopRoutine(string tag)
    {
        fading.Remove(tag);
        if (routines.Remove(tag, out var routine)) routine.Stop();
    }

    public void StopRoutines()
    {
        foreach (var routine in routines.Values) routine.Stop();
        routines.Clear();
        fading.Clear();
    }

    /// <summary>Its routine came to an end by itself.</summary>
    public void Forget(string tag) => routines.Remove(tag);

    public bool IsOn(string tag) => All.ContainsKey(tag) && !fading.Contains(tag);
    public void BeginsToFade(string tag) => fading.Add(tag);
    public void HasFaded(string tag) => fading.Remove(tag);
}
