using System.Xml.Linq;

namespace Vorel.UI.Components.Text;

public enum CreditsTextType { SectionTitle, Heading, Name, Copyright, Image }

/// <summary>One entry of the credits: a line of text, or an image given by its index in `ImageObjects`.</summary>
public record struct CreditsInfo(string Text, int ImageIndex, CreditsTextType TextType)
{
    public void AddText(string text, CreditsTextType textType) => (Text, TextType) = (text, textType);
    public void AddImage(int imageIndex) => (ImageIndex, TextType) = (imageIndex, CreditsTextType.Image);
}

/// <summary>Reads the credits: `text` elements below the root, or below its sections if there are any.</summary>
static class CreditsFile
{
    const string SectionElementTag = "section", TextElementTag = "text", TypeElementTag = "type";

    public static List<CreditsInfo> Read(string path)
    {
        List<CreditsInfo> entries = [];
        if (Resources.Load<TextAsset>(path) is not { } file) return entries;
        var root = XDocument.Parse(file.Text).Root!;
        var sections = root.Elements(SectionElementTag).ToList();
        foreach (var element in (sections.Count > 0 ? sections : [root]).SelectMany(section => section.Elements(TextElementTag)))
        {
            CreditsInfo entry = new();
            switch ((string?)element.Attribute(TypeElementTag))
            {
                case "image":
                    if (!int.TryParse(element.Value, NumberStyles.Integer, CultureInfo.InvariantCulture, out int index)) continue;
                    entry.AddImage(index);
                    break;
                case "sectionTitle": entry.AddText(element.Value, CreditsTextType.SectionTitle); break;
                case "heading": entry.AddText(element.Value, CreditsTextType.Heading); break;
                case "copyright": entry.AddText(element.Value, CreditsTextType.Copyright); break;
                default: entry.AddText(element.Value, CreditsTextType.Name); break;
            }
            entries.Add(entry);
        }
        return entries;
    }
}
