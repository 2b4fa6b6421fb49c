namespace Velmora.App;

/// <summary>The parsed command line.</summary>
sealed class Options
{
    public string? Segment, Script, View, Shot, Save, Gallery, Measure, Tier, Only, Bake, Queue, Link, Record, BundleToSign;
    public int Seed = Environment.TickCount, Width, Height, Samples = -1, Rides, Life;
    public double FixedStep;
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
          --record FOLDER           record the sound, one WAV file per bus, and when each line was spoken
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
          --bake FOLDER             generate all textures and meshes, so that players need not wait for them
          --measure SECONDS|load    measure the performance and print it as JSON
          --segment ID              print a segment of the road from above
          --rides N                 simulate rides without rendering: who wins, and how long it takes
          --life N [--only NAME]    simulate N rides of four children: what they meet, win and buy, and when
        """;

    public static Options? Parse(string[] arguments, out string? problem)
    {
        var options = new Options();
        problem = null;
        for (int i = 0; i < arguments.Length; i++)
        {
            string name = arguments[i];
            string Value() => ++i < arguments.Length ? arguments[i] : throw new FormatException("a value is missing");
            float Number() => float.Parse(Value(), CultureInfo.InvariantCulture);
            int Integer() => int.Parse(Value(), CultureInfo.InvariantCulture);
            try
            {
                switch (name)
                {
                    case "--help" or "-h": options.ShowsHelp = true; return options;
                    case "--segment": options.Segment = Value(); break;
                    case "--rides": options.Rides = Integer(); break;
                    case "--life": options.Life = Integer(); break;
                    case "--script": options.Script = Value(); break;
                    case "--view": options.View = Value(); break;
                    case "--shot": options.Shot = Value(); break;
                    case "--save": options.Save = Value(); break;
                    case "--gallery": options.Gallery = Value(); break;
                    case "--bake": options.Bake = Value(); break;
                    case "--queue": options.Queue = Value(); break;        // for the worker processes of --bake
                    case "--record": options.Record = Value(); break;
                    case "--sign": options.BundleToSign = Value(); break;  // a macOS app bundle made by ./pack
                    case "--only": options.Only = Value(); break;
                    case "--measure": options.Measure = Value(); break;
                    case "--tier": options.Tier = Value(); break;
                    case "--samples": options.Samples = Integer(); break;
                    case "--seed": options.Seed = Integer(); break;
                    case "--fixed": options.FixedStep = 1 / Math.Max(1.0, Number()); break;
                    case "--offscreen": options.IsOffscreen = true; break;
                    case "--offline": options.IsOffline = true; break;
                    case "--mute": options.IsMute = true; break;
                    case "--events": options.ShowsEvents = true; break;
                    case "--rate": options.ShowsRate = true; break;
                    case "--speed": options.Speed = Number(); break;
                    case "--dpi": options.Dpi = Number(); break;
                    case "--diagonal": options.Diagonal = Number(); break;
                    case "--size":
                        if (Value().Split('x') is not [var width, var height]) throw new FormatException("expected a size such as 1280x720");
                        options.Width = int.Parse(width, CultureInfo.InvariantCulture);
                        options.Height = int.Parse(height, CultureInfo.InvariantCulture);
                        break;
                    case var _ when name.Contains("://"): options.Link = name; break;
                    default: throw new FormatException("unknown option");
                }
            }
            catch (Exception error) when (error is FormatException or OverflowException)
            {
                problem = $"{name}: {error.Message.TrimEnd('.')}. See --help.";
                return null;
            }
        }
        return options;
    }

    public HostOptions ForHost()
    {
        if (IsOffscreen && Width == 0) (Width, Height) = (1280, 720);
        return new()
        {
            WindowMode = IsOffscreen ? WindowMode.Offscreen : WindowMode.Window, HasSound = !IsMute && !IsOffscreen, FixedStep = FixedStep, Seed = Seed,
            SaveFolder = Save == "fresh" ? Directory.CreateTempSubdirectory("velmora").FullName : Save,
            SavedFiles = ["files", "StickerGame", "Analytics.jsonl"], Width = Width, Height = Height,
        };
    }
}
