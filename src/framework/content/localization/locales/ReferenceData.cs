// Tables of the standard codes, from which each locale takes its complete values.
using System.Text.Json;
using Vorel.Json;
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
        public List<Language> Items { get; set; } = [];
    }

    public class RegionCollection : IDataCollection<Region>
    {
        public List<Region> Items { get; set; } = [];
    }

    public class UnRegionCollection : IDataCollection<Region>
    {
        public List<Region> Items { get; set; } = [];
    }

    public class ScriptCollection : IDataCollection<Script>
    {
        public List<Script> Items { get; set; } = [];
    }

    const string Folder = "Configs/Localization/";

    List<Language> _languages = [];
    List<Region> _regions = [];
    List<Script> _scripts = [];

    public bool IsLoaded => _languages.Count > 0 && _regions.Count > 0 && _scripts.Count > 0;

    public void Load()
    {
        _languages = Read(new LanguageCollection(), "ISO-639", row => new()
            { Name = Name(row), Alpha2 = ParseCode<ISO6391.Alpha2>(row), Alpha3B = ParseCode<ISO6392.Alpha3B>(row), Alpha3T = ParseCode<ISO6392.Alpha3T>(row) });
        _regions = Read(new RegionCollection(), "ISO-3166", ToRegion);
        _scripts = Read(new ScriptCollection(), "ISO-15924", row => new(ParseCode<ISO15924.Alpha4>(row), Name(row)));
        foreach (var region in Read(new UnRegionCollection(), "UN-M49", ToRegion))
            if (!_regions.Exists(listed => listed.Equals(region))) _regions.Add(region);
    }

    public Language GetLanguage(Language value) => FindLast(_languages, value);
    public Region GetRegion(Region value) => FindLast(_regions, value);
    public Script GetScript(Script value) => FindLast(_scripts, value);

    // The given value is on the left, so only the codes it has are compared.
    static T FindLast<T>(List<T> list, T value) where T : struct, IEquatable<T>
    {
        for (int i = list.Count - 1; i >= 0; i--)
            if (value.Equals(list[i])) return list[i];
        return value;
    }

    static Region ToRegion(JsonElement row) => new(ParseCode<ISO31662.Alpha2>(row), ParseCode<ISO31662.Alpha3>(row), ParseCode<Unm49.Numeric>(row), Name(row));

    static string? Text(JsonElement row, string name) => row.TryGetProperty(name, out var value) ? value.ToString() : null;
    static string? Name(JsonElement row) => Text(row, "Name");
    static T ParseCode<T>(JsonElement row) where T : struct, Enum => Enum.TryParse(Text(row, typeof(T).Name), out T code) ? code : default;

    // Row by row: a serializer would first build metadata for three types, which would delay every start.
    static List<T> Read<T>(IDataCollection<T> collection, string name, Func<JsonElement, T> convert)
    {
        var asset = Resources.LoadRequired<TextAsset>(Folder + name);
        if (asset == null) return [];
        try
        {
            using var json = JsonDocument.Parse(asset.Text, new() { AllowTrailingCommas = true, CommentHandling = JsonCommentHandling.Skip });
            foreach (var table in json.RootElement.EnumerateObject())
                foreach (var row in table.Value.EnumerateArray()) collection.Items.Add(convert(row));
            return collection.Items;
        }
        catch (Exception error) when (error is JsonException or InvalidOperationException)
        {
            Log.Error($"The table \"{name}\" cannot be read: {JsonUtility.DescribeError(error)}");
            return [];
        }
    }
}
