using Vorel.Configurations.Filtering;
using Vorel.Configurations.Json;
using Vorel.Extensions;
using Vorel.Json;

namespace Vorel.Ratings.Configurations;

public class RateThisAppConfiguration : FilterableConfiguration
{
    readonly PlatformSpecificUrl url = new();

    public override string Key => "RateThisApp";
    public bool UseAgeGate { get; private set; } = true;
    public int MinLoopsSession { get; private set; } = 2;
    public int MinLoopsLifetime { get; private set; } = 6;
    public int MaxPerSession { get; private set; } = 1;

    /// <summary>Cut off before any query string or placeholder.</summary>
    public string Url
    {
        get
        {
            string text = url.Url;
            foreach (char delimiter in "?{") if (text.IndexOf(delimiter) is > 0 and var index) text = text[..index];
            return text;
        }
    }

    protected override void OnCreated() => Load();

    public override void LoadFromJsonFile(JsonFile? jsonFile)
    {
        if (jsonFile?.Values is not { } values) return;
        if (values["Url"] is Hashtable map) url.Load(map);
        UseAgeGate = values.GetValue("UseAgeGate", true);
        MinLoopsSession = values.GetValue("MinLoopsSession", 2);
        MinLoopsLifetime = values.GetValue("MinLoopsLifetime", 6);
        MaxPerSession = values.GetValue("MaxPerSession", 1);
    }
}
