using System.Numerics;

namespace Velmora.App;

/// <summary>Contact sheets of everything there is to see: horses and moves, what stands on the road, lands at every hour and in every weather, buttons
/// and signs, then each template alone.</summary>
static class Gallery
{
    const int Alone = 30;                            // the layer of what is photographed

    static readonly string[] sheets =
    [
        "HorseLineup", "HorseFaces", "HorseClose", "HorseMenu", "HorseBehind",
        "HorseMoves", "HorseAir", "HorseStable", "HorseArmour", "HorseDirt", "HorseWings", "HorseBrushes",
        "FairySheet", "TrackObstacles", "TrackSpecials", "TrackTreats",
    ];

    // A row for each land: its hours in fine weather; two rows for its weathers by day.
    static readonly string[] lands = [.. eBiomeId.ALL.Select(land => land.Value)],
        hours = Enum.GetNames<DayCycleController.eTimeOfDay>(),
        weathers = [.. eWeatherId.FINE.Values.Select(weather => weather.Value).Except([eWeatherId.NONE.Value, eWeatherId.FINE.Value])];

    public static IEnumerator<bool> Run(string folder, string? only)
    {
        Directory.CreateDirectory(folder);
        Host.Samples = 4;
        Drawing.Every = 30;                          // nobody looks on the way
        bool Wants(string name) => only == null || name.Contains(only, StringComparison.OrdinalIgnoreCase);
        foreach (string name in sheets)
        {
            if (!Wants(name)) continue;
            for (var work = Visit(name, () => Shots.Save(Path.Combine(folder, name + ".png"))); work.MoveNext();) yield return true;
        }
        foreach (string name in (string[])["Hours", "Weathers"])
        {
            if (!Wants(name)) continue;
            for (var work = Fly(folder, name); work.MoveNext();) yield return true;
        }
        if (Wants("Pictures")) SavePictures(folder);
        if (Wants("Icon")) SaveIcons(folder);
        for (var work = Templates(folder, only); work.MoveNext();) yield return true;
        Host.Quit();
    }

    static void SaveIcons(string folder)
    {
        var icons = ((int[])[16, 24, 32, 48, 64, 128, 256, 512]).ToDictionary(size => size, size => Resources.Need<Texture>($"Textures/Icon/{size}")!.EncodePng());
        foreach (var (size, picture) in icons) File.WriteAllBytes(Path.Combine(folder, $"Icon {size}.png"), picture);
        File.WriteAllBytes(Path.Combine(folder, "Icon.icns"), IconFile.ForMac(icons));
        icons.Remove(512);                                                                       // too large for this one
        File.WriteAllBytes(Path.Combine(folder, "Icon.ico"), IconFile.ForWindows(icons));
    }

    // The sheets that buttons, panels, icons and signs are cut from.
    static void SavePictures(string folder)
    {
        foreach (var (path, kind, _, _) in Catalogue.Current.KeptThings)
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
        var page = new ContactSheet(folder, what, isHours ? 5 : 4, lands.Length * 2);
        Scenes.LoadNow("WorldFlight");
        var mine = Scenes.Loaded[^1];
        yield return true;
        foreach (string land in lands)
            foreach (string state in isHours ? hours : weathers)
            {
                Views.Set("FLIGHT_BIOME", land);
                Views.Set("FLIGHT_HOUR", isHours ? state : "DAY");
                Views.Set("FLIGHT_WEATHER", isHours ? "FINE" : state);
                // until the snow of the land before has gone
                for (double end = Time.Clock + (state == "MIST" ? 18 : 8); Time.Clock < end;) yield return true;
                Shots.Take(picture => page.Add(picture, $"{land} {state}"));
                yield return true;
            }
        page.Save();
        Scenes.Unload(mine);
        yield return true;
    }

    static IEnumerator<bool> Templates(string folder, string? only)
    {
        Scenes.Active = Scenes.Make("Gallery");
        var eye = new Node("Eye").Add<Camera>();
        eye.Backdrop = Backdrop.Color;
        eye.Background = new(0.93f, 0.89f, 0.82f);
        eye.FieldOfView = 8;                         // from far away: gifts shrink before they touch the eye
        eye.Depth = 1000;
        eye.Mask = 1 << Alone;
        Surroundings.Fog = false;
        Velmora.Stage.TrackSheet.Watch(eye);         // gifts turn toward it
        string[] large = ["Characters", "Ride", "Obstacles", "PathItems", "Decorations"];
        var pages = new Dictionary<string, ContactSheet>();
        foreach (string path in Catalogue.Current.Paths.Order(StringComparer.Ordinal).ToArray())
        {
            if (only != null && !path.Contains(only, StringComparison.OrdinalIgnoreCase)) continue;
            if (path.EndsWith("AtEdge", StringComparison.Ordinal)) continue;      // the same thing, standing elsewhere
            if (Resources.Load<Node>(path) is not { } template) continue;
            string[] steps = path.Split('/');
            string kind = steps is ["Prefabs", "Scenes", _, var part, ..] ? part : steps[Math.Min(1, steps.Length - 1)];
            if (!large.Contains(kind)) kind = "Others";
            if (!pages.TryGetValue(kind, out var page)) pages[kind] = page = new(folder, "Templates " + kind, 6, 6);
            var copy = EngineObject.Copy(template);
            copy.SetLayer(Alone, below: true);
            eye.Enabled = false;
            for (int i = 0; i < 30; i++) yield return true;
            if (copy.Exists && Measure(copy) is { } box)
            {
                Aim(eye, box, copy);
                Shots.Take(picture => page.Add(picture, string.Join('/', steps[Math.Min(2, steps.Length - 1)..])));
            }
            yield return true;
            EngineObject.Destroy(copy);
            yield return true;
        }
        foreach (var page in pages.Values) page.Save();
    }

    // Horses show their faces, pictures their front, and everything on the way what a rider sees.
    static void Aim(Camera eye, Bounds box, Node it)
    {
        float reach = box.Size.Length() / 2;
        bool isFlat = box.Size.Z < reach * 0.1f, isHorse = it.Get<CharacterBehaviour>() != null;
        eye.Node.Rotation = isFlat ? Quaternion.Identity : isHorse ? Maths.Turned(12, 150, 0) : Maths.Turned(14, -18, 0);
        Surroundings.Sun = isHorse ? new(-0.1f, 0.8f, 0.6f) : new(0.45f, 0.8f, -0.45f);
        eye.Node.Position = box.Center - eye.Node.Forward * (reach / MathF.Sin(eye.FieldOfView * MathF.PI / 360) * 0.85f);
        eye.Near = reach * 0.05f;
        eye.Far = reach * 20;
        eye.Enabled = true;
    }

    static Bounds? Measure(Node it)
    {
        Bounds? all = null;
        foreach (var renderer in it.All<Renderer>())
        {
            var box = renderer.Bounds;
            if (box.Size.LengthSquared() == 0) continue;
            if (all is { } known) { known.Include(box); all = known; }
            else all = box;
        }
        return all;
    }
}
