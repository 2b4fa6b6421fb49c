using Vorel.Json;

namespace Vorel.Analytics.Amplitude;

/// <summary>Local implementation of the analytics client. Writes every call as one line to a file that developers can read.
/// Data leaves the machine only if the configuration has both a key and a secure address.</summary>
public sealed class Amplitude
{
    const long MaxFileSize = 4 << 20;

    static Amplitude? s_instance;
    static Amplitude() => Statics.OnReset(() =>
    {
        s_instance?.Close();
        s_instance = null;
    });

    public static Amplitude Instance => s_instance ??= new();
    public static string FilePath => Path.Join(Host.DataFolder, "Analytics.jsonl");

    readonly AmplitudeUpload upload = new();
    readonly Dictionary<string, object> lastWritten = [];
    StreamWriter? file;

    Amplitude()
    {
        try
        {
            if (new FileInfo(FilePath) is { Exists: true, Length: > MaxFileSize }) File.Move(FilePath, FilePath + ".old", overwrite: true);
            file = new(new FileStream(FilePath, FileMode.Append, FileAccess.Write, FileShare.ReadWrite | FileShare.Delete)) { AutoFlush = true };
        }
        catch (Exception error) when (FileErrors.Is(error)) { Log.Warning($"Cannot write the event log: {error.Message}"); }
    }

    public bool logging { get; set; }

    public void init(string apiKey) => init(apiKey, null);

    /// <summary>The key itself is never written to the file.</summary>
    public void init(string apiKey, string? userId)
    {
        upload.Key = apiKey;
        upload.UserId = userId;
        Write(nameof(init), userId, null);
    }

    public void setTrackingOptions(Dictionary<string, bool> options) => Write(nameof(setTrackingOptions), null, options);
    public void enableCoppaControl() => Write(nameof(enableCoppaControl), null, null);
    public void trackSessionEvents(bool isOn) => Write(nameof(trackSessionEvents), null, isOn);

    public void setServerUrl(string url)
    {
        upload.Address = url;
        Write(nameof(setServerUrl), null, url);
    }

    public void setOnceUserProperty(string key, string value) => ChangeUserProperty(nameof(setOnceUserProperty), "$setOnce", key, value);
    public void addUserProperty(string key, int value) => ChangeUserProperty(nameof(addUserProperty), "$add", key, value);
    public void addUserProperty(string key, Dictionary<string, object> values) => ChangeUserProperty(nameof(addUserProperty), "$add", key, values);
    public void appendUserProperty(string key, Dictionary<string, object> values) => ChangeUserProperty(nameof(appendUserProperty), "$append", key, values);

    public void setUserProperties(Dictionary<string, object> properties)
    {
        upload.SetUserProperties(properties);
        // Callers pass the whole table before every event, so only changes are written.
        Dictionary<string, object> changes = [];
        foreach (var (key, value) in properties)
            if (!value.Equals(lastWritten.GetValueOrDefault(key))) changes[key] = lastWritten[key] = value;
        if (changes.Count > 0) Write(nameof(setUserProperties), null, changes);
    }

    public void logEvent(string name) => logEvent(name, null);

    public void logEvent(string name, Dictionary<string, object>? properties)
    {
        upload.QueueEvent(name, properties);
        Write(nameof(logEvent), name, properties);
    }

    void ChangeUserProperty(string call, string operation, string key, object value)
    {
        upload.ChangeUserProperty(operation, key, value);
        Write(call, key, value);
    }

    void Write(string call, string? name, object? value)
    {
        if (file == null) return;
        Dictionary<string, object> entry = new() { ["time"] = Time.Utc.ToString("yyyy-MM-ddTHH:mm:ss.fffZ", CultureInfo.InvariantCulture), ["call"] = call };
        if (name != null) entry["name"] = name;
        if (value != null) entry["value"] = value;
        string line = JsonUtility.Write(entry);
        if (logging) Log.Info(line);
        try { file.WriteLine(line); }
        catch (Exception error) when (FileErrors.Is(error))
        {
            Log.Warning($"Cannot continue the event log: {error.Message}");
            file = null;                                                                  // a full disk must not stop the game
        }
    }

    void Close()
    {
        upload.Stop();
        file?.Dispose();
        file = null;
    }
}
