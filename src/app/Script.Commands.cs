using System.Numerics;

namespace Velmora.App;

sealed partial class Script
{
    // Listed by the help in this order. The first word is the name. Each command returns the frames that it takes.
    static readonly (string usage, Func<string[], IEnumerator<bool>?> run)[] commands =
    [
        ("go KEY | go STABLE HORSE", w => w is [_, "STABLE", var horse] ? Views.OpenStable(horse) : Views.Go(w[1])),
        ("until view KEY | until node NAME", Until),
        ("tap X Y (in units of a 1024 x 768 screen, from the top left)", w => Drag(ParsePoint(w, 1), ParsePoint(w, 1), 0.05f)),
        ("drag X Y X Y [SECONDS]", w => Drag(ParsePoint(w, 1), ParsePoint(w, 3), w.Length > 5 ? ParseFloat(w[5]) : 0.3f)),
        ("finger N down|move|up X Y", Finger),
        ("swipe left|right|up|down", Swipe),
        ("size W H", w => Once(() => Window.Resize(ParseInt(w[1]), ParseInt(w[2])))),
        ("key NAME [SECONDS]", w => Key(Enum.Parse<Keys>(w[1], true), w.Length > 2 ? ParseFloat(w[2]) : 0)),
        ("wait SECONDS", w => Wait(ParseFloat(w[1]))),
        ("ride SECONDS [VOICEOVER] (steers, unlike wait)", w => Views.Ride(w.Length > 2 ? Say(w[2], Wait(ParseFloat(w[1]))) : Wait(ParseFloat(w[1])))),
        ("mount HORSE [BIOME [SEGMENT ...]]", w => Views.Mount(w[1], w.Length > 2 ? w[2] : null, w.Length > 3 ? w[3..] : [])),
        ("power", _ => Once(Views.StartPower)),
        ("hour 0..1", w => Once(() => Views.ChangeHour(ParseFloat(w[1])))),
        ("weather ID", w => Once(() => Views.ChangeWeather(w[1]))),
        ("end won|lost", w => Once(() => Cheats.EndRide(w[1] == "won"))),
        ("embers N", w => Once(() => EmberManager.Instance.SetTotalEmbers(ParseFloat(w[1])))),
        ("flowers HORSE|ALL N", w => Once(() => Cheats.SetFlowers(w[1], ParseInt(w[2])))),
        ("trophies N [taken]", w => Once(() => Cheats.EarnTrophies(ParseInt(w[1]), w.Length > 2))),
        ("act ACTION [HORSE]", w => Once(() => Cheats.TriggerAction(w[1], w.Length > 2 ? w[2] : null))),
        ("set KEY VALUE", w => Once(() => Views.Set(w[1], string.Join(' ', w[2..])))),
        ("shot FILE", w => Once(() => Screenshots.Save(w[1]))),
        ("measure SECONDS [NAME] (steers during a ride)", w => Steer(Profiler.Measure(w.Length > 2 ? w[2] : "velmora", ParseFloat(w[1])))),
        ("hitches MS (prints each frame that takes longer; 0 to stop)", w => FrameHitches.Watch(ParseFloat(w[1]))),
        ("print WORDS | print frame|view|earned", w => Once(() => Console.WriteLine(GetPrintText(w)))),
        ("monkey SECONDS (random input, repeatable by --seed; stops at the first error)", w => new Monkey().Play(ParseFloat(w[1]))),
        ("quit", _ => Once(Host.Quit)),
    ];

    /// <summary>Lists all commands, wrapped to this width.</summary>
    public static string Help(string indent, int width)
    {
        var lines = new List<string>();
        foreach (var (usage, _) in commands)
            if (lines.Count > 0 && lines[^1].Length + usage.Length + 3 <= width) lines[^1] += " | " + usage;
            else lines.Add(usage);
        return string.Join(" |\n" + indent, lines);
    }

    static IEnumerator<bool> Once(Action action)
    {
        action();
        return Wait(0);
    }

    static IEnumerator<bool> Steer(IEnumerator<bool> frames) => Views.IsOpen("GAME_SCENE") ? Views.Ride(frames) : frames;

    static IEnumerator<bool> Until(string[] w)
    {
        string rest = string.Join(' ', w[2..]);
        return w[1] switch
        {
            "view" => Until(string.Join(' ', w), () => Views.IsOpen(rest)),
            "node" => Until(string.Join(' ', w), () => Node.FindByName(rest) != null),
            _ => throw new FormatException($"\"{w[1]}\" is neither view nor node"),
        };
    }

    static IEnumerator<bool>? Finger(string[] w)
    {
        InputQueue.Add(Enum.Parse<InputKind>("Finger" + w[2], true), ParseInt(w[1]), ParsePoint(w, 3));
        return null;
    }

    static IEnumerator<bool> Swipe(string[] w)
    {
        var direction = w[1] switch
        {
            "left" => new Vector2(-1, 0),
            "right" => new(1, 0),
            "up" => new(0, 1),
            "down" => new(0, -1),
            _ => throw new FormatException($"\"{w[1]}\" is not a direction"),
        };
        Vector2 center = new Vector2(Host.Width, Host.Height) / 2, offset = direction * Host.ViewportHeight * 0.18f;
        return Drag(center - offset, center + offset, 0.12f);
    }

    static string GetPrintText(string[] w) => w switch
    {
        [_, "frame"] => $"frame {Time.Frame}, {Time.Now.ToString("0.00", CultureInfo.InvariantCulture)} s",
        [_, "view"] => Views.Status,
        [_, "earned"] => Cheats.ProgressSummary,
        _ => string.Join(' ', w[1..]),
    };

    static int ParseInt(string word) => int.Parse(word, CultureInfo.InvariantCulture);
}
