using Vorel.TouchInput;

namespace Vorel.Cameras;

/// <summary>Registers a camera under a name while it exists.</summary>
public class ManagedCamera : Component
{
    [Stored] public string CameraName = "";
    [Stored] public Camera? _camera;                                                  // default: the camera on this node

    protected override void OnCreated()
    {
        if (_camera == null) _camera = Node.Get<Camera>();
        CameraManager.Instance.RegisterCamera(CameraName, _camera!, true);
    }

    protected override void OnDestroyed() => CameraManager.Current?.UnregisterCamera(CameraName);
}

/// <summary>Makes the objects seen by the camera on this node touchable.</summary>
public class CameraSetup : Component
{
    [Stored] public bool AddToTouchManager;

    protected override void OnFirstFrame()
    {
        if (AddToTouchManager && Node.Get<Camera>() is { } camera) TouchManager.Instance.AddCamera(camera);
    }

    protected override void OnDestroyed()
    {
        if (AddToTouchManager && Node.Get<Camera>() is { } camera) TouchManager.Current?.RemoveCamera(camera);
    }
}

/// <summary>Draws its camera above all others.</summary>
public class DepthModifier : Component
{
    [Stored] public Camera? _camera;

    protected override void OnEnabled()
    {
        if (_camera == null) _camera = Node.Get<Camera>();
        var manager = CameraManager.Instance;
        float? highest = null;
        foreach (string name in manager.RegisteredKeys)
            if (manager[name] is { } camera && !(camera.Depth <= highest)) highest = camera.Depth;
        if (_camera != null && highest is { } depth) _camera.Depth = depth + 1;
    }
}

/// <summary>Marks objects that keep clear of a notch.</summary>
public class iPhoneX : Component;
