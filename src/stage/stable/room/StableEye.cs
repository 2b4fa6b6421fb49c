using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Looks into the stable: first the place, then the flat things behind the horse, then the horse, then the rest of the screen.
/// The game knows a flat picture that is stretched and a horse that walks; here both become one lens.</summary>
sealed class StableEye : Component
{
    public const float Floor = 999.1f;
    const float Wide = 30.5f, AimWide = 1.32f, AimNear = 1.50f, HalfHeight = 384;

    [Stored] public Camera m_Place = null!, m_Horse = null!;
    [Stored] public Node m_Zoom = null!;

    bool hadPlace, wasFlat;
    Vector3 place;
    Engine.Backdrop backdrop;
    int mask;
    float near, far, size;

    public static StableEye Make(Node root, Node zoom)
    {
        var it = new Node("Eyes", root).Add<StableEye>();
        it.m_Zoom = zoom;
        it.m_Place = Eye("PlaceCamera", -5, Engine.Backdrop.Sky, "Default");
        it.m_Place.Node.Add<FittingCamera>();
        it.m_Horse = Eye("PerspectiveStableCamera", 5, Engine.Backdrop.Depth, "Character");
        it.m_Horse.Node.Add<ManagedCamera>().CameraName = "PerspectiveStableCamera";
        return it;

        Camera Eye(string name, float depth, Engine.Backdrop backdrop, string layer)
        {
            var camera = new Node(name, it.Node) { Position = StableView.CHARACTER_CAMERA_ZOOMED_OUT_POSTION }.Add<Camera>();
            camera.Depth = depth;
            camera.Backdrop = backdrop;
            camera.Mask = Layers.Mask(layer);
            camera.Near = 0.3f;
            camera.Far = 90;
            camera.FieldOfView = Wide;
            return camera;
        }
    }

    protected override void OnEnabled() => Shine();

    protected override void OnFirstFrame()
    {
        Shine();                                                    // the screen before may have gone after this one came
        Follow();
    }

    protected override void OnLateFrame() => Follow();

    void Follow()
    {
        if (CameraManager.Instance.MainCamera is { } main && !(main.Enabled && main.IsFlat && main.Backdrop == Engine.Backdrop.Depth))
            Borrow(main);
        float zoom = m_Zoom.LocalScale.X, aim = Mix(AimWide, AimNear, Math.Clamp((zoom - 1) * 4, 0, 1));
        var eye = m_Horse.Node;
        eye.LookAt(V(0, Floor + aim, 0));
        m_Horse.FieldOfView = 2 * MathF.Atan(MathF.Tan(Wide / 2 * MathF.PI / 180) / zoom) * 180 / MathF.PI;
        m_Place.Node.Position = eye.Position;
        m_Place.Node.Rotation = eye.Rotation;
        m_Place.FieldOfView = m_Horse.FieldOfView;
        // The flat things sink as far as the floor does when the eye looks higher.
        float floor = aim > AimWide ? (m_Horse.ToViewport(V(0, Floor + AimWide, 0)).Y * 2 - 1) * HalfHeight : 0;
        m_Zoom.Position = m_Zoom.Position with { Y = floor };
    }

    // The main camera sees what hangs and stands behind the horse; other screens get it back as it was.
    void Borrow(Camera main)
    {
        if (!hadPlace)
        {
            hadPlace = true;
            place = main.Node.Position;
            wasFlat = main.IsFlat;
            backdrop = main.Backdrop;
            mask = main.Mask;
            near = main.Near;
            far = main.Far;
            size = main.Size;
        }
        (main.Node.Position, main.Node.Rotation) = (V(0, 0, -900), Quaternion.Identity);
        main.Enabled = true;
        main.IsFlat = true;
        main.Near = 1;
        main.Far = 2000;
        main.Size = HalfHeight;
        (main.Backdrop, main.Mask) = (Engine.Backdrop.Depth, Layers.Mask("Default"));
    }

    protected override void OnDestroyed()
    {
        if (!hadPlace || CameraManager.Current?.MainCamera is not { } main) return;
        main.Node.Position = place;
        main.IsFlat = wasFlat;
        main.Backdrop = backdrop;
        main.Mask = mask;
        main.Near = near;
        main.Far = far;
        main.Size = size;
    }

    public static void Shine()
    {
        Surroundings.Fog = true;
        Surroundings.FogIsLinear = false;
        Surroundings.FogDensity = 0.006f;
        Surroundings.FogColor = Ink(Hex(0xFFE9C8));
        (Surroundings.Sun, Surroundings.Key, Surroundings.Shade) =
            (Vector3.Normalize(V(-0.55f, 0.70f, -0.62f)), new(1.12f, 1.0f, 0.84f), new(0.50f, 0.38f, 0.56f));
        Surroundings.SkyLight = new(0.15f, 0.14f, 0.18f);
        Surroundings.Rim = new(1, 0.82f, 0.5f);
        Surroundings.Wet = 0;
        Surroundings.Snow = 0;
    }
}
