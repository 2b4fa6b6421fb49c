using System.Numerics;

namespace Velmora.App;

/// <summary>Renders contact sheets of everything there is to see: horses and their moves, things on the road, biomes at every hour and in every
/// weather, the interface's atlases, then each template alone.</summary>
static class Gallery
{
    const int PhotoLayer = 30;                       // the only layer that the camera sees

    static readonly string[] sheets =
    [
        "HorseLineup", "HorseFaces", "HorseClose", "HorseMenu", "HorseBehind",
        "HorseMoves", "HorseAir", "HorseStable", "HorseArmour", "HorseDirt", "HorseWings", "HorseBrushes",
        "FairySheet", "TrackObstacles", "TrackSpecials", "TrackTreats",
    ];

    // One row per biome for the hours in fine weather, two for the weathers by day.
    static readonly string[] biomes = [.. eBiomeId.ALL.Select(land => land.Value)],
        hours = Enum.GetNames<DayCycleController.eTimeOfDay>(),
        weathers = [.. eWeatherId.FINE.Values.Select(weather => weather.Value).Except([eWeatherId.NONE.Value, eWeatherId.FINE.Value])];

    public static IEnumerator<bool> Run(string folder, string? only)
    {
        Directory.CreateDirectory(folder);
        Host.MsaaSamples = 4;
        RenderPipeline.FrameInterval = 30;           // frames in between are not looked at
        bool Wants(string name) => only == null || name.Contains(only, StringComparison.OrdinalIgnoreCase);
        foreach (string name in sheets)
        {
            if (!Wants(name)) continue;
            for (var work = Visit(name, () => Screenshots.Save(Path.Combine(folder, name + ".png"))); work.MoveNext();) yield return true;
        }
        foreach (string name in (string[])["Hours", "Weathers"])
        {
            if (!Wants(name)) continue;
            for (var work = Fly(folder, name); work.MoveNext();) yield return true;
        }
        if (Wants("Pictures")) SaveAtlases(folder);
        if (Wants("Icon")) SaveIcons(folder);
        for (var work = Templates(folder, only); work.MoveNext();) yield return true;
        Host.Quit();
    }

    static void SaveIcons(string folder)
    {
        var icons = ((int[])[16, 24, 32, 48, 64, 128, 256, 512]).ToDictionary(size => size, size => Resources.LoadRequired<Texture>($"Textures/Icon/{size}")!.EncodePng());
        foreach (var (size, picture) in icons) File.WriteAllBytes(Path.Combine(folder, $"Icon {size}.png"), picture);
        File.WriteAllBytes(Path.Combine(folder, "Icon.icns"), IconFile.ForMac(icons));
        icons.Remove(512);                                                                       // too large for an .ico file
        File.WriteAllBytes(Path.Combine(folder, "Icon.ico"), IconFile.ForWindows(icons));
    }

    // Saves the atlases that hold buttons, panels, icons and signs.
    static void SaveAtlases(string folder)
    {
        foreach (var (path, kind, _, _) in AssetRegistry.Current.CachedAssets)
            if (kind == typeof(Texture) && path.StartsWith("Atlases/", StringComparison.Ordinal) && Resources.Load<Texture>(path) is { } sheet)
                File.WriteAllBytes(Path.Combine(folder, $"Pictures {path["Atlases/".Length..].Replace('/', ' ')}.png"), sheet.EncodePng());
    }

    static IEnumerator<bool> Visit(string scene, Action look)
    {
        Scenes.LoadNow(scene);
        var mine = Scenes.Loaded[^1];
        for (int i = 0; i < 30; i++) yield return true;
        look();
        yield return true;
        Scenes.Unload(mine);
        yield return true;
    }

