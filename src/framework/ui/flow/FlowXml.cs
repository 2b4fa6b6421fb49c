using System.Xml.Linq;

namespace Vorel.Flow;

/// <summary>How the flow document's attributes and parameters are read. Text that makes no sense is an error.</summary>
static class FlowXml
{
    static readonly Dictionary<string, string[]> attributes = new()
    {
        ["flow"] = ["clearActionQueue", "loadingDepth", "overlayDepth", "overlayOffset", "popupDepth", "popupDepthOffset"],
        ["view"] = ["key", "name", "base", "defaultAction", "exitsOnBack", "contextName", "trackTelemetry", "overlayOffset", "clearActionQueue", "expects"],
        ["action"] = ["key", "view", "loading", "popup", "reload", "reposition", "overlay", "queue", "unstackAllPopup", "unstackPreviousPopup"],
        ["parameter"] = ["key", "type"],
    };

    /// <summary>What is written in the document but read by nobody: a typing error.</summary>
    public static void NameUnknown(XElement root)
    {
        foreach (var it in root.DescendantsAndSelf())
            foreach (var attribute in it.Attributes())
                if (!attributes.GetValueOrDefault(it.Name.LocalName, []).Contains(attribute.Name.LocalName))
                    Log.Error($"In the flow document, nobody knows \"{attribute.Name}\" of the {it.Name} {(string?)it.Attribute("key")}");
    }

    public static string Key(XElement it) =>
        (string?)it.Attribute("key") ?? throw new FormatException($"The flow document has a {it.Name} without a key");

    /// <summary>None when absent or empty.</summary>
    public static string? Text(XElement it, string name) => (string?)it.Attribute(name) is { Length: > 0 } text ? text : null;
    public static bool Bool(XElement it, string name, bool otherwise) =>
        Text(it, name) is not { } text ? otherwise : bool.TryParse(text, out bool value) ? value : throw Wrong(it, name, text);
    public static float Float(XElement it, string name, float otherwise) => Text(it, name) is not { } text ? otherwise
        : float.TryParse(text, NumberStyles.Any, CultureInfo.InvariantCulture, out float value) ? value : throw Wrong(it, name, text);

    static FormatException Wrong(XElement it, string name, string text) =>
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
