using Vorel.Cameras;

namespace Velmora.Stage;

/// <summary>The eye of a place in the menus, with its light. The game's main camera rests meanwhile, far before the screen: there the fairy looks.</summary>
sealed class MenuCamera : Component
{
    static readonly Vector3 Far = V(0, 0, -3000);

    [Stored] public Vector3 m_Sun = V(-0.5f, 0.75f, -0.6f);
    [Stored] public Color m_Key, m_Shade, m_SkyLight, m_Rim, m_Fog;
    [Stored] public float m_Haze = 0.010f;

    public static Camera Make(Node root, Vector3 eye, Vector3 to, float fov, string name = "Eye")
    {
        var node = new Node(name, root) { LocalPosition = eye };
        node.LookAt(root.ToWorld(to));
        var camera = node.Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (fov, 0.3f, 200);
        node.Add<FittingCamera>();
        camera.Mask = Layers.Mask("Character", "Default");
        var sky = camera.Sky = new Material(Shader.Find("sky")!);
        sky.Set("_Top", Ink(Hex(0x5FB0F0)));
        sky.Set("_Middle", Ink(Hex(0xB8DCF8)));
        sky.Set("_Horizon", Ink(Hex(0xFFEFE6)));
        return camera;
    }

    public static MenuCamera Light(Camera camera, int key, float keyPower, int shade, float shadePower, int fog, float haze)
    {
        var it = camera.Node.Add<MenuCamera>();
        it.m_Key = Ink(Hex(key) * keyPower);
        it.m_Shade = Ink(Hex(shade) * shadePower);
        it.m_Fog = Ink(Hex(fog));
        it.m_Haze = haze;
        it.m_SkyLight = Ink(Hex(0xA8D8F0) * 0.25f);
        it.m_Rim = Ink(Hex(0xFFE0A8) * 0.8f);
        return it;
    }

    protected override void OnEnabled() => Shine();

    protected override void OnFirstFrame()
    {
        Shine();                                                    // the screen before may have gone after this one came
        Rest();
    }

    void Rest()
    {
        if (CameraManager.Instance.MainCamera is not { } main) return;
        main.Enabled = false;
        (main.Node.Position, main.Node.Rotation) = (Far, Quaternion.Identity);
    }

    protected override void OnLateFrame()
    {
        if (CameraManager.Instance.MainCamera is { Enabled: true }) Rest();
    }

    public void Shine()
    {
        Surroundings.Fog = true;
        Surroundings.FogIsLinear = false;
        Surroundings.FogDensity = m_Haze;
        Surroundings.FogColor = m_Fog;
        (Surroundings.Sun, Surroundings.Key, Surroundings.Shade) = (Vector3.Normalize(m_Sun), m_Key, m_Shade);
        Surroundings.SkyLight = m_SkyLight;
        Surroundings.Rim = m_Rim;
        Surroundings.Wet = 0;
        Surroundings.Snow = 0;
    }
}
