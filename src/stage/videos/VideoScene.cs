using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Directs a video: places everything for any point in time. Replaces the lighting of the scene, and restores it afterwards.</summary>
abstract class VideoScene : Component, ISeekable
{
    [Stored] public Camera m_Camera = null!;
    [Stored] public MeshRenderer? m_FadeOverlay;                    // only in videos that begin and end as plain paper

    SceneEnvironment.Settings before;

    public abstract void Seek(float seconds);

    protected static Camera CreateCamera(Node root, float view)
    {
        var camera = new Node("Eye", root).Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (view, 0.3f, 700);
        camera.Sky = new Material(Shader.Find("sky")!);
        return camera;
    }

    public static Node AddMesh(Node parent, string name, Mesh? mesh, Material? material, Vector3 at = default, float size = 1)
    {
        var it = new Node(name, parent) { LocalPosition = at, LocalScale = new(size) }.Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (mesh, material);
        return it.Node;
    }

    // In front of everything else: a video fades in from the color of paper, and back to it.
    protected void AddFadeOverlay() =>
        m_FadeOverlay = AddMesh(m_Camera.Node, "Veil", Mesh.Quad, new Material(Shader.Find("sprite")!), V(0, 0, 0.5f), 2).Get<MeshRenderer>()!;

    protected void SetFadeAlpha(float share)
    {
        m_FadeOverlay!.Node.Active = share > 0.001f;
        m_FadeOverlay.SharedMaterial!.Tint = new(1, 1, 1, share);
    }

    protected void PlaceCamera(Vector3 from, Vector3 to)
    {
        m_Camera.Node.LocalPosition = from;
        m_Camera.Node.LookAt(m_Camera.Node.Parent!.ToWorld(to));
    }

    protected void ApplyLight(Atmosphere air, SkyColors sky)
    {
        SceneEnvironment.Fog = true;
        SceneEnvironment.FogIsLinear = false;
        SceneEnvironment.FogDensity = air.FogDensity;
        SceneEnvironment.FogColor = ToColor(air.FogColor);
        (SceneEnvironment.SunDirection, SceneEnvironment.SunLight, SceneEnvironment.AmbientLight) = (air.SunDirection, ToColor(air.SunLight), ToColor(air.AmbientLight));
        SceneEnvironment.SkyLight = ToColor(air.SkyLight);
        SceneEnvironment.RimLight = ToColor(air.RimLight);
        SceneEnvironment.Wetness = air.Wetness;
        SceneEnvironment.Snow = air.Snow;
        if (m_Camera.Sky is not { } backdrop) return;
        backdrop.Set("_Top", ToColor(Hex(sky.Top)));
        backdrop.Set("_Middle", ToColor(Hex(sky.Middle)));
        backdrop.Set("_Horizon", ToColor(air.FogColor));
    }

    protected void ApplyLight(string biome, eTimeOfDay hour) => ApplyLight(Atmospheres.At(biome, hour, "FINE"), HourLook.Of(hour).Sky);

    protected override void OnEnabled() => before = SceneEnvironment.Current;
    protected override void OnDisabled() => SceneEnvironment.Current = before;

    /// <summary>Eases from 0 to 1 with a slight overshoot, for things that open.</summary>
    protected static float Pop(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return 1 + 2.2f * MathF.Pow(t - 1, 3) + 1.2f * (t - 1) * (t - 1);
    }
}
