using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Renders the stable in order: the room, the sprites behind the horse, the horse, and the rest of the screen.
/// The game zooms by scaling a flat picture and moving the horse; here both become one field of view.</summary>
sealed class StableCameraRig : Component
{
    public const float FloorY = 999.1f;
    const float WideFieldOfView = 30.5f, WideAimHeight = 1.32f, NearAimHeight = 1.50f, HalfHeight = 384;

    [Stored] public Camera RoomCamera = null!, HorseCamera = null!;
    [Stored] public Node Zoom = null!;

    bool hasBorrowed, wasOrthographic;
    Vector3 savedPosition;
    Engine.ClearMode savedClearMode;
    int savedMask;
    float savedNear, savedFar, savedSize;

    public static StableCameraRig Make(Node root, Node zoom)
    {
        var it = new Node("Eyes", root).Add<StableCameraRig>();
        it.Zoom = zoom;
        it.RoomCamera = AddCamera("PlaceCamera", -5, Engine.ClearMode.Sky, "Default");
        it.RoomCamera.Node.Add<LetterboxCamera>();
        it.HorseCamera = AddCamera("PerspectiveStableCamera", 5, Engine.ClearMode.Depth, "Character");
        it.HorseCamera.Node.Add<ManagedCamera>().CameraName = "PerspectiveStableCamera";
        return it;

        Camera AddCamera(string name, float depth, Engine.ClearMode mode, string layer)
        {
            var camera = new Node(name, it.Node) { Position = StableView.CHARACTER_CAMERA_ZOOMED_OUT_POSTION }.Add<Camera>();
            camera.Depth = depth;
            camera.ClearMode = mode;
            camera.Mask = Layers.Mask(layer);
            camera.Near = 0.3f;
            camera.Far = 90;
            camera.FieldOfView = WideFieldOfView;
            return camera;
        }
    }

    protected override void OnEnabled() => ApplyLight();

    protected override void OnFirstFrame()
    {
        ApplyLight();                                               // the previous screen may have closed after this one opened
        UpdateCameras();
    }

    protected override void OnLateFrame() => UpdateCameras();

    void UpdateCameras()
    {
        if (CameraManager.Instance.MainCamera is { } main && !(main.Enabled && main.IsOrthographic && main.ClearMode == Engine.ClearMode.Depth))
            BorrowMainCamera(main);
        float zoom = Zoom.LocalScale.X, aim = Mix(WideAimHeight, NearAimHeight, Math.Clamp((zoom - 1) * 4, 0, 1));
        var eye = HorseCamera.Node;
        eye.LookAt(V(0, FloorY + aim, 0));
        HorseCamera.FieldOfView = 2 * MathF.Atan(MathF.Tan(WideFieldOfView / 2 * MathF.PI / 180) / zoom) * 180 / MathF.PI;
        RoomCamera.Node.Position = eye.Position;
        RoomCamera.Node.Rotation = eye.Rotation;
        RoomCamera.FieldOfView = HorseCamera.FieldOfView;
        // Lowers the sprites as far as the floor sinks when the camera aims higher.
        float spriteY = aim > WideAimHeight ? (HorseCamera.WorldToViewport(V(0, FloorY + WideAimHeight, 0)).Y * 2 - 1) * HalfHeight : 0;
        Zoom.Position = Zoom.Position with { Y = spriteY };
    }

    // The main camera renders the sprites behind the horse; other screens get it back as it was.
    void BorrowMainCamera(Camera main)
    {
        if (!hasBorrowed)
        {
            hasBorrowed = true;
            savedPosition = main.Node.Position;
            wasOrthographic = main.IsOrthographic;
            savedClearMode = main.ClearMode;
            savedMask = main.Mask;
            savedNear = main.Near;
            savedFar = main.Far;
            savedSize = main.Size;
        }
        (main.Node.Position, main.Node.Rotation) = (V(0, 0, -900), Quaternion.Identity);
        main.Enabled = true;
        main.IsOrthographic = true;
        main.Near = 1;
        main.Far = 2000;
        main.Size = HalfHeight;
        (main.ClearMode, main.Mask) = (Engine.ClearMode.Depth, Layers.Mask("Default"));
    }

    protected override void OnDestroyed()
    {
        if (!hasBorrowed || CameraManager.Current?.MainCamera is not { } main) return;
        main.Node.Position = savedPosition;
        main.IsOrthographic = wasOrthographic;
        main.ClearMode = savedClearMode;
        main.Mask = savedMask;
        main.Near = savedNear;
        main.Far = savedFar;
        main.Size = savedSize;
    }

    public static void ApplyLight()
    {
        SceneEnvironment.HasFog = true;
        SceneEnvironment.FogIsLinear = false;
        SceneEnvironment.FogDensity = 0.006f;
        SceneEnvironment.FogColor = ToColor(Hex(0xFFE9C8));
        (SceneEnvironment.SunDirection, SceneEnvironment.SunLight, SceneEnvironment.AmbientLight) =
            (Vector3.Normalize(V(-0.55f, 0.70f, -0.62f)), new(1.12f, 1.0f, 0.84f), new(0.50f, 0.38f, 0.56f));
        SceneEnvironment.SkyLight = new(0.15f, 0.14f, 0.18f);
        SceneEnvironment.RimLight = new(1, 0.82f, 0.5f);
        SceneEnvironment.Wetness = 0;
        SceneEnvironment.Snow = 0;
    }
}
