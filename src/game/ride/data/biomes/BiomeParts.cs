using System.Collections;
using System.Numerics;

namespace Velmora;

/// How high and deep a biome's terrain goes.
public sealed class Topography
{
    const string ThresholdKey = "ElevationThreshold", DepthKey = "MaxTerrainDepth", AltitudeKey = "MaxTerrainAltitude";

    public Topography() { }
    public Topography(float elevationThreshold, float depthScale, float altitudeScale) => SetValues(elevationThreshold, depthScale, altitudeScale);

    public Topography(Hashtable? serialization)
    {
        NumberReader read = new(serialization ?? [], nameof(Topography), "float", Validation);
        SetValues(read.Number(ThresholdKey, ElevationThreshold), read.Number(DepthKey, DepthScale), read.Number(AltitudeKey, AltitudeScale));
    }

    public float ElevationThreshold { get; private set; }
    public float DepthScale { get; private set; }
    public float AltitudeScale { get; private set; } = 15;
    public ValidationInfo Validation { get; } = new();

    public void SetValues(float elevationThreshold, float depthScale, float altitudeScale) =>
        (ElevationThreshold, DepthScale, AltitudeScale) = (elevationThreshold, depthScale, altitudeScale);

    public Hashtable Serialize()
    {
        Hashtable table = [];
        AddToSerialization(table);
        return table;
    }

    public void AddToSerialization(Hashtable? table)
    {
        if (table is null) return;
        table[ThresholdKey] = ElevationThreshold;
        table[DepthKey] = DepthScale;
        table[AltitudeKey] = AltitudeScale;
    }
}

/// How far the path may bend, in columns and rows of the terrain.
public sealed class PathDeviation
{
    const string HorizontalKey = "MaxHorizontalPathDeviation", MinForwardKey = "MinForwardPathDeviation", MaxForwardKey = "MaxForwardPathDeviation";

    public PathDeviation() { }
    public PathDeviation(int maxHorizontalDeviation, int minForwardDeviation, int maxForwardDeviation) =>
        SetValues(maxHorizontalDeviation, minForwardDeviation, maxForwardDeviation);

    public PathDeviation(Hashtable? serialization)
    {
        NumberReader read = new(serialization ?? [], nameof(PathDeviation), "int", Validation);
        SetValues((int)read.Number(HorizontalKey, MaxHorizontalDeviation), (int)read.Number(MinForwardKey, MinForwardDeviation),
            (int)read.Number(MaxForwardKey, MaxForwardDeviation));
    }

    public int MaxHorizontalDeviation { get; private set; } = 2;
    public int MinForwardDeviation { get; private set; } = 14;
    public int MaxForwardDeviation { get; private set; } = 28;
    public ValidationInfo Validation { get; } = new();

    public void SetValues(int maxHorizontalDeviation, int minForwardDeviation, int maxForwardDeviation) =>
        (MaxHorizontalDeviation, MinForwardDeviation, MaxForwardDeviation) = (maxHorizontalDeviation, minForwardDeviation, maxForwardDeviation);

    public Hashtable Serialize()
    {
        Hashtable table = [];
        AddToSerialization(table);
        return table;
    }

    public void AddToSerialization(Hashtable? table)
    {
        if (table is null) return;
        table[HorizontalKey] = MaxHorizontalDeviation;
        table[MinForwardKey] = MinForwardDeviation;
        table[MaxForwardKey] = MaxForwardDeviation;
    }
}

/// How likely a weather or a phase is, and how many seconds it lasts.
public sealed class WeatherFrequency
{
    const string DurationKey = "DurationRange";

    public WeatherFrequency(Vector2 duration, FrequencyCalculator probability) => (DurationRange, Probability) = (duration, probability);

    public WeatherFrequency(Hashtable? serialization)
    {
        Hashtable table = serialization ?? [];
        if (!table.ContainsKey(DurationKey)) Validation.AddWarning(DataText.NotFound(nameof(WeatherFrequency), DurationKey));
        else if (table[DurationKey] is not ArrayList range)
            Validation.AddError("(" + nameof(WeatherFrequency) + ") Config key DurationRange expects an array list of floats of 2 values. Using default value.");
        else if (range.Count > 0) DurationRange = new(DataText.Float(range[0]), DataText.Float(range[Math.Min(1, range.Count - 1)]));
        Probability = new(table);
        Validation.Merge(Probability.ValidationInfo);
    }

    public Vector2 DurationRange { get; }
    public FrequencyCalculator Probability { get; }
    public ValidationInfo Validation { get; } = new();

    public Hashtable Serialize()
    {
        Hashtable table = [];
        AddToSerialization(table);
        return table;
    }

    public void AddToSerialization(Hashtable? table)
    {
        if (table is null) return;
        table[DurationKey] = new ArrayList { DurationRange.X, DurationRange.Y };
        Probability.AddToSerialization(table);
    }
}

/// How often a monument comes back in a ride.
public sealed class MonumentFrequency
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
    public int EncounterFreq { get; set; } = 1;       // 0: at the first encounter alone, -1: at every one
    public WeatherFrequency Frequency_Off => m_Off ??= DefaultPhase();
    public WeatherFrequency Frequency_On => m_On ??= DefaultPhase();
    public ValidationInfo ValidationInfo { get; } = new();

    static WeatherFrequency DefaultPhase() => new(new Vector2(10, 20), new FrequencyCalculator(0.1f, 5));

    WeatherFrequency? ReadPhase(Hashtable table, string key)
    {
        if (table[key] is Hashtable phase) return new(phase);
        string message = DataText.NotFound(nameof(MonumentFrequency), key);
        if (table.ContainsKey(key)) ValidationInfo.AddError(message);
        else ValidationInfo.AddWarning(message);
        return null;
    }

    int ReadCount(Hashtable table, string key, int missing)
    {
        if (table.ContainsKey(key)) return DataText.Int(table[key]);
        ValidationInfo.AddWarning(DataText.NotFound(nameof(MonumentFrequency), key));
        return missing;
    }

    public Hashtable Serialize()
    {
        Hashtable table = [];
        AddToSerialization(table);
        return table;
    }

    public void AddToSerialization(Hashtable? table)
    {
        if (table is null) return;
        table[RepetitionKey] = MaxRepetition;
        table[FirstKey] = FirstEncounter;
        table[EncounterKey] = EncounterFreq;
        table[OffKey] = Frequency_Off.Serialize();
        table[OnKey] = Frequency_On.Serialize();
    }
}

/// Reads keys that must hold real numbers; everything else is reported and replaced.
readonly struct NumberReader(Hashtable table, string type, string expected, ValidationInfo report)
{
    const double Most = 1000;                         // a damaged file must not ask for an endless world

    public float Number(string key, float missing)
    {
        if (!table.ContainsKey(key))
        {
            report.AddWarning(DataText.NotFound(type, key));
            return missing;
        }
        if (table[key] is double number && Math.Abs(number) <= Most) return (float)number;
        report.AddError("(" + type + ") Config key " + key + " expects value of type " + expected + ". Using default value.");
        return missing;
    }
}
