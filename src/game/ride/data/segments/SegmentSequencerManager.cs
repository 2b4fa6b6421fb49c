using System.Collections;
using Vorel.Achievements;
using Vorel.Json;

namespace Velmora;

/// <summary>The stages of difficulty, easiest first. A ride moves on by a stage with each biome, and begins later the more its horse has earned.</summary>
public sealed class SegmentSequencerManager() : ServedTable<SegmentSequencerManager>(FileKey)
{
    const string FileKey = "SegmentSequencer", StagesKey = "OrderedSegmentTagFrequencies";

    List<SegmentFrequencies> m_OrderedSegmentFrequencies = [];
    List<int> m_SegmentFrequencyDifficultyIncrease = [];          // a horse with so many rewards begins a stage later
    int m_MaxDifficultyIncrease;

    public override ValidationInfo ValidationInfo => ValidationInfo.Of(m_OrderedSegmentFrequencies.Select(it => it.Validation));

    public override void Initialize()
    {
        base.Initialize();
        m_SegmentFrequencyDifficultyIncrease = LoadDifficultyIncrease();
        m_MaxDifficultyIncrease = LoadMaxDifficultyIncrease();
    }

    protected override bool Replace(JsonFile file)
    {
        List<SegmentFrequencies> stages = LoadSegmentFrequencies(file);
        if (stages.Exists(s => s.TagFrequencies.Count > 0)) m_OrderedSegmentFrequencies = stages;
        else ServerCopy.ReportUnusable(FileKey);
        return m_OrderedSegmentFrequencies == stages;
    }

    public static List<SegmentFrequencies> LoadSegmentFrequencies(JsonFile jsonFile)
    {
        List<SegmentFrequencies> stages = [];
        foreach (object? entry in jsonFile.GetObjectValue(StagesKey, null) as ArrayList ?? [])
        {
            if (entry is not Hashtable table) continue;
            SegmentFrequencies stage = new();
            stage.Deserialize(table);
            stages.Add(stage);
        }
        EngineObject.Destroy(jsonFile);
        return stages;
    }

    public static List<SegmentFrequencies> LoadImmediate() => LoadSegmentFrequencies(ServerCopy.BuiltIn(FileKey));

    public static List<int> LoadDifficultyIncrease() => ConfigurationLists.Numbers("SegmentDifficultyIncrease");
    public static int LoadMaxDifficultyIncrease() => DataText.Count("SegmentDifficultyIncreaseMax", 0);

    /// <summary>The stage before it is limited to those that exist. After lost rides a horse with many rewards begins as gently as a new one.</summary>
    public int GetEncounterDifficultyIncrease(eCharacterId characterId, int encounterIndex)
    {
        int rewards = CustomAchievementManager.Instance.GetNbRewardsEarned(characterId);
        int reached = m_SegmentFrequencyDifficultyIncrease.Count(threshold => rewards >= threshold);
        int later = Math.Min(reached, Math.Max(m_MaxDifficultyIncrease, 0)) - CustomSaveManager.Instance.GoalEase;
        return Math.Max(encounterIndex + Math.Max(later, 0), 0);
    }

    /// <summary>Without any stage, an empty one: then every segment of the biome may come.</summary>
    public SegmentFrequencies GetSegmentFrequencies(eCharacterId characterId, int encounterIndex)
    {
        int last = m_OrderedSegmentFrequencies.Count - 1;
        return last < 0 ? new() : m_OrderedSegmentFrequencies[Math.Min(GetEncounterDifficultyIncrease(characterId, encounterIndex), last)];
    }
}
