using System.Globalization;
using Vorel.ResourceLoader;
using Vorel.Types;

namespace Velmora;

/// <summary>Places trees and, in every cell near the path, grass or a flower of the
/// local patch. Farther away, cheaper patch meshes replace the flowers.</summary>
public sealed class FlowerFieldsScenery : PropSceneryManager
{
    const string GRASS_PROP_ID = "FF_Grass";
    const int NB_PATCH_VARIATIONS = 3;
    const string RED_PATCH_KEY_FORMAT = "FF_PatchRed0{0}";
    const string YELLOW_PATCH_KEY_FORMAT = "FF_PatchYellow0{0}";

    static readonly string[][] FLOWER_KEY_GROUPS = [["FF_Flower01"], ["FF_Flower02", "FF_Flower03"], ["FF_Flower04"]];

    static readonly Dictionary<string, string[]> FLOWER_TO_PATCH_KEY = new()
    {
        ["FF_Flower01"] = Variations(YELLOW_PATCH_KEY_FORMAT), ["FF_Flower02"] = Variations(RED_PATCH_KEY_FORMAT),
        ["FF_Flower03"] = Variations(RED_PATCH_KEY_FORMAT), ["FF_Flower04"] = Variations(YELLOW_PATCH_KEY_FORMAT),
    };

    static string[] Variations(string format) =>
        [.. Enumerable.Range(1, NB_PATCH_VARIATIONS).Select(i => string.Format(CultureInfo.InvariantCulture, format, i))];

    /// <summary>The cells of a patch, relative to its origin.</summary>
    [Record]
    public struct FlowerPattern
    {
        [Stored] public List<Coord2> m_Pattern;
    }

    [Stored] public Loader m_GroundCoverLoader = null!;
    [Stored] public BatchControllerDrawingLimit m_GroundCoverDrawingLimit;
    [Stored] public PropAssetParameters m_GroundCoverAssetParameters;
    [Stored] public float m_DistanceToStartAlternatePatch = 20;
    [Stored] public List<FlowerPattern> m_Patterns = [];
    [Stored] public int m_MinUnitsBetweenPatches = 4;
    [Stored] public bool m_SpawnGrass = true;

    readonly Dictionary<Coord2, string> m_CurrentFlowerPatches = [];
    readonly List<Coord2> m_FlowerPatchOrigins = [];
    FrequencyCalculator m_FlowerPatchFrequency = new(0.01f, 12);

    public MinMaxInt GroundCoverOffsetRange { get; private set; }
    public int DistanceToStartAlternatePatch { get; private set; }

    public override void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        base.Initialize(terrain, sculptor);
        m_GroundCoverAssetParameters.Initialize();
        float unit = terrain.MeshUnitLength;
        GroundCoverOffsetRange = new((int)MathF.Floor(m_GroundCoverAssetParameters.MinOffset.Distance / unit),
            (int)MathF.Floor(m_GroundCoverAssetParameters.MaxOffset.Distance / unit));
        DistanceToStartAlternatePatch = (int)MathF.Floor(m_DistanceToStartAlternatePatch / unit);
    }

    protected override void CreateBatchAnchors()
    {
        base.CreateBatchAnchors();
        CreateBatchAnchors(m_GroundCoverLoader, m_GroundCoverDrawingLimit);
    }

    protected override PropAssetManager? FetchProp(string propId, ref Coord2 coordOffset)
    {
        if (string.IsNullOrEmpty(propId)) return base.FetchProp(propId, ref coordOffset);
        float r = Rng.Value;
        return r != 0 && r <= VisibilityProbability ? FetchProp(propId) : null;
    }

    protected override void CreateAdditionalProps(Coord2 pathVertex, Coord2 nextPathVertex, Coord2 lastPropVertex)
    {
        int near = GroundCoverOffsetRange.Min, far = GroundCoverOffsetRange.Max;
        var parameters = SetPropAssetParamsForRow(m_GroundCoverAssetParameters, pathVertex, nextPathVertex);
        int end = Math.Min(m_Terrain.MeshWidth - 1, pathVertex.x + far);
        for (int c = Math.Max(0, pathVertex.x - far); c < end; c++)
        {
            var cell = new Coord2(c, pathVertex.y);
            RollPatch(cell);
            if (c >= pathVertex.x - near && c < pathVertex.x + near) continue;
            if (m_CurrentFlowerPatches.Remove(cell, out string? flower))
            {
                bool isFar = c < pathVertex.x - DistanceToStartAlternatePatch || c >= pathVertex.x + DistanceToStartAlternatePatch;
                if (isFar && FLOWER_TO_PATCH_KEY.TryGetValue(flower, out string[]? patches)) flower = patches[Rng.Range(0, patches.Length)];
                AssignPropToPosition(parameters, cell, flower, false);
            }
            else if (m_SpawnGrass) AssignPropToPosition(parameters, cell, GRASS_PROP_ID, false);
            m_HasSpawnedScenery = true;
        }
    }

    void RollPatch(Coord2 cell)
    {
        if (!m_FlowerPatchFrequency.IsForced && m_FlowerPatchFrequency.CurrentProbability >= Rng.Value)
        {
            m_FlowerPatchFrequency.IncrementCycle();
            return;
        }
        foreach (var origin in m_FlowerPatchOrigins)
            if (Coord2.Distance(origin, cell) <= m_MinUnitsBetweenPatches) return;
        AddPatternVertices(cell, Rng.Range(0, m_Patterns.Count));
        m_FlowerPatchFrequency.Reset();
    }

    /// <summary>Adds a patch of one kind of flower, or of two that go together.</summary>
    public void AddPatternVertices(Coord2 origin, int patternIndex)
    {
        if (patternIndex >= m_Patterns.Count) return;
        m_FlowerPatchOrigins.Add(origin);
        string[] group = FLOWER_KEY_GROUPS[Rng.Range(0, FLOWER_KEY_GROUPS.Length)];
        foreach (var offset in m_Patterns[patternIndex].m_Pattern) m_CurrentFlowerPatches.TryAdd(origin + offset, group[Rng.Range(0, group.Length)]);
    }

    public override void ConsolidateScenery()
    {
        base.ConsolidateScenery();
        m_FlowerPatchOrigins.Clear();
        m_CurrentFlowerPatches.Clear();
    }

    public override void LowEndOptimization()
    {
        base.LowEndOptimization();
        m_SpawnGrass = false;
        m_FlowerPatchFrequency = new(0.1f, 8);
    }
}
