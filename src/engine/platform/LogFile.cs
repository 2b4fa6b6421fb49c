namespace Engine;

/// <summary>Warnings and errors of the last runs, next to the saved games, for support.</summary>
static class LogFile
{
    const string RunHeader = "=== ";
    const int MaxRuns = 3, MaxLength = 50_000;                                            // characters per run

    static readonly Lock writing = new();
    static string? path;
    static int left, runStart;
    static readonly OrderedDictionary<string, int> lineCounts = [];                       // errors in every frame must not crowd out all others

    static readonly string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    internal static void Open(string folder)
    {
        path = Path.Combine(folder, "log.txt");
        left = MaxLength;
        lineCounts.Clear();
        try
        {
            string before = File.Exists(path) ? File.ReadAllText(path) : "";
            int from = before.Length;
            for (int run = 1; run < MaxRuns && from > 0; run++) from = Math.Max(0, before.LastIndexOf(RunHeader, from - 1, StringComparison.Ordinal));
            File.WriteAllText(path, before[from..]);
            runStart = before.Length - from;
        }
        catch (Exception error) when (FileErrors.Is(error)) { path = null; }
        Add($"{RunHeader}{DateTime.Now:yyyy-MM-dd HH:mm:ss}, {Host.Title} {Host.Version}, {Host.OsVersion}, {Host.Language}");
        Log.Written += OnLogWritten;
        AppDomain.CurrentDomain.UnhandledException += OnUnhandledException;
    }

    static void OnLogWritten(string level, string text)
    {
        if (level != "plain") Add($"{level}: {text}");
    }

    static void OnUnhandledException(object sender, UnhandledExceptionEventArgs fall)
    {
        Add($"ended by: {fall.ExceptionObject}");
        WriteCounts();
    }

    internal static void Add(string line)
    {
        lock (writing)
        {
            if (home.Length > 1) line = line.Replace(home, "~");                          // the log may be sent to strangers
            if (lineCounts.TryGetValue(line, out int times)) lineCounts[line] = times + 1;
            if (path is null || left <= 0 || times > 0) return;
            lineCounts.Add(line, 1);
            left -= line.Length + 1;
            Try(() => File.AppendAllText(path, line + "\n"));
        }
    }

    static void WriteCounts()
    {
        lock (writing)
            if (path != null && lineCounts.Values.Any(times => times > 1))
                Try(() => File.WriteAllText(path, File.ReadAllText(path)[..runStart]
                    + string.Concat(lineCounts.Select(it => (it.Value > 1 ? $"{it.Value} times " : "") + it.Key + "\n"))));
    }

    static void Try(Action write)
    {
        try { write(); }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // a full disk is reported elsewhere
    }

    internal static void Close()
    {
        if (path is null) return;
        WriteCounts();
        Log.Written -= OnLogWritten;
        AppDomain.CurrentDomain.UnhandledException -= OnUnhandledException;
        path = null;
    }
}
