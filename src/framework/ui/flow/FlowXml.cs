using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>Reads attributes and parameters of the flow document. Invalid text is an error.</summary>
static class FlowXml
{
    static readonly Dictionary<string, string[]> knownAttributes = new()
    {
        ["flow"] = ["clearActionQueue", "loadingDepth", "overlayDepth", "overlayOffset", "popupDepth", "popupDepthOffset"],
        ["view"] = ["key", "name", "base", "defaultAction", "exitsOnBack", "contextName", "trackTelemetry", "overlayOffset", "clearActionQueue", "expects"],
        ["action"] = ["key", "view", "loading", "popup", "reload", "reposition", "overlay", "queue", "unstackAllPopup", "unstackPreviousPopup"],
        ["parameter"] = ["key", "type"],
    };

    /// <summary>Reports attributes that nothing reads, because they are typing errors.</summary>
    public static void ReportUnknownAttributes(XElement root)
    {
        foreach (var element in root.DescendantsAndSelf())
            foreach (var attribute in element.Attributes())
                if (!knownAttributes.GetValueOrDefault(element.Name.LocalName, []).Contains(attribute.Name.LocalName))
                    Log.Error($"Flow document: unknown attribute \"{attribute.Name}\" of {element.Name} {(string?)element.Attribute("key")}");
    }

    public static string Key(XElement element) =>
        (string?)element.Attribute("key") ?? throw new FormatException($"Flow document: {element.Name} without a key");

    /// <summary>Null if absent or empty.</summary>
    public static string? Text(XElement element, string name) => (string?)element.Attribute(name) is { Length: > 0 } text ? text : null;
    public static bool Bool(XElement element, string name, bool defaultValue) =>
        Text(element, name) is not { } text ? defaultValue : bool.TryParse(text, out bool value) ? value : throw InvalidValue(element, name, text);
    public static float Float(XElement element, string name, float defaultValue) => Text(element, name) is not { } text ? defaultValue
        : float.TryParse(text, NumberStyles.Any, CultureInfo.InvariantCulture, out float value) ? value : throw InvalidValue(element, name, text);

    static FormatException InvalidValue(XElement element, string name, string text) =>
        new($"{name} of the {element.Name} {(string?)element.Attribute("key")} cannot be \"{text}\"");

    public static object? Value(XElement parameter, CultureInfo? culture = null) => (string?)parameter.Attribute("type") switch
    {
        "string" => parameter.Value,
        "bool" => bool.Parse(parameter.Value),
        "float" => float.Parse(parameter.Value, NumberStyles.Any, culture ?? CultureInfo.InvariantCulture),
        "int" => int.Parse(parameter.Value, culture ?? CultureInfo.InvariantCulture),
        _ => null
    };
}
