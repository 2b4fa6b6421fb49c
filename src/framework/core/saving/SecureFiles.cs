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

    public static SignedSaveFile? Open()
    {
        SafeFile.Finish(MainPath, Opens);
        SafeFile.Finish(BackupPath, Opens);
        SignedSaveFile? file = Read();
        if (file is not { IsTrusted: true } && (RestoreBackup() || PutAside() && RestoreLast())) file = Read();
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

    static SignedSaveFile? Read()
    {
        try
        {
            var file = new SignedSaveFile(MainPath, [Host.Id]);
            file.Load();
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

    // Only a whole one: else the damaged file, of which somebody may still save something, would be gone.
    static bool RestoreBackup()
    {
        if (!Opens(BackupPath)) return false;
        try
        {
            SafeFile.Copy(BackupPath, MainPath);
            return true;
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileReadException, error);
            return false;
        }
    }

    /// <summary>Where both files are gone, what went into them last may still be known. Else a new one begins.</summary>
    static bool RestoreLast()
    {
        try
        {
            if (Prefs.LastOf(MainPath) is not { } content) return true;
            Directory.CreateDirectory(Path.GetDirectoryName(MainPath)!);
            SafeFile.Write(MainPath, content);
        }
        catch (Exception error)
        {
            SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileReadException, error);
        }
        return true;
    }

    // Both are damaged: they stay beside the new one.
    static bool PutAside()
    {
        bool isFree = true;
        foreach (string path in (string[])[MainPath, BackupPath])
            if (Path.Exists(path))
            {
                string? name = SafeFile.PutAside(path);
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
