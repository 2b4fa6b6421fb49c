using System.Collections;
using System.Globalization;
using Engine;
using Vorel.Analytics.Services;
using Vorel.Authentication.Services;
using Vorel.Configurations;
using Vorel.Configurations.Analytics;
using Vorel.Configurations.Filtering;
using Vorel.Core;
using Vorel.Extensions;
using Vorel.Initialization.Launch.Analytics;
using Vorel.Json;
using Vorel.Saving;

namespace Velmora.Tests.Framework.Core;

/// Which values of a configuration file apply, and where.
public sealed class ConfigurationTests
{
    sealed class Lamps : FilterableConfiguration
    {
        public string Color = "";
        public override string Key => "Lamps";
        public override void LoadFromJsonFile(JsonFile file) => Color = file.GetStringValue("Color", "none")!;
        public List<(Version, Version)> Versions = [];
        protected override void OnVersionChanged(Version previous, Version current) => Versions.Add((previous, current));
    }

    sealed class Properties : IUserProperties
    {
        public List<string> Assignments = [];
        string IUserProperties.this[string key] { set => Assignments.Add($"{key}={value}"); }
    }

    static Lamps Parse(string json)
    {
        var lamps = DynamicConfiguration.Create<Lamps>();
        lamps.LoadFromJsonString(json);
        return lamps;
    }

    [Theory]
    [InlineData("'DateTimeFilter':{'Content':[{'StartTime':'01/01/2026 00:00:00','EndTime':'12/31/2026 00:00:00','Overrides':{'Color':'red'}}]}", "red")]
    [InlineData("'DateTimeFilter':{'Content':[{'EndTime':'01/01/2026 00:00:00','Overrides':{'Color':'red'}}]}", "blue")]
    [InlineData("'DateTimeFilter':[{'StartTime':'soon','Overrides':{'Color':'red'}}]", "red")]
    [InlineData("'RegionFilter':{'Content':[{'Countries':['*'],'Overrides':{'Color':'red'}}]}", "red")]
    [InlineData("'RegionFilter':{'Content':[{'Countries':['XX'],'Overrides':{'Color':'red'}}]}", "blue")]
    [InlineData("'SaveManagerFilter':{'Content':[{'AllKeyValuePairs':[{'Key':'rides','ValueType':'Int','ExpectedValue':3}],'Overrides':{'Color':'red'}}]}", "red")]
    [InlineData("'SaveManagerFilter':{'Content':[{'AnyKeyValuePairs':[{'Key':'never','ExpectedValue':0}],'Overrides':{'Color':'red'}}]}", "blue")]
    [InlineData("'OSVersionFilter':{'Content':[{'Overrides':{'Color':'red'}}]}", "red")]
    [InlineData("'OSVersionFilter':{'Content':[{'GreaterThan':'0.9','LessThan':'9999','Overrides':{'Color':'red'}}]}", "red")]
    [InlineData("'InternalDeviceFilter':{'Content':[{'Overrides':{'Color':'red'}}]}", "blue")]
    [InlineData("'RegionFilter':{'Priority':5,'Content':[{'Countries':['*'],'Overrides':{'Color':'red'}}]}, 'OSVersionFilter':{'Priority':1,'Content':[{'Overrides':{'Color':'green'}}]}", "red")]
    [InlineData("'RegionFilter':{'Content':[{'Countries':['*'],'Overrides':{'Color':'red'}}]}, 'OSVersionFilter':{'Content':[{'Overrides':{'Color':'green'}}]}", "red")]
    public void Filters_override_where_their_requirements_are_met(string filters, string color)
    {
        using var game = Headless.Start();
        SaveManager.Instance.Save("rides", 3);
        Assert.Equal(color, Parse($"{{'Color':'blue', 'Filters':{{{filters}}}}}".Replace('\'', '"')).Color);
    }

    [Fact]
    public void A_file_cannot_name_any_other_class_as_its_filter()
    {
        using var game = Headless.Start();
        Assert.Equal("blue", Parse("{\"Color\":\"blue\", \"Filters\":{\"SaveManager\":{\"Content\":[]}}}").Color);
        Assert.Equal(2, game.Errors.Count);
        Assert.Contains("The Filter Type 'SaveManager' could not be found.", game.Errors[1]);
    }

    [Fact]
    public void Only_new_content_is_an_update()
    {
        using var game = Headless.Start();
        var properties = new Properties();
        DynamicConfiguration.UserProperties = properties;
        var lamps = DynamicConfiguration.Create<Lamps>();
        int updates = 0;
        lamps.Updated += _ => updates++;
        foreach (string json in (string[])[
            "{\"Metadata\":{\"Version\":\"1.2\"}, \"List\":[1, null]}", "{\"List\":[1, null], \":hash\":\"x\", \"Metadata\":{\"Version\":\"1.2\"}}",
            "{}", "[1]", "{\"broken", "{\"Metadata\":{\"Version\":\"1.3\"}, \"List\":[1, 2]}"]) lamps.LoadFromJsonString(json);
        Assert.Equal(2, updates);
        Assert.Equal([(new Version(1, 2), new Version(1, 3))], lamps.Versions);
        Assert.Equal(["CONFIG_LAMPS=local"], properties.Assignments);
    }

