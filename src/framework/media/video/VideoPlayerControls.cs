using Engine.Canvases;
using Vorel.Flow;
using Vorel.Platforms;
using Vorel.Utilities;

namespace Vorel.Videos;

/// <summary>The controls over a video. The first tap shows them, the next one skips. If there are none, the first tap skips.</summary>
public class VideoPlayerControls : Component
{
    [Stored] public VideoPlayerButton? _fullscreenButton, _skipButton, _pauseButton;
    [Stored] public VideoPlayerSlider? _videoSlider;
    [Stored] public bool _isFullscreenButtonEnabled, _isSkipButtonEnabled, _isPauseButtonEnabled, _isVideoSliderEnabled;
    [Stored] public float _autoHideDelay = 3;

    readonly Timer _hideDelayTimer = new(0), _showDelayTimer = new(0);
    Action? _skipAction, _pauseAction, _resumeAction;
    bool _areControlsVisible, _isPaused;
    Sprite? _pauseButtonIdleSprite, _pauseButtonPressedSprite, _playButtonIdleSprite, _playButtonPressedSprite;
    IButton? backButton;

    public event Action? SkipAction { add => _skipAction += value; remove => _skipAction -= value; }
    public event Action? PauseAction { add => _pauseAction += value; remove => _pauseAction -= value; }
    public event Action? ResumeAction { add => _resumeAction += value; remove => _resumeAction -= value; }

    public VideoPlayerSlider? VideoSlider => _videoSlider;
    public bool IsFullscreenButtonEnabled { get => _isFullscreenButtonEnabled; set => _isFullscreenButtonEnabled = value; }
    public bool IsSkipButtonEnabled { get => _isSkipButtonEnabled; set => _isSkipButtonEnabled = value; }
    public bool IsPauseButtonEnabled { get => _isPauseButtonEnabled; set => _isPauseButtonEnabled = value; }
    public bool IsVideoSliderEnabled { get => _isVideoSliderEnabled; set => _isVideoSliderEnabled = value; }
    public float AutoHideDelay { get => _autoHideDelay; set => _autoHideDelay = value; }
    public float SliderRatio { set => SetSliderRatio(value); }
    public Sprite? SkipButtonIdleSprite { set => SetSkipButtonIdleSprite(value); }
    public Sprite? SkipButtonPressedSprite { set => SetSkipButtonPressedSprite(value); }
    public Sprite? PauseButtonIdleSprite { set => SetPauseButtonIdleSprite(value); }
    public Sprite? PauseButtonPressedSprite { set => SetPauseButtonPressedSprite(value); }
    public Sprite? PlayButtonIdleSprite { get => _playButtonIdleSprite; set => _playButtonIdleSprite = value; }
    public Sprite? PlayButtonPressedSprite { get => _playButtonPressedSprite; set => _playButtonPressedSprite = value; }
    public Sprite? SliderHandledSprite { set => SetSliderHandleSprite(value); }
    public Sprite? SliderBackgroundSprite { set => SetSliderBackgroundSprite(value); }
    public Sprite? SliderFillSprite { set => SetSliderFillSprite(value); }

    protected override void OnEnabled()
    {
        if (_fullscreenButton is { } fullscreen) fullscreen.Released += OnFullscreenButtonPressed;
        if (_skipButton is { } skip) skip.Released += OnSkipButtonPressed;
        if (_pauseButton is { } pause) pause.Released += OnPauseButtonPressed;
        backButton = FlowManager.Current?.BackButton;
        backButton?.Pressed += OnSkipButtonPressed;
    }

    protected override void OnDisabled()
    {
        if (_fullscreenButton is { } fullscreen) fullscreen.Released -= OnFullscreenButtonPressed;
        if (_skipButton is { } skip) skip.Released -= OnSkipButtonPressed;
        if (_pauseButton is { } pause) pause.Released -= OnPauseButtonPressed;
        backButton?.Pressed -= OnSkipButtonPressed;
        backButton = null;
    }

    protected override void OnFrame()
    {
        UpdateHideDelayTimer();
        UpdateShowDelayTimer();
    }

    public void UpdateHideDelayTimer() => _hideDelayTimer.Update();
    public void UpdateShowDelayTimer() => _showDelayTimer.Update();
    public void PauseHideDelayTimer() => _hideDelayTimer.Pause();
    public void ResumeHideDelayTimer() { if (_hideDelayTimer.IsStarted) _hideDelayTimer.Resume(); }

    public void Show(float delay)
    {
        if (delay <= 0)
        {
            Show();
            return;
        }
        _showDelayTimer.OnDone = Show;
        _showDelayTimer.Start(delay);
    }

    public void Show()
    {
        _areControlsVisible = true;
        _skipButton?.SetEnabled(_isSkipButtonEnabled);
        _pauseButton?.SetEnabled(_isPauseButtonEnabled);
        VideoSlider?.SetEnabled(_isVideoSliderEnabled);
        if (_autoHideDelay <= 0) return;
        _hideDelayTimer.OnDone = Hide;
        _hideDelayTimer.Start(_autoHideDelay);
    }

    public void Hide()
    {
        _areControlsVisible = false;
        _skipButton?.SetEnabled(false);
        _pauseButton?.SetEnabled(false);
        VideoSlider?.SetEnabled(false);
    }

    public bool ShouldShowControls() => !_areControlsVisible && (_isSkipButtonEnabled || _isPauseButtonEnabled || _isVideoSliderEnabled);
    public void SetFullscreenButtonActive(bool isActive) { if (_fullscreenButton is { } button) button.Node.Active = isActive; }
    public void SetSliderRatio(float ratio) { if (VideoSlider is { } slider) slider.Value = ratio; }
    public void SkipVideo() => _skipAction?.Invoke();

    void OnFullscreenButtonPressed()
    {
        if (ShouldShowControls())
        {
            _showDelayTimer.Stop();
            Show();
        }
        else if (_isFullscreenButtonEnabled) SkipVideo();
    }

    void OnSkipButtonPressed()
    {
        if (_isSkipButtonEnabled) SkipVideo();
    }

    void OnPauseButtonPressed()
    {
        var button = _pauseButton;
        button?.SetIdleSprite(_isPaused ? _pauseButtonIdleSprite : _playButtonIdleSprite);
        button?.SetPressedSprite(_isPaused ? _pauseButtonPressedSprite : _playButtonPressedSprite);
        var action = _isPaused ? _resumeAction : _pauseAction;
        action?.Invoke();
        _isPaused = !_isPaused;
    }

    public void SetSkipButtonIdleSprite(Sprite? sprite) => _skipButton?.SetIdleSprite(sprite);
    public void SetSkipButtonPressedSprite(Sprite? sprite) => _skipButton?.SetPressedSprite(sprite);

    public void SetPauseButtonIdleSprite(Sprite? sprite)
    {
        _pauseButtonIdleSprite = sprite;
        _pauseButton?.SetIdleSprite(sprite);
    }

    public void SetPauseButtonPressedSprite(Sprite? sprite)
    {
        _pauseButtonPressedSprite = sprite;
        _pauseButton?.SetPressedSprite(sprite);
    }

    public void SetSliderHandleSprite(Sprite? sprite) => VideoSlider?.SetHandleSprite(sprite);
    public void SetSliderBackgroundSprite(Sprite? sprite) => VideoSlider?.SetBackgroundSprite(sprite);
    public void SetSliderFillSprite(Sprite? sprite) => VideoSlider?.SetFillSprite(sprite);
}
