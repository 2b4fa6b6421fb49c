using Engine.Canvases;
using Vorel.UI;

namespace Vorel.Legal.UI;

/// <summary>Swaps the image while the button is pressed.</summary>
public class PressedImageButtonEffect : VUIButtonEffect
{
    [Stored] public VUIImage? _image;
    [Stored] public Texture? _pressedImage;
    Sprite? _pressedSprite, _originalSprite;

    protected override void OnCreated()
    {
        base.OnCreated();
        _originalSprite = _image?.Sprite;
        if (_pressedImage != null) _pressedSprite = new(_pressedImage);
    }

    void Show(Sprite? sprite) { if (_image != null) _image.Sprite = sprite; }

    public override void OnButtonPressed(IVUIButton button) => Show(_pressedSprite);
    public override void OnButtonReleased(IVUIButton button) => Show(_originalSprite);
    public override void OnButtonDeselected(IVUIButton button) => Show(_originalSprite);
}
