using System.Globalization;
using System.Reflection;
using System.Runtime.InteropServices;

namespace Engine;

/// <summary>What the program knows about the machine it runs on.</summary>
public static partial class Host
{
    /// <summary>The game's name, on windows and folders, as the build calls its product.</summary>
    public static string Title { get; } = typeof(Host).Assembly.GetCustomAttribute<AssemblyProductAttribute>()!.Product;

    /// <summary>By which shops know the game.</summary>
    public static string AppId { get; } =
        typeof(Host).Assembly.GetCustomAttributes<AssemblyMetadataAttribute>().First(it => it.Key == nameof(AppId)).Value!;

    const string IdKey = "DEVICE_ID";
    const string DoorName = "knock";
    static readonly string[] own = ["preferences.json*", "id", "running", "log.txt"];
    const int Patience = 1000;                                                            // ms
    static FileStream? claim;                                                             // held while this program owns the data folder
    static string? id, temporary;
    static long listened;

    public static string DataFolder { get; private set; } = "";
    /// <summary>Where the player's data lies; <see cref="DataFolder"/> is another when this program works on a copy.</summary>
    public static string HomeFolder { get; private set; } = "";
    static string door = "";                                                              // of the data's owner: a file laid there is a knock
    public static string ContentFolder => Path.Combine(AppContext.BaseDirectory, "content");

    /// <summary>Another running program owns the saved data: this one works on a copy that is dropped at the end.</summary>
    internal static bool IsSecond { get; private set; }

    /// <summary>That one has come to the front.</summary>
    internal static bool IsAnswered { get; private set; }

    /// <summary>The folder that cannot be written, when there is one: everything is kept in a copy, and that goes at the end.</summary>
    internal static string? Locked { get; private set; }

    /// <summary>32 hex digits in a file of its own, so that clearing the preferences keeps them. These hold a copy: without the id no secure value can be
    /// read.</summary>
    public static string Id
    {
        get
        {
            if (id is not null) return id;
            string file = Path.Combine(DataFolder, "id");
            string kept = "";
            try { if (File.Exists(file)) kept = File.ReadAllText(file).Trim(); }
            catch (Exception error) when (Refusals.Is(error)) { Log.Warning($"The id cannot be read: {error.Message}"); }
            string copy = Prefs.Text(IdKey);
            id = IsId(kept) ? kept : IsId(copy) ? copy : Guid.NewGuid().ToString("N");
            EarlierId = IsId(copy) && copy != id ? copy : null;
            Prefs.Set(IdKey, id);
            if (kept == id) return id;
            try { SafeFile.Write(file, System.Text.Encoding.ASCII.GetBytes(id)); }
            // the copy remains, and the next start tries again
            catch (Exception error) when (Refusals.Is(error)) { }
            return id;
        }
    }

    /// <summary>That of the machine from which the saved games were brought without the file of the id.</summary>
    public static string? EarlierId { get; private set; }

    static bool IsId(string text) => text.Length == 32 && text.All(char.IsAsciiHexDigit);

    public static int Memory => (int)(GC.GetGCMemoryInfo().TotalAvailableMemoryBytes >> 20);    // megabytes

    /// <summary>The user's, such as "fr-CA"; read before the invariant culture becomes the current one.</summary>
    public static string Language { get; internal set; } = "";
    public static string Version { get; } = typeof(Host).Assembly.GetCustomAttribute<AssemblyInformationalVersionAttribute>()!.InformationalVersion.Split('+')[0];
    public static string OsVersion => RuntimeInformation.OSDescription;
    public static int Platform => 11;
    public static bool IsEditor => false;

    static readonly string[] Wishes = ["LC_ALL", "LC_MESSAGES", "LANG"];
    internal static void ReadLanguage()
    {
        if (Language.Length > 0) return;
        // Linux: an empty wish is none, though .NET takes it for English
        string? wish = OperatingSystem.IsLinux() ? Array.Find([.. Wishes.Select(Environment.GetEnvironmentVariable)], it => it is { Length: > 0 }) : null;
        // whoever reads another language than that of the country has it there, the best one first
        if (IsLanguage(wish) && Environment.GetEnvironmentVariable("LANGUAGE")?.Split(':')[0] is { } read && IsLanguage(read)) wish = read;
        string name = IsLanguage(wish) ? wish!.Split('.', '@')[0].Replace('_', '-') : CultureInfo.CurrentUICulture.Name;
        Language = name.Length > 0 ? name : "en";
    }

    static bool IsLanguage(string? wish) => wish is [_, _] or [_, _, '_' or '.' or '@', ..];

