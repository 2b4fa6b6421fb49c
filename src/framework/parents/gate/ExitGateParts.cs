using Engine.Canvases;
using Vorel.UI;

namespace Vorel.AgeGates.UI;

public class ExitGateTitleText : Component
{
    [Stored] public Label? _firstPartText, _appName, _middlePart, _endPart;

    public void SetText(string firstPart, string appName, string middlePart, string endPart)
    {
        foreach (var (label, text) in ((Label?, string)[])[(_firstPartText, firstPart.Replace("[APP_NAME]", appName)),
            (_appName, appName), (_middlePart, middlePart), (_endPart, endPart)])
            label?.Text = text;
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
