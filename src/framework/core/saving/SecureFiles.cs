using Vorel.Saving.Analytics;
using Vorel.Saving.Android;
using Vorel.Saving.Exceptions;
using Vorel.Saving.FileStorage;

namespace Vorel.Saving;

/// <summary>Opens the signed save file: from its backup when it was lost or changed by hand,
/// and with the values of an earlier version's file when there is one.</summary>
static class SecureFiles
{
    const string LogType = nameof(SignedSaveFile);

    static SignedSaveFile? atStart;

    static SecureFiles() => Statics.OnReset(() => atStart = null);

    // Read as soon as it is free: a scanner may come while the game still starts, even between the look and the reading.
    [At(Moment.BeforeFirstScene)]
    static void Await() => atStart = ReadWhenFree() ?? ReadWhenFree();

    static SignedSaveFile? ReadWhenFree() =>
        Prefs.Await(MainPath, BackupPath) ? Read() : throw new HostException(Announcement.SavedGamesAreHeld);

    public static SignedSaveFile? Open() => Once.Take(ref atStart) ?? Read();

    static SignedSaveFile? Read()
    {
        SafeFile.Finish(MainPath, Opens);
        SafeFile.Finish(BackupPath, Opens);
        SignedSaveFile? file = Read(OfMain);
        if (file is not { IsTrusted: true }) file = Restore();
        if (FindLegacyFile() is { } legacy) TakeOver(legacy, file);
        Prefs.Companion = file == null ? null : new Companion(file);
        return file;
    }

    /// <summary>The signed file goes wherever the preferences go: a present's day stands in these, its embers in that.</summary>
    sealed class Companion(SignedSaveFile file) : Prefs.ICompanion
    {
        public IEnumerable<(string path, byte[] content)> Encode()
        {
            byte[] content = file.Encode();
            return [(file.FilePath, content), (BackupPath, content)];
        }

        public void OnRefused(Exception error) => ReportRefusal(error);
    }

    public static void ReportRefusal(Exception error) =>
        SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileWriteException, error);

    static string MainPath => PathIn(AndroidFileStorage.InternalFilesPath, SaveManager.SignedSaveFileExtension);
    static string BackupPath => PathIn(AndroidFileStorage.InternalFilesPath, SaveManager.SignedSaveFileBackupExtension);

    static string PathIn(string folder, string extension) =>
        Path.Join(folder, SaveManager.SaveFileDirectoryName, SaveManager.EncryptedSaveFileName + extension);

    static Hashtable? OfMain() => SignedSaveFile.ReadContentFromFile(MainPath);

    static SignedSaveFile? Read(Func<Hashtable?> content)
    {
        try
        {
            var file = new SignedSaveFile(MainPath, [Host.Id]);
            file.Load(content());
            return file;
        }
        catch (InvalidSignatureException error)
        {
            SaveManagerTelemetry.LogException(LogType, error);
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileReadException, error);
        }
        return null;
    }

    static bool Opens(string path)
    {
        try
        {
            var file = new SignedSaveFile(path, [Host.Id]);
            file.Load();
            return file.IsTrusted;
        }
        catch (Exception error) when (error is InvalidSignatureException or IOException) { return false; }
    }

    /// <summary>From the backup, or from what went into both files last. Its values count also while another program holds the file itself,
    /// or the disk is full: whoever began anew then would write over everything the player has. Without any copy a new one begins.</summary>
    static SignedSaveFile? Restore()
    {
        bool hasBackup = Opens(BackupPath), isFree = hasBackup || PutAside();
        SignedSaveFile? copy =
            hasBackup ? Read(static () => SignedSaveFile.ReadContentFromFile(BackupPath)) :
            Prefs.LastOf(MainPath) is { } last ? Read(() => SignedSaveFile.Decode(last)) : null;
        if (copy is not { IsTrusted: true }) return isFree ? Read(OfMain) : null;
        try
        {
            Directory.CreateDirectory(Path.GetDirectoryName(MainPath)!);
            SafeFile.Write(MainPath, copy.Encode());
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            ReportRefusal(error);
        }
        return copy;
    }

    // Both are damaged: they stay beside the new one. What is only held is not.
    static bool PutAside()
    {
        bool isFree = true;
        foreach (string path in (string[])[MainPath, BackupPath])
            if (Path.Exists(path))
            {
                string? name = SafeFile.IsHeld(path) ? null : SafeFile.PutAside(path);
                isFree &= name != null;
                Log.Warning($"{Path.GetFileName(path)} cannot be read; it is kept as {name ?? "it was"}");
            }
        return isFree;
    }

    static EncryptedSaveFile? FindLegacyFile()
    {
        string?[] folders = [AndroidFileStorage.InternalFilesPath, AndroidFileStorage.ExternalFilesPath];
        if (!folders.Any(it => !string.IsNullOrEmpty(it) && AndroidFileStorage.FileExists(PathIn(it, SaveManager.EncryptedSaveFileExtension))))
            return null;

        var legacy = new EncryptedSaveFile(SaveManager.SaveFileDirectoryName, SaveManager.EncryptedSaveFileName);
        try
        {
            legacy.Load();
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(EncryptedSaveFile.LogType, SavingTelemetryEventType.SaveFileReadException, error);
        }
        return legacy;
    }

    // Values that the signed file already holds are newer: a legacy file that cannot be deleted must not win over them.
    // One that gave no values could not be read, and stays.
    static void TakeOver(EncryptedSaveFile legacy, SignedSaveFile? file)
    {
        try
        {
            if (file != null && legacy.CopyData() is { Count: > 0 } values)
            {
                foreach (string key in values.Keys)
                    if (!file.ContainsKey(key)) file.Save(key, values[key]);
                file.Save();
                file.Load();
                if (values.Keys.Cast<string>().All(file.ContainsKey))
                {
                    SaveManagerTelemetry.LogEvent(LogType, SavingTelemetryEventType.ModuleUpdateSuccess);
                    legacy.Delete();
                    return;
                }
            }
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.ModuleUpdateFailure, error);
        }
        SaveManagerTelemetry.LogEvent(LogType, SavingTelemetryEventType.ModuleUpdateFailure);
    }
}
