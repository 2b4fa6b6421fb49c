using Engine.Canvases;
using Vorel.Cameras;

namespace Vorel.UI;

/// <summary>Binds a canvas to its camera and switches hit testing on or off.</summary>
public class VUICanvas : Component
{
    [Stored] public CanvasKind _renderModeOnEnable = CanvasKind.World;
    [Stored] public Camera? _renderCamera;
    Canvas? _canvas;
    CanvasGroup? _canvasGroup;

    /// <summary>If false, touches pass through the canvas.</summary>
    public bool IsTouchable
    {
        get => _canvasGroup == null || _canvasGroup.IsHitTestable;
        set { if (_canvasGroup != null) _canvasGroup.IsHitTestable = value; }
    }

    protected override void OnCreated()
    {
        (_canvas, _canvasGroup) = (Node.Get<Canvas>(), Node.Get<CanvasGroup>());
        _canvas?.Camera = GetCamera();
    }

    protected override void OnEnabled()
    {
        if (_canvas == null) return;
        _canvas.Kind = _renderModeOnEnable;
        SetDepth(0);
    }

    public Camera? GetCamera() => _renderCamera != null ? _renderCamera : CameraManager.Instance.GUICamera;
    public void SetDepth(float depth) => Node.LocalPosition = Node.LocalPosition with { Z = depth };
    public void DestroyCamera() { if (_renderCamera != null) Destroy(_renderCamera.Node); }
    public void SetRenderModeToCameraSpace() { if (_canvas != null) _canvas.Kind = CanvasKind.Camera; }
}

/// <summary>Attaches a canvas to the main camera or the GUI camera.</summary>
public class VorelUICanvasSetup : Component
{
    public enum CameraTypes { Main = 0, GUI = 1 }

    [Stored] public CameraTypes _cameraToAttachTo;

    protected override void OnEnabled()
    {
        if (Node.Get<Canvas>() is not { } canvas) return;
        canvas.Kind = CanvasKind.Camera;
        canvas.Camera = _cameraToAttachTo == CameraTypes.GUI ? CameraManager.Instance.GUICamera : CameraManager.Instance.MainCamera;
    }
}
