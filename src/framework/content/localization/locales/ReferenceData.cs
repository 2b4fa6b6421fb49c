// The tables of the standards, from which every locale takes its complete values.
using Newtonsoft.Json;

namespace Vorel.Localization.Locales;

public interface IDataCollection<T>
{
    List<T> Items { get; set; }
}

public class ReferenceData
{
    public class LanguageCollection : IDataCollection<Language>
    {
        [JsonProperty("ISO-639")] public List<Language> Items { get; set; } = [];
    }

    public class RegionCollection : IDataCollection<Region>
    {
        [JsonProperty("ISO-3166")] public List<Region> Items { get; set; } = [];
    }

    public class UnRegionCollection : IDataCollection<Region>
    {
        [JsonProperty("UN-M.49")] public List<Region> Items { get; set; } = [];
    }

    public class ScriptCollection : IDataCollection<Script>
    {
        [JsonProperty("ISO-15924")] public List<Script> Items { get; set; } = [];
    }

    const string Folder = "Configs/Localization/";

    List<Language> _languages = [];
    List<Region> _regions = [];
    List<Script> _scripts = [];

    public bool IsLoaded => _languages.Count > 0 && _regions.Count > 0 && _scripts.Count > 0;

    public void Load()
    {
        _languages = Read<LanguageCollection, Language>("ISO-639");
        _regions = Read<RegionCollection, Region>("ISO-3166");
        _scripts = Read<ScriptCollection, Script>("ISO-15924");
        foreach (var region in Read<UnRegionCollection, Region>("UN-M49"))
            if (!_regions.Exists(listed => listed.Equals(region))) _regions.Add(region);
    }

    public Language GetLanguage(Language value) => Last(_languages, value);
    public Region GetRegion(Region value) => Last(_regions, value);
    public Script GetScript(Script value) => Last(_scripts, value);

    // The given value on the left: only the codes that it has are compared.
    static T Last<T>(List<T> list, T value) where T : struct, IEquatable<T>
    {
        for (int i = list.Count - 1; i >= 0; i--)
            if (value.Equals(list[i])) return list[i];
        return value;
    }

    static List<T> Read<TCollection, T>(string name) where TCollection : class, IDataCollection<T>
    {
        var asset = Resources.Load<TextAsset>(Folder + name);
        if (asset == null) return [];
        try
        {
            return JsonConvert.DeserializeObject<TCollection>(asset.Text)?.Items ?? [];
        }
        catch (JsonException error)
        {
            Log.Error($"The table \"{name}\" cannot be read: {error.Message}");
            return [];
        }
    }
}
