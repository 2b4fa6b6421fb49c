// The key list of a loader that is kept in a file of its own.
using System.Xml;
using System.Xml.Linq;

namespace Vorel.ResourceLoader;

[Record]
public class PathHandler
{
    const string Folder = "XML/ResourceAssetLoader/";

    [Stored] public List<AssetKeyValuePair> AssetPathList = [];
    [Stored] public string UniqueID = "";                                                 // tells apart loaders on nodes of the same name

    /// <summary>None, or what went wrong; the list is then left as it is.</summary>
    public string? LoadPaths(Node node)
    {
        string path = Folder + node.Name + "_" + UniqueID;
        if (Resources.Load<TextAsset>(path) is not { } file) return "No list of paths at " + path;
        try
        {
            var root = XDocument.Parse(file.Text).Root;
            AssetPathList = [.. (root?.Element("Paths")?.Elements("AssetKeyValuePair") ?? []).Select(entry =>
                new AssetKeyValuePair((string?)entry.Attribute("Key") ?? "",
                    (string?)entry.Attribute("AssetPath") ?? "", (string?)entry.Attribute("AssetPrefixPath") ?? ""))];
            return null;
        }
        catch (XmlException error)
        {
            return error.Message;
        }
    }
}
