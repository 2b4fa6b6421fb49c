// The tables of the standards, from which every locale takes its complete values.
using Newtonsoft.Json;
using static Vorel.Localization.Locales.LanguageCodes;
using static Vorel.Localization.Locales.RegionCodes;
using static Vorel.Localization.Locales.ScriptCodes;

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
        _languages = Read(new LanguageCollection(), "ISO-639", row => new()
            { Name = row.Name, Alpha2 = row.Code<ISO6391.Alpha2>(), Alpha3B = row.Code<ISO6392.Alpha3B>(), Alpha3T = row.Code<ISO6392.Alpha3T>() });
        _regions = Read(new RegionCollection(), "ISO-3166", ToRegion);
        _scripts = Read(new ScriptCollection(), "ISO-15924", row => new(row.Code<ISO15924.Alpha4>(), row.Name));
        foreach (var region in Read(new UnRegionCollection(), "UN-M49", ToRegion))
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

    static Region ToRegion(Row row) => new(row.Code<ISO31662.Alpha2>(), row.Code<ISO31662.Alpha3>(), row.Code<Unm49.Numeric>(), row.Name);

    sealed class Row
    {
        public readonly Dictionary<string, string?> Values = [];
        public string? Name => Values.GetValueOrDefault(nameof(Name));
        public T Code<T>() where T : struct, Enum => Enum.TryParse(Values.GetValueOrDefault(typeof(T).Name), out T code) ? code : default;
    }

    // Row by row: a serializer would learn three types for it, and every start would wait for that.
    static List<T> Read<T>(IDataCollection<T> all, string name, Func<Row, T> make)
    {
        var asset = Resources.Need<TextAsset>(Folder + name);
        if (asset == null) return [];
        try
        {
            using var json = new JsonTextReader(new StringReader(asset.Text));
            while (json.Read() && json.TokenType != JsonToken.StartArray) { }
            while (json.Read() && json.TokenType == JsonToken.StartObject)
            {
                var row = new Row();
                while (json.Read() && json.Value is string key) row.Values[key] = json.ReadAsString();
                all.Items.Add(make(row));
            }
            return all.Items;
        }
        catch (JsonException error)
        {
            Log.Error($"The table \"{name}\" cannot be read: {error.Message}");
            return [];
        }
    }
}
