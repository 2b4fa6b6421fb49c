using Vorel.Saving.Analytics;
using Vorel.Saving.Android;
using Vorel.Saving.Exceptions;
using Vorel.Saving.FileStorage;

namespace Vorel.Saving;

/// <summary>Opens the signed save file: from a copy when it was lost or changed by hand,
/// and with the values of an earlier version's file when there is one.</summary>
static class SecureFiles
{
    const string LogType = nameof(SignedSaveFile);

    static SignedSaveFile? file;                                                          // read once: who takes the files later takes nothing away

    static SecureFiles() => Statics.OnReset(() => file = null);

    [At(Moment.BeforeFirstScene)]
    static void Read() => Open();

    public static SignedSaveFile Open()
    {
        if (file != null) return file;
        file = Prefs.FirstWhole(Opened, MainPath, BackupPath) ?? new(MainPath, [Host.Id]);
        if (FindLegacyFile() is { } legacy) TakeOver(legacy, file);
        Prefs.Companion = new Companion(file);
        return file;
    }

    static SignedSaveFile? Opened(byte[] content)
    {
        try
        {
            var file = new SignedSaveFile(MainPath, [Host.Id]);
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

    /// <summary>The signed file goes wherever the preferences go: a present's day stands in these, its embers in that.</summary>
    sealed class Companion(SignedSaveFile file) : Prefs.ICompanion
    {
        public IEnumerable<(string path, byte[] content)> Encode()
        {
            byte[] content = file.Encode();
            return [(file.FilePath, content), (BackupPath, content)];
        }

        public void OnRefused(Exception error) => SaveManagerTelemetry.LogException(LogType, SavingTelemetryEventType.SaveFileWriteException, error);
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

    // Values that the signed file already holds are newer: a legacy file that cannot be deleted must not win over them.
    // One that gave no values could not be read, and stays.
    static void TakeOver(EncryptedSaveFile legacy, SignedSaveFile file)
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
