using Vorel.Audio;

namespace Vorel.Videos;

public enum VideoPlayerErrorType { None = 0, Unknown = 1 }

/// <summary>Callbacks for a video that is shown on behalf of the caller.</summary>
public class VideoPlayerCallbacks
{
    public Action<VideoResource?, VideoPlayerErrorType>? ErrorReceived { get; set; }
    public Action<VideoResource?, long>? FrameReady { get; set; }
    public Action<VideoResource?>? FrameDropped { get; set; }
    public Action<VideoResource?>? PlaybackCompleted { get; set; }
    public Action<VideoResource?>? PlaybackLooped { get; set; }
    public Action<VideoResource?>? PlaybackSkipped { get; set; }
    public Action<VideoResource?>? PlaybackStarted { get; set; }
    public Action<VideoResource?>? PrepareCompleted { get; set; }
    public Action<VideoResource?>? SeekCompleted { get; set; }
}

/// <summary>Plays a video as its resource describes: in the player's language,
/// fitted to its target, and counted once it was watched to the end.</summary>
public class VorelVideoPlayer : Component
{
    [Stored] public AudioTarget? _audioTarget;
    [Stored] public VideoTarget? _videoTarget;
    [Stored] public VideoPlayer? _player;
    [Stored] public bool m_ReleaseVideoTextureOnDestroy;
    VideoResource? _resource;
    bool notifiesFrameReady, isPausedByFocus;

    Action<VideoResource?, VideoPlayerErrorType>? _errorReceived;
    Action<VideoResource?, long>? _frameReady;
    Action<VideoResource?>? _frameDropped, _playbackCompleted, _playbackLooped, _playbackSkipped, _playbackStarted, _prepareCompleted, _seekCompleted;

    public event Action<VideoResource?, VideoPlayerErrorType>? ErrorReceived { add => _errorReceived += value; remove => _errorReceived -= value; }
    public event Action<VideoResource?, long>? FrameReady { add => _frameReady += value; remove => _frameReady -= value; }
    public event Action<VideoResource?>? FrameDropped { add => _frameDropped += value; remove => _frameDropped -= value; }
    public event Action<VideoResource?>? PlaybackCompleted { add => _playbackCompleted += value; remove => _playbackCompleted -= value; }
    public event Action<VideoResource?>? PlaybackLooped { add => _playbackLooped += value; remove => _playbackLooped -= value; }
    public event Action<VideoResource?>? PlaybackSkipped { add => _playbackSkipped += value; remove => _playbackSkipped -= value; }
    public event Action<VideoResource?>? PlaybackStarted { add => _playbackStarted += value; remove => _playbackStarted -= value; }
    public event Action<VideoResource?>? PrepareCompleted { add => _prepareCompleted += value; remove => _prepareCompleted -= value; }
    public event Action<VideoResource?>? SeekCompleted { add => _seekCompleted += value; remove => _seekCompleted -= value; }

    VideoPlayer? Player => _player;
    public bool VideoPlaying => Player?.IsPlaying ?? false;
    public bool IsPrepared => Player?.IsPrepared ?? false;
    public bool IsPaused => Player?.IsPaused ?? false;
    public long Frame => Player?.Frame ?? 0;

    public float NormalizedTime
    {
        get => Player is { Video: { Length: > 0 } video } it ? (float)Math.Clamp(it.Position / video.Length, 0, 1) : 0;
        set { if (Player is { Video: { } video } it) it.Position = video.Length * Math.Clamp(value, 0, 1); }
    }

    public void Play(VideoResource? resource)
    {
        if (Configure(resource)) Player!.Play();
    }

    public void Prepare(VideoResource? resource)
    {
        if (Configure(resource)) Player!.Prepare();
    }

    bool Configure(VideoResource? resource)
    {
        _resource = resource;
        if (Player == null || resource == null) return false;
        ConfigurePlayer();
        ConfigureAudioOutput();
        ConfigureVideoOutput();
        return true;
    }

    public void Pause()
    {
        Player?.Pause();
        _audioTarget?.OnPlaybackPaused();
    }

    public void Resume()
    {
        Player?.Play();
        _audioTarget?.OnPlaybackResumed();
    }

    public void Stop()
    {
        Player?.Stop();
        _audioTarget?.OnPlaybackStopped();
    }

    public void Skip()
    {
        Stop();
        _playbackSkipped?.Invoke(_resource);
    }

    void ConfigurePlayer()
    {
        if (Player is not { } player || _resource is not { } resource) return;
        bool isUrl = resource.Source == VideoSource.Url;
        player.Video = isUrl ? null : resource.GetVideoClip();
        player.Address = isUrl ? resource.Url : "";
        player.Fit = resource.AspectRatio;
        player.Loops = resource.IsLooping;
        player.Speed = resource.PlaybackSpeed;
        player.Position = resource.StartTime;
        player.UsesGameTime = resource.TimeSource == VideoTimeSource.GameTime;
        notifiesFrameReady = true;                                                        // at least for the first frame
    }

