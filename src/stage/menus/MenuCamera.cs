using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>Camera and light of a menu. The game's main camera is parked far in front of the screen: the fairy turns toward it, so she faces the player.</summary>
sealed class MenuCamera : Component
{
    static readonly Vector3 ParkedPosition = V(0, 0, -3000);

    [Stored] public Vector3 SunDirection = V(-0.5f, 0.75f, -0.6f);
    [Stored] public Color SunLight, AmbientLight, SkyLight, RimLight, FogColor;
    [Stored] public float FogDensity = 0.010f;

    public static Camera Make(Node root, Vector3 position, Vector3 target, float fov)
    {
        var node = new Node("Eye", root) { LocalPosition = position };
        node.LookAt(root.ToWorld(target));
        var camera = node.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (fov, 0.3f, 200);
        node.Add<LetterboxCamera>();
        camera.Mask = Layers.Mask("Character", "Default");
        var sky = camera.Sky = new Material(Shader.Find("sky")!);
        sky.Set("_Top", ToColor(Hex(0x5FB0F0)));
        sky.Set("_Middle", ToColor(Hex(0xB8DCF8)));
        sky.Set("_Horizon", ToColor(Hex(0xFFEFE6)));
        return camera;
    }

    public static MenuCamera AddLighting(Camera camera, int sunColor, float sunIntensity, int ambientColor, float ambientIntensity, int fogColor, float fogDensity)
    {
        var it = camera.Node.Add<MenuCamera>();
        it.SunLight = ToColor(Hex(sunColor) * sunIntensity);
        it.AmbientLight = ToColor(Hex(ambientColor) * ambientIntensity);
        it.FogColor = ToColor(Hex(fogColor));
        it.FogDensity = fogDensity;
        it.SkyLight = ToColor(Hex(0xA8D8F0) * 0.25f);
        it.RimLight = ToColor(Hex(0xFFE0A8) * 0.8f);
        return it;
    }

    protected override void OnEnabled() => ApplyLight();

    protected override void OnFirstFrame()
    {
        ApplyLight();                                               // the previous screen may have closed after this one opened
        ParkMainCamera();
    }

    void ParkMainCamera()
    {
        if (CameraManager.Instance.MainCamera is not { } main) return;
        main.Enabled = false;
        (main.Node.Position, main.Node.Rotation) = (ParkedPosition, Quaternion.Identity);
    }

    protected override void OnLateFrame()
    {
        if (CameraManager.Instance.MainCamera is { Enabled: true }) ParkMainCamera();
    }

    public void ApplyLight()
    {
        SceneEnvironment.HasFog = true;
        SceneEnvironment.FogIsLinear = false;
        SceneEnvironment.FogDensity = FogDensity;
        SceneEnvironment.FogColor = FogColor;
        (SceneEnvironment.SunDirection, SceneEnvironment.SunLight, SceneEnvironment.AmbientLight) = (Vector3.Normalize(SunDirection), SunLight, AmbientLight);
        SceneEnvironment.SkyLight = SkyLight;
        SceneEnvironment.RimLight = RimLight;
        SceneEnvironment.Wetness = 0;
        SceneEnvironment.Snow = 0;
    }
}
