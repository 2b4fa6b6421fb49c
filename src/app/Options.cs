namespace Velmora.App;

/// <summary>The parsed command line.</summary>
sealed class Options
{
    public string? Segment, Script, View, Shot, Save, Gallery, Measure, Tier, Only, Bake, Queue, Link, Record, BundleToSign;
    public int Seed = Environment.TickCount, Width, Height, Samples = -1, Rides, Life;
    public double Fixed;
    public bool IsOffscreen, IsOffline, IsMute, ShowsEvents, ShowsRate, ShowsHelp;
    public float Speed = 1, Dpi, Diagonal;

    public static string Help => $"""
        Usage: velmora [OPTION ...] [LINK]
        Starts the game, and opens the deep link LINK in it if given.

        Play and capture
          --view KEY                open this view of the game, or a scene alone
          --shot FILE               save a screenshot of it as PNG and quit
          --script FILE             play from a script, one command per line:
                                    {App.Script.Help(new(' ', 28), 120)}
          --save FOLDER             folder of the saved games; "fresh" is a temporary, empty one
          --record FOLDER           record the sound, one WAV file per bus
          --events                  list the analytics events in a window
          --rate                    show the frame rate

        Window, time and device
          --offscreen               render without a window or a display
          --size 1280x720           size of the window; without it, full screen
          --samples 4               samples per pixel for antialiasing; 0 is fastest
          --fixed 60                fixed time steps of 1/60 s, as fast as possible
          --speed 4                 time scale
          --seed N                  random seed: the same one repeats a ride
          --tier low|mid|high       performance tier, instead of the benchmark's result
          --dpi N --diagonal N      simulate a screen of this resolution and size in inches
          --offline                 no network
          --mute                    no sound

        Tools
          --gallery FOLDER [--only WORD]   save contact sheets of everything there is to see
          --bake FOLDER             generate all textures, meshes and sounds, so that players need not wait for them
          --measure SECONDS|load    measure the performance and print it as JSON
          --segment ID              print a segment of the road from above
          --rides N                 simulate rides without rendering: who wins, and how long it takes
          --life N [--only NAME]    simulate N rides of four children: what they meet, win and buy, and when
        """;

    public static Options? Read(string[] arguments, out string? problem)
    {
        var it = new Options();
        problem = null;
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new FormatException("a value is missing");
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
                    case "--queue": it.Queue = Value(); break;             // for the worker processes of --bake
                    case "--record": it.Record = Value(); break;
                    case "--sign": it.BundleToSign = Value(); break;       // a macOS app bundle made by ./pack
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
                        if (Value().Split('x') is not [var width, var height]) throw new FormatException("expected a size such as 1280x720");
                        it.Width = int.Parse(width, CultureInfo.InvariantCulture);
                        it.Height = int.Parse(height, CultureInfo.InvariantCulture);
                        break;
                    case var _ when name.Contains("://"): it.Link = name; break;
                    default: throw new FormatException("unknown option");
                }
            }
            catch (Exception error) when (error is FormatException or OverflowException)
            {
                problem = $"{name}: {error.Message.TrimEnd('.')}. See --help.";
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
            WindowMode = IsOffscreen ? WindowMode.Offscreen : WindowMode.Window, Sound = !IsMute && !IsOffscreen, FixedStep = Fixed, Seed = Seed,
            SaveFolder = Save == "fresh" ? Directory.CreateTempSubdirectory("velmora").FullName : Save,
            SavedFiles = ["files", "StickerGame", "Analytics.jsonl"], Width = Width, Height = Height,
        };
    }
}
