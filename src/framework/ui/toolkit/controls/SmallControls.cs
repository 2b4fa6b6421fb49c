using System.Numerics;
using Engine.Canvases;
using Vorel.TouchInput.Components;

namespace Vorel.UI;

/// A slider that tells of its drags, with pictures that can be exchanged.
public class VUISlider : Slider
{
    [Stored] public Picture? _background, _handle, _fill;
    Action<Tap>? _dragEnded, _dragStarted;
    Action<float>? _valueUpdated;

    public event Action<Tap>? DragEnded { add => _dragEnded += value; remove => _dragEnded -= value; }
    public event Action<Tap>? DragStarted { add => _dragStarted += value; remove => _dragStarted -= value; }
    public event Action<float>? ValueUpdated { add => _valueUpdated += value; remove => _valueUpdated -= value; }

    protected override void OnEnabled()
    {
        base.OnEnabled();
        Changed.Add(OnChanged);
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        Changed.Remove(OnChanged);
    }

    void OnChanged(float value) => _valueUpdated?.Invoke(value);

    public override void OnDragBegun(Tap tap)
    {
        base.OnDragBegun(tap);
        _dragStarted?.Invoke(tap);
    }

    public override void OnDragEnded(Tap tap)
    {
        base.OnDragEnded(tap);
        _dragEnded?.Invoke(tap);
    }

    public void SetHandleImage(Sprite? sprite) => SetImage(_handle, sprite);
    public void SetBackgroundImage(Sprite? sprite) => SetImage(_background, sprite);
    public void SetFillImage(Sprite? sprite) => SetImage(_fill, sprite);

    public static void SetImage(Picture? destination, Sprite? sprite)
    {
        if (destination != null && sprite != null) destination.Sprite = sprite;
    }
}

public class VUIImage : Picture
{
    /// The whole texture.
    public void SetTexture(Texture? texture)
    {
        if (texture != null) Sprite = new(texture, 1);
    }
}

/// A grey picture in the style's three colours.
public class VUIGrayscaleImage : VUIImage, IVUIStylable<VUIStyleResource>
{
    public VUIStyleResource? Style { set => SetStyle(value); }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style != null && style.GrayscaleMaterial is { } material) SharedMaterial = material;
    }
}

public class VUISliderHandle : VUIImage;

/// Gives the picture beside it the style's background colour.
public class VUIBackground : Component, IVUIStylable<VUIStyleResource>
{
    [Stored] public VUIStyleResource? _style;
    VUIImage? _image;

    public VUIStyleResource? Style { set => SetStyle(value); }

    protected override void OnCreated()
    {
        _image = Node.Get<VUIImage>();
        LoadColorFromStyle(_style);
    }

    protected override void OnEnabled() => SetImageEnabled(true);
    protected override void OnDisabled() => SetImageEnabled(false);

    public void SetStyle(VUIStyleResource? style)
    {
        if (style == null) return;
        _style = style;
        LoadColorFromStyle(style);
    }

    public void LoadColorFromStyle(VUIStyleResource? style)
    {
        if (_image != null && style != null) _image.Color = style.BackgroundColor;
    }

    public void SetImageEnabled(bool isEnabled) { if (_image != null) _image.Enabled = isEnabled; }
}

/// Keeps fingers from the buttons of the screens behind a canvas.
public class VUITouchBlocker : TouchBlocker
{
    protected override void OnCreated()
    {
        base.OnCreated();
        if (Node.Rect is not { } rect) return;
        Match();
        rect.Resized += Match;                                       // the canvas takes its size from the window
    }

    void Match() => MatchSize(Node.Get<BoxCollider>(), Node.Rect);

    public static void MatchSize(BoxCollider? boxCollider, RectPlace? rectTransform)
    {
        if (boxCollider != null && rectTransform != null) boxCollider.Size = new(rectTransform.Size, 0);
    }
}

/// Leads a picture through a list of sprites, round and round.
public class SpriteSwapper : Component
{
    [Stored] public Picture? _image;
    [Stored] public Sprite?[] _sprites = [];
    [Stored] public int _index;

    public void Next() => Step(1);
    public void Previous() => Step(-1);

    void Step(int by)
    {
        _index = _sprites.Length == 0 ? 0 : Modulo(_index + by, _sprites.Length);
        UpdateImage();
    }

    public void UpdateImage() => UpdateImage(_image, _sprites, _index);

    public static void UpdateImage(Picture? image, Sprite?[] sprites, int index)
    {
        if (image != null && (uint)index < (uint)sprites.Length && sprites[index] is { } sprite) image.Sprite = sprite;
    }

    public static int Modulo(int x, int n) => (x % n + n) % n;
}

public class VUIMask : Engine.Canvases.Window;
public class VUIRectMask2D : Engine.Canvases.Window;
public class VUIScrollRect : ScrollView;
public class VUILayoutElement : Wish;
#pragma warning disable CA1715, IDE1006                              // the names that scenes know them by
public class tvOSHighlightedColor : Component;
public class tvOSScrollBar : Slider;
#pragma warning restore CA1715, IDE1006
