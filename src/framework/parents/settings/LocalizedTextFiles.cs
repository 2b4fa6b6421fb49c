using System.Text;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Json;
using Vorel.Localization.Services;

namespace Vorel.Settings.LocalizedTextFile;

/// <summary>A long text for each language. "[FOLDER]" is replaced by the path of the saved games.</summary>
public abstract class LocalizedTextFileConfiguration : FilterableConfiguration
{
    const string Tag = "LocalizedTextFileConfiguration", DefaultLanguage = "en", ContentKeyName = "Content";
    readonly Dictionary<string, string> _content = [];

    public abstract string TitleLocalizationKey { get; }
    public string Title => string.IsNullOrEmpty(TitleLocalizationKey) ? "" : CoreServices.Get<ILocalizationService>()?.GetText(TitleLocalizationKey, "") ?? "";
    public string Text => GetLocalizedContent();

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        _content.Clear();
        if (jsonFile == null) return;
        if (jsonFile.Values is not { } values)
        {
            Devorel.LogError(Tag, $"Could not load {Key} from config file.");
            return;
        }
        foreach (DictionaryEntry entry in values)
            if (entry.Value is Hashtable locale) _content[entry.Key.ToString()!] = JoinLines(locale[ContentKeyName] as ArrayList);
    }

    static string JoinLines(ArrayList? lines)
    {
        StringBuilder text = new();
        foreach (object? line in lines ?? []) text.Append(line as string).Append('\n');
        return text.ToString();
    }

    public string GetLocalizedContent()
    {
        string? id = CoreServices.Get<ILocalizationService>()?.Locale?.ID;
        if (id == null || !_content.ContainsKey(id))
        {
            Devorel.LogWarning(Tag, $"No localized content found for \"{id}\"; defaulting to \"{DefaultLanguage}\".");
            id = DefaultLanguage;
        }
        if (_content.TryGetValue(id, out string? text)) return text.Replace("[FOLDER]", Host.OriginalDataFolder);
        Log.Error("No content found for " + id);
        return "";
    }
}

public class PrivacyPolicyConfiguration : LocalizedTextFileConfiguration
{
    public override string Key => "PrivacyPolicy";
    public override string TitleLocalizationKey => "SETTINGS_PRIVACY_POLICY_BUTTON";
}

public class UserAgreementConfiguration : LocalizedTextFileConfiguration
{
    public override string Key => "UserAgreement";
    public override string TitleLocalizationKey => "SETTINGS_USER_AGREEMENT_BUTTON";
}

public class HelpAndFaqConfiguration : LocalizedTextFileConfiguration
{
    public override string Key => "HelpAndFaq";
    public override string TitleLocalizationKey => "SETTINGS_HELP_BUTTON";
}
