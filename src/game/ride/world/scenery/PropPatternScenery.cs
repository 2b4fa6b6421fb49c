using Vorel.Types;

namespace Velmora;

/// <summary>Places patterns beside the path, at some distance from each other, and fills them in as their rows appear.</summary>
public sealed class PropPatternScenery : PropSceneryManager
{
    [Stored] public BatchControllerDrawingLimit m_PropPatternDrawingLimit;

    /// <summary>In grid units; squared after initialization.</summary>
    [Stored] public MinMaxInt m_DistanceBetweenPatches;

    readonly List<PropPattern> m_PropPatterns = [];
    readonly Dictionary<Coord2, (string key, PropPattern pattern)> m_PropDictionary = [];
    readonly List<Coord2> m_PatternCoords = [];

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        Node.FindAll(m_PropPatterns);
        base.Initialize(terrain, sculptor);
        foreach (var pattern in m_PropPatterns) pattern.Initialize(terrain, ref m_DistanceBetweenPatches);
        int near = m_DistanceBetweenPatches.Min, far = Math.Max(near, m_DistanceBetweenPatches.Max);
        m_DistanceBetweenPatches = new(near * near, far * far);
    }

    protected override void CreateBatchAnchors()
    {
        base.CreateBatchAnchors();
        foreach (var pattern in m_PropPatterns) CreateBatchAnchors(pattern.Loader, m_PropPatternDrawingLimit);
    }

    protected override void CreateAdditionalProps(Coord2 pathVertex, Coord2 nextPathVertex, Coord2 lastPropVertex)
    {
        foreach (var pattern in m_PropPatterns) pattern.TempParameters = SetPropAssetParamsForRow(pattern.DefaultParameters, pathVertex, nextPathVertex);
        for (int c = 0; c < m_Terrain.MeshWidth; c++)
        {
            var cell = new Coord2(c, pathVertex.y);
            if (m_PropDictionary.Remove(cell, out var pending))
            {
                AssignPropToPosition(SetPropAssetParamsForRow(pending.pattern.TempParameters, pathVertex, nextPathVertex), cell, pending.key, true);
                m_HasSpawnedScenery = true;
            }
            if (m_PropPatterns.Count > 0 && CanPlacePropPattern(cell)) TryPatterns(pathVertex, cell);
        }
    }

    void TryPatterns(Coord2 pathVertex, Coord2 cell)
    {
        int start = Rng.Range(0, m_PropPatterns.Count);
        for (int j = 0; j < m_PropPatterns.Count; j++)
        {
            var pattern = m_PropPatterns[(start + j) % m_PropPatterns.Count];
            if (!pattern.CreatePattern(pathVertex, cell)) continue;
            m_PatternCoords.Add(cell);
            AddPropCoords(cell, pattern);
            return;
        }
    }

    public bool CanPlacePropPattern(Coord2 vertex)
    {
        int minSqrDistance = Rng.Range(m_DistanceBetweenPatches.Min, m_DistanceBetweenPatches.Max);
        foreach (var origin in m_PatternCoords)
            if ((vertex - origin).sqrMagnitude < minSqrDistance) return false;
        return true;
    }

    /// <summary>Stores the pattern's cells until their rows appear. The first pattern to claim a cell keeps it.</summary>
    public void AddPropCoords(Coord2 origin, PropPattern pattern)
    {
        for (int i = 0; i < pattern.Pattern.GetLength(1); i++)
            for (int j = 0; j < pattern.Pattern.GetLength(0); j++)
                if (pattern.Pattern[j, i] is { Length: > 0 } key) m_PropDictionary.TryAdd(origin + new Coord2(j, i), (key, pattern));
    }

    public override void ConsolidateScenery()
    {
        base.ConsolidateScenery();
        m_PatternCoords.Clear();
        m_PropDictionary.Clear();
    }
}
