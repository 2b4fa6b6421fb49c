using System.Text.Json;
using Vorel.Configurations;
using Vorel.Configurations.Filtering;
using Vorel.Configurations.Json;
using Vorel.Debugging;
using Vorel.Extensions;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Settings.Credits;
using Vorel.Settings.Help;
using Vorel.Settings.LocalizedTextFile;

namespace Vorel.Settings.Configurations;

/// <summary>Target of a settings button.</summary>
public enum SettingsUrlType { None, Vorel, Facebook, MoreApps, MoreFaq, PrivacyPolicy, UserAgreement, Youtube }

/// <summary>Contents of the parents' page and the targets of its links.</summary>
public class SettingsConfiguration : FilterableConfiguration
{
    public static class SectionIds
    {
        public const string Advertisements = "ADVERTISEMENTS", Audio = "AUDIO",
            AudioMusic = "AUDIO_MUSIC", AudioVoiceovers = "AUDIO_VOICEOVERS", Credits = "CREDITS",
            HelpAndFaq = "HELP_AND_FAQ", HowToPlay = "HOW_TO_PLAY", Language = "LANGUAGE", MoreVorel = "MORE_VOREL", PrivacyPolicy = "PRIVACY_POLICY",
            RateThisApp = "RATE_THIS_APP", Reset = "RESET", SocialNetworking = "SOCIAL_NETWORKING", Social = "SOCIAL", SocialFacebook = "SOCIAL_FACEBOOK",
            SocialWebsite = "SOCIAL_WEBSITE", SocialYoutube = "SOCIAL_YOUTUBE", UserAgreement = "USER_AGREEMENT", Version = "VERSION";
    }

    /// <summary>The logo of the age rating board.</summary>
    public record struct ExternalLogo(bool Show, bool CanTap, string Url, bool UseAgeGate);

    static readonly ExternalLogo defaultLogo = new(true, true, "https://ratings.invalid/velmora", false);

    static SettingsConfiguration() => Statics.OnReset(() =>
    {
        ResetHandler = null;
        CustomDisabledSectionIds.Clear();
    });

    /// <summary>Handles "start all over"; if null, that section is hidden.</summary>
    public static ResetHandler? ResetHandler { get; set; }
    public static HashSet<string> CustomDisabledSectionIds { get; } = [];

    [Stored] public string AgeGateFlowAction = "GO_TO_AGE_GATE", _homeButtonFlowAction = "CLOSE";
    [Stored] public string MobileDataPreferenceKey = "MobileDataEnabled",
        MusicPreferenceKey = "MusicEnabled", SoundEffectsPreferenceKey = "SoundEffectsEnabled",
        VoiceoversPreferenceKey = "VoiceoversEnabled";
    [Stored] public List<Node> CustomButtons = [];
    [Stored] public CreditsConfiguration? _credits;
    [Stored] public HelpConfiguration? _help;
    [Stored] public PrivacyPolicyConfiguration? _privacyPolicy;
    [Stored] public UserAgreementConfiguration? _userAgreement;
    [Stored] public HelpAndFaqConfiguration? _helpAndFaq;

    readonly PlatformSpecificUrl moreAppsUrl = new(), publisherUrl = new();
    readonly LocalizedUrl privacyPolicyUrl = new(), userAgreementUrl = new();
    readonly HashSet<string> disabledSections = [];
    string facebookUrl = "", youtubeUrl = "";

    public override string Key => "Settings";
    public string HomeButtonFlowAction { get => _homeButtonFlowAction; set => _homeButtonFlowAction = value; }
    public bool ShouldUseAgeGate { get; private set; } = true;
    public bool ShowESRB { get; private set; } = true;
    public ExternalLogo ESRBLogo { get; private set; } = defaultLogo;
    public string Credits => _credits == null ? "" : _credits.Content;
    public OrderedDictionary<string, string> HowToPlay => _help == null ? [] : _help.HowToPlay;
    public string PrivacyPolicyTitle => Title(_privacyPolicy);
    public string PrivacyPolicy => Text(_privacyPolicy);
    public string UserAgreementTitle => Title(_userAgreement);
    public string UserAgreement => Text(_userAgreement);
    public string HelpAndFaqTitle => Title(_helpAndFaq);
    public string HelpAndFaq => _helpAndFaq == null ? "" : Text(_helpAndFaq) + GetUrl(SettingsUrlType.MoreFaq);

