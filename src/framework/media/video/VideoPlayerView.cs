using Vorel.Analytics;
using Vorel.Cameras;
using Vorel.Flow;

namespace Vorel.Videos;

/// <summary>Shows one video on top of everything else and closes itself afterwards.</summary>
public class VideoPlayerView : View
{
    public static class FlowParameterKeys
    {
        public const string Callbacks = "CALLBACKS", Resource = "RESOURCE";
    }

    [Stored] public VorelVideoPlayer? Player;
    [Stored] public VideoResource? Resource;
    [Stored] public VideoPlayerControls? Controls;
    [Stored] public Camera? _camera;
    [Stored] public bool _playOnViewLoaded = true;
    bool _isDraggingSlider, _wasPausedOnDragStart, hasFailed;
    float _playbackRatio;

    protected override void OnEnabled()
    {
        if (Controls is { } controls)
        {
            controls.SkipAction += Skip;
            controls.PauseAction += Pause;
            controls.ResumeAction += Resume;
            if (controls.VideoSlider is { } slider)
            {
                slider.DragStarted += OnSliderDragStarted;
                slider.DragEnded += OnSliderDragEnded;
                slider.ValueUpdated += OnSliderValueUpdated;
            }
        }
        if (Player is { } player)
        {
            player.PlaybackCompleted += OnPlaybackCompleted;
            player.PlaybackSkipped += OnPlaybackSkipped;
            player.PlaybackStarted += OnPlaybackStarted;
            player.ErrorReceived += OnError;
        }
        DisableScreenTimeout(true);
    }

    protected override void OnDisabled()
    {
        if (Controls is { } controls)
        {
            controls.SkipAction -= Skip;
            controls.PauseAction -= Pause;
            controls.ResumeAction -= Resume;
            if (controls._videoSlider is { } slider)
            {
                slider.DragStarted -= OnSliderDragStarted;
                slider.DragEnded -= OnSliderDragEnded;
                slider.ValueUpdated -= OnSliderValueUpdated;
            }
        }
        if (Player is { } player)
        {
            player.PlaybackCompleted -= OnPlaybackCompleted;
            player.PlaybackSkipped -= OnPlaybackSkipped;
            player.PlaybackStarted -= OnPlaybackStarted;
            player.ErrorReceived -= OnError;
        }
        DisableScreenTimeout(false);
    }

    public override void OnViewLoaded(FlowParameters? parameters)
    {
        base.OnViewLoaded(parameters);
        if (GetParameter(FlowParameterKeys.Callbacks) is VideoPlayerCallbacks callbacks && Player is { } player)
        {
            player.ErrorReceived += callbacks.ErrorReceived;
            player.FrameReady += callbacks.FrameReady;
            player.FrameDropped += callbacks.FrameDropped;
            player.PlaybackCompleted += callbacks.PlaybackCompleted;
            player.PlaybackLooped += callbacks.PlaybackLooped;
            player.PlaybackSkipped += callbacks.PlaybackSkipped;
            player.PlaybackStarted += callbacks.PlaybackStarted;
            player.PrepareCompleted += callbacks.PrepareCompleted;
            player.SeekCompleted += callbacks.SeekCompleted;
        }
        if (parameters != null && parameters.TryGetValue(FlowParameterKeys.Resource, out object? resource)) Resource = resource as VideoResource;
        if (_playOnViewLoaded) Play(Resource);
    }

    public void Play(VideoResource? resource)
    {
        if (resource == null || resource.Source == VideoSource.Clip && resource.GetVideoClip() == null)
        {
            CloseOnError();
            return;
        }
        ConfigureControls(Controls, resource);
        SetBackgroundColor(resource.BackgroundColor);
        Player?.Play(resource);
    }

    public void Skip() => Player?.Skip();
    public void Pause() => Player?.Pause();
    public void Resume() => Player?.Resume();

    // A video that cannot be shown counts as finished: nobody should wait in front of an empty screen.
    void CloseOnError()
    {
        if (hasFailed) return;
        hasFailed = true;
        Run(CloseWhenIdle());
    }

    IEnumerator CloseWhenIdle()
    {
        yield return null;
        while (FlowManager.Current is { IsBusy: true }) yield return null;
        if (Player is { } player) player.Skip();
        else Close();
    }

    void OnError(VideoResource? resource, VideoPlayerErrorType error) => CloseOnError();

    public virtual void Close()
    {
        if (FlowManager.Current?.CurrentView != null) CloseView(null);
    }

