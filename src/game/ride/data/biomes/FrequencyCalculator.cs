using System.Collections;

namespace Velmora;

/// <summary>Makes random choices feel fair: an option becomes more likely each time it is passed over, and is certain after a few.</summary>
public sealed class FrequencyCalculator : BiomeDataSection
{
    public const float DefaultStartingProbability = 0.1f;
    public const int DefaultNbCyclesUntilForced = 3;
    const string StartingProbabilityKey = "StartingProbability", CyclesKey = "NbCyclesUntilForced";

    static readonly List<string> candidates = [];
    float m_Increment;

    public FrequencyCalculator() : this(DefaultStartingProbability, DefaultNbCyclesUntilForced) { }

    public FrequencyCalculator(float startingProbability, int nbCyclesUntilForced)
    {
        StartingProbability = startingProbability;
        NbCyclesUntilForced = nbCyclesUntilForced;
        Initialize();
    }

    public FrequencyCalculator(Hashtable? serialization) : this()
    {
        Deserialize(serialization ?? []);
        Initialize();
    }

    public float StartingProbability { get; set; }
    public int NbCyclesUntilForced { get; set; }
    public float CurrentProbability { get; set; }
    public bool IsForced => CurrentProbability >= 1;
    public ValidationInfo ValidationInfo { get; } = new();

    public void Initialize()
    {
        m_Increment = NbCyclesUntilForced == 0 ? 0 : (1 - StartingProbability) / NbCyclesUntilForced;
        CurrentProbability = StartingProbability;
    }

    public void IncrementCycle() => CurrentProbability = Math.Clamp(CurrentProbability + m_Increment, 0, 1);
    public void Reset() => CurrentProbability = StartingProbability;

    /// <summary>Picks one of the options and updates the probabilities of all.</summary>
    public static string ChooseNext(OrderedDictionary<string, FrequencyCalculator> frequencies)
    {
        if (frequencies.Count == 0) return "";
        candidates.Clear();
        float total = 0;
        foreach (var (key, frequency) in frequencies)
        {
            total += frequency.CurrentProbability;
            if (frequency.IsForced) candidates.Add(key);
        }
        if (candidates.Count == 0) PickWeighted(frequencies, total);
        if (candidates.Count == 0) return PickUniform(frequencies);

        string chosen = candidates[Rng.Range(0, candidates.Count)];
        foreach (var (_, frequency) in frequencies) frequency.IncrementCycle();
        frequencies[chosen].Reset();
        return chosen;
    }

    static void PickWeighted(OrderedDictionary<string, FrequencyCalculator> frequencies, float total)
    {
        float drawn = Rng.Value, sum = 0;
        if (total == 0) return;
        foreach (var (key, frequency) in frequencies)
        {
            sum += frequency.CurrentProbability / total;
            if (drawn > sum) continue;
            candidates.Add(key);
            return;
        }
    }

    static string PickUniform(OrderedDictionary<string, FrequencyCalculator> frequencies)
    {
        candidates.AddRange(frequencies.Keys);
        string chosen = candidates[Rng.Range(0, candidates.Count)];
        Log.Warning("Frequency Calculator: All frequencies were at 0%. '" + chosen + "' has been chosen randomly");
        return chosen;
    }

    void Deserialize(Hashtable table)
    {
        if (table.ContainsKey(StartingProbabilityKey)) StartingProbability = DataParser.ToFloat(table[StartingProbabilityKey]);
        else ValidationInfo.AddWarning(DataParser.NotFound(nameof(FrequencyCalculator), StartingProbabilityKey));

        object? cycles = table[CyclesKey];
        if (!table.ContainsKey(CyclesKey)) ValidationInfo.AddWarning(DataParser.NotFound(nameof(FrequencyCalculator), CyclesKey));
        else if (DataParser.TryParseInt(cycles, out int whole) || DataParser.TryParseRounded(cycles, out whole)) NbCyclesUntilForced = whole;
        else
            ValidationInfo.AddError("(" + nameof(FrequencyCalculator) + ") Config key NbCyclesUntilForced expects value of type int: '"
                + DataParser.ToInvariantString(cycles) + "'. Using default value.");
    }

    protected override void Write(Hashtable table)
    {
        table[StartingProbabilityKey] = StartingProbability.ToString("0.00");
        table[CyclesKey] = NbCyclesUntilForced.ToString("0.00");
    }
}
