using Vorel.ResourceLoader;
using static Velmora.TieredOptimizationDictionaries;
using static Velmora.TieredOptimizationHelper;

namespace Velmora.Stage;

/// <summary>Plants the scenery of a biome. Each method adds a scenery manager with its own batches. With IsSpecial, it only appears in tunnels.</summary>
sealed class SceneryBuilder(BiomeLook look, Node root, Biome biome)
{
    const string Fading = "Velmora/Plants Fading";

    public bool IsSpecial { get; set; }

    T AddLayer<T>(string name, float viewDistance, float fade) where T : SceneryManager, new()
    {
        var node = new Node(name, root);
        var materials = node.Add<SceneryMaterialsManager>();
        node.Add<SceneryRendererCollection>().m_UseAdditiveColor = true;
        var bed = node.Add<T>();
        bed.m_MaterialsManager = materials;
        bed.m_DefaultDrawingLimit = new(viewDistance, fade, Fading);
        bed.m_FadeInSpeed = 8;
        if (IsSpecial)
        {
            bed.m_VisibilityRatio = 0;
            bed.m_FadeOutSpeed = 1;
        }          // all other layers stay visible beside a special one, unless their m_FadeOutSpeed is set
        (IsSpecial ? biome.m_Special : biome.m_Scenery).Add(bed);
        return bed;
    }

    public Loader AddLoader(Node node, params string[] things)
    {
        var loader = node.GetOrAdd<Loader>();
        foreach (string thing in things) loader.AssetPathList.Add(new(thing, look.PathOf(thing)));
        return loader;
    }

    static void SetFrequency(PropSceneryManager bed, float every, float chance, int forced)
    {
        bed.m_PropFrequencies = Frequencies(chance, forced);
        bed.m_OptimizedPropDistances.Fill((eDeviceClass.HIGH_END, every),
            (eDeviceClass.MID_END, every * 1.1f), (eDeviceClass.LOW_END, every * 1.2f), (eDeviceClass.LOW_END_ANDROID, every * 1.25f));
    }

    public static OptimizedFrequencies Frequencies(float chance, int forced)
    {
        var table = new OptimizedFrequencies();
        float fewer = chance < 1 ? 0.8f : 1, some = chance < 1 ? 0.9f : 1;            // chance 1 is for fences, which have no gaps
        int later = chance < 1 ? 1 : 0;
        table.Fill((eDeviceClass.HIGH_END, new(chance, forced)), (eDeviceClass.MID_END, new(chance * some, forced)),
            (eDeviceClass.LOW_END, new(chance * fewer, forced + later)),
            (eDeviceClass.LOW_END_ANDROID, new(chance * fewer, forced + later)));
        return table;
    }

    /// <summary>Limits props to a range of distances from the middle of the road. Those that would stand nearer are left out.</summary>
    public static PropAssetParameters OffsetRange(float from, float to) =>
        new() { m_MinOffset = new(from, true, true), m_MaxOffset = new(to, false, false) };

    /// <summary>Large props in a band beside the road, every so many units. The two sides are turned in opposite directions.</summary>
    public void AddForest(string name, float from, float to, float every, float chance, float viewDistance, params string[] things) =>
        AddForest<ForestScenery>(name, from, to, every, chance, viewDistance, things);

    /// <summary>Rare props close to the road, as something to look forward to.</summary>
    public void AddLandmarks(string name, float from, float to, float viewDistance, params string[] things) =>
        AddForest<ForestScenery>(name, from, to, 9, 0.01f, viewDistance, things).m_PropFrequencies = Frequencies(0.01f, 80);

    /// <summary>A forest with undergrowth in a band of its own.</summary>
    public void AddForest(string name, float from, float to, float every,
        float chance, float viewDistance, string[] things, float smallFrom, float smallTo, float smallChance, params string[] small)
    {
        var bed = AddForest<ExtendedForestScenery>(name, from, to, every, chance, viewDistance, things);
        bed.m_SmallPropLoader = AddLoader(new Node("Small", bed.Node), small);
        bed.m_SmallPropParameters = OffsetRange(smallFrom, smallTo);
        bed.m_SmallPropFrequencies = Frequencies(smallChance, 12);
    }

    T AddForest<T>(string name, float from, float to, float every, float chance, float viewDistance, string[] things) where T : ForestScenery, new()
    {
        var bed = AddLayer<T>(name, viewDistance, 40);
        bed.m_DefaultLoader = AddLoader(bed.Node, things);
        bed.m_PropAssetParameters = OffsetRange(from, to);
        bed.m_BatchSizeLimit = 24;
        bed.m_BatchLimitRatio = 0.04f;
        bed.m_LodDistance = from < 24 ? look.LodDistance : 60;
        if (from < 20) bed.m_FadeOutSpeed = 1;                                         // makes room where something special grows
        SetFrequency(bed, every, chance, 3);
        return bed;
    }

