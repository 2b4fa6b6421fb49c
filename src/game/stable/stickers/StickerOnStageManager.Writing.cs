using System.Globalization;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.Gameplay.Stickers;

/// <summary>Saves a stage as XML: one element per item, the front one first.
/// New attributes are appended to an element, and readers ignore unknown ones. Nothing may be renamed or reordered.</summary>
public partial class StickerOnStageManager
{
    const string RootElement = "Stickers", StickerElement = "Sticker", ParametersElement = "Parameters", SheetAttribute = "sheetName";
    static readonly string[] transformAttributes = ["x", "y", "z", "xR", "yR", "zR", "xS", "yS", "zS"];

    /// <summary>Number of items in the last text that could not be read.</summary>
    protected int SkippedCount { get; private set; }

    public string CreationToXML()
    {
        StringBuilder text = new();
        foreach (var sticker in StickersOnStage)
        {
            if (sticker == null || sticker.Node.Get<DroppedItem>() is not { } item || sticker.Node.Find<TransformableController>(true) is not { } controller)
                continue;
            List<(string, string)> attributes = [("id", item.ItemId ?? "")];
            foreach (var (name, value) in transformAttributes.Zip(GetTransformValues(controller.Node))) attributes.Add((name, FormatNumber(value)));
            attributes.Add((SheetAttribute, sticker.SheetName));
            bool hasParameters = item.GetParameters() is { Count: > 0 };
            Write(text, StickerElement, attributes, isClosed: !hasParameters);
            if (!hasParameters) continue;
            Write(text, ParametersElement, item.GetParameters()!.Select(it => (it.Key, it.Value)), isClosed: true);
            text.Append($"</{StickerElement}>\n");
        }
        return text.Length == 0 ? $"<{RootElement} />\n" : $"<{RootElement}>\n{text}</{RootElement}>\n";
    }

    protected virtual IEnumerable<float> GetTransformValues(Node node)
    {
        var (position, rotation, scale) = UseGlobalCoordinates ? (node.Position, node.Angles, node.WorldScale)
            : (node.LocalPosition, node.LocalAngles, node.LocalScale);
        return [position.X, position.Y, position.Z, rotation.X, rotation.Y, rotation.Z, scale.X, scale.Y, scale.Z];
    }

    static string FormatNumber(float value) => value.ToString("G7", CultureInfo.InvariantCulture);

    static void Write(StringBuilder text, string element, IEnumerable<(string name, string value)> attributes, bool isClosed)
    {
        text.Append('<').Append(element).Append(' ');
        text.AppendJoin('\n', attributes.Select(it => $"{it.name}=\"{EscapeXml(it.value)}\""));
        text.Append(isClosed ? " />\n" : ">\n");
    }

    static string EscapeXml(string value) => value.Replace("&", "&amp;", StringComparison.Ordinal).Replace("<", "&lt;", StringComparison.Ordinal)
        .Replace(">", "&gt;", StringComparison.Ordinal).Replace("\"", "&quot;", StringComparison.Ordinal).Replace("'", "&apos;", StringComparison.Ordinal);

    /// <summary>Skips what cannot be read and keeps the rest of the stage.</summary>
    public void XMLToCreation(string creationAsXML)
    {
        SkippedCount = 0;
        XElement root;
        try
        {
            using var reader = XmlReader.Create(new StringReader(creationAsXML), new() { DtdProcessing = DtdProcessing.Prohibit });
            root = XElement.Load(reader);
        }
        catch (XmlException error)
        {
            Log.Warning("Cannot read a saved stage: " + error.Message);
            SkippedCount = 1;
            return;
        }
        foreach (var element in root.Elements(StickerElement).Reverse())                    // each new one goes in front
            if (!TryRead(element))
            {
                SkippedCount++;
                Log.Warning($"Cannot read an item of a saved stage: {element.Attribute("id")?.Value}");
            }
        foreach (string sheet in StickerSheets.Keys.ToArray()) ReorderStickerDepth(sheet);
    }

    bool TryRead(XElement element)
    {
        if (element.Attribute("id")?.Value is not { Length: > 0 } id || !IsValidId(id)) return false;
        Span<float> values = stackalloc float[transformAttributes.Length];
        for (int i = 0; i < values.Length; i++)
            if (!float.TryParse(element.Attribute(transformAttributes[i])?.Value, NumberStyles.Float, CultureInfo.InvariantCulture, out values[i])
                || !float.IsFinite(values[i]))
                return false;
        Dictionary<string, string> parameters = [];
        foreach (var attribute in element.Elements(ParametersElement).Attributes()) parameters.TryAdd(attribute.Name.LocalName, attribute.Value);
        string sheet = element.Attribute(SheetAttribute)?.Value ?? DefaultSheetName;
        return AddSticker(id, new Vector3(values[0], values[1], values[2]), new(values[3], values[4], values[5]), new(values[6], values[7], values[8]),
            parameters, true, sheet) != null;
    }

    /// <summary>The id becomes part of a path.</summary>
    protected virtual bool IsValidId(string id) => id.All(it => char.IsAsciiLetterOrDigit(it) || it is '_' or '-' or ' ');
}
