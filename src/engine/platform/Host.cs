using System.Globalization;
using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>The program, and the machine it runs on.</summary>
public static partial class Host
{
    /// <summary>The game's name on windows and folders: the product name of the build.</summary>
    public static string Title { get; } = typeof(Host).Assembly.GetCustomAttribute<AssemblyProductAttribute>()!.Product;

    /// <summary>The game's id in app stores.</summary>
    public static string AppId { get; } =
        typeof(Host).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(it => it.Key == nameof(AppId)).Value!;

    const string DeviceIdKey = "DEVICE_ID";
    const string ActivationFile = "knock";
    static readonly string[] ownFiles = ["preferences.json*", "id", "running", "log.txt"];
    const int LockTimeout = 1000;                                                         // ms
    static FileStream? instanceLock;                                                      // held while this program owns the data folder
    static string? deviceId, temporaryFolder;
    static long lastPoll;

    public static string DataFolder { get; private set; } = "";
    /// <summary>Where the player's data is stored; <see cref="DataFolder"/> differs when this program works on a copy.</summary>
    public static string OriginalDataFolder { get; private set; } = "";
    static string activationPath = "";                                                    // creating this file raises the running instance
    public static string ContentFolder => Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Another instance owns the saved data: this one works on a copy that is deleted at exit.</summary>
    internal static bool IsSecondInstance { get; private set; }

    /// <summary>The other instance has come to the front.</summary>
    internal static bool IsOtherRaised { get; private set; }

    /// <summary>The data folder, if it cannot be written: everything is kept in a copy that is deleted at exit.</summary>
    internal static string? ReadOnlyFolder { get; private set; }

    /// <summary>32 hex digits in a file of their own, so that clearing the preferences keeps
    /// them. The preferences hold a copy: without the id, no secure value can be read.</summary>
    public static string DeviceId
    {
        get
        {
            if (deviceId is not null) return deviceId;
            string file = Path.Combine(DataFolder, "id");
            string stored = "";
            try { if (File.Exists(file)) stored = File.ReadAllText(file).Trim(); }
            catch (Exception error) when (FileErrors.Is(error)) { Log.Warning($"The device ID cannot be read: {error.Message}"); }
            string copy = Prefs.GetString(DeviceIdKey);
            deviceId = IsDeviceId(stored) ? stored : IsDeviceId(copy) ? copy : Guid.NewGuid().ToString("N");
            PreviousDeviceId = IsDeviceId(copy) && copy != deviceId ? copy : null;
            Prefs.Set(DeviceIdKey, deviceId);
            if (stored == deviceId) return deviceId;
            try { AtomicFile.Write(file, System.Text.Encoding.ASCII.GetBytes(deviceId)); }
            // the copy remains, and the next start tries again
            catch (Exception error) when (FileErrors.Is(error)) { }
            return deviceId;
        }
    }

    /// <summary>The id of the machine from which the saved games were copied without their id file.</summary>
    public static string? PreviousDeviceId { get; private set; }

