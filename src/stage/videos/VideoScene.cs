using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Directs a video: places everything for any point in time. Replaces the lighting of the scene, and restores it afterwards.</summary>
abstract class VideoScene : Component, ISeekable
{
    [Stored] public Camera Camera = null!;
    [Stored] public MeshRenderer? FadeOverlay;                      // only in videos that begin and end as plain paper

    SceneEnvironment.Settings savedSettings;

    public abstract void Seek(float seconds);

    protected static Camera CreateCamera(Node root, float fieldOfView)
    {
        var camera = new Node("Eye", root).Add<Camera>();
        (camera.FieldOfView, camera.Near, camera.Far) = (fieldOfView, 0.3f, 700);
        camera.Sky = new Material(Shader.Find("sky")!);
        return camera;
    }

    public static Node AddMesh(Node parent, string name, Mesh? mesh, Material? material, Vector3 position = default, float size = 1)
    {
        var renderer = new Node(name, parent) { LocalPosition = position, LocalScale = new(size) }.Add<MeshRenderer>();
        (renderer.Mesh, renderer.SharedMaterial) = (mesh, material);
        return renderer.Node;
    }

    // In front of everything else: a video fades in from the color of paper, and back to it.
    protected void AddFadeOverlay() =>
        FadeOverlay = AddMesh(Camera.Node, "Veil", Mesh.Quad, new Material(Shader.Find("sprite")!), V(0, 0, 0.5f), 2).Get<MeshRenderer>()!;

    protected void SetFadeAlpha(float alpha)
    {
        FadeOverlay!.Node.Active = alpha > 0.001f;
        FadeOverlay.SharedMaterial!.Tint = new(1, 1, 1, alpha);
    }

    protected void PlaceCamera(Vector3 position, Vector3 target)
    {
        Camera.Node.LocalPosition = position;
        Camera.Node.LookAt(Camera.Node.Parent!.ToWorld(target));
    }

    protected void ApplyLight(Atmosphere atmosphere, SkyColors sky)
    {
        SceneEnvironment.HasFog = true;
        SceneEnvironment.FogIsLinear = false;
        SceneEnvironment.FogDensity = atmosphere.FogDensity;
        SceneEnvironment.FogColor = ToColor(atmosphere.FogColor);
        (SceneEnvironment.SunDirection, SceneEnvironment.SunLight, SceneEnvironment.AmbientLight) =
            (atmosphere.SunDirection, ToColor(atmosphere.SunLight), ToColor(atmosphere.AmbientLight));
        SceneEnvironment.SkyLight = ToColor(atmosphere.SkyLight);
        SceneEnvironment.RimLight = ToColor(atmosphere.RimLight);
        SceneEnvironment.Wetness = atmosphere.Wetness;
        SceneEnvironment.Snow = atmosphere.Snow;
        if (Camera.Sky is not { } skyMaterial) return;
        skyMaterial.Set("_Top", ToColor(Hex(sky.Top)));
        skyMaterial.Set("_Middle", ToColor(Hex(sky.Middle)));
        skyMaterial.Set("_Horizon", ToColor(atmosphere.FogColor));
    }

    protected void ApplyLight(string biome, eTimeOfDay timeOfDay) => ApplyLight(Atmospheres.At(biome, timeOfDay, "FINE"), TimeOfDayLook.Of(timeOfDay).Sky);

    protected override void OnEnabled() => savedSettings = SceneEnvironment.Current;
    protected override void OnDisabled() => SceneEnvironment.Current = savedSettings;

    /// <summary>Eases from 0 to 1 with a slight overshoot, for things that open.</summary>
    protected static float EaseOutBack(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return 1 + 2.2f * MathF.Pow(t - 1, 3) + 1.2f * (t - 1) * (t - 1);
    }
}
