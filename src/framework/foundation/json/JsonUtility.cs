// Operations on JSON text that need real object conversion or token paths.
using System.Text.Encodings.Web;
using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;

namespace Vorel.Json;

public static class JsonUtility
{
    /// <summary>Fields count, too. Names in any case, comments, a comma too many, numbers in quotes and 1 for true are forgiven.</summary>
    static readonly JsonSerializerOptions usual = new()
    {
        IncludeFields = true, PropertyNameCaseInsensitive = true, AllowTrailingCommas = true, ReadCommentHandling = JsonCommentHandling.Skip,
        NumberHandling = JsonNumberHandling.AllowReadingFromString | JsonNumberHandling.AllowNamedFloatingPointLiterals,
        Encoder = JavaScriptEncoder.UnsafeRelaxedJsonEscaping, Converters = { new AnyText(), new AnyTruth() },
    };
    static readonly JsonSerializerOptions indented = new(usual) { WriteIndented = true }, wide = new(indented) { IndentSize = 4 };

    /// <summary>A number without quotes is a text, too.</summary>
    sealed class AnyText : JsonConverter<string>
    {
        public override string Read(ref Utf8JsonReader json, Type type, JsonSerializerOptions options) =>
            JsonElement.ParseValue(ref json) is { ValueKind: not (JsonValueKind.Object or JsonValueKind.Array) } it ? it.ToString() : throw new JsonException();
        public override void Write(Utf8JsonWriter json, string text, JsonSerializerOptions options) => json.WriteStringValue(text);
    }

    sealed class AnyTruth : JsonConverter<bool>
    {
        public override bool Read(ref Utf8JsonReader json, Type type, JsonSerializerOptions options) => json.TokenType switch
        {
            JsonTokenType.Number => json.GetDouble() != 0,
            JsonTokenType.String => bool.TryParse(json.GetString(), out bool truth) ? truth : throw new JsonException(),
            _ => json.GetBoolean(),
        };
        public override void Write(Utf8JsonWriter json, bool truth, JsonSerializerOptions options) => json.WriteBooleanValue(truth);
    }

    public static T? Read<T>(string json) => JsonSerializer.Deserialize<T>(json, usual);
    public static string Write(object? it) => JsonSerializer.Serialize(it, usual);

    /// <summary>Only the fields that the text names.</summary>
    public static void ReadOver(string json, object it)
    {
        foreach (var (name, value) in Read<Dictionary<string, JsonElement>>(json) ?? [])
            if (it.GetType().GetField(name) is { } field) field.SetValue(it, value.Deserialize(field.FieldType, usual));
    }

    public static string? Format(string? json, bool prettyPrint) =>
        json is null ? null : JsonSerializer.Serialize(Read<JsonNode>(json), prettyPrint ? indented : usual);

    public static bool IsValid(string json)
    {
        try
        {
            Check(SanitizeDataServerJson(json));
            return true;
        }
        catch (JsonException error)
        {
            Log.Error(error.ToString());
            return false;
        }
    }

    /// <summary>The lenient reader gives up without a word, or takes the beginning for all: whoever edits a file hears here where it broke off.</summary>
    public static Hashtable TableOfFile(string path, string text)
    {
        var table = Whole(text);
        if (table is null)
        {
            string why = "it is no object";
            try { Check(text); }
            catch (JsonException error) { why = Why(error); }
            Log.Error($"{path}.json cannot be read: {why}");
            table = text.HashtableFromJson() as JsonTable ?? [];
        }
        table.ComesFrom(path + ".json");
        return table;
    }

    /// <summary>Editors count from 1.</summary>
    internal static string Why(Exception error) =>
        error is JsonException it ? $"it breaks off in line {it.LineNumber + 1}, byte {it.BytePositionInLine + 1}" : error.Message;

    // What the lenient reader knows: a comma too many, but no comments.
    static void Check(string text) => JsonDocument.Parse(text, new() { AllowTrailingCommas = true }).Dispose();

    static JsonTable? Whole(string text)
    {
        var reader = new JsonReader(text);
        try { return reader.TryValue(out object? value) && reader.IsAtEnd ? value as JsonTable : null; }
        catch (FormatException) { return null; }
    }

    /// <summary>A value of the wrong kind is named and left out; the rest of the file counts. Only null in place of a number costs all.</summary>
    public static T? Read<T>(string key, string json)
    {
        var root = JsonNode.Parse(json);                                                  // "Play" and "PLAY" may stand side by side
        while (true)
        {
            try { return root.Deserialize<T>(usual); }
            catch (JsonException error)
            {
                Log.Error($"{key}.json has something of the wrong kind at {error.Path?.TrimStart('$', '.')}");
                var wrong = All(root).FirstOrDefault(it => it?.GetPath() == error.Path);
                if (wrong?.Parent is JsonArray list) list.Remove(wrong);
                else if (wrong?.Parent is JsonObject table) table.Remove(wrong.GetPropertyName());
                else return default;
            }
        }
    }

    static IEnumerable<JsonNode?> All(JsonNode? node) =>
        (node is JsonArray list ? list : node is JsonObject table ? table.Select(it => it.Value) : []).SelectMany(All).Prepend(node);

    /// <summary>Answers may be padded with zero characters.</summary>
    public static string SanitizeDataServerJson(string input)
    {
        int end = string.IsNullOrEmpty(input) ? -1 : input.IndexOf('\0');
        return end < 0 ? input : input[..end];
    }

    /// <summary>Every plain value, keyed by its path, such as "a.b[0]".</summary>
    public static Dictionary<string, object?> FlattenJson(string json)
    {
        var flat = new Dictionary<string, object?>();
        foreach (DictionaryEntry it in json.TableFromJson() ?? throw new FormatException("The text is no object.")) Flatten(it.Value, (string)it.Key);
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

    public static string Serialize(object? obj) => JsonSerializer.Serialize(obj, wide);
}