    internal static void OpenFolders(HostOptions options)
    {
        id = null;
        IsSecond = IsAnswered = false;
        Locked = temporary = null;
        if (!OperatingSystem.IsWindows() && !Directory.Exists(Path.GetTempPath())) Environment.SetEnvironmentVariable("TMPDIR", null);       // the system's own is there
        if (options.Screen == Screen.None && options.SaveFolder is null)
        {
            DataFolder = HomeFolder = temporary = Directory.CreateTempSubdirectory(Title.ToLowerInvariant()).FullName;
            Prefs.Open(null);
            return;
        }
        DataFolder = HomeFolder = options.SaveFolder is { } given ? Path.GetFullPath(given) : OwnFolder();
        door = Path.Combine(DataFolder, DoorName);
        try
        {
            Directory.CreateDirectory(DataFolder);
            // a folder that somebody named may hold other things, and they stay as they are
            foreach (string saved in options.SaveFolder is null ? ["*"] : own.Concat(options.Saved)) SafeFile.Unlock(DataFolder, saved);
            claim = Claim(Path.Combine(DataFolder, "running"), knocks: options.Screen == Screen.Window);
            HeardKnock();                                                                 // one from before is answered now
        }
        catch (Exception error) when (Refusals.Is(error))
        {
            IsSecond = IsHeld(error);
            if (!IsSecond) Locked = DataFolder;
            Log.Warning(IsSecond ? "The game is running already: this one works on a copy of the saved data"
                : $"Nothing can be written to {DataFolder}: what is played now will not be kept");
            temporary = Directory.CreateTempSubdirectory(Title.ToLowerInvariant()).FullName;
            if (Directory.Exists(DataFolder)) CopyFolder(DataFolder, temporary);
            DataFolder = temporary;
        }
        if (temporary is null) LogFile.Open(DataFolder);
        Prefs.Open(Path.Combine(DataFolder, "preferences.json"));
    }

    // A program that ends lets go of it a moment later: whoever starts the next one at once must neither play on a copy nor hear that the game is open.
    // One with a window knocks meanwhile: if the other stays, it comes to the front.
    static FileStream Claim(string path, bool knocks)
    {
        bool hasKnocked = false;
        for (long end = Environment.TickCount64 + (knocks ? 6 : 1) * Patience; ; Thread.Sleep(20))
        {
            try
            {
                return new FileStream(path, FileMode.OpenOrCreate, FileAccess.ReadWrite, FileShare.None);
            }
            catch (IOException error) when (IsHeld(error) && !IsAnswered && Environment.TickCount64 < end)
            {
                if (hasKnocked) IsAnswered = !File.Exists(door);
                else if (knocks) hasKnocked = Knock();
            }
            // another user's, or no file at all: only its name matters
            catch (Exception error) when (error is UnauthorizedAccessException && Path.Exists(path))
            {
                if (Directory.Exists(path)) Directory.Delete(path, true);
                else File.Delete(path);
            }
        }
    }

    // What Linux, macOS and Windows say of a file that another program has locked.
    static bool IsHeld(Exception error) => error.HResult is 11 or 35 or unchecked((int)0x80070020) or unchecked((int)0x80070021);

    internal static void CloseFolders()
    {
        Prefs.Flush();
        LogFile.Close();
        claim?.Dispose();
        claim = null;
        if (temporary is null) return;
        try { Directory.Delete(temporary, true); }
        catch (Exception error) when (Refusals.Is(error)) { }                             // somebody still reads there: the system clears it later
        temporary = null;
    }

    static bool Knock()
    {
        try { File.WriteAllBytes(door, []); }
        catch (Exception error) when (Refusals.Is(error)) { return false; }
        return true;
    }

    /// <summary>Asked now and then: somebody started the game once more, and looks for this window.</summary>
    internal static bool HeardKnock()
    {
        if (claim is null || Environment.TickCount64 - listened < Patience / 4) return false;
        listened = Environment.TickCount64;
        if (!File.Exists(door)) return false;
        try { File.Delete(door); }
        catch (Exception error) when (Refusals.Is(error)) { return false; }
        return true;
    }

    static string OwnFolder()
    {
        string home = Environment.GetFolderPath(Environment.SpecialFolder.LocalApplicationData, Environment.SpecialFolderOption.DoNotVerify);
        return Path.Combine(home.Length > 0 ? home : AppContext.BaseDirectory, Title);
    }

    static void CopyFolder(string from, string to)
    {
        foreach (string file in Directory.EnumerateFiles(from, "*",
            new EnumerationOptions { RecurseSubdirectories = true, IgnoreInaccessible = true, AttributesToSkip = 0 }))
        {
            if (Path.GetFileName(file) is "running" or DoorName) continue;
            string target = Path.Combine(to, Path.GetRelativePath(from, file));
            Directory.CreateDirectory(Path.GetDirectoryName(target)!);
            try { File.Copy(file, target); }
            catch (Exception error) when (Refusals.Is(error)) { }                         // being replaced this moment, or not ours
        }
    }
}

public sealed class HostOptions
{
    public Screen Screen;
    public bool Sound;
    public double FixedStep;                                                              // seconds a frame; 0: as long as it takes
    public int Seed;
    public string? SaveFolder;
    public string[] Saved = [];                                                           // what the game keeps there, beside the engine's own
    public int Width, Height;
    public List<StageModule> Stage = [];
    public Action? Choose;                                                                // the stage and the scene, by a worker while the window opens
    public string Language = "en";                                                        // of the device that a test pretends
    public string? Scene;                                                                 // in place of the first one; "" for none
}

public enum Screen { Window, Offscreen, None }
