namespace Velmora.App;

/// <summary>What the command line asks for.</summary>
sealed class Options
{
    public string? Segment, Script, View, Shot, Save, Gallery, Measure, Tier, Only, Bake, Queue, Link, Record, Sealed;
    public int Seed = Environment.TickCount, Width, Height, Samples = -1, Rides, Life;
    public double Fixed;
    public bool IsOffscreen, IsOffline, IsMute, ShowsEvents, ShowsRate, ShowsHelp;
    public float Speed = 1, Dpi, Diagonal;

    public static string Help => $"""
        velmora [LINK]              plays the game
          --view KEY                goes to this view, or shows this scene
          --shot FILE               saves a picture of it as PNG and ends
          --script FILE             plays by itself; one command a line:
                                    {App.Script.Help(new(' ', 28), 120)}
          --offscreen               without a display
          --size 1280x720           of the window; full screen without it
          --samples 4               smooth edges; 0 is quickest
          --fixed 60                equal steps of 1/60 s, as fast as it goes
          --seed N                  the same ride again
          --save FOLDER             another place for saved games; "fresh" is an empty one
          --speed 4                 time runs faster
          --dpi N --diagonal N      pretend another screen
          --tier low|mid|high       pretend another machine
          --offline                 no network
          --mute                    no sound
          --record FOLDER           keeps what is heard, a file for each bus
          --events                  a window that lists everything the game reports
          --rate                    pictures a second, in the corner
          --gallery FOLDER [--only WORD]   contact sheets of all there is to see
          --bake FOLDER             makes all pictures, shapes and sounds once and keeps them there
          --measure SECONDS|load    draws and prints one line of figures
          --segment ID              prints a segment of the road from above
          --rides N                 plays many rides without pictures and prints who wins them, and how soon
          --life N [--only NAME]    so many rides of four children: what they meet, win and buy, and when
        """;

    public static Options? Read(string[] arguments, out string? problem)
    {
        var it = new Options();
        problem = null;
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new FormatException("it needs a value");
            float Number() => float.Parse(Value(), CultureInfo.InvariantCulture);
            int Whole() => int.Parse(Value(), CultureInfo.InvariantCulture);
            try
            {
                switch (name)
                {
                    case "--help" or "-h": it.ShowsHelp = true; return it;
                    case "--segment": it.Segment = Value(); break;
                    case "--rides": it.Rides = Whole(); break;
                    case "--life": it.Life = Whole(); break;
                    case "--script": it.Script = Value(); break;
                    case "--view": it.View = Value(); break;
                    case "--shot": it.Shot = Value(); break;
                    case "--save": it.Save = Value(); break;
                    case "--gallery": it.Gallery = Value(); break;
                    case "--bake": it.Bake = Value(); break;
                    case "--queue": it.Queue = Value(); break;             // of a program that helps another one to bake
                    case "--record": it.Record = Value(); break;
                    case "--seal": it.Sealed = Value(); break;             // an application for macOS that ./pack made
                    case "--only": it.Only = Value(); break;
                    case "--measure": it.Measure = Value(); break;
                    case "--tier": it.Tier = Value(); break;
                    case "--samples": it.Samples = Whole(); break;
                    case "--seed": it.Seed = Whole(); break;
                    case "--fixed": it.Fixed = 1 / Math.Max(1.0, Number()); break;
                    case "--offscreen": it.IsOffscreen = true; break;
                    case "--offline": it.IsOffline = true; break;
                    case "--mute": it.IsMute = true; break;
                    case "--events": it.ShowsEvents = true; break;
                    case "--rate": it.ShowsRate = true; break;
                    case "--speed": it.Speed = Number(); break;
                    case "--dpi": it.Dpi = Number(); break;
                    case "--diagonal": it.Diagonal = Number(); break;
                    case "--size":
                        string[] sides = Value().Split('x');
                        it.Width = int.Parse(sides[0], CultureInfo.InvariantCulture);
                        it.Height = int.Parse(sides[1], CultureInfo.InvariantCulture);
                        break;
                    case var _ when name.Contains("://"): it.Link = name; break;
                    default: throw new FormatException("this is not known");
                }
            }
            catch (Exception error) when (error is FormatException or OverflowException or IndexOutOfRangeException)
            {
                problem = $"{name}: {error.Message.TrimEnd('.')}. --help lists what there is.";
                return null;
            }
        }
        return it;
    }

    public HostOptions ForHost()
    {
        if (IsOffscreen && Width == 0) (Width, Height) = (1280, 720);
        return new()
        {
            Screen = IsOffscreen ? Screen.Offscreen : Screen.Window, Sound = !IsMute && !IsOffscreen, FixedStep = Fixed, Seed = Seed,
            SaveFolder = Save == "fresh" ? Directory.CreateTempSubdirectory("velmora").FullName : Save,
            Saved = ["files", "StickerGame", "Analytics.jsonl"], Width = Width, Height = Height,
        };
    }
}
