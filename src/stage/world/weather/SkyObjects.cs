using static Velmora.DayCycleController;

namespace Velmora.Stage;

/// <summary>Objects in the sky: sun, moon, fog banks, lightning.</summary>
static class SkyObjects
{
    const float Distance = 620;

    public static void AddSunAndMoon(FineWeatherEffect effect, float strength)
    {
        var root = effect.Node;
        float discStrength = MathF.Sqrt(strength);
        effect.m_Sun = AddDisc("Sun", root, 230, Hex(0xFFFDF2) * discStrength, Hex(0xFFE2A0) * strength, 0.095f);
        effect.m_Moon = AddDisc("Moon", root, 170, Hex(0xF4F2FF) * discStrength, Hex(0x8CA0F0) * strength, 0.11f);
        effect.m_LensFlare = new Node("Flare", root).Add<Flare>();
        effect.m_LensFlare.Brightness = 0;
        effect.m_TransitionFlare = effect.m_LensFlare.Node.Add<TransitionFlare>();
        // x and y at the start and at the end, the size, and the brightness of the lens flare
        Arc(eTimeOfDay.SUNRISE, -150, 34, -130, 96, 1.25f, 0.35f);
        Arc(eTimeOfDay.DAY, -130, 96, 120, 175, 1, 0.25f);
        Arc(eTimeOfDay.DUSK, 120, 150, 165, 30, 1.35f, 0.4f);
        effect.m_MoonPositions.Fill(
            (eTimeOfDay.NIGHT, new(AddMarker(root, -190, 90, 1), AddMarker(root, 80, 190, 1))),
            (eTimeOfDay.DAWN, new(AddMarker(root, 80, 190, 1), AddMarker(root, 190, 90, 0.8f))));

        void Arc(eTimeOfDay timeOfDay, float x0, float y0, float x1, float y1, float size, float flare)
        {
            effect.m_SunPositions[timeOfDay] = new(AddMarker(root, x0, y0, size), AddMarker(root, x1, y1, size));
            effect.m_LensFlareBrightness[timeOfDay] = flare * strength;
        }
    }

    static Node AddMarker(Node root, float x, float y, float size) => new("Mark", root) { LocalPosition = new(x, y, Distance), LocalScale = new(size) };

    // Below a parent node, so that its size can follow the markers.
    static Node AddDisc(string name, Node root, float size, Vector3 discColor, Vector3 haloColor, float discRadius)
    {
        var parent = new Node(name, root);
        var quad = Ui.Quad(new("Look", parent) { LocalScale = new(size * 2) }, "Velmora/Sun And Moon");
        quad.SharedMaterial!.Tint = ToColor(discColor);
        quad.SharedMaterial.Set("_Halo", ToColor(haloColor));
        quad.SharedMaterial.Set("_Disc", discRadius);
        return parent;
    }

    public static void AddFogBank(FogWeatherEffect effect)
    {
        var bank = Ui.Quad(new("Bank", effect.Node) { LocalPosition = new(0, 6, 34), LocalScale = new(110, 12, 1) }, "Velmora/Fog Bank");
        var mist = Resources.LoadRequired<Texture>("Pictures/Ride/Mist")!;
        mist.Repeats = true;
        bank.SharedMaterial!.Texture = mist;
        effect.m_FogRenderer = bank;
        effect.m_FogOffsetMultiplier = new(0.6f, -0.9f);
        foreach (var timeOfDay in Enum.GetValues<eTimeOfDay>()) effect.m_FogData[timeOfDay] = new(0.42f, 0.8f);
    }

    public static LightningController AddLightning(Node root)
    {
        var sky = new Node("Lightning", root) { LocalPosition = new(0, 0, 240) };
        var controller = sky.Add<LightningController>();
        var bolt = new Node("Bolt", sky).Add<LightningBolt>();
        bolt.From = new("Cloud", bolt.Node) { LocalPosition = new(8, 110, 0) };
        bolt.To = new("Foot", bolt.Node) { LocalPosition = new(0, -4, 0) };
        bolt.Width = 3;
        bolt.Duration = 0.12f;
        bolt.Color = new(1, 1, 1);
        bolt.SharedMaterial = new Material(Shader.Find("ribbon")!) { Name = "Lightning" };
        bolt.SharedMaterial.Set("_Haze", 0);                          // this far away, fog would swallow it
        controller.m_LightningBolt = bolt;
        controller.m_MinLightningX = -130;
        controller.m_MaxLightningX = 130;
        controller.m_MinLightningDelay = 4;
        controller.m_MaxLightningDelay = 9;
        controller.m_Flashes = [AddFlash("Glow", sky, 560, 0.9f)];
        controller.m_ForegroundFlash = AddFlash("NearGlow", sky, 900, 0.8f);
        return controller;
    }

    // A lilac glow behind clouds and hills, instead of a white screen.
    static LightningFlash AddFlash(string name, Node parent, float size, float maxAlpha)
    {
        var glow = Ui.Quad(new(name, parent) { LocalPosition = new(0, 90, 190), LocalScale = new(size * 1.6f) }, "Velmora/Sun And Moon");
        glow.SharedMaterial!.Set("_Halo", ToColor(Hex(0xAA96FF) * 1.3f));
        glow.SharedMaterial.Set("_Disc", 0.001f);                     // no disc; 0 would fill the whole quad
        var flash = glow.Node.Add<LightningFlash>();
        flash.m_Flash = glow;
        flash.m_MaxAlpha = maxAlpha;
        return flash;
    }
}
