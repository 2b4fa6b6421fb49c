using System.Collections.ObjectModel;
using Vorel.ResourceLoader;
using static Velmora.TieredOptimizationHelper;

namespace Velmora;

/// <summary>Shared by all kinds of scenery: one reference prop per key, one batch per material. m_BatchSizeLimit counts props.</summary>
public abstract class BaseSceneryManager<T, TUnit> : BaseSceneryManager, ITieredOptimization where T : BatchController<TUnit>, new() where TUnit : class
{
    public const float PROP_BATCH_LIMIT_DEFAULT_RATIO = 0.2f;
    public const int DEFAULT_COUNT_LIMIT = 32;
    const float TRUNK_SPACING = 1.9f;

    [Stored] public Loader m_DefaultLoader = null!;
    [Stored] public float m_FurthestGenerationPoint = -1;
    [Stored] public BatchControllerDrawingLimit m_DefaultDrawingLimit;
    [Stored] public float m_BatchLimitRatio = PROP_BATCH_LIMIT_DEFAULT_RATIO;
    [Stored] public float m_BatchSizeLimit = DEFAULT_COUNT_LIMIT;

    /// <summary>Distance ahead of the rider beyond which props use their LOD mesh, if they have one.</summary>
    [Stored] public float m_LodDistance = 70;

    protected Vector3 m_LastGeneratedPosition;
    protected readonly OrderedDictionary<string, PropAssetManager> m_OriginalProps = [];
    protected readonly Dictionary<string, T> m_SortedBatchControllers = [];
    protected readonly List<T> m_BatchControllers = [];
    protected ReadOnlyCollection<string>? m_DefaultPropKeys;
    protected TerrainGenerator m_Terrain = null!;
    protected TerrainSculptor m_Sculptor = null!;
    protected BaseSceneryMaterialsManager<T, TUnit>? m_BaseMaterialsManager;
    protected bool m_DisableBillboarding;

    public virtual void Initialize(TerrainGenerator terrain, TerrainSculptor sculptor)
    {
        Prop.ResetPropCount();
        m_Terrain = terrain;
        m_Sculptor = sculptor;
        Optimize(this);
        CreateBatchAnchors();
    }

    public virtual void DestroyScenery()
    {
        foreach (var batch in m_BatchControllers) batch.Destroy();
        m_BatchControllers.Clear();
        if (m_BaseMaterialsManager != null) m_BaseMaterialsManager.ClearMaterials();
        foreach (var prop in m_OriginalProps.Values) prop.Clean();
        m_OriginalProps.Clear();
    }

    public PropAssetManager? FetchProp(string propId) =>
        !string.IsNullOrEmpty(propId) && m_OriginalProps.TryGetValue(propId, out var prop) ? prop : FetchProp();

    /// <summary>Returns a random default prop.</summary>
    public virtual PropAssetManager? FetchProp() => PickRandom(m_DefaultPropKeys);

    protected PropAssetManager? PickRandom(IReadOnlyList<string>? keys) =>
        keys is { Count: > 0 } && m_OriginalProps.TryGetValue(keys[Rng.Range(0, keys.Count)], out var prop) ? prop : null;

    protected virtual void CreateBatchAnchors()
    {
        CreateBatchAnchors(m_DefaultLoader, m_DefaultDrawingLimit);
        m_DefaultPropKeys = new([.. m_OriginalProps.Keys]);
    }

    public void CreateBatchAnchors(Loader? loader, BatchControllerDrawingLimit drawingLimit)
    {
        if (loader == null) return;
        foreach (var asset in loader.AssetPathList)
        {
            if (m_OriginalProps.ContainsKey(asset.Key)) continue;
            var node = loader.LoadAndAssignAssetAsChildren(asset.Key, loader.Node);
            if (node == null || node.Find<PropAssetManager>(includeInactive: true) is not { } prop)
            {
                Log.Error($"No prop with the key {asset.Key}");
                continue;
            }
            node.Name = asset.Key;
            node.Active = false;
            prop.Initialize(m_Terrain);
            m_OriginalProps.Add(asset.Key, prop);
            CreateBatchAnchor(prop, drawingLimit);
        }
    }