    void ConfigureAudioOutput()
    {
        if (Player is not { } player || _audioTarget is not { } target) return;
        int index = GetLocalizedAudioTrackIndex(_resource);
        float volume = target.Volume * (_resource?.AudioTracks.ElementAtOrDefault(index)?.Volume ?? 1);
        player.Track = index;
        if (target is AudioSourceTarget sourceTarget)
        {
            var source = sourceTarget.GetAudioSource();
            if (source != null)
            {
                source.Sound = _resource?.AudioClip;
                source.Loops = player.Loops;
                source.Volume = volume;
                source.IsMute = AudioManager.Current is { IsMusicMuted: true };
            }
            player.SoundOutput = source;
            player.Volume = 1;
        }
        else
        {
            player.SoundOutput = null;
            player.Volume = volume;
        }
    }

    void ConfigureVideoOutput()
    {
        if (Player is not { } player || _videoTarget is not { } target) return;
        player.VideoOutput = target.RenderMode;
        switch (target)
        {
            case CameraVideoTarget it: (player.TargetCamera, player.TargetAlpha) = (it.TargetCamera, it.TargetCameraAlpha); break;
            case RenderTextureVideoTarget it: player.TargetTexture = it.TargetTexture; break;
            case RendererVideoTarget it: (player.TargetRenderer, player.TargetProperty) = (it.TargetMaterialRenderer, it.TargetMaterialProperty); break;
        }
    }

    void ResizeVideoTarget()
    {
        if (_resource is { } resource && _videoTarget is { } target && Player?.Texture is { } texture)
            target.Resize(new Vector2(texture.Width, texture.Height), resource.AspectRatio);
    }

    protected override void OnEnabled()
    {
        if (Player is { } player)
        {
            player.Failed += OnError;
            player.FrameDropped += OnFrameDropped;
            player.FrameReady += OnFrameReady;
            player.Ended += OnLoopPointReached;
            player.Prepared += OnPrepareCompleted;
            player.Seeked += OnSeekCompleted;
            player.Started += OnStarted;
        }
        if (_audioTarget is { } audio) audio.Modified += OnAudioTargetModified;
        if (_videoTarget is { } video) video.Modified += OnVideoTargetModified;
    }

    protected override void OnDisabled()
    {
        if (_player is { } player)
        {
            player.Failed -= OnError;
            player.FrameDropped -= OnFrameDropped;
            player.FrameReady -= OnFrameReady;
            player.Ended -= OnLoopPointReached;
            player.Prepared -= OnPrepareCompleted;
            player.Seeked -= OnSeekCompleted;
            player.Started -= OnStarted;
        }
        if (_audioTarget is { } audio) audio.Modified -= OnAudioTargetModified;
        if (_videoTarget is { } video) video.Modified -= OnVideoTargetModified;
    }

    protected override void OnDestroyed()
    {
        if (m_ReleaseVideoTextureOnDestroy && _player?.TargetTexture is { } texture) Destroy(texture);
    }

    /// <summary>Resumes only what the loss of focus has paused.</summary>
    protected override void OnFocused(bool on)
    {
        if (on && isPausedByFocus && IsPaused) Resume();
        else if (!on && VideoPlaying)
        {
            Pause();
            isPausedByFocus = true;
            return;
        }
        isPausedByFocus = false;
    }

    void OnFrameReady()
    {
        if (!notifiesFrameReady) return;
        notifiesFrameReady = _resource?.SendFrameReadyEvents ?? false;
        ResizeVideoTarget();
        _frameReady?.Invoke(_resource, Frame);
    }

    void OnLoopPointReached()
    {
        if (_resource is { } resource) resource.ViewCount++;
        if (Player is { Loops: true })
        {
            _playbackLooped?.Invoke(_resource);
            return;
        }
        _audioTarget?.OnPlaybackEnded();
        _playbackCompleted?.Invoke(_resource);
    }

    void OnSeekCompleted()
    {
        _audioTarget?.OnPlaybackPositionModified(NormalizedTime);
        _seekCompleted?.Invoke(_resource);
    }

    void OnStarted()
    {
        _audioTarget?.OnPlaybackStarted();
        _playbackStarted?.Invoke(_resource);
    }

    void OnPrepareCompleted() => _prepareCompleted?.Invoke(_resource);
    void OnFrameDropped() => _frameDropped?.Invoke(_resource);
    void OnError(string message) => _errorReceived?.Invoke(_resource, ErrorMessageToType(message));
    void OnAudioTargetModified(AudioTarget target) => ConfigureAudioOutput();
    void OnVideoTargetModified(VideoTarget target) => ConfigureVideoOutput();

    public static VideoPlayerErrorType ErrorMessageToType(string? message) =>
        string.IsNullOrEmpty(message) ? VideoPlayerErrorType.None : VideoPlayerErrorType.Unknown;
    public static double GetDuration(Video? clip) => clip?.Length ?? 0;

    public static ushort GetLocalizedAudioTrackIndex(VideoResource? resource, ushort defaultIndex = 0)
    {
        if (resource == null) return defaultIndex;
        foreach (string language in LocalizationUtility.GetFallbackLanguageIdentifiers())
            if (resource.GetAudioLanguageIndex(language) is var index and not VideoResource.ErrorCodes.IndexNotFound) return index;
        return defaultIndex;
    }

    public static void TriggerVideoView(VideoResource? resource, VideoPlayerCallbacks? callbacks) => VideoPlayerViewFlow.TriggerAction("PLAY_VIDEO", new()
    {
        [VideoPlayerView.FlowParameterKeys.Callbacks] = callbacks, [VideoPlayerView.FlowParameterKeys.Resource] = resource,
    });
}
