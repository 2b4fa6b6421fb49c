using Vorel.ResourceLoader;
using static Velmora.TieredOptimizationDictionaries;
using static Velmora.TieredOptimizationHelper;

namespace Velmora.Stage;

/// <summary>Plants the scenery of a biome. Each method adds a scenery manager with its own batches. With IsSpecial, it only appears in tunnels.</summary>
sealed class SceneryBuilder(BiomeLook look, Node root, Biome biome)
{
    const string FadingShader = "Velmora/Plants Fading";

    public bool IsSpecial { get; set; }

    /// <summary>Distance ahead of the rider beyond which nothing is planted yet; -1 = as far as the terrain reaches.</summary>
    public float PlantingDistance { get; set; } = -1;

    T AddLayer<T>(string name, float viewDistance, float fadeDistance) where T : SceneryManager, new()
    {
        var node = new Node(name, root);
        var materials = node.Add<SceneryMaterialsManager>();
        node.Add<SceneryRendererCollection>().m_UseAdditiveColor = true;
        var manager = node.Add<T>();
        manager.m_MaterialsManager = materials;
        manager.m_DefaultDrawingLimit = new(viewDistance, fadeDistance, FadingShader);
        manager.m_FadeInSpeed = 8;
        manager.m_FurthestGenerationPoint = PlantingDistance;
        if (IsSpecial)
        {
            manager.m_VisibilityRatio = 0;
            manager.m_FadeOutSpeed = 1;
        }          // all other layers stay visible beside a special one, unless their m_FadeOutSpeed is set
        (IsSpecial ? biome.m_Special : biome.m_Scenery).Add(manager);
        return manager;
    }

    public Loader AddLoader(Node node, params string[] props)
    {
        var loader = node.GetOrAdd<Loader>();
        foreach (string prop in props) loader.AssetPathList.Add(new(prop, look.PropPathOf(prop)));
        return loader;
    }

    static void SetFrequency(PropSceneryManager manager, float spacing, float chance, int cyclesUntilForced)
    {
        manager.m_PropFrequencies = Frequencies(chance, cyclesUntilForced);
        manager.m_OptimizedPropDistances.Fill((eDeviceClass.HIGH_END, spacing),
            (eDeviceClass.MID_END, spacing * 1.1f), (eDeviceClass.LOW_END, spacing * 1.2f), (eDeviceClass.LOW_END_ANDROID, spacing * 1.25f));
    }

    public static OptimizedFrequencies Frequencies(float chance, int cyclesUntilForced)
    {
        var table = new OptimizedFrequencies();
        float lowEndRatio = chance < 1 ? 0.8f : 1, midEndRatio = chance < 1 ? 0.9f : 1;  // chance 1 is for fences, which have no gaps
        int extraCycles = chance < 1 ? 1 : 0;
        table.Fill((eDeviceClass.HIGH_END, new(chance, cyclesUntilForced)), (eDeviceClass.MID_END, new(chance * midEndRatio, cyclesUntilForced)),
            (eDeviceClass.LOW_END, new(chance * lowEndRatio, cyclesUntilForced + extraCycles)),
            (eDeviceClass.LOW_END_ANDROID, new(chance * lowEndRatio, cyclesUntilForced + extraCycles)));
        return table;
    }

    /// <summary>Limits props to a range of distances from the middle of the road. Those that would stand nearer are left out.</summary>
    public static PropAssetParameters OffsetRange(float minOffset, float maxOffset) =>
        new() { m_MinOffset = new(minOffset, true, true), m_MaxOffset = new(maxOffset, false, false) };

    /// <summary>Large props in a band beside the road, every so many units. The two sides are turned in opposite directions.</summary>
    public void AddForest(string name, float minOffset, float maxOffset, float spacing, float chance, float viewDistance, params string[] props) =>
        AddForest<ForestScenery>(name, minOffset, maxOffset, spacing, chance, viewDistance, props);

    /// <summary>Rare props close to the road, as something to look forward to.</summary>
    public void AddLandmarks(string name, float minOffset, float maxOffset, float viewDistance, params string[] props) =>
        AddForest<ForestScenery>(name, minOffset, maxOffset, 9, 0.01f, viewDistance, props).m_PropFrequencies = Frequencies(0.01f, 80);

    /// <summary>A forest with undergrowth in a band of its own.</summary>
    public void AddForest(string name, float minOffset, float maxOffset, float spacing,
        float chance, float viewDistance, string[] props, float smallMinOffset, float smallMaxOffset, float smallChance, params string[] smallProps)
    {
        var manager = AddForest<ExtendedForestScenery>(name, minOffset, maxOffset, spacing, chance, viewDistance, props);
        manager.m_SmallPropLoader = AddLoader(new Node("Small", manager.Node), smallProps);
        manager.m_SmallPropParameters = OffsetRange(smallMinOffset, smallMaxOffset);
        manager.m_SmallPropFrequencies = Frequencies(smallChance, 12);
    }

    T AddForest<T>(string name, float minOffset, float maxOffset, float spacing, float chance, float viewDistance, string[] props) where T : ForestScenery, new()
    {
        var manager = AddLayer<T>(name, viewDistance, 40);
        manager.m_DefaultLoader = AddLoader(manager.Node, props);
        manager.m_PropAssetParameters = OffsetRange(minOffset, maxOffset);
        manager.m_BatchSizeLimit = 24;
        manager.m_BatchLimitRatio = 0.04f;
        manager.m_LodDistance = minOffset < 24 ? look.LodDistance : 60;
        if (minOffset < 20 && !IsSpecial) manager.m_FadeOutSpeed = manager.m_FadeInSpeed;     // makes room where something special grows
        SetFrequency(manager, spacing, chance, 3);
        return manager;
    }

