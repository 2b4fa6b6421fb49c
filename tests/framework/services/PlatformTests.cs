using Engine;
using Vorel.Analytics.GooglePlay;
using Vorel.DeepLinks;
using Vorel.Email;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Permissions;
using Vorel.Platforms.Desktop;
using Vorel.Platforms.Distribution;
using Vorel.TouchInput;
using Vorel.WebViews;

namespace Velmora.Tests.Framework.Services;

public sealed class PlatformTests : IDisposable
{
    readonly Headless game = Headless.Start();
    public void Dispose() => game.Dispose();

    /// The system's dialog waits for a button. The button's action runs later, not inside the caller.
    [Fact]
    public void The_native_dialog_runs_the_action_of_the_pressed_button()
    {
        var dialog = new DesktopPlatformService().CreateNativeDialog();
        List<string> pressed = [];
        foreach (var (index, text) in ((int, string)[])[(1, "Later"), (0, "Now")]) dialog.AddButton(new(index, text, () => pressed.Add(text)));
        dialog.Show();
        ((DesktopDialog)dialog).OnButtonPressed(0);
        Assert.Empty(pressed);
        game.Frame();
        Assert.Equal(["Now"], pressed);
    }

    [Theory]
    [InlineData("file:///etc/passwd")]
    [InlineData("javascript:alert(1)")]
    [InlineData("mailto:a@b.invalid")]
    [InlineData("calc.exe")]
    public void Only_web_pages_are_opened_and_touches_are_accepted_again(string address)
    {
        TouchManager.PrewarmInstance();
        int closeCount = 0;
        foreach (string page in (string[])["https://x.invalid/a", address])
        {
            NativeWebViewManager.Instance.OpenNativeWebView(page, NativeWebViewOption.OnClose(() => closeCount++), null);
            Assert.False(TouchManager.Instance.Enabled);
            game.Frame(2);
            Assert.True(TouchManager.Instance.Enabled);
        }
        Assert.Equal(2, closeCount);
        Assert.Contains(address, Assert.Single(game.Errors));
    }

    [Theory]
    [InlineData("""{"Whitelist":["velmora.invalid"],"Blacklist":["help.velmora.invalid"]}""", "https://help.velmora.invalid/a", true)]
    [InlineData("""{"Whitelist":["velmora.invalid"]}""", "https://notvelmora.invalid/a", false)]
    [InlineData("""{"Whitelist":[],"Blacklist":["bad.invalid"]}""", "https://www.bad.invalid/", false)]
    [InlineData("""{"Whitelist":[],"Blacklist":["bad.invalid"]}""", "https://good.invalid/", true)]
    public void Only_pages_of_allowed_domains_are_opened(string settings, string address, bool opens)
    {
        NativeWebViewManager.Instance._configuration!.LoadFromJsonString(settings);
        NativeWebViewManager.Instance.OpenNativeWebView(address);
        Assert.Equal(opens ? address : "", NativeWebViewManager.GetCurrentURL());
        Assert.Equal(opens ? 0 : 1, game.Errors.Count);
    }

    [Fact]
    public void Store_page_parameters_are_escaped_and_the_callers_stay_unchanged()
    {
        var parameters = new OrderedDictionary<string, List<string>> { ["a"] = ["1", "2"], ["b c"] = ["d&e"] };
        Assert.Equal("a=1&a=2&b%20c=d%26e", DistributionService.ToQueryString(parameters));
        parameters = new() { ["id"] = ["old"], ["ref"] = ["y"] };
        new GoogleDistributionService().OpenProductPage("x", parameters);
        Assert.Equal("old", parameters["id"][0]);
    }

    [Fact]
    public void An_email_address_cannot_inject_headers()
    {
        EmailManager.SendEmail("a@b.invalid\r\nBcc: all@b.invalid", "Hi\r\nBcc: x", "Text", false, null, null, null, false);
        string[] headers = File.ReadAllText(EmailManager.DraftPath).Split("\r\n\r\n")[0].Split("\r\n");
        Assert.DoesNotContain(headers, line => line.StartsWith("Bcc", StringComparison.Ordinal));
    }

