using System.Globalization;
using System.Text;
using System.Xml;
using System.Xml.Linq;
using Vorel.UI.Scrollers.Draggable;

namespace Vorel.Gameplay.Stickers;

/// <summary>A stage as text: one element for each thing, the front one first.
/// New attributes go to the end of an element; readers ignore what they do not know. Nothing is renamed or reordered.</summary>
public partial class StickerOnStageManager
{
    const string Root = "Stickers", Element = "Sticker", ParametersElement = "Parameters", SheetAttribute = "sheetName";
    static readonly string[] numbers = ["x", "y", "z", "xR", "yR", "zR", "xS", "yS", "zS"];

    /// <summary>How many things of the last text could not be read.</summary>
    protected int Skipped { get; private set; }

    public string CreationToXML()
    {
        StringBuilder text = new();
        foreach (var sticker in StickersOnStage)
        {
            if (sticker == null || sticker.Node.Get<DroppedItem>() is not { } item || sticker.Node.Find<TransformableController>(true) is not { } controller)
                continue;
            List<(string, string)> attributes = [("id", item.ItemId ?? "")];
            foreach (var (name, value) in numbers.Zip(NumbersOf(controller.Node))) attributes.Add((name, Written(value)));
            attributes.Add((SheetAttribute, sticker.SheetName));
            bool hasMore = item.GetParameters() is { Count: > 0 };
            Write(text, Element, attributes, isClosed: !hasMore);
            if (!hasMore) continue;
            Write(text, ParametersElement, item.GetParameters()!.Select(it => (it.Key, it.Value)), isClosed: true);
            text.Append($"</{Element}>\n");
        }
        return text.Length == 0 ? $"<{Root} />\n" : $"<{Root}>\n{text}</{Root}>\n";
    }

    protected virtual IEnumerable<float> NumbersOf(Node thing)
    {
        var (place, turn, size) = UseGlobalCoordinates ? (thing.Position, thing.Angles, thing.WorldScale)
            : (thing.LocalPosition, thing.LocalAngles, thing.LocalScale);
        return [place.X, place.Y, place.Z, turn.X, turn.Y, turn.Z, size.X, size.Y, size.Z];
    }

    static string Written(float value) => value.ToString("G7", CultureInfo.InvariantCulture);

    static void Write(StringBuilder text, string element, IEnumerable<(string name, string value)> attributes, bool isClosed)
    {
        text.Append('<').Append(element).Append(' ');
        text.AppendJoin('\n', attributes.Select(it => $"{it.name}=\"{Escaped(it.value)}\""));
        text.Append(isClosed ? " />\n" : ">\n");
    }

    static string Escaped(string value) => value.Replace("&", "&amp;", StringComparison.Ordinal).Replace("<", "&lt;", StringComparison.Ordinal)
        .Replace(">", "&gt;", StringComparison.Ordinal).Replace("\"", "&quot;", StringComparison.Ordinal).Replace("'", "&apos;", StringComparison.Ordinal);

    /// <summary>What cannot be read is left out; the rest of the stage stands.</summary>
    public void XMLToCreation(string creationAsXML)
    {
        Skipped = 0;
        XElement root;
        try
        {
            using var reader = XmlReader.Create(new StringReader(creationAsXML), new() { DtdProcessing = DtdProcessing.Prohibit });
            root = XElement.Load(reader);
        }
        catch (XmlException error)
        {
            Log.Warning("A stage cannot be read: " + error.Message);
            Skipped = 1;
            return;
        }
        foreach (var element in root.Elements(Element).Reverse())                           // each new one lies in front
            if (!TryRead(element))
            {
                Skipped++;
                Log.Warning($"A thing on the stage cannot be read: {element.Attribute("id")?.Value}");
            }
        foreach (string sheet in StickerSheets.Keys.ToArray()) ReorderStickerDepth(sheet);
    }

    bool TryRead(XElement element)
    {
        if (element.Attribute("id")?.Value is not { Length: > 0 } id || !IsKnown(id)) return false;
        Span<float> n = stackalloc float[numbers.Length];
        for (int i = 0; i < n.Length; i++)
            if (!float.TryParse(element.Attribute(numbers[i])?.Value, NumberStyles.Float, CultureInfo.InvariantCulture, out n[i]) || !float.IsFinite(n[i]))
                return false;
        Dictionary<string, string> parameters = [];
        foreach (var attribute in element.Elements(ParametersElement).Attributes()) parameters.TryAdd(attribute.Name.LocalName, attribute.Value);
        string sheet = element.Attribute(SheetAttribute)?.Value ?? DefaultSheetName;
        return AddSticker(id, new Vector3(n[0], n[1], n[2]), new(n[3], n[4], n[5]), new(n[6], n[7], n[8]), parameters, true, sheet) != null;
    }

    /// <summary>The id becomes part of a path.</summary>
    protected virtual bool IsKnown(string id) => id.All(it => char.IsAsciiLetterOrDigit(it) || it is '_' or '-' or ' ');
}
