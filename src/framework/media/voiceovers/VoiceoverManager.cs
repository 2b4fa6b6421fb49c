// Who may speak, and when. Here: requests and the steps of each frame. All times are those of the mixer's clock.
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Patterns.Singleton;

namespace Vorel.Audio.Voiceovers;

public sealed partial class VoiceoverManager : SingletonComponent<VoiceoverManager>
{
    static Source? s_defaultAudioSource;
    static Action<ManagedVoiceover>? s_voiceoverStarted, s_voiceoverEnded;

    // Voiceovers count as the same when their resources are equal.
    readonly Dictionary<VoiceoverResource, ManagedVoiceover> _cachedVoiceovers = [];
    readonly List<ManagedVoiceover> _discardBuffer = [], _activeVoiceovers = [], _pendingVoiceovers = [], _disabledVoiceovers = [], _queuedVoiceovers = [];
    ManagedVoiceover? _currentVoiceover;
    Action? _onQueueEmpty;
    bool _isEnabled = true, _isPaused, _isPausedOnAction;
    double _deltaDspTime, _dspTime, _previousDspTime;
    float _postPlaybackDelay;
    int _previousQueuedVoiceoversCount, visit;

    static VoiceoverManager() => Statics.OnReset(() => (s_defaultAudioSource, s_voiceoverStarted, s_voiceoverEnded) = (null, null, null));

    public static event Action<ManagedVoiceover>? VoiceoverStarted { add => s_voiceoverStarted += value; remove => s_voiceoverStarted -= value; }
    public static event Action<ManagedVoiceover>? VoiceoverEnded { add => s_voiceoverEnded += value; remove => s_voiceoverEnded -= value; }
    public event Action? OnQueueEmpty { add => _onQueueEmpty += value; remove => _onQueueEmpty -= value; }

    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }
    public bool IsPaused => _isPaused;
    public float DeltaTime => (float)_deltaDspTime;
    public bool IsPlaying => IsAnyPlaying();

    /// <summary>A fanfare has the stage: nobody begins to speak before it is over.</summary>
    public bool IsListening { get; set; }

    /// <summary>False for a request that gave way: it reports its start all the same.</summary>
    public bool Speaks(ManagedVoiceover it) => ReferenceEquals(it, _currentVoiceover);

    /// <summary>How much longer to show what a line spoke of when voices are off: it ended at once, but the eyes need their time.</summary>
    public float Unheard(VoiceoverResource? line) => _isEnabled ? 0 : line?.PlaybackDuration ?? 0;

    protected override void Initialize()
    {
        base.Initialize();
        Scenes.Arrived += ForgetCache;
        s_defaultAudioSource = AudioManager.Instance?.NarratorAudioSource;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Scenes.Arrived -= ForgetCache;
    }

    void ForgetCache(Scene scene) => _cachedVoiceovers.Clear();

    /// <summary>Never fails: the request ends in start and end, or in ignore, start and end at once.</summary>
    public void Play(VoiceoverResource? resource, Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null,
        Action<VoiceoverResource?>? onPause = null, Action<VoiceoverResource?>? onResume = null, Action<VoiceoverResource?>? onInterrupt = null,
        Action<VoiceoverResource?>? onIgnore = null, Source? audioSource = null, string? localeOverride = null)
    {
        if (CreateManagedVoiceover(resource, audioSource, localeOverride) is not { } it) return;
        it.OnStart = onStart;
        it.OnEnd = onEnd;
        it.OnPause = onPause;
        it.OnResume = onResume;
        it.OnInterrupt = onInterrupt;
        it.OnIgnore = onIgnore;
        if (!_pendingVoiceovers.Contains(it)) _pendingVoiceovers.Add(it);
    }

    // A group keeps its own copy from request to request, so that it knows what it said last.
    ManagedVoiceover? CreateManagedVoiceover(VoiceoverResource? resource, Source? audioSource, string? localeOverride)
    {
        if (resource == null) return null;
        resource.Reset();
        bool isGroup = resource is VoiceoverResourceCollection;
        // While that copy speaks or waits, its callbacks belong to the one who asked first.
        if (!isGroup || !_cachedVoiceovers.TryGetValue(resource, out var it) || Holds(_activeVoiceovers, it) || Holds(_queuedVoiceovers, it))
            it = new ManagedVoiceover(resource, localeOverride);
        if (isGroup) _cachedVoiceovers.TryAdd(resource, it);
        it.AudioSource = audioSource ?? s_defaultAudioSource;
        return it;
    }

    static bool Holds(List<ManagedVoiceover> list, ManagedVoiceover it)
    {
        foreach (var entry in list)
            if (ReferenceEquals(entry, it)) return true;
        return false;
    }

    protected override void OnFrame()
    {
        _dspTime = Speaker.Clock;
        _deltaDspTime = _dspTime - _previousDspTime;
        _previousDspTime = _dspTime;
        if (_isPaused) return;
        float delta = DeltaTime;

        visit++;
        while (Unvisited(_activeVoiceovers) is { } it)
        {
            if (it.AudioSource is not { IsWaiting: true }) it.PlaybackTime += delta;
            if (!_isEnabled) it.Stop();
            if (!_isEnabled || it.PlaybackTime >= it.PlaybackDuration) OnVoiceoverEnded(it, false);
        }

        visit++;
        while (Unvisited(_disabledVoiceovers) is { } it)
        {
            it.DisableTime += delta;
            if (!_isEnabled || it.DisableTime >= it.PlaybackDuration + it.DisableDuration + delta) _discardBuffer.Add(it);
        }
        Discard(_disabledVoiceovers, true);

        _postPlaybackDelay = Math.Max(0, _postPlaybackDelay - delta);
        if (_postPlaybackDelay > 0 || IsListening) return;
        if (_queuedVoiceovers.Count > 0 && _currentVoiceover is null) ProcessVoiceoverQueue();
        visit++;
        while (Unvisited(_pendingVoiceovers) is { } it)
        {
            it.DelayTime += delta;
            if (_isEnabled && it.DelayTime < it.DelayDuration + delta) continue;
            _discardBuffer.Add(it);
            ProcessVoiceover(it);
        }
        Discard(_pendingVoiceovers, false);
    }

    // Callbacks add to the lists and take from them: each entry is met once, whatever happens around it.
    ManagedVoiceover? Unvisited(List<ManagedVoiceover> list)
    {
        foreach (var it in list)
        {
            if (it.Visited == visit) continue;
            it.Visited = visit;
            return it;
        }
        return null;
    }

    void Discard(List<ManagedVoiceover> list, bool alsoCached)
    {
        for (int i = _discardBuffer.Count - 1; i >= 0; i--)
        {
            list.Remove(_discardBuffer[i]);
            if (alsoCached && _discardBuffer[i].Resource is { } resource) _cachedVoiceovers.Remove(resource);
        }
        _discardBuffer.Clear();
    }

    bool IsAnyPlaying()
    {
        foreach (var it in _activeVoiceovers)
            if (it.IsPlaying) return true;
        return false;
    }

    /// <summary>Only what the loss of focus held goes on when it returns.</summary>
    protected override void OnFocused(bool on) => Hold(!on);
    protected override void OnSuspended(bool on) => Hold(on);

    void Hold(bool isHeld)
    {
        if (isHeld && !_isPaused)
        {
            Pause();
            _isPausedOnAction = true;
        }
        else if (!isHeld && _isPausedOnAction)
        {
            Resume();
            _isPausedOnAction = false;
        }
    }
}
