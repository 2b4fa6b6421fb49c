namespace Vorel.Saving.Android;

/// <summary>Where the program keeps its files. A desktop has one folder per user and no external storage.</summary>
public static class AndroidFileStorage
{
    public const string DebugTag = "AndroidFileStorage";

    public static class Permissions
    {
        public const string WriteExternalStorage = "android.permission.WRITE_EXTERNAL_STORAGE";
    }

    public static string InternalFilesPath => GetInternalFilesPath();
    public static string? ExternalFilesPath => GetExternalFilesPath();
    public static string? PreferredFilesPath => GetPreferredFilesPath();
    public static bool IsExternalStorageWritable => IsPermissionGranted(Permissions.WriteExternalStorage);

    public static string GetDataDirectoryPath() => Host.DataFolder;
    public static string GetInternalFilesPath() => Path.Join(GetDataDirectoryPath(), "files");
    public static string? GetExternalFilesPath() => null;
    public static string? GetPreferredFilesPath() => GetInternalFilesPath();
    public static bool FileExists(string? path) => File.Exists(path);
    public static bool IsPermissionGranted(string name) => false;
}
