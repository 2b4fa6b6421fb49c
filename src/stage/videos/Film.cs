using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Leads a film: knows for every moment where everybody is. It lends the world its light and gives the old one back.</summary>
abstract class Film : Component, IFilmed
{
    [Stored] public Camera m_Eye = null!;
    [Stored] public MeshRenderer? m_Veil;                           // only of films that begin and end as paper

    Surroundings.Look before;

    public abstract void Show(float seconds);

    protected static Camera Eye(Node root, float view)
    {
        var eye = new Node("Eye", root).Add<Camera>();
        (eye.FieldOfView, eye.Near, eye.Far) = (view, 0.3f, 700);
        eye.Sky = new Material(Shader.Find("sky")!);
        return eye;
    }

    public static Node Put(Node parent, string name, Mesh? mesh, Material? material, Vector3 at = default, float size = 1)
    {
        var it = new Node(name, parent) { LocalPosition = at, LocalScale = new(size) }.Add<MeshRenderer>();
        (it.Mesh, it.SharedMaterial) = (mesh, material);
        return it.Node;
    }

    // Before all that the eye sees: a film comes out of its paper and goes back there.
    protected void Hang() =>
        m_Veil = Put(m_Eye.Node, "Veil", Mesh.Quad, new Material(Shader.Find("sprite")!), V(0, 0, 0.5f), 2).Get<MeshRenderer>()!;

    protected void Cover(float share)
    {
        m_Veil!.Node.Active = share > 0.001f;
        m_Veil.SharedMaterial!.Tint = new(1, 1, 1, share);
    }

    protected void Look(Vector3 from, Vector3 to)
    {
        m_Eye.Node.LocalPosition = from;
        m_Eye.Node.LookAt(m_Eye.Node.Parent!.ToWorld(to));
    }

    protected void Shine(Air air, SkyInks sky)
    {
        Surroundings.Fog = true;
        Surroundings.FogIsLinear = false;
        Surroundings.FogDensity = air.Haze;
        Surroundings.FogColor = Ink(air.Fog);
        (Surroundings.Sun, Surroundings.Key, Surroundings.Shade) = (air.Sun, Ink(air.Key), Ink(air.Shade));
        Surroundings.SkyLight = Ink(air.SkyLight);
        Surroundings.Rim = Ink(air.Rim);
        Surroundings.Wet = air.Wet;
        Surroundings.Snow = air.Snow;
        if (m_Eye.Sky is not { } backdrop) return;
        backdrop.Set("_Top", Ink(Hex(sky.Top)));
        backdrop.Set("_Middle", Ink(Hex(sky.Middle)));
        backdrop.Set("_Horizon", Ink(air.Fog));
    }

    protected void Shine(string biome, eTimeOfDay hour) => Shine(Airs.At(biome, hour, "FINE"), HourLook.Of(hour).Sky);

    protected override void OnEnabled() => before = Surroundings.Now;
    protected override void OnDisabled() => Surroundings.Now = before;

    /// <summary>From 0 to 1, a little beyond, and back: as things do that open.</summary>
    protected static float Pop(float t)
    {
        t = Math.Clamp(t, 0, 1);
        return 1 + 2.2f * MathF.Pow(t - 1, 3) + 1.2f * (t - 1) * (t - 1);
    }
}