    [Fact]
    public void The_hardware_service_reports_what_a_desktop_has()
    {
        var machine = new HardwareService(new PermissionsService());
        var display = machine.GetDevice<IDisplay>(0)!;
        Assert.Equal(((1024, 768), true, 0), (display.Resolution, display.IsLandscape, display.DensityScale));
        Assert.Null(machine.GetDevice<IDisplay>(1));
        Assert.Null(machine.GetDevices<IDisposable>());
        Assert.True(machine.GetDevice<IStorage>(0)!.AvailableFreeSpace > 0);
        Assert.Throws<ArgumentOutOfRangeException>(() => machine.GetDevice<IDisplay>(-1));
        Assert.Equal([3, 2, 1, 0], new[] { 400f, 326, 200, 120 }.Select(GenericDisplay.GetDensityScale));
        Assert.Equal(4.5875f, GenericDisplay.GetDiagonalSizeInInches(1080, 1920, 480));
    }

    sealed class TestDeepLinks : IDeepLinkHandler
    {
        public static readonly List<string> Called = [];
        [DeepLink("game://shop")] static void Two(string name, int count) => Called.Add($"two {name} {count}");
        [DeepLink("game://shop")] static void Three(string a, string b, string c) => Called.Add($"three {a}{b}{c}");
        [DeepLink("game://all", OverrideHandlers = true)] static void All(string path) => Called.Add($"all {path}");
    }

    [Theory]
    [InlineData(" game://shop/a//7/ ", "two a 7", null)]
    [InlineData("game://shop/a/b/c", "three abc", null)]
    [InlineData("""{"url":"game://all/shop/item/7"}""", "all shop/item/7", null)]
    [InlineData("game://shop/a/b/c/d", null, "takes 4 parameters")]
    [InlineData("game://shop/a/many", null, "parameters do not match")]
    [InlineData("game://home", null, "unexpected host")]
    [InlineData("other://y/1", null, "unexpected scheme")]
    [InlineData("nothing", null, "Invalid Uri Format")]
    [InlineData("""{"url":-}""", null, "Invalid Uri Format")]
    public void A_link_finds_its_handler(string link, string? call, string? error)
    {
        TestDeepLinks.Called.Clear();
        Vorel.DeepLinks.Interop.NativeApp.Open(link);                                     // before anybody listens, so it is queued
        DeepLinkManager.PrewarmInstance();
        game.Frame(2);
        Assert.Equal(call == null ? [] : [call], TestDeepLinks.Called);
        if (error == null) Assert.Empty(game.Errors);
        else Assert.Contains(game.Errors, it => it.Contains(error));
    }

    sealed class FakeReferrerService(string? details) : IInstallReferrerService
    {
        public int Connections;
        public bool IsConnected { get; private set; }
        public string? ReferrerDetailsJson => details;
        public void Disconnect() => IsConnected = false;
        public void Connect(GooglePlayInstallReferrerClient client)
        {
            Connections++;
            IsConnected = details != null;
            if (IsConnected) client.OnServiceConnected();
            else client.OnServiceUnavailable();
        }
    }

    [Fact]
    public void The_store_is_asked_for_the_install_referrer_once()
    {
        var unavailable = new FakeReferrerService(null);
        var client = new GooglePlayInstallReferrerClient(unavailable);
        for (int i = 0; i < 2; i++, game.Frame(2)) client.RequestDetails();
        Assert.Equal(2, unavailable.Connections);

        var available = new FakeReferrerService("""{"installReferrer":"friend","InstallBeginTimestampSeconds":12}""");
        for (int run = 0; run < 2; run++)
        {
            int receivedCount = 0;
            client = new(available);
            client.DetailsReceived += it => { Assert.Equal(("friend", 12), (it.InstallReferrer, it.InstallBeginTimestampSeconds)); receivedCount++; };
            client.RequestDetails();
            game.Frame(3);
            Assert.Equal((1, 1, false), (receivedCount, available.Connections, available.IsConnected));
        }
        Prefs.Set(GooglePlayInstallReferrerClient.PlayerPrefKeys.ReferrerDetailsJson, "{spoilt");
        Assert.Null(new GooglePlayInstallReferrerClient(available).Details);
    }
}
