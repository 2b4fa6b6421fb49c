using Vorel.Core;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;
using Vorel.Initialization;
using Vorel.Platforms;
using Vorel.UI.Components.Text;

namespace Vorel.Flow.Initialization;

/// <summary>Sets up the flow: document, first view, back key and loading screen. The launch itself follows after initialization.</summary>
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

        // skip the storage query if no free space is required
        long required = GetRequiredFreeSpace(settings);
        if (required < 0 || GetAvailableFreeSpace(CoreServices.Get<IHardwareService>()!) >= required) OnSuccess();
        else ShowInsufficientFreeSpaceDialog(settings, OnFailure);
    }

    public static BackButton CreateBackButton() => BackButton.Create();

    /// <summary>Free space on the first storage device; -1 if there is none.</summary>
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

/// <summary>Shows the first view once all modules have been initialized.</summary>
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
        Log.Error(HostErrors.FilesAreDamaged);                           // without any view the window would stay empty forever
        Host.ShowMessageBox(Host.Title, HostErrors.FilesAreDamaged, "OK");
        Host.Quit();
    }
}
