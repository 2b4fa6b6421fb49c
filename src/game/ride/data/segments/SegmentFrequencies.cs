using System.Collections;

namespace Velmora;

/// <summary>One difficulty stage: how a biome begins, and how often each kind of segment follows.</summary>
public sealed class SegmentFrequencies
{
    const string StartingTagKey = "StartingTag", LoopingTagsKey = "LoopingTags";

    public string FirstSegmentTag { get; set; } = "";
    public OrderedDictionary<string, FrequencyCalculator> TagFrequencies { get; set; } = [];       // in the file's order
    public ValidationInfo Validation { get; } = new();

    public void Deserialize(Hashtable hashTable)
    {
        TagFrequencies.Clear();
        Validation.Clear();
        if (hashTable.ContainsKey(StartingTagKey)) FirstSegmentTag = DataParser.ToInvariantString(hashTable[StartingTagKey]);
        else Validation.AddWarning(DataParser.NotFound(nameof(SegmentFrequencies), StartingTagKey));

        if (!hashTable.ContainsKey(LoopingTagsKey)) Validation.AddWarning(DataParser.NotFound(nameof(SegmentFrequencies), LoopingTagsKey));
        else if (hashTable[LoopingTagsKey] is not ArrayList tags) Validation.AddError("Config key LoopingTags expects a hashTable.");
        else
            foreach (object? entry in tags)
            {
                if (entry is Hashtable tag) AddTag(tag);
                else Validation.AddError("Expecting an ArrayList of HashTables for config key LoopingTags.");
            }
    }

    void AddTag(Hashtable entry)
    {
        string tag = DataParser.ToInvariantString(entry["Tag"]);
        if (tag.Length == 0 || TagFrequencies.ContainsKey(tag)) return;
        TagFrequencies.Add(tag, new(
            entry.ContainsKey("StartingProbability") ? DataParser.ToFloat(entry["StartingProbability"]) : FrequencyCalculator.DefaultStartingProbability,
            entry.ContainsKey("NbCyclesUntilForced") ? DataParser.ToInt(entry["NbCyclesUntilForced"]) : FrequencyCalculator.DefaultNbCyclesUntilForced));
    }
}
