// Start, interrupt, wait or be ignored; what is reported when, and what follows the end of a line.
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
            if (it.Resource is VoiceoverSequence { IsCurrentLast: false } story)          // it goes on without the part that nobody has recorded
            {
                story.CurrentIndex++;
                StartVoiceover(it);
                return;
            }
            // A group may have nothing to say just now.
            if (it.Resource is not VoiceoverResourceCollection) Log.Warning($"The voiceover \"{it.Resource?.Name}\" has no clip");
            IgnoreVoiceover(it);
            return;
        }
        // The same line may just have been heard out: it reports its end first.
        if (_activeVoiceovers.Find(other => other == it) is { } heard && !ReferenceEquals(heard, it)) OnVoiceoverEnded(heard, true, goesOn: false);
        _currentVoiceover = it;
        if (!_activeVoiceovers.Contains(it)) _activeVoiceovers.Add(it);
        it.Reset();
        if (_isEnabled) it.Play();
        OnVoiceoverStarted(it);
        if (_isEnabled && it.DisableDuration > 0) DisableVoiceover(it);                   // a line that nobody heard does not rest
    }

    // Those who wait in the queue go on waiting: the better one takes the place at once.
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

    // Whoever waits for its end hears of it at once. Nothing else is touched, above all not an equal line that speaks.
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
        // Another request for the same line is not this one: it still gets its answer.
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
            if (IsAnyPlaying() || IsListening || _postPlaybackDelay > 0) return;          // who has just spoken takes breath first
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
