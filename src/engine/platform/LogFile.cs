namespace Engine;

/// <summary>Warnings and errors of the last runs, next to the saved games, for support.</summary>
static class LogFile
{
    const string RunHeader = "=== ";
    const int MaxRuns = 3, MaxLength = 50_000;                                            // characters per run

    static readonly Lock writeLock = new();
    static string? path;
    static int remainingLength, runStart;
    static readonly OrderedDictionary<string, int> lineCounts = [];                       // errors in every frame must not crowd out all others

    static readonly string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    internal static void Open(string folder)
    {
        path = Path.Combine(folder, "log.txt");
        remainingLength = MaxLength;
        lineCounts.Clear();
        try
        {
            string text = File.Exists(path) ? File.ReadAllText(path) : "";
            int start = text.Length;
            for (int run = 1; run < MaxRuns && start > 0; run++) start = Math.Max(0, text.LastIndexOf(RunHeader, start - 1, StringComparison.Ordinal));
            File.WriteAllText(path, text[start..]);
            runStart = text.Length - start;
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

    static void OnUnhandledException(object sender, UnhandledExceptionEventArgs e)
    {
        Add($"ended by: {e.ExceptionObject}");
        WriteCounts();
    }

    internal static void Add(string line)
    {
        lock (writeLock)
        {
            if (home.Length > 1) line = line.Replace(home, "~");                          // the log may be sent to strangers
            if (lineCounts.TryGetValue(line, out int times)) lineCounts[line] = times + 1;
            if (path is null || remainingLength <= 0 || times > 0) return;
            lineCounts.Add(line, 1);
            remainingLength -= line.Length + 1;
            Try(() => File.AppendAllText(path, line + "\n"));
        }
    }

    static void WriteCounts()
    {
        lock (writeLock)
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
