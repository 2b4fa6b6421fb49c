using System.Numerics;
using Engine;
using Vorel.Cameras;

namespace Velmora.Tests.Framework.Foundation;

public sealed class CameraTests
{
    sealed class Stage(CameraDimension fitTo) : StageModule
    {
        public override void Register(AssetRegistry registry)
        {
            registry.AddTemplate("Prefabs/Cameras/MainCamera", () => Make("MainCamera", -1));
            registry.AddTemplate("Prefabs/Cameras/GUICamera", () => Make("GUICamera", 0));
            registry.AddAsset("Prefabs/Cameras/CameraAspect", () =>
            {
                var aspect = DataAsset.Make<CameraAspect>();
                aspect._screenSizeTallest = new(4, 3);
                aspect._screenSizeWidest = new(16, 9);
                aspect._fitTo = fitTo;
                return aspect;
            });
            registry.AddAsset("Prefabs/Cameras/SceneCameraSetup", () =>
            {
                var setup = DataAsset.Make<SceneCameraSetup>();
                setup._sceneKeys = ["LARGE"];
                return setup;
            });
        }

        static Node Make(string name, float depth)
        {
            var camera = new Node(name).Add<Camera>();
            camera.IsOrthographic = true;
            camera.Size = 384;
            camera.Depth = depth;
            return camera.Node;
        }
    }

    static Headless Start(int width, int height, CameraDimension fitTo = CameraDimension.Width) => Headless.Start(it =>
    {
        (it.Width, it.Height) = (width, height);
        it.Stage.Add(new Stage(fitTo));
    });

    [Theory]
    [InlineData(CameraDimension.Width, 2340, 1080, 1.7777778f, 384, 0.08974358f, 0, 0.8205128f, 1)]
    [InlineData(CameraDimension.Width, 1920, 1080, 1.7777778f, 216, 0, 0, 1, 1)]
    [InlineData(CameraDimension.Width, 1024, 768, 1.3333334f, 288, 0, 0, 1, 1)]
    [InlineData(CameraDimension.Width, 1000, 1000, 1.3333334f, 288, 0, 0.125f, 1, 0.75f)]
    [InlineData(CameraDimension.Height, 1600, 1080, 1.4814814f, 384, 0, 0, 1, 1)]
    [InlineData(CameraDimension.Height, 1000, 1000, 1.3333334f, 288, 0, 0.125f, 1, 0.75f)]
    public void The_view_keeps_its_aspect_ratio_between_letterbox_bars(CameraDimension fitTo,
        int width, int height, float aspect, float size, float x, float y, float w, float h)
    {
        using var game = Start(width, height, fitTo);
        var camera = CameraManager.Instance.MainCamera;
        Assert.Equal(aspect, camera.Aspect, 1e-6f);
        Assert.Equal(size, camera.Size, 1e-3f);
        Assert.Equal(0, Vector4.Distance(new(x, y, w, h), new(camera.Viewport.X, camera.Viewport.Y, camera.Viewport.Width, camera.Viewport.Height)), 1e-5f);
    }

    [Theory]
    [InlineData(1920, 320, 384, 2)]
    [InlineData(1440, 288, 288, 0)]
    public void Listed_views_are_shown_larger_except_in_a_4_to_3_window(int width, float listed, float other, int expectedChanges)
    {
        using var game = Start(width, 1080);
        int changed = 0;
        CameraManager.OnOrthograpicCameraSizeChanged += () => changed++;
        var manager = CameraManager.Instance;
        manager.CameraSetup!.RefreshCamerasForScene("LARGE");
        Assert.Equal((listed, listed), (manager.MainCamera.Size, manager.GUICamera!.Size));
        manager.CameraSetup.RefreshCamerasForScene("OTHER");
        Assert.Equal(other, manager.MainCamera.Size);
        Assert.Equal(expectedChanges, changed);
    }

    [Fact]
    public void Cameras_are_known_by_name()
    {
        using var game = Start(1024, 768);
        var manager = CameraManager.Instance;
        Assert.Equal(["MainCamera", "GUICamera"], manager.RegisteredKeys);

        var node = new Node("Third");
        var third = node.Add<Camera>();
        node.Add<DepthModifier>();
        Assert.Equal(1, third.Depth);
        manager.RegisterCamera("Third", third);
        manager.RegisterCamera("Third", manager.MainCamera);
        Assert.Same(third, manager["Third"]);

        manager.SetAllCamerasEnabled(false, ["GUICamera"]);
        Assert.Equal((false, true, false), (manager.MainCamera.Enabled, manager.GUICamera!.Enabled, third.Enabled));
        EngineObject.DestroyNow(node);
        Assert.Null(manager["Third"]);
        Assert.Equal(["Camera with this name already exists!", "Camera is not registered"], game.Errors);
    }
}
