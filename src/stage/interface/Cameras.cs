using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>The two cameras that are always there, and the window shapes they fill.</summary>
sealed class Cameras : StageModule
{
    const float HalfHeight = 384;                                   // of the design screen of 1024 x 768

    public override void Register(Catalogue catalogue)
    {
        Host.Margins = Ink(Hex(0x2A1238));                              // beside the picture in windows of odd shapes
        catalogue.Template(CameraManager.MainCameraPath, () => Make("MainCamera", camera =>
        {
            camera.Node.Tag = "MainCamera";
            (camera.FieldOfView, camera.Near, camera.Far) = (45, 0.3f, 600);
            // seen for a moment between two films, which end and begin like this
            (camera.Backdrop, camera.Background) = (Backdrop.Color, Ink(Hex(VideoScreen.Paper)));
            camera.Mask = ~Layers.Mask("GUI", "UI", ExtendedScrollableView.LAYER_TO_PRESERVE_SHADER);
        }));
        catalogue.Template(CameraManager.GUICameraPath, () => Make("GUICamera", camera =>
        {
            camera.Node.LocalPosition = new(0, 0, -200);
            camera.IsFlat = true;
            camera.Near = 1;
            camera.Far = 1000;
            camera.Depth = 10;
            camera.Backdrop = Backdrop.Depth;
            camera.Mask = Layers.Mask("GUI", "UI", ExtendedScrollableView.LAYER_TO_PRESERVE_SHADER);
        }));
        // the height is always the same; from 4:3 to 12:5, the widest that is sold as 21:9, the width follows the window
        catalogue.Asset(CameraSizeCalculator.CameraAspectPath, () =>
        {
            var aspect = DataAsset.Make<CameraAspect>();
            (aspect._screenSizeTallest, aspect._screenSizeWidest) = (new(4, 3), new(12, 5));
            aspect._fitTo = CameraDimension.Height;
            aspect._fixedCameraWidth = 1024;
            return aspect;
        });
        // every view is laid out for the whole height, so none is listed to be shown larger
        catalogue.Asset(SceneCameraSetup.Path, DataAsset.Make<SceneCameraSetup>);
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

/// <summary>Beside the camera of a single screen: in windows of odd shapes it keeps to the part that the interface fills.</summary>
sealed class FittingCamera : Component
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
