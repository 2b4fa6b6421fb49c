using Vorel.Configurations.Filtering;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Settings.Configurations;

namespace Vorel.Legal;

/// <summary>A notice for parents, to be confirmed once per game version.</summary>
public class LegalPopupConfiguration : FilterableConfiguration
{
    public readonly record struct PopupItem(string TextKey, LocalizedUrl UrlMap, bool UseAgeGate);

    static readonly SettingsConfiguration.ExternalLogo defaultLogo = new(true, true, "https://ratings.invalid/velmora", true);

    public override string Key => "LegalPopup";
    public bool Enabled { get; private set; }
    public string TitleKey { get; private set; } = "";
    public string MessageKey { get; private set; } = "";
    public List<PopupItem> Links { get; private set; } = [];
    public bool ShowESRB { get; private set; } = true;
    public SettingsConfiguration.ExternalLogo EsrbLogo { get; private set; } = defaultLogo;
    public bool ShowCloseButton { get; private set; }
    public bool DidUpdateFromServer => true;

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile?.Values is not { Count: > 0 } values) return;
        Enabled = values.GetValue("Enabled", false);
        (TitleKey, MessageKey) = (values.GetValue("TitleKey", "") ?? "", values.GetValue("MessageKey", "") ?? "");
        (ShowESRB, ShowCloseButton) = (values.GetValue("ShowESRB", true), values.GetValue("ShowCloseButton", false));
        EsrbLogo = SettingsConfiguration.ReadLogo(values["ESRB"] as string, defaultLogo, EsrbLogo);
        Links = LoadItems(values["Links"] as ArrayList);
    }

    public static List<PopupItem> LoadItems(ArrayList? list) =>
        [.. (list ?? []).OfType<Hashtable>()
            .Select(it => new PopupItem(it.GetValue("Text", "") ?? "", new(it["URL"] as Hashtable), it.GetValue("UseAgeGate", true)))];
}
