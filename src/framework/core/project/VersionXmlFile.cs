using System.Xml;

namespace Vorel.Projects;

/// <summary>Reads and edits a module's version file in memory.</summary>
public class VersionXmlFile
{
    const string ModuleNode = "module";
    const string NameAttribute = "name";
    const string SdkVersionAttribute = "sdk_version";
    const string VersionAttribute = "version";

    XmlDocument document = new();
    XmlNode? module;

    public string? Name { get => GetAttributeValue(module, NameAttribute); set => SetAttributeValue(module, NameAttribute, value); }
    public string? SdkVersion { get => GetAttributeValue(module, SdkVersionAttribute); set => SetAttributeValue(module, SdkVersionAttribute, value); }
    public string? Version { get => GetAttributeValue(module, VersionAttribute); set => SetAttributeValue(module, VersionAttribute, value); }

    public void Load(string filePath)
    {
        if (!File.Exists(filePath)) throw new FileNotFoundException("There is no version file.", filePath);
        document = new XmlDocument { XmlResolver = null };
        document.Load(filePath);
        module = document.SelectSingleNode(ModuleNode);
    }

    public static string? GetAttributeValue(XmlNode? node, string attribute) => Find(node, attribute)?.Value;

    /// <summary>Does not add a missing attribute.</summary>
    public static void SetAttributeValue(XmlNode? node, string attribute, string? value)
    {
        if (Find(node, attribute) is { } found) found.Value = value ?? "";
    }

    static XmlAttribute? Find(XmlNode? node, string attribute)
    {
        ArgumentNullException.ThrowIfNull(node);
        ArgumentException.ThrowIfNullOrEmpty(attribute);
        return node.Attributes?[attribute];
    }
}
