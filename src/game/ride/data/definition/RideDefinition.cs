using Vorel.Achievements;
using Vorel.Types;

namespace Velmora;

/// <summary>Defines one ride: its horse, its biomes and its petal goal.</summary>
public sealed partial class RideDefinition : DataAsset
{
    const int DEFAULT_GOAL_COUNT = 200;

    /// <summary>Authored rides name a horse, biomes and segments; all others are created for each ride.</summary>
    [Stored] public string m_CharacterId = eCharacterId.LILY;
    [Stored] public CharacterData m_CharacterData = new();
    [Stored] public int m_PetalGoal = DEFAULT_GOAL_COUNT;
    [Stored] public bool m_ShowPayoff = true, m_IsFTUX, m_ShowIntroBiome;
    [Stored] public List<string> m_BiomeEncounterOrderString = [], m_SegmentEncounterLoopString = [];

    IReadOnlyList<eBiomeId> m_BiomeEncounterOrder = [];

    public eCharacterId CharacterId => m_CharacterId;
    public CharacterData CharacterData => m_CharacterData;
    public int PetalGoal => m_PetalGoal;
    public bool ShowPayoff => m_ShowPayoff;
    public bool IsFTUX => m_IsFTUX;
    public bool ShowIntroBiome => m_ShowIntroBiome;
    public IReadOnlyList<eBiomeId> BiomeEncounterOrder => m_BiomeEncounterOrder;       // never empty; the ride loops over it
    public List<Segment>? LoopingSegments { get; set; }                                // repeated in place of the biome's own segments
    public Achievement? Achievement { get; private set; }                              // what this ride can win
    public bool IsEndless { get; private set; }                                        // nothing is left to win
    public int StartHighScore { get; private set; }
    public int InsertCoinsShowCount { get; set; }
    public int PetalsCollected { get; set; }                 // set when the ride is over
    public int RetryCounter { get; private set; }

    public static RideDefinition CreateRide(eCharacterId characterId, CharacterData characterData, IReadOnlyList<eBiomeId>? biomeEncounterOrder = null,
        bool showPayoff = true, bool showIntroBiome = true, bool getAchievement = true, bool setFtux = true)
    {
        RideDefinition ride = Make<RideDefinition>();
        ride.m_ShowIntroBiome = showIntroBiome;
        ride.m_CharacterId = characterId;
        ride.m_CharacterData = characterData;
        ride.m_ShowPayoff = showPayoff;
        if (getAchievement)
        {
            ride.Achievement = CustomAchievementManager.Instance.FindNextIncompleteAchievement(characterId);
            ride.IsEndless = ride.Achievement is null;
        }
        if (setFtux) ride.SetFtux();
        ride.UpdateGoals();
        if (biomeEncounterOrder is { Count: > 0 }) ride.m_BiomeEncounterOrder = biomeEncounterOrder;
        else ride.SetBiomeEncounterOrder(characterId);
        return ride;
    }

    /// <summary>Recreates a past ride, for moments that are still to be shown.</summary>
    public static RideDefinition CreateForPayoff(eCharacterId characterId, bool withAchievement)
    {
        RideDefinition ride = CreateRide(characterId, new(characterId), getAchievement: false);
        if (withAchievement) ride.Achievement = CustomAchievementManager.Instance.FindLastCompletedAchievement(characterId);
        return ride;
    }

    /// <summary>Creates another ride for the same horse.</summary>
    public static RideDefinition CreateRide(RideDefinition currentRide, bool isRetry)
    {
        RideDefinition ride = CreateRide(currentRide.CharacterId, currentRide.CharacterData);
        ride.RetryCounter = isRetry ? currentRide.RetryCounter + 1 : 0;
        return ride;
    }

    /// <summary>Called again when the ride begins: the ride before may have brought a new record, and the stable new armor.</summary>
    public void UpdateGoals()
    {
        var achievements = CustomAchievementManager.Instance;
        StartHighScore = achievements.AreAllAchievementsEarned(CharacterId) ? achievements.GetHighScore(CharacterId) : DEFAULT_GOAL_COUNT;
        m_PetalGoal = GetNextPetalGoal();
    }

    public void SetFtux() => m_IsFTUX = !CustomSaveManager.Instance.HasCompletedNewFtux;

    /// <summary>Prepares an authored ride.</summary>
    public void Initialize()
    {
        m_CharacterData.Initialize(CharacterId);
        m_BiomeEncounterOrder = BiomesOf(m_BiomeEncounterOrderString);
        if (m_BiomeEncounterOrder.Count == 0) SetBiomeEncounterOrder(CharacterId);

        LoopingSegments = m_SegmentEncounterLoopString.Count > 0 ? [] : null;
        foreach (string id in m_SegmentEncounterLoopString)
        {
            if (SegmentManager.Instance.GetSegment(id) is { } segment) LoopingSegments!.Add(segment);
            else Log.Warning("Ride Definition Segment Encounter Loop: '" + id + "' doesn't exist");
        }
    }

    static List<eBiomeId> BiomesOf(IEnumerable<string> ids)
    {
        List<eBiomeId> biomes = [];
        foreach (string id in ids)
        {
            if (TypeSafeEnum.TryGetCastedValue(id, out eBiomeId? biome)) biomes.Add(biome);
            else Log.Error("Ride Definition: unknown biome '" + id + "'");
        }
        return biomes;
    }
}
