using Engine;

namespace Velmora.App;

/// One run of the program, from the command line to the exit code.
sealed class Session(Options options)
{
    int errors;

    public int Run()
    {
        try
        {
            Log.Written += (level, _) => { if (level == "error") errors++; };
            Play();
        }
        catch (HostException problem) { return Complain(problem.Message); }
        catch (DllNotFoundException problem) { return Complain($"A library is missing on this machine ({problem.Message.Split('\n')[0]})."); }
        catch (IOException problem) { return Complain($"A file could not be written or read: {problem.Message}"); }
        return errors > 0 ? 1 : 0;
    }

    void Play()
    {
        var host = options.ForHost();
        host.Stage = StageModule.Of(System.Reflection.Assembly.Load("Velmora.Stage"));
        if (options.IsOffline) Web.IsReachable = false;
        Host.Begin(host, typeof(Session).Assembly);
        if (options.Dpi > 0) Host.Dpi = options.Dpi;
        if (options.Diagonal > 0) Host.Diagonal = options.Diagonal;
        Time.Scale = options.Speed;

        if (options.View != null) Views.Open(options.View);
        IEnumerator<bool>? work = options switch
        {
            { Measure: { } measure } => Meter.Run(measure),
            { Gallery: { } folder } => Gallery.Run(folder, options.Only),
            { Script: { } file } => new Script(File.ReadAllLines(file)).Run(),
            { Shot: { } file } => new Script([.. options.View != null ? new[] { "until view " + options.View } : [], "wait 0.5", "shot " + file, "quit"]).Run(),
            { View: { } view } => new Script(["until view " + view]).Run(),
            _ => null,
        };
        while (!Frame.IsOver)
        {
            if (work != null && !work.MoveNext()) work = null;
            Frame.Run();
        }
    }

    static int Complain(string sentence)
    {
        Console.Error.WriteLine(sentence);
        return 1;
    }
}
