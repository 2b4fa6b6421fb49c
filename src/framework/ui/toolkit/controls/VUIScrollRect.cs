using Engine.Canvases;

namespace Vorel.UI;

/// <summary>A slider that reports drags and whose images can be replaced.</summary>
public class VUISlider : Slider
{
    [Stored] public Image? _background, _handle, _fill;
    Action<Pointer>? _dragEnded, _dragStarted;
    Action<float>? _valueUpdated;

    public event Action<Pointer>? DragEnded { add => _dragEnded += value; remove => _dragEnded -= value; }
    public event Action<Pointer>? DragStarted { add => _dragStarted += value; remove => _dragStarted -= value; }
    public event Action<float>? ValueUpdated { add => _valueUpdated += value; remove => _valueUpdated -= value; }

    protected override void OnEnabled() => Changed.Add(OnChanged);
    protected override void OnDisabled() => Changed.Remove(OnChanged);

    void OnChanged(float value) => _valueUpdated?.Invoke(value);

    public override void OnDragBegun(Pointer pointer) => _dragStarted?.Invoke(pointer);
    public override void OnDragEnded(Pointer pointer) => _dragEnded?.Invoke(pointer);

    public void SetHandleImage(Sprite? sprite) => SetImage(_handle, sprite);
    public void SetBackgroundImage(Sprite? sprite) => SetImage(_background, sprite);
    public void SetFillImage(Sprite? sprite) => SetImage(_fill, sprite);

    public static void SetImage(Image? destination, Sprite? sprite)
    {
        if (destination != null && sprite != null) destination.Sprite = sprite;
    }
}

public class VUISliderHandle : VUIImage;

public class VUIMask : Engine.Canvases.ClipRect;

public class VUIRectMask2D : Engine.Canvases.ClipRect;

public class VUIScrollRect : ScrollView;

public class VUILayoutElement : PreferredSize;

#pragma warning disable CA1715, IDE1006                              // the names that scenes know them by
public class tvOSHighlightedColor : Component;

public class tvOSScrollBar : Slider;
