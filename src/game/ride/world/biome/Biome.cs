using Vorel.Types;

namespace Velmora;

/// <summary>What a biome brings to the ride: terrain, scenery, monuments, dust, and the segments it excludes.</summary>
public sealed partial class Biome : Component
{
    const string CONFIG_SIDE_SCROLLING_MONUMENT_CHANCE = "SideScrollingMonumentChance";
    const string ON = "ON";
    const string OFF = "OFF";
    const float HORIZON_SMOOTHING_RATE = 1.5f;

    public static readonly MinMaxInt PATH_SPAWN_OFFSET_RANGE = new(3, 5);

    // Kept across rides: a monument that did not appear becomes more likely each time.
    static readonly Dictionary<eBiomeId, float> m_HorizonMonumentProbabilities = [];

    static Biome() => Statics.OnReset(m_HorizonMonumentProbabilities.Clear);

    [Stored] public string m_BiomeId = "";
    [Stored] public Material? m_TerrainMat;
    [Stored] public Gradient? m_PathDustColorMin, m_PathDustColorMax;
    [Stored] public List<SceneryManager> m_Scenery = [], m_Special = [];
    [Stored] public bool m_ExcludeChasms, m_ExcludeDropoffs, m_ExcludeHillslides;
    [Stored] public Node? m_MonumentAnchor;
    [Stored] public SideMonumentController m_LeftMonuments = new(), m_RightMonuments = new();
    [Stored] public bool m_SpawnOnBuffer = true;
    [Stored] public Vector3 m_InitialScale = Vector3.One;

    BiomeData m_Data = null!;
    TerrainGenerator? m_Terrain;
    TerrainSculptor? m_Sculptor;
    float m_SideScrollingChance;
    readonly HashSet<string> m_SegmentExlusions = [];

    public new eBiomeId Id => m_BiomeId;
    public Topography Topography => m_Data.TopographyValues;
    public PathDeviation DeviationValues => m_Data.DeviationValues;
    public IReadOnlyDictionary<string, WeatherFrequency> WeatherValues => m_Data.WeatherValues;
    public Material? TerrainMaterial => m_TerrainMat;
    public PathMeshGenerator? PathMesh => m_Sculptor?.PathMesh;
    public Vector3 MaxHeightPerChannel => PathMesh?.MaxHeightPerChannel ?? Vector3.Zero;
    public Vector3 MaxDepthPerChannel => PathMesh?.MaxDepthPerChannel ?? Vector3.Zero;

    /// <summary>Color range of the dust under the hooves.</summary>
    public (Gradient? min, Gradient? max) PathDustColor => (m_PathDustColorMin, m_PathDustColorMax);

    /// <summary>encounterCount: how often this ride has reached the biome, including this time.</summary>
    public void Initialize(int encounterCount)
    {
        m_Data = BiomeManager.Instance.GetBiomeData(Id);
        RollHorizonMonument();
        StartSceneryEvents(encounterCount);
        m_Sculptor = Node.Find<TerrainSculptor>(includeInactive: true);
        m_SideScrollingChance = DataParser.GetSetting(CONFIG_SIDE_SCROLLING_MONUMENT_CHANCE, 0);
        m_SegmentExlusions.Clear();
        foreach (var segment in SegmentManager.Instance.Segments)
            if ((m_ExcludeChasms && segment.HasChasms) || (m_ExcludeDropoffs && segment.HasDropoffs) || (m_ExcludeHillslides && segment.HasHillslides))
                m_SegmentExlusions.Add(segment.SegmentId);
    }

    void RollHorizonMonument()
    {
        var chance = m_Data.HorizonMonument;
        m_HorizonMonumentProbabilities.TryAdd(Id, chance.CurrentProbability);
        chance.CurrentProbability = m_HorizonMonumentProbabilities[Id];
        if (Rng.Value > chance.CurrentProbability)
        {
            if (m_MonumentAnchor != null) m_MonumentAnchor.Active = false;
            chance.IncrementCycle();
        }
        else chance.Reset();
        m_HorizonMonumentProbabilities[Id] = chance.CurrentProbability;
    }

    public void InitializeComponents(TerrainGenerator terrain)
    {
        m_Terrain = terrain;
        if (m_Sculptor != null)
        {
            m_Sculptor.Initialize(terrain);
            foreach (var scenery in m_Scenery) scenery.Initialize(terrain, m_Sculptor);
            foreach (var scenery in m_Special) scenery.Initialize(terrain, m_Sculptor);
        }
        ShowScenery();
        m_LeftMonuments.Initialize(terrain.LeftSpawnPoint);
        m_RightMonuments.Initialize(terrain.RightSpawnPoint);
    }

    void ShowScenery()
    {
        foreach (var scenery in m_Scenery) scenery.IsAppearing = !IsTunnelMonumentActive;
        foreach (var scenery in m_Special) scenery.IsAppearing = IsTunnelMonumentActive;
    }

    public void UpdateComponents()
    {
        m_TunnelSceneryTimer.Update();
        m_SideMonumentTimer.Update();
        foreach (var scenery in m_Scenery) scenery.UpdateBatches();
        foreach (var scenery in m_Special) scenery.UpdateBatches();
        ShowScenery();
        if (m_MonumentAnchor != null)
        {
            // Stays at a constant distance, so it is never reached. Its base stays behind the terrain, even where the road ahead descends.
            var position = m_MonumentAnchor.Position + FrameUpdateVariables.TransversalMovement;
            var heights = FrameUpdateVariables.WorldElevations;
            float here = FrameUpdateVariables.CenteredWorldElevation, there = heights.Count > 0 ? MathF.Min(heights[^1], here) : here;
            m_MonumentAnchor.Position = position with { Y = Maths.Lerp(position.Y, there, MathF.Min(Time.Delta * HORIZON_SMOOTHING_RATE, 1)) };
        }
        m_LeftMonuments.Update();
        m_RightMonuments.Update();
        UpdateSideScrollingMonument();
    }

    /// <summary>Called after the terrain has followed the rider, so that what stands on it does not lag a frame behind.</summary>
    public void ConsolidateScenery()
    {
        if (m_Terrain != null)
        {
            m_LeftMonuments.SnapToGround(m_Terrain);
            m_RightMonuments.SnapToGround(m_Terrain);
        }
        foreach (var scenery in m_Scenery) scenery.ConsolidateScenery();
        foreach (var scenery in m_Special) scenery.ConsolidateScenery();
    }

    public void DestroyComponents()
    {
        foreach (var scenery in m_Scenery) scenery.DestroyScenery();
        foreach (var scenery in m_Special) scenery.DestroyScenery();
        if (m_Sculptor != null) m_Sculptor.Kill();
        if (m_TerrainMat != null) Resources.Unload(m_TerrainMat);
    }

    public bool IsExcludedBiomeSegment(string segmentId) => m_SegmentExlusions.Contains(segmentId);
}
