using System.Security.Cryptography;
using System.Text;
using Vorel.Json;
using Vorel.Saving.Analytics;
using Vorel.Saving.Android;

namespace Vorel.Saving.FileStorage;

/// <summary>The save file of earlier versions. The store reads it once, takes over its values and deletes it.</summary>
public class EncryptedSaveFile : ISaveFile
{
    public const string FileKey = "AppSaveFile";
    public const string FileExtension = ".vwesf";
    public const string HashExtension = ".sfh";
    public const string LogType = "EncryptedSaveFile";
    public static string EncryptionPrefix => SignedSaveFile.SaltTokens.Prefix;
    public static string EncryptionSuffix => SignedSaveFile.SaltTokens.Suffix;

    readonly string folder, dataFileName, hashFileName;
    Hashtable? table = new JsonTable();
    string externalFolderPath = "";

    public EncryptedSaveFile(string filename) : this(FileKey, filename) { }

    public EncryptedSaveFile(string folderName, string filename)
    {
        folder = folderName + "/";
        dataFileName = filename + FileExtension;
        hashFileName = filename + HashExtension;
    }

    public bool UseUniqueIdentifier { get; } = SaveManager.UseUniqueIdentifierInEncryption;
    public string FilePath => PathOf(dataFileName);
    string HashPath => PathOf(hashFileName);

    string PathOf(string name) => externalFolderPath.Length > 0
        ? Path.Join(externalFolderPath, name)
        : Path.Join(GetPersistentDataPath(), folder + name);

    public virtual string GetDeviceUniqueIdentifier() => Host.DeviceId;
    public static string GetPersistentDataPath() => AndroidFileStorage.InternalFilesPath;

    public string[] Keys => [.. table?.Keys.Cast<string>() ?? []];
    public bool ContainsKey(string key) => table?.ContainsKey(key) ?? false;

    public int Load(string key, int defaultValue) =>
        ContainsKey(key) && int.TryParse(table![key]?.ToString(), out int value) ? value : defaultValue;

    public float Load(string key, float defaultValue) =>
        ContainsKey(key) && float.TryParse(table![key]?.ToString(), out float value) ? value : defaultValue;

    public string Load(string key, string defaultValue) =>
        ContainsKey(key) ? table![key]?.ToString() ?? "" : defaultValue;

    public void Load()
    {
        table?.Clear();
        string text = Read(FilePath);
        if (text.Length == 0 && AndroidFileStorage.ExternalFilesPath is { Length: > 0 } external)
        {
            string path = Path.Join(external, folder + dataFileName);
            text = Read(path);
            if (text.Length > 0) externalFolderPath = Path.GetDirectoryName(path)!;
        }
        table = JSONToHashtable(text);
    }

    public bool Save()
    {
        if (table is not { Count: > 0 }) return false;
        Directory.CreateDirectory(Path.GetDirectoryName(FilePath)!);
        string text = EncodeAsJSONString(table);
        bool isSharedCopyDone = !AndroidFileStorage.IsExternalStorageWritable || CreateLocalFile(".VorelGameFiles", "Data", text);
        return WriteSaveData(text) && isSharedCopyDone;
    }

    public void Save(string key, object? value)
    {
        table?.Remove(key);
        table?.Add(key, value);
        Save();
    }

    public void Remove(string key)
    {
        table?.Remove(key);
        Save();
    }

    public Hashtable? CopyData()
    {
        if (table == null) return null;
        var copy = new JsonTable();
        SignedSaveFile.CopyEntries(table, copy);
        return copy;
    }

    public void Delete()
    {
        foreach (string path in (string[])[FilePath, HashPath])
            if (File.Exists(path)) File.Delete(path);                                     // File.Delete fails if the folder is missing
        table = new JsonTable();
    }

    static string Read(string path)
    {
        try
        {
            return File.Exists(path) ? File.ReadAllText(path) : "";
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileReadException, error);
            return "";
        }
    }

    bool WriteSaveData(string text)
    {
        if (text.Length == 0) return true;
        try
        {
            AtomicFile.Write(FilePath, Encoding.UTF8.GetBytes(text));
            return true;
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileWriteException, error);
            return false;
        }
    }

    /// <summary>Would write a second copy to shared storage. A desktop has none.</summary>
    public static bool CreateLocalFile(string folder, string name, string text)
    {
        Log.Error($"Failed to create file (\"{Path.Join(folder, name)}\"). Check WRITE_EXTERNAL_STORAGE permission!");
        return false;
    }

    public static string EncodeAsJSONString(Hashtable table) => VorelJson.JSONEncode(table, false, false) ?? "";

    public static Hashtable JSONToHashtable(string text) => (Hashtable?)VorelJson.JSONDecode(text) ?? new JsonTable();

    // The companion file with the hash of the data. Loading and saving do not touch it.

    public byte[] CreateHashFromString(string input) => SHA256.HashData(Encoding.Unicode.GetBytes(
        EncryptionPrefix + (UseUniqueIdentifier ? GetDeviceUniqueIdentifier() : "") + input + EncryptionSuffix));

    public bool WriteHashData(string saveData)
    {
        try
        {
            AtomicFile.Write(HashPath, CreateHashFromString(saveData));
            return true;
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.HashWriteException, error);
            return false;
        }
    }

    public byte[]? ReadHashData()
    {
        try
        {
            return File.Exists(HashPath) ? File.ReadAllBytes(HashPath) : null;
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.HashReadException, error);
            return null;
        }
    }

    public static bool HashesAreEqual(byte[]? lhs, byte[]? rhs) =>
        lhs == null || rhs == null ? lhs == rhs : lhs.AsSpan().SequenceEqual(rhs);

    public static bool SaveDataIsValid(string saveData) => true;

    public static string BytesToString(byte[]? bytes) =>
        bytes == null ? "" : BitConverter.ToString(bytes).Replace('-', ' ');
}
