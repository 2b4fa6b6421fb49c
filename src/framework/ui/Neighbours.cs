using Vorel.Core;
using Vorel.Flow;
using Vorel.Localization.IO;
using Vorel.Localization.Services;

namespace Vorel.UI;

/// Calls on subsystems that are not there yet, each to be replaced by the real one.
static class Neighbours
{
    static Source? clicks;

    static Neighbours() => Statics.OnReset(() => clicks = null);

    public static void PlayUISFX(Sound? sound, bool isOneShot)
    {
        if (sound == null) return;
        if (clicks == null)
        {
            var node = new Node("Clicks");
            node.Persist();
            clicks = node.Add<Source>();
        }
        if (isOneShot)
        {
            clicks.PlayOver(sound);
            return;
        }
        clicks.Sound = sound;
        clicks.Play();
    }

    public static void PlaySFX(Sound? sound) => PlayUISFX(sound, isOneShot: true);

    static ILocalizationService? Localization => CoreServices.Get<ILocalizationService>();

    public static string LocaleId => Localization?.Locale?.ID ?? "en";
    public static string LegacyLocaleId => Localization?.Locale is { } locale ? XmlContentProvider.GetVorelLocaleID(locale) : "EN";

    public static string GetLocalizedText(string key, string? otherwise) => Localization?.GetText(key) ?? otherwise ?? key;

    public static void OpenContext(View view) { }
    public static void CloseContext(View view) { }
    public static void Tapped(UI.Components.UIButton button) { }
}