    static bool IsDeviceId(string text) => text.Length == 32 && text.All(char.IsAsciiHexDigit);

    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);    // megabytes

    /// <summary>The user's language, such as "fr-CA"; read before the invariant culture becomes the current one.</summary>
    public static string Language { get; internal set; } = "";
    public static string Version { get; } = typeof(Host).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion.Split('+')[0];
    public static string OsVersion => RuntimeInformation.OSDescription;
    public static int Platform => 11;
    public static bool IsEditor => false;

    static readonly string[] languageVariables = ["LC_ALL", "LC_MESSAGES", "LANG"];
    internal static void ReadLanguage()
    {
        if (Language.Length > 0) return;
        // Linux: an empty variable counts as unset, though .NET takes it for English
        string? locale = OperatingSystem.IsLinux()
            ? Array.Find([.. languageVariables.Select(Environment.GetEnvironmentVariable)], it => it is { Length: > 0 }) : null;
        // LANGUAGE lists the user's languages, the preferred one first, where they differ from the locale
        if (IsLanguage(locale) && Environment.GetEnvironmentVariable("LANGUAGE")?.Split(':')[0] is { } preferred && IsLanguage(preferred)) locale = preferred;
        string name = IsLanguage(locale) ? locale!.Split('.', '@')[0].Replace('_', '-') : CultureInfo.CurrentUICulture.Name;
        Language = name.Length > 0 ? name : "en";
    }

    static bool IsLanguage(string? locale) => locale is [_, _] or [_, _, '_' or '.' or '@', ..];

    internal static void OpenFolders(HostOptions options)
    {
        deviceId = null;
        IsSecondInstance = IsOtherRaised = false;
        ReadOnlyFolder = temporaryFolder = null;
        if (!OperatingSystem.IsWindows() && !Directory.Exists(Path.GetTempPath())) Environment.SetEnvironmentVariable("TMPDIR", null);  // use the system's default
        if (options.WindowMode == WindowMode.Headless && options.SaveFolder is null)
        {
            DataFolder = OriginalDataFolder = temporaryFolder = Directory.CreateTempSubdirectory(Title.ToLowerInvariant()).FullName;
            Prefs.Open(null);
            return;
        }
        DataFolder = OriginalDataFolder = options.SaveFolder is { } folder ? Path.GetFullPath(folder) : GetDefaultFolder();
        activationPath = Path.Combine(DataFolder, ActivationFile);
        try
        {
            Directory.CreateDirectory(DataFolder);
            // a folder given by the user may hold other files, which stay as they are
            foreach (string pattern in options.SaveFolder is null ? ["*"] : ownFiles.Concat(options.SavedFiles)) AtomicFile.MakeWritable(DataFolder, pattern);
            instanceLock = AcquireInstanceLock(Path.Combine(DataFolder, "running"), hasWindow: options.WindowMode == WindowMode.Window);
            PollActivation();                                                             // clears an old request
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            IsSecondInstance = IsSharingViolation(error);
            if (!IsSecondInstance) ReadOnlyFolder = DataFolder;
            if (!IsSecondInstance) Log.Warning($"{DataFolder} is not writable: progress will be lost at exit");
            else if (options.WindowMode != WindowMode.Window)                             // with a window, it ends at once
                Log.Warning("The game is already running: this instance uses a temporary copy of the saved data");
            temporaryFolder = Directory.CreateTempSubdirectory(Title.ToLowerInvariant()).FullName;
            if (Directory.Exists(DataFolder)) CopyFolder(DataFolder, temporaryFolder);
            DataFolder = temporaryFolder;
        }
        if (temporaryFolder is null) LogFile.Open(DataFolder);
        Prefs.Open(Path.Combine(DataFolder, "preferences.json"));
    }

    // A program that exits releases the lock a moment later: whoever restarts it at once must neither play on a copy nor be told that the game is
    // open. An instance with a window asks for activation meanwhile: if the other one stays, it comes to the front.
    static FileStream AcquireInstanceLock(string path, bool hasWindow)
    {
        bool hasRequested = false;
        for (long end = Environment.TickCount64 + (hasWindow ? 6 : 1) * LockTimeout; ; Thread.Sleep(20))
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException error) when (IsSharingViolation(error) && !IsOtherRaised && Environment.TickCount64 < end)
            {
                if (hasRequested) IsOtherRaised = !File.Exists(activationPath);
                else if (hasWindow) hasRequested = RequestActivation();
            }
            // another user's file, or a folder of that name: nothing in it matters, so it is replaced
            catch (Exception error) when (error is UnauthorizedAccessException && Path.Exists(path))
            {
                if (Directory.Exists(path)) Directory.Delete(path, true);
                else File.Delete(path);
            }
        }
    }

    // The error codes of Linux, macOS and Windows for a file locked by another program.
    static bool IsSharingViolation(Exception error) => error.HResult is 11 or 35 or unchecked((int)0x80070020) or unchecked((int)0x80070021);

    internal static void CloseFolders()
    {
        Prefs.Flush();
        LogFile.Close();
        instanceLock?.Dispose();
        instanceLock = null;
        if (temporaryFolder is null) return;
        try { Directory.Delete(temporaryFolder, true); }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // still being read: the system deletes it later
        temporaryFolder = null;
    }

    static bool RequestActivation()
    {
        try { File.WriteAllBytes(activationPath, []); }
        catch (Exception error) when (FileErrors.Is(error)) { return false; }
        return true;
    }

    /// <summary>Called regularly. True when the game was started once more, and this window should come to the front.</summary>
    internal static bool PollActivation()
    {
        if (instanceLock is null || Environment.TickCount64 - lastPoll < LockTimeout / 4) return false;
        lastPoll = Environment.TickCount64;
        if (!File.Exists(activationPath)) return false;
        try { File.Delete(activationPath); }
        catch (Exception error) when (FileErrors.Is(error)) { return false; }
        return true;
    }

    static string GetDefaultFolder()
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        return Path.Combine(home.Length > 0 ? home : AppContext.BaseDirectory, Title);
    }

    static void CopyFolder(string from, string to)
    {
        foreach (string file in Directory.EnumerateFiles(from, "*",
            new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true, AttributesToSkip = 0 }))
        {
            if (Path.GetFileName(file) is "running" or ActivationFile) continue;
            string target = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            try { File.Copy(file, target); }
            catch (Exception error) when (FileErrors.Is(error)) { }                       // just being replaced, or another user's
        }
    }
}

public sealed class HostOptions
{
    public WindowMode WindowMode;
    public bool HasSound;
    public double FixedStep;                                                              // seconds per frame; 0: real time
    public int Seed;
    public string? SaveFolder;
    public string[] SavedFiles = [];                                                      // the game's own files there, besides the engine's
    public int Width, Height;
    public List<StageModule> Stage = [];
    public Action? Configure;                                                             // sets up stage and scene on a worker, while the window opens
    public string Language = "en";                                                        // simulated system language, for tests
    public string? Scene;                                                                 // replaces the first scene; "" for none
}

public enum WindowMode { Window, Offscreen, Headless }
