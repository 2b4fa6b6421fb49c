using System.Collections;
using Vorel.Types;

namespace Velmora;

/// <summary>Data that shapes the world of one biome: terrain, bends of the path, weather, monuments.</summary>
public sealed class BiomeData
{
    readonly OrderedDictionary<string, WeatherFrequency> m_WeatherValues = [];

    public BiomeData(eBiomeId id, Hashtable? serialization)
    {
        Id = id;
        Deserialize(serialization);
    }

    public eBiomeId Id { get; }
    public Topography TopographyValues { get; private set; } = new();
    public PathDeviation DeviationValues { get; private set; } = new();
    public IReadOnlyDictionary<string, WeatherFrequency> WeatherValues => m_WeatherValues;     // in the file's order
    public FrequencyCalculator HorizonMonument { get; private set; } = new();
    public MonumentFrequency TunnelMonument { get; private set; } = new();
    public MonumentFrequency SideMonument { get; private set; } = new();
    public ValidationInfo ValidationInfo { get; } = new();

    public void Deserialize(Hashtable? serialization)
    {
        ValidationInfo.Clear();
        m_WeatherValues.Clear();
        if (serialization is null) return;

        TopographyValues = new(serialization);
        ValidationInfo.Merge(TopographyValues.Validation);
        DeviationValues = new(serialization);
        ValidationInfo.Merge(DeviationValues.Validation);
        ReadWeathers(serialization["WeatherFrequencies"] as Hashtable);
        if (serialization["HorizonMonumentFrequency"] is Hashtable horizon)
        {
            HorizonMonument = new(horizon);
            ValidationInfo.Merge(HorizonMonument.ValidationInfo);
        }
        TunnelMonument = ReadMonument(serialization["TunnelMonumentFrequencies"]) ?? TunnelMonument;
        SideMonument = ReadMonument(serialization["SideMonumentFrequencies"]) ?? SideMonument;
    }

    void ReadWeathers(Hashtable? weathers)
    {
        if (weathers is null) return;
        foreach (string key in weathers.Keys)
        {
            if (m_WeatherValues.ContainsKey(key))
                ValidationInfo.AddWarning("Duplicate weather ids found in weather frequency table for " + Id.Value);
            else if (!TypeSafeEnum.TryGetCastedValue<eWeatherId>(key, out _))
                ValidationInfo.AddWarning("Unknown weather " + key + " for " + Id.Value);
            else if (weathers[key] is Hashtable entry)
            {
                WeatherFrequency frequency = new(entry);
                ValidationInfo.Merge(frequency.Validation);
                m_WeatherValues.Add(key, frequency);
            }
            else ValidationInfo.AddWarning("Weather entry in table expects a hash for " + key + " in " + Id.Value);
        }
    }

    MonumentFrequency? ReadMonument(object? value)
    {
        if (value is not Hashtable table) return null;
        MonumentFrequency monument = new(table);
        ValidationInfo.Merge(monument.ValidationInfo);
        return monument;
    }
}
