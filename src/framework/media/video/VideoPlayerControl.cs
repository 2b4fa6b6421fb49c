using Engine.Canvases;
using Vorel.UI;

namespace Vorel.Videos;

/// <summary>A part of the video controls that fades in and out.</summary>
public class VideoPlayerControl : Component
{
    [Stored] public GraphicFader? _graphicFader;

    public bool IsEnabled { set => SetEnabled(value); }

    public void SetEnabled(bool isEnabled)
    {
        if (_graphicFader is not { } fader) return;
        if (isEnabled) fader.FadeIn();
        else fader.FadeOut();
    }
}

public class VideoPlayerButton : VideoPlayerControl
{
    [Stored] public VUIButton? _button;
    Action? _released;

    public event Action? Released { add => _released += value; remove => _released -= value; }
    public Sprite? IdleSprite { set => SetIdleSprite(value); }
    public Sprite? PressedSprite { set => SetPressedSprite(value); }

    protected override void OnEnabled() { if (_button is { } button) button.Released += OnReleased; }
    protected override void OnDisabled() { if (_button is { } button) button.Released -= OnReleased; }
    void OnReleased(IVUIButton button) => _released?.Invoke();

    public void SetIdleSprite(Sprite? sprite)
    {
        if (sprite == null || _button is not { StateGraphic: Image image } button) return;
        image.Sprite = sprite;
        if (button.Sprites is { } sprites) (sprites.Normal, sprites.Hovered) = (sprite, sprite);
    }

    public void SetPressedSprite(Sprite? sprite)
    {
        if (sprite != null && _button is { } button) (button.Sprites ??= new()).Pressed = sprite;
    }
}

public class VideoPlayerSlider : VideoPlayerControl
{
    public const string DebugTag = "Videos";

    [Stored] public VUISlider? _slider;
    Action? _dragEnded, _dragStarted;
    Action<float>? _valueUpdated;

    public event Action? DragEnded { add => _dragEnded += value; remove => _dragEnded -= value; }
    public event Action? DragStarted { add => _dragStarted += value; remove => _dragStarted -= value; }
    public event Action<float>? ValueUpdated { add => _valueUpdated += value; remove => _valueUpdated -= value; }

    public float Value { get => _slider?.Value ?? 0; set { if (_slider is { } slider) slider.Value = value; } }
    public Sprite? HandleSprite { set => SetHandleSprite(value); }
    public Sprite? BackgroundSprite { set => SetBackgroundSprite(value); }
    public Sprite? FillSprite { set => SetFillSprite(value); }

    public void SetHandleSprite(Sprite? sprite) => _slider?.SetHandleImage(sprite);
    public void SetBackgroundSprite(Sprite? sprite) => _slider?.SetBackgroundImage(sprite);
    public void SetFillSprite(Sprite? sprite) => _slider?.SetFillImage(sprite);

    protected override void OnEnabled()
    {
        if (_slider is not { } slider) return;
        slider.ValueUpdated += OnValueUpdated;
        slider.DragStarted += OnDragStarted;
        slider.DragEnded += OnDragEnded;
    }

    protected override void OnDisabled()
    {
        if (_slider is not { } slider) return;
        slider.ValueUpdated -= OnValueUpdated;
        slider.DragStarted -= OnDragStarted;
        slider.DragEnded -= OnDragEnded;
    }

    void OnValueUpdated(float value) => _valueUpdated?.Invoke(value);
    void OnDragStarted(Pointer pointer) => _dragStarted?.Invoke();
    void OnDragEnded(Pointer pointer) => _dragEnded?.Invoke();
}