    public static void ConfigureControls(VideoPlayerControls? controls, VideoResource? resource)
    {
        if (controls == null || resource == null) return;
        var mask = resource.UIControlsMask;
        bool isSkippable = resource.IsSkippable;
        controls.IsPauseButtonEnabled = IsFlagSet(mask, VideoResourceControlFlags.PauseButton);
        controls.IsFullscreenButtonEnabled = isSkippable && IsFlagSet(mask, VideoResourceControlFlags.FullscreenButton);
        controls.IsSkipButtonEnabled = isSkippable && IsFlagSet(mask, VideoResourceControlFlags.SkipButton);
        controls.IsVideoSliderEnabled = IsFlagSet(mask, VideoResourceControlFlags.Slider);
        controls.AutoHideDelay = resource.UIControlsHideDelay;
        controls.SkipButtonIdleSprite = resource.SkipButtonSprite;
        controls.SkipButtonPressedSprite = resource.SkipButtonSpriteOnPress;
        controls.PauseButtonIdleSprite = resource.PauseButtonSprite;
        controls.PauseButtonPressedSprite = resource.PauseButtonSpriteOnPress;
        controls.PlayButtonIdleSprite = resource.PlayButtonSprite;
        controls.PlayButtonPressedSprite = resource.PlayButtonSpriteOnPress;
        controls.SliderHandledSprite = resource.SliderHandleSprite;
        controls.SliderBackgroundSprite = resource.SliderBackgroundSprite;
        controls.SliderFillSprite = resource.SliderFillSprite;
        if (resource.IsUIVisibleOnPlaybackStart) controls.Show(resource.UIControlsShowDelay);
    }

    public static bool IsFlagSet(VideoResourceControlFlags mask, VideoResourceControlFlags flag) => (mask & flag) == flag;
    public static void DisableScreenTimeout(bool disable) => Host.StaysAwake = disable;
    public static Camera? GetCamera(Camera? camera) => camera ?? CameraManager.Current?.GUICamera;
    public void SetBackgroundColor(Color color) { if (GetCamera(_camera) is { } camera) camera.ClearColor = color; }

    void OnPlaybackStarted(VideoResource? resource)
    {
        if (resource != null) VideoPlayerViewTelemetry.OnPlaybackStarted(resource.GetName());
    }

    void OnPlaybackCompleted(VideoResource? resource)
    {
        if (resource != null) VideoPlayerViewTelemetry.OnPlaybackCompleted(resource.GetName());
        Close();
    }

    void OnPlaybackSkipped(VideoResource? resource)
    {
        if (resource != null && !hasFailed) VideoPlayerViewTelemetry.OnPlaybackSkipped(resource.GetName());
        Close();
    }

    protected override void OnFrame()
    {
        if (!_isDraggingSlider && Controls is { } controls && Player is { } player) controls.SetSliderRatio(player.NormalizedTime);
    }

    void OnSliderDragStarted()
    {
        _isDraggingSlider = true;
        Controls?.PauseHideDelayTimer();
        if (Player is not { } player) return;
        (_playbackRatio, _wasPausedOnDragStart) = (player.NormalizedTime, player.IsPaused);
        if (player.VideoPlaying) player.Pause();
    }

    void OnSliderValueUpdated(float value)
    {
        if (_isDraggingSlider) _playbackRatio = value;
    }

    void OnSliderDragEnded()
    {
        _isDraggingSlider = false;
        Controls?.ResumeHideDelayTimer();
        if (Player is not { } player) return;
        player.NormalizedTime = _playbackRatio;
        if (!_wasPausedOnDragStart) player.Resume();
    }
}

/// <summary>Reports whether the two intro videos were watched or skipped.</summary>
public static class VideoPlayerViewTelemetry
{
    public const string DebugTag = "Videos";

    public static class EventNames
    {
        public const string VorelIntroStarted = "Intro.Vorel_Started", VorelIntroCompleted = "Intro.Vorel_Completed",
            GameIntroStarted = "Intro.Game_Started", GameIntroCompleted = "Intro.Game_Completed";
    }

    public static class ResultParameterValues
    {
        public const string Skipped = "skipped", NotSkipped = "not skipped";
    }

    public static class VideoNames
    {
        public const string VorelIntro = "VorelSplashScreen", GameIntro = "Intro";
    }

    public static void OnPlaybackStarted(string fileName) => LogVideoEvent(fileName, EventNames.VorelIntroStarted, EventNames.GameIntroStarted, null);
    public static void OnPlaybackCompleted(string fileName) =>
        LogVideoEvent(fileName, EventNames.VorelIntroCompleted, EventNames.GameIntroCompleted, ResultParameterValues.NotSkipped);
    public static void OnPlaybackSkipped(string fileName) =>
        LogVideoEvent(fileName, EventNames.VorelIntroCompleted, EventNames.GameIntroCompleted, ResultParameterValues.Skipped);

    static void LogVideoEvent(string fileName, string vorelIntroEvent, string gameIntroEvent, string? result)
    {
        if (string.Equals(fileName, VideoNames.VorelIntro, StringComparison.OrdinalIgnoreCase)) LogTelemetryEvent(vorelIntroEvent, result);
        else if (string.Equals(fileName, VideoNames.GameIntro, StringComparison.OrdinalIgnoreCase)) LogTelemetryEvent(gameIntroEvent, result);
    }

    public static void LogTelemetryEvent(string name, string? result) =>
        VorelTelemetry.LogEvent(name, result == null ? null : new Dictionary<string, string> { ["result"] = result });
}
