using System.Runtime.InteropServices;
using Vorel.Analytics.Debugging;
using Vorel.Analytics.Initialization;
using Vorel.Debugging;
using Vorel.DeepLinks.Interop;

namespace Velmora.App;

/// <summary>One run of the program, from the command line to the exit code.</summary>
sealed class Session(Options options)
{
    int errorCount;

    /// <summary>Called after each frame. For measurements.</summary>
    public static Action? OnFrameEnd { get; set; }

    public int Run()
    {
        // logout, a closed terminal and Ctrl+C save everything, like closing the window
        using var terminate = RegisterSignal(PosixSignal.SIGTERM);
        using var hangUp = RegisterSignal(PosixSignal.SIGHUP);
        using var interrupt = RegisterSignal(PosixSignal.SIGINT);
        Host.ReadLanguage();
        if (NativeDependencies.FindMissing(hasWindow: !options.IsOffscreen) is { Length: > 0 } missing)
            return Fail(HostErrors.MissingLibrary(string.Join(", ", missing)));
        try
        {
            Log.IsTerse = options is { Script: null, ShowsEvents: false };
            Log.Written += (level, _) => { if (level == "error") errorCount++; };
            Play();
        }
        catch (HostException problem) when (problem.IsSeen) { return 0; }
        catch (HostException problem) { return Fail(problem.Message); }
        catch (DllNotFoundException problem) { return Fail(HostErrors.CannotStart(problem.Message.Split(". ")[0])); }
        catch (Exception problem) when (FileErrors.Is(problem)) { return Fail(HostErrors.CannotStart(problem.Message)); }
        if (FileErrors.HasRecent) return Fail(HostErrors.NotSaved);
        return errorCount > 0 ? 1 : 0;
    }

    /// <summary>True once the system has asked the program to end.</summary>
    public static bool IsTerminating { get; private set; }

    // Baking has nothing to save and ends at once.
    PosixSignalRegistration? RegisterSignal(PosixSignal signal) => options.Bake == null ? PosixSignalRegistration.Create(signal, OnSignal) : null;

    static void OnSignal(PosixSignalContext signal)
    {
        HotReload.RememberView();
        signal.Cancel = IsTerminating = true;
        Host.Quit();
        MessageBox.ForceExitIfOpen();
    }

    void Play()
    {
        var host = options.ForHost();
        if (options.Bake is { } bakeFolder)
        {
            if (options.Queue is { } queue) Baking.RunWorker(bakeFolder, queue);
            else Baking.Run(bakeFolder);
            return;
        }
        host.Configure = () => Views.ChooseModules(options, host);
        HotReload.Watch(host);
        if (options.IsOffline) Web.IsReachable = false;
        Host.StartUp(host, typeof(Session).Assembly);
        if (IsTerminating) Host.Quit();                              // the signal came during startup, when there was nothing to close
        if (options.Samples >= 0) Host.MsaaSamples = options.Samples;
        if (options.Dpi > 0) Host.Dpi = options.Dpi;
        if (options.Diagonal > 0) Host.Diagonal = options.Diagonal;
        Time.PlaybackSpeed = options.Speed;
        if (options is { IsOffscreen: true, FixedStep: > 0, Measure: null }) RenderPipeline.FrameInterval = 10;
        // fixed steps must repeat the same game, however busy the machine is
        if (options.Tier != null || options.FixedStep > 0) Benchmark.ForceGrade(options.Tier switch { "low" => 0, "mid" => 1, _ => 2 });

        if (options.Link is { } link) NativeApp.Open(link);
        if (options.ShowsEvents) TelemetryConsole.Open(Resources.Load<Node>(DataAsset.Make<AnalyticsSettings>().TelemetryConsolePrefabPath)!);
        if (options.ShowsRate)
        {
            var counter = new Node("Frame rate");
            counter.Add<ShowFPS>()._display = true;
            counter.Persist();
        }

        var work = options switch
        {
            { Measure: { } measure } => Profiler.Run(measure, options.View),
            { Gallery: { } folder } => Gallery.Run(folder, options.Only),
            _ => new Script([.. GetScriptLines()]).Run(),
        };
        using var recording = options.Record is { } recordFolder ? new AudioRecorder(recordFolder) : null;
        bool hasReadAhead = false;
        while (!Frame.IsOver)
        {
            if (!work.MoveNext() && options.Script != null) Host.Quit();
            Frame.Run();
            recording?.Watch();
            OnFrameEnd?.Invoke();
            if (host.WindowMode != WindowMode.Window) continue;
            // does not delay the first frame
            if (Time.Frame == 2 && !OperatingSystem.IsMacOS()) Window.SetIcon(Resources.LoadRequired<Texture>("Textures/Icon/64")!);
            ReadAhead.IsPaused = Views.IsChanging;
            if (hasReadAhead || !Views.IsAtMenu) continue;
            hasReadAhead = true;
            ReadAhead.Start("Audio/SFX", "baked", "Audio/Music");
        }
        if (options.Save == "fresh") DeleteFolder(host.SaveFolder!);
    }

    // A "fresh" save folder lasts for one run. If something is still writing there, it stays.
    static void DeleteFolder(string folder)
    {
        try { Directory.Delete(folder, true); }
        catch (Exception error) when (FileErrors.Is(error)) { }
    }

    IEnumerable<string> GetScriptLines()
    {
        if ((HotReload.TakeLastView() ?? options.View) is { } view) yield return "go " + view;
        if (options.Script is { } script) foreach (string line in File.ReadAllLines(script)) yield return line;
        if (options.Shot is not { } file) yield break;
        yield return "wait 0.5";
        yield return "shot " + file;
        yield return "quit";
    }

    int Fail(string message)
    {
        Console.Error.WriteLine(message);
        try { if (!options.IsOffscreen && !IsTerminating) Host.ShowMessage(message); }
        catch (DllNotFoundException) { }                             // the message box needs the missing library too
        return 1;
    }
}
