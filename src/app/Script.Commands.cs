using System.Numerics;

namespace Velmora.App;

sealed partial class Script
{
    // The help lists them as they stand here; the first word is the name. Each gives the frames that it takes.
    static readonly (string usage, Func<string[], IEnumerator<bool>?> run)[] commands =
    [
        ("go KEY | go STABLE HORSE", w => w is [_, "STABLE", var horse] ? Views.Visit(horse) : Views.Go(w[1])),
        ("until view KEY | until node NAME", Until),
        ("tap X Y (512 384 is the middle, 768 the height of the picture)", w => Drag(At(w, 1), At(w, 1), 0.05f)),
        ("drag X Y X Y [SECONDS]", w => Drag(At(w, 1), At(w, 3), w.Length > 5 ? Number(w[5]) : 0.3f)),
        ("finger N down|move|up X Y", Finger),
        ("swipe left|right|up|down", Swipe),
        ("size W H", w => Once(() => Window.Resize(Whole(w[1]), Whole(w[2])))),
        ("key NAME [SECONDS]", w => Key(Enum.Parse<Keys>(w[1], true), w.Length > 2 ? Number(w[2]) : 0)),
        ("wait SECONDS", w => Wait(Number(w[1]))),
        ("ride SECONDS [LINE] (steers; wait does not)", w => Views.Ride(w.Length > 2 ? Say(w[2], Wait(Number(w[1]))) : Wait(Number(w[1])))),
        ("mount HORSE [BIOME [SEGMENT ...]]", w => Views.Mount(w[1], w.Length > 2 ? w[2] : null, w.Length > 3 ? w[3..] : [])),
        ("power", _ => Once(Views.StartPower)),
        ("hour 0..1", w => Once(() => Views.ChangeHour(Number(w[1])))),
        ("weather ID", w => Once(() => Views.ChangeWeather(w[1]))),
        ("end won|lost", w => Once(() => Shortcuts.EndRide(w[1] == "won"))),
        ("embers N", w => Once(() => EmberManager.Instance.SetTotalEmbers(Number(w[1])))),
        ("flowers HORSE|ALL N", w => Once(() => Shortcuts.Flowers(w[1], Whole(w[2])))),
        ("trophies N [taken]", w => Once(() => Shortcuts.Trophies(Whole(w[1]), w.Length > 2))),
        ("act ACTION [HORSE]", w => Once(() => Shortcuts.Act(w[1], w.Length > 2 ? w[2] : null))),
        ("set KEY VALUE", w => Once(() => Views.Set(w[1], string.Join(' ', w[2..])))),
        ("shot FILE", w => Once(() => Shots.Save(w[1]))),
        ("measure SECONDS [NAME] (steers a ride)", w => Steer(Meter.Measure(w.Length > 2 ? w[2] : "velmora", Number(w[1])))),
        ("halts MS (prints each frame that lasts longer; 0 for none)", w => Halts.Watch(Number(w[1]))),
        ("print WORDS | print frame|view|earned", w => Once(() => Console.WriteLine(Said(w)))),
        ("monkey SECONDS (a child that presses everything, by the seed; the first error ends it)", w => new Monkey().Play(Number(w[1]))),
        ("quit", _ => Once(Host.Quit)),
    ];

    /// <summary>All commands, in lines of this width.</summary>
    public static string Help(string indent, int width)
    {
        var lines = new List<string>();
        foreach (var (usage, _) in commands)
            if (lines.Count > 0 && lines[^1].Length + usage.Length + 3 <= width) lines[^1] += " | " + usage;
            else lines.Add(usage);
        return string.Join(" |\n" + indent, lines);
    }

    static IEnumerator<bool> Once(Action act)
    {
        act();
        return Wait(0);
    }

    static IEnumerator<bool> Steer(IEnumerator<bool> time) => Views.Shows("GAME_SCENE") ? Views.Ride(time) : time;

    static IEnumerator<bool> Until(string[] w)
    {
        string rest = string.Join(' ', w[2..]);
        return w[1] switch
        {
            "view" => Until(string.Join(' ', w), () => Views.Shows(rest)),
            "node" => Until(string.Join(' ', w), () => Node.Named(rest) != null),
            _ => throw new FormatException($"nobody can wait for a \"{w[1]}\""),
        };
    }

    static IEnumerator<bool>? Finger(string[] w)
    {
        InputQueue.Add(Enum.Parse<InputKind>("Finger" + w[2], true), Whole(w[1]), At(w, 3));
        return null;
    }

    static IEnumerator<bool> Swipe(string[] w)
    {
        var way = w[1] switch
        {
            "left" => new Vector2(-1, 0),
            "right" => new(1, 0),
            "up" => new(0, 1),
            "down" => new(0, -1),
            _ => throw new FormatException($"\"{w[1]}\" is no direction"),
        };
        Vector2 middle = new Vector2(Host.Width, Host.Height) / 2, reach = way * Host.PictureHeight * 0.18f;
        return Drag(middle - reach, middle + reach, 0.12f);
    }

    static string Said(string[] w) => w switch
    {
        [_, "frame"] => $"frame {Time.Frame}, {Time.Now.ToString("0.00", CultureInfo.InvariantCulture)} s",
        [_, "view"] => Views.Now,
        [_, "earned"] => Shortcuts.Earned,
        _ => string.Join(' ', w[1..]),
    };

    static int Whole(string word) => int.Parse(word, CultureInfo.InvariantCulture);
}
