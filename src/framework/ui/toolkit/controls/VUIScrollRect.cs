using Engine.Canvases;

namespace Vorel.UI;

/// <summary>A slider that tells of its drags, with pictures that can be exchanged.</summary>
public class VUISlider : Slider
{
    [Stored] public Picture? _background, _handle, _fill;
    Action<Tap>? _dragEnded, _dragStarted;
    Action<float>? _valueUpdated;

    public event Action<Tap>? DragEnded { add => _dragEnded += value; remove => _dragEnded -= value; }
    public event Action<Tap>? DragStarted { add => _dragStarted += value; remove => _dragStarted -= value; }
    public event Action<float>? ValueUpdated { add => _valueUpdated += value; remove => _valueUpdated -= value; }

    protected override void OnEnabled() => Changed.Add(OnChanged);
    protected override void OnDisabled() => Changed.Remove(OnChanged);

    void OnChanged(float value) => _valueUpdated?.Invoke(value);

    public override void OnDragBegun(Tap tap) => _dragStarted?.Invoke(tap);
    public override void OnDragEnded(Tap tap) => _dragEnded?.Invoke(tap);

    public void SetHandleImage(Sprite? sprite) => SetImage(_handle, sprite);
    public void SetBackgroundImage(Sprite? sprite) => SetImage(_background, sprite);
    public void SetFillImage(Sprite? sprite) => SetImage(_fill, sprite);

    public static void SetImage(Picture? destination, Sprite? sprite)
    {
        if (destination != null && sprite != null) destination.Sprite = sprite;
    }
}

public class VUISliderHandle : VUIImage;

public class VUIMask : Engine.Canvases.Window;

public class VUIRectMask2D : Engine.Canvases.Window;

public class VUIScrollRect : ScrollView;

public class VUILayoutElement : Wish;

#pragma warning disable CA1715, IDE1006                              // the names that scenes know them by
public class tvOSHighlightedColor : Component;

public class tvOSScrollBar : Slider;
