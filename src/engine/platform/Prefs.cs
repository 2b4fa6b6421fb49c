using System.Buffers;
using System.Globalization;
using System.Text;
using System.Text.Json;

namespace Engine;

/// <summary>Small values that outlive the run, in one JSON file. Whole numbers have no point, floats always have one.</summary>
public static class Prefs
{
    const double Pause = 0.5;                                                             // seconds from the last change to the file
    const string Earlier = ".last";

    static readonly Dictionary<string, object> values = [];
    static readonly Lock writing = new();
    static string? file;
    static Journal journal = new(null);
    static bool isChanged, hasFailed;
    static double changedAt;
    static int written, wanted;

    public static int Int(string key, int otherwise = 0) => values.GetValueOrDefault(key) is int it ? it : otherwise;
    public static float Float(string key, float otherwise = 0) => values.GetValueOrDefault(key) is float it ? it : otherwise;
    public static string Text(string key, string otherwise = "") => values.GetValueOrDefault(key) as string ?? otherwise;

    public static void Set(string key, int value) => Put(key, value);
    public static void Set(string key, float value) => Put(key, value);
    public static void Set(string key, string value) => Put(key, value ?? "");

    static void Put(string key, object value)
    {
        if (value.Equals(values.GetValueOrDefault(key))) return;
        values[key] = value;
        Change();
    }

    public static bool Has(string key) => values.ContainsKey(key);

    public static void Remove(string key)
    {
        if (values.Remove(key)) Change();
    }

    public static void Clear()
    {
        if (values.Count == 0) return;
        values.Clear();
        Change();
    }

    static void Change() => (isChanged, changedAt) = (true, Time.RealClock);

    /// <summary>Returns when all of it is on the disk.</summary>
    public static void Flush()
    {
        if (!isChanged)
        {
            lock (writing) if (written >= wanted) return;                                 // else the last write still waits for its worker: it is done here
        }
        Save();
    }

    /// <summary>Writes at once, changed or not.</summary>
    public static void Save() => Write(Snapshot());

    /// <summary>The same without keeping the game waiting for the disk.</summary>
    public static void SaveAside()
    {
        var state = Snapshot();
        Task.Run(() => Write(state));
    }

    internal static void WriteSoon(double after = Pause)
    {
        if (isChanged && Time.RealClock - changedAt >= after) SaveAside();
    }

    static State Snapshot()
    {
        isChanged = false;
        List<(string, byte[])> files = [];
        if (file is not null) files.Add((file, Encode()));
        files.AddRange(Companion?.Encode() ?? []);
        return new(++wanted, files, Companion);
    }

    static void Write(State state)
    {
        lock (writing)
        {
            if (state.Number < written) return;                                           // a later state is there already
            try
            {
                journal.Write(state.Files);
                written = state.Number;
                hasFailed = false;
            }
            catch (Exception error) when (Refusals.Is(error))
            {
                if (!hasFailed) Log.Error($"The preferences cannot be written: {error.Message}");
                hasFailed = true;
                Messages.Post(Change);                                                    // tried again a little later
                if (Messages.IsMain) state.Companion?.OnRefused(error);
                else Messages.Post(() => state.Companion?.OnRefused(error));
            }
        }
    }

    sealed record State(int Number, List<(string path, byte[] content)> Files, ICompanion? Companion);

    /// <summary>More files with values of the player: they and the preferences reach the disk together.</summary>
    public interface ICompanion
    {
        IEnumerable<(string path, byte[] content)> Encode();
        void OnRefused(Exception error);
    }

    public static ICompanion? Companion { get; set; }

    static readonly ArrayBufferWriter<byte> buffer = new();                               // a ride saves, too: it makes no room for that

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
                else if (value is int whole) json.WriteNumberValue(whole);
                else json.WriteRawValue(WithPoint((float)value));
            }
            json.WriteEndObject();
        }
        return buffer.WrittenSpan.ToArray();
    }

    static string WithPoint(float value)
    {
        if (!float.IsFinite(value)) return "0.0";
        string text = value.ToString("R", CultureInfo.InvariantCulture);
        return text.AsSpan().ContainsAny('.', 'E') ? text : text + ".0";
    }

    /// <summary>Null: in memory only. Of a damaged file the part before the damage counts, for the rest what was written last, or the state at the last start.</summary>
    internal static void Open(string? path)
    {
        values.Clear();
        (file, isChanged, Companion) = (path, false, null);
        journal = new(path is null ? null : path + ".journal");
        if (path is null) return;
        journal.Finish();
        SafeFile.Finish(path, IsWhole);
        string earlier = path + Earlier;
        if (FirstWhole(Take, path) is { } whole)
        {
            try { SafeFile.Write(earlier, whole); }
            catch (Exception error) when (Refusals.Is(error)) { Refusals.Forget(earlier); } // the one before will do
            return;
        }
        FirstWhole(Take, earlier);
        if (values.Count > 0) Change();
    }

    /// <summary>What the player has in this file, or in other copies of it. One that cannot be read is kept aside for whoever can mend it.</summary>
    public static T? FirstWhole<T>(Func<byte[], T?> open, params string[] copies) where T : class
    {
        var files = copies.Select(it => (Func<T?>)(() => Read(it)));
        return SafeFile.FirstWhole([() => Opened(journal.Noted(copies[0])), .. files, () => Opened(journal.Last(copies[0]))]);

        T? Opened(byte[]? content) => content is null ? null : open(content);

        T? Read(string path)
        {
            if (!File.Exists(path)) return null;
            T? whole = open(SafeFile.Read(path));
            if (whole is null) Log.Warning($"{Path.GetFileName(path)} cannot be read; it is kept as {SafeFile.PutAside(path) ?? "it was"}");
            return whole;
        }
    }

    static byte[]? Take(byte[] content)
    {
        try { Decode(content); }
        catch (Exception error) when (error is JsonException or InvalidOperationException) { return null; }
        return content;
    }

    static bool IsWhole(string path)
    {
        bool isWhole = Take(SafeFile.Read(path)) != null;
        values.Clear();
        return isWhole;
    }

    static void Decode(ReadOnlySpan<byte> content)
    {
        if (content.StartsWith(Encoding.UTF8.Preamble)) content = content[Encoding.UTF8.Preamble.Length..];      // some editors put it there
        var json = new Utf8JsonReader(content);
        if (!json.Read() || json.TokenType != JsonTokenType.StartObject) throw new JsonException();
        while (json.Read() && json.TokenType == JsonTokenType.PropertyName)
        {
            string key = json.GetString()!;
            json.Read();
            if (json.TokenType == JsonTokenType.String) values.TryAdd(key, json.GetString()!);
            else if (json.TokenType != JsonTokenType.Number) json.Skip();
            else values.TryAdd(key, json.TryGetInt32(out int whole) ? whole : (object)json.GetSingle());
        }
    }
}
