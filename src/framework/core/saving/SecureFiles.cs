using Vorel.Saving.Analytics;
using Vorel.Saving.Android;
using Vorel.Saving.Exceptions;
using Vorel.Saving.FileStorage;

namespace Vorel.Saving;

/// <summary>Opens the signed save file: from the backup if it was lost or modified,
/// and with the values of an earlier version's file if there is one.</summary>
static class SecureFiles
{
    const string LogType = nameof(SignedSaveFile);

    static SignedSaveFile? file;                                                          // read once: removing the files later has no effect

    static SecureFiles() => Statics.OnReset(() => file = null);

    [Startup(StartupPhase.BeforeFirstScene)]
    static void Read() => Open();

    public static SignedSaveFile Open()
    {
        if (file != null) return file;
        file = Prefs.FirstValid(TryLoad, MainPath, BackupPath) ?? new(MainPath, [Host.DeviceId]);
        if (FindLegacyFile() is { } legacy) MigrateLegacyFile(legacy, file);
        Prefs.ExtraFiles = new ExtraFiles(file);
        return file;
    }

    static SignedSaveFile? TryLoad(byte[] content)
    {
        try
        {
            var file = new SignedSaveFile(MainPath, [Host.DeviceId]);
            file.Load(SignedSaveFile.Decode(content));
            return file.IsTrusted ? file : null;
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

    /// <summary>Writes the signed file together with the preferences: these hold the day of a daily reward, the file holds its embers.</summary>
    sealed class ExtraFiles(SignedSaveFile file) : Prefs.IExtraFiles
    {
        public IEnumerable<(string path, byte[] content)> Encode()
        {
            byte[] content = file.Encode();
            return [(file.FilePath, content), (BackupPath, content)];
        }

        public void OnWriteFailed(Exception error) => SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileWriteException, error);
    }

    static string MainPath => PathIn(AndroidFileStorage.InternalFilesPath, SaveManager.SignedSaveFileExtension);
    static string BackupPath => PathIn(AndroidFileStorage.InternalFilesPath, SaveManager.SignedSaveFileBackupExtension);

    static string PathIn(string folder, string extension) =>
        Path.Join(folder, SaveManager.SaveFileDirectoryName, SaveManager.EncryptedSaveFileName + extension);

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

    // Values that are already in the signed file are newer: a legacy file that cannot be deleted must not overwrite them.
    // A legacy file that yields no values could not be read, and is kept.
    static void MigrateLegacyFile(EncryptedSaveFile legacy, SignedSaveFile file)
    {
        try
        {
            if (legacy.CopyData() is { Count: > 0 } values)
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
