// Stopping, pausing and discarding requests, and adding callbacks later.
using Vorel.Audio.Voiceovers.Assets;

namespace Vorel.Audio.Voiceovers;

public sealed partial class VoiceoverManager
{
    public void Stop()
    {
        StopAndClear(_activeVoiceovers);
        StopAndClear(_pendingVoiceovers);
        StopAndClear(_queuedVoiceovers);
        StopCurrent();
    }

    void StopAndClear(List<ManagedVoiceover> list)
    {
        foreach (var it in list) it.Stop();
        ClearBufferList(list, false);
    }

    // Cached entries are kept, unless alsoCached is set.
    void ClearBufferList(List<ManagedVoiceover> list, bool alsoCached)
    {
        foreach (var it in list)
        {
            if (it.Resource is { } resource)
            {
                if (alsoCached) _cachedVoiceovers.Remove(resource);
                else if (_cachedVoiceovers.ContainsKey(resource)) continue;
            }
            it.Destroy();
        }
        list.Clear();
    }

    public void Stop(VoiceoverResource? resource)
    {
        if (resource == null)
        {
            Log.Warning("Passed null resource into Stop()");
            return;
        }
        foreach (var it in _activeVoiceovers)
            if (it.Resource == resource) it.Stop();
        Remove(_activeVoiceovers, resource);
        Cancel(resource);
    }

    public void StopCurrent()
    {
        if (_currentVoiceover is not { } it) return;
        it.Stop();
        OnVoiceoverEnded(it, true);
    }

    public void Pause()
    {
        _isPaused = true;
        foreach (var it in _activeVoiceovers.ToArray())
            if (it.AudioSource != null) it.Pause();
    }

    public void Resume()
    {
        _isPaused = false;
        foreach (var it in _activeVoiceovers.ToArray())
            if (it.AudioSource != null) it.Resume();
    }

    public void Cancel(VoiceoverResource? resource)
    {
        CancelDelayed(resource);
        CancelQueued(resource);
    }

    public void CancelDelayed(VoiceoverResource? resource) => Remove(_pendingVoiceovers, resource);
    public void CancelQueued(VoiceoverResource? resource) => Remove(_queuedVoiceovers, resource);

    static void Remove(List<ManagedVoiceover> list, VoiceoverResource? resource)
    {
        if (resource == null) return;
        for (int i = list.Count - 1; i >= 0; i--)
            if (list[i].Resource == resource) list.RemoveAt(i);
    }

    public void ClearDelayed() => ClearBufferList(_pendingVoiceovers, false);
    public void ClearQueued() => ClearBufferList(_queuedVoiceovers, false);

    public void ClearCached()
    {
        foreach (var it in _cachedVoiceovers.Values) it.Destroy();
        _cachedVoiceovers.Clear();
    }

    public void ClearSpecificVOFromCache(VoiceoverResource? resource)
    {
        if (resource != null && _cachedVoiceovers.Remove(resource, out var it)) it.Destroy();
    }

    public void UnloadAllVoiceovers(bool unloadUnusedAssets)
    {
        _currentVoiceover?.Stop();
        _currentVoiceover?.Destroy();
        _currentVoiceover = null;
        ClearBufferList(_discardBuffer, true);
        ClearBufferList(_activeVoiceovers, true);
        ClearBufferList(_pendingVoiceovers, true);
        ClearBufferList(_disabledVoiceovers, true);
        ClearBufferList(_queuedVoiceovers, true);
        ClearCached();
        if (unloadUnusedAssets) Resources.UnloadUnused();
    }

    ManagedVoiceover? FindVoiceoverFromAnyCollection(string? clipName) =>
        Find(_activeVoiceovers, clipName) ?? Find(_pendingVoiceovers, clipName) ?? Find(_queuedVoiceovers, clipName);

    static ManagedVoiceover? Find(List<ManagedVoiceover> list, string? clipName)
    {
        foreach (var it in list)
            if (it.Resource?.AudioClip is { } clip && clip.Name == clipName) return it;
        return null;
    }

    /// <summary>If the line is already over, its end is reported at once, so that nobody waits in vain.</summary>
    public void AddCallback(string clipName, Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null,
        Action<VoiceoverResource?>? onPause = null, Action<VoiceoverResource?>? onResume = null, Action<VoiceoverResource?>? onInterrupt = null)
    {
        if (FindVoiceoverFromAnyCollection(clipName) is not { } request)
        {
            Log.Warning($"The VO: {clipName} is not currently playing, pending, or queued. VO OnEnd fired immediately.");
            onEnd?.Invoke(null);
            return;
        }
        request.OnStart += onStart;
        request.OnEnd += onEnd;
        request.OnPause += onPause;
        request.OnResume += onResume;
        request.OnInterrupt += onInterrupt;
    }

    public void RemoveCallback(string clipName, Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null,
        Action<VoiceoverResource?>? onPause = null, Action<VoiceoverResource?>? onResume = null, Action<VoiceoverResource?>? onInterrupt = null)
    {
        if (FindVoiceoverFromAnyCollection(clipName) is not { } request) return;
        request.OnStart -= onStart;
        request.OnEnd -= onEnd;
        request.OnPause -= onPause;
        request.OnResume -= onResume;
        request.OnInterrupt -= onInterrupt;
    }

    public void ClearCallbacks(VoiceoverResource? resource)
    {
        if (resource == null) throw new ArgumentNullException(nameof(resource));
        if (resource is not VoiceoverResourceCollection group)
        {
            FindVoiceoverFromAnyCollection(resource.Name)?.ClearCallbacks();
            return;
        }
        foreach (var member in group.Voiceovers)
            if (member != null) FindVoiceoverFromAnyCollection(member.Name)?.ClearCallbacks();
    }
}
