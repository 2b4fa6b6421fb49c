namespace Vorel.Cameras;

/// <summary>Shows some views larger than others by changing the orthographic size.</summary>
public class SceneCameraSetup : DataAsset
{
    public const string Path = "Prefabs/Cameras/SceneCameraSetup";

    [Stored] public bool _respectSafeAreas = true;
    [Stored] public float _defaultCameraOrthographicSize = 384;
    [Stored] public float _minSupportAspectRatio = 4f / 3;                                // the only aspect ratio that is left unchanged
    [Stored] public float _orthographicSize = 320;
    [Stored] public List<string> _sceneKeys = [];
    string? shownKey;

    public static SceneCameraSetup? GetCameraSetup() => Resources.Load<SceneCameraSetup>(Path);

    public bool ShouldApplyCameraChanges() => _respectSafeAreas && (float)Host.Width / Host.Height != _minSupportAspectRatio;
    public bool ContainsKeyForScene(string sceneKey) => _sceneKeys.Contains(sceneKey);

    public void RefreshCamerasForScene(string sceneKey)
    {
        shownKey = sceneKey;
        if (!ShouldApplyCameraChanges()) return;
        if (ContainsKeyForScene(sceneKey)) CameraManager.Instance.ChangeOrthographicSize(_orthographicSize);
        else ReloadDefaults();
    }

    /// <summary>Restores the defaults first: at the unchanged aspect ratio, RefreshCamerasForScene does nothing and would keep the previous size.</summary>
    internal void RefreshAfterResize()
    {
        ReloadDefaults();
        if (shownKey is not null) RefreshCamerasForScene(shownKey);
    }

    public void ReloadDefaults() => CameraManager.Instance.ChangeOrthographicSize(_defaultCameraOrthographicSize);
}
