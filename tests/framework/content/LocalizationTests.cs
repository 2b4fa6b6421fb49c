using Engine;
using Vorel.Configurations;
using Vorel.Json;
using Vorel.Localization.Configurations;
using Vorel.Localization.Interop;
using Vorel.Localization.IO;
using Vorel.Localization.Locales;
using Vorel.Localization.Processors;
using Vorel.Localization.Services;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Content;

public sealed class LocalizationTests : IDisposable
{
    readonly Headless game = Headless.Start(it => it.Stage.Add(new Texts()));
    public void Dispose() => game.Dispose();

    sealed class Texts : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddAsset("XML/LocalizedStrings/FR_CA/strings", () => new TextAsset("""
                <a><LocalizedString><Key>TITLE</Key><Value>Québec\nici</Value></LocalizedString><LocalizedString><Key></Key><Value>x</Value></LocalizedString></a>
                """));
            registry.AddAsset("Configs/Localization/fr-CA/more", () => new TextAsset("""{"TITLE": "Québec !", "EMPTY": ""}"""));
            registry.AddAsset("XML/LocalizedStrings/DE_CH/strings", () => new TextAsset("<broken"));
            registry.AddAsset("XML/LocalizedStrings/ES/more", () => new TextAsset("<broken"));
        }
    }

    static Locale Parse(string id) => Locale.Parse(id)!;

    [Theory]
    [InlineData("en", "en")]
    [InlineData("EN-us", "en-US")]
    [InlineData("zh-hans-cn", "zh-Hans-CN")]
    [InlineData("zh-TW-Hant", "zh-Hant-TW")]
    [InlineData("es-419", "es-419")]
    [InlineData("es-484", "es-MX")]
    [InlineData("en-US-GB", "en-US")]
    [InlineData("en-foo-", "en")]
    [InlineData("xx-US", null)]
    [InlineData("none", null)]
    [InlineData("", null)]
    public void Locales_are_made_canonical(string text, string? id) => Assert.Equal(id, Locale.Parse(text)?.ID);

    [Fact]
    public void Codes_keep_the_numbers_that_assets_store()
    {
        Assert.Equal((38, 183, 88, 151), ((int)LanguageCodes.ISO6391.Alpha2.EN, (int)LanguageCodes.ISO6391.Alpha2.ZH,
            (int)ScriptCodes.ISO15924.Alpha4.LATN, (int)RegionCodes.Unm49.Numeric._419));
        Assert.Equal("haw", new Locale(new Language(0, LanguageCodes.ISO6392.Alpha3B.HAW), default, default).ID);
        Assert.Equal("Spanish", Parse("es").Language.Name);
        Assert.Throws<ArgumentException>(() => new Language(0));
    }

    static LocalizationConfiguration Configure(string json)
    {
        var configuration = DynamicConfiguration.Create<LocalizationConfiguration>();
        var file = DataAsset.Make<JsonFile>();
        file.ParseFromString(json);
        configuration.LoadFromJsonFile(file);
        return configuration;
    }

    [Theory]
    [InlineData("fr-CA", """{"LocaleFallbacks":{"fr-CA":"fr-FR","fr-FR":"en"},"CustomFallbacks":{"fr":"en-GB"}}""", "fr-CA fr-FR en fr en-GB")]
    [InlineData("zh-Hant-TW", "{}", "zh-Hant-TW zh-Hant zh-TW zh")]
    [InlineData("zh-Hant-TW", """{"LocaleFallbacks":{"zh-Hant-TW":"zh-Hant"}}""", "zh-Hant-TW zh-Hant zh-TW zh")]
    [InlineData("zh-Hant", "{}", "zh-Hant zh")]
    [InlineData("en", """{"LocaleFallbacks":{"en":"fr","fr":"en"}}""", "en fr")]
    [InlineData("en", """{"CustomFallbacks":{"en":"fr","fr":"en"}}""", "en fr")]
    [InlineData("en", """{"LocaleFallbacks":{"EN":"fr"}}""", "en")]
    public void Missing_texts_fall_back_to_other_languages(string id, string json, string expected) =>
        Assert.Equal(expected, string.Join(' ', Configure(json).GetFallbacks(Parse(id)).Select(it => it.ID)));

    [Fact]
    public void The_players_language_is_used()
    {
        var service = new LocalizationService(null);
        Assert.Equal("en", service.Locale!.ID);
        Assert.Equal("Lily", service.GetText("LILY_NAME"));
        Assert.Equal("as given", service.GetText("NO_SUCH_KEY", "as given"));

        var updates = new List<string>();
        service.LocaleUpdated += it => updates.Add(it.ID);
        service.Locale = Parse("fr-CA");
        service.Locale = Parse("ja");
        Assert.Equal(["fr"], updates);
        Assert.Contains("Locale unsupported: \"ja\"", Assert.Single(game.Errors));
        Assert.Equal("fr", service.Locale.ID);

        _ = SaveManager.Instance;
        service.PreferredLocale = service.Locale;
        Assert.Equal("fr", new LocalizationService(null).Locale!.ID);
    }

    [Fact]
    public void The_closest_locale_wins_and_broken_files_throw()
    {
        var configuration = Configure("""{"SupportedLocales":["fr-CA"]}""");
        IContentProvider[] providers = [new XmlContentProvider(), new JsonContentProvider()];
        var content = LocalizationService.LoadContent(Parse("fr-CA"), configuration, providers);
        Assert.Equal(("Québec !", "", "Lily"), (content["TITLE"], content["EMPTY"], content["LILY_NAME"]));
        Assert.Equal("Québec\nici", new XmlContentProvider().GetStrings(Parse("fr-CA"), null)["TITLE"]);
        Assert.ThrowsAny<Exception>(() => LocalizationService.LoadContent(Parse("de-CH"), configuration, providers));
        Assert.Contains("DE_CH", Assert.Single(game.Errors));
    }

    [Fact]
    public void A_game_whose_language_is_broken_starts_in_the_next_one_and_keeps_it()
    {
        SaveManager.Instance.Save(UserPreferences.Keys.PreferredLocale, "es", true);
        var service = new LocalizationService(null);
        Assert.Equal(("en", "Lily"), (service.Locale!.ID, service.GetText("LILY_NAME")));
        Assert.ThrowsAny<Exception>(() => service.Locale = Parse("es"));
        Assert.Equal(("en", "Lily"), (service.Locale!.ID, service.GetText("LILY_NAME")));
        Assert.All(game.Errors, it => Assert.Contains("LocalizedStrings/ES", it));
    }

    [Theory]
    [InlineData("zh-Hans-CN", "ZH")]
    [InlineData("zh-Hant-TW", "ZH_HANT_TW")]
    [InlineData("es-419", "ES_LA")]
    [InlineData("es-MX", "ES_MX")]
    public void Folders_use_legacy_locale_names(string id, string folder) => Assert.Equal(folder, XmlContentProvider.GetVorelLocaleID(Parse(id)));

    [Fact]
    public void Old_locale_codes_are_converted_and_currency_is_formatted()
    {
        Assert.Equal("he-IL", DesktopInterop.ParseLocaleID("iw-IL")!.ID);
        string price = new DesktopInterop().FormatCurrency(Parse("de-DE"), 1234.5m)!;
        Assert.Equal("1.234,50 €", price.Replace('\u00A0', ' '));
        Assert.Equal("es-419", LegacyLocaleUtility.GetProperLanguageString("ES_LA"));
        Assert.Equal("pt-BR", LegacyLocaleUtility.GetProperLanguageString("pt_br"));
        Assert.Equal((true, false), (LegacyLocaleUtility.IsLegacyLanguageCode("ES_LA"), LegacyLocaleUtility.IsLegacyLanguageCode("en-US")));
    }

    [Fact]
    public void Line_break_marks_become_zero_width_spaces()
    {
        var processor = new SegmentationProcessor();
        Assert.True(processor.IsSupported(Parse("ja-JP")));
        Assert.False(processor.IsSupported(Parse("en")));
        Assert.Equal("馬\u200B走", processor.Process("馬\u2420走"));
    }

    // The keys of a typewriter, without the offset to the font's own codes.
    [Theory]
    [InlineData("कि", "fd")]
    [InlineData("स्थिति", "fLFkfr")]
    [InlineData("कर्का", "ddkZ")]
    [InlineData("{0} का", "{0} dk")]
    [InlineData("क'क'क'", "d^d*d^")]
    public void Hindi_is_reordered_for_its_font(string text, string keys)
    {
        string typed = string.Concat(new HindiProcessor().Process(text).Select(c => c >= 0xD000 ? (char)(c - 0xD000) : c));
        Assert.Equal(keys, typed);
    }
}

/// A child that cannot read needs the voices, and those need a language.
public sealed class DamagedLocalizationTests
{
    sealed class Damage(string path, string text) : StageModule
    {
        public override void Register(AssetRegistry registry) => registry.AddAsset(path, () => new TextAsset(text));
    }

    [Theory]
    [InlineData("Configs/Localization", """{"SupportedLocales": "en"}""", "Lily")]
    [InlineData("XML/LocalizedStrings/EN/strings", "<broken", null)]
    public void There_is_always_a_language(string path, string text, string? name)
    {
        using var game = Headless.Start(it => it.Stage.Add(new Damage(path, text)));
        var service = new LocalizationService(null);
        Assert.Equal(("en", name), (service.Locale?.ID, service.GetText("LILY_NAME")));
        Assert.NotEmpty(game.Errors);
    }
}
