using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Initialization;
using Vorel.Platforms;
using Vorel.UI.Components.Text;

namespace Vorel.Flow.Initialization;

/// <summary>Makes the flow ready: document, first screen, back key, loading screen. The launch itself comes after start-up.</summary>
public class FlowInitializer : ModuleInitializer<FlowSettings>
{
    public override bool IsModuleInitialized() => !FlowManager.IsInstanceNull;

    public override void InitializeModule()
    {
        var (flow, settings) = (FlowManager.Instance, Settings!);
        flow.SetBackButton(CreateBackButton());
        flow.BackSFX = settings.BackSFX;
        flow.LoadingScreenTemplate = settings.LoadingScreen;
        flow.OverlayTemplate = settings.Overlay;
        flow.IsCloudSyncOnSceneChangeEnabled = settings.IsCloudSyncOnSceneChangeEnabled;
        flow.Initialize(settings.FlowResourcePath, settings.InitialViewKey);

        // no device is asked when nothing is required of it
        long required = GetRequiredFreeSpace(settings);
        if (required < 0 || GetAvailableFreeSpace(CoreServices.Get<IHardwareService>()!) >= required) OnSuccess();
        else ShowInsufficientFreeSpaceDialog(settings, OnFailure);
    }

    public static BackButton CreateBackButton() => BackButton.Create();

    /// <summary>Of the first storage device; -1 without one.</summary>
    public static long GetAvailableFreeSpace(IHardwareService service)
    {
        ArgumentNullException.ThrowIfNull(service);
        return service.GetDevice<IStorage>(0)?.AvailableFreeSpace ?? -1;
    }

    public static long GetRequiredFreeSpace(FlowSettings settings)
    {
        ArgumentNullException.ThrowIfNull(settings);
        return settings.RequiredFreeSpace;
    }

    public static void ShowInsufficientFreeSpaceDialog(FlowSettings settings, Action? onConfirm)
    {
        ArgumentNullException.ThrowIfNull(settings);
        if (CoreServices.Get<IPlatformService>()?.CreateNativeDialog() is { } dialog)
        {
            (dialog.Title, dialog.Message) = (GetLocalizedText(settings.StorageErrorTitleKey), GetLocalizedText(settings.StorageErrorMessageKey));
            dialog.AddButton(new(0, GetLocalizedText(settings.StorageErrorButtonKey), null));
            dialog.Show();
        }
        onConfirm?.Invoke();
    }

    public static string GetLocalizedText(string key)
    {
        ArgumentNullException.ThrowIfNull(key);
        return LocalizedTextUtility.GetLocalizedText(key, key);
    }
}

/// <summary>Runs once everything has started: shows the first screen.</summary>
public class FlowPostInitializationAction : ScriptableAction
{
    public override void Invoke()
    {
        if (FlowManager.Current is not { } flow) return;
        if (flow.Views.Count > 0)
        {
            flow.LaunchFromScene(Scenes.Active, useLoading: true);
            return;
        }
        Log.Error(Announcement.FilesAreDamaged);                         // without a single screen the window would stay empty for ever
        Host.Ask(Host.Title, Announcement.FilesAreDamaged, "OK");
        Host.Quit();
    }
}
