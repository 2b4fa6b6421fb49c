using Engine.Canvases;
using Vorel.TouchInput.Components;

namespace Vorel.UI;

public class VUIImage : Image
{
    /// <summary>Shows the whole texture.</summary>
    public void SetTexture(Texture? texture)
    {
        if (texture != null) Sprite = new(texture, 1);
    }
}

/// <summary>A grayscale image in the style's three colors.</summary>
public class VUIGrayscaleImage : VUIImage, IVUIStylable<VUIStyleResource>
{
    public VUIStyleResource? Style { set => SetStyle(value); }

    public void SetStyle(VUIStyleResource? style)
    {
        if (style != null && style.GrayscaleMaterial is { } material) SharedMaterial = material;
    }
}

/// <summary>Applies the style's background color to the image on the same node.</summary>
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

/// <summary>Blocks touches on the buttons of views behind a canvas.</summary>
public class VUITouchBlocker : TouchBlocker
{
    protected override void OnCreated()
    {
        if (Node.Rect is not { } rect) return;
        UpdateSize();
        rect.Resized += UpdateSize;                                  // the canvas follows the window size
    }

    void UpdateSize() => MatchSize(Node.Get<BoxCollider>(), Node.Rect);

    public static void MatchSize(BoxCollider? boxCollider, AnchoredRect? rectTransform)
    {
        if (boxCollider != null && rectTransform != null) boxCollider.Size = new(rectTransform.Size, 0);
    }
}

/// <summary>Cycles an image through a list of sprites.</summary>
public class SpriteSwapper : Component
{
    [Stored] public Image? _image;
    [Stored] public Sprite?[] _sprites = [];
    [Stored] public int _index;

    public void Next() => Step(1);
    public void Previous() => Step(-1);

    void Step(int offset)
    {
        _index = _sprites.Length == 0 ? 0 : Modulo(_index + offset, _sprites.Length);
        UpdateImage();
    }

    public void UpdateImage() => UpdateImage(_image, _sprites, _index);

    public static void UpdateImage(Image? image, Sprite?[] sprites, int index)
    {
        if (image != null && (uint)index < (uint)sprites.Length && sprites[index] is { } sprite) image.Sprite = sprite;
    }

    public static int Modulo(int x, int n) => (x % n + n) % n;
}
