using Engine.Canvases;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.LegalRequirements.Popup;

/// <summary>Overrides the font size for some languages.</summary>
public class AdjustTextBasedOnLocale : Component
{
    public enum TextOrientationOptions { Landscape = 0, Portrait = 1 }

    [Record]
    public struct TextOverrideData
    {
        public int FontSize, MinTextSize, MaxTextSize;
        public TextOrientationOptions Orientation;
        public string LocaleId;
    }

    [Stored] public Label? _textToAdjust;
    [Stored] public TextOverrideData[] _overrideData = [];

    protected override void OnCreated()
    {
        if (_textToAdjust == null || CoreServices.Get<ILocalizationService>()?.Locale?.ID is not { } id) return;
        foreach (var it in _overrideData)
        {
            if (it.LocaleId != id || !DeviceOrientationMatches(it.Orientation)) continue;
            _textToAdjust.FontSize = it.FontSize;
            _textToAdjust.MinFontSize = it.MinTextSize;
            _textToAdjust.MaxFontSize = it.MaxTextSize;
            return;
        }
    }

    public static bool DeviceOrientationMatches(TextOrientationOptions orientation) =>
        orientation == TextOrientationOptions.Portrait == Host.Width < Host.Height;
}
