using Vorel.ResourceLoader;
using Vorel.Types;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>A small group of props, composed anew each time: a few rocks with one cactus, or a ring of stones.</summary>
public sealed class PropPattern : Component, ITieredOptimization
{
    /// <summary>Both exclude their maximum.</summary>
    [Stored] public MinMaxInt m_Width = new(1, 2), m_Depth = new(1, 2);
    [Stored] public MinMaxInt m_AveragePropCount = new(1, 2);
    [Stored] public CustomSerializableDictionary.StringIntDictionary m_PropSpawnLimits = new();
    [Stored] public TieredOptimizationDictionaries.OptimizedFrequencies m_PropFrequencies = new();
    [Stored] public PropAssetParameters m_AssetParameters;

    readonly Dictionary<string, int> m_PropSpawnCounter = [];
    readonly List<string> m_LoaderKeys = [];
    FrequencyCalculator m_PropFrequency = null!;
    Loader? m_Loader;
    string?[,] m_Pattern = new string?[0, 0];

    public int MaxWidth => m_Width.Max;
    public int MaxDepth => m_Depth.Max;
    public Loader Loader => m_Loader ??= Node.Get<Loader>()!;
    public string?[,] Pattern => m_Pattern;
    public PropAssetParameters DefaultParameters => m_AssetParameters;
    public PropAssetParameters TempParameters { get; set; }
    public MinMaxInt OffsetRangeFromPathVertex { get; private set; }

    /// <summary>Patterns must not overlap, so the minimum distance is raised to the size of the largest one.</summary>
    public void Initialize(TerrainGenerator terrain, ref MinMaxInt patchDistance)
    {
        Optimize(this);
        OffsetRangeFromPathVertex = PropSceneryManager.ColumnsOf(m_AssetParameters, terrain);
        patchDistance.Min = Math.Max(patchDistance.Min, Math.Max(MaxDepth, MaxWidth));
    }

    /// <summary>Returns false if the random draw fails or the pattern does not fit beside the path.</summary>
    public bool CreatePattern(Coord2 pathVertex, Coord2 currentVertex)
    {
        float r = Rng.Value;
        if (r > 0 && r >= m_PropFrequency.CurrentProbability)
        {
            m_PropFrequency.IncrementCycle();
            return false;
        }
        int columns = m_Width.GetRandomValue(), rows = m_Depth.GetRandomValue();
        int path = pathVertex.x, from = currentVertex.x, to = from + columns, near = OffsetRangeFromPathVertex.Min, far = OffsetRangeFromPathVertex.Max;
        bool fitsLeft = from >= path - far && to <= path - near, fitsRight = from >= path + near && to <= path + far;
        if (!fitsLeft && !fitsRight) return false;
        m_PropFrequency.Reset();
        PopulatePattern(columns, rows);
        return true;
    }

    public void PopulatePattern(int nbCols, int nbRows)
    {
        m_PropSpawnCounter.Clear();
        foreach (string key in m_PropSpawnLimits.Keys) m_PropSpawnCounter[key] = 0;
        m_LoaderKeys.Clear();
        foreach (var asset in Loader.AssetPathList) m_LoaderKeys.Add(asset.Key);
        if (m_Pattern.Length == 0) m_Pattern = new string?[MaxWidth, MaxDepth];      // large enough for any size; unused cells stay empty
        Array.Clear(m_Pattern);
        m_PropFrequency.Reset();
        int count = m_AveragePropCount.GetRandomValue();
        float cells = nbCols * nbRows, fill = count / cells * (cells / (MaxWidth * MaxDepth));
        for (int i = 0; i < nbRows; i++)
            for (int j = 0; j < nbCols; j++)
                if (fill >= Rng.Value) m_Pattern[j, i] = GetRandomKey();
    }

    /// <summary>Returns an empty string once every key has reached its limit.</summary>
    public string GetRandomKey()
    {
        if (m_LoaderKeys.Count == 0) return "";
        string key = m_LoaderKeys[Rng.Range(0, m_LoaderKeys.Count)];
        if (m_PropSpawnCounter.TryGetValue(key, out int used))
        {
            m_PropSpawnCounter[key] = ++used;
            if (used >= m_PropSpawnLimits[key]) m_LoaderKeys.Remove(key);
        }
        return key;
    }

    static FrequencyCalculator CreatePropFrequencyCalculator(TieredOptimizationDictionaries.OptimizedFrequencies dictionary, eDeviceClass deviceClass)
    {
        if (dictionary.Count == 0) return new(0.1f, 10);
        var values = dictionary.GetFrequencyValues(deviceClass);
        return new(values.StartingProbability, values.NbCyclesUntilForced);
    }

    void SetTier(eDeviceClass deviceClass) => m_PropFrequency = CreatePropFrequencyCalculator(m_PropFrequencies, deviceClass);

    public void HighEndOptimization() => SetTier(eDeviceClass.HIGH_END);
    public void MidEndOptimization() => SetTier(eDeviceClass.MID_END);
    public void LowEndOptimization() => SetTier(eDeviceClass.LOW_END);
    public void LowEndAndroidOptimization() => SetTier(eDeviceClass.LOW_END);
}
