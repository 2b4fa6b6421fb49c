using Vorel.Audio.Voiceovers.Assets;

namespace Vorel.Audio.Voiceovers;

/// <summary>A request in the voiceover manager: its own copy of the resource, its audio source, callbacks and timers.</summary>
public sealed class ManagedVoiceover
{
    public const int ArbitraryPrime1 = 17, ArbitraryPrime2 = 23;

    Action<VoiceoverResource?>? _onEnd, _onInterrupt, _onPause, _onResume, _onStart, _onIgnore;
    readonly VoiceoverResource? _resource;
    SoundSource? _audioSource;
    float _delayTime, _disableTime, _playbackTime;
    internal int LastPass;                                                                // number of the manager's last pass that processed it

    public ManagedVoiceover(VoiceoverResource? resource, string? localeOverride)
    {
        if (resource == null) return;
        _resource = EngineObject.Copy(resource);
        _resource.LocaleOverride = localeOverride;
        _resource.ResourceName = resource.ResourceName;
    }

    public Action<VoiceoverResource?>? OnEnd { get => _onEnd; set => _onEnd = value; }
    public Action<VoiceoverResource?>? OnInterrupt { get => _onInterrupt; set => _onInterrupt = value; }
    public Action<VoiceoverResource?>? OnPause { get => _onPause; set => _onPause = value; }
    public Action<VoiceoverResource?>? OnResume { get => _onResume; set => _onResume = value; }
    public Action<VoiceoverResource?>? OnStart { get => _onStart; set => _onStart = value; }
    public Action<VoiceoverResource?>? OnIgnore { get => _onIgnore; set => _onIgnore = value; }
    public VoiceoverResource? Resource => _resource.IfExists();
    public SoundSource? AudioSource { get => _audioSource; set => _audioSource = value; }
    public float DelayTime { get => _delayTime; set => _delayTime = value; }
    public float DisableTime { get => _disableTime; set => _disableTime = value; }
    public float PlaybackTime { get => _playbackTime; set => _playbackTime = value; }

    public float DelayDuration => GetDelayDuration();
    public float DisableDuration => GetDisableDuration();
    public float PlaybackDuration => GetPlaybackDuration();
    public float PostPlaybackDelayDuration => GetPostPlaybackDelayDuration();
    public float GetDelayDuration() => Resource?.DelayDuration ?? 0;
    public float GetDisableDuration() => Resource?.DisableDuration ?? 0;
    public float GetPlaybackDuration() => Resource?.PlaybackDuration ?? 0;
    public float GetPostPlaybackDelayDuration() => Resource?.PostPlaybackDelayDuration ?? 0;
    public bool IsForced => Resource?.IsForced ?? false;
    public bool IsPlaying => AudioSource is { IsPlaying: true };

    public void Reset() => _delayTime = _disableTime = _playbackTime = 0;

    public void Destroy()
    {
        EngineObject.Destroy(_resource);
        ClearCallbacks();
    }

    public void ClearCallbacks() => _onEnd = _onInterrupt = _onPause = _onResume = _onStart = null;

    public void OnStarted()
    {
        if (Resource is not { } it) return;
        _onStart?.Invoke(it);
        it.OnStarted();
    }

    public void OnEnded()
    {
        if (Resource is not { } it) return;
        _onEnd?.Invoke(it);
        it.OnEnded();
    }

    public void OnInterrupted() => Notify(_onInterrupt);
    public void OnIgnored() => Notify(_onIgnore);
    public void OnPaused() => Notify(_onPause);
    public void OnResumed() => Notify(_onResume);

    void Notify(Action<VoiceoverResource?>? callback)
    {
        if (Resource is { } it) callback?.Invoke(it);
    }

    public void Play()
    {
        SchedulePlaybackStart(Resource);
        SchedulePlaybackEnd(Resource, -1);
    }

    /// <summary>Starts one sample ahead, so that the time is never in the past.</summary>
    public void SchedulePlaybackStart(VoiceoverResource? resource)
    {
        if (AudioSource is not { } source || resource?.AudioClip is not { } clip) return;
        source.Sound = clip;
        source.Volume = GetVolume();
        source.PlayAt(AudioOutput.Clock + 1.0 / AudioOutput.SampleRate);
    }

    /// <summary>Without an end time, stops when the rest of the clip has played.</summary>
    public void SchedulePlaybackEnd(VoiceoverResource? resource, double endTime)
    {
        if (AudioSource is not { } source || resource == null) return;
        if (endTime <= 0 && resource.AudioClip is { } clip) endTime = AudioOutput.Clock + clip.SampleCount / (double)clip.SampleRate - source.Position;
        source.StopAt(endTime);
    }

    public void Stop() => AudioSource?.Stop();

    public void Pause()
    {
        AudioSource?.Pause();
        SchedulePlaybackEnd(Resource, double.MaxValue);
        OnPaused();
    }

    public void Resume()
    {
        AudioSource?.Resume();
        SchedulePlaybackEnd(Resource, -1);
        OnResumed();
    }

    public static float GetVolume() => AudioManager.Current is null or { IsVOEnabled: true } ? 1 : 0;

    public static bool operator ==(ManagedVoiceover? a, ManagedVoiceover? b) => a is null ? b is null : a.Equals(b);
    public static bool operator !=(ManagedVoiceover? a, ManagedVoiceover? b) => !(a == b);
    public override bool Equals(object? obj) => obj is ManagedVoiceover other && Resource == other.Resource;
    public override int GetHashCode() => unchecked(ArbitraryPrime1 * (Resource?.GetHashCode() ?? 0) + ArbitraryPrime1 * ArbitraryPrime2);
}
