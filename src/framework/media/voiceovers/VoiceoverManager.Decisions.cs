// Decides whether a line starts, interrupts, waits or is ignored, what is reported, and what follows its end.
using Vorel.Audio.Voiceovers.Assets;

namespace Vorel.Audio.Voiceovers;

public sealed partial class VoiceoverManager
{
    void ProcessVoiceover(ManagedVoiceover? it)
    {
        if (it?.Resource is not { } resource) return;
        if (_disabledVoiceovers.Contains(it))
        {
            IgnoreVoiceover(it);
            return;
        }
        if (_currentVoiceover is not { IsPlaying: true } current)
        {
            StartVoiceover(it);
            return;
        }
        if (it != current && resource.IsQueueable)
        {
            _queuedVoiceovers.Add(it);
            _previousQueuedVoiceoversCount = _queuedVoiceovers.Count;
            return;
        }
        if (current.Resource is not { } speaking) return;
        if ((resource.Priority > speaking.Priority || it.IsForced) && resource != speaking) InterruptVoiceover(it);
        else IgnoreVoiceover(it);
    }

    void StartVoiceover(ManagedVoiceover it)
    {
        if (it.Resource is RandomVoiceover random) random.Current = random.Next;
        if (it.Resource?.AudioClip == null)
        {
            if (it.Resource is VoiceoverSequence { IsCurrentLast: false } story)          // continue without a part that was not recorded
            {
                story.CurrentIndex++;
                StartVoiceover(it);
                return;
            }
            // A group may have nothing to say right now.
            if (it.Resource is not VoiceoverResourceCollection) Log.Warning($"The voiceover \"{it.Resource?.Name}\" has no clip");
            IgnoreVoiceover(it);
            return;
        }
        // The same line may just have finished playing: it reports its end first.
        if (_activeVoiceovers.Find(other => other == it) is { } heard && !ReferenceEquals(heard, it)) OnVoiceoverEnded(heard, true, goesOn: false);
        _currentVoiceover = it;
        if (!_activeVoiceovers.Contains(it)) _activeVoiceovers.Add(it);
        it.Reset();
        if (_isEnabled) it.Play();
        OnVoiceoverStarted(it);
        if (_isEnabled && it.DisableDuration > 0) DisableVoiceover(it);                   // do not disable a line that nobody heard
    }

    // Queued lines keep waiting: the interrupting one starts at once.
    void InterruptVoiceover(ManagedVoiceover it)
    {
        var current = _currentVoiceover!;
        current.OnInterrupted();
        current.Stop();
        OnVoiceoverEnded(current, true, goesOn: false);
        StartVoiceover(it);
    }

    void OnVoiceoverStarted(ManagedVoiceover it)
    {
        s_voiceoverStarted?.Invoke(it);
        it.OnStarted();
    }

    // Callers that wait for the end are notified at once. Nothing else may be affected, in particular an equal line that is playing.
    void IgnoreVoiceover(ManagedVoiceover it)
    {
        it.OnIgnored();
        OnVoiceoverStarted(it);
        _postPlaybackDelay = it.PostPlaybackDelayDuration;
        ReportEnd(it, goesOn: true);
    }

    void DisableVoiceover(ManagedVoiceover it)
    {
        if (it.Resource is RandomVoiceover { DisableMode: DisableDurationMode.Individual } random)
        {
            if (CreateManagedVoiceover(random.Current, null, null) is not { } member) return;
            it = member;
        }
        if (!_disabledVoiceovers.Contains(it)) _disabledVoiceovers.Add(it);
        if (it.Resource is { } resource) _cachedVoiceovers.TryAdd(resource, it);
    }

    void OnVoiceoverEnded(ManagedVoiceover? it, bool isStopRequested, bool goesOn = true)
    {
        if (it is null) return;
        _postPlaybackDelay = it.PostPlaybackDelayDuration;
        _activeVoiceovers.Remove(it);
        // Removes only this request: another one for the same line still gets its callbacks.
        _pendingVoiceovers.RemoveAll(other => ReferenceEquals(other, it));
        _queuedVoiceovers.RemoveAll(other => ReferenceEquals(other, it));
        if (it.Resource is not { } resource || !_cachedVoiceovers.ContainsKey(resource)) it.Reset();
        if (it == _currentVoiceover) _currentVoiceover = null;

        if (it.Resource is VoiceoverSequence sequence)
        {
            if (sequence.IsCurrentLast) _cachedVoiceovers.Remove(sequence);
            else if (!isStopRequested)
            {
                sequence.CurrentIndex++;
                ProcessVoiceover(it);
                return;
            }
        }
        ReportEnd(it, goesOn);
    }

    void ReportEnd(ManagedVoiceover it, bool goesOn)
    {
        it.OnEnded();
        s_voiceoverEnded?.Invoke(it);
        if (it.Resource is VoiceoverSequence sequence) sequence.Reset();
        if (goesOn) ProcessVoiceoverQueue();
    }

    void ProcessVoiceoverQueue()
    {
        if (_queuedVoiceovers.Count > 0)
        {
            if (IsAnyPlaying() || IsStartDeferred || _postPlaybackDelay > 0) return;      // leave a pause after the last line
            var next = _queuedVoiceovers[0];
            _queuedVoiceovers.RemoveAt(0);
            StartVoiceover(next);
        }
        else if (_previousQueuedVoiceoversCount >= 1)
        {
            _previousQueuedVoiceoversCount = 0;
            _onQueueEmpty?.Invoke();
        }
    }
}