    static string Title(LocalizedTextFileConfiguration? file) => file == null ? "" : file.Title;
    static string Text(LocalizedTextFileConfiguration? file) => file == null ? "" : file.Text;

    protected override void OnCreated() => Load();

    IEnumerable<DynamicConfiguration> Parts =>
        ((DynamicConfiguration?[])[_credits, _help, _privacyPolicy, _userAgreement, _helpAndFaq]).OfType<DynamicConfiguration>();

    protected override void OnEnabled()
    {
        base.OnEnabled();
        foreach (var part in Parts) part.Updated += InvokeUpdatedEvent;
    }

    protected override void OnDisabled()
    {
        base.OnDisabled();
        foreach (var part in Parts) part.Updated -= InvokeUpdatedEvent;
    }

    public override void Load()
    {
        base.Load();
        if (_credits == null) _credits = Make<CreditsConfiguration>();
        if (_help == null) _help = Make<HelpConfiguration>();
        foreach (var part in Parts) part.Load();
        (UserPreferences.MobileDataEnabledKey, UserPreferences.MusicEnabledKey) = (MobileDataPreferenceKey, MusicPreferenceKey);
        UserPreferences.SoundEffectsEnabledKey = SoundEffectsPreferenceKey;
        UserPreferences.VoiceoversEnabledKey = VoiceoversPreferenceKey;
    }

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile?.Values is not { } values) return;
        disabledSections.Clear();
        foreach (var (key, map) in ((string, UrlMap)[])[("MoreAppsUrl", moreAppsUrl),
            ("VorelUrl", publisherUrl), ("PrivacyPolicyUrl", privacyPolicyUrl), ("UserAgreementUrl", userAgreementUrl)])
            if (values[key] is Hashtable table) map.Load(table);
        facebookUrl = values["FacebookUrl"] as string ?? facebookUrl;
        youtubeUrl = values["YoutubeUrl"] as string ?? youtubeUrl;
        ShouldUseAgeGate = values.GetValue("ShouldUseAgeGate", true);
        ShowESRB = values.GetValue("ShowESRB", true);
        ESRBLogo = ReadLogo(values["ESRB"] as string, defaultLogo, ESRBLogo);
        foreach (string id in (values["DisabledSections"] as ArrayList ?? []).OfType<string>()) disabledSections.Add(id);
    }

    /// <summary>Returns the previous logo if the JSON cannot be read.</summary>
    internal static ExternalLogo ReadLogo(string? json, ExternalLogo defaultValue, ExternalLogo previousValue)
    {
        if (json == null) return defaultValue;
        try { return JsonUtility.Read<ExternalLogo>(json); }
        catch (JsonException error)
        {
            Devorel.LogError("VorelSettings", $"The badge \"{json}\" cannot be read: {error.Message}");
            return previousValue;
        }
    }

    public bool IsSectionEnabled(string? id) => string.IsNullOrEmpty(id) || !disabledSections.Contains(id) && !CustomDisabledSectionIds.Contains(id);

    public string GetUrl(SettingsUrlType type) => type switch
    {
        SettingsUrlType.Vorel => publisherUrl.Url,
        SettingsUrlType.Facebook => facebookUrl,
        SettingsUrlType.MoreApps => moreAppsUrl.Url,
        SettingsUrlType.MoreFaq => _help == null ? "" : _help.HelpAndFaqUrl,
        SettingsUrlType.PrivacyPolicy => privacyPolicyUrl.Url,
        SettingsUrlType.UserAgreement => userAgreementUrl.Url,
        SettingsUrlType.Youtube => youtubeUrl,
        _ => ""
    };
}
