namespace Engine;

/// <summary>Warnings and errors of the last runs, beside the saved games: for whoever is asked why something does not work.</summary>
static class LogFile
{
    const string Head = "=== ";
    const int Runs = 3, Most = 50_000;                                                    // characters of each

    static readonly Lock writing = new();
    static string? path;
    static int left, begun;
    static readonly OrderedDictionary<string, int> told = [];                             // how often: what fails in each frame must not take the room of all else

    static readonly string home = Environment.GetFolderPath(Environment.SpecialFolder.UserProfile);

    internal static void Open(string folder)
    {
        path = Path.Combine(folder, "log.txt");
        left = Most;
        told.Clear();
        try
        {
            string before = File.Exists(path) ? File.ReadAllText(path) : "";
            int from = before.Length;
            for (int run = 1; run < Runs && from > 0; run++) from = Math.Max(0, before.LastIndexOf(Head, from - 1, StringComparison.Ordinal));
            File.WriteAllText(path, before[from..]);
            begun = before.Length - from;
        }
        catch (Exception error) when (Refusals.Is(error)) { path = null; }
        Add($"{Head}{DateTime.Now:yyyy-MM-dd HH:mm:ss}, {Host.Title} {Host.Version}, {Host.OsVersion}, {Host.Language}");
        Log.Written += Hear;
        AppDomain.CurrentDomain.UnhandledException += Fall;
    }

    static void Hear(string level, string text)
    {
        if (level != "plain") Add($"{level}: {text}");
    }

    static void Fall(object sender, UnhandledExceptionEventArgs fall)
    {
        Add($"ended by: {fall.ExceptionObject}");
        Count();
    }

    internal static void Add(string line)
    {
        lock (writing)
        {
            if (home.Length > 1) line = line.Replace(home, "~");                          // it may be sent to strangers
            if (told.TryGetValue(line, out int times)) told[line] = times + 1;
            if (path is null || left <= 0 || times > 0) return;
            told.Add(line, 1);
            left -= line.Length + 1;
            Try(() => File.AppendAllText(path, line + "\n"));
        }
    }

    static void Count()
    {
        lock (writing)
            if (path != null && told.Values.Any(times => times > 1))
                Try(() => File.WriteAllText(path, File.ReadAllText(path)[..begun]
                    + string.Concat(told.Select(it => (it.Value > 1 ? $"{it.Value} times " : "") + it.Key + "\n"))));
    }

    static void Try(Action write)
    {
        try { write(); }
        catch (Exception error) when (Refusals.Is(error)) { }                             // a full disk has been told elsewhere
    }

    internal static void Close()
    {
        if (path is null) return;
        Count();
        Log.Written -= Hear;
        AppDomain.CurrentDomain.UnhandledException -= Fall;
        path = null;
    }
}