    /// The disk may be full.
    [Fact]
    public void A_configuration_loads_even_if_its_copy_for_testers_cannot_be_written()
    {
        using var game = Headless.Start();
        Prefs.Set(AuthenticationService.InternalKey, 1);
        var service = new AuthenticationService();
        service.Refresh();
        CoreServices.Set<IAuthenticationService>(service);
        string folder = Path.GetDirectoryName(DataServerClient.GetDebugFilePath("Lamps"))!;
        Directory.CreateDirectory(Path.GetDirectoryName(folder)!);
        File.WriteAllText(folder, "");
        Assert.Equal("red", Parse("{\"Color\":\"red\"}").Color);
    }

    [Fact]
    public void Every_configuration_of_the_framework_has_its_built_in_file()
    {
        using var game = Headless.Start();
        var missing = from type in typeof(DynamicConfiguration).Assembly.GetTypes()
                      where !type.IsAbstract && type.IsSubclassOf(typeof(DynamicConfiguration))
                      let key = ((DynamicConfiguration)Activator.CreateInstance(type)!).Key
                      where JsonFile.DefaultPathWithKey(key) == null
                      select key;
        Assert.Empty(missing);
    }

    [Fact]
    public void The_general_configuration_returns_defaults_until_it_is_loaded()
    {
        using var game = Headless.Start();
        Assert.Equal(3, ConfigurationManager.Instance.GetIntValue("EmberPurchaseAmount_MINT", 3));
        ConfigurationManager.Instance.Initialize();
        Assert.Equal((600, 600f, true, "?"), (ConfigurationManager.Instance.GetIntValue("EmberPurchaseAmount_MINT", 3),
            ConfigurationManager.Instance.GetFloatValue("EmberPurchaseAmount_MINT", 3), ConfigurationManager.Instance.GetBoolValue("EmberPurchase_MINT", false),
            ConfigurationManager.Instance.GetStringValue("Missing", "?")));
    }

    /// Logged once per name, as some are requested every frame.
    [Fact]
    public void A_misspelled_name_is_logged_once()
    {
        using var game = Headless.Start();
        ConfigurationManager.Instance.Initialize();
        List<string> warnings = [];
        void OnLogWritten(string level, string text) { if (level == "warning") warnings.Add(text); }
        Log.Written += OnLogWritten;
        foreach (string name in (string[])["EmberPurchaseAmount_MINT", "EmberPurchaseAmmount_MINT", "EmberPurchaseAmmount_MINT"]) ConfigurationManager.Instance.GetIntValue(name, 3);
        Log.Written -= OnLogWritten;
        Assert.Contains("EmberPurchaseAmmount_MINT", Assert.Single(warnings));
    }

    /// People who edit a file are told which value is wrong. All others still apply, and no module fails.
    [Fact]
    public void A_value_of_the_wrong_type_is_reported_by_name()
    {
        using var game = Headless.Start();
        List<string> messages = [];
        void OnLogWritten(string level, string text) => messages.Add(text);
        Log.Written += OnLogWritten;
        var day = (Hashtable)JsonUtility.ReadTable("Configs/Lamps", """{"Day": {"Hours": "six", "Minutes": 5}}""")["Day"]!;
        Assert.Equal((1, 5), (day.GetValue("Hours", 1), day.GetValue("Minutes", 1)));
        Assert.Equal("", Parse("""{"Color": 3}""").Color);
        Log.Written -= OnLogWritten;
        Assert.Contains("Lamps.json, Day: Hours", messages[0]);
        Assert.All(messages[1..], it => Assert.StartsWith("Lamps.json", it));
        Assert.NotEmpty(game.Errors);
    }

    [Theory]
    [InlineData("", "0")]
    [InlineData("05/30/2026", "2")]
    [InlineData("06/30/2026", "0")]
    [InlineData("2026-05-30T23:00:00", "1")]
    [InlineData("once", "0")]
    public void A_launch_reports_the_days_since_the_last_one(string saved, string days)
    {
        using var game = Headless.Start();
        CultureInfo.CurrentCulture = new("de-DE");
        const string key = "DefaultDynamicUserProperties.LastLaunchDate";
        SaveManager.Instance.Save(key, saved);
        DataAsset.Make<LaunchTelemetryAction>().Invoke();
        var properties = TelemetryServiceManager.UserProperties;
        Assert.Equal((days, "XXX", "Unknown", "1"),
            (properties["NB_DAYS_SINCE_LAST_LOGIN"], properties["LOCATION"], properties["LANGUAGE"], properties["TOTAL_NB_ACTIVE_DAYS"]));
        Assert.Equal("06/01/2026", SaveManager.Instance.Load(key, ""));
    }
}
