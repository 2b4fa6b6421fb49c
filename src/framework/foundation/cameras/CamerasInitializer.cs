namespace Vorel.Cameras.Initialization;

public class CamerasSettings : Vorel.Initialization.ModuleSettings
{
    [Stored] public bool _isOverlayEnabled = true;
    [Stored] public Node?[] _overlayPrefabs = [];

    public bool IsOverlayEnabled => _isOverlayEnabled;
    public Node?[] OverlayPrefabs => _overlayPrefabs;
}

/// <summary>Creates the cameras and the objects that stay on top of every view.</summary>
public class CamerasInitializer : Vorel.Initialization.ModuleInitializer<CamerasSettings>
{
    public override void InitializeModule()
    {
        CameraManager.Init();
        if (Settings is { IsOverlayEnabled: true } settings)
            Vorel.Initialization.InitializerUtility.DontDestroyOnLoad(Vorel.Initialization.InitializerUtility.Instantiate(settings.OverlayPrefabs));
        OnSuccess();
    }

    public override bool IsModuleInitialized() => !CameraManager.IsInstanceNull;
}