    public void CreateBatchAnchor(PropAssetManager referenceProp, BatchControllerDrawingLimit drawingLimit)
    {
        string key = referenceProp.Node.Name;
        if (m_BaseMaterialsManager == null || m_SortedBatchControllers.ContainsKey(key) || referenceProp.SharedMaterial is not { } source) return;
        var batch = m_BaseMaterialsManager.GetBatchController(source);
        if (batch == null)
        {
            batch = new Node().Add<T>();
            m_BatchControllers.Add(batch);
            batch.Initialize(m_BaseMaterialsManager.CreateMaterial(batch, source, m_DisableBillboarding), m_BaseMaterialsManager.Node, drawingLimit);
            batch.LodDistance = m_LodDistance;
            batch.SetBatchingLimits(m_BatchSizeLimit, m_Terrain.MeshWorldDepth * m_BatchLimitRatio);
        }
        m_SortedBatchControllers.Add(key, batch);
        if (referenceProp.m_LodMesh is { } lodMesh) (batch.LodMeshes ??= [])[referenceProp.Mesh!] = lodMesh;
    }

    /// <summary>Places the same prop at every position in a cell.</summary>
    protected void PlaceProps(PropAssetManager prop, PropAssetParameters parameters, in ExtendedMeshGenerator.sSpawnArea area)
    {
        parameters.m_LowerRightVertex = area.m_LRVertexHeight;
        parameters.m_UpperLeftVertex = area.m_ULVertexHeight;
        parameters.m_UpperRightVertex = area.m_URVertexHeight;
        foreach (var position in area.m_SpawnPositions)
        {
            parameters.m_SpawnPosition = position;
            PlaceProp(prop, parameters);
        }
    }

    /// <summary>Adds the prop's copies at one position, with their shadows.</summary>
    protected void PlaceProp(PropAssetManager prop, in PropAssetParameters parameters)
    {
        if (prop.Mesh is not { } mesh || !m_SortedBatchControllers.TryGetValue(prop.Node.Name, out var batch)) return;
        if (m_Terrain.IsCreek(parameters.m_SpawnPosition)) return;                                        // only its top would show
        var transforms = prop.GetLocalTransforms(parameters);
        float spacing = prop.m_ShadowRadius > 0 ? prop.m_Spacing : TRUNK_SPACING;                           // keeps flowers out of trees
        if (transforms == null || transforms.Length == 1 && m_Terrain.HasTrunk(parameters.m_SpawnPosition + transforms[0].Position, spacing)) return;
        batch.AddToBatch(mesh, parameters.m_SpawnPosition, transforms);
        if (prop.m_ShadowRadius <= 0) return;
        foreach (ref readonly var transform in transforms.AsSpan())
            m_Terrain.AddShadow(parameters.m_SpawnPosition + transform.Position, prop.m_ShadowRadius * MathF.Abs(transform.Scale.X));
    }

    /// <summary>Returns the depth of a row relative to the terrain's center.</summary>
    public float GetTerrainCoordDepth(Coord2 coord) => m_Terrain.MeshUnitLength * (coord.y - m_Terrain.MeshCenter.y);

    public virtual void HighEndOptimization() { }
    public virtual void MidEndOptimization() { }
    public virtual void LowEndOptimization() { }

    public virtual void LowEndAndroidOptimization()
    {
        LowEndOptimization();
        m_DisableBillboarding = true;
    }
}

/// <summary>State shared by all scenery of the ride.</summary>
public abstract class BaseSceneryManager : Component
{
    static BaseSceneryManager() => Statics.OnReset(() => RepoolingLimit = null);

    /// <summary>Scenery behind this node returns to the pool.</summary>
    public static Node? RepoolingLimit { get; set; }
}
