using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>The two permanent cameras, and the window shapes that they fill.</summary>
sealed class Cameras : StageModule
{
    const float HalfHeight = 384;                                   // of the 1024 x 768 design screen

    public override void Register(AssetRegistry registry)
    {
        Host.ClearColor = ToColor(Hex(0x2A1238));                       // bars in windows of unusual shapes
        registry.AddTemplate(CameraManager.MainCameraPath, () => Make("MainCamera", camera =>
        {
            camera.Node.Tag = "MainCamera";
            (camera.FieldOfView, camera.Near, camera.Far) = (45, 0.3f, 600);
            // visible for a moment between two videos, which start and end in this color
            (camera.ClearMode, camera.ClearColor) = (ClearMode.Color, ToColor(Hex(VideoScreen.PaperColor)));
            camera.Mask = ~Layers.Mask("GUI", "UI", ExtendedScrollableView.LAYER_TO_PRESERVE_SHADER);
        }));
        registry.AddTemplate(CameraManager.GUICameraPath, () => Make("GUICamera", camera =>
        {
            camera.Node.LocalPosition = new(0, 0, -200);
            camera.IsOrthographic = true;
            camera.Near = 1;
            camera.Far = 1000;
            camera.Depth = 10;
            camera.ClearMode = ClearMode.Depth;
            camera.Mask = Layers.Mask("GUI", "UI", ExtendedScrollableView.LAYER_TO_PRESERVE_SHADER);
        }));
        // fixed height; the width follows the window from 4:3 to 12:5, the widest format that is sold as 21:9
        registry.AddAsset(CameraSizeCalculator.CameraAspectPath, () =>
        {
            var aspect = DataAsset.Make<CameraAspect>();
            (aspect._screenSizeTallest, aspect._screenSizeWidest) = (new(4, 3), new(12, 5));
            aspect._fitTo = CameraDimension.Height;
            aspect._fixedCameraWidth = 1024;
            return aspect;
        });
        // empty: every view is laid out for the full height, so none has to be enlarged
        registry.AddAsset(SceneCameraSetup.Path, DataAsset.Make<SceneCameraSetup>);
    }

    static Node Make(string name, Action<Camera> set)
    {
        var node = new Node(name);
        var camera = node.Add<Camera>();
        camera.Size = HalfHeight;
        set(camera);
        node.Add<CameraSetup>().AddToTouchManager = true;
        return node;
    }
}

/// <summary>Limits a screen's own camera to the part of the window that the interface fills.</summary>
sealed class LetterboxCamera : Component
{
    protected override void OnEnabled()
    {
        Host.Resized += Fit;
        Fit();
    }

    protected override void OnDisabled() => Host.Resized -= Fit;

    void Fit()
    {
        if (CameraManager.Instance.GUICamera is { } gui) Node.Get<Camera>()!.Viewport = gui.Viewport;
    }
}
