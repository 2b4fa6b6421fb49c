using Velmora.Analytics;
using VelMora.Extensions;
using Vorel.Achievements;
using Vorel.Extensions;
using Vorel.Flow;

namespace Velmora;

/// <summary>Chooses the ride and the biomes that it leads through.</summary>
public sealed partial class GameSceneView
{
    const string CONFIG_KEY_MAX_DISTANCE_TO_COVER_FORMAT = "DistanceToCoverPerBiome_{0}", ReturningUserType = "1.0";
    const string CONFIG_KEY_DAY_LENGTH = "DistanceOfADay", CONFIG_KEY_START_OF_DAY = "StartOfDay_", CONFIG_KEY_HOURS = "HoursOfRides";
    const float DEFAULT_MAX_DISTANCE_TO_COVER = 2500, MinBiomeLength = 300;

    RideDefinition m_CurrentRide = null!;
    Biome? m_CurrentBiome;
    BiomeSegmentManager m_SegmentManager = null!;
    int m_BiomeEncounterCount = -1;
    readonly Dictionary<string, int> m_EncounterCountByBiome = [];

    public RideDefinition CurrentRide => m_CurrentRide;
    public int ZeroIndexedNbBiomesEncountered => m_BiomeEncounterCount - 1;

    void ChooseRide(FlowParameters? parameters)
    {
        if (parameters?.GetValueOrDefault(PARAM_KEY_RIDE_DEFINITION) is RideDefinition ride)
        {
            m_CurrentRide = ride;
            ride.UpdateGoals();
            if (PayoffController.IsInPayoff) PayoffController.ResumePayoff();
        }
        else if (CustomSaveManager.Instance.HasCompletedNewFtux) m_CurrentRide = CreateRide(eCharacterId.LILY, true);
        else m_CurrentRide = GetFtuxRideDefinition();
    }

    static RideDefinition CreateRide(eCharacterId horse, bool getAchievement) =>
        RideDefinition.CreateRide(horse, new CharacterData(horse), getAchievement: getAchievement);

    // Creates the very first ride, on the horse that the player owns.
    static RideDefinition GetFtuxRideDefinition()
    {
        VelmoraAnalyticsEvents.StartFtuxEvent(FTUX_TYPE);
        var horses = StoreExtensions.GetUnlockedCharacters();
        if (CustomSaveManager.Instance.UserType == ReturningUserType)
        {
            eCharacterId best = eCharacterId.LILY;
            int max = -1;
            foreach (var horse in horses)
                if (CustomAchievementManager.Instance.GetNbRewardsEarned(horse) is var earned && earned >= max) (best, max) = (horse, earned);
            return CreateRide(best, false);
        }
        if (horses.Count == 0) return CreateRide(eCharacterId.LILY, true);
        CustomSaveManager.Instance.FtuxCharacter = horses[0];
        return CreateRide(horses[0], true);
    }

    public void Initialize() => Initialize(null);

    /// <summary>Builds the next biome around the rider, who stands at its start.</summary>
    public void Initialize(Action? onFirstTimeInitialize)
    {
        FrameUpdateVariables.Initialize();
        m_IsWaitingForRespawn = false;                                       // passing a portal cancels a fall
        m_GameScenePause.CanPause = true;
        for (int i = 0; i <= eBiomeId.ALL.Count && m_CurrentBiome == null; i++) LoadBiome(NextBiome());
        if (m_CurrentBiome == null) return;

        Biome biome = m_CurrentBiome;
        float length = GetBiomeLength(biome.Id.Value);
        m_Terrain.Initialize(biome.Topography, biome.TerrainMaterial!, biome.MaxHeightPerChannel, biome.MaxDepthPerChannel);
        m_Sequencer.Initialize(m_CurrentRide, m_Path, PlayerContext, m_SegmentManager, biome.Id, length);
        Vector3 start = m_Path.Initialize(m_Terrain, biome.DeviationValues);
        m_Player.Initialize(m_CurrentRide, start);
        biome.InitializeComponents(m_Terrain);
        m_Camera.Initialize(m_Player);
        m_ExtraGuardianSpawner.IfExists()?.Initialize(m_CurrentRide.CharacterId);
        SetDustColorToPath();
        m_Weather.Initialize(biome.WeatherValues, MathF.Max(DataParser.GetSetting(CONFIG_KEY_DAY_LENGTH, length), MinBiomeLength));
        m_Weather.BeginAt((DataParser.GetSetting(CONFIG_KEY_START_OF_DAY + biome.Id.Value, 0) + DayCycleOffset) % 1);
        m_Ambience.Initialize(biome.Id.Value, m_Weather);
        onFirstTimeInitialize?.Invoke();
        m_Path.ModifyPath();
        m_Terrain.PostInitialize();
        CustomAudioManager.Instance.PlayInGameMusic();
    }

