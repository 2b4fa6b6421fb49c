namespace Vorel.Configurations.Json;

/// <summary>URLs by a key that the subclass provides, such as a platform or a language.</summary>
public abstract class UrlMap
{
    public const string DefaultKey = "DEFAULT";
    public const string DefaultURL = "";

    protected UrlMap() { }
    protected UrlMap(Hashtable? table) => Load(table);

    public Dictionary<string, string> Map { get; } = [];
    public string Url => GetUrl();

    public abstract string? GetKey();
    public string GetUrl() => GetValue(GetKey()) ?? GetValue(DefaultKey) ?? DefaultURL;
    public string? GetValue(string? key) => key == null ? null : Map.GetValueOrDefault(key);

    public void Load(Hashtable? table)
    {
        Map.Clear();
        if (table == null) return;
        foreach (DictionaryEntry member in table)
            if (member is { Key: string { Length: > 0 } key, Value: string { Length: > 0 } url }) Map[key] = url;
    }
}

public class PlatformSpecificUrl : UrlMap
{
    public static class Platforms
    {
        public const string Amazon = "AMAZON";
        public const string GooglePlay = "GOOGLEPLAY";
        public const string iOS = "IOS";
        public const string tvOS = "TVOS";
        public const string Samsung = "SAMSUNG";
    }

    public PlatformSpecificUrl() { }
    public PlatformSpecificUrl(Hashtable? table) : base(table) { }
    public override string GetKey() => Platforms.GooglePlay;
}

public class TitledList
{
    public static class Keys
    {
        public const string Entries = "Entries";
        public const string Name = "Name";
    }

    public string Name { get; }
    public ArrayList? Entries { get; }

    public TitledList(string? name, ArrayList? entries) => (Name, Entries) = (name ?? "", entries ?? []);
    public TitledList(Hashtable table) => (Name, Entries) = (table[Keys.Name] as string ?? "", table[Keys.Entries] as ArrayList);
}
