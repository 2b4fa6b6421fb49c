using Engine.Canvases;
using Vorel.Core;
using Vorel.Localization.Services;

namespace Vorel.LegalRequirements.Popup;

/// <summary>Letters of another size for some languages.</summary>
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

    [Stored] public Words? _textToAdjust;
    [Stored] public TextOverrideData[] _overrideData = [];

    protected override void OnCreated()
    {
        if (_textToAdjust == null || CoreServices.Get<ILocalizationService>()?.Locale?.ID is not { } id) return;
        foreach (var it in _overrideData)
        {
            if (it.LocaleId != id || !DeviceOrientationMatches(it.Orientation)) continue;
            _textToAdjust.Size = it.FontSize;
            _textToAdjust.BestMin = it.MinTextSize;
            _textToAdjust.BestMax = it.MaxTextSize;
            return;
        }
    }

    public static bool DeviceOrientationMatches(TextOrientationOptions orientation) =>
        orientation == TextOrientationOptions.Portrait == Host.Width < Host.Height;
}
