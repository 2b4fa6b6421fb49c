using System.Collections;
using Vorel.Achievements;
using Vorel.Json;

namespace Velmora;

/// <summary>The difficulty stages, easiest first. A ride advances one stage per biome, and the more its horse has earned, the higher the stage it starts at.</summary>
public sealed class SegmentSequencerManager() : RemoteTable<SegmentSequencerManager>(FileKey)
{
    const string FileKey = "SegmentSequencer", StagesKey = "OrderedSegmentTagFrequencies";

    List<SegmentFrequencies> m_OrderedSegmentFrequencies = [];
    List<int> m_SegmentFrequencyDifficultyIncrease = [];          // reward counts, each of which moves the start one stage on
    int m_MaxDifficultyIncrease;

    public override ValidationInfo ValidationInfo => ValidationInfo.Combine(m_OrderedSegmentFrequencies.Select(it => it.Validation));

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
        else RemoteFile.ReportUnusable(FileKey);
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

    public static List<SegmentFrequencies> LoadImmediate() => LoadSegmentFrequencies(RemoteFile.LoadBuiltIn(FileKey));

    public static List<int> LoadDifficultyIncrease() => ConfigurationLists.ReadInts("SegmentDifficultyIncrease");
    public static int LoadMaxDifficultyIncrease() => DataParser.GetIntSetting("SegmentDifficultyIncreaseMax", 0);

    /// <summary>Returns the stage index, not yet limited to the existing stages. Lost rides lower it, but not below that of a new horse.</summary>
    public int GetEncounterDifficultyIncrease(eCharacterId characterId, int encounterIndex)
    {
        int rewards = CustomAchievementManager.Instance.GetNbRewardsEarned(characterId);
        int reached = m_SegmentFrequencyDifficultyIncrease.Count(threshold => rewards >= threshold);
        int increase = Math.Min(reached, Math.Max(m_MaxDifficultyIncrease, 0)) - CustomSaveManager.Instance.GoalReduction;
        return Math.Max(encounterIndex + Math.Max(increase, 0), 0);
    }

    /// <summary>Returns an empty stage if there are none: then every segment of the biome may appear.</summary>
    public SegmentFrequencies GetSegmentFrequencies(eCharacterId characterId, int encounterIndex)
    {
        int last = m_OrderedSegmentFrequencies.Count - 1;
        return last < 0 ? new() : m_OrderedSegmentFrequencies[Math.Min(GetEncounterDifficultyIncrease(characterId, encounterIndex), last)];
    }
}
