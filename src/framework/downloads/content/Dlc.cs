// Maps content keys to paths, in two steps that configurations from the server can change.
using Vorel.Configurations.Filtering;
using Vorel.Debugging;
using Vorel.Json;

namespace Vorel.Downloads.Dlc;

public abstract class BaseConfiguration : FilterableConfiguration, IEnumerable<string>
{
    protected readonly Dictionary<string, string> ConfigurationContent = [];

    public string this[string path] => ConfigurationContent.GetValueOrDefault(path, "");
    public bool ContainsKey(string key) => ConfigurationContent.ContainsKey(key);
    public IEnumerator<string> GetEnumerator() => ((IEnumerable<string>)ConfigurationContent.Keys.Order(StringComparer.Ordinal).ToArray()).GetEnumerator();
    IEnumerator IEnumerable.GetEnumerator() => GetEnumerator();
}

public class PathsConfiguration : BaseConfiguration
{
    public const string DataServerClientKey = "DLCPaths";
    public override string Key => DataServerClientKey;

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile == null) return;
        ConfigurationContent.Clear();
        foreach (DictionaryEntry member in jsonFile.Values)
            if ((string?)member.Value is { Length: > 0 } path) ConfigurationContent[(string)member.Key] = path;
    }
}

public class StructureConfiguration : BaseConfiguration
{
    public const string DataServerClientKey = "DLCStructure", Separator = ".";
    public override string Key => DataServerClientKey;

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile == null) return;
        ConfigurationContent.Clear();
        foreach (DictionaryEntry member in jsonFile.Values)
            if (member.Value is Hashtable table) ProcessHashtable((string)member.Key, table);
    }

    void ProcessHashtable(string prefix, Hashtable table)
    {
        foreach (DictionaryEntry member in table)
        {
            string key = prefix + Separator + member.Key;
            if (member.Value is Hashtable inner) ProcessHashtable(key, inner);
            else if (member.Value is string path) ConfigurationContent.Add(key, path);
        }
    }
}

public static class FileManager
{
    public const string DevorelTag = "AssetManager_DLC", DLCStructureMissingTemplate = "Key {0} not found in DLC Structure!",
        DLCPathsMissingTemplate = "Path Key {0} not found in DLC Paths!";

    static PathsConfiguration? s_dlcPaths;
    static StructureConfiguration? s_dlcStructure;
    static FileManager() => Statics.OnReset(() => (s_dlcPaths, s_dlcStructure) = (null, null));

    public static void Load()
    {
        s_dlcPaths = Configurations.DynamicConfiguration.Create<PathsConfiguration>();
        s_dlcPaths.Load();
        s_dlcStructure = Configurations.DynamicConfiguration.Create<StructureConfiguration>();
        s_dlcStructure.Load();
    }

    public static string GetPath(string key)
    {
        string pathKey = s_dlcStructure?[key] ?? "";
        if (s_dlcStructure?.ContainsKey(key) != true) Devorel.LogWarningFormat(DevorelTag, DLCStructureMissingTemplate, key);
        if (pathKey.Length == 0) return "";
        if (s_dlcPaths?.ContainsKey(pathKey) == true) return s_dlcPaths[pathKey];
        Devorel.LogWarningFormat(DevorelTag, DLCPathsMissingTemplate, pathKey);
        Devorel.Log(DevorelTag, $"Path Key {pathKey} Not found in DLC Paths!");
        return "";
    }
}
