using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Engine;

/// <summary>Small values that persist between runs, in one JSON file. Floats always have a decimal point or an exponent, integers never.</summary>
public static class Prefs
{
    const double SaveDelay = 0.5;                                                         // seconds after the last change
    const string BackupSuffix = ".last";

    static readonly Dictionary<string, object> values = [];
    static readonly Lock writeLock = new();
    static string? file;
    static Journal journal = new(null);
    static bool isChanged, hasFailed;
    static double changedAt;
    static int lastWritten, lastSnapshot;

    public static int GetInt(string key, int defaultValue = 0) => values.GetValueOrDefault(key) is int it ? it : defaultValue;
    public static float GetFloat(string key, float defaultValue = 0) => values.GetValueOrDefault(key) is float it ? it : defaultValue;
    public static string GetString(string key, string defaultValue = "") => values.GetValueOrDefault(key) as string ?? defaultValue;

    public static void Set(string key, int value) => Put(key, value);
    public static void Set(string key, float value) => Put(key, value);
    public static void Set(string key, string value) => Put(key, value ?? "");

    static void Put(string key, object value)
    {
        if (value.Equals(values.GetValueOrDefault(key))) return;
        values[key] = value;
        MarkChanged();
    }

    public static bool Has(string key) => values.ContainsKey(key);

    public static void Remove(string key)
    {
        if (values.Remove(key)) MarkChanged();
    }

    public static void Clear()
    {
        if (values.Count == 0) return;
        values.Clear();
        MarkChanged();
    }

    static void MarkChanged() => (isChanged, changedAt) = (true, Time.RealClock);

    /// <summary>Returns when everything is on the disk.</summary>
    public static void Flush()
    {
        if (!isChanged)
        {
            lock (writeLock) if (lastWritten >= lastSnapshot) return;                     // else a background write is still pending: it is done here
        }
        Save();
    }

    /// <summary>Writes at once, changed or not.</summary>
    public static void Save() => Write(Snapshot());

    /// <summary>The same, without making the game wait for the disk.</summary>
    public static void SaveInBackground()
    {
        var state = Snapshot();
        Task.Run(() => Write(state));
    }

    internal static void AutoSave(double delay = SaveDelay)
    {
        if (isChanged && Time.RealClock - changedAt >= delay) SaveInBackground();
    }

    static State Snapshot()
    {
        isChanged = false;
        List<(string, byte[])> files = [];
        if (file is not null) files.Add((file, Encode()));
        files.AddRange(ExtraFiles?.Encode() ?? []);
        return new(++lastSnapshot, files, ExtraFiles);
    }

    static void Write(State state)
    {
        lock (writeLock)
        {
            if (state.Number < lastWritten) return;                                       // a later state has been written
            try
            {
                journal.Write(state.Files);
                lastWritten = state.Number;
                hasFailed = false;
            }
            catch (Exception error) when (FileErrors.Is(error))
            {
                MainThread.Post(MarkChanged);                                             // retries a little later
                if (hasFailed) return;                                                    // was reported
                hasFailed = true;
                Log.Error($"The preferences cannot be saved, trying again: {error.Message}");
                if (MainThread.IsCurrent) state.ExtraFiles?.OnWriteFailed(error);
                else MainThread.Post(() => state.ExtraFiles?.OnWriteFailed(error));
            }
        }
    }

    sealed record State(int Number, List<(string path, byte[] content)> Files, IExtraFiles? ExtraFiles);

    /// <summary>More files with the player's data. They and the preferences are written together.</summary>
    public interface IExtraFiles
    {
        IEnumerable<(string path, byte[] content)> Encode();
        void OnWriteFailed(Exception error);
    }

    public static IExtraFiles? ExtraFiles { get; set; }

    static readonly ArrayBufferWriter<byte> buffer = new();                               // reused: the game also saves during a ride

    static byte[] Encode()
    {
        buffer.ResetWrittenCount();
        using (var json = new Utf8JsonWriter(buffer, new() { Indented = true }))
        {
            json.WriteStartObject();
            foreach (string key in values.Keys.Order(StringComparer.Ordinal))
            {
                object value = values[key];
                json.WritePropertyName(key);
                if (value is string text) json.WriteStringValue(text);
                else if (value is int integer) json.WriteNumberValue(integer);
                else json.WriteRawValue(FormatFloat((float)value));
            }
            json.WriteEndObject();
        }
        return buffer.WrittenSpan.ToArray();
    }

    static string FormatFloat(float value)
    {
        if (!float.IsFinite(value)) return "0.0";
        string text = value.ToString("R", CultureInfo.InvariantCulture);
        return text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0";
    }

    /// <summary>Null keeps the values in memory only. Of a damaged file, the part before the damage counts; the rest comes from what was last
    /// written, or from the state at the last start.</summary>
    internal static void Open(string? path)
    {
        values.Clear();
        (file, isChanged, hasFailed, ExtraFiles) = (path, false, false, null);
        journal = new(path is null ? null : path + ".journal");
        if (path is null) return;
        journal.Recover();
        AtomicFile.Recover(path, IsValid);
        string backup = path + BackupSuffix;
        if (FirstValid(DecodeOrNull, path) is { } content)
        {
            try { AtomicFile.Write(backup, content); }
            catch (Exception error) when (FileErrors.Is(error)) { FileErrors.Remove(backup); }  // the previous backup will do
            return;
        }
        FirstValid(DecodeOrNull, backup);
        if (values.Count > 0) MarkChanged();
    }

    /// <summary>Returns the player's data from this file or another copy. An unreadable file is kept aside, so that it can be repaired.</summary>
    public static T? FirstValid<T>(Func<byte[], T?> decode, params string[] copies) where T : class
    {
        var files = copies.Select(it => (Func<T?>)(() => Read(it)));
        return AtomicFile.FirstValid([() => DecodeJournaled(journal.GetPending(copies[0])), .. files, () => DecodeJournaled(journal.GetLast(copies[0]))]);

        T? DecodeJournaled(byte[]? content) => content is null ? null : decode(content);

        T? Read(string path)
        {
            if (!File.Exists(path)) return null;
            T? value = decode(AtomicFile.Read(path));
            if (value is null) Log.Warning($"{Path.GetFileName(path)} is damaged or was edited; it is kept as {AtomicFile.RenameBroken(path) ?? "it was"}");
            return value;
        }
    }

    static byte[]? DecodeOrNull(byte[] content)
    {
        try { Decode(content); }
        catch (Exception error) when (error is JsonException or InvalidOperationException) { return null; }
        return content;
    }

    static bool IsValid(string path)
    {
        bool isValid = DecodeOrNull(AtomicFile.Read(path)) != null;
        values.Clear();
        return isValid;
    }

    static void Decode(ReadOnlySpan<byte> content)
    {
        if (content.StartsWith(Encoding.UTF8.Preamble)) content = content[Encoding.UTF8.Preamble.Length..];      // some editors add it
        var json = new Utf8JsonReader(content);
        if (!json.Read() || json.TokenType != JsonTokenType.StartObject) throw new JsonException();
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            string key = json.GetString()!;
            json.Read();
            if (json.TokenType == JsonTokenType.String) values.TryAdd(key, json.GetString()!);
            else if (json.TokenType != JsonTokenType.Number) json.Skip();
            else values.TryAdd(key, json.TryGetInt32(out int integer) ? integer : (object)json.GetSingle());
        }
    }
}
