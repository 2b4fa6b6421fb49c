using System.Text;
using Vorel.Core;
using Vorel.Debugging;
using Vorel.Hardware.Devices;
using Vorel.Hardware.Services;

namespace Vorel.Configurations;

/// <summary>Caches the data server's signed responses on disk: one file per key, program version, country and region.</summary>
public class DataServerClientCache
{
    public const string CacheFileExtension = ".json";
    public const int MinRequiredDiskSpace = 5;                       // megabytes
    const string DebugTag = nameof(DataServerClientCache);

    readonly string _path;
    readonly DataServerClientLocale _locale;
    readonly Dictionary<string, string> _cachedConfigurations = [];

    public DataServerClientCache(string path, DataServerClientLocale locale)
    {
        if (string.IsNullOrEmpty(path)) throw new ArgumentException("Path cannot be null/empty.");
        ArgumentNullException.ThrowIfNull(locale);
        (_path, _locale) = (path, locale);
        Create(path);
    }

    public string? GetFilePath(string? key) => string.IsNullOrEmpty(key) ? null : Path.Join(
        Path.Join(_path, Host.Version, key), FolderName(_locale.CountryCode), FolderName(_locale.RegionCode),
        Path.ChangeExtension(key, CacheFileExtension));

    // Country and region come from an unsigned part of the response: they must not lead out of the cache folder.
    static string FolderName(string code) =>
        string.Concat(code.Select(c => char.IsLetterOrDigit(c) || c is ' ' or '-' or '_' ? c : '_')).Trim();

    public string Read(string key)
    {
        if (_cachedConfigurations.TryGetValue(key, out string? known)) return known;
        string? path = GetFilePath(key);
        if (!File.Exists(path)) return "";
        try
        {
            return _cachedConfigurations[key] = File.ReadAllText(path);
        }
        catch (Exception error)
        {
            Devorel.LogException(DebugTag, $"Unable to read config from disk: {error}");
            return "";
        }
    }

    /// <summary>On a full or read-only disk only the cached copy is lost: the response still counts for this run.</summary>
    public void Write(string key, string content)
    {
        _cachedConfigurations[key] = content;
        byte[] data = Encoding.UTF8.GetBytes(content);
        if (data.Length >= FreeSpace || GetFilePath(key) is not { } path) return;
        try
        {
            DeleteFile(GetLegacyFilePath(key));
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            AtomicFile.Write(path, data);
        }
        catch (Exception error) when (FileErrors.Is(error)) { }                           // requested again at the next start
    }

    static void DeleteFile(string path)
    {
        if (File.Exists(path)) File.Delete(path);
    }

    public void Delete(string? key)
    {
        if (GetFilePath(key) is not { } path)
        {
            Log.Error($"Unable to delete config from disk. Key: {key}");
            return;
        }
        try
        {
            DeleteFile(GetLegacyFilePath(key!));
            DeleteFile(path);
        }
        catch (Exception error)
        {
            Devorel.LogException(DebugTag, $"Unable to delete config from disk: {error}");
        }
    }

    public void Delete()
    {
        try
        {
            if (Directory.Exists(_path)) Directory.Delete(_path, recursive: true);
        }
        catch (Exception error)
        {
            Log.Error(error);
        }
    }

    public static void Create(string path)
    {
        try
        {
            Directory.CreateDirectory(path);
        }
        catch (Exception error) when (FileErrors.Is(error))
        {
            string message = "Could not create new directory.";
            long megabytes = FreeSpace / 1048576;
            if (megabytes <= MinRequiredDiskSpace) message = $"{message} Available disk space: {megabytes} MB.";
            Devorel.LogException(DebugTag, new IOException(message, error));
        }
    }

    public List<string> GetAllFilePaths(string key)
    {
        string folder = Path.Join(_path, key);
        return Directory.Exists(folder) ? [.. Directory.EnumerateFiles(folder, "*" + CacheFileExtension, SearchOption.AllDirectories)] : [];
    }

    public List<string> GetUsedCountryCodes(string key) =>
        [.. GetAllFilePaths(key).Select(path => Path.GetFileName(Path.GetDirectoryName(path)!))];

    public string GetLegacyFilePath(string key) => Path.Join(_path, key);

    static long FreeSpace => CoreServices.Get<IHardwareService>() is { } service ? GetAvailableFreeSpace(service) : -1;

    public static long GetAvailableFreeSpace(IHardwareService service)
    {
        ArgumentNullException.ThrowIfNull(service);
        return service.GetDevice<IStorage>(0)?.AvailableFreeSpace ?? -1;
    }
}
