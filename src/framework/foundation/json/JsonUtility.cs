// Operations on JSON text that need real object conversion or token paths.
using Newtonsoft.Json;
using Newtonsoft.Json.Linq;

namespace Vorel.Json;

public static class JsonUtility
{
    public static string? Format(string? json, bool prettyPrint)
    {
        if (json is null) return null;
        return JsonConvert.SerializeObject(JsonConvert.DeserializeObject(json), prettyPrint ? Formatting.Indented : Formatting.None);
    }

    public static bool IsValid(string json)
    {
        try
        {
            JToken.Parse(SanitizeDataServerJson(json));
            return true;
        }
        catch (JsonReaderException error)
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
            string why = "it is no object, or has comments";
            try { JToken.Parse(text); }
            catch (JsonReaderException error) { why = error.Message; }
            Log.Error($"{path}.json cannot be read: {why}");
            table = text.HashtableFromJson() as JsonTable ?? [];
        }
        table.ComesFrom(path + ".json");
        return table;
    }

    static JsonTable? Whole(string text)
    {
        var reader = new JsonReader(text);
        try { return reader.TryValue(out object? value) && reader.IsAtEnd ? value as JsonTable : null; }
        catch (FormatException) { return null; }
    }

    /// <summary>A value of the wrong kind is named and left out; the rest of the file counts.</summary>
    public static T? Read<T>(string key, string json) => JsonConvert.DeserializeObject<T>(json, new JsonSerializerSettings
    {
        Error = (_, it) =>
        {
            it.ErrorContext.Handled = true;
            Log.Error($"{key}.json has something of the wrong kind at {it.ErrorContext.Path}");
        }
    });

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
        foreach (var token in JObject.Parse(json).Descendants())
            if (!token.HasValues) flat[token.Path] = token is JValue plain ? plain.Value : token;
        return flat;
    }

    public static string Serialize(object? obj)
    {
        using var text = new StringWriter();
        using var writer = new JsonTextWriter(text) { Formatting = Formatting.Indented, Indentation = 4 };
        JsonSerializer.CreateDefault().Serialize(writer, obj);
        return text.ToString();
    }
}
