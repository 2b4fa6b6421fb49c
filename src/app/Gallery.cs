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
    static readonly string[] biomes = [.. eBiomeId.ALL.Select(biome => biome.Value)],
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
            for (var work = CaptureScene(name, () => Screenshots.Save(Path.Combine(folder, name + ".png"))); work.MoveNext();) yield return true;
        }
        foreach (string name in (string[])["Hours", "Weathers"])
        {
            if (!Wants(name)) continue;
            for (var work = CaptureBiomes(folder, name); work.MoveNext();) yield return true;
        }
        if (Wants("Pictures")) SaveAtlases(folder);
        if (Wants("Icon")) SaveIcons(folder);
        for (var work = CaptureTemplates(folder, only); work.MoveNext();) yield return true;
        Host.Quit();
    }

    static void SaveIcons(string folder)
    {
        var icons = ((int[])[16, 24, 32, 48, 64, 128, 256, 512]).ToDictionary(size => size,
            size => Resources.LoadRequired<Texture>($"Textures/Icon/{size}")!.EncodePng());
        foreach (var (size, picture) in icons) File.WriteAllBytes(Path.Combine(folder, $"Icon {size}.png"), picture);
        File.WriteAllBytes(Path.Combine(folder, "Icon.icns"), IconFile.ForMac(icons));
        icons.Remove(512);                                                                       // too large for an .ico file
        File.WriteAllBytes(Path.Combine(folder, "Icon.ico"), IconFile.ForWindows(icons));
    }

    // Saves the atlases that hold buttons, panels, icons and signs.
    static void SaveAtlases(string folder)
    {
        foreach (var (path, type, _, _) in AssetRegistry.Current.CachedAssets)
            if (type == typeof(Texture) && path.StartsWith("Atlases/", StringComparison.Ordinal) && Resources.Load<Texture>(path) is { } atlas)
                File.WriteAllBytes(Path.Combine(folder, $"Pictures {path["Atlases/".Length..].Replace('/', ' ')}.png"), atlas.EncodePng());
    }

    static IEnumerator<bool> CaptureScene(string scene, Action capture)
    {
        Scenes.LoadNow(scene);
        var loaded = Scenes.Loaded[^1];
        for (int i = 0; i < 30; i++) yield return true;
        capture();
        yield return true;
        Scenes.Unload(loaded);
        yield return true;
    }

    static IEnumerator<bool> CaptureBiomes(string folder, string name)
    {
        bool isHours = name == "Hours";
        var sheet = new ContactSheet(folder, name, isHours ? 5 : 4, biomes.Length * 2);
        Scenes.LoadNow("WorldFlight");
        var loaded = Scenes.Loaded[^1];
        yield return true;
        foreach (string biome in biomes)
            foreach (string state in isHours ? hours : weathers)
            {
                Views.Set("FLIGHT_BIOME", biome);
                Views.Set("FLIGHT_HOUR", isHours ? state : "DAY");
                Views.Set("FLIGHT_WEATHER", isHours ? "FINE" : state);
                // waits until the snow of the previous biome is gone
                for (double end = Time.Clock + (state == "MIST" ? 18 : 8); Time.Clock < end;) yield return true;
                Screenshots.Take(texture => sheet.Add(texture, $"{biome} {state}"));
                yield return true;
            }
        sheet.Save();
        Scenes.Unload(loaded);
        yield return true;
    }

    static IEnumerator<bool> CaptureTemplates(string folder, string? only)
    {
        Scenes.Active = Scenes.Create("Gallery");
        var camera = new Node("Eye").Add<Camera>();
        camera.ClearMode = ClearMode.Color;
        camera.ClearColor = new(0.93f, 0.89f, 0.82f);
        camera.FieldOfView = 8;                      // narrow, so that the camera is far away: pickups shrink when they come close to it
        camera.Depth = 1000;
        camera.Mask = 1 << PhotoLayer;
        SceneEnvironment.HasFog = false;
        Velmora.Stage.TrackSheet.RegisterCamera(camera);  // pickups turn toward it
        string[] categories = ["Characters", "Ride", "Obstacles", "PathItems", "Decorations"];
        var contactSheets = new Dictionary<string, ContactSheet>();
        foreach (string path in AssetRegistry.Current.Paths.Order(StringComparer.Ordinal).ToArray())
        {
            if (only != null && !path.Contains(only, StringComparison.OrdinalIgnoreCase)) continue;
            if (path.EndsWith("AtEdge", StringComparison.Ordinal)) continue;      // the same thing in another place
            if (Resources.Load<Node>(path) is not { } template) continue;
            string[] parts = path.Split('/');
            string category = parts is ["Prefabs", "Scenes", _, var folderName, ..] ? folderName : parts[Math.Min(1, parts.Length - 1)];
            if (!categories.Contains(category)) category = "Others";
            if (!contactSheets.TryGetValue(category, out var sheet)) contactSheets[category] = sheet = new(folder, "Templates " + category, 6, 6);
            var copy = EngineObject.Copy(template);
            copy.SetLayer(PhotoLayer, includeChildren: true);
            camera.Enabled = false;
            for (int i = 0; i < 30; i++) yield return true;
            if (copy.Exists && GetBounds(copy) is { } box)
            {
                Aim(camera, box, copy);
                Screenshots.Take(texture => sheet.Add(texture, string.Join('/', parts[Math.Min(2, parts.Length - 1)..])));
            }
            yield return true;
            EngineObject.Destroy(copy);
            yield return true;
        }
        foreach (var sheet in contactSheets.Values) sheet.Save();
    }

    // Shows horses from the front, flat pictures head-on, and everything on the road as a rider sees it.
    static void Aim(Camera camera, Bounds box, Node node)
    {
        float radius = box.Size.Length() / 2;
        bool isFlat = box.Size.Z < radius * 0.1f, isHorse = node.Get<CharacterBehaviour>() != null;
        camera.Node.Rotation = isFlat ? Quaternion.Identity : isHorse ? Maths.FromEuler(12, 150, 0) : Maths.FromEuler(14, -18, 0);
        SceneEnvironment.SunDirection = isHorse ? new(-0.1f, 0.8f, 0.6f) : new(0.45f, 0.8f, -0.45f);
        camera.Node.Position = box.Center - camera.Node.Forward * (radius / MathF.Sin(camera.FieldOfView * MathF.PI / 360) * 0.85f);
        camera.Near = radius * 0.05f;
        camera.Far = radius * 20;
        camera.Enabled = true;
    }

    static Bounds? GetBounds(Node node)
    {
        Bounds? bounds = null;
        foreach (var renderer in node.FindAll<Renderer>())
        {
            var box = renderer.Bounds;
            if (box.Size.LengthSquared() == 0) continue;
            if (bounds is { } sum) { sum.Include(box); bounds = sum; }
            else bounds = box;
        }
        return bounds;
    }
}
