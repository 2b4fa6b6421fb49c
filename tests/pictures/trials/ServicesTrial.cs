using System.Globalization;
using Engine;
using Velmora.Stage;
using Vorel.Analytics.Debugging;
using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Localization.Services;
using Vorel.Networking;
using Vorel.Ntp;
using Vorel.Permissions;
using Vorel.Platforms;
using Vorel.Platforms.Applications;
using Vorel.Platforms.Desktop;

namespace Velmora.Tests.Pictures;

/// <summary>What the services know about this machine, and a panel that lists telemetry events.</summary>
sealed class ServicesTrial : StageModule
{
    public override void Register(AssetRegistry registry) => registry.AddScene("ServicesTrial", Show);

    static void Show()
    {
        var root = Prompt.Screen("ServicesTrial", 0x3B2F4A);
        for (int i = 0; i < ServicesTrialView.LineCount; i++) Ui.Label(root, $"Line{i}", "", 0, 340 - i * 36, 980, 34, 18, 0xFFFFFF);
        root.Add<ServicesTrialView>();
        root.Add<GuiTelemetryTest>();
        Ui.Finish(root);
    }
}

sealed class ServicesTrialView : Component
{
    public const int LineCount = 8;

    BackButton? back;
    INativeSpinner? spinner;
    int presses;
    readonly GenericCpu processor = new();
    readonly GenericGpu graphics = new();

    protected override void OnCreated()
    {
        Trial.Begin();
        if (CoreServices.Get<IHardwareService>() != null) return;
        CoreServices.Set<IPlatformService>(new DesktopPlatformService());
        CoreServices.Set<IApplicationService>(new DesktopApplicationService());
        CoreServices.Set<IHardwareService>(new HardwareService(new PermissionsService()));
    }

    protected override void OnFirstFrame()
    {
        back = BackButton.Create();
        back.Released += () => presses++;
        Run(Refresh());
    }

    /// <summary>Space starts something that takes a while.</summary>
    protected override void OnFrame()
    {
        if (!Input.JustPressed(Keys.Space)) return;
        if (spinner != null) spinner.Hide();
        else
        {
            spinner = CoreServices.Get<IPlatformService>()!.CreateNativeSpinner();
            spinner.IsOverlayVisible = true;
            spinner.Hidden += () => spinner = null;
            spinner.Show();
        }
    }

    System.Collections.IEnumerator Refresh()
    {
        while (true)
        {
            string[] lines = Describe();
            for (int i = 0; i < lines.Length; i++) Node.FindChild($"Line{i}")!.Get<WorldText>()!.Text = lines[i];
            yield return Wait.RealSeconds(0.5f);
        }
    }

    string[] Describe()
    {
        var (system, program, machine) =
            (CoreServices.Get<IPlatformService>()!, CoreServices.Get<IApplicationService>()!, CoreServices.Get<IHardwareService>()!);
        var display = machine.GetDevice<IDisplay>()!;
        return
        [
            $"{program.Name} {program.Version}, build {program.Revision}, on {system.Family} {system.Version}",
            string.Create(CultureInfo.InvariantCulture,
                $"Window {display.Resolution}, {display.DensityDpi} dpi, {display.PhysicalSize} inches, density {display.DensityScale}"),
            $"Free space {machine.GetDevice<IStorage>()!.AvailableFreeSpace >> 30} GB, memory {machine.SystemMemorySize} MB",
            $"{processor.Count} x {processor.Name} at {processor.Frequency} MHz, {graphics.Name}",
            $"Language {CoreServices.Get<ILocalizationService>()!.Locale?.ID}, of the system {Host.Language}",
            $"Internet: {(VorelInternetReachability.Instance.IsInternetReachable ? "yes" : "no")}, by way {new GenericNetworkAdapter().Reachability}",
            $"Time {ValidatedTime.UtcTime:u}, {(ValidatedTime.IsTrusted ? "trusted" : "not trusted")}",
            $"Back key released {presses} times",
        ];
    }
}
