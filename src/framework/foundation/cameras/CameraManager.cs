// Holds the cameras by name and creates the two that always exist.

namespace Vorel.Cameras;

public class CameraManager : Component
{
    public const string MainCameraPath = "Prefabs/Cameras/MainCamera";
    public const string GUICameraPath = "Prefabs/Cameras/GUICamera";
    const string MainCameraName = "MainCamera";
    const string GUICameraName = "GUICamera";

    static CameraManager? s_instance;

    static CameraManager() => Statics.OnReset(() => (s_instance, OnOrthograpicCameraSizeChanged) = (null, null));

    public static event Action? OnOrthograpicCameraSizeChanged;
    public event Action? PreAwake;
    public event Action? PostAwake;
    public event Action? PreDestroy;
    public event Action? PostDestroy;

    readonly OrderedDictionary<string, Camera> _cameras = [];
    readonly CameraSizeCalculator _cameraResizer = new();

    public static bool IsInstanceNull => Current is null;

    /// <summary>Null if there is no live instance. Never creates one.</summary>
    public static CameraManager? Current => s_instance.IfExists();

    public static CameraManager Instance
    {
        get
        {
            Init();
            return s_instance!;
        }
    }

    public Camera MainCamera { get; private set; } = null!;
    public Camera? GUICamera => this[GUICameraName];
    public SceneCameraSetup? CameraSetup { get; set; }
    public List<string> RegisteredKeys => [.. _cameras.Keys];

    public Camera? this[string name]
    {
        get
        {
            if (_cameras.TryGetValue(name, out var camera) && camera is { Exists: true }) return camera;
            Log.Error("Camera is not registered");
            return null;
        }
    }

    public static void Init()
    {
        if (s_instance is { Exists: true }) return;
        var node = new Node(nameof(CameraManager));
        node.Add<CameraManager>();
        node.Persist();
    }

    protected override void OnCreated()
    {
        if (s_instance is { Exists: true })
        {
            Log.Warning("CameraManager has already been initialized.");
            return;
        }
        s_instance = this;
        CameraSetup = SceneCameraSetup.GetCameraSetup();
        _cameraResizer.CalculateAspect();
        PreAwake?.Invoke();
        MainCamera = CreateCamera(MainCameraPath, MainCameraName);
        CreateCamera(GUICameraPath, GUICameraName);
        PostAwake?.Invoke();
        RecalculateAspect();
        Host.Resized += OnResized;
    }

    protected override void OnDestroyed()
    {
        if (!ReferenceEquals(s_instance, this)) return;
        Host.Resized -= OnResized;
        PreDestroy?.Invoke();
        s_instance = null;
        PostDestroy?.Invoke();
    }

    Camera CreateCamera(string path, string name)
    {
        var template = Resources.Load<Node>(path) ?? throw new InvalidOperationException($"The camera template \"{path}\" is missing.");
        var copy = Copy(template);
        copy.Position = template.Position with { Z = template.LocalPosition.Z };
        var camera = copy.Get<Camera>() ?? throw new InvalidOperationException($"The template \"{path}\" has no camera.");
        RegisterCamera(name, camera, false);
        copy.Persist();
        return camera;
    }

    public void RegisterCamera(string? cameraName, Camera cam, bool applyAspect = true)
    {
        if (string.IsNullOrEmpty(cameraName)) Log.Error("Cannot register a camera with a null or empty string name.");
        else if (!_cameras.TryAdd(cameraName, cam)) Log.Error("Camera with this name already exists!");
        else if (applyAspect) ApplyAspect(cam);
    }

    public void UnregisterCamera(string? cameraName)
    {
        if (string.IsNullOrEmpty(cameraName) || !_cameras.Remove(cameraName)) Log.Warning("Camera already removed!");
    }

    public void ApplyAspect(Camera cam) => _cameraResizer.ApplyAspect(cam);

    public void RecalculateAspect()
    {
        _cameraResizer.CalculateAspect();
        foreach (var camera in _cameras.Values)
            if (camera is { Exists: true }) ApplyAspect(camera);
    }

    void OnResized()
    {
        RecalculateAspect();
        CameraSetup?.RefreshAfterResize();
    }

    public void ChangeOrthographicSize(float orthographicSize)
    {
        MainCamera.Size = orthographicSize;
        var gui = GUICamera;
        if (gui == null) return;
        gui.Size = orthographicSize;
        OnOrthograpicCameraSizeChanged?.Invoke();
    }

    public void SetAllCamerasEnabled(bool isEnabled, List<string>? excludedKeys = null)
    {
        foreach (var (name, camera) in _cameras)
            if (camera is { Exists: true } && excludedKeys?.Contains(name) != true) camera.Enabled = isEnabled;
    }
}
