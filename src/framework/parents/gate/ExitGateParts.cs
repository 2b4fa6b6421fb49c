using Engine.Canvases;
using Vorel.UI;

namespace Vorel.AgeGates.UI;

public class ExitGateTitleText : Component
{
    [Stored] public Words? _firstPartText, _appName, _middlePart, _endPart;

    public void SetText(string firstPart, string appName, string middlePart, string endPart)
    {
        foreach (var (words, text) in ((Words?, string)[])[(_firstPartText, firstPart.Replace("[APP_NAME]", appName)),
            (_appName, appName), (_middlePart, middlePart), (_endPart, endPart)])
            words?.Text = text;
    }
}

public class ExitGateShirtGraphic : Component
{
    public const float DefaultAlpha = 1;

    [Stored] public VUIImage? _targetImage;

    public void SetSprite(Texture? texture)
    {
        _targetImage?.SetTexture(texture);
        SetAlpha(DefaultAlpha);
    }

    public void SetAlpha(float alpha) { if (_targetImage != null) _targetImage.Color = _targetImage.Color with { A = alpha }; }
}
