using System.Collections;

namespace Velmora;

/// <summary>How likely a weather or a phase is, and how many seconds it lasts.</summary>
public sealed class WeatherFrequency : BiomeDataSection
{
    const string DurationKey = "DurationRange";

    public WeatherFrequency(Vector2 duration, FrequencyCalculator probability) => (DurationRange, Probability) = (duration, probability);

    public WeatherFrequency(Hashtable? serialization)
    {
        Hashtable table = serialization ?? [];
        if (!table.ContainsKey(DurationKey)) Validation.AddWarning(DataParser.NotFound(nameof(WeatherFrequency), DurationKey));
        else if (table[DurationKey] is not ArrayList range)
            Validation.AddError("(" + nameof(WeatherFrequency)
                + ") Config key DurationRange expects an array list of floats of 2 values. Using default value.");
        else if (range.Count > 0) DurationRange = new(DataParser.ToFloat(range[0]), DataParser.ToFloat(range[Math.Min(1, range.Count - 1)]));
        Probability = new(table);
        Validation.Merge(Probability.ValidationInfo);
    }

    public Vector2 DurationRange { get; }
    public FrequencyCalculator Probability { get; }
    public ValidationInfo Validation { get; } = new();

    protected override void Write(Hashtable table)
    {
        table[DurationKey] = new ArrayList { DurationRange.X, DurationRange.Y };
        Probability.AddToSerialization(table);
    }
}

/// <summary>How often a monument appears in a ride.</summary>
public sealed class MonumentFrequency : BiomeDataSection
{
    const string RepetitionKey = "MaxRepetition", FirstKey = "FirstBiomeEncounter", EncounterKey = "EncounterFrequency", OffKey = "Off", OnKey = "On";

    WeatherFrequency? m_Off, m_On;

    public MonumentFrequency() { }

    public MonumentFrequency(Hashtable? serialization)
    {
        if (serialization is null) return;
        m_Off = ReadPhase(serialization, OffKey);
        m_On = ReadPhase(serialization, OnKey);
        MaxRepetition = ReadCount(serialization, RepetitionKey, MaxRepetition);
        FirstEncounter = ReadCount(serialization, FirstKey, FirstEncounter);
        EncounterFreq = ReadCount(serialization, EncounterKey, EncounterFreq);
    }

    public int MaxRepetition { get; set; } = 2;       // below 0: no limit
    public int FirstEncounter { get; set; } = 1;
    public int EncounterFreq { get; set; } = 1;       // 0: only at the first encounter, -1: at every one
    public WeatherFrequency Frequency_Off => m_Off ??= DefaultPhase();
    public WeatherFrequency Frequency_On => m_On ??= DefaultPhase();
    public ValidationInfo ValidationInfo { get; } = new();

    static WeatherFrequency DefaultPhase() => new(new Vector2(10, 20), new FrequencyCalculator(0.1f, 5));

    WeatherFrequency? ReadPhase(Hashtable table, string key)
    {
        if (table[key] is Hashtable phase) return new(phase);
        string message = DataParser.NotFound(nameof(MonumentFrequency), key);
        if (table.ContainsKey(key)) ValidationInfo.AddError(message);
        else ValidationInfo.AddWarning(message);
        return null;
    }

    int ReadCount(Hashtable table, string key, int defaultValue)
    {
        if (table.ContainsKey(key)) return DataParser.ToInt(table[key]);
        ValidationInfo.AddWarning(DataParser.NotFound(nameof(MonumentFrequency), key));
        return defaultValue;
    }

    protected override void Write(Hashtable table)
    {
        table[RepetitionKey] = MaxRepetition;
        table[FirstKey] = FirstEncounter;
        table[EncounterKey] = EncounterFreq;
        table[OffKey] = Frequency_Off.Serialize();
        table[OnKey] = Frequency_On.Serialize();
    }
}