    void OnFirstTimeInitialization()
    {
        m_Weather.ClearWeather(0, m_CurrentRide.IsFTUX ? m_Weather.KeepWeather : null);     // the first lessons darken the picture enough
        m_Transitionner.Initialize(m_Weather);
        m_Transitionner.EndCurrentBiome += DestroyBiome;
        m_Transitionner.StartNextBiome += Initialize;
        m_TrophyController.Initialize();
        m_RideIntro.Initialize(m_CurrentRide.CharacterData);
        m_SpeedBurst.Initialize(m_CurrentRide.CharacterData);
        m_LowEnergy.Initialize(m_CurrentRide.CharacterId, m_CurrentRide.CharacterData);
        m_WideScreenBars.Initialize(m_CurrentRide.IsFTUX);
        FrameUpdateVariables.FirstTimeInitialize();
    }

    // Part of a day (0 to 1) added to the biome's start of day. Changes with each ride, and each time a long ride has passed through all its biomes.
    float DayCycleOffset => ConfigurationLists.ReadStrings(CONFIG_KEY_HOURS).ToList() is { Count: > 0 } hours
        && DataParser.TryParseFloat(hours[(CustomSaveManager.Instance.NumRunsCompleted + CompletedLoops) % hours.Count], out float offset) ? offset : 0;

    int CompletedLoops => Math.Max(0, ZeroIndexedNbBiomesEncountered) / Math.Max(1, m_CurrentRide.BiomeEncounterOrder.Count);

    /// <summary>Returns the starting biome first, then repeats the ride's own order.</summary>
    public eBiomeId NextBiome()
    {
        if (m_BiomeEncounterCount < 0)
        {
            m_BiomeEncounterCount = 0;
            return RideDefinition.STARTING_BIOME;
        }
        var order = m_CurrentRide.BiomeEncounterOrder is { Count: > 0 } own ? own : eBiomeId.ALL;
        return order[m_BiomeEncounterCount++ % order.Count];
    }

    void LoadBiome(eBiomeId biomeId)
    {
        string asset = biomeId.Value.EnumToAssetName();
        Node? biomeNode = m_BiomeLoader.LoadAndAssignAssetAsChildren(asset, m_BiomeLoader.Node);
        m_CurrentBiome = biomeNode?.Get<Biome>();
        if (m_CurrentBiome == null)
        {
            Log.Error($"Cannot load the biome {biomeId.Value}. Trying the next one");
            Destroy(biomeNode);
            return;
        }
        VelmoraAnalyticsEvents.BiomesVisited.Add(asset);
        FrameUpdateVariables.CurrentBiomeId = m_CurrentBiome.Id;
        int count = m_EncounterCountByBiome[biomeId.Value] = m_EncounterCountByBiome.GetValueOrDefault(biomeId.Value) + 1;
        m_CurrentBiome.Initialize(count);
        m_SegmentManager.Initialize(m_CurrentBiome,
            SegmentSequencerManager.Instance.GetSegmentFrequencies(m_CurrentRide.CharacterId, ZeroIndexedNbBiomesEncountered), m_ExtraGuardianSpawner);
    }

    /// <summary>Returns the length in units of road.</summary>
    public static float GetBiomeLength(string biomeId)
    {
        float length = DataParser.GetSetting(CONFIG_KEY_MAX_DISTANCE_TO_COVER_FORMAT.Replace("{0}", biomeId),
            DEFAULT_MAX_DISTANCE_TO_COVER);
        return float.IsFinite(length) ? MathF.Max(length, MinBiomeLength) : DEFAULT_MAX_DISTANCE_TO_COVER;
    }

    void SetDustColorToPath()
    {
        foreach (var dust in m_PathDusts) (dust.StartColorMin, dust.StartColorMax) = m_CurrentBiome!.PathDustColor;
    }

    public void DestroyBiome()
    {
        m_Weather.Clean();                                                  // its colors belong to the old biome
        if (m_Terrain != null) m_Terrain.CleanMaterial();
        if (m_CurrentBiome == null) return;
        m_CurrentBiome.DestroyComponents();
        Destroy(m_CurrentBiome.Node);
        m_CurrentBiome = null;
    }
}
