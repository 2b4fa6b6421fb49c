using System.Numerics;
using Engine;
using Vorel.Advertising;
using Vorel.Analytics;
using Vorel.Configurations;
using Vorel.CrossPromo;
using Vorel.Downloads.Requests.Configurations;
using Vorel.Saving;
using Vorel.VorelNetwork;

namespace Velmora.Tests.Framework.Promotion;

/// What the network knows about this device, and which of its games it shows here.
public sealed class HouseNetworkTests : IDisposable
{
    const string Games = """
        {"Creatives": {"LNT": {"StoreKey":"example.lantern", "IconURI":[{"URI":"a.png","Weight":0},{"URI":"b.png","Weight":5}]}, "PBL": {}, "MSS": {}, "KTE": {}}}
        """;

    readonly Headless game = Headless.Start();

    public HouseNetworkTests() => DataServerClient.IsOffline = true;
    public void Dispose() => game.Dispose();

    static T Read<T>(string json) where T : DynamicConfiguration, new()
    {
        var configuration = DynamicConfiguration.Create<T>();
        configuration.LoadFromJsonString(json);
        return configuration;
    }

    [Theory]
    [InlineData("https://house.example/a.png", true)]
    [InlineData("http://house.example", true)]
    [InlineData("file:///etc/passwd", false)]
    [InlineData("javascript:alert(1)", false)]
    [InlineData("steam://run/1", false)]
    [InlineData("/etc/passwd", false)]
    [InlineData("", false)]
    [InlineData(null, false)]
    public void Only_http_and_https_addresses_are_valid(string? address, bool isValid) => Assert.Equal(isValid, HouseNetwork.TryParseWebUrl(address, out _));

    [Fact]
    public void Built_in_addresses_are_not_remote_and_http_is_not_secure()
    {
        Assert.True(HouseNetwork.IsRemote("https://house.example/a.png"));
        Assert.False(HouseNetwork.IsRemote("https://house.invalid/a.png"));
        Assert.False(HouseNetwork.IsSecure("http://house.example/"));
    }

    [Fact]
    public void A_creative_is_chosen_by_its_weight()
    {
        Read<VorelNetworkCreativesConfiguration>(Games);
        var lantern = VorelNetworkCreativesConfiguration.GetAppMetadata("LNT")!;
        for (int i = 0; i < 20; i++)
        {
            lantern.IconURIInfo!.CalculateWeightedCreative();
            Assert.Equal("b.png", lantern.IconURI);
        }
        Assert.Null(new ConfigURIs().GetRandomWeightedIndex());
    }

    [Fact]
    public void The_tray_starts_with_another_game_each_time()
    {
        Read<VorelNetworkCreativesConfiguration>(Games);
        List<string> order = [];
        for (int i = 0; i < 4; i++)
        {
            var tray = Read<CrossPromoConfiguration>("""{"CycleType":"ResumeCycle", "AppDetails":["LNT","PBL","PBL","NIX","MSS"]}""");
            order.Add(string.Join(" ", tray.AppDetails.Keys));
            tray.SaveAppCycleSettings();
        }
        Assert.Equal(["LNT PBL MSS", "PBL MSS LNT", "MSS LNT PBL", "LNT PBL MSS"], order);
    }

    /// A single load may read the file several times, but the order of games must advance only once.
    [Fact]
    public void Reloading_the_tray_settings_skips_no_game()
    {
        Read<VorelNetworkCreativesConfiguration>(Games);
        var tray = DynamicConfiguration.Create<CrossPromoConfiguration>();
        List<string> first = [];
        for (int i = 0; i < 4; i++)
        {
            tray.LoadFromJsonString($$"""{"CycleType":"SessionCycle", "AppDetails":["LNT","PBL","MSS","KTE"], "AdText":"{{i}}"}""");
            first.Add(tray.AppDetails.Keys.First());
        }
        Assert.Equal(["PBL", "MSS", "KTE", "LNT"], first);
    }

    [Fact]
    public void A_location_keeps_its_counters_when_its_settings_are_reloaded()
    {
        const string json = """{"Locations":{"LandingPage":{"SkipUntilSessionCount":2}}}""";
        var tray = Read<CrossPromoConfiguration>(json);
        tray.Locations["LandingPage"].CurrentCountTrayStartedOpen = 3;
        tray.LoadFromJsonString(json);
        Assert.Equal((3, 2), (tray.Locations["LandingPage"].CurrentCountTrayStartedOpen, tray.Locations["LandingPage"].SkipUntilSessionCount));
    }

    [Fact]
    public void Installed_games_are_known_by_their_codes()
    {
        Read<VorelNetworkConfiguration>("""{"PackageIdMap": {"example.lantern": "LNT", "example.kite": "KTE"}}""");
        HostInputs.InstalledPackages = () => ["example.kite", "org.unknown", "example.lantern", "example.kite"];
        Assert.Equal("KTE,LNT", new AppsQueryService().GetListOfInstalledApps());
    }