    /// <summary>Small props, nearer and closer together.</summary>
    public PropSceneryManager AddLayer(string name, float minOffset, float maxOffset, float spacing, float chance, float viewDistance, params string[] props)
    {
        var manager = AddLayer<PropSceneryManager>(name, viewDistance, 22);
        manager.m_DefaultLoader = AddLoader(manager.Node, props);
        manager.m_PropAssetParameters = OffsetRange(minOffset, maxOffset);
        manager.m_BatchSizeLimit = 40;
        manager.m_BatchLimitRatio = 0.03f;
        manager.m_LodDistance = 18;
        SetFrequency(manager, spacing, chance, 3);
        return manager;
    }

    /// <summary>Fields of flowers: trees at random, and every cell near the road filled.</summary>
    public FlowerFieldsScenery AddFlowerFields(string name, float minOffset, float maxOffset, float alternateDistance, float viewDistance, string[] trees,
        string[] groundCover, params Coord2[][] patches)
    {
        var manager = AddLayer<FlowerFieldsScenery>(name, 200, 40);
        manager.m_DefaultLoader = AddLoader(manager.Node, trees);
        manager.m_PropAssetParameters = OffsetRange(15, 90);
        SetFrequency(manager, 22, 0.35f, 4);
        manager.m_GroundCoverLoader = AddLoader(new Node("Cover", manager.Node), groundCover);
        manager.m_GroundCoverDrawingLimit = new(viewDistance, 24, FadingShader);
        manager.m_GroundCoverAssetParameters = new() { m_MinOffset = new(minOffset, true, true), m_MaxOffset = new(maxOffset, false, false) };
        manager.m_DistanceToStartAlternatePatch = alternateDistance;
        manager.m_MinUnitsBetweenPatches = 2;
        manager.m_BatchSizeLimit = 60;
        manager.m_BatchLimitRatio = 0.06f;
        manager.m_LodDistance = look.LodDistance;
        foreach (var patch in patches) manager.m_Patterns.Add(new() { m_Pattern = [.. patch] });
        return manager;
    }

    /// <summary>A layer along both edges of the road.</summary>
    public PathEdgeSceneryManager AddRoadEdge(string name, float viewDistance, params (string[] props, float offset, bool followsPath, float chance)[] layers)
    {
        for (int i = 0; i < layers.Length; i++)
            if (!layers[i].followsPath) layers[i].props = [.. layers[i].props.Select(prop => prop + "AtEdge")];
        var manager = AddLayer<PathEdgeSceneryManager>(name, viewDistance, 26);
        manager.m_DefaultLoader = AddLoader(manager.Node, [.. layers.SelectMany(layer => layer.props).Distinct()]);
        manager.m_DefaultParameters = new() { m_MaxOffset = new(6.5f, false, false) };
        manager.m_BatchSizeLimit = 10;
        manager.m_BatchLimitRatio = 0.08f;
        manager.m_LodDistance = 18;
        foreach (var (props, offset, followsPath, chance) in layers)
            manager.m_PropLayers.Add(new() { m_PropIds = [.. props], m_LayerOffset = offset,
                m_FollowPathAngle = followsPath, m_RotationAngle = 0, m_Frequency = Frequencies(chance, chance >= 1 ? 1 : 4) });
        return manager;
    }

    /// <summary>Sets the props that stand where the edge begins again, after it has made room for something special.</summary>
    public void SetFirstProps(PathEdgeSceneryManager edge, string left, string right)
    {
        AddLoader(edge.Node, left, right);
        edge.m_FirstPropLeft = left;
        edge.m_FirstPropRight = right;
        edge.m_FadeOutSpeed = edge.m_FadeInSpeed;
    }

    /// <summary>Low props on the road itself.</summary>
    public void AddRoadPlants(string name, float viewDistance, string prop)
    {
        var manager = AddLayer<FlowerFieldPathGrass>(name, viewDistance, 16);
        manager.m_DefaultLoader = AddLoader(manager.Node, prop + "AtEdge");
        manager.m_BatchSizeLimit = 50;
        manager.m_BatchLimitRatio = 0.06f;
    }

    /// <summary>Small, randomly composed groups of props.</summary>
    public PropPatternScenery AddPatterns(string name, float minOffset, float maxOffset,
        float viewDistance, params (string[] props, int averageWidth, int averageDepth, int count, float chance)[] patterns)
    {
        var manager = AddLayer<PropPatternScenery>(name, viewDistance, 40);
        manager.m_DefaultLoader = AddLoader(manager.Node);
        manager.m_PropAssetParameters = OffsetRange(minOffset, maxOffset);
        manager.m_PropPatternDrawingLimit = new(viewDistance, 40, FadingShader);
        manager.m_DistanceBetweenPatches = new(4, 6);
        manager.m_BatchSizeLimit = 24;
        manager.m_BatchLimitRatio = 0.10f;
        SetFrequency(manager, 400, 0.01f, 100);
        foreach (var (props, width, depth, count, chance) in patterns)
        {
            var node = new Node("Pattern", manager.Node);
            AddLoader(node, props);
            var pattern = node.Add<PropPattern>();
            pattern.m_Width = new(Math.Max(1, width - 1), width + 1);
            pattern.m_Depth = new(Math.Max(1, depth - 1), depth + 1);
            pattern.m_AveragePropCount = new(count, count + 2);
            pattern.m_AssetParameters = OffsetRange(minOffset, maxOffset);
            pattern.m_PropFrequencies = Frequencies(chance, 40);
        }
        return manager;
    }
}
