using System.Collections;

namespace Velmora;

/// <summary>One stage of difficulty: how a biome begins, and how often each kind of segment follows.</summary>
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
        if (hashTable.ContainsKey(StartingTagKey)) FirstSegmentTag = DataText.Of(hashTable[StartingTagKey]);
        else Validation.AddWarning(DataText.NotFound(nameof(SegmentFrequencies), StartingTagKey));

        if (!hashTable.ContainsKey(LoopingTagsKey)) Validation.AddWarning(DataText.NotFound(nameof(SegmentFrequencies), LoopingTagsKey));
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
        string tag = DataText.Of(entry["Tag"]);
        if (tag.Length == 0 || TagFrequencies.ContainsKey(tag)) return;
        TagFrequencies.Add(tag, new(
            entry.ContainsKey("StartingProbability") ? DataText.Float(entry["StartingProbability"]) : FrequencyCalculator.DefaultStartingProbability,
            entry.ContainsKey("NbCyclesUntilForced") ? DataText.Int(entry["NbCyclesUntilForced"]) : FrequencyCalculator.DefaultNbCyclesUntilForced));
    }
}
