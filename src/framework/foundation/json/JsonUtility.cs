// Converts JSON to and from objects, validates it, and reports where a file is broken.
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Vorel.Json;

public static class JsonUtility
{
    /// <summary>Includes fields. Accepts names in any case, comments, trailing commas, quoted numbers, and 1 for true.</summary>
    static readonly JsonSerializerOptions defaultOptions = new()
    {
        IncludeFields = true, PropertyNameCaseInsensitive = true, AllowTrailingCommas = true, ReadCommentHandling = JsonCommentHandling.Skip,
        NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, Converters = { new LenientStringConverter(), new LenientBoolConverter() },
    };
    static readonly JsonSerializerOptions indented = new(defaultOptions) { WriteIndented = true }, wideIndented = new(indented) { IndentSize = 4 };

    /// <summary>Accepts a number without quotes as a string.</summary>
    sealed class LenientStringConverter : JsonConverter<string>
    {
        public override string Read(ref Utf8JsonReader json, Type type, JsonSerializerOptions options) =>
            JsonElement.ParseValue(ref json) is { ValueKind: not (JsonValueKind.Object or JsonValueKind.Array) } it ? it.ToString() : throw new JsonException();
        public override void Write(Utf8JsonWriter json, string text, JsonSerializerOptions options) => json.WriteStringValue(text);
    }

    sealed class LenientBoolConverter : JsonConverter<bool>
    {
        public override bool Read(ref Utf8JsonReader json, Type type, JsonSerializerOptions options) => json.TokenType switch
        {
            JsonTokenType.Number => json.GetDouble() != 0,
            JsonTokenType.String => bool.TryParse(json.GetString(), out bool value) ? value : throw new JsonException(),
            _ => json.GetBoolean(),
        };
        public override void Write(Utf8JsonWriter json, bool value, JsonSerializerOptions options) => json.WriteBooleanValue(value);
    }

    public static T? Read<T>(string json) => JsonSerializer.Deserialize<T>(json, defaultOptions);
    public static string Write(object? value) => JsonSerializer.Serialize(value, defaultOptions);

    /// <summary>Sets only the fields that the text contains.</summary>
    public static void Populate(string json, object target)
    {
        foreach (var (name, value) in Read<Dictionary<string, JsonElement>>(json) ?? [])
            if (target.GetType().GetField(name) is { } field) field.SetValue(target, value.Deserialize(field.FieldType, defaultOptions));
    }

    public static string? Format(string? json, bool prettyPrint) =>
        json is null ? null : JsonSerializer.Serialize(Read<JsonNode>(json), prettyPrint ? indented : defaultOptions);

    public static bool IsValid(string json)
    {
        try
        {
            Validate(SanitizeDataServerJson(json));
            return true;
        }
        catch (JsonException error)
        {
            Log.Error(error.ToString());
            return false;
        }
    }

    /// <summary>The lenient reader fails silently or returns only the beginning. This logs where the file is broken, for whoever edits it.</summary>
    public static Hashtable ReadTable(string path, string text)
    {
        var table = ParseComplete(text);
        if (table is null)
        {
            string reason = "it is not an object";
            try { Validate(text); }
            catch (JsonException error) { reason = DescribeError(error); }
            Log.Error($"Cannot read {path}.json: {reason}");
            table = text.HashtableFromJson() as JsonTable ?? [];
        }
        table.SetSource(path + ".json");
        return table;
    }

    /// <summary>Counts lines and bytes from 1, as editors do.</summary>
    internal static string DescribeError(Exception error) =>
        error is JsonException it ? $"syntax error in line {it.LineNumber + 1}, byte {it.BytePositionInLine + 1}" : error.Message;

    // Accepts what the lenient reader does: trailing commas, but no comments.
    static void Validate(string text) => JsonDocument.Parse(text, new() { AllowTrailingCommas = true }).Dispose();

    static JsonTable? ParseComplete(string text)
    {
        var reader = new JsonReader(text);
        try { return reader.TryReadValue(out object? value) && reader.IsAtEnd ? value as JsonTable : null; }
        catch (FormatException) { return null; }
    }

    /// <summary>Logs and skips values of the wrong type; the rest still counts. Only null in place of a number discards everything.</summary>
    public static T? Read<T>(string key, string json)
    {
        var root = JsonNode.Parse(json);                                                  // case-sensitive: "Play" and "PLAY" may both exist
        while (true)
        {
            try { return root.Deserialize<T>(defaultOptions); }
            catch (JsonException error)
            {
                Log.Error($"{key}.json has a value of the wrong type at {error.Path?.TrimStart('$', '.')}");
                var wrong = DescendantsAndSelf(root).FirstOrDefault(it => it?.GetPath() == error.Path);
                if (wrong?.Parent is JsonArray list) list.Remove(wrong);
                else if (wrong?.Parent is JsonObject table) table.Remove(wrong.GetPropertyName());
                else return default;
            }
        }
    }

    static IEnumerable<JsonNode?> DescendantsAndSelf(JsonNode? node) =>
        (node is JsonArray list ? list : node is JsonObject table ? table.Select(it => it.Value) : []).SelectMany(DescendantsAndSelf).Prepend(node);

    /// <summary>Responses may be padded with zero characters.</summary>
    public static string SanitizeDataServerJson(string input)
    {
        int end = string.IsNullOrEmpty(input) ? -1 : input.IndexOf('\0');
        return end < 0 ? input : input[..end];
    }

    /// <summary>Returns every plain value, keyed by its path, such as "a.b[0]".</summary>
    public static Dictionary<string, object?> FlattenJson(string json)
    {
        var flat = new Dictionary<string, object?>();
        foreach (DictionaryEntry it in json.TableFromJson() ?? throw new FormatException("The JSON is not an object.")) Flatten(it.Value, (string)it.Key);
        return flat;

        void Flatten(object? value, string path)
        {
            if (value is Hashtable { Count: > 0 } table)
                foreach (DictionaryEntry it in table) Flatten(it.Value, $"{path}.{it.Key}");
            else if (value is ArrayList { Count: > 0 } list)
                for (int i = 0; i < list.Count; i++) Flatten(list[i], $"{path}[{i}]");
            else flat[path] = value;
        }
    }

    public static string Serialize(object? obj) => JsonSerializer.Serialize(obj, wideIndented);
}
