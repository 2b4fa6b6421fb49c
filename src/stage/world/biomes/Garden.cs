using Vorel.ResourceLoader;
using static Velmora.TieredOptimizationDictionaries;
using static Velmora.TieredOptimizationHelper;

namespace Velmora.Stage;

/// <summary>Plants the scenery of a biome: each method is one bed, a scenery manager with its own batches.</summary>
sealed class Garden(BiomeLook look, Node root, Biome biome)
{
    const string Fading = "Velmora/Plants Fading";

    public bool IsSpecial { get; set; }

    T Bed<T>(string name, float seen, float fade) where T : SceneryManager, new()
    {
        var node = new Node(name, root);
        var materials = node.Add<SceneryMaterialsManager>();
        node.Add<SceneryRendererCollection>().m_UseAdditiveColor = true;
        var bed = node.Add<T>();
        bed.m_MaterialsManager = materials;
        bed.m_DefaultDrawingLimit = new(seen, fade, Fading);
        bed.m_FadeInSpeed = 8;
        if (IsSpecial)
        {
            bed.m_VisibilityRatio = 0;
            bed.m_FadeOutSpeed = 1;
        }          // all others stay beside it, but for what says otherwise
        (IsSpecial ? biome.m_Special : biome.m_Scenery).Add(bed);
        return bed;
    }

    /// <summary>A loader of things by their names.</summary>
    public Loader Of(Node node, params string[] things)
    {
        var loader = node.GetOrAdd<Loader>();
        foreach (string thing in things) loader.AssetPathList.Add(new(thing, look.PathOf(thing)));
        return loader;
    }

    static void Often(PropSceneryManager bed, float every, float chance, int forced)
    {
        bed.m_PropFrequencies = Chance(chance, forced);
        bed.m_OptimizedPropDistances.Fill((eDeviceClass.HIGH_END, every),
            (eDeviceClass.MID_END, every * 1.1f), (eDeviceClass.LOW_END, every * 1.2f), (eDeviceClass.LOW_END_ANDROID, every * 1.25f));
    }

    public static OptimizedFrequencies Chance(float chance, int forced)
    {
        var table = new OptimizedFrequencies();
        float fewer = chance < 1 ? 0.8f : 1, some = chance < 1 ? 0.9f : 1;            // a fence has no gaps
        int later = chance < 1 ? 1 : 0;
        table.Fill((eDeviceClass.HIGH_END, new(chance, forced)), (eDeviceClass.MID_END, new(chance * some, forced)),
            (eDeviceClass.LOW_END, new(chance * fewer, forced + later)),
            (eDeviceClass.LOW_END_ANDROID, new(chance * fewer, forced + later)));
        return table;
    }

    /// <summary>Between two distances from the road's middle. Things that would stand nearer are left out.</summary>
    public static PropAssetParameters Band(float from, float to) =>
        new() { m_MinOffset = new(from, true, true), m_MaxOffset = new(to, false, false) };

    /// <summary>Large things in a band beside the road, every so many units; both sides lean toward the rider.</summary>
    public void Forest(string name, float from, float to, float every, float chance, float seen, params string[] things) =>
        Forest<ForestScenery>(name, from, to, every, chance, seen, things);

    /// <summary>Something to look forward to: one now and then, close to the road.</summary>
    public void Landmarks(string name, float from, float to, float seen, params string[] things) =>
        Forest<ForestScenery>(name, from, to, 9, 0.01f, seen, things).m_PropFrequencies = Chance(0.01f, 80);

    /// <summary>The same with undergrowth in a band of its own.</summary>
    public void Forest(string name, float from, float to, float every,
        float chance, float seen, string[] things, float smallFrom, float smallTo, float smallChance, params string[] small)
    {
        var bed = Forest<ExtendedForestScenery>(name, from, to, every, chance, seen, things);
        bed.m_SmallPropLoader = Of(new Node("Small", bed.Node), small);
        bed.m_SmallPropParameters = Band(smallFrom, smallTo);
        bed.m_SmallPropFrequencies = Chance(smallChance, 12);
    }

    T Forest<T>(string name, float from, float to, float every, float chance, float seen, string[] things) where T : ForestScenery, new()
    {
        var bed = Bed<T>(name, seen, 40);
        bed.m_DefaultLoader = Of(bed.Node, things);
        bed.m_PropAssetParameters = Band(from, to);
        bed.m_BatchSizeLimit = 24;
        bed.m_BatchLimitRatio = 0.04f;
        bed.m_DetailDepth = from < 24 ? look.Detail : 60;
        if (from < 20) bed.m_FadeOutSpeed = 1;                                         // makes room where something special grows
        Often(bed, every, chance, 3);
        return bed;
    }