    [Theory]
    [InlineData("0", "P00")]
    [InlineData("0.01", "P01")]
    [InlineData("10", "P10")]
    [InlineData("29.99", "P20")]
    [InlineData("300", "P30")]
    public void Spending_has_tiers(string spent, string tier) =>
        Assert.Equal(tier, RevenueDefinition.GetPlayerSpendingTier(float.Parse(spent, System.Globalization.CultureInfo.InvariantCulture)));

    [Theory]
    [InlineData(2.345f, 2.35f, 2.34f)]
    [InlineData(1.1f, 1.1f, 1.1f)]
    [InlineData(0, 0, 0)]
    public void Money_has_two_decimals(float amount, float rounded, float truncated)
    {
        Assert.Equal(rounded, MathExtensions.TruncateToTwoDecimals(amount));
        Assert.Equal(truncated, MathExtensions.TruncateTwoDecimalsNoRounding(amount));
    }

    [Fact]
    public void An_unreadable_record_is_replaced()
    {
        SaveManager.Instance.Save("VorelNetwork", "{half a rec");
        var user = new VorelNetworkUser();
        user.LoadTelemetryData();
        Assert.Equal((1, 1), (user.UserTelemetry.TotalNbInstall, user.UserTelemetry.TotalNbLaunch));
        user.SaveTelemetry();
        var reloadedUser = new VorelNetworkUser();
        reloadedUser.LoadTelemetryData();
        Assert.Equal((1, 2), (reloadedUser.UserTelemetry.TotalNbInstall, reloadedUser.UserTelemetry.TotalNbLaunch));
    }

    [Fact]
    public void Some_brands_are_blocked_in_some_countries()
    {
        var rules = Read<VorelNetworkDistributionConfiguration>("""{"APP_BRANDS":{"LNT":"Sea","PBL":""}, "BRAND_BLOCKED":{"Sea":["FR"]}}""");
        Assert.False(rules.IsAppAvailable("LNT", "FR"));
        Assert.True(rules.IsAppAvailable("LNT", "DE"));
        Assert.True(rules.IsAppAvailable("PBL", "FR"));
        Assert.True(rules.IsAppAvailable("NEW", "FR"));
    }

    sealed class EventLog : IEventHandler
    {
        public readonly Dictionary<string, Dictionary<string, string>> Events = [];
        public void OnEventLogged(string name, Dictionary<string, string>? parameters, bool isWhitelisted) => Events[name] = parameters ?? [];
    }

    [Fact]
    public void A_visit_to_the_tray_is_reported_when_it_closes()
    {
        var log = new EventLog();
        VorelTelemetry.AddEventHandler(log);
        foreach (string app in (string[])["LNT", "KTE"]) UserActivity.CreativesDisplayed(app, app + "_Ico_256.png", false);
        UserActivity.CreativesTapped("KTE", "KTE_Ico_256.png");
        UserActivity.CloseHub();
        var parameters = log.Events["CloseHub"];
        Assert.Equal(("2", "LNT,KTE", "KTE", "Play"),
            (parameters["nb_icons_displayed"], parameters["list_games_displayed"], parameters["list_download_tapped"], parameters["close_reason"]));
        UserActivity.CloseHub();
        Assert.Equal(("0", "NoTap"), (log.Events["CloseHub"]["nb_icons_displayed"], log.Events["CloseHub"]["list_download_tapped"]));
    }

    [Theory]
    [InlineData(1, CrossPromoController.eState.HIDE_IMMEDIATE_WITHOUT_TRAY_BUTTON)]
    [InlineData(2, CrossPromoController.eState.HIDE_WITH_TRAY_BUTTON)]
    [InlineData(4, CrossPromoController.eState.SHOW)]
    [InlineData(5, CrossPromoController.eState.HIDE_WITHOUT_TRAY_BUTTON)]
    [InlineData(7, CrossPromoController.eState.SHOW)]
    public void The_number_of_launches_decides_whether_the_tray_is_hidden_closed_or_open(int launches, CrossPromoController.eState expected)
    {
        var tray = new Node("Tray").Add<CrossPromoController>();
        tray.EvaluateStartState(true, launches, closedUntilCount: 4, hiddenUntilCount: 2, configFrequency: 3);
        Assert.Equal(expected, tray.CurrentState);
    }

    [Fact]
    public void A_plain_image_keeps_its_color_in_every_size()
    {
        var texture = new Texture(4, 4);
        Array.Fill(texture.Pixels, new Color32(40, 90, 200, 255));
        texture.MarkDirty();
        var resized = Vorel.CrossPromo.Textures.BicubicTexture2DProcessor.SampleBicubic(texture, new Vector2(7, 3));
        Assert.Equal((7, 3), (resized.Width, resized.Height));
        Assert.All(resized.Pixels, it => Assert.Equal(new Color32(40, 90, 200, 255), it));
    }
}