    /// <summary>Small props, nearer and closer together.</summary>
    public PropSceneryManager AddLayer(string name, float from, float to, float every, float chance, float viewDistance, params string[] things)
    {
        var bed = AddLayer<PropSceneryManager>(name, viewDistance, 22);
        bed.m_DefaultLoader = AddLoader(bed.Node, things);
        bed.m_PropAssetParameters = OffsetRange(from, to);
        bed.m_BatchSizeLimit = 40;
        bed.m_BatchLimitRatio = 0.03f;
        bed.m_LodDistance = 18;
        SetFrequency(bed, every, chance, 3);
        return bed;
    }

    /// <summary>Fields of flowers: trees at random, and every cell near the road filled.</summary>
    public FlowerFieldsScenery AddFlowerFields(string name, float from, float to, float alternate, float viewDistance, string[] trees, string[] cover, params Coord2[][] patches)
    {
        var bed = AddLayer<FlowerFieldsScenery>(name, 230, 40);
        bed.m_DefaultLoader = AddLoader(bed.Node, trees);
        bed.m_PropAssetParameters = OffsetRange(15, 90);
        SetFrequency(bed, 22, 0.35f, 4);
        bed.m_GroundCoverLoader = AddLoader(new Node("Cover", bed.Node), cover);
        bed.m_GroundCoverDrawingLimit = new(viewDistance, 24, Fading);
        bed.m_GroundCoverAssetParameters = new() { m_MinOffset = new(from, true, true), m_MaxOffset = new(to, false, false) };
        bed.m_DistanceToStartAlternatePatch = alternate;
        bed.m_MinUnitsBetweenPatches = 2;
        bed.m_BatchSizeLimit = 60;
        bed.m_BatchLimitRatio = 0.06f;
        bed.m_LodDistance = look.LodDistance;
        foreach (var patch in patches) bed.m_Patterns.Add(new() { m_Pattern = [.. patch] });
        return bed;
    }

    /// <summary>A layer along both edges of the road.</summary>
    public PathEdgeSceneryManager AddRoadEdge(string name, float viewDistance, params (string[] things, float aside, bool follows, float chance)[] layers)
    {
        for (int i = 0; i < layers.Length; i++)
            if (!layers[i].follows) layers[i].things = [.. layers[i].things.Select(thing => thing + "AtEdge")];
        var bed = AddLayer<PathEdgeSceneryManager>(name, viewDistance, 26);
        bed.m_DefaultLoader = AddLoader(bed.Node, [.. layers.SelectMany(layer => layer.things).Distinct()]);
        bed.m_DefaultParameters = new() { m_MaxOffset = new(6.5f, false, false) };
        bed.m_BatchSizeLimit = 10;
        bed.m_BatchLimitRatio = 0.08f;
        bed.m_LodDistance = 18;
        foreach (var (things, aside, follows, chance) in layers)
            bed.m_PropLayers.Add(new() { m_PropIds = [.. things], m_LayerOffset = aside,
                m_FollowPathAngle = follows, m_RotationAngle = 0, m_Frequency = Frequencies(chance, chance >= 1 ? 1 : 4) });
        return bed;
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
    public void AddRoadPlants(string name, float viewDistance, string thing)
    {
        var bed = AddLayer<FlowerFieldPathGrass>(name, viewDistance, 16);
        bed.m_DefaultLoader = AddLoader(bed.Node, thing + "AtEdge");
        bed.m_BatchSizeLimit = 50;
        bed.m_BatchLimitRatio = 0.06f;
    }

    /// <summary>Small, randomly composed groups of props.</summary>
    public PropPatternScenery AddPatterns(string name, float from, float to,
        float viewDistance, params (string[] things, int wide, int deep, int count, float chance)[] patterns)
    {
        var bed = AddLayer<PropPatternScenery>(name, viewDistance, 40);
        bed.m_DefaultLoader = AddLoader(bed.Node);
        bed.m_PropAssetParameters = OffsetRange(from, to);
        bed.m_PropPatternDrawingLimit = new(viewDistance, 40, Fading);
        bed.m_DistanceBetweenPatches = new(4, 6);
        bed.m_BatchSizeLimit = 24;
        bed.m_BatchLimitRatio = 0.10f;
        SetFrequency(bed, 400, 0.01f, 100);
        foreach (var (things, width, depth, count, chance) in patterns)
        {
            var node = new Node("Pattern", bed.Node);
            AddLoader(node, things);
            var pattern = node.Add<PropPattern>();
            pattern.m_Width = new(Math.Max(1, width - 1), width + 1);
            pattern.m_Depth = new(Math.Max(1, depth - 1), depth + 1);
            pattern.m_AveragePropCount = new(count, count + 2);
            pattern.m_AssetParameters = OffsetRange(from, to);
            pattern.m_PropFrequencies = Frequencies(chance, 40);
        }
        return bed;
    }
}
