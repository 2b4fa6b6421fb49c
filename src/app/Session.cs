using System.Runtime.InteropServices;
using Vorel.Analytics.Debugging;
using Vorel.Analytics.Initialization;
using Vorel.Debugging;
using Vorel.DeepLinks.Interop;

namespace Velmora.App;

/// <summary>One run of the program, from the command line to the exit code.</summary>
sealed class Session(Options options)
{
    int errors;

    /// <summary>For measurements: called after each frame.</summary>
    public static Action? EachFrame { get; set; }

    public int Run()
    {
        // logging out, closing the terminal, Ctrl+C there: everything is saved as if the window were closed
        using var end = Hear(PosixSignal.SIGTERM);
        using var hangUp = Hear(PosixSignal.SIGHUP);
        using var interrupt = Hear(PosixSignal.SIGINT);
        Host.ReadLanguage();
        if (Libraries.Missing(hasWindow: !options.IsOffscreen) is { Length: > 0 } missing) return Complain(Announcement.MissingLibrary(string.Join(", ", missing)));
        try
        {
            Log.IsTerse = options is { Script: null, ShowsEvents: false };
            Log.Written += (level, _) => { if (level == "error") errors++; };
            Play();
        }
        catch (HostException problem) when (problem.IsSeen) { return 0; }
        catch (HostException problem) { return Complain(problem.Message); }
        catch (DllNotFoundException problem) { return Complain(Announcement.CannotStart(problem.Message.Split(". ")[0])); }
        catch (Exception problem) when (Refusals.Is(problem)) { return Complain(Announcement.CannotStart(problem.Message)); }
        if (Refusals.EndedSo) return Complain(Announcement.NotKept);
        return errors > 0 ? 1 : 0;
    }

    /// <summary>The system asked the program to end.</summary>
    public static bool MustEnd { get; private set; }

    // What only makes files saves nothing, and ends at once.
    PosixSignalRegistration? Hear(PosixSignal signal) => options.Bake == null ? PosixSignalRegistration.Create(signal, Leave) : null;

    static void Leave(PosixSignalContext signal)
    {
        Fresh.Leave();
        signal.Cancel = MustEnd = true;
        Host.Quit();
        MessageBox.Leave();
    }

    void Play()
    {
        var host = options.ForHost();
        if (options.Bake is { } baked)
        {
            if (options.Queue is { } queue) Baking.Help(baked, queue);
            else Baking.Run(baked);
            return;
        }
        host.Choose = () => Views.Choose(options, host);
        Fresh.Watch(host);
        if (options.IsOffline) Web.IsReachable = false;
        Host.Begin(host, typeof(Session).Assembly);
        if (MustEnd) Host.Quit();                                    // asked while there was no world yet
        if (options.Samples >= 0) Host.Samples = options.Samples;
        if (options.Dpi > 0) Host.Dpi = options.Dpi;
        if (options.Diagonal > 0) Host.Diagonal = options.Diagonal;
        Time.Pace = options.Speed;
        if (options is { IsOffscreen: true, Fixed: > 0, Measure: null }) Drawing.Every = 10;
        // equal steps: the same game again, however busy the machine is
        if (options.Tier != null || options.Fixed > 0) Benchmark.Pretend(options.Tier switch { "low" => 0, "mid" => 1, _ => 2 });

        if (options.Link is { } link) NativeApp.Open(link);
        if (options.ShowsEvents) TelemetryConsole.Open(Resources.Load<Node>(DataAsset.Make<AnalyticsSettings>().TelemetryConsolePrefabPath)!);
        if (options.ShowsRate)
        {
            var corner = new Node("Frame rate");
            corner.Add<ShowFPS>()._display = true;
            corner.Persist();
        }

        var work = options switch
        {
            { Measure: { } measure } => Meter.Run(measure, options.View),
            { Gallery: { } folder } => Gallery.Run(folder, options.Only),
            _ => new Script([.. Lines()]).Run(),
        };
        using var recording = options.Record is { } place ? new Recording(place) : null;
        bool isAhead = false;
        while (!Frame.IsOver)
        {
            if (!work.MoveNext() && options.Script != null) Host.Quit();
            Frame.Run();
            recording?.Watch();
            EachFrame?.Invoke();
            if (host.Screen != Screen.Window) continue;
            if (Time.Frame == 2 && !OperatingSystem.IsMacOS()) Window.Wear(Resources.Need<Texture>("Textures/Icon/64")!);      // the first picture does not wait for it
            ReadAhead.Rests = Views.IsOnTheWay;
            if (isAhead || !Views.IsAtDoor) continue;
            isAhead = true;
            ReadAhead.Begin("Audio/SFX", "baked", "Audio/Music");
        }
        if (options.Save == "fresh") Forget(host.SaveFolder!);
    }

    // A fresh place is for one run. Whatever still writes there may keep it.
    static void Forget(string folder)
    {
        try { Directory.Delete(folder, true); }
        catch (Exception error) when (Refusals.Is(error)) { }
    }

    IEnumerable<string> Lines()
    {
        if ((Fresh.TakeLeft() ?? options.View) is { } view) yield return "go " + view;
        if (options.Script is { } script) foreach (string line in File.ReadAllLines(script)) yield return line;
        if (options.Shot is not { } file) yield break;
        yield return "wait 0.5";
        yield return "shot " + file;
        yield return "quit";
    }

    int Complain(string sentence)
    {
        Console.Error.WriteLine(sentence);
        try { if (!options.IsOffscreen && !MustEnd) Host.Tell(sentence); }
        catch (DllNotFoundException) { }                             // what is missing would show the box, too
        return 1;
    }
}
