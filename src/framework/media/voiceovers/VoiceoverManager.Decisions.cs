// Decides whether a line starts, interrupts, waits or is ignored, what is reported, and what follows its end.
using Vorel.Audio.Voiceovers.Assets;

namespace Vorel.Audio.Voiceovers;

public sealed partial class VoiceoverManager
{
    void ProcessVoiceover(ManagedVoiceover? request)
    {
        if (request?.Resource is not { } resource) return;
        if (_disabledVoiceovers.Contains(request))
        {
            IgnoreVoiceover(request);
            return;
        }
        if (_currentVoiceover is not { IsPlaying: true } current)
        {
            StartVoiceover(request);
            return;
        }
        if (request != current && resource.IsQueueable)
        {
            _queuedVoiceovers.Add(request);
            _previousQueuedVoiceoversCount = _queuedVoiceovers.Count;
            return;
        }
        if (current.Resource is not { } currentResource) return;
        if ((resource.Priority > currentResource.Priority || request.IsForced) && resource != currentResource) InterruptVoiceover(request);
        else IgnoreVoiceover(request);
    }

    void StartVoiceover(ManagedVoiceover request)
    {
        if (request.Resource is RandomVoiceover random) random.Current = random.Next;
        if (request.Resource?.AudioClip == null)
        {
            if (request.Resource is VoiceoverSequence { IsCurrentLast: false } sequence)  // continue without a part that was not recorded
            {
                sequence.CurrentIndex++;
                StartVoiceover(request);
                return;
            }
            // A group may have nothing to say right now.
            if (request.Resource is not VoiceoverResourceCollection) Log.Warning($"The voiceover \"{request.Resource?.Name}\" has no clip");
            IgnoreVoiceover(request);
            return;
        }
        // The same line may just have finished playing: it reports its end first.
        if (_activeVoiceovers.Find(other => other == request) is { } finished && !ReferenceEquals(finished, request))
            OnVoiceoverEnded(finished, true, continueQueue: false);
        _currentVoiceover = request;
        if (!_activeVoiceovers.Contains(request)) _activeVoiceovers.Add(request);
        request.Reset();
        if (_isEnabled) request.Play();
        OnVoiceoverStarted(request);
        if (_isEnabled && request.DisableDuration > 0) DisableVoiceover(request);         // do not disable a line that nobody heard
    }

    // Queued lines keep waiting: the interrupting one starts at once.
    void InterruptVoiceover(ManagedVoiceover request)
    {
        var current = _currentVoiceover!;
        current.OnInterrupted();
        current.Stop();
        OnVoiceoverEnded(current, true, continueQueue: false);
        StartVoiceover(request);
    }

    void OnVoiceoverStarted(ManagedVoiceover request)
    {
        s_voiceoverStarted?.Invoke(request);
        request.OnStarted();
    }

    // Callers that wait for the end are notified at once. Nothing else may be affected, in particular an equal line that is playing.
    void IgnoreVoiceover(ManagedVoiceover request)
    {
        request.OnIgnored();
        OnVoiceoverStarted(request);
        _postPlaybackDelay = request.PostPlaybackDelayDuration;
        ReportEnd(request, continueQueue: true);
    }

    void DisableVoiceover(ManagedVoiceover request)
    {
        if (request.Resource is RandomVoiceover { DisableMode: DisableDurationMode.Individual } random)
        {
            if (CreateManagedVoiceover(random.Current, null, null) is not { } member) return;
            request = member;
        }
        if (!_disabledVoiceovers.Contains(request)) _disabledVoiceovers.Add(request);
        if (request.Resource is { } resource) _cachedVoiceovers.TryAdd(resource, request);
    }

    void OnVoiceoverEnded(ManagedVoiceover? request, bool isStopRequested, bool continueQueue = true)
    {
        if (request is null) return;
        _postPlaybackDelay = request.PostPlaybackDelayDuration;
        _activeVoiceovers.Remove(request);
        // Removes only this request: another one for the same line still gets its callbacks.
        _pendingVoiceovers.RemoveAll(other => ReferenceEquals(other, request));
        _queuedVoiceovers.RemoveAll(other => ReferenceEquals(other, request));
        if (request.Resource is not { } resource || !_cachedVoiceovers.ContainsKey(resource)) request.Reset();
        if (request == _currentVoiceover) _currentVoiceover = null;

        if (request.Resource is VoiceoverSequence sequence)
        {
            if (sequence.IsCurrentLast) _cachedVoiceovers.Remove(sequence);
            else if (!isStopRequested)
            {
                sequence.CurrentIndex++;
                ProcessVoiceover(request);
                return;
            }
        }
        ReportEnd(request, continueQueue);
    }

    void ReportEnd(ManagedVoiceover request, bool continueQueue)
    {
        request.OnEnded();
        s_voiceoverEnded?.Invoke(request);
        if (request.Resource is VoiceoverSequence sequence) sequence.Reset();
        if (continueQueue) ProcessVoiceoverQueue();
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
