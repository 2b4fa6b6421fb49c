// Key list of a loader, kept in a separate file.
using System.Xml;
using System.Xml.Linq;

namespace Vorel.ResourceLoader;

[Record]
public class PathHandler
{
    const string Folder = "XML/ResourceAssetLoader/";

    [Stored] public List<AssetKeyValuePair> AssetPathList = [];
    [Stored] public string UniqueID = "";                                                 // distinguishes loaders on nodes with the same name

    /// <summary>Returns null on success, else an error message. An error leaves the list unchanged.</summary>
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
