using Vorel.Initialization;

namespace Vorel.Flow.Initialization;

public class FlowSettings : ModuleSettings
{
    [Stored] public string _flowResourcePath = "XML/Flow";
    [Stored] public PlatformSpecificString _initialViewKey = new("SPLASH");
    [Stored] public LoadingScreen? _loadingScreen;

    [Stored] public Sound? _backSFX;

    /// <summary>The dark overlay behind popups.</summary>
    [Stored] public Node? _overlay;
    [Stored] public string _storageErrorButtonKey = "OK";
    [Stored] public string _storageErrorMessageKey = "Insufficient free space.";
    [Stored] public string _storageErrorTitleKey = "Error";

    /// <summary>Free space in bytes required to start; -1 for no requirement.</summary>
    [Stored] public long _requiredFreeSpace = -1;
    [Stored] public bool _isCloudSyncOnSceneChangeEnabled = true;

    public string FlowResourcePath => _flowResourcePath;
    public string? InitialViewKey => _initialViewKey.Value;
    public LoadingScreen? LoadingScreen => _loadingScreen;
    public Sound? BackSFX => _backSFX;
    public Node? Overlay => _overlay;
    public string StorageErrorButtonKey => _storageErrorButtonKey;
    public string StorageErrorMessageKey => _storageErrorMessageKey;
    public string StorageErrorTitleKey => _storageErrorTitleKey;
    public long RequiredFreeSpace => _requiredFreeSpace;
    public bool IsCloudSyncOnSceneChangeEnabled => _isCloudSyncOnSceneChangeEnabled;
}
