// Decides who may speak, and when. This file: requests and the update of each frame. All times are on the mixer's clock.
using Vorel.Audio.Voiceovers.Assets;
using Vorel.Patterns.Singleton;

namespace Vorel.Audio.Voiceovers;

public sealed partial class VoiceoverManager : SingletonComponent<VoiceoverManager>
{
    static SoundSource? s_defaultAudioSource;
    static Action<ManagedVoiceover>? s_voiceoverStarted, s_voiceoverEnded;

    // Voiceovers are equal if their resources are equal.
    readonly Dictionary<VoiceoverResource, ManagedVoiceover> _cachedVoiceovers = [];
    readonly List<ManagedVoiceover> _discardBuffer = [], _activeVoiceovers = [], _pendingVoiceovers = [], _disabledVoiceovers = [], _queuedVoiceovers = [];
    ManagedVoiceover? _currentVoiceover;
    Action? _onQueueEmpty;
    bool _isEnabled = true, _isPaused, _isPausedOnAction;
    double _deltaDspTime, _dspTime, _previousDspTime;
    float _postPlaybackDelay;
    int _previousQueuedVoiceoversCount, currentPass;

    static VoiceoverManager() => Statics.OnReset(() => (s_defaultAudioSource, s_voiceoverStarted, s_voiceoverEnded) = (null, null, null));

    public static event Action<ManagedVoiceover>? VoiceoverStarted { add => s_voiceoverStarted += value; remove => s_voiceoverStarted -= value; }
    public static event Action<ManagedVoiceover>? VoiceoverEnded { add => s_voiceoverEnded += value; remove => s_voiceoverEnded -= value; }
    public event Action? OnQueueEmpty { add => _onQueueEmpty += value; remove => _onQueueEmpty -= value; }

    public bool IsEnabled { get => _isEnabled; set => _isEnabled = value; }
    public bool IsPaused => _isPaused;
    public float DeltaTime => (float)_deltaDspTime;
    public bool IsPlaying => IsAnyPlaying();

    /// <summary>Set while a fanfare plays: no line starts before it is over.</summary>
    public bool IsStartDeferred { get; set; }

    /// <summary>False for an ignored request, although it reports its start as well.</summary>
    public bool IsCurrent(ManagedVoiceover it) => ReferenceEquals(it, _currentVoiceover);

    /// <summary>How long to keep showing what a line is about if voices are off:
    /// the line itself then ends at once, but the player needs time to look.</summary>
    public float GetSilentDuration(VoiceoverResource? line) => _isEnabled ? 0 : line?.PlaybackDuration ?? 0;

    protected override void Initialize()
    {
        base.Initialize();
        Scenes.SceneLoaded += ClearCache;
        s_defaultAudioSource = AudioManager.Instance?.NarratorAudioSource;
    }

    protected override void OnDestroyed()
    {
        base.OnDestroyed();
        Scenes.SceneLoaded -= ClearCache;
    }

    void ClearCache(Scene scene) => _cachedVoiceovers.Clear();

    /// <summary>Every request reports start and end, an ignored one at once, unless it is removed (see Cancel and Stop) or an equal one is already pending.</summary>
    public void Play(VoiceoverResource? resource, Action<VoiceoverResource?>? onStart = null, Action<VoiceoverResource?>? onEnd = null,
        Action<VoiceoverResource?>? onPause = null, Action<VoiceoverResource?>? onResume = null, Action<VoiceoverResource?>? onInterrupt = null,
        Action<VoiceoverResource?>? onIgnore = null, SoundSource? audioSource = null, string? localeOverride = null)
    {
        if (CreateManagedVoiceover(resource, audioSource, localeOverride) is not { } request) return;
        request.OnStart = onStart;
        request.OnEnd = onEnd;
        request.OnPause = onPause;
        request.OnResume = onResume;
        request.OnInterrupt = onInterrupt;
        request.OnIgnore = onIgnore;
        if (!_pendingVoiceovers.Contains(request)) _pendingVoiceovers.Add(request);
    }

    // A group keeps its copy between requests, so that it remembers what it played last.
    ManagedVoiceover? CreateManagedVoiceover(VoiceoverResource? resource, SoundSource? audioSource, string? localeOverride)
    {
        if (resource == null) return null;
        resource.Reset();
        bool isGroup = resource is VoiceoverResourceCollection;
        // While that copy is playing or waiting, its callbacks belong to the first caller.
        if (!isGroup || !_cachedVoiceovers.TryGetValue(resource, out var request) || Contains(_activeVoiceovers, request) || Contains(_queuedVoiceovers, request))
            request = new ManagedVoiceover(resource, localeOverride);
        if (isGroup) _cachedVoiceovers.TryAdd(resource, request);
        request.AudioSource = audioSource ?? s_defaultAudioSource;
        return request;
    }

    static bool Contains(List<ManagedVoiceover> list, ManagedVoiceover it)
    {
        foreach (var entry in list)
            if (ReferenceEquals(entry, it)) return true;
        return false;
    }

    protected override void OnFrame()
    {
        _dspTime = AudioOutput.Clock;
        _deltaDspTime = _dspTime - _previousDspTime;
        _previousDspTime = _dspTime;
        if (_isPaused) return;
        float delta = DeltaTime;

        currentPass++;
        while (NextUnvisited(_activeVoiceovers) is { } it)
        {
            if (it.AudioSource is not { IsWaiting: true }) it.PlaybackTime += delta;
            if (!_isEnabled) it.Stop();
            if (!_isEnabled || it.PlaybackTime >= it.PlaybackDuration) OnVoiceoverEnded(it, false);
        }

        currentPass++;
        while (NextUnvisited(_disabledVoiceovers) is { } it)
        {
            it.DisableTime += delta;
            if (!_isEnabled || it.DisableTime >= it.PlaybackDuration + it.DisableDuration + delta) _discardBuffer.Add(it);
        }
        Discard(_disabledVoiceovers, true);

        _postPlaybackDelay = Math.Max(0, _postPlaybackDelay - delta);
        if (_postPlaybackDelay > 0 || IsStartDeferred) return;
        if (_queuedVoiceovers.Count > 0 && _currentVoiceover is null) ProcessVoiceoverQueue();
        currentPass++;
        while (NextUnvisited(_pendingVoiceovers) is { } it)
        {
            it.DelayTime += delta;
            if (_isEnabled && it.DelayTime < it.DelayDuration + delta) continue;
            _discardBuffer.Add(it);
            ProcessVoiceover(it);
        }
        Discard(_pendingVoiceovers, false);
    }

    // Callbacks add and remove list entries. This visits each entry exactly once, whatever they do.
    ManagedVoiceover? NextUnvisited(List<ManagedVoiceover> list)
    {
        foreach (var it in list)
        {
            if (it.LastPass == currentPass) continue;
            it.LastPass = currentPass;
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

    /// <summary>Resumes only what the loss of focus has paused.</summary>
    protected override void OnFocused(bool on) => SetAutoPaused(!on);
    protected override void OnSuspended(bool on) => SetAutoPaused(on);

    void SetAutoPaused(bool isPaused)
    {
        if (isPaused && !_isPaused)
        {
            Pause();
            _isPausedOnAction = true;
        }
        else if (!isPaused && _isPausedOnAction)
        {
            Resume();
            _isPausedOnAction = false;
        }
    }
}