    /// <summary>Small things, nearer and closer together.</summary>
    public PropSceneryManager Bed(string name, float from, float to, float every, float chance, float seen, params string[] things)
    {
        var bed = Bed<PropSceneryManager>(name, seen, 22);
        bed.m_DefaultLoader = Of(bed.Node, things);
        bed.m_PropAssetParameters = Band(from, to);
        bed.m_BatchSizeLimit = 40;
        bed.m_BatchLimitRatio = 0.03f;
        bed.m_DetailDepth = 18;
        Often(bed, every, chance, 3);
        return bed;
    }

    /// <summary>Fields of flowers: trees by chance, and every cell near the road full.</summary>
    public FlowerFieldsScenery Fields(string name, float from, float to, float alternate, float seen, string[] trees, string[] cover, params Coord2[][] patches)
    {
        var bed = Bed<FlowerFieldsScenery>(name, 230, 40);
        bed.m_DefaultLoader = Of(bed.Node, trees);
        bed.m_PropAssetParameters = Band(15, 90);
        Often(bed, 22, 0.35f, 4);
        bed.m_GroundCoverLoader = Of(new Node("Cover", bed.Node), cover);
        bed.m_GroundCoverDrawingLimit = new(seen, 24, Fading);
        bed.m_GroundCoverAssetParameters = new() { m_MinOffset = new(from, true, true), m_MaxOffset = new(to, false, false) };
        bed.m_DistanceToStartAlternatePatch = alternate;
        bed.m_MinUnitsBetweenPatches = 2;
        bed.m_BatchSizeLimit = 60;
        bed.m_BatchLimitRatio = 0.06f;
        bed.m_DetailDepth = look.Detail;
        foreach (var patch in patches) bed.m_Patterns.Add(new() { m_Pattern = [.. patch] });
        return bed;
    }

    /// <summary>A layer along both edges of the road.</summary>
    public PathEdgeSceneryManager Edge(string name, float seen, params (string[] things, float aside, bool follows, float chance)[] layers)
    {
        for (int i = 0; i < layers.Length; i++)
            if (!layers[i].follows) layers[i].things = [.. layers[i].things.Select(thing => thing + "AtEdge")];
        var bed = Bed<PathEdgeSceneryManager>(name, seen, 26);
        bed.m_DefaultLoader = Of(bed.Node, [.. layers.SelectMany(layer => layer.things).Distinct()]);
        bed.m_DefaultParameters = new() { m_MaxOffset = new(6.5f, false, false) };
        bed.m_BatchSizeLimit = 10;
        bed.m_BatchLimitRatio = 0.08f;
        bed.m_DetailDepth = 18;
        foreach (var (things, aside, follows, chance) in layers)
            bed.m_PropLayers.Add(new() { m_PropIds = [.. things], m_LayerOffset = aside,
                m_FollowPathAngle = follows, m_RotationAngle = 0, m_Frequency = Chance(chance, chance >= 1 ? 1 : 4) });
        return bed;
    }

    /// <summary>The edge makes room where something special grows. Where it begins again stand pieces of their own.</summary>
    public void BeginsWith(PathEdgeSceneryManager edge, string left, string right)
    {
        Of(edge.Node, left, right);
        edge.m_FirstPropLeft = left;
        edge.m_FirstPropRight = right;
        edge.m_FadeOutSpeed = edge.m_FadeInSpeed;
    }

    /// <summary>Low things on the road itself.</summary>
    public void OnTheRoad(string name, float seen, string thing)
    {
        var bed = Bed<FlowerFieldPathGrass>(name, seen, 16);
        bed.m_DefaultLoader = Of(bed.Node, thing + "AtEdge");
        bed.m_BatchSizeLimit = 50;
        bed.m_BatchLimitRatio = 0.06f;
    }

    /// <summary>Small compositions that chance makes anew each time.</summary>
    public PropPatternScenery Patterns(string name, float from, float to,
        float seen, params (string[] things, int wide, int deep, int count, float chance)[] patterns)
    {
        var bed = Bed<PropPatternScenery>(name, seen, 40);
        bed.m_DefaultLoader = Of(bed.Node);
        bed.m_PropAssetParameters = Band(from, to);
        bed.m_PropPatternDrawingLimit = new(seen, 40, Fading);
        bed.m_DistanceBetweenPatches = new(4, 6);
        bed.m_BatchSizeLimit = 24;
        bed.m_BatchLimitRatio = 0.10f;
        Often(bed, 400, 0.01f, 100);
        foreach (var (things, wide, deep, count, chance) in patterns)
        {
            var node = new Node("Pattern", bed.Node);
            Of(node, things);
            var pattern = node.Add<PropPattern>();
            pattern.m_Width = new(Math.Max(1, wide - 1), wide + 1);
            pattern.m_Depth = new(Math.Max(1, deep - 1), deep + 1);
            pattern.m_AveragePropCount = new(count, count + 2);
            pattern.m_AssetParameters = Band(from, to);
            pattern.m_PropFrequencies = Chance(chance, 40);
        }
        return bed;
    }
}