    static IEnumerator<bool> Fly(string folder, string what)
    {
        bool isHours = what == "Hours";
        var page = new ContactSheet(folder, what, isHours ? 5 : 4, biomes.Length * 2);
        Scenes.LoadNow("WorldFlight");
        var mine = Scenes.Loaded[^1];
        yield return true;
        foreach (string land in biomes)
            foreach (string state in isHours ? hours : weathers)
            {
                Views.Set("FLIGHT_BIOME", land);
                Views.Set("FLIGHT_HOUR", isHours ? state : "DAY");
                Views.Set("FLIGHT_WEATHER", isHours ? "FINE" : state);
                // waits until the snow of the previous biome is gone
                for (double end = Time.Clock + (state == "MIST" ? 18 : 8); Time.Clock < end;) yield return true;
                Screenshots.Take(texture => page.Add(texture, $"{land} {state}"));
                yield return true;
            }
        page.Save();
        Scenes.Unload(mine);
        yield return true;
    }

    static IEnumerator<bool> Templates(string folder, string? only)
    {
        Scenes.Active = Scenes.Create("Gallery");
        var camera = new Node("Eye").Add<Camera>();
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = new(0.93f, 0.89f, 0.82f);
        camera.FieldOfView = 8;                      // narrow, so that the camera is far away: gifts shrink when they come close to it
        camera.Depth = 1000;
        camera.Mask = 1 << PhotoLayer;
        SceneEnvironment.Fog = false;
        Velmora.Stage.TrackSheet.RegisterCamera(camera);  // gifts turn towards it
        string[] large = ["Characters", "Ride", "Obstacles", "PathItems", "Decorations"];
        var pages = new Dictionary<string, ContactSheet>();
        foreach (string path in AssetRegistry.Current.Paths.Order(StringComparer.Ordinal).ToArray())
        {
            if (only != null && !path.Contains(only, StringComparison.OrdinalIgnoreCase)) continue;
            if (path.EndsWith("AtEdge", StringComparison.Ordinal)) continue;      // the same thing in another place
            if (Resources.Load<Node>(path) is not { } template) continue;
            string[] steps = path.Split('/');
            string kind = steps is ["Prefabs", "Scenes", _, var part, ..] ? part : steps[Math.Min(1, steps.Length - 1)];
            if (!large.Contains(kind)) kind = "Others";
            if (!pages.TryGetValue(kind, out var page)) pages[kind] = page = new(folder, "Templates " + kind, 6, 6);
            var copy = EngineObject.Copy(template);
            copy.SetLayer(PhotoLayer, below: true);
            camera.Enabled = false;
            for (int i = 0; i < 30; i++) yield return true;
            if (copy.Exists && Measure(copy) is { } box)
            {
                Aim(camera, box, copy);
                Screenshots.Take(texture => page.Add(texture, string.Join('/', steps[Math.Min(2, steps.Length - 1)..])));
            }
            yield return true;
            EngineObject.Destroy(copy);
            yield return true;
        }
        foreach (var page in pages.Values) page.Save();
    }

    // Shows horses from the front, flat pictures head-on, and everything on the road as a rider sees it.
    static void Aim(Camera camera, Bounds box, Node it)
    {
        float reach = box.Size.Length() / 2;
        bool isFlat = box.Size.Z < reach * 0.1f, isHorse = it.Get<CharacterBehaviour>() != null;
        camera.Node.Rotation = isFlat ? Quaternion.Identity : isHorse ? Maths.FromEuler(12, 150, 0) : Maths.FromEuler(14, -18, 0);
        SceneEnvironment.SunDirection = isHorse ? new(-0.1f, 0.8f, 0.6f) : new(0.45f, 0.8f, -0.45f);
        camera.Node.Position = box.Center - camera.Node.Forward * (reach / MathF.Sin(camera.FieldOfView * MathF.PI / 360) * 0.85f);
        camera.Near = reach * 0.05f;
        camera.Far = reach * 20;
        camera.Enabled = true;
    }

    static Bounds? Measure(Node it)
    {
        Bounds? all = null;
        foreach (var renderer in it.FindAll<Renderer>())
        {
            var box = renderer.Bounds;
            if (box.Size.LengthSquared() == 0) continue;
            if (all is { } known) { known.Include(box); all = known; }
            else all = box;
        }
        return all;
    }
}
