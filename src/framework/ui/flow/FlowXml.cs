using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>Reads attributes and parameters of the flow document. Invalid text is an error.</summary>
static class FlowXml
{
    static readonly Dictionary<string, string[]> attributes = new()
    {
        ["flow"] = ["clearActionQueue", "loadingDepth", "overlayDepth", "overlayOffset", "popupDepth", "popupDepthOffset"],
        ["view"] = ["key", "name", "base", "defaultAction", "exitsOnBack", "contextName", "trackTelemetry", "overlayOffset", "clearActionQueue", "expects"],
        ["action"] = ["key", "view", "loading", "popup", "reload", "reposition", "overlay", "queue", "unstackAllPopup", "unstackPreviousPopup"],
        ["parameter"] = ["key", "type"],
    };

    /// <summary>Reports attributes that nothing reads, because they are typing errors.</summary>
    public static void ReportUnknownAttributes(XElement root)
    {
        foreach (var it in root.DescendantsAndSelf())
            foreach (var attribute in it.Attributes())
                if (!attributes.GetValueOrDefault(it.Name.LocalName, []).Contains(attribute.Name.LocalName))
                    Log.Error($"Flow document: unknown attribute \"{attribute.Name}\" of {it.Name} {(string?)it.Attribute("key")}");
    }

    public static string Key(XElement it) =>
        (string?)it.Attribute("key") ?? throw new FormatException($"Flow document: {it.Name} without a key");

    /// <summary>Null if absent or empty.</summary>
    public static string? Text(XElement it, string name) => (string?)it.Attribute(name) is { Length: > 0 } text ? text : null;
    public static bool Bool(XElement it, string name, bool otherwise) =>
        Text(it, name) is not { } text ? otherwise : bool.TryParse(text, out bool value) ? value : throw InvalidValue(it, name, text);
    public static float Float(XElement it, string name, float otherwise) => Text(it, name) is not { } text ? otherwise
        : float.TryParse(text, NumberStyles.Any, CultureInfo.InvariantCulture, out float value) ? value : throw InvalidValue(it, name, text);

    static FormatException InvalidValue(XElement it, string name, string text) =>
        new($"{name} of the {it.Name} {(string?)it.Attribute("key")} cannot be \"{text}\"");

    public static object? Value(XElement parameter, CultureInfo? culture = null) => (string?)parameter.Attribute("type") switch
    {
        "string" => parameter.Value,
        "bool" => bool.Parse(parameter.Value),
        "float" => float.Parse(parameter.Value, NumberStyles.Any, culture ?? CultureInfo.InvariantCulture),
        "int" => int.Parse(parameter.Value, culture ?? CultureInfo.InvariantCulture),
        _ => null
    };
}
