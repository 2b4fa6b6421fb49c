using Engine;
using Vorel.Audio;
using Vorel.Legal;
using Vorel.Ratings;
using Vorel.Ratings.Distribution;
using Vorel.Saving;
using Vorel.Settings.Configurations;
using Vorel.Settings.Credits;
using Vorel.Settings.Help;
using Vorel.Settings.LocalizedTextFile;

namespace Velmora.Tests.Framework.Parents;

public class SettingsTests
{
    [Fact]
    public void A_choice_from_an_older_version_is_migrated_once()
    {
        using var game = Headless.Start();
        Prefs.Set("isMusicOn", 0);
        UserPreferences.Load();
        Assert.False(UserPreferences.MusicEnabled);
        Assert.False(Prefs.Has("isMusicOn"));
        Assert.True(AudioManager.Instance.IsMusicMuted);
        Assert.True(UserPreferences.VoiceoversEnabled);
        UserPreferences.MusicEnabled = true;
        UserPreferences.Load();
        Assert.True(UserPreferences.MusicEnabled);
        Assert.False(AudioManager.Instance.IsMusicMuted);
    }

    [Fact]
    public void Each_load_replaces_the_list_of_hidden_sections()
    {
        using var game = Headless.Start();
        var settings = DataAsset.Make<SettingsConfiguration>();
        settings.LoadFromJsonString("""{"DisabledSections": ["CREDITS"], "ESRB": "{\"Show\": false, \"Url\": \"https://a.invalid\"}", "VorelUrl": {"DEFAULT": "b"}}""");
        SettingsConfiguration.CustomDisabledSectionIds.Add("LANGUAGE");
        Assert.Equal((false, false, true, true),
            (settings.IsSectionEnabled("CREDITS"), settings.IsSectionEnabled("LANGUAGE"), settings.IsSectionEnabled("AUDIO"), settings.IsSectionEnabled("")));
        Assert.Equal("b", settings.GetUrl(SettingsUrlType.Vorel));
        Assert.False(settings.ESRBLogo.Show);
        settings.LoadFromJsonString("""{"ESRB": "{broken", "ShouldUseAgeGate": false}""");
        Assert.True(settings.IsSectionEnabled("CREDITS"));
        Assert.False(settings.ShouldUseAgeGate);
        Assert.Equal("https://a.invalid", settings.ESRBLogo.Url);    // unreadable, so it stays unchanged
        Assert.Contains("{broken", game.Errors[0]);
    }

    [Fact]
    public void Malformed_questions_and_those_of_other_platforms_are_skipped()
    {
        using var game = Headless.Start();
        var help = DataAsset.Make<HelpConfiguration>();
        help.LoadFromJsonString("""
            {"HowToPlay": [{"Question": "A", "Answer": "1", "Platforms": ["ANDROID"]}, {"Question": "B", "Answer": "2", "Platforms": ["IOS"]}, 7,
             {"Question": "C", "Answer": "3"}, {"Question": "A", "Answer": "4", "Platforms": ["GOOGLEPLAY", 5]}, {"Question": "D", "Answer": "5", "Platforms": ["GOOGLEPLAY"]}]}
            """);
        Assert.Equal(["A1", "D5"], help.HowToPlay.Select(it => it.Key + it.Value));
    }

    [Theory]
    [InlineData("""[{"Name": "N", "Entries": ["a", "b"]}]""", "N\na\nb\n\n")]
    [InlineData("""[{"Name": "N", "Children": [{"Entries": ["a"]}]}]""", "N\n\na\n\n\n")]
    [InlineData("[]", "")]
    public void Credits_are_written_as_a_tree(string json, string expected)
    {
        using var game = Headless.Start();
        var credits = DataAsset.Make<CreditsConfiguration>();
        credits.LoadFromJsonString($$"""{"Credits": {{json}}}""");
        Assert.Equal(expected, credits.Content);
    }

    [Fact]
    public void An_error_in_the_credits_loses_only_its_own_line()
    {
        using var game = Headless.Start();
        var credits = DataAsset.Make<CreditsConfiguration>();
        credits.LoadFromJsonString("""{"Credits": ["a name", {"Name": "N", "Entries": ["one"]}, {"Name": ["M"], "Entries": [2]}]}""");
        Assert.Equal("N\none\n\n2\n\n", credits.Content);
        Assert.EndsWith("Credits[0]", game.Errors[0]);
    }

    [Fact]
    public void A_text_missing_in_the_players_language_falls_back_to_english()
    {
        using var game = Headless.Start();
        var text = DataAsset.Make<PrivacyPolicyConfiguration>();
        text.LoadFromJsonString("""{"en": {"Content": ["one", 2, "three"]}, "fr": {"Content": "un"}}""");
        Assert.Equal("one\n\nthree\n", text.Text);
    }

    [Fact]
    public void Parents_can_read_where_the_saved_games_are()
    {
        using var game = Headless.Start();
        var text = DataAsset.Make<PrivacyPolicyConfiguration>();
        text.LoadFromJsonString("""{"en": {"Content": ["<b>[FOLDER]</b>"]}}""");
        Assert.Equal($"<b>{Host.DataFolder}</b>\n", text.Text);
    }

    [Fact]
    public void A_rating_is_requested_at_the_sixth_ride_and_once_per_session()
    {
        using var game = Headless.Start();
        Web.IsReachable = true;
        var ratings = RateThisAppManager.Instance;
        Assert.Equal([false, false, false, false, false, true, false], Enumerable.Range(0, 7).Select(_ => ratings.TriggerPopup()));
        ratings.TriggersThisSession = 0;
        ratings.IsAppRated = true;
        Assert.False(ratings.TriggerPopup());
        Assert.Equal(8, ratings.GameLoopsCompletedLifetime);
        Assert.Equal("?id=x&b=2", AppDistributionPlatform.ToQueryString(new Dictionary<string, string> { ["id"] = "x", ["b"] = "2" }));
    }

    [Fact]
    public void A_notice_without_text_is_not_shown()
    {
        using var game = Headless.Start();
        LegalRequirementsManager.Initialize();
        LegalRequirementsManager.Configuration!.LoadFromJsonString("""{"Enabled": true, "MessageKey": "NOTHING", "Links": [{"Text": "a"}, 3, {"Text": "b", "UseAgeGate": false}]}""");
        Assert.False(LegalRequirementsManager.ShouldShowPopup());
        Assert.Equal(["aTrue", "bFalse"], LegalRequirementsManager.Configuration.Links.Select(it => it.TextKey + it.UseAgeGate));
        Assert.True(LegalRequirementsManager.ShouldShowCurrentPopup());
        LegalRequirementsManager.SaveLastShown();
        Assert.False(LegalRequirementsManager.ShouldShowCurrentPopup());
        SaveManager.Instance.Save("LastShownAppVersion", "0.0", true);
        Assert.True(LegalRequirementsManager.ShouldShowCurrentPopup());
    }
}
